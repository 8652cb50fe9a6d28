import { inject, Injectable, signal } from '@angular/core';
import { ExceptionCode } from '@capacitor/core';
import { firstValueFrom, fromEvent, map, merge, timer } from 'rxjs';
import { NativeSettingsNavigatorService } from '../../core/permissions/native-settings-navigator.service';
import { AppPlatform } from '../../core/platform/app-platform';
import { WifiControl } from '../../core/platform/plugins/wifi-control';
import { regardless, sleep } from '../../core/util/async';
import { assert } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { retryLoop, RetryLoopState, RetryLoopStateMachine } from '../../core/util/retry';
import { optInteger } from '../../core/util/values';
import { ConnectionManagerService } from '../../session/connection/connection-manager.service';
import { HttpClientMaskService } from '../../session/connection/http-client-mask.service';
import { HarlundWifiManager } from './harlund-wifi-manager';
import { NgIotNetworkManager } from './iot-network-manager';

const logger = getLoggerForName('WifiDirectConnectionStateMachineService');

const RESUME_WAIT_MS = 60_000;
const ONLINE_CHECK_TIMEOUT_SECONDS = 3;
/** The share of the online checks after which Android's radio is restarted. */
const RADIO_RESTART_SHARE = 0.67;

/**
 * Waits for the person to join a device's access point in the phone's settings, and later for the phone to be back on
 * the internet. In between, the services that need the internet are switched off.
 */
@Injectable({ providedIn: 'root' })
export class WifiDirectConnectionStateMachineService {
  private readonly wifiControl = inject(WifiControl);
  private readonly networkManager = inject(NgIotNetworkManager);
  private readonly wifiManager = inject(HarlundWifiManager);
  private readonly connection = inject(ConnectionManagerService);
  private readonly settings = inject(NativeSettingsNavigatorService);
  private readonly httpMask = inject(HttpClientMaskService);

  /** True when the phone is on the device's network and the device answers. */
  onTestForWifiDirectConnection: () => Promise<boolean> = () => Promise.resolve(false);
  /** ms */
  cancelDisplayOptionsTimeout = 20_000;

  private readonly loop = new RetryLoopStateMachine(() => this.performWifiDirectConnectionTest(), {
    max: 30,
    delay: 1000,
  });
  private readonly custom = signal<{ error: unknown } | undefined>(undefined);
  private readonly offersCancel = signal(false);
  private cancelOptionsTimer?: ReturnType<typeof setTimeout>;
  /** Aborted when the run is cancelled: what it still awaits must not touch a later run. */
  private run = new AbortController();
  private hasWaitedForResume = false;

  get state(): RetryLoopState {
    return this.custom() ? RetryLoopState.ERROR : this.loop.state;
  }

  get isInitialStateActive(): boolean {
    return this.state === RetryLoopState.IDLE;
  }

  get isErrorStateActive(): boolean {
    return this.state === RetryLoopState.ERROR;
  }

  get isWaitingForDirectConnection(): boolean {
    return this.loop.isActive();
  }

  get didCancelDirectConnectionLoop(): boolean {
    return this.loop.isCancelled();
  }

  get progressError(): unknown {
    const custom = this.custom();
    return custom ? custom.error : this.loop.processError;
  }

  get showCancelOptions(): boolean {
    return this.offersCancel();
  }

  /** True once the device answers; false when it never does, when cancelled, and when a run is under way already. */
  async startDirectConnectionProcess(): Promise<boolean> {
    if (this.loop.isActive()) return false;
    this.resetCancelOptionsTimeout();
    this.hasWaitedForResume = false;
    const run = (this.run = new AbortController());
    const isConnected = await regardless(this.loop.run(), false);
    if (run.signal.aborted) return false;
    this.resetCancelOptionsTimeout();
    return isConnected;
  }

  async performWifiDirectConnectionTest(): Promise<true> {
    const run = this.run;
    await this.checkForPlatformResumeCycle();
    assert(!run.signal.aborted, RetryLoopStateMachine.ERR_CANCELLED);
    assert(await this.onTestForWifiDirectConnection(), 'no_direct_connection');
    return true;
  }

  /** Waits, once a run, for the app to come back from the settings. */
  async checkForPlatformResumeCycle(): Promise<void> {
    if (this.hasWaitedForResume) return;
    this.hasWaitedForResume = true;
    if (!AppPlatform.isNativeShell) return logger.warn('not waiting for a resume outside the phone app');
    const cancellation = this.run.signal;
    await firstValueFrom(merge(AppPlatform.resumeCycle, fromEvent(cancellation, 'abort'), timer(RESUME_WAIT_MS)));
    if (!cancellation.aborted) this.startCancelOptionsTimeout();
  }

