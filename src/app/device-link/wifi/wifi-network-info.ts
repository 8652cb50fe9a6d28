/** A network that a device sees. */
export interface WiFiNetworkInfo {
  /** The key of the entry within one list. */
  id: number;
  ssid: string;
  /** The device's own word for it, such as "psk". */
  securityType?: string;
  /** dBm */
  signalStrength: number;
  password?: string;
}
