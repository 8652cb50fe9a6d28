import { signal, WritableSignal } from '@angular/core';
import { parseSemanticVersion, SemverContext } from '../../core/util/semver';
import { firstAvailableProperty } from '../../core/util/values';
import { DeviceFirmwareThreshold } from '../../devices/models/ota';

interface Versioned {
  version?: string | null;
}

/** Compares the firmware on a device with the one on offer. The installed version is read anew at every question. */
export class FirmwareVersionContext {
  private readonly installed: SemverContext;
  private readonly offered: WritableSignal<string>;

  constructor(
    readonly model: object,
    private readonly getModelVersion: () => string,
    availableVersion = '',
  ) {
    this.installed = new SemverContext(getModelVersion);
    this.offered = signal(availableVersion);
  }

  static fromIotSwitch = versionReader<Versioned>((device) => device.version);
  static fromIotBridge = versionReader<Versioned>((bridge) => bridge.version);

  /** A panel's version has four parts, and two releases may differ in the last only. */
  static fromResidentialBreakerPanel(panel: { packageVer?: string | null }, availableVersion = '') {
    return new FirmwareVersionContext(panel, () => panel.packageVer ?? '', availableVersion);
  }

  get currentVersion(): string {
    return this.getModelVersion();
  }

  get availableVersion(): string {
    return this.offered();
  }

  set availableVersion(version: string) {
    this.offered.set(version);
  }

  /** The phone has to send the firmware to such a device itself. */
  get isLegacy(): boolean {
    return this.installed.lte(DeviceFirmwareThreshold.localOverTheAirFirmwareThreshold);
  }

  get canUpdate(): boolean {
    return this.installed.lt(this.availableVersion);
  }

  get canManuallyUpdate(): boolean {
    return this.isLegacy && this.canUpdate;
  }
}

function versionReader<T extends object>(version: (record: T) => unknown) {
  return (record: T, availableVersion = '') =>
    new FirmwareVersionContext(record, () => parseSemanticVersion(version(record)), availableVersion);
}

export interface FirmwareUpdateContextConfiguration {
  device: { id?: number | string; name?: string | null; customName?: string | null; model?: string | null };
  modelId: number | string;
  modelName: string;
  /** The cloud installs the update; otherwise the phone sends it over the local network. */
  isCloudOtaEnabled: boolean;
  isConnectedDelegate: () => unknown;
  versionContext: FirmwareVersionContext;
}

export const updateContextId = (modelName: string, modelId: number | string) => `${modelName}-${modelId}`;

/** One device in the lists of updates. */
export class FirmwareUpdateContext {
  constructor(private readonly configuration: FirmwareUpdateContextConfiguration) {}

  get id(): string {
    return updateContextId(this.configuration.modelName, this.configuration.modelId);
  }

  get deviceId(): number | string | undefined {
    return this.device.id;
  }

  get modelName(): string {
    return this.configuration.modelName;
  }

  get device(): FirmwareUpdateContextConfiguration['device'] {
    return this.configuration.device;
  }

  get isCloudOtaEnabled(): boolean {
    return this.configuration.isCloudOtaEnabled;
  }

  get isConnected(): boolean {
    return this.configuration.isConnectedDelegate() === true;
  }

  get currentVersion(): string {
    return this.configuration.versionContext.currentVersion;
  }

  get updateVersion(): string {
    return this.configuration.versionContext.availableVersion;
  }

  set updateVersion(version: string) {
    this.configuration.versionContext.availableVersion = version;
  }

  get updateAvailable(): boolean {
    return this.configuration.versionContext.canUpdate;
  }

  get deviceDisplayName(): string {
    return firstAvailableProperty(this.device, ['customName', 'name']) as string;
  }

  /** A member of the configuration by its dotted path, such as "device.model". */
  getValue(path: string): unknown {
    const step = (holder: unknown, name: string) => (holder as Record<string, unknown> | undefined)?.[name];
    return path.split('.').reduce(step, this.configuration);
  }
}

/** What a manager of updatable devices offers to the firmware updates. */
export interface FirmwareUpdateModelSchema<T = any> {
  getHardbModelName(): string;
  getAllHardbModels(): T[];
  loadAllHardbModels(): Promise<unknown>;
  parseHardbModelUpdateContext(record: T): Promise<FirmwareUpdateContext>;
  forceHardbModelFirmwareCheck(record: T): Promise<unknown>;
  triggerHardbModelUpdate(record: T): Promise<unknown>;
  hardbModelHasActiveUpdate(record: T): boolean;
}
