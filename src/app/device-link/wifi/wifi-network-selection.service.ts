import { inject, Injectable, signal } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { SignalStrength } from '../../core/util/numbers';
import { PivotMapBase } from '../../core/util/pivot-map';
import { isDeviceAccessPointSsid, matchHubAccessPointSsid } from './device-access-point-names';
import { sortWiFiNetworks, WiFiNetworkInfo } from './wifi-network-info';
import { WifiNetworkPreferencesService } from './wifi-network-preferences.service';

const logger = getLoggerForName('WifiNetworkSelectionService');

/** Keyed by name, the empty one included. Ids won't do: the next scan may give a number to another network. */
class NetworkTable extends PivotMapBase<WiFiNetworkInfo, string> {
  constructor() {
    super('displaySsid');
  }

  protected toKey(name: unknown): string | undefined {
    return typeof name === 'string' ? name : undefined;
  }
}

const levelOf = (network: WiFiNetworkInfo): number => SignalStrength.getLevel(network.signalStrength) ?? 0;

/** The home networks that a device reported, the one that the person chose, and the password typed for it. */
@Injectable({ providedIn: 'root' })
export class WifiNetworkSelectionService {
  readonly networkPreferences = inject(WifiNetworkPreferencesService);

  private readonly table = new NetworkTable();
  /** What each id stood for when it was last reported. */
  private readonly reports = new Map<number, WiFiNetworkInfo>();
  /** The choice from the list before. */
  private former?: WiFiNetworkInfo;
  /** The last password that failed. It outlasts the flow, for the person may begin anew. */
  private rejected?: { name: string; password: string };
  private readonly showsPassword = signal(false);

  /** The access points of the maker's own devices are no home networks. */
  static isBlacklistedSSID(ssid: string): boolean {
    return isDeviceAccessPointSsid(ssid) || matchHubAccessPointSsid().test(ssid);
  }

  static isWhitelistedSSID(ssid: string): boolean {
    return !WifiNetworkSelectionService.isBlacklistedSSID(ssid);
  }

  static isWhitelistedNetwork(network: WiFiNetworkInfo): boolean {
    return WifiNetworkSelectionService.isWhitelistedSSID(network.ssid);
  }

  get networks(): WiFiNetworkInfo[] {
    return sortWiFiNetworks(this.table.filter((network) => WifiNetworkSelectionService.isWhitelistedNetwork(network)));
  }

  get hasSelectedNetwork(): boolean {
    return this.table.hasFocus();
  }

  get targetNetwork(): WiFiNetworkInfo | undefined {
    return this.table.focus;
  }

  get isSecurityTypeEncrypted(): boolean | undefined {
    return this.targetNetwork?.isSecure();
  }

  get wifiPassword(): string {
    return this.targetNetwork?.password ?? '';
  }

  set wifiPassword(password: string) {
    if (this.targetNetwork) this.targetNetwork.password = password;
  }

  /** As the person wished for the chosen network, else whether its password is remembered already. */
  get rememberWifiPassword(): boolean {
    return !!this.targetNetwork?.remembersPassword;
  }

  set rememberWifiPassword(remembers: boolean) {
    if (this.targetNetwork) this.targetNetwork.remembersPassword = remembers;
  }

  get isWifiPasswordVisible(): boolean {
    return this.showsPassword();
  }

  set isWifiPasswordVisible(isVisible: boolean) {
    this.showsPassword.set(isVisible);
  }

  toggleWifiPasswordVisibility(): void {
    this.showsPassword.update((isVisible) => !isVisible);
  }

  /** With nothing, clears the choice. Takes effect at once. */
  selectNetwork(network: WiFiNetworkInfo): Promise<WiFiNetworkInfo>;
  selectNetwork(network?: WiFiNetworkInfo | null): Promise<WiFiNetworkInfo | undefined>;
  async selectNetwork(network?: WiFiNetworkInfo | null): Promise<WiFiNetworkInfo | undefined> {
    const held = this.table.getEntry(network);
    if (held && network) takeOver(held, network);
    return (this.table.focus = held ?? (network ? this.table.insert(network) : undefined));
  }

  /** A remembered password fills a new row only, so polling can go on while the person types. */
  async upsertNetworkWithLoadedMetadata(network: WiFiNetworkInfo): Promise<WiFiNetworkInfo> {
    const isNew = !this.table.getEntry(network);
    const row = this.upsertNetworkWithStatusGuard(network);
    if (!isNew) return row;
    const { ssid, displaySsid: name } = row;
    if (this.former?.displaySsid === name) {
      const { password, remembersPassword } = this.former;
      Object.assign(row, { password, remembersPassword });
    }
    const { password } = await this.networkPreferences.loadNetworkMetadata({ ssid, password: '' });
    const hasFailed = this.rejected?.name === name && this.rejected.password === password;
    if (!hasFailed) row.password ||= password;
    row.remembersPassword ??= password !== '';
    return row;
  }

  /** Keeps one row a name. Of two networks with one name, the row describes the first of the higher signal level. */
  upsertNetworkWithStatusGuard(network: WiFiNetworkInfo): WiFiNetworkInfo {
    const displaced = this.table.getEntry(this.reports.get(network.id));
    this.reports.set(network.id, new WiFiNetworkInfo(network));
    if (displaced && !this.isCurrent(displaced)) this.followRenumbering(displaced);

    const held = this.table.getEntry(network);
    if (!held) return this.table.insert(network);
    if (held.id !== network.id && this.isCurrent(held)) {
      logger.warn(`"${held.displaySsid}" is reported twice, as ${held.id} and ${network.id}`);
      if (levelOf(network) <= levelOf(held)) return held;
      logger.info(`replacing strength ${held.signalStrength} by ${network.signalStrength}`);
    }
    return takeOver(held, network);
  }

  /** The chosen network's password has failed, so it comes back neither as typed nor as remembered. */
  rejectPassword(): void {
    const { targetNetwork, wifiPassword: password } = this;
    if (!targetNetwork || !password) return;
    this.rejected = { name: targetNetwork.displaySsid, password };
    this.wifiPassword = '';
  }

  /** Stores or forgets the chosen network's password, as the person wished. False without a choice. */
  async savePasswordIfNecessary(): Promise<boolean> {
    const network = this.targetNetwork;
    if (!network) {
      logger.warn('no focus set, skipping');
      return false;
    }
    this.rejected = undefined;
    if (this.rememberWifiPassword) await this.networkPreferences.saveNetworkMetadata(network);
    else await this.networkPreferences.removeNetworkMetadata(network);
    return true;
  }

  /** Empties the list for another scan. What was typed comes back with its network. */
  beginNewList(): void {
    const former = this.targetNetwork ?? this.former;
    this.resetNetworkCache();
    this.former = former;
  }

  resetNetworkCache(): void {
    this.former = undefined;
    this.table.clear();
    this.reports.clear();
  }

  /** The row's id still stands for the row's network. */
  private isCurrent(row: WiFiNetworkInfo): boolean {
    return this.reports.get(row.id)?.displaySsid === row.displaySsid;
  }

  /** The row's new id may have come earlier in the list, when it looked like a second network of that name. */
  private followRenumbering(row: WiFiNetworkInfo): void {
    const namesakes = [...this.reports.values()].filter(({ displaySsid }) => displaySsid === row.displaySsid);
    if (namesakes.length) takeOver(row, sortWiFiNetworks(namesakes)[0]);
  }
}

function takeOver(row: WiFiNetworkInfo, report: WiFiNetworkInfo): WiFiNetworkInfo {
  const { password, remembersPassword } = row;
  return Object.assign(row, report, { password: report.password || password, remembersPassword });
}
