/*
 * Checks the method, URL and body that each call builds. No onRequest is set in the table's test,
 * and a call then resolves to the request itself, which is compared with the row.
 */
import { LoadCenterDirectConnectionApi } from './load-center-direct-connection-api';

const panel = '/api/residentialBreakerPanels/p1';
const breaker = '/api/residentialBreakers/7';
/**
 * getDefaultPanelInfo uses this address even while p1 is the target.
 */
const anyPanel = '/api/residentialBreakerPanels/00000-00000-00000-00000';

// A row without a third entry expects an empty body. The last two rows show that a slash or
// question mark in an id is encoded: 7/trip? stays one segment and does not reach the trip route.
it.each<[string, (api: LoadCenterDirectConnectionApi) => Promise<unknown>, object?]>([
  ['GET /api', (api) => api.getApi()],
  [`GET ${anyPanel}`, (api) => api.setTargetPanel('').getPanelInfo()],
  [`GET ${anyPanel}`, (api) => api.getDefaultPanelInfo()],
  [`POST ${panel}`, (api) => api.updatePanelInfo({ name: 'A' }), { name: 'A' }],
  [`GET ${panel}/certificate`, (api) => api.getCertificate()],
  [`GET ${panel}/residentialBreakers`, (api) => api.getBreakers()],
  [`GET ${panel}/wifiSSIDsWithRSSI`, (api) => api.getScannedWifiNetworks()],
  [`POST ${panel}/AddBreaker`, (api) => api.addBreaker({ poles: 2 }), { poles: 2 }],
  [`POST ${panel}/discoverBreakersStart`, (api) => api.startBreakerDiscovery(), { timeout: 120 }],
  [`POST ${panel}/discoverBreakersStart`, (api) => api.startBreakerDiscovery(30), { timeout: 30 }],
  [`GET ${panel}/discoverBreakersStop`, (api) => api.stopBreakerDiscovery()],
  [`POST ${panel}/wifiConnect`, (api) => api.setWifiCredentials('s', 'p'), { ssid: 's', passphrase: 'p' }],
  [`POST ${panel}/wifiDisable`, (api) => api.disableWifi()],
  [`POST ${breaker}`, (api) => api.updateBreaker()],
  [`DELETE ${breaker}/delete`, (api) => api.deleteBreaker()],
  [`GET ${breaker}/trip`, (api) => api.tripBreaker()],
  [`POST ${breaker}%2Ftrip%3F`, (api) => api.updateBreakerInfoById('7/trip?')],
  [`GET ${panel}%2FwifiDisable`, (api) => api.getPanelInfoById('p1/wifiDisable')],
])('builds %s', async (route, call, body = {}) => {
  const [method, url] = route.split(' ');
  const api = new LoadCenterDirectConnectionApi().setTargetPanel('p1').setTargetBreaker(7);
  expect(await call(api)).toEqual({ method, url, options: { body } });
});

// Percent-encoding leaves dots as they are, so the id .. has to be refused outright.
it.each([undefined, '', '..'])('sends nothing for the breaker id %j', async (id) => {
  const api = Object.assign(new LoadCenterDirectConnectionApi(), { onRequest: vi.fn() });
  await expect(api.tripBreakerById(id)).rejects.toThrow('invalid_id');
  // The rejection alone would not prove that no request went out first.
  expect(api.onRequest).not.toHaveBeenCalled();
});
