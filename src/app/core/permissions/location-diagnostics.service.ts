/*
 * Follows the phone's location setting and the app's permission for it, and checks whether
 * location can be used. Pushed values go through consumeLocationStateChange, which parses, stores
 * and then emits them. On Android they update the mode, so the status there comes from
 * requestAuthorization and not from the listener. The capability check pairs each obstacle with an
 * error code for getNextAuthorizationError. The precise location has its own pair of methods,
 * which leave the stored status untouched.
 */
import { inject, Injectable, signal } from '@angular/core';
import { filter, map, Subject } from 'rxjs';
import { AppPlatform } from '../platform/app-platform';
import { DiagnosticsPlugin, LocationMode, PermissionStatus } from '../platform/plugins/diagnostics';
import { PHONE_ACCESS } from '../platform/plugins/phone-access.token';
import { assertPromise } from '../util/errors';
import { assertAccess, isGranted, nextAccessError, parsePermissionStatus, parseState } from './access-check';

/**
 * The values repeat their keys, and nextAccessError is given the whole enum.
 */
export enum LocationDiagnosticsError {
  INVALID_PLATFORM = 'INVALID_PLATFORM',
  LOCATION_NOT_ENABLED = 'LOCATION_NOT_ENABLED',
  LOCATION_NOT_PERMITTED = 'LOCATION_NOT_PERMITTED',
  INTERNAL_ERROR = 'INTERNAL_ERROR',
  UNKNOWN = 'UNKNOWN',
  NONE = 'NONE',
}

/** Android tells of its location setting, other phones of the app's permission. */
export type LocationState =
  { state: LocationMode; isLocationMode: true } | { state: PermissionStatus; isPermissionStatus: true };

/**
 * The modes that a raw value may be matched with; UNKNOWN is the fallback and so isn't listed.
 */
const modes = [
  LocationMode.HIGH_ACCURACY,
  LocationMode.BATTERY_SAVING,
  LocationMode.DEVICE_ONLY,
  LocationMode.LOCATION_OFF,
];

/** Whether the app can use location now, and what is lacking if not. */
@Injectable({ providedIn: 'root' })
export class LocationDiagnosticsService {
  private readonly phone: DiagnosticsPlugin = inject(PHONE_ACCESS);
  /**
   * Neither subject replays, so those who subscribe late have to start from the lastReceived
   * getters.
   */
  private readonly rawStates = new Subject<unknown>();
  private readonly states = new Subject<LocationState>();
  /**
   * Null until the first change arrives, while mode and status start as UNKNOWN.
   */
  private readonly state = signal<LocationState | null>(null);
  private readonly mode = signal(LocationMode.UNKNOWN);
  private readonly status = signal(PermissionStatus.UNKNOWN);

  readonly onRawStateChange = this.rawStates.asObservable();
  readonly onStateChange = this.states.asObservable();
  /**
   * Emits on Android alone, since elsewhere the changes have no isLocationMode key.
   */
  readonly onLocationModeChange = this.states.pipe(
    filter((change) => 'isLocationMode' in change),
    map(({ state }) => state),
  );
  /**
   * The counterpart for the other phones. On Android it stays silent even when a request changes
   * the status.
   */
  readonly onPermissionStatusChange = this.states.pipe(
    filter((change) => 'isPermissionStatus' in change),
    map(({ state }) => state),
  );

  /** Whether the app wants the location also while it is in the background. */
  requireContinuousAccess = false;

  /**
   * Picks one of the plugin's own constants. It is evaluated at each request, so a change of
   * requireContinuousAccess counts from the next one.
   */
  get preferredAccessMode(): unknown {
    return this.phone.locationAuthorizationMode[this.requireContinuousAccess ? 'ALWAYS' : 'WHEN_IN_USE'];
  }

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

  assertHasLocationCapabilities(): Promise<true> {
    // The location setting of the phone is listed before the app's permission, so with both
    // lacking the user is first sent to switch location on.
    return assertAccess([
      [LocationDiagnosticsError.INVALID_PLATFORM, () => AppPlatform.isNativeShell],
      [LocationDiagnosticsError.INTERNAL_ERROR, () => this.enableStateChangeListener()],
      [LocationDiagnosticsError.LOCATION_NOT_ENABLED, () => this.assertLocationIsEnabled()],
      [LocationDiagnosticsError.LOCATION_NOT_PERMITTED, () => this.assertLocationIsAuthorized()],
    ]);
  }

  getNextAuthorizationError(): Promise<LocationDiagnosticsError> {
    return nextAccessError(LocationDiagnosticsError, () => this.assertHasLocationCapabilities());
  }

  /** The one handler that the plugin gets, so that it may be registered before every check. */
  readonly consumeLocationStateChange = (raw: unknown): void => {
    // Has to come before the emissions, as it fills the mode or status signal that subscribers may
    // read.
    const change = this.parseRawStateChange(raw);
    this.state.set(change);
    this.rawStates.next(raw);
    this.states.next(change);
  };

  /**
   * Has a side effect despite its name: it replaces the stored mode or status. The two parsers
   * below it without Cache in their name only translate.
   */
  parseRawStateChange(raw: unknown): LocationState {
    if (!AppPlatform.isAndroid) {
      return { state: this.parseAndCacheNativePermissionStatus(raw), isPermissionStatus: true };
    }
    this.mode.set(this.parseNativeLocationMode(raw));
    return { state: this.mode(), isLocationMode: true };
  }

  parseNativeLocationMode(raw: unknown): LocationMode {
    return parseState(modes, this.phone.locationMode, raw, LocationMode.UNKNOWN);
  }

  parseNativePermissionStatus(raw: unknown): PermissionStatus {
    return parsePermissionStatus(this.phone.permissionStatus, raw);
  }

  parseAndCacheNativePermissionStatus(raw: unknown): PermissionStatus {
    // Used for pushed values and for the answer to a request, so the status getters reflect
    // whichever came last.
    this.status.set(this.parseNativePermissionStatus(raw));
    return this.status();
  }

  async enableStateChangeListener(): Promise<true> {
    // Passes the same function object each time. It is an arrow function because the plugin calls
    // it without this service as its receiver.
    await this.phone.registerLocationStateChangeHandler(this.consumeLocationStateChange);
    return true;
  }

  async assertLocationIsEnabled(): Promise<true> {
    return assertPromise(await this.phone.isLocationEnabled(), true as const);
  }

  async assertLocationIsAuthorized(): Promise<true> {
    // Asks the phone directly, so the result doesn't depend on a stored status that may be out of
    // date.
    return assertPromise(await this.phone.isLocationAuthorized(), true as const);
  }

  /** An approximate location, which other uses make do with, doesn't count here. */
  async getPreciseStatus(): Promise<PermissionStatus> {
    // Not stored: a refused precise location would otherwise look like a refusal of location
    // altogether.
    return this.parseNativePermissionStatus(await this.phone.getPreciseLocationStatus());
  }

  async requestPreciseAuthorization(): Promise<boolean> {
    // Not stored either, so hasDeniedAlwaysPermissionStatus tells nothing about this request.
    return isGranted(this.parseNativePermissionStatus(await this.phone.requestPreciseLocation()));
  }

  async requestAuthorization(): Promise<boolean> {
    // Stores the status first and then reduces it to a boolean, so a caller that gets false can
    // look at the getters for the kind of refusal.
    return isGranted(
      this.parseAndCacheNativePermissionStatus(await this.phone.requestLocationAuthorization(this.preferredAccessMode)),
    );
  }
}
