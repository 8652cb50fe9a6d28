import { WiFiNetworkInfo } from './wifi-network-info';

/** A first-generation switch in set-up mode. Group 1 is the end of its serial. */
export const matchDeviceAccessPointSsid = () => /(?:Harlund Device |Harlund-Device-)([A-F0-9]{4})/;

export const matchVantraSmartAccessPointSsid = () => /^HARDS-([A-Za-z\-_0-9]+)[ -]([A-F0-9]+)|^Wi-Fi-([A-F0-9]{12,})/;

export const matchHubAccessPointSsid = () => /^HDATA(?:-(?:[A-Z0-9]{5}))+/;

export function isDeviceAccessPointSsid(ssid: string): boolean {
  return matchDeviceAccessPointSsid().test(ssid) || matchVantraSmartAccessPointSsid().test(ssid);
}

/** Only a first-generation switch counts as a device here: no other is set up over its access point. */
export function annotateDeviceAccessPointNetwork(network: WiFiNetworkInfo): WiFiNetworkInfo {
  const serialNumber = matchDeviceAccessPointSsid().exec(network.ssid)?.[1] ?? '';
  network.extras = { ...network.extras, serialNumber, isHarlundDevice: serialNumber !== '' };
  return network;
}
