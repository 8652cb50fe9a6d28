import { inject, Injectable, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { buildSettings } from '../../../environments/build';
import { Firmware } from '../../cloud/models/firmware';
import { keepScreenAwake } from '../../core/platform/plugins/keep-awake';
import { regardless, sleep, untilAborted } from '../../core/util/async';
import { assert, codedError } from '../../core/util/errors';
import { isHttpStatusCodeLikeProperty } from '../../core/util/http-like';
import { getLoggerForName } from '../../core/util/logging';
import { Semver } from '../../core/util/semver';
import { Tarball } from '../../core/util/tarball';
import { sanitizeEnumValue } from '../../core/util/values';
import { VantraSmartBleDevice } from '../../device-link/ble/vantra-smart-ble-device';
import {
  DeviceOtaJsonApi,
  DeviceOtaStatus,
  DeviceOtaStatusRecord,
} from '../../device-link/device-api/device-ota-json-api';
import { VantraSmartCompositeEnrollmentApiService } from '../../enrollment/services/composite-enrollment-api.service';
import { VantraSmartBleEnrollmentApiBaseService } from '../../enrollment/services/transports/ble-enrollment-api.service';
import { VantraSmartEnrollmentContextService } from '../../enrollment/services/vantra-smart-enrollment-context.service';
import {
  BleOtaProcessError,
  BleOtaProcessEvent,
  BleOtaProcessState as State,
  BleOtaResourceType,
  createCustomMetadataFromFile,
  findPackageFiles,
  VantraSmartBleOtaProcessContext,
} from '../models/ble-ota';
import { FirmwareAppId } from '../models/firmware-metadata';
import { BleOtaLink, BleOtaServer } from './ble-ota-server';
import { DeviceFirmwareMetadataService } from './device-firmware-metadata.service';

const logger = getLoggerForName('VantraSmartBleOtaService');

const RESTART_MS = 5000;

export interface BleOtaResourceContext {
  metadata?: Partial<Firmware>;
  image?: Uint8Array;
  signature?: Uint8Array;
}

/** What a run takes at its start, so that no later choice or run changes it. */
interface Run {
  process: VantraSmartBleOtaProcessContext;
  resources: BleOtaResourceContext;
  device?: VantraSmartBleDevice;
  /** The device's last word on the transfer. */
  status: Partial<DeviceOtaStatusRecord>;
}

const bytesOf = async (file: Blob) => new Uint8Array(await file.arrayBuffer());

/** Updates a second-generation device over the Bluetooth link that the wizard has opened. One run at a time. */
@Injectable({ providedIn: 'root' })
export class VantraSmartBleOtaService {
  static readonly minRequiredGen2Version = '1.0.25';

  private readonly firmware = inject(DeviceFirmwareMetadataService);
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly flow = inject(VantraSmartCompositeEnrollmentApiService);
  private readonly link = inject(VantraSmartBleEnrollmentApiBaseService);
  private readonly otaApi = new DeviceOtaJsonApi(this.link.api);

  private readonly selectedType = signal(BleOtaResourceType.CLOUD);
  private readonly resources = signal<Partial<Record<BleOtaResourceType, BleOtaResourceContext>>>({});
  /** The screen is this run's to let sleep again. */
  private lastRun?: Run;
  private sequenceNumber = 0;
  /** Counted, so that what is still being read for an earlier one is dropped. */
  private visits = 0;
  private packageChoices = 0;

  static canPerformBluetoothOtaWithVersion(version: unknown): boolean {
    return Semver.gte(version, VantraSmartBleOtaService.minRequiredGen2Version);
  }

  get deviceSerial(): string {
    return this.context.deviceSerial;
  }

  get deviceVersion(): string {
    return this.context.deviceVersion;
  }

  get updateVersion(): string {
    return this.targetResourceContext.metadata?.version ?? '';
  }

  get currentVersionSupportsBluetoothOta(): boolean {
    return VantraSmartBleOtaService.canPerformBluetoothOtaWithVersion(this.deviceVersion);
  }

  get updateVersionSupportsBluetoothOta(): boolean {
    return VantraSmartBleOtaService.canPerformBluetoothOtaWithVersion(this.updateVersion);
  }

  // The firmware to send

  get resourceType(): BleOtaResourceType {
    return this.selectedType();
  }

  set resourceType(type: unknown) {
    this.selectedType.set(sanitizeEnumValue(BleOtaResourceType, type, BleOtaResourceType.CLOUD));
  }

  get hasCustomTypeSelection(): boolean {
    return this.resourceType === BleOtaResourceType.CUSTOM;
  }

  /** That of the cloud holds no bytes: every run fetches its own. */
  get targetResourceContext(): BleOtaResourceContext {
    return this.resources()[this.resourceType] ?? {};
  }

  get canStartTransfer(): boolean {
    const { metadata, image, signature } = this.targetResourceContext;
    return DeviceOtaJsonApi.isValidManifest(metadata) && (!this.hasCustomTypeSelection || !!(image && signature));
  }

  async initializeFromConnectedDevice(): Promise<void> {
    const { visits } = this;
    const { serialNumber } = await this.link.getStatus();
    if (visits === this.visits) await this.initializeCloudResource(serialNumber);
  }

  async initializeCloudResource(serial?: string, modelName = 'IotSwitch', appId = FirmwareAppId.VANTRA_SMART_2) {
    const { visits } = this;
    const metadata = await this.firmware.getFirmwareMetadata(appId, modelName, serial);
    if (visits === this.visits) this.store(BleOtaResourceType.CLOUD, { metadata });
  }

  /** The package that was chosen before is forgotten, whatever becomes of this one. */
  async overwriteCustomResourcesFromTarball(file: Blob | undefined): Promise<void> {
    const choice = ++this.packageChoices;
    this.store(BleOtaResourceType.CUSTOM, {});
    assert(file, 'no file was chosen');
    const files = (await Tarball.ungzip(await file.arrayBuffer())).readAllFiles();
    if (choice !== this.packageChoices) return;
    const { image, signature } = findPackageFiles(files, buildSettings.firmwarePackagePrefix);
    assert(image, 'the package holds no image');
    this.overwriteCustomResourceImageData(image.baseName, image.content);
    assert(signature, 'the package holds no signature');
    this.overwriteCustomResourceSignatureData(signature.content);
  }

  async overwriteCustomResourceImage(file: File): Promise<void> {
    this.overwriteCustomResourceImageData(file.name, await bytesOf(file));
  }

  async overwriteCustomResourceSignature(file: Blob): Promise<void> {
    this.overwriteCustomResourceSignatureData(await bytesOf(file));
  }

  // A run

  /** Stops a run, and forgets all files. */
  reset(): void {
    this.lastRun?.process.destroy();
    this.resources.set({});
    this.resourceType = BleOtaResourceType.CLOUD;
    this.sequenceNumber = 0;
    this.visits++;
    this.packageChoices++;
  }

  /** The run goes on in the background. Its first event comes after the call has returned. */
  runTransferProcess(): Observable<BleOtaProcessEvent> {
    if (this.lastRun?.process.isActive()) {
      logger.warn('OTA process already exists, killing it before starting a new one');
      this.lastRun.process.destroy();
    }
    const run: Run = {
      process: new VantraSmartBleOtaProcessContext((state, extras) => {
        return { state, progress: run.status.offset ?? 0, max: run.status.size ?? 0, extras };
      }),
      resources: this.targetResourceContext,
      device: this.link.cachedDevice,
      status: {},
    };
    this.lastRun = run;
    void this.runToItsEnd(run);
    return run.process.events;
  }

  private store(type: BleOtaResourceType, resources: BleOtaResourceContext): void {
    this.resources.update((all) => ({ ...all, [type]: resources }));
  }

  /** A signature stays only with the image that it came with. */
  private overwriteCustomResourceImageData(name: string, image: Uint8Array): void {
    const metadata = createCustomMetadataFromFile(name, image);
    const former = this.resources().CUSTOM;
    const signature = DeviceOtaJsonApi.manifestsAreEqual(metadata, former?.metadata) ? former?.signature : undefined;
    this.store(BleOtaResourceType.CUSTOM, { metadata, image, signature });
  }

  private overwriteCustomResourceSignatureData(signature: Uint8Array): void {
    this.store(BleOtaResourceType.CUSTOM, { ...this.resources().CUSTOM, signature });
  }

  private async runToItsEnd(run: Run): Promise<void> {
    const startTime = Date.now();
    try {
      await keepScreenAwake(true);
      await this.runProcess(run);
      run.process.completeSafe();
    } catch (error) {
      logger.warn('runTransferProcess() error: ', error);
      run.process.errorSafe(error);
    }
    const elapsed = Date.now() - startTime;
    logger.info(`TRANSFER TIME TOTAL = ${elapsed} ms (${elapsed / 60_000} minutes)`);
    if (run !== this.lastRun) return;
    this.lastRun = undefined;
    await keepScreenAwake(false);
  }

  private async runProcess(run: Run): Promise<void> {
    const { process, resources, device } = run;
    if (!device || !this.link.hasConnectedDeviceTransport) throw codedError(BleOtaProcessError.NO_OPEN_TRANSPORT);
    const wait = <T>(work: Promise<T>) => untilAborted(work, process.ended);
    const step = <T>(state: State, action: () => Promise<T>) => {
      process.ended.throwIfAborted();
      process.emit(state);
      return wait(action());
    };
    const { metadata } = resources;
    const { version = '', hash = '', size = 0 } = metadata ?? {};

    await step(State.READ_DEVICE_ATTRS, () => this.link.getStatus());
    run.status = { ...(await step(State.INITIALIZE_OTA_STATE, () => this.otaApi.getStatus())) };
    const signature = await step(
      State.LOAD_FIRMWARE_IMAGE_SIGNATURE_DATA,
      async () => resources.signature ?? this.firmware.downloadMetadataSignature(metadata),
    );
    const image = await step(
      State.LOAD_FIRMWARE_IMAGE_DATA,
      async () => resources.image ?? this.firmware.downloadMetadataContent(metadata),
    );

    const status: Run['status'] = {};
    const server = new BleOtaServer(this.linkTo(device), {
      version,
      image,
      signature,
      status,
      onOffsetChange: () => process.emit(State.DATA_TRANSFER),
      nextSequenceNumber: () => ++this.sequenceNumber,
    });
    try {
      const reply = await step(State.PUBLISH_MANIFEST, () => this.otaApi.setManifest({ version, hash, size }));
      run.status = Object.assign(status, reply);
      expectStatus(reply, DeviceOtaStatus.SIGNATURE_REQUIRED, DeviceOtaStatus.DOWNLOADING);
      await step(State.FILE_SERVER_START, () => server.serve());
    } finally {
      server.close();
    }
    await step(State.FILE_SERVER_END, async () => expectStatus(status, DeviceOtaStatus.DOWNLOADED));

    run.status = { ...(await step(State.APPLY_DOWNLOADED_IMAGE, () => this.applyImage())) };
    if (run.status.status === DeviceOtaStatus.ERROR) throw codedError(BleOtaProcessError.INVALID_STATUS);
    await wait(regardless(this.link.clearCachedDeviceSocket()));
    await wait(sleep(RESTART_MS));

    await step(State.BLE_RECONNECT, () => this.reconnect(device, process.ended));
    await step(State.VERIFY_DEVICE_VERSION, () => this.link.getStatus());
    if (this.deviceVersion !== version) throw codedError(BleOtaProcessError.VERSION_MISMATCH);
    await step(State.TEARDOWN, () => regardless(this.otaApi.setStatus(DeviceOtaStatus.COMPLETE)));
    await wait(regardless(this.link.clearCachedDeviceSocket()));
  }

  /** The device may restart before its answer is out. Its version tells in the end. */
  private async applyImage(): Promise<DeviceOtaStatusRecord | undefined> {
    try {
      return await this.otaApi.setStatus(DeviceOtaStatus.APPLYING);
    } catch (error) {
      if (isHttpStatusCodeLikeProperty(error, 'code')) throw error;
      logger.warn('no answer to APPLYING: ', error);
      return undefined;
    }
  }

  private linkTo(device: VantraSmartBleDevice): BleOtaLink {
    const { jsonLayer } = this.otaApi.jsonSocket;
    return {
      messages: jsonLayer.getResponseStream(),
      mtu: device.mtu,
      isOpen: () => this.link.hasConnectedDeviceTransport,
      send: (message) => jsonLayer.transmit(message),
      writeFrame: (frame) => device.writeOtaData(frame),
    };
  }

  private async reconnect(device: VantraSmartBleDevice, stop: AbortSignal): Promise<void> {
    if (!(await this.flow.target.linkAgain?.(device, stop))) {
      throw codedError(BleOtaProcessError.DEVICE_NOT_FOUND_IN_SCAN_RESULTS);
    }
  }
}

function expectStatus(record: Run['status'] | undefined, ...expected: DeviceOtaStatus[]): void {
  if (!expected.some((status) => status === record?.status)) throw codedError(BleOtaProcessError.INVALID_STATUS);
}
