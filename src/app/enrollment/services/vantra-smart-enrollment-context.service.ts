import { inject, Injectable, signal } from '@angular/core';
import { buildEnvironment } from '../../../environments/build';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import type { Residence } from '../../cloud/models/residence';
import { AppPlatform } from '../../core/platform/app-platform';
import { liveRecord } from '../../core/util/live-record';
import type { WiFiNetworkInfo } from '../../device-link/wifi/wifi-network-info';
import {
  getDeviceTypeDisplayName,
  IotSwitchModelType,
  isFourButtonControllerModel,
} from '../../devices/models/device-models';
import { AppSessionService } from '../../session/app-session.service';
import {
  DeviceEnrollmentFlowType as Flow,
  EnrollmentApiTypeConfig,
  enrollmentApiTypeConfigs,
  VantraSmartEnrollmentApiType as Api,
} from '../models/enrollment-types';
import { truncateName } from '../models/name-length';
import type { DeviceRegistrationOptions } from './device-registration.service';

/** What every flow begins with anew. Lists and sets are replaced whole. */
class FlowState {
  /** The devices are made up, and nothing about them reaches the cloud. */
  isMocked = false;
  flowType = Flow.STANDARD;
  targetApiType = Api.NONE;
  deviceSerial = '';
  deviceVersion = '';
  /** The device keeps the network that it is on. */
  skipWifiCredentialsForJoinProcedure = false;
  /** Its last answer to the present join is lost. It may have joined all the same. */
  hasDeviceFallenSilent = false;
  /** The device was online before it got a network, and may be so by its former one. */
  mayHaveKeptFormerNetwork = false;
  /** Keeps the app from joining a device's access point by itself. */
  forceShowWifiSettings = false;
  enrollableDeviceList: readonly WiFiNetworkInfo[] = [];
  remoteConnectionList: readonly WiFiNetworkInfo[] = [];
  /** The access point that the phone joined. */
  directConnection: WiFiNetworkInfo | null = null;
  /** The uplink chosen for the device. */
  remoteConnection: WiFiNetworkInfo | null = null;
  /** Two-wire devices that a new bridge holds, while the residence has no record of them. */
  bridgeOrphanPeripheralSerials: readonly string[] = [];
  /** Their records once they are claimed, in the order of the serials. */
  twoWireOrphanCloudModels: readonly IotSwitch[] = [];
  twoWireOrphanCloudModelIteratorIndex = -1;
  /** The serials of those that the person removed again. */
  removedCloudModelSet: ReadonlySet<string> = new Set();
}

/** What was chosen and learnt in the set-up that is under way. It is a live record: pages follow every field. */
@Injectable({ providedIn: 'root' })
export class VantraSmartEnrollmentContextService extends FlowState {
  readonly fallbackModelType = IotSwitchModelType.PLUG_DIMMER;
  /** The kind of device, chosen before the question of its generation. */
  preliminaryModelType: string | null = null;
  targetModelType = '';
  targetResidenceId = -1;

  private readonly session = inject(AppSessionService);
  private readonly name = signal('');
  private flow?: AbortController;

  constructor() {
    super();
    return liveRecord(this);
  }

  // The life of a flow

  /** Aborted once the present flow has ended. Take it before a wait: afterwards it may be the next flow's. */
  get flowEnded(): AbortSignal {
    return this.flow?.signal ?? AbortSignal.abort();
  }

  get isFlowRunning(): boolean {
    return this.targetApiType !== Api.NONE && !this.flowEnded.aborted;
  }

  initializeModelType(modelType?: string | null): void {
    this.targetModelType = modelType || this.fallbackModelType;
  }

  /** Begins a flow for the residence on screen. The model types stay. */
  async reset(): Promise<void> {
    this.endFlow();
    this.flow = new AbortController();
    Object.assign(this, new FlowState());
    this.useDefaultMockState();
    this.editableDeviceName = '';
    this.targetResidenceId = this.session.residenceId ?? (await this.session.loadPreferredResidenceId()) ?? -1;
  }

