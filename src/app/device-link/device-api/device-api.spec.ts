/*
 * Drives the promise client, its stream twin and the firmware routes against Device, a peer joined
 * directly to the client's socket. Device records the requests that reach it and by default echoes
 * the body, so a test can check both what was sent and what the client made of the reply. The
 * client, Device and log are renewed before each test on a fake clock, so time-outs pass only when
 * that clock is advanced. After a key exchange Device opens and seals the envelopes with its own
 * cipher calls and the key it unwrapped.
 */
import forge from 'node-forge';
import { firstValueFrom, Subscription } from 'rxjs';
import { buildSettings } from '../../../environments/build';
import { HarlundDomainType } from '../../core/util/domains';
import { LevelFilter, RxConsole } from '../../core/util/logging';
import { WireRequest } from '../json-socket/http-transport';
import { JsonSocket } from '../json-socket/json-socket';
import { DeviceOtaJsonApi, DeviceOtaStatus } from './device-ota-json-api';
import { DirectJsonApi } from './direct-json-api';
import { JsonSocketTransportLayer } from './json-socket-transport-layer';
import { VantraVoiceBleApi } from './vantra-voice-ble-api';

/**
 * isEncrypted is a mark that Device adds to its record of a request; it does not travel on the
 * wire.
 */
type Request = WireRequest<Record<string, string>> & { isEncrypted?: boolean };

/**
 * A 512-bit modulus gives 64-byte blocks. PKCS#1 v1.5 padding takes at least 11 of them, so the
 * 32-byte session key still fits.
 */
const keys = forge.pki.rsa.generateKeyPair(512);
const pem = forge.pki.publicKeyToPem(keys.publicKey);

/** The far end of a socket. It echoes bodies; a route's code in `codes` refuses it, and 0 leaves it unanswered. */
class Device {
  readonly socket = new JsonSocket();
  readonly requests: Request[] = [];
  codes: Record<string, number> = {};
  certificate = btoa(pem);
  /**
   * A replaceable field, because some tests send the key without RSA wrapping and swap in a
   * function that returns its input.
   */
  unwrap = (wrapped: string) => keys.privateKey.decrypt(wrapped);
  private key = '';

  constructor(client: { jsonSocket: JsonSocket }) {
    client.jsonSocket.establishDuplexWith(this.socket);
    this.socket.jsonLayer.getResponseStream().subscribe((request) => this.answer(request as Request));
  }

  private answer(outer: Request): void {
    // An envelope is opened first, so that codes, the record and the reply go by the inner route
    // and not by "encrypted".
    const isEncrypted = outer.url === 'encrypted';
    const request = isEncrypted
      ? (JSON.parse(this.aes('createDecipher', atob(outer.body!['message']))) as Request)
      : outer;
    // Only a missing entry becomes 200. With || in place of ??, a 0 would be answered too.
    const code = this.codes[request.url] ?? 200;
    // Recorded before the check for 0, so unanswered requests count as well. Plain ones get no
    // isEncrypted member.
    this.requests.push(isEncrypted ? { ...request, isEncrypted } : request);
    if (!code) return;
    // The key is taken up here, but the reply to this request still goes out in plain, because
    // isEncrypted was settled when the request came in.
    if (request.url === 'encryptionKey') this.key = this.unwrap(atob(request.body!['key']));
    // Method and url are kept from the request, since replies are told apart by them; only the
    // certificate route gets a body of its own.
    const reply = {
      ...request,
      code,
      ...(request.url === 'certificate' && { body: { certificate: this.certificate } }),
    };
    // Built on demand, so the cipher runs only for a request that came encrypted.
    const envelope = () => ({ ...outer, body: { message: btoa(this.aes('createCipher', JSON.stringify(reply))) } });
    void this.socket.jsonLayer.transmit(isEncrypted ? envelope() : reply);
  }

  private aes(direction: 'createCipher' | 'createDecipher', bytes: string): string {
    const cipher = forge.cipher[direction]('AES-ECB', this.key);
    cipher.start({ iv: '' });
    cipher.update(forge.util.createBuffer(bytes));
    cipher.finish();
    return cipher.output.getBytes();
  }
}

let api: VantraVoiceBleApi;
let device: Device;
let log: string[];
let logging: Subscription;

// The fake clock comes first, so that timers started by the client or the test run on it.
beforeEach(() => {
  vi.useFakeTimers();
  api = new VantraVoiceBleApi();
  device = new Device(api);
  log = [];
  logging = RxConsole.enable(LevelFilter.TRACE, (event) => log.push(JSON.stringify(event)));
});

