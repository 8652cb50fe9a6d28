/*
 * Turns the app's wishes for switch-type devices into cloud writes, and answers questions about
 * them from the session's table. Changes run through the inherited patch, with power values
 * normalized first. Loads and removals go to the cloud before the table is touched, and the counts
 * read the table alone, so they are as fresh as the last load or change. For firmware, the model
 * and the running version decide whether the device's own record or the metadata service names the
 * next version.
 */
import { inject, Injectable } from '@angular/core';
import { cloudCall } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { IotButton } from '../../cloud/models/iot-button';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { IotSwitchApi } from '../../cloud/services';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { regardless } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { parseSemanticVersion, Semver } from '../../core/util/semver';
import { isPopulatedString, optInteger } from '../../core/util/values';
import { FirmwareUpdateContext, FirmwareVersionContext } from '../../firmware/models/firmware-update';
import { DeviceFirmwareMetadataService } from '../../firmware/services/device-firmware-metadata.service';
import { AppSessionService } from '../../session/app-session.service';
import { IotSwitchModelType, isCloudOtaModel, isFourButtonControllerModel } from '../models/device-models';
import { fromBoolean, OnOffState, sanitizeOnOffState, toggle } from '../models/on-off-state';
import { DeviceFirmwareThreshold } from '../models/ota';
import { DeviceManagerBase } from './device-manager-base';

const logger = getLoggerForName('IotSwitchManagerService');

/** Changes, loads and removes switch-type devices, and knows the device and the button that the person looks at. */
@Injectable({ providedIn: 'root' })
export class IotSwitchManagerService extends DeviceManagerBase<IotSwitch> {
  protected readonly logger = logger;
  private readonly session = inject(AppSessionService);
  private readonly switchApi = inject(IotSwitchApi);
  private readonly firmwareMetadata = inject(DeviceFirmwareMetadataService);

  constructor() {
    // The services are injected here again because the fields below this call's reach are set only
    // after super() returns.
    super(
      inject(AppSessionService).iotSwitches,
      inject(IotSwitchApi),
      inject(NativeStorageService)
        .serializationContext.createSubContext('mocks$iotSwitches$')
        .createSerializedArrayManager<IotSwitch>(),
    );
  }

  /**
   * Strictly greater, so a version equal to the threshold still counts as old. With a QSW01, for
   * example, 1.5.46 gives false and 1.5.47 gives true.
   */
  static isCloudUpdatableLegacyDeviceVersion(version: string): boolean {
    return Semver.gt(version, DeviceFirmwareThreshold.localOverTheAirFirmwareThreshold);
  }

  // The controller button in focus

  get targetIotButton(): IotButton | undefined {
    // The focus lives in the session's button table and not in this service, so whoever uses that
    // table shares it.
    return this.session.iotButtons.focus;
  }

  set targetIotButton(button: IotButton | undefined) {
    this.session.iotButtons.focus = button;
  }

  // Changes

  async toggleState(device: IotSwitch): Promise<IotSwitch> {
    // The new state is worked out from the object passed in, not from the table's record. A device
    // without a power value is turned on.
    return this.patch(device.id, { power: toggle(device.power) });
  }

  setPowerState(id: number, power: unknown): Promise<IotSwitch> {
    // Accepts anything, but what isn't recognized goes out as OFF. Even a lower-case 'on' does.
    return this.patch(id, { power: sanitizeOnOffState(power) });
  }

  /** All at once; fails with the first failure. */
  setManyPowerStates(ids: readonly number[], power: unknown): Promise<IotSwitch[]> {
    // The results keep the order of the ids, and no ids give an empty list. A failure doesn't stop
    // the other changes, so some devices may have switched although the promise rejects.
    return Promise.all(ids.map((id) => this.setPowerState(id, power)));
  }

  setManyPowerStatesForModels(devices: readonly IotSwitch[], power: unknown): Promise<IotSwitch[]> {
    return this.setManyPowerStates(
      devices.map(({ id }) => id),
      power,
    );
  }

  updateBrightness(id: number, brightness: number): Promise<IotSwitch> {
    return this.patch(id, { brightness });
  }

  updateBrightnessWithPowerChange(id: number, brightness: number): Promise<IotSwitch> {
    // Both values travel in one patch, so the device can't end up with a level that contradicts
    // its power. Level 0 sends OFF, level 1 already sends ON.
    return this.patch(id, { brightness, power: fromBoolean(brightness > 0) });
  }

  async identifyDevice(device: IotSwitch, seconds?: number): Promise<IotSwitch> {
    // Whole seconds are sent: 2.5 goes out as 3.
    return this.patch(device.id, { identify: optInteger(seconds, 3) });
  }

  updateCustomIconById(id: number, customType: string): Promise<IotSwitch> {
    return this.patch(id, { customType });
  }

  raiseSwitchOtaFlagById(id: number): Promise<IotSwitch> {
    return this.patch(id, { ota: true });
  }

  /** Shows the button's new configuration once the cloud has it. */
  async updateByIdIotButtons(deviceId: number, buttonId: number, changes: Partial<IotButton>): Promise<IotButton> {
    const reply = await cloudCall(this.switchApi.updateByIdIotButtons(deviceId, buttonId, changes));
    return this.session.iotButtons.get(buttonId) ?? reply;
  }

  // Loading and removal

  /** Asks the cloud also for a mock. */
  async loadDeviceById(id: number, setFocus = false): Promise<IotSwitch> {
    logger.debug(`loadDeviceById() ${id}, set focus = ${setFocus}`);
    // The second function receives the device that the first one loaded, so the focus doesn't move
    // before there is an answer.
    return this.table.receive(
      () => cloudCall(this.switchApi.findById(id)),
      (device) => this.table.upsertWithFocusOption(device, setFocus),
    );
  }

