import { createEnumSanitizer } from '../../core/util/values';

/** How a network is secured. The values are the keys by which devices name it. */
export enum WiFiNetworkSecurityType {
  OPEN = 'open',
  NONE = 'none',
  WEP = 'wep',
  PSK = 'psk',
  WPS = 'wps',
  IEEE8021X = 'ieee8021x',
}

export { WiFiNetworkSecurityType as WiFiNetworkSecurityKey };

/** An unknown key counts as "psk". */
export const sanitizeWiFiNetworkSecurityKey = createEnumSanitizer(WiFiNetworkSecurityType, WiFiNetworkSecurityType.PSK);
export const getWiFiNetworkSecurityKeyFromType = sanitizeWiFiNetworkSecurityKey;
export const getWiFiNetworkSecurityTypeFromKey = sanitizeWiFiNetworkSecurityKey;

export function getAllWiFiNetworkSecurityTypeOptions(): WiFiNetworkSecurityType[] {
  return Object.values(WiFiNetworkSecurityType);
}