// Pending time-outs are run off before the real clock returns, and the static verbose flag is
// reset because it would carry over into the next test.
afterEach(async () => {
  await vi.runAllTimersAsync();
  logging.unsubscribe();
  JsonSocketTransportLayer.verbose = false;
  vi.useRealTimers();
});

const join = { id: 3, ssid: 'Maple', passphrase: 'sesame' };
const manifest = { version: '1.2.4', hash: 'abc', size: 1024 };
/**
 * A function, because api is replaced before each test.
 */
const ota = () => new DeviceOtaJsonApi(api);

// Since Device echoes, the third column is both the body sent and the body returned. The two join
// rows pin the defaults: without a domain the environment is "prod", while the unknown "OTHER"
// falls back to "dev", and an empty securityType is kept instead of becoming "psk".
it.each<[string, () => Promise<unknown>, object?]>([
  ['GET status', () => api.getStatus(), {}],
  ['PUT configurationFinished', () => api.setConfigurationFinished(true), { finished: true }],
  ['PUT wifi/stopScan', () => api.stopWifiNetworkScan(), {}],
  ['GET networks', () => api.getNetworks(false), { cachedScanResults: false }],
  [
    'PUT harlundCloudSetup',
    () => api.setHarlundCloudSetup(HarlundDomainType.QA, 'k'),
    { environment: 'qa', registerKey: 'k' },
  ],
  [
    'PUT wifi/join',
    () => api.setWifiCredentials(3, 'Maple', 'sesame'),
    { ...join, securityType: 'psk', environment: 'prod', registerKey: buildSettings.staticRegisterKey },
  ],
  [
    'PUT wifi/join',
    () => api.setWifiCredentials(3, 'Maple', 'sesame', '', 'OTHER' as HarlundDomainType, 'k'),
    { ...join, securityType: '', environment: 'dev', registerKey: 'k' },
  ],
  ['GET amazon/attributes', () => api.getAmazonAttributes(), {}],
  ['GET amazon/status', () => api.getAmazonStatus(), {}],
  [
    'PUT amazon/token',
    () => api.setAmazonToken('c', 'a', 'r'),
    { clientId: 'c', authorizationCode: 'a', redirectUri: 'r' },
  ],
  ['GET ota/status', () => ota().getStatus(), undefined],
  ['PUT ota/status', () => ota().setStatus(DeviceOtaStatus.APPLYING), { status: 'APPLYING' }],
  ['PUT ota/manifest', () => ota().setManifest(manifest), manifest],
])('sends %s and gives the body of the reply', async (route, call, body) => {
  const [method, url] = route.split(' ');
  expect(await call()).toEqual(body);
  expect(device.requests).toEqual([{ method, url, body }]);
});

it.each([
  [425, true],
  [500, false],
])('rejects with a reply of code %i', async (code, isInProgress) => {
  device.codes = { 'wifi/join': code };
  // The rejection is turned into a value, as the client rejects with the reply itself, whose code
  // isWifiJoinInProgressError must be able to read.
  const failure: unknown = await api.setWifiCredentials(3, 'Maple', 'sesame').catch((error: unknown) => error);
  expect(failure).toMatchObject({ code, url: 'wifi/join' });
  expect(api.isWifiJoinInProgressError(failure)).toBe(isInProgress);
});

it.each<[string, number, () => Promise<unknown>]>([
  ['status', 10_000, () => api.getStatus()],
  ['wifi/startScan', 4000, () => api.startWifiNetworkScan()],
  ['networks', 60_000, () => api.getNetworks(false, 60_000)],
])('gives "%s" up after %i ms', async (url, ms, call) => {
  device.codes = { [url]: 0 };
  const failed = vi.fn();
  // Not awaited, because the promise settles only once the clock below is moved.
  call().catch(failed);
  // Stops one millisecond short, for instance at 3999 of 4000, to pin the limit from both sides.
  await vi.advanceTimersByTimeAsync(ms - 1);
  expect(failed).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(failed).toHaveBeenCalledWith(expect.objectContaining({ name: 'TimeoutError' }));
});

