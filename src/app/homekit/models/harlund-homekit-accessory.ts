import { signal } from '@angular/core';
import { defer, filter, firstValueFrom, ignoreElements, merge, timeout } from 'rxjs';
import { AsyncQueue, sleep } from '../../core/util/async';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { parseSemanticVersion } from '../../core/util/semver';
import { parseIntSafe } from '../../core/util/values';
import { BridgeNodeEnrollState } from '../../devices/models/bridge-node';
import {
  IotSwitchModelType,
  isDimmableModel,
  isGen2Model,
  isIotBridgeModelType,
  isKnownIotSwitchModelType,
  isTwoWireModel,
} from '../../devices/models/device-models';
import { fromBoolean, isOn, OnOffState } from '../../devices/models/on-off-state';
import { isOtaStatusActive, OtaApplyCommand } from '../../devices/models/ota';
import { annotatePeripheralScanResult } from '../../enrollment/models/peripheral-scan';
import { getSerialSuffix } from '../../enrollment/models/serial-suffix';
import { FirmwareUpdateContext, FirmwareVersionContext } from '../../firmware/models/firmware-update';
import {
  AccessoryPowerValue,
  AccessoryPropertyBindings as bindings,
  AccessoryPropertyName,
  NodeScanEntry,
} from './accessory-property-bindings';
import { HomeKitCustomAccessory } from './homekit-custom-accessory';

const logger = getLoggerForName('HarlundHomeKitAccessory');

const BRIDGE_TIMEOUT_MS = 120_000;

/** How an accessory announces itself on the local network. */
export interface NetworkServiceInfo {
  name: string;
  ipv4Addresses: string[];
}

export interface PeripheralEnrollmentResult {
  serial: string | undefined;
  bridgeId: string;
}

/** An accessory of a HomeKit home, the maker's or anybody's, with all the properties that the maker's can have. */
export class HarlundHomeKitAccessory extends HomeKitCustomAccessory {
  static readonly HARLUND_MANUFACTURER_PREFIX = 'Harlund Manufacturing';

  readonly nameProperty = bindings.name.asProperty(this);
  readonly minLevelProperty = bindings.minLevel.asProperty(this);
  readonly maxLevelProperty = bindings.maxLevel.asProperty(this);
  readonly presetLevelProperty = bindings.presetLevel.asProperty(this);
  readonly fadeOffTimeProperty = bindings.fadeOffTime.asProperty(this);
  readonly fadeOnTimeProperty = bindings.fadeOnTime.asProperty(this);
  readonly loadTypeProperty = bindings.loadType.asProperty(this);
  readonly dimLedModeProperty = bindings.dimLedMode.asProperty(this);
  readonly statusLedModeProperty = bindings.statusLedMode.asProperty(this);
  readonly autoOffTimeProperty = bindings.autoOffTime.asProperty(this);
  readonly powerStateProperty = bindings.powerState.asProperty(this);
  readonly brightnessProperty = bindings.brightness.asProperty(this);
  readonly hardwareVersionProperty = bindings.hardwareVersion.asProperty(this);
  readonly applyOtaProperty = bindings.applyOta.asProperty(this);
  readonly otaStatusProperty = bindings.otaStatus.asProperty(this);
  readonly downloadedProperty = bindings.downloaded.asProperty(this);
  readonly identifyProperty = bindings.identify.asProperty(this);
  /** 1 while the device's own update server runs, else 0. */
  readonly otaProperty = bindings.ota.asProperty(this);
  readonly serialProperty = bindings.serial.asProperty(this);
  readonly nodeEnrollIdProperty = bindings.nodeEnrollId.asProperty(this);
  readonly nodeEnrollStateProperty = bindings.nodeEnrollState.asProperty(this);
  readonly nodeScanListProperty = bindings.nodeScanList.asProperty(this);

  private readonly announcement = signal<NetworkServiceInfo | null>(null);
  /** The last value of each property that is still being written. */
  private readonly wishes = liveRecord<Partial<Record<AccessoryPropertyName, { value: unknown }>>>({});
  /** A bridge has one id and one state for all its commands. */
  private readonly bridgeCommands = new AsyncQueue();

  // What it is

  /** The name stored in the device, which renaming it in the home leaves alone. */
  get customName(): string | undefined {
    return this.nameProperty.value;
  }

