import { ByteArray } from '../../core/util/bytes';
import { WiFiNetworkSecurityType } from './wifi-network-security';

/** dBm of a network whose strength nobody told. */
export const UNKNOWN_SIGNAL_STRENGTH = -250;

/** What the origin of a list knows of an entry. */
export interface WiFiNetworkExtras {
  /** Of a device's access point: the last four digits of its serial. */
  serialNumber?: string;
  isHarlundDevice?: boolean;
  /** Of a Bluetooth device that is listed as a network. */
  bluetoothId?: string;
  /** The entry as the device sent it. */
  raw?: unknown;
  [name: string]: unknown;
}

export const WiFiNetworkSsidUtility = {
  fromHex(hex: string): string {
    return ByteArray.toUTF8((hex.match(/[\da-f]{2}/gi) ?? []).map((pair) => parseInt(pair, 16)));
  },

  /** Hidden networks announce a name of blanks or zero bytes. */
  isDisplayable(ssid: string): boolean {
    return ssid.replaceAll('\0', '').trim() !== '';
  },
};

/** A network that a device or the phone sees, or a device that is listed like one. */
export class WiFiNetworkInfo {
  /** The number of the entry within one list; the next list may number it differently. */
  id = 0;
  ssid = '';
  ssidHex = '';
  /** A `WiFiNetworkSecurityType`, or whatever else the device calls it. */
  securityType: string = WiFiNetworkSecurityType.PSK;
  securityTypeOptions: string[] = [];
  /** dBm */
  signalStrength = UNKNOWN_SIGNAL_STRENGTH;
  password = '';
  /** Whether the phone is to remember the password; not set before anybody or anything has told. */
  remembersPassword?: boolean;
  extras: WiFiNetworkExtras = {};

  constructor(fields: Partial<Omit<WiFiNetworkInfo, 'displaySsid'>> = {}) {
    Object.assign(this, Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)));
  }

  get displaySsid(): string {
    return this.ssid || WiFiNetworkSsidUtility.fromHex(this.ssidHex);
  }

  hasDisplayableSsid(): boolean {
    return WiFiNetworkSsidUtility.isDisplayable(this.displaySsid);
  }

  /** Joining needs a password. */
  isSecure(): boolean {
    const open: string[] = [WiFiNetworkSecurityType.OPEN, WiFiNetworkSecurityType.NONE];
    return !open.includes(this.securityType);
  }
}

/** A copy of the list in display order: strongest first, then by name. */
export function sortWiFiNetworks<T extends WiFiNetworkInfo>(networks: readonly T[]): T[] {
  const strength = ({ signalStrength }: T) =>
    Number.isFinite(signalStrength) ? signalStrength : UNKNOWN_SIGNAL_STRENGTH;
  return [...networks].sort((a, b) => strength(b) - strength(a) || a.displaySsid.localeCompare(b.displaySsid));
}