  endFlow(): void {
    this.flow?.abort(new Error('terminated'));
  }

  useDefaultMockState(): void {
    this.isMocked = !AppPlatform.isNativeShell && !buildEnvironment.production;
  }

  get isReconfigureOnly(): boolean {
    return this.flowType === Flow.RECONFIGURATION;
  }

  get isAmazonLoginOnly(): boolean {
    return this.flowType === Flow.AMAZON_LOGIN;
  }

  get isBluetoothOtaFlow(): boolean {
    return this.flowType === Flow.BLE_OTA;
  }

  // The device

  get editableDeviceName(): string {
    return this.name();
  }

  set editableDeviceName(name: string | null | undefined) {
    this.name.set(truncateName(name));
  }

  get targetResidence(): Residence | undefined {
    return this.session.residences.get(this.targetResidenceId);
  }

  get targetModelTypeFriendlyName(): string {
    return getDeviceTypeDisplayName(this.targetModelType);
  }

  /** A device that is reported again keeps its place. */
  addCachedP2pDevice(device: WiFiNetworkInfo): void {
    const list = this.enrollableDeviceList;
    const known = list.find(({ id }) => id === device.id);
    if (known === device) return;
    this.enrollableDeviceList = known ? list.map((entry) => (entry === known ? device : entry)) : [...list, device];
  }

  getDeviceRegistrationOptions(extra?: Partial<DeviceRegistrationOptions>): DeviceRegistrationOptions {
    const { targetResidenceId: residenceId, deviceSerial } = this;
    return { residenceId, deviceSerial, apiType: this.targetApiTypeConfig.registrationApiType, ...extra };
  }

  // What its kind can do

  get targetApiTypeConfig(): EnrollmentApiTypeConfig {
    return enrollmentApiTypeConfigs[this.targetApiType];
  }

  get isTargetApiVantraVoice(): boolean {
    return this.targetApiType === Api.VANTRA_VOICE;
  }

  get isTargetApiBridge(): boolean {
    return this.targetApiType === Api.VANTRA_SMART_BRIDGE;
  }

  get isTargetApiTwoWire(): boolean {
    return this.targetApiType === Api.VANTRA_SMART_TWO_WIRE;
  }

  get canTargetApiShowNetworkRssi(): boolean {
    return !this.isTargetApiVantraVoice;
  }

  get doesTargetApiAcceptIconAssignment(): boolean {
    return this.targetApiTypeConfig.canConfigureIcon && !isFourButtonControllerModel(this.targetModelType);
  }

  /** False where the person has to bring phone and device together, in the phone's Wi-Fi settings. */
  doesTargetApiSupportP2pConnections(): boolean {
    return this.targetApiType !== Api.VANTRA_SMART_WIFI && this.targetApiType !== Api.NONE;
  }

  // A new bridge's leftover devices

  get bridgeOrphanPeripheralCount(): number {
    return this.bridgeOrphanPeripheralSerials.length;
  }

  get targetTwoWireOrphanCloudModel(): IotSwitch | undefined {
    return this.twoWireOrphanCloudModels[this.twoWireOrphanCloudModelIteratorIndex];
  }

  get targetTwoWireOrphanSerial(): string | undefined {
    return this.bridgeOrphanPeripheralSerials[this.twoWireOrphanCloudModelIteratorIndex];
  }

  get isTargetTwoWireOrphanRemoved(): boolean {
    return this.removedCloudModelSet.has(this.targetTwoWireOrphanSerial ?? '');
  }

  markTargetTwoWireOrphanAsRemoved(): void {
    const serial = this.targetTwoWireOrphanSerial;
    if (serial) this.removedCloudModelSet = new Set(this.removedCloudModelSet).add(serial);
  }
}
