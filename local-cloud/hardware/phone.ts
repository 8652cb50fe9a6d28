import { homeSsid } from './boxed.ts';
import type { Device } from './device.ts';
import type { Hardware } from './hardware.ts';

/** A page of the app that is open on the phone. */
export interface OpenApp {
  readonly isScanning: boolean;
  onNetworkChanged(): void;
  close(): void;
}

const wayHomeMs = 2000;

/** One phone's Wi-Fi, which outlasts the pages that run on it. It has no mobile data. */
export class Phone {
  platform = 'android';
  ssid: string | null = homeSsid;
  isWifiOn = true;
  isWifiEnforced = false;
  radioRestarts = 0;
  /** Having lost its network, it does not find home by itself. */
  staysOffline = false;
  readonly apps = new Set<OpenApp>();
  /** The last network that was no access point. */
  private home = homeSsid;

  constructor(
    private readonly hardware: Hardware,
    readonly id: string,
  ) {}

  get hasInternet(): boolean {
    return !!this.hardware.network(this.ssid)?.hasInternet;
  }

  /** Null leaves the network. */
  join(ssid: string | null): void {
    this.ssid = ssid;
    if (this.hardware.network(ssid)) this.home = ssid!;
    for (const app of this.apps) app.onNetworkChanged();
    if (ssid === null) this.findHome();
  }

  findHome(): void {
    this.hardware.later(wayHomeMs, () => {
      const isLost = this.ssid === null && this.isWifiOn && !this.staysOffline;
      if (isLost && this.hardware.network(this.home)) this.join(this.home);
    });
  }

  switchWifi(isOn: boolean): void {
    if (isOn === this.isWifiOn) return;
    this.isWifiOn = isOn;
    if (isOn) this.radioRestarts++;
    this.join(null);
  }

  checkNetwork(): void {
    if (this.ssid !== null && !this.hardware.network(this.ssid) && !this.accessPoint()) this.join(null);
  }

  /** The device that answers at 10.10.0.1. Android sends nothing into a network without internet unless it is made to. */
  reachedAccessPoint(): Device | undefined {
    return this.platform === 'ios' || this.isWifiEnforced ? this.accessPoint() : undefined;
  }

  /** The device with this address in the network that the phone is on. */
  neighbour(address: string): Device | undefined {
    if (!this.hasInternet) return undefined;
    return this.hardware.devices.find(
      ({ state, isAwake }) => state.localIP === address && state.ssid === this.ssid && isAwake,
    );
  }

  switchOff(): void {
    for (const app of [...this.apps]) app.close();
  }

  toJSON() {
    const { id, platform, ssid, isWifiOn, isWifiEnforced, radioRestarts, staysOffline } = this;
    const isScanning = [...this.apps].some((app) => app.isScanning);
    return { id, platform, ssid, isWifiOn, isWifiEnforced, isScanning, radioRestarts, staysOffline };
  }

  private accessPoint(): Device | undefined {
    return this.hardware.devices.find(({ accessPoint }) => accessPoint === this.ssid);
  }
}