it('exchanges each new key in plain, also with a certificate that is not Base64, and takes a plain reply', async () => {
  await api.encryptSession();
  device.certificate = pem;
  await api.encryptSession();
  expect(await api.getNetworks(true)).toEqual({ cachedScanResults: true });
  // Two exchanges of certificate and key, all four requests in plain, then the encrypted networks
  // request. The second exchange is plain because the old layer is removed before it starts.
  expect(device.requests.map(({ isEncrypted }) => !!isEncrypted)).toEqual([false, false, false, false, true]);
  const sentKeys = [1, 3].map((index) => device.unwrap(atob(device.requests[index].body!['key'])));
  // Drops keys that are not 32 bytes long and then duplicates, so a size of 2 proves two different
  // 256-bit keys.
  expect(new Set(sentKeys.filter((key) => key.length === 32)).size).toBe(2);

  device.codes = { status: 0 };
  const status = api.getStatus();
  // Lets the status request go out before the plain reply is sent, so that something is waiting
  // for it.
  await vi.advanceTimersByTimeAsync(0);
  await device.socket.jsonLayer.transmit({ method: 'GET', url: 'status', code: 200, body: { model: 'QDM02' } });
  expect(await status).toEqual({ model: 'QDM02' });
});

it.each(['certificate', 'encryptionKey'])(
  'an exchange that a broken link left waiting for "%s" leaves the next session alone',
  async (url) => {
    device.codes = { [url]: 0 };
    // The expectation is attached at once, so the rejection already has a handler whenever it
    // comes.
    const first = expect(api.encryptSession()).rejects.toBeDefined();
    await vi.advanceTimersByTimeAsync(1000);
    device.socket.destroy();
    device = new Device(api);
    await api.encryptSession();
    await vi.advanceTimersByTimeAsync(10_000);
    await first;
    await api.getStatus();
    // The array must have exactly three entries: the certificate and key of the new session, then
    // an encrypted status. A key sent by the old exchange would add a fourth, and a layer removed
    // by it would leave status in plain.
    expect(device.requests).toMatchObject([{}, {}, { url: 'status', isEncrypted: true }]);
  },
);

it('logs whole packets masked, and of chunks and broken packets the length only', async () => {
  JsonSocketTransportLayer.verbose = true;
  // The transport layer reads the verbose flag in its constructor, so the client from beforeEach
  // would not do.
  device = new Device((api = new VantraVoiceBleApi()));
  device.codes = { 'wifi/join': 500 };
  await api.setWifiCredentials(3, 'Maple', 'Z'.repeat(50)).catch(() => undefined);
  await api.setAmazonToken('client', 'Z'.repeat(50), 'uri');
  // Ends like a packet but is not valid JSON, so there are no fields by which it could be masked.
  await device.socket.textLayer.transmit('ZZZZ"}\0');
  device.unwrap = (key) => key;
  await api.setEncryptionKey('ZZZZ');
  await vi.runAllTimersAsync();
  expect(log.join()).toMatch(/\[Text Layer\] response: .*Maple/);
  // Z has the code 90, or 5a in hex, so the pattern finds the secret as text, as hex and as a list
  // of byte values.
  expect(log.join()).not.toMatch(/ZZ|5a5a|90,90|harlund_home/);
});

it('the twin gives streams, merges options and can do without a certificate', async () => {
  const twin = new DirectJsonApi();
  // The certificate is no key at all, which is harmless while mock encryption ignores it.
  device = Object.assign(new Device(twin), { certificate: 'none', unwrap: (key: string) => key });
  twin.setMockEncryption(true);
  await twin.encryptSession();
  const token = twin.setAmazonToken('c', 'a', 'r', { more: 1 });
  // Still the two requests of the key exchange: the token request is not sent until firstValueFrom
  // subscribes to it.
  expect(device.requests).toHaveLength(2);
  expect(await firstValueFrom(token)).toMatchObject({ redirectUri: 'r', redirectURI: 'r', more: 1 });
  expect(device.requests[2].isEncrypted).toBe(true);
  device.codes = { status: 503 };
  // Unlike the promise client, the twin fails with an Error that carries the reply as text.
  await expect(firstValueFrom(twin.getStatus())).rejects.toThrow(/^invalid response :: .*"code":503/);
  twin.setMockEncryption(false);
  await expect(twin.encryptSession()).rejects.toThrow();
});

// Equality demands a valid manifest, so an invalid one does not even equal itself. The size must
// be an integer, which rules out the text "1024".
it.each([
  [manifest, true],
  [{ ...manifest, size: '1024' as never }, false],
  [{ ...manifest, hash: '' }, false],
  [undefined, false],
])('the manifest %j is valid, and equal to itself: %s', (given, isValid) => {
  expect(DeviceOtaJsonApi.isValidManifest(given)).toBe(isValid);
  expect(DeviceOtaJsonApi.manifestsAreEqual(given, given)).toBe(isValid);
  expect(DeviceOtaJsonApi.manifestsAreEqual(given, { ...manifest, size: 1 })).toBe(false);
});
