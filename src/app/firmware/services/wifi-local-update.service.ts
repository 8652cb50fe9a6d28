import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, Observable, timeout } from 'rxjs';
import { buildEnvironment } from '../../../environments/build';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { injectLater } from '../../core/inject-later';
import { AppPlatform } from '../../core/platform/app-platform';
import { openExternal } from '../../core/platform/open-external';
import { keepScreenAwake } from '../../core/platform/plugins/keep-awake';
import { regardless, sleep, untilAborted } from '../../core/util/async';
import { assert, codedError, rejectWith, throwTaggedError } from '../../core/util/errors';
import { HttpLikeRequest, NgHttpClientLikeMethod } from '../../core/util/http-like';
import { getLoggerForName } from '../../core/util/logging';
import { retryLoop } from '../../core/util/retry';
import { parseSemanticVersion } from '../../core/util/semver';
import { WifiDirectConnectionStateMachineService } from '../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { HttpClientMaskService } from '../../session/connection/http-client-mask.service';
import { FirmwareMetadataError } from '../models/firmware-metadata';
import {
  isDeviceAddress,
  LocalOtaProgressEvent,
  LocalOtaTransferState,
  LocalOtaTransferStateMachine,
  LocalOtaTransferStateMachineView,
  WifiLocalUpdateError,
} from '../models/local-ota-transfer';
import { DeviceFirmwareMetadataService } from './device-firmware-metadata.service';
import { DeviceUpdateServer, WicedHttpServerService } from './wiced-http-server.service';
import { WifiLocalUpdateIotSwitchApiService } from './wifi-local-update-iot-switch-api.service';
import { WifiLocalUpdateTarget } from './wifi-local-update-target';

const logger = getLoggerForName('WifiLocalUpdateService');

const PREPARE_ATTEMPTS = { max: 5, delay: 3000 };
const ONLINE_ATTEMPTS = { max: 10, delay: 1000 };
const RESTART_MS = 5000;
const PIECE_TIMEOUT_MS = 5000;

/** All that a run works with, so that it can never reach the device of a later one. */
interface Run {
  machine: LocalOtaTransferStateMachine;
  target: WifiLocalUpdateTarget;
  server: DeviceUpdateServer;
}

/** Sends firmware from the phone to a device, over the home's own Wi-Fi. One transfer at a time. */
@Injectable({ providedIn: 'root' })
export class WifiLocalUpdateService {
  readonly maxChunkSize = 1024;
  /** For developers. */
  forceMockedTransfer = false;

  private readonly firmware = inject(DeviceFirmwareMetadataService);
  private readonly switches = inject(IotSwitchManagerService);
  private readonly wifi = inject(WifiDirectConnectionStateMachineService);
  private readonly http = inject(HttpClientMaskService);
  private readonly deviceServer = inject(WicedHttpServerService);
  private readonly mockServer = injectLater(() =>
    import('./mock-wiced-http-server.service').then((m) => m.MockWicedHttpServerService),
  );
  private readonly switchApi = inject(WifiLocalUpdateIotSwitchApiService);
  private readonly homeKitApi = injectLater(() =>
    import('../../homekit/services/wifi-local-update-homekit-api.service').then(
      (m) => m.WifiLocalUpdateHomekitApiService,
    ),
  );

  private readonly target = signal<WifiLocalUpdateTarget | undefined>(undefined);
  private readonly machine = signal<LocalOtaTransferStateMachine | undefined>(undefined);
  /** A start that still waits for its metadata. */
  private starting?: { stop: AbortController; progress: Promise<Observable<LocalOtaProgressEvent>> };
  /** The phone's settings are this run's to restore. */
  private lastRun?: Run;

  get localOtaStateMachine(): LocalOtaTransferStateMachineView | undefined {
    return this.machine();
  }

  get currentTransferState(): LocalOtaTransferState {
    return this.machine()?.state ?? LocalOtaTransferState.NONE;
  }

  get deviceName(): string {
    return this.target()?.wifiLocalOtaGetDeviceName() ?? 'Harlund Device';
  }

  get isIotSwitchApiActive(): boolean {
    return this.target()?.kind === 'IotSwitch';
  }

  get isHomeKitApiActive(): boolean {
    return this.target()?.kind === 'HomeKit';
  }

  async initializeIotSwitchUpdateContext(id: number): Promise<void> {
    this.aimAt(this.switchApi.targetFor(id));
  }

  async initializeHomeKitUpdateContext(id: number | string): Promise<void> {
    this.aimAt((await this.homeKitApi()).targetFor(String(id)));
  }

  /** The transfer runs in the background. A second call before it has begun joins the first. */
  async startLocalWifiStateMachine(): Promise<Observable<LocalOtaProgressEvent>> {
    const target = this.target();
    if (!target?.wifiLocalOtaCanStartTransfer()) {
      logger.error('ERROR: cannot initialize update context without a valid IotSwitch model!');
      throw codedError(WifiLocalUpdateError.INVALID_UPDATE_CONTEXT);
    }
    const machine = this.machine();
    if (machine?.pending) return machine.progress;
    if (this.starting) return this.starting.progress;

    this.aimAt(target);
    const stop = new AbortController();
    this.starting = { stop, progress: this.startTransfer(target, stop.signal) };
    try {
      return await this.starting.progress;
    } finally {
      if (this.starting?.stop === stop) this.starting = undefined;
    }
  }

  async stopTransferIfActive(): Promise<void> {
    this.stop();
  }

