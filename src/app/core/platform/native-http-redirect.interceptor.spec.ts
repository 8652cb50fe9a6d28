/*
 * Runs the interceptor inside the framework's own HTTP client, with a mock in place of the phone
 * and the testing backend in place of the web view. A request therefore ends in one of two places,
 * and the tests look at which one it reached and what it carried.
 */
import { HTTP_INTERCEPTORS, HttpClient, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { fake } from '../util/fake.testing';
import { NativeHttpRedirectInterceptor } from './native-http-redirect.interceptor';
import { NullHttpPlugin } from './plugins/http';

const sendRequest = vi.fn();

beforeEach(() => {
  // The mock is shared by the tests; without the reset, earlier calls and prepared replies would
  // reach into the next one.
  sendRequest.mockReset();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      provideHttpClientTesting(),
      { provide: HTTP_INTERCEPTORS, useExisting: NativeHttpRedirectInterceptor, multi: true },
      { provide: NullHttpPlugin, useValue: fake<NullHttpPlugin>({ sendRequest }) },
    ],
  });
});

it('leaves requests to the web view until it is switched on', () => {
  TestBed.inject(HttpClient).get('/a').subscribe();
  // Throws unless exactly one request for this address reached the testing backend.
  TestBed.inject(HttpTestingController).expectOne('/a');
  expect(sendRequest).not.toHaveBeenCalled();
});

it('sends the whole request through the phone', async () => {
  TestBed.inject(NativeHttpRedirectInterceptor).setNativeRedirectEnabled(true);
  sendRequest.mockResolvedValue({ status: 200, data: { ok: true }, headers: {}, url: '/a' });
  const options = { headers: { Authorization: 'token' }, params: { id: 5 } };
  expect(await firstValueFrom(TestBed.inject(HttpClient).post('/a', { name: 'Lamp' }, options))).toEqual({ ok: true });
  // The serializer and the timeout are not in the call: `request` adds them, and the method
  // arrives in lower case. The number 5 arrives as '5'.
  const request = { method: 'post', serializer: 'json', timeout: 30, data: { name: 'Lamp' }, responseType: 'json' };
  expect(sendRequest).toHaveBeenCalledExactlyOnceWith('/a', {
    ...request,
    headers: { Authorization: 'token' },
    params: { id: '5' },
  });
});

it("keeps the phone's failure inside the framework's", async () => {
  TestBed.inject(NativeHttpRedirectInterceptor).setNativeRedirectEnabled(true);
  sendRequest.mockRejectedValue({ status: 404, error: 'not found' });
  const reply = firstValueFrom(TestBed.inject(HttpClient).get('/a'));
  // The address comes from the request, since the rejected record has none.
  await expect(reply).rejects.toMatchObject({ url: '/a', error: { status: 404 } });
});
