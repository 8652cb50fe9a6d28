import { defer, from, Observable, Subject } from 'rxjs';
import { sleep } from '../../../core/util/async';
import { assert } from '../../../core/util/errors';
import { getLoggerForName } from '../../../core/util/logging';
import { Semver } from '../../../core/util/semver';
import { parseIntSafe } from '../../../core/util/values';
import { HarlundAdvertisingType } from '../../../device-link/ble/harlund-advertising-type';
import { DeviceNetworkEntry } from '../../../device-link/device-api/device-requests';
import { VantraVoiceBleApi } from '../../../device-link/device-api/vantra-voice-ble-api';
import { UNKNOWN_SIGNAL_STRENGTH, WiFiNetworkInfo } from '../../../device-link/wifi/wifi-network-info';

const logger = getLoggerForName('BleNetworkScan');

const MAX_POLLS = 30;
const POLL_PAUSE_MS = 2000;
const POLL_TIMEOUT_MS = 15_000;
const WHOLE_LIST_TIMEOUT_MS = 60_000;

/** The first firmware that reports networks while it still scans. Other kinds of device have always done so. */
const liveScanSince: Partial<Record<HarlundAdvertisingType, string>> = { GEN_2: '1.1.8', BRIDGE: '1.0.0' };

/** Asks the linked device which Wi-Fi networks it sees. One scan runs at a time. */
export class BleNetworkScan {
  private active?: Subject<WiFiNetworkInfo>;

  constructor(
    private readonly api: VantraVoiceBleApi,
    private readonly isLinked: () => boolean,
  ) {}

  /** A live scan reports a network again with every poll. A device without one gives its list once. */
  async load(type?: HarlundAdvertisingType, version?: string): Promise<Observable<WiFiNetworkInfo>> {
    this.cancel();
    try {
      const since = type && liveScanSince[type];
      assert(!since || Semver.gte(version, since), `${type?.replace('_', '').toLowerCase()}_unsupported_operation`);
      assert((await this.api.startWifiNetworkScan()).scanning === true, 'wifi_scan_start_failed');
    } catch (error) {
      logger.warn('no live scan, asking for the whole list: ', error);
      return from((await this.list(false, WHOLE_LIST_TIMEOUT_MS)).networks);
    }
    return defer(() => {
      this.cancel();
      const stream = (this.active = new Subject());
      void this.poll(stream);
      return stream;
    });
  }

  /** The stream fails, and no further poll is sent. */
  cancel(): void {
    this.active?.error(new Error('destroyed'));
    this.active = undefined;
  }

  /** Fails when the device has told nothing, or is gone: that is not to say that there are no networks. */
  private async poll(stream: Subject<WiFiNetworkInfo>): Promise<void> {
    const isWanted = () => this.active === stream && this.isLinked();
    let hasAnswered = false;
    for (let polls = 0, isScanning = true; isWanted() && isScanning && polls < MAX_POLLS; polls++) {
      try {
        const { scanning, networks } = await this.list(true, POLL_TIMEOUT_MS);
        networks.forEach((network) => stream.next(network));
        isScanning = scanning;
        hasAnswered = true;
      } catch (error) {
        logger.warn('a poll of the networks failed: ', error);
      }
      await sleep(POLL_PAUSE_MS);
    }
    if (this.active === stream) this.active = undefined;
    if (hasAnswered && this.isLinked()) stream.complete();
    else stream.error(new Error('no_network_list'));
  }

  private async list(cachedScanResults: boolean, timeoutMs: number) {
    const { scanning, networks } = await this.api.getNetworks(cachedScanResults, timeoutMs);
    return { scanning: !!scanning, networks: (networks ?? []).map(parseWifiNetworkInfo) };
  }
}

function parseWifiNetworkInfo(raw: DeviceNetworkEntry, index: number): WiFiNetworkInfo {
  return new WiFiNetworkInfo({
    id: parseIntSafe(raw.id, 10, index),
    ssid: raw.ssid ?? '',
    ssidHex: raw.ssidHex ?? '',
    securityType: raw.securityType?.[0] ?? '',
    securityTypeOptions: raw.securityType ?? [],
    signalStrength: parseIntSafe(raw.rssi, 10, UNKNOWN_SIGNAL_STRENGTH),
    extras: { raw },
  });
}
