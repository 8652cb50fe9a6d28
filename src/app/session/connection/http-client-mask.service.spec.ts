import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { AppPlatform } from '../../core/platform/app-platform';
import { NativeHttpClient } from '../../core/platform/plugins/native-http-client';
import { HttpClientMaskService } from './http-client-mask.service';

const url = 'http://10.10.0.1:8080/status';

let mask: HttpClientMaskService;
let nativeHttp: NativeHttpClient;
let phoneFetch: ReturnType<typeof vi.fn>;

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  mask = TestBed.inject(HttpClientMaskService);
  nativeHttp = TestBed.inject(NativeHttpClient);
  // In a browser the phone's client is made of this function.
  phoneFetch = vi.fn(async () => new Response('{"a":1}', { headers: { 'Content-Type': 'application/json' } }));
  vi.stubGlobal('fetch', phoneFetch);
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const onPhone = () => vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);

describe('the browser’s client', () => {
  const answer = (body: string, status: number) =>
    TestBed.inject(HttpTestingController)
      .expectOne(url)
      .flush(body, { status, statusText: String(status) });

  it.each([
    ['JSON', '{"a":1}', { a: 1 }],
    ['plain text', 'ready', 'ready'],
    ['a number as text', '1024', 1024],
  ])('gives one reply with %s', async (_, data, body) => {
    mask.setUseNativeMask(true, 'raw'); // without a phone this changes nothing
    const reply = firstValueFrom(mask.get(url));
    answer(data, 200);
    expect(await reply).toMatchObject({ status: 200, url, data, body });
  });

  it('fails with the same record', async () => {
    const reply = expect(firstValueFrom(mask.post(url, { body: { on: true } }))).rejects.toMatchObject({
      status: 404,
      data: '{"code":4}',
      body: { code: 4 },
      error: '{"code":4}',
    });
    answer('{"code":4}', 404);
    await reply;
  });
});

describe('the phone’s client', () => {
  beforeEach(() => {
    onPhone();
    mask.setUseNativeMask(true);
  });
  const sent = () => {
    const [address, { method, headers, body }] = phoneFetch.mock.lastCall!;
    return [method, address, headers['Content-Type'], body];
  };

  it.each([
    ['json', { a: 1 }, 'application/json', '{"a":1}'],
    ['utf8', '{"a":1}', 'text/plain;charset=UTF-8', '{"a":1}'],
    ['urlencoded', { a: 'b c' }, 'application/x-www-form-urlencoded', 'a=b%20c'],
    ['raw', new Uint8Array([1, 2, 255]), 'application/octet-stream', 'AQL/'],
  ])('writes the body as %s', async (serializer, body, contentType, written) => {
    mask.setNativeSerializer(serializer);
    await expect(firstValueFrom(mask.put(url, { body }))).resolves.toMatchObject({
      status: 200,
      data: '{"a":1}',
      body: { a: 1 },
    });
    expect(sent()).toEqual(['PUT', url, contentType, written]);
  });

  it('sends nothing before somebody listens', () => {
    mask.get(url);
    expect(phoneFetch).not.toHaveBeenCalled();
  });

  it.each([
    ['a refusal', async () => new Response('no', { status: 404 }), { status: 404, data: 'no', error: 'no' }],
    ['no connection', async () => Promise.reject(new Error('gone')), { status: 0, error: new Error('gone') }],
  ])('fails on %s', async (_, reply, failure) => {
    phoneFetch.mockImplementation(reply);
    await expect(firstValueFrom(mask.get(url))).rejects.toMatchObject(failure);
  });

  it('goes back to the time-out from before the first change', () => {
    mask.revertTemporaryNativeTimeout();
    nativeHttp.setRequestTimeout(10);
    mask.setTemporaryNativeTimeout(3);
    mask.setTemporaryNativeTimeout(5);
    expect(nativeHttp.getRequestTimeout()).toBe(5);
    mask.revertTemporaryNativeTimeout();
    expect(nativeHttp.getRequestTimeout()).toBe(10);
  });

  it.each(['10.10.0.1:8080', 'http://10.10.0.1:8080/'])('asks %s for fresh replies only', async (host) => {
    mask.preventNativeResponseCachingForHost(host);
    await firstValueFrom(mask.get(url));
    expect(phoneFetch.mock.lastCall![1].headers).toMatchObject({ Pragma: 'no-cache', Expires: '0' });
    await firstValueFrom(mask.get('http://192.168.1.20/'));
    expect(phoneFetch.mock.lastCall![1].headers).toEqual({});
  });
});
