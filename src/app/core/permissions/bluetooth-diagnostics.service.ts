/*
 * Tracks the state of the Bluetooth radio and checks step by step whether the app can use it.
 * Values pushed by the phone and values read by loadCurrentState pass through the same handler,
 * consumeStateChange, which updates one signal and then emits. The getters judge that signal
 * without asking the phone, so their answers are as old as the last value received. The capability
 * check pairs each obstacle with an error code, and getNextAuthorizationError turns its outcome
 * into such a code.
 */
import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, map, Subject, timeout } from 'rxjs';
import { AppPlatform } from '../platform/app-platform';
import { BluetoothState } from '../platform/plugins/diagnostics';
import { PHONE_ACCESS } from '../platform/plugins/phone-access.token';
import { regardless } from '../util/async';
import { assertPromise, codedError } from '../util/errors';
import { getLoggerForName } from '../util/logging';
import { RetryLoop, retryLoop, RetryOptions } from '../util/retry';
import { assertAccess, nextAccessError, parseState } from './access-check';

/**
 * The values repeat their keys, and the enum as a whole is handed to nextAccessError, so a new
 * obstacle needs an entry here as well as a check.
 */
export enum BluetoothDiagnosticsError {
  NOT_NATIVE_PLATFORM = 'NOT_NATIVE_PLATFORM',
  REGISTER_LISTENER_ERROR = 'REGISTER_LISTENER_ERROR',
  PLUGINS_NOT_SYNCED = 'PLUGINS_NOT_SYNCED',
  NOT_SUPPORTED = 'NOT_SUPPORTED',
  NOT_AUTHORIZED = 'NOT_AUTHORIZED',
  NOT_POWERED_ON = 'NOT_POWERED_ON',
  INTERNAL_ERROR = 'INTERNAL_ERROR',
  LOCATION_NOT_PERMITTED = 'LOCATION_NOT_PERMITTED',
  UNKNOWN = 'UNKNOWN',
  NONE = 'NONE',
}

const logger = getLoggerForName('BluetoothDiagnosticsService');

/**
 * The states that a raw value may be matched with. NONE is left out because it stands for nothing
 * received yet.
 */
const states = [
  BluetoothState.UNKNOWN,
  BluetoothState.UNAUTHORIZED,
  BluetoothState.RESETTING,
  BluetoothState.POWERED_OFF,
  BluetoothState.POWERING_OFF,
  BluetoothState.POWERING_ON,
  BluetoothState.POWERED_ON,
];

/** Whether the app can use Bluetooth now, and what is lacking if not. */
@Injectable({ providedIn: 'root' })
export class BluetoothDiagnosticsService {
  private readonly phone = inject(PHONE_ACCESS);
  private readonly rawStates = new Subject<unknown>();
  private readonly state = signal(BluetoothState.NONE);

  readonly onRawStateChange = this.rawStates.asObservable();
  /**
   * Parses the raw value on its own for each subscriber, but consumeStateChange has set the signal
   * by then, so both agree.
   */
  readonly onStateChange = this.rawStates.pipe(map((raw) => this.parseNativeState(raw)));

  /** Awaited in each check, for other plugins that follow the radio. */
  onSyncPluginStates: () => Promise<unknown> = async () => undefined;

  get lastReceivedState(): BluetoothState {
    return this.state();
  }

  get isEnabled(): boolean {
    return this.state() === BluetoothState.POWERED_ON;
  }

  /**
   * NONE means that nothing has arrived, UNKNOWN that what arrived said nothing useful. Either way
   * there is nothing to judge by.
   */
  get hasKnownState(): boolean {
    return this.state() !== BluetoothState.NONE && this.state() !== BluetoothState.UNKNOWN;
  }

  /**
   * Counts an unknown state as unauthorized, which is the cautious reading that isAuthorized needs
   * on iOS. With NONE, isAuthorized is thus false on iOS and true on Android.
   */
  get hasUnauthorizedState(): boolean {
    return !this.hasKnownState || this.state() === BluetoothState.UNAUTHORIZED;
  }

  /** An iPhone tells no state before the person has answered. */
  get isAuthorized(): boolean {
    return AppPlatform.isIOS ? !this.hasUnauthorizedState : this.state() !== BluetoothState.UNAUTHORIZED;
  }

  assertHasBluetoothCapabilities(): Promise<true> {
    // Runs from the platform to the power of the radio, from what the user can't change to what is
    // easily put right. The listener comes before the checks that depend on the state.
    return assertAccess([
      [BluetoothDiagnosticsError.NOT_NATIVE_PLATFORM, () => AppPlatform.isNativeShell],
      [BluetoothDiagnosticsError.REGISTER_LISTENER_ERROR, () => this.enableStateChangeListener()],
      [BluetoothDiagnosticsError.NOT_SUPPORTED, () => this.hasBluetoothLEhSupport()],
      [BluetoothDiagnosticsError.NOT_AUTHORIZED, () => this.assertHasBluetoothAuthorization()],
      [BluetoothDiagnosticsError.PLUGINS_NOT_SYNCED, () => this.syncPluginStates()],
      [BluetoothDiagnosticsError.NOT_POWERED_ON, () => this.assertIsEnabled()],
    ]);
  }

