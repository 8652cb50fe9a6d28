/*
 * Describes the operations of the device interface as plain data: method, route and body, with the
 * type of the expected reply attached. Nothing is sent here; a client picks an entry of
 * deviceRequests, may add to its body, and passes it to its transport. Defaults for cloud,
 * register key, Wi-Fi security and cipher are filled in here, so clients can pass undefined
 * through for arguments they were not given.
 */
import { buildSettings } from '../../../environments/build';
import { HarlundDomainType } from '../../core/util/domains';
import { WireRequest } from '../json-socket/http-transport';
import { WiFiNetworkSecurityType } from '../wifi/wifi-network-security';

/** The cloud that a device reports to, as devices name it. */
export enum VantraSmartIotConnectionType {
  DEV = 'dev',
  QA = 'qa',
  PROD = 'prod',
}

/**
 * A second name for the same enum, so values of either can be mixed.
 */
export { VantraSmartIotConnectionType as DirectJsonApiConnectionType };

/**
 * Sent along with the session key to tell the device how to use it. It has to agree with the
 * 256-bit translator that EncryptedSession generates, or the two ends could not read each other.
 */
export const SESSION_CIPHER = 'AES_256_ECB';

/** The routes of the devices' local interface, the same over Bluetooth and on an access point. */
export const DirectJsonApiUtility = {
  routeStatus: () => 'status',
  routeConfigurationFinished: () => 'configurationFinished',
  routeNetworks: () => 'networks',
  routeWifiJoin: () => 'wifi/join',
  routeStartWifiNetworkScan: () => 'wifi/startScan',
  routeStopWifiNetworkScan: () => 'wifi/stopScan',
  routeHarlundCloudSetup: () => 'harlundCloudSetup',
  routeAmazonAttributes: () => 'amazon/attributes',
  routeAmazonStatus: () => 'amazon/status',
  routeAmazonToken: () => 'amazon/token',
  routeCertificate: () => 'certificate',
  routeEncryptionKey: () => 'encryptionKey',
  // Carries the envelope of an encrypted session; the real route is inside the encrypted message.
  routeEncrypted: () => 'encrypted',
};

export interface DeviceStatus {
  serialNumber: string;
  version: string;
  model: string;
  ssid?: string;
  /** "Connected" once the Wi-Fi link is up. */
  linkStatus?: string;
  /** "Connected" once the cloud is reached, then "Subscribed". */
  iotConnectionStatus?: string;
  environment?: string;
  updateAvailable?: boolean;
  updateVersion?: string;
  rssi?: number;
  IPv4Address?: string;
  IPv6Address?: string;
  bleConfigState?: string;
  updates?: boolean;
}

export interface DeviceNetworkEntry {
  id?: number;
  ssid?: string;
  ssidHex?: string;
  securityType?: string[];
  rssi?: number;
}

export interface DeviceNetworkList {
  networks?: DeviceNetworkEntry[];
  scanning?: boolean;
}

export interface AmazonAttributes {
  deviceSerialNumber: string;
  productId: string;
  codeChallenge: string;
}

export interface AmazonStatus {
  accountLink?: string;
  accountLinkError?: string;
  /** Not empty once the account is linked. */
  accessToken?: string;
}

/**
 * The domain's value is looked up as a member name: "QA" gives "qa". A value without a member,
 * such as "OTHER", gives "dev" and raises no error.
 */
export function translateCloudTypeForWifiJoin(domain: HarlundDomainType): VantraSmartIotConnectionType {
  return VantraSmartIotConnectionType[domain] ?? VantraSmartIotConnectionType.DEV;
}

/** For callers that have no key of the device's own. */
export function getStaticRegisterKey(): string {
  return buildSettings.staticRegisterKey;
}

/** A request, and in its type the body of the reply. */
export interface DeviceRequest<Reply> extends WireRequest<object> {
  /**
   * Left unset by get and put. It ties Reply to the type, so a client's send can infer what the
   * reply holds.
   */
  readonly reply?: Reply;
}

const routes = DirectJsonApiUtility;
/**
 * The body defaults to an empty object, so even a GET without arguments sends {}.
 */
const get = <Reply>(url: string, body = {}): DeviceRequest<Reply> => ({ method: 'GET', url, body });
const put = <Reply>(url: string, body = {}): DeviceRequest<Reply> => ({ method: 'PUT', url, body });

/**
 * The defaults replace undefined only. No domain at all means production, whereas an unknown one
 * ends up as "dev".
 */
const cloudOf = (domain = HarlundDomainType.PROD, registerKey = getStaticRegisterKey()) => ({
  environment: translateCloudTypeForWifiJoin(domain),
  registerKey,
});

/** What each operation sends, for both clients of the interface. */
export const deviceRequests = {
  status: () => get<DeviceStatus>(routes.routeStatus()),
  configurationFinished: (finished: boolean) => put(routes.routeConfigurationFinished(), { finished }),
  startScan: () => put<{ scanning?: boolean }>(routes.routeStartWifiNetworkScan()),
  stopScan: () => put(routes.routeStopWifiNetworkScan()),
  networks: (cachedScanResults?: boolean) => get<DeviceNetworkList>(routes.routeNetworks(), { cachedScanResults }),
  cloudSetup: (domain?: HarlundDomainType, registerKey?: string) =>
    put(routes.routeHarlundCloudSetup(), cloudOf(domain, registerKey)),
  // With 3, "Maple" and "sesame" alone, the body gets securityType "psk", environment "prod" and
  // the static register key. An empty securityType is sent as it is.
  wifiJoin: (
    id: number,
    ssid: string,
    passphrase: string,
    securityType: string = WiFiNetworkSecurityType.PSK,
    domain?: HarlundDomainType,
    registerKey?: string,
  ) => put(routes.routeWifiJoin(), { id, ssid, securityType, passphrase, ...cloudOf(domain, registerKey) }),
  amazonAttributes: () => get<AmazonAttributes>(routes.routeAmazonAttributes()),
  amazonStatus: () => get<AmazonStatus>(routes.routeAmazonStatus()),
  amazonToken: (clientId: string, authorizationCode: string, redirectUri: string) =>
    put(routes.routeAmazonToken(), { clientId, authorizationCode, redirectUri }),
  certificate: () => get<{ certificate: string }>(routes.routeCertificate()),
  // Expects the key already wrapped for the device and in Base64, as generateRsaEncryptedKey
  // returns it.
  encryptionKey: (key: string, type = SESSION_CIPHER) => put(routes.routeEncryptionKey(), { type, key }),
};
