import { inject, Injectable } from '@angular/core';
import { firstValueFrom, timeout } from 'rxjs';
import { AppPlatform } from '../platform/app-platform';
import { BluetoothState } from '../platform/plugins/diagnostics';
import { PHONE_ACCESS } from '../platform/plugins/phone-access.token';
import { RetryLoop, retryLoopObservable, RetryOptions } from '../util/retry';
import { assertAccess, nextAccessError } from './base/access-check';
import { BluetoothDiagnosticsBase } from './base/bluetooth-diagnostics.base';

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

/** Whether the app can use Bluetooth now, and what is lacking if not. */
@Injectable({ providedIn: 'root' })
export class BluetoothDiagnosticsService extends BluetoothDiagnosticsBase {
  private readonly phone = inject(PHONE_ACCESS);

  constructor() {
    super(inject(PHONE_ACCESS), AppPlatform);
  }

  assertHasBluetoothCapabilities(): Promise<true> {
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

  hasBluetoothLEhSupport(): Promise<boolean> {
    return this.isLowEnergySupported();
  }

  requestAuthorization(): Promise<boolean> {
    return this.request();
  }

  async assertIsEnabled(): Promise<unknown> {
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
        throw state;
      default:
        return this.waitForTargetState(BluetoothState.POWERED_ON, { max: 2, delay: 500 });
    }
  }

  waitForTargetState(target: BluetoothState, options: RetryOptions = { max: 3, delay: 1000 }): Promise<true> {
    return firstValueFrom(retryLoopObservable(() => this.assertHasTargetState(target), options));
  }

  /** The radio must have told its state before a scan: right after a change it can be behind the phone's own. */
  @RetryLoop({ max: 2, delay: 1000 })
  async syncPluginStates(): Promise<true> {
    await firstValueFrom(this.phone.watchBluetoothState().pipe(timeout(3000)));
    return true;
  }
}