  get isHarlundAccessory(): boolean {
    return this.manufacturer.startsWith(HarlundHomeKitAccessory.HARLUND_MANUFACTURER_PREFIX);
  }

  get isIotSwitchModelType(): boolean {
    return isKnownIotSwitchModelType(this.model);
  }

  get isIotBridgeModelType(): boolean {
    return isIotBridgeModelType(this.model);
  }

  get isGen2ModelType(): boolean {
    return isGen2Model(this.model);
  }

  get isTwoWireModelType(): boolean {
    return isTwoWireModel(this.model);
  }

  get canSetLevel(): boolean {
    return isDimmableModel(this.model);
  }

  get connected(): boolean {
    return this.isReachable;
  }

  get networkServiceInfo(): NetworkServiceInfo | null {
    return this.announcement();
  }

  set networkServiceInfo(service: NetworkServiceInfo | null) {
    this.announcement.set(service);
  }

  get localIP(): string | undefined {
    return this.networkServiceInfo?.ipv4Addresses[0];
  }

  async removeFromHome(): Promise<void> {
    await this.source.removeFromHome();
  }

  // Power and settings

  get brightness(): number | undefined {
    return parseIntSafe(this.brightnessProperty.value);
  }

  get isOn(): boolean {
    return Number(this.attribute('powerState')) === AccessoryPowerValue.ON;
  }

  /** Nothing for an accessory that has no power, or has not told it yet. */
  get power(): OnOffState | undefined {
    const isKnown = (this.powerStateProperty.value ?? undefined) !== undefined;
    return isKnown ? fromBoolean(this.isOn) : undefined;
  }

  /** Shows at once, and goes back when the write fails. Never rejects. */
  async setPowerState(power: OnOffState): Promise<void> {
    if (!this.isReachable) return logger.warn('skipping power update for non-reachable device');
    const value = isOn(power) ? AccessoryPowerValue.ON : AccessoryPowerValue.OFF;
    await this.patchAttribute('powerState', value).catch((error) => logger.warn('failed to set power: ', error));
  }

  /** What a page shows of a property: the value that is being written, else the one that the accessory has told. */
  attribute(name: AccessoryPropertyName): unknown {
    return (this.wishes[name] ?? this.customPropertyMap.getProperty(name))?.value;
  }

  toAttributeDictionary(): Record<string, unknown> {
    return this.customPropertyMap.toSnapshot();
  }

  /** Also rejects when there is nothing to write to. */
  async patchAttribute(name: AccessoryPropertyName, value: unknown): Promise<void> {
    const property = this.customPropertyMap.getProperty(name);
    const wish = (this.wishes[name] = { value });
    try {
      if (!property) throw new Error(`no such property: ${name}`);
      if (!property.hasCharacteristicRef)
        throw new Error(`no characteristic for ${name}; was the configuration loaded?`);
      await property.write(value);
    } catch (error) {
      // A control that has taken the value by itself goes back only when it was drawn with the wish first.
      await sleep(0);
      throw error;
    } finally {
      if (this.wishes[name] === wish) this.wishes[name] = undefined;
    }
  }

  // Firmware

  /** It fetches new firmware by itself. */
  get isCloudUpdatable(): boolean {
    return this.isIotBridgeModelType || this.isGen2ModelType || this.isTwoWireModelType;
  }

  /** The phone has to send it new firmware. */
  get isManuallyUpdatable(): boolean {
    return this.isIotSwitchModelType && !this.isCloudUpdatable;
  }

  get isUpdatable(): boolean {
    return this.isManuallyUpdatable || this.isCloudUpdatable;
  }

  get downloaded(): string | undefined {
    return this.downloadedProperty.value;
  }

  get comparableDownloadedVersion(): string {
    return parseSemanticVersion(this.downloaded);
  }

  get hasActiveUpdate(): boolean {
    return isOtaStatusActive(this.otaStatusProperty.value);
  }

  toUpdateContext(manualUpdateVersion = ''): FirmwareUpdateContext {
    const availableVersion = this.isManuallyUpdatable ? manualUpdateVersion : this.comparableDownloadedVersion;
    return new FirmwareUpdateContext({
      device: this,
      modelId: this.id,
      modelName: this.isIotBridgeModelType ? 'IotBridge' : 'IotSwitch',
      isCloudOtaEnabled: this.isCloudUpdatable,
      isConnectedDelegate: () => this.isReachable,
      versionContext: new FirmwareVersionContext(this, () => this.firmwareVersion, availableVersion),
    });
  }

