import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';
import { firstValueFrom, ReplaySubject, timeout } from 'rxjs';

const SCAN_TIMEOUT_MS = 20_000;

/** What the maker's own native code adds to the Wi-Fi plugin, on Android. */
interface HarlundWifiPlugin {
  enforceWiFiUsage(options: { enabled: boolean }): Promise<void>;
  setWifiEnabled(options: { enabled: boolean }): Promise<void>;
}

const harlundWifi = registerPlugin<HarlundWifiPlugin>('HarlundWifiManager');

/** The module and not the plugin: a promise would take a plugin for another promise. */
const load = () => import('@capgo/capacitor-wifi');

export interface ScannedWifiNetwork {
  ssid: string;
  /** dBm */
  rssi: number;
}

/** The phone's Wi-Fi radio. An iPhone lets an app do little more than read the network's name. */
@Injectable({ providedIn: 'root' })
export class WifiControl {
  async isWifiEnabled(): Promise<boolean> {
    return (await (await load()).CapacitorWifi.isEnabled()).enabled;
  }

  setWifiEnabled(enabled: boolean): Promise<void> {
    return harlundWifi.setWifiEnabled({ enabled });
  }

  /** Keeps the app's traffic on the joined network although that has no internet. */
  enforceWiFiUsage(enabled: boolean): Promise<void> {
    return harlundWifi.enforceWiFiUsage({ enabled });
  }

  async getConnectedSSID(): Promise<string> {
    return (await (await load()).CapacitorWifi.getSsid()).ssid;
  }

  async scan(): Promise<ScannedWifiNetwork[]> {
    const { CapacitorWifi } = await load();
    const scanned = new ReplaySubject<void>(1);
    const listener = await CapacitorWifi.addListener('networksScanned', () => scanned.next());
    try {
      await CapacitorWifi.startScan();
      await firstValueFrom(scanned.pipe(timeout(SCAN_TIMEOUT_MS)));
    } finally {
      await listener.remove();
    }
    return (await CapacitorWifi.getAvailableNetworks()).networks;
  }

  /** Joins an open network and sends the app's traffic through it. */
  async connect(ssid: string): Promise<void> {
    await (await load()).CapacitorWifi.connect({ ssid, autoRouteTraffic: true });
  }

  async disconnect(ssid: string): Promise<void> {
    await (await load()).CapacitorWifi.disconnect({ ssid });
  }
}