  /**
   * The devices of the chosen residence, fresh from the cloud. When it doesn't answer, those that are known have to do;
   * without any it fails.
   */
  async loadResidenceDevices(): Promise<IotSwitch[]> {
    await this.session.loadResidentialIotSwitchesAndIotButtons().catch((error) => {
      logger.warn('could not load the devices: ', error);
      // Swallowing the error here would make a failed load look like a residence without devices.
      // As it is, an empty list means that the load went through.
      if (this.table.isEmpty()) throw error;
    });
    return this.table.values();
  }

  /** Whether the chosen residence has any device, or may have. The cloud is asked only while none is known. */
  async hasResidenceDevices(): Promise<boolean> {
    // A load that yields no list gives undefined, and undefined !== 0 is true, which is the "may
    // have" case. Only a list of length 0 gives false.
    return !this.table.isEmpty() || (await regardless(this.loadResidenceDevices()))?.length !== 0;
  }

  async removeDeviceById(id: number): Promise<true> {
    await deleteAndMakeSure(this.switchApi.removeIotSwitch(id), () => this.switchApi.findById(id));
    // Comes after the await, so a device whose removal failed remains visible.
    this.table.delete(id);
    return true;
  }

  // What the home's devices are doing

  getIotSwitchBy(test: (device: IotSwitch) => boolean): IotSwitch[] {
    return this.table.filter(test);
  }

  getIotSwitchCountBy(test: (device: IotSwitch) => boolean): number {
    return this.getIotSwitchBy(test).length;
  }

  /** Offline devices and four-button controllers count neither as on nor as off. */
  getIotSwitchByPowerState(power: OnOffState): IotSwitch[] {
    // A missing connected value counts as offline, and a device whose power is unknown matches
    // neither state.
    return this.getIotSwitchBy(
      (device) => !!device.connected && !isFourButtonControllerModel(device.model) && device.power === power,
    );
  }

  getPoweredOnIotSwitches(): IotSwitch[] {
    return this.getIotSwitchByPowerState(OnOffState.ON);
  }

  getPoweredOffIotSwitches(): IotSwitch[] {
    return this.getIotSwitchByPowerState(OnOffState.OFF);
  }

  getPoweredOnIotSwitchesCount(): number {
    return this.getPoweredOnIotSwitches().length;
  }

  getPoweredOffIotSwitchesCount(): number {
    return this.getPoweredOffIotSwitches().length;
  }

  getDisconnectedIotSwitchesCount(): number {
    // Controllers are included here, unlike in the counts by power. The three counts therefore
    // need not add up to the number of devices.
    return this.getIotSwitchCountBy((device) => !device.connected);
  }

  canSetLevel(id: number): boolean {
    // An id that isn't in the table gives false, the same as a device that can't be dimmed.
    return !!this.table.get(id)?.canSetLevel;
  }

  /** The second-generation fan control counts as a dimmer here. */
  isDimmer(canSetLevel: boolean | undefined, model: string): boolean {
    return !!canSetLevel && model !== IotSwitchModelType.FAN_4SPEED;
  }

  // Firmware

  getHardbModelName(): string {
    return 'IotSwitch';
  }

  loadAllHardbModels(): Promise<unknown> {
    return this.session.loadIotSwitches();
  }

  parseHardbModelUpdateContext(device: IotSwitch): Promise<FirmwareUpdateContext> {
    return this.parseIotSwitchUpdateInfo(device);
  }

  /** Newer devices hold their next firmware themselves; older ones take it from the phone, so the cloud is asked. */
  async parseIotSwitchUpdateInfo(device: IotSwitch): Promise<FirmwareUpdateContext> {
    const current = parseSemanticVersion(device.version);
    // Either is enough: a model that always updates through the cloud, or an older model whose
    // firmware is already past the threshold.
    const isCloudOtaEnabled =
      isCloudOtaModel(device.model) || IotSwitchManagerService.isCloudUpdatableLegacyDeviceVersion(current);
    const context = new FirmwareUpdateContext({
      device,
      modelId: device.id,
      modelName: this.getHardbModelName(),
      isCloudOtaEnabled,
      isConnectedDelegate: () => device.connected,
      versionContext: FirmwareVersionContext.fromIotSwitch(device),
    });
    // Old devices take the first branch even if their record has a downloaded version. A newer
    // device with nothing downloaded takes neither, and the context keeps the update version it
    // was built with.
    if (!isCloudOtaEnabled) {
      context.updateVersion = await this.loadLegacyDeviceUpdateVersion(device, current);
    } else if (isPopulatedString(device.downloaded)) {
      const downloaded = parseSemanticVersion(device.downloaded);
      context.updateVersion = Semver.lt(current, downloaded) ? downloaded : '';
    }
    logger.debug('parseIotSwitchUpdateInfo() result: ', context);
    return context;
  }

  async loadLegacyDeviceUpdateVersion(device: IotSwitch, current: string): Promise<string> {
    // A failed lookup isn't caught, so it fails the whole update context instead of passing for
    // "no update".
    const metadata = await this.firmwareMetadata.getFirmwareMetadataForIotSwitch(device);
    // No metadata, an equal version and an older one all mean no update. A device at 1.5.46 with
    // 1.5.47 on offer gets 1.5.47.
    return metadata && Semver.lt(current, metadata.version) ? metadata.version : '';
  }
}