  startCancelOptionsTimeout(): void {
    this.clearCancelOptionsTimeout();
    this.cancelOptionsTimer = setTimeout(() => this.offersCancel.set(true), this.cancelDisplayOptionsTimeout);
  }

  resetCancelOptionsTimeout(): void {
    this.clearCancelOptionsTimeout();
    this.offersCancel.set(false);
  }

  clearCancelOptionsTimeout(): void {
    clearTimeout(this.cancelOptionsTimer);
  }

  /** Back to IDLE. A run that is under way ends with it. */
  reset(): void {
    void this.cancelActiveProcess();
    this.custom.set(undefined);
    this.resetCancelOptionsTimeout();
    this.loop.reset();
  }

  resetAndCancelProcess(): void {
    this.reset();
  }

  /** The error shows until the next `reset`, also during a new run. */
  async cancelWithError(error: unknown): Promise<void> {
    this.reset();
    this.custom.set({ error });
  }

  async cancelActiveProcess(): Promise<void> {
    if (!this.loop.isActive()) return;
    this.run.abort();
    this.resetCancelOptionsTimeout();
    await this.loop.cancel();
  }

  async openWifiSettingsDynamic(): Promise<boolean> {
    try {
      return await this.settings.openWifiSettingsDynamic();
    } catch (error) {
      logger.warn('could not open the Wi-Fi settings: ', error);
      return false;
    }
  }

  /** False where traffic cannot be held on Wi-Fi: off Android, and in a shell without the maker's plugin. */
  async setWifiUsageEnforced(isEnforced: boolean): Promise<boolean> {
    if (!AppPlatform.isNativeShell || !AppPlatform.isAndroid) return false;
    try {
      await this.wifiManager.enforceWiFiUsage(isEnforced);
      return true;
    } catch (error) {
      if ((error as { code?: unknown } | null)?.code !== ExceptionCode.Unimplemented) throw error;
      logger.warn('this shell cannot enforce the use of Wi-Fi');
      return false;
    }
  }

  async disableInternetConnectionServicesAndInitialize(): Promise<void> {
    await this.httpMask.configureNativeClearTextCommunication();
    await this.setWifiUsageEnforced(true);
    await this.connection.disable();
  }

  /** Every step runs, or one failure would leave the app without live updates. Rejects with the first failure. */
  async enableInternetConnectionServicesAndReset(): Promise<void> {
    const failures: unknown[] = [];
    for (const step of [
      () => this.httpMask.revertNativeClearTextCommunication(),
      () => this.setWifiUsageEnforced(false),
      () => this.connection.enable(),
      async () => this.httpMask.revertTemporaryNativeTimeout(),
    ]) {
      await step().catch((error) => failures.push(error));
    }
    if (failures.length) throw failures[0];
  }

  async configureForOnlinePolling(): Promise<void> {
    this.networkManager.onRequest = (request) =>
      this.httpMask.request(request).pipe(map((reply): unknown => reply.data ?? reply));
    await this.httpMask.revertNativeClearTextCommunication();
  }

  /** Switches the services back on once the cloud answers. Rejects, and leaves them off, when it never does or the signal ends the wait. */
  async waitForOnlineState(attempts?: number, until?: AbortSignal): Promise<void> {
    until?.throwIfAborted();
    const max = optInteger(attempts, 10);
    let index = 0;
    this.httpMask.setTemporaryNativeTimeout(ONLINE_CHECK_TIMEOUT_SECONDS);
    await this.configureForOnlinePolling();
    await retryLoop(() => this.checkOnlineStateWithRecovery(index++, max), { max, delay: 3000 }, until);
    await this.enableInternetConnectionServicesAndReset();
  }

  /** Android may cling to an access point that has closed; a restart of the radio sends it home. */
  async checkOnlineStateWithRecovery(index: number, max: number): Promise<true> {
    try {
      await this.networkManager.assertIsOnline();
      return true;
    } catch (error) {
      if (AppPlatform.isAndroid && index > RADIO_RESTART_SHARE * max) await this.restartRadio();
      throw error;
    }
  }

  private async restartRadio(): Promise<void> {
    await regardless(this.wifiControl.setWifiEnabled(false));
    await sleep(2000);
    await regardless(this.wifiControl.setWifiEnabled(true));
    await sleep(5000);
  }
}
