/*
 * Checks which addresses `NativeHttpClient` agrees to send to, by counting the calls that reach a
 * fake `fetch`.
 */
import { buildSettings } from '../../../../environments/build';
import { NativeHttpClient } from './native-http-client';

afterEach(() => vi.unstubAllGlobals());

it.each([
  ['http://10.10.0.1:13107/status', true],
  ['http://172.16.0.9/', true],
  ['http://172.31.255.1/', true],
  ['http://192.168.1.24/wiced_ota_server/upgrade_chunk.html', true],
  ['http://169.254.3.4/', true],
  [`${buildSettings.cloudBaseUrls.QA}/apiversion`, true],
  ['https://cloud.harlund.example/apiversion', true],
  ['http://172.32.0.1/', false],
  ['http://8.8.8.8/', false],
  ['http://cloud.harlund.example/', false],
  ['http://10.0.0.1.stranger.example/', false],
  ['http://192.168.1.24@stranger.example/', false],
])('%s is sent: %s', async (url, isSent) => {
  // Without a phone beneath it the plugin sends by the browser's own means.
  const fetch = vi.fn(async () => new Response('fine'));
  vi.stubGlobal('fetch', fetch);
  const isAnswered = await new NativeHttpClient().sendRequest(url, { method: 'get' }).then(Boolean, () => false);
  // A refusal must come before anything is sent: [false, 0], against [true, 1] for an allowed
  // address.
  expect([isAnswered, fetch.mock.calls.length]).toEqual([isSent, Number(isSent)]);
});
