import { LevelFilter, RxConsole } from '../../core/util/logging';
import { DeviceOtaJsonApi, DeviceOtaStatus } from '../../device-link/device-api/device-ota-json-api';
import { VantraVoiceBleApi } from '../../device-link/device-api/vantra-voice-ble-api';
import { WireReply } from '../../device-link/json-socket/http-transport';
import { JsonSocket } from '../../device-link/json-socket/json-socket';
import { JsonSocketResponseEngine } from './json-socket-response-engine';
import { MockVantraSmartBleServerService } from './mock-vantra-smart-ble-server.service';

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** A request and its reply take 50 ms each. */
async function answered<T>(request: Promise<T>): Promise<T> {
  return (await Promise.all([request, pass(100)]))[0];
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('the engine', () => {
  function setUp(onRequest: (message: unknown) => unknown) {
    const engine = new JsonSocketResponseEngine('Test', onRequest);
    const client = new JsonSocket();
    const chunks: number[] = [];
    const replies: unknown[] = [];
    engine.interceptRequestsFor(client.bufferLayer);
    client.textLayer.getResponseStream().subscribe(({ length }) => chunks.push(length));
    client.jsonLayer.getResponseStream().subscribe((reply) => replies.push(reply));
    return { engine, chunks, replies, send: (value: unknown) => client.jsonLayer.transmit(value) };
  }

  it('answers in chunks of 1024 bytes, with 50 ms each way', async () => {
    const { send, chunks } = setUp(() => ['x'.repeat(2496)]);
    await send({});
    await pass(99);
    expect(chunks).toEqual([]);
    await pass(1);
    expect(chunks).toEqual([1024, 1024, 453]);
  });

  it('leaves unanswered what fails, is ignored or comes after the reset', async () => {
    const { engine, send, replies } = setUp((message) => (message === 1 ? Promise.reject('broken') : message));
    await answered(send(1));
    engine.ignoreRequests = true;
    await answered(send(2));
    engine.ignoreRequests = false;
    await send(3);
    await pass(50);
    engine.resetInterceptor();
    await answered(send(4));
    expect(replies).toEqual([3]);
  });
});

describe('the mock device', () => {
  function setUp() {
    const server = new MockVantraSmartBleServerService();
    const api = new VantraVoiceBleApi();
    server.responseEngine.interceptRequestsFor(api.jsonSocket.bufferLayer);
    return { server, api, ota: new DeviceOtaJsonApi(api) };
  }

  it.each([
    [
      { method: 'GET', url: 'networks', body: { cached: true } },
      { code: 200, body: { cached: true, networks: { length: 4 } } },
    ],
    [{ method: 'GET', url: 'certificate' }, { code: 503 }],
    [
      { method: 'PUT', url: 'ota/manifest', body: { size: 1 } },
      { code: 200, body: { size: 1 } },
    ],
    [{ method: 'DELETE', url: 'status' }, { code: undefined }],
  ])('answers %j', (request, reply) => {
    const response = { code: undefined, ...(setUp().server.generateResponse(request) as object) };
    expect(response).toMatchObject({ ...request, ...reply });
  });

  it('keeps what it echoes and its own token out of the log', async () => {
    const { api } = setUp();
    let log = '';
    const logging = RxConsole.enable(LevelFilter.TRACE, (event) => (log += JSON.stringify(event)));
    await answered(api.setWifiCredentials(0, 'hareng', 'the-passphrase', 'psk', undefined, 'the-key'));
    await answered(api.setAmazonToken('client', 'the-code', 'uri'));
    const { accessToken } = await answered(api.getAmazonStatus());
    await vi.runAllTimersAsync();
    logging.unsubscribe();
    expect(log.match(/mock server generated response/g)).toHaveLength(3);
    expect(log).not.toMatch(new RegExp(`the-(passphrase|key|code)|${accessToken}`));
  });

  it.each([
    ['a whole transfer', 2048, 200, ['ota/signature', 'ota/block', 'ota/transferStatus'], '2.0.0'],
    ['an empty image', 0, 200, ['ota/signature', 'ota/transferStatus'], '2.0.0'],
    ['a refused block', 2048, 412, ['ota/signature', 'ota/block'], '1.2.3'],
    ['a block that never comes', 2048, 0, ['ota/signature', 'ota/block'], '1.2.3'],
  ])('after %s it answers again, with the version it has', async (_, size, blockCode, routes, version) => {
    const { server, api, ota } = setUp();
    const asked: string[] = [];
    api.jsonSocket.jsonLayer.getResponseStream().subscribe((record) => {
      const request = record as WireReply;
      if (request.code) return;
      asked.push(request.url);
      const code = request.url === 'ota/block' ? blockCode : 200;
      if (code) void api.jsonSocket.jsonLayer.transmit({ ...request, code });
    });
    server.isOtaModeActive = true;
    const accepted = await answered(ota.setManifest({ version: '2.0.0', hash: 'abc', size }));
    expect(accepted).toMatchObject({ status: 'DOWNLOADING', offset: 0, size });
    await pass(11_000);
    expect(asked).toEqual(routes);
    expect(await answered(api.getStatus())).toMatchObject({ version });
    expect(await answered(ota.setStatus(DeviceOtaStatus.COMPLETE))).toMatchObject({ status: 'COMPLETE' });
    expect(await answered(ota.getStatus())).toMatchObject({ status: 'NONE', version });
  });
});
