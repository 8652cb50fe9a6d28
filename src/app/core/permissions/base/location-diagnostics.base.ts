/*
 * Turns the raw values that the plugin reports about location into typed states and remembers the
 * latest ones. A raw value enters through consumeLocationStateChange, which parses it, stores it
 * in signals and then emits it on the streams. Android values are read as a location mode, others
 * as a permission status. The answer to a permission request takes a shorter way: it updates the
 * stored status and emits nothing here. Changes reach the handler once enableStateChangeListener
 * has registered it.
 */
import { signal } from '@angular/core';
import { filter, map, Subject } from 'rxjs';
import { DiagnosticsPlugin, LocationMode, PermissionStatus } from '../../platform/plugins/diagnostics';
import { assertPromise } from '../../util/errors';
import { isGranted, parsePermissionStatus, parseState, PlatformView } from './access-check';

/** Android tells of its location setting, other phones of the app's permission. */
export type LocationState =
  { state: LocationMode; isLocationMode: true } | { state: PermissionStatus; isPermissionStatus: true };

const modes = [
  LocationMode.HIGH_ACCURACY,
  LocationMode.BATTERY_SAVING,
  LocationMode.DEVICE_ONLY,
  LocationMode.LOCATION_OFF,
];

/** What the phone says about location, remembered and asked afresh. */
export abstract class LocationDiagnosticsBase {
  /**
   * Plain subjects replay nothing, so a late subscriber hears only the next change. What came
   * before is read from the signals below.
   */
  private readonly rawStates = new Subject<unknown>();
  private readonly states = new Subject<LocationState>();
  private readonly state = signal<LocationState | null>(null);
  private readonly mode = signal(LocationMode.UNKNOWN);
  private readonly status = signal(PermissionStatus.UNKNOWN);

  readonly onRawStateChange = this.rawStates.asObservable();
  readonly onStateChange = this.states.asObservable();
  /**
   * Silent on phones other than Android, where changes carry the isPermissionStatus key instead.
   */
  readonly onLocationModeChange = this.states.pipe(
    filter((change) => 'isLocationMode' in change),
    map(({ state }) => state),
  );
  readonly onPermissionStatusChange = this.states.pipe(
    filter((change) => 'isPermissionStatus' in change),
    map(({ state }) => state),
  );

  constructor(
    protected readonly plugin: DiagnosticsPlugin,
    protected readonly platform: PlatformView,
  ) {}

  get lastReceivedState(): LocationState | null {
    return this.state();
  }

  get lastReceivedLocationMode(): LocationMode {
    return this.mode();
  }

  get lastReceivedPermissionStatus(): PermissionStatus {
    return this.status();
  }

  get hasDeniedAlwaysPermissionStatus(): boolean {
    return this.status() === PermissionStatus.DENIED_ALWAYS;
  }

  /** The one handler that the plugin gets, so that it may be registered before every check. */
  readonly consumeLocationStateChange = (raw: unknown): void => {
    // Parsing comes first because it also fills the mode or status signal. A subscriber that reads
    // one of the lastReceived getters while it is being notified thus sees the new value already.
    const change = this.parseRawStateChange(raw);
    this.state.set(change);
    this.rawStates.next(raw);
    this.states.next(change);
  };

  /**
   * Not a pure parser: it overwrites the remembered mode on Android and the remembered status
   * elsewhere.
   */
  parseRawStateChange(raw: unknown): LocationState {
    if (!this.platform.isAndroid) {
      return { state: this.parseAndCacheNativePermissionStatus(raw), isPermissionStatus: true };
    }
    this.mode.set(this.parseNativeLocationMode(raw));
    return { state: this.mode(), isLocationMode: true };
  }

  parseNativeLocationMode(raw: unknown): LocationMode {
    return parseState(modes, this.plugin.locationMode, raw, LocationMode.UNKNOWN);
  }

  parseNativePermissionStatus(raw: unknown): PermissionStatus {
    return parsePermissionStatus(this.plugin.permissionStatus, raw);
  }

  parseAndCacheNativePermissionStatus(raw: unknown): PermissionStatus {
    this.status.set(this.parseNativePermissionStatus(raw));
    return this.status();
  }

  async enableStateChangeListener(): Promise<true> {
    await this.plugin.registerLocationStateChangeHandler(this.consumeLocationStateChange);
    return true;
  }

  async assertLocationIsEnabled(): Promise<true> {
    return assertPromise(await this.plugin.isLocationEnabled(), true as const);
  }

  async assertLocationIsAuthorized(): Promise<true> {
    return assertPromise(await this.plugin.isLocationAuthorized(), true as const);
  }

  /**
   * Stores the answer before judging it, so hasDeniedAlwaysPermissionStatus reflects a refusal as
   * soon as this resolves.
   */
  protected async request(mode?: unknown): Promise<boolean> {
    return isGranted(this.parseAndCacheNativePermissionStatus(await this.plugin.requestLocationAuthorization(mode)));
  }
}
