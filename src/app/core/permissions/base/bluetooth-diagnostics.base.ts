/*
 * Keeps the last Bluetooth state in a signal and tells each new one to subscribers. States come
 * from two sources, the plugin's change handler and explicit loading, and both pass through
 * `consumeStateChange`, so the signal and the streams agree. The checks load afresh before they
 * judge, while the getters only read what was received last. Subclasses put these parts together
 * into a full access check.
 */
import { signal } from '@angular/core';
import { firstValueFrom, map, Subject, timeout } from 'rxjs';
import { BluetoothState, DiagnosticsPlugin } from '../../platform/plugins/diagnostics';
import { regardless } from '../../util/async';
import { assertPromise } from '../../util/errors';
import { getLoggerForName } from '../../util/logging';
import { retryLoopObservable, RetryOptions } from '../../util/retry';
import { parseState, PlatformView } from './access-check';

const logger = getLoggerForName('BluetoothDiagnosticsService');

const states = [
  BluetoothState.UNKNOWN,
  BluetoothState.UNAUTHORIZED,
  BluetoothState.RESETTING,
  BluetoothState.POWERED_OFF,
  BluetoothState.POWERING_OFF,
  BluetoothState.POWERING_ON,
  BluetoothState.POWERED_ON,
];

/** What the phone says about Bluetooth, remembered and asked afresh. */
export abstract class BluetoothDiagnosticsBase {
  private readonly rawStates = new Subject<unknown>();
  /**
   * `NONE` means that nothing has been received yet; `UNKNOWN` is what a raw value becomes that
   * matches no entry of the plugin's table.
   */
  private readonly state = signal(BluetoothState.NONE);

  readonly onRawStateChange = this.rawStates.asObservable();
  readonly onStateChange = this.rawStates.pipe(map((raw) => this.parseNativeState(raw)));

  constructor(
    protected readonly plugin: DiagnosticsPlugin,
    protected readonly platform: PlatformView,
  ) {}

  get lastReceivedState(): BluetoothState {
    return this.state();
  }

  get isEnabled(): boolean {
    return this.state() === BluetoothState.POWERED_ON;
  }

  get hasKnownState(): boolean {
    return this.state() !== BluetoothState.NONE && this.state() !== BluetoothState.UNKNOWN;
  }

  get hasUnauthorizedState(): boolean {
    return !this.hasKnownState || this.state() === BluetoothState.UNAUTHORIZED;
  }

  /** An iPhone tells no state before the person has answered. */
  get isAuthorized(): boolean {
    // Before any state has come, an iPhone counts as not authorized and other platforms count as
    // authorized.
    return this.platform.isIOS ? !this.hasUnauthorizedState : this.state() !== BluetoothState.UNAUTHORIZED;
  }

  /** The one handler that the plugin gets, so that it may be registered before every check. */
  readonly consumeStateChange = (raw: unknown): void => {
    // The signal is set before the raw value goes out, so a subscriber that reads `isAuthorized`
    // or `isEnabled` already sees the new state.
    this.state.set(this.parseNativeState(raw));
    this.rawStates.next(raw);
  };

  parseNativeState(raw: unknown): BluetoothState {
    return parseState(states, this.plugin.bluetoothState, raw, BluetoothState.UNKNOWN);
  }

  async loadCurrentState(): Promise<BluetoothState> {
    // Goes through the handler, so subscribers also hear of a state that was asked for, even when
    // it hasn't changed.
    this.consumeStateChange(await this.plugin.getBluetoothState());
    return this.state();
  }

  async hasTargetState(target: BluetoothState): Promise<boolean> {
    const state = await this.loadCurrentState();
    logger.debug(`expected state ${target}, actual state ${state}`);
    return state === target;
  }

  async assertHasTargetState(target: BluetoothState): Promise<true> {
    if (await this.hasTargetState(target)) return true;
    throw target;
  }

  waitForKnownBluetoothState(options: RetryOptions = { max: 5, delay: 1000 }): Promise<BluetoothState> {
    const load = async () => {
      const state = await this.loadCurrentState();
      // The throw is what makes the retry loop look again; a known state, also `UNAUTHORIZED` or
      // `POWERED_OFF`, ends the loop.
      if (!this.hasKnownState) throw `unknown_state=${state}`;
      return state;
    };
    return firstValueFrom(retryLoopObservable(load, options));
  }

  async enableStateChangeListener(): Promise<true> {
    await this.plugin.registerBluetoothStateChangeHandler(this.consumeStateChange);
    return true;
  }

  async assertHasBluetoothAuthorization(): Promise<true> {
    // Without this wait an iPhone that has told nothing yet would be judged as not authorized.
    await this.waitForKnownBluetoothState();
    return assertPromise(this.isAuthorized, true as const);
  }

  /** Only Android lets an app do that. */
  async attemptToPowerOnBluetooth(): Promise<boolean> {
    if (!this.platform.isAndroid) return false;
    // True means that the plugin's call went through; the remembered state isn't touched here.
    return this.plugin.setBluetoothState(true).then(
      () => true,
      () => false,
    );
  }

  protected async isLowEnergySupported(): Promise<boolean> {
    return !this.platform.isAndroid || !!(await regardless(this.plugin.hasBluetoothLESupport()));
  }

  /** Fails when the phone tells of no change within 5 s. */
  protected async request(): Promise<boolean> {
    // On Android anything but a remembered `UNAUTHORIZED` is enough, so no request is made then.
    if (this.platform.isAndroid && this.isAuthorized) return true;
    await this.enableStateChangeListener();
    // On Android the request itself lasts until the person has answered.
    const change = this.platform.isAndroid || firstValueFrom(this.onStateChange.pipe(timeout(5000)));
    // `firstValueFrom` has subscribed before the request goes out. The order matters because the
    // subject replays nothing and a quick answer would be lost. The first state that arrives ends
    // the wait, whatever it is, and the line below judges it.
    await Promise.all([change, this.plugin.requestBluetoothAuthorization()]);
    return this.isAuthorized;
  }
}