  getNextAuthorizationError(): Promise<BluetoothDiagnosticsError> {
    return nextAccessError(BluetoothDiagnosticsError, () => this.assertHasBluetoothCapabilities());
  }

  async assertIsEnabled(): Promise<unknown> {
    // Android is asked once and has to be on already. Elsewhere a radio in transition gets a few
    // more tries.
    return AppPlatform.isAndroid ? this.assertHasTargetState(BluetoothState.POWERED_ON) : this.waitForPoweredOnState();
  }

  /** Gives a radio that is about to be ready another moment. */
  async waitForPoweredOnState(): Promise<unknown> {
    const state = await this.loadCurrentState();
    switch (state) {
      case BluetoothState.POWERED_ON:
        return state;
      case BluetoothState.UNAUTHORIZED:
      case BluetoothState.POWERING_OFF:
      case BluetoothState.POWERED_OFF:
        // These states won't turn into POWERED_ON by waiting, so this fails at once with the
        // actual state as the code.
        throw codedError(state);
      default:
        // Reached by RESETTING, POWERING_ON and UNKNOWN, for instance. The wait is shorter than
        // the default of waitForTargetState, with a delay of 500 instead of 1000.
        return this.waitForTargetState(BluetoothState.POWERED_ON, { max: 2, delay: 500 });
    }
  }

  waitForTargetState(target: BluetoothState, options: RetryOptions = { max: 3, delay: 1000 }): Promise<true> {
    return retryLoop(() => this.assertHasTargetState(target), options);
  }

  /** The radio must have told its state before a scan: right after a change it can be behind the phone's own. */
  @RetryLoop({ max: 2, delay: 1000 })
  async syncPluginStates(): Promise<true> {
    // Takes the first value and unsubscribes. If none comes within 3 s the timeout rejects, which
    // is what makes the retry loop step in.
    await firstValueFrom(this.phone.watchBluetoothState().pipe(timeout(3000)));
    await this.onSyncPluginStates();
    return true;
  }

  /** The one handler that the plugin gets, so that it may be registered before every check. */
  readonly consumeStateChange = (raw: unknown): void => {
    // The signal is set before the emission, so subscribers that use the getters see the new
    // state.
    this.state.set(this.parseNativeState(raw));
    this.rawStates.next(raw);
  };

  parseNativeState(raw: unknown): BluetoothState {
    return parseState(states, this.phone.bluetoothState, raw, BluetoothState.UNKNOWN);
  }

  async loadCurrentState(): Promise<BluetoothState> {
    // Reading goes through the handler too, so each read also emits on the streams, even if the
    // state is the same as before.
    this.consumeStateChange(await this.phone.getBluetoothState());
    return this.state();
  }

  async hasTargetState(target: BluetoothState): Promise<boolean> {
    const state = await this.loadCurrentState();
    logger.debug(`expected state ${target}, actual state ${state}`);
    return state === target;
  }

  async assertHasTargetState(target: BluetoothState): Promise<true> {
    if (await this.hasTargetState(target)) return true;
    // Carries the state that was wanted, not the one found; the latter is only in the debug log.
    throw codedError(target);
  }

  waitForKnownBluetoothState(options: RetryOptions = { max: 5, delay: 1000 }): Promise<BluetoothState> {
    const load = async () => {
      const state = await this.loadCurrentState();
      // An unknown state is thrown so that the loop tries again. After the last try the caller
      // gets a rejection.
      if (!this.hasKnownState) throw new Error(`unknown_state=${state}`);
      return state;
    };
    return retryLoop(load, options);
  }

  async enableStateChangeListener(): Promise<true> {
    await this.phone.registerBluetoothStateChangeHandler(this.consumeStateChange);
    return true;
  }

  async assertHasBluetoothAuthorization(): Promise<true> {
    // A verdict on an unknown state would be wrong on both platforms: iOS would read it as a
    // refusal, Android as a permission. Hence the wait.
    await this.waitForKnownBluetoothState();
    return assertPromise(this.isAuthorized, true as const);
  }

  /** Only Android lets an app do that. */
  async attemptToPowerOnBluetooth(): Promise<boolean> {
    if (!AppPlatform.isAndroid) return false;
    // Failure becomes false and doesn't reject. True says that the call went through; the state
    // isn't read again here.
    return this.phone.setBluetoothState(true).then(
      () => true,
      () => false,
    );
  }

  async hasBluetoothLEhSupport(): Promise<boolean> {
    // Only Android is asked. The double negation turns a missing answer into false.
    return !AppPlatform.isAndroid || !!(await regardless(this.phone.hasBluetoothLESupport()));
  }

  /** Fails when the phone tells of no change within 5 s. */
  async requestAuthorization(): Promise<boolean> {
    // On Android any state but UNAUTHORIZED counts as authorized, so no request is made then.
    if (AppPlatform.isAndroid && this.isAuthorized) return true;
    // Must be registered before the request, or the answer wouldn't reach the stream that is
    // awaited below.
    await this.enableStateChangeListener();
    // On Android the request itself lasts until the person has answered.
    const change = AppPlatform.isAndroid || firstValueFrom(this.onStateChange.pipe(timeout(5000)));
    // The wait has subscribed already when the request starts, so a quick answer isn't missed. If
    // either of the two fails, the whole request rejects.
    await Promise.all([change, this.phone.requestBluetoothAuthorization()]);
    return this.isAuthorized;
  }
}