  async reloadOtaUpdateProperties(): Promise<void> {
    await this.loadConfiguration();
    await this.downloadedProperty.read();
  }

  async triggerAutoUpdate(): Promise<void> {
    await this.applyOtaProperty.write(OtaApplyCommand.INSTALL_UPDATE);
  }

  async forceUpdateCheck(): Promise<void> {
    await this.applyOtaProperty.write(OtaApplyCommand.CHECK_FOR_UPDATE);
  }

  async startLocalOtaServer(): Promise<void> {
    try {
      await this.otaProperty.write(1);
    } catch (error) {
      logger.fatal('startLocalOtaServer() ERROR: ', error);
      throw error;
    }
  }

  // As a two-wire device

  get peripheralModelTypeDisplay(): string {
    return this.model === IotSwitchModelType.DIMMER_600W_2WIRE ? 'Dimmer' : 'Switch';
  }

  get serialSuffix(): string {
    return getSerialSuffix(this.serialProperty.value);
  }

  /** The id under which bridges list it. It takes the serial: see `requireSerial`. */
  get peripheralAdvertisingName(): string {
    return `HARDN${this.peripheralModelTypeDisplay}-${this.serialSuffix}`;
  }

  /** Reads the serial unless it is known. Without one no bridge can be told which device is meant. */
  async requireSerial(): Promise<string> {
    const serial = this.serialProperty.value || (await this.serialProperty.read());
    if (!serial) throw new Error(`no serial for accessory ${this.id}`);
    return serial;
  }

  // As a bridge

  /** The two-wire devices that it hears. */
  async getNodeScanList(): Promise<NodeScanEntry[]> {
    const entries = await this.nodeScanListProperty.read();
    for (const entry of entries) annotatePeripheralScanResult(entry, this.id);
    logger.debug('node scan list: ', entries);
    return entries;
  }

  async addPeripheralForEnrollmentResult(nodeId: string): Promise<PeripheralEnrollmentResult> {
    if (!(await this.addPeripheral(nodeId))) throw new Error(`failed to add peripheral ${nodeId} to bridge ${this.id}`);
    // The device is enrolled, whether or not the bridge tells its serial.
    const serial = await this.nodeEnrollIdProperty.read().catch((error) => {
      logger.warn('could not read the serial of the new peripheral: ', error);
      return undefined;
    });
    return { serial, bridgeId: this.id };
  }

  addPeripheral(nodeId: string, timeoutMs?: number): Promise<boolean> {
    return this.performBridgePeripheralActionForResult(nodeId, BridgeNodeEnrollState.ENROLL, timeoutMs);
  }

  removePeripheral(serial: string, timeoutMs?: number): Promise<boolean> {
    return this.performBridgePeripheralActionForResult(serial, BridgeNodeEnrollState.REMOVE, timeoutMs);
  }

  async removePeripheralAccessory(peripheral: HarlundHomeKitAccessory, timeoutMs?: number): Promise<boolean> {
    return this.removePeripheral(await peripheral.requireSerial(), timeoutMs);
  }

  /** Whether the bridge reports success. Rejects when it reports nothing in time. */
  performBridgePeripheralActionForResult(
    nodeId: string,
    command: BridgeNodeEnrollState,
    timeoutMs = BRIDGE_TIMEOUT_MS,
  ): Promise<boolean> {
    const { SUCCEEDED, FAILED } = BridgeNodeEnrollState;
    const state = this.nodeEnrollStateProperty;
    return this.bridgeCommands.add(async () => {
      await this.enableLiveUpdates();
      await this.nodeEnrollIdProperty.write(nodeId);
      // Only events count, for the stored state may be the outcome of an earlier command. They can outrun the reply.
      const reports = state.valuesReportedBy(await state.loadCharacteristicForTargetType());
      const outcome = merge(reports, defer(() => state.write(command)).pipe(ignoreElements())).pipe(
        filter((report) => report === SUCCEEDED || report === FAILED),
        timeout(timeoutMs),
      );
      return (await firstValueFrom(outcome)) === SUCCEEDED;
    });
  }
}