  /** Lets a person upload a file by hand, on the device's own page. */
  async startVanillaWicedOTAServerForDevice(device: IotSwitch): Promise<void> {
    assert(isDeviceAddress(device.localIP), 'invalid_ip');
    await this.switches.raiseSwitchOtaFlagById(device.id);
    await this.openWicedOTAServerByDeviceIP(device.localIP);
  }

  async openWicedOTAServerByDeviceIP(address: string | undefined): Promise<void> {
    assert(isDeviceAddress(address), 'invalid_ip');
    await openExternal(`http://${address}`);
  }

  private stop(): void {
    this.starting?.stop.abort(LocalOtaTransferStateMachine.ERR_TERMINATED);
    this.starting = undefined;
    this.machine()?.terminate();
  }

  private aimAt(target: WifiLocalUpdateTarget): void {
    this.stop();
    this.machine.set(undefined);
    this.target.set(target);
  }

  private async startTransfer(target: WifiLocalUpdateTarget, stop: AbortSignal) {
    const failure = WifiLocalUpdateError.FIRMWARE_FILE_DOWNLOAD_FAILURE;
    const metadata = await rejectWith(target.wifiLocalOtaGetDeviceFirmwareMetadata(), failure);
    stop.throwIfAborted();
    if (!metadata || !parseSemanticVersion(metadata.version)) {
      throwTaggedError(FirmwareMetadataError.INVALID_FIRMWARE_METADATA_INSTANCE, failure);
    }
    const download = () => this.firmware.downloadMetadataContent(metadata);
    const machine = new LocalOtaTransferStateMachine({ metadata, blockSize: this.maxChunkSize, download });
    const server = await this.chooseServer();
    stop.throwIfAborted();
    this.machine.set(machine);
    void this.run({ machine, target, server });
    return machine.progress;
  }

  /** A developer's browser reaches no device. */
  private async chooseServer(): Promise<DeviceUpdateServer> {
    const isPlayed = this.forceMockedTransfer || (AppPlatform.isBrowser && !buildEnvironment.production);
    if (!isPlayed) return this.deviceServer;
    logger.info('this transfer is mocked: nothing is sent, and the version is not checked');
    return this.mockServer();
  }

  private async run(run: Run): Promise<void> {
    const { machine } = run;
    const step = (action: () => Promise<unknown>, code?: WifiLocalUpdateError) => {
      machine.stopped.throwIfAborted();
      return untilAborted(code ? rejectWith(action(), code) : action(), machine.stopped);
    };
    this.lastRun = run;
    try {
      await step(() => keepScreenAwake(true));
      await step(() => this.wifi.setWifiUsageEnforced(true));
      await step(() => this.prepareDevice(run), WifiLocalUpdateError.IOT_DEVICE_OTA_START_FAILURE);
      await step(() => machine.download(), WifiLocalUpdateError.FIRMWARE_FILE_DOWNLOAD_FAILURE);
      await step(() => this.sendImage(run), WifiLocalUpdateError.LOCAL_WIFI_NETWORK_COMMUNICATION_FAILURE);
      await step(() => this.waitForDevice(run), WifiLocalUpdateError.IOT_DEVICE_REBOOT_FAILURE);
      await this.restoreSettings(run);
      machine.markTransferAsComplete();
    } catch (error) {
      logger.warn('the transfer has ended early: ', error);
      void run.target.wifiLocalOtaOnTransferGivenUp?.();
      await this.restoreSettings(run);
      machine.raiseError(error);
    }
  }

  private prepareDevice({ machine, target, server }: Run): Promise<void> {
    machine.makeStateTransition(LocalOtaTransferState.STARTING);
    return retryLoop(() => server.start(target, machine.stopped), PREPARE_ATTEMPTS, machine.stopped);
  }

  private async sendImage({ machine, target, server }: Run): Promise<void> {
    const address = server.addressOf(target);
    // The device wants this header, although the body is the bare bytes.
    const headers = { 'Content-type': `multipart/form-data; boundary="${Math.random().toString(36).slice(2)}"` };
    await machine.sendImage(async (body, offset) => {
      if (machine.finished) throw codedError(WifiLocalUpdateError.INVALID_TRANSFER_STATE);
      const url = `http://${address}/wiced_ota_server/upgrade_chunk.html?offset=${offset}&filesize=${machine.max}&appindex=0`;
      const request: HttpLikeRequest = { method: NgHttpClientLikeMethod.POST, url, body, options: { headers } };
      return (await firstValueFrom(server.request(request).pipe(timeout(PIECE_TIMEOUT_MS)))).data;
    });
  }

  private async waitForDevice({ machine, target, server }: Run): Promise<void> {
    const expectUpdated = async () => {
      assert(await target.wifiLocalOtaIsDeviceOnline(machine.stopped), 'the device is not online');
      const isUpdated = server.hasInstalled(target, machine.updateVersion);
      assert(isUpdated, `the device is back with ${target.wifiLocalOtaGetDeviceVersion()}`);
    };
    machine.makeStateTransition(LocalOtaTransferState.PENDING_DEVICE_ONLINE_STATUS);
    await untilAborted(sleep(RESTART_MS), machine.stopped);
    await retryLoop(expectUpdated, ONLINE_ATTEMPTS, machine.stopped);
  }

  private async restoreSettings(run: Run): Promise<void> {
    if (run !== this.lastRun) return;
    this.http.useJsonNativeSerializer();
    await Promise.all([keepScreenAwake(false), regardless(this.wifi.setWifiUsageEnforced(false))]);
  }
}
