import { inject, Injectable, signal } from '@angular/core';
import { Observable, Subject } from 'rxjs';
import { sleep, untilAborted } from '../../core/util/async';
import { assert, rejectWith, throwTaggedError } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { WiFiNetworkInfo } from '../../device-link/wifi/wifi-network-info';
import { WifiNetworkSelectionService } from '../../device-link/wifi/wifi-network-selection.service';
import { isFourButtonControllerModel } from '../../devices/models/device-models';
import { IotBridgeManagerService, PeripheralRemoval } from '../../devices/services/iot-bridge-manager.service';
import { DeviceRegistrationApiType as Kind } from '../models/enrollment-types';
import { createFakeDeviceSerial } from '../models/fake-serial';
import { DeviceJoinErrorType, WifiJoinProcessStep as Step } from '../models/join-process';
import { isNameLongEnough, isNameShortEnough } from '../models/name-length';
import { getSerialSuffix } from '../models/serial-suffix';
import { DEVICE_KINDS, EnrolledDevice } from './device-kinds';
import { CompositeIotDeviceRegistrationService, DeviceRegistrationOptions } from './device-registration.service';
import { RegistrationKeyMap } from './registration-key-manager';
import { VantraSmartEnrollmentContextService } from './vantra-smart-enrollment-context.service';

const logger = getLoggerForName('CompositeIotDeviceEnrollmentUtilityService');

const MOCK_CLAIM_MS = 1000;

export enum DeviceNameInputError {
  MIN_INPUT_LENGTH = 'MIN_INPUT_LENGTH',
  MAX_INPUT_LENGTH = 'MAX_INPUT_LENGTH',
}

type JoinNetwork = (network: WiFiNetworkInfo | undefined, stop: AbortSignal) => Promise<unknown>;
type ConfirmJoin = (stop: AbortSignal) => Promise<unknown>;

/** The steps of a set-up that are the same over every transport: join, claim, and the changes to the device's record. */
@Injectable({ providedIn: 'root' })
export class CompositeIotDeviceEnrollmentUtilityService {
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly registration = inject(CompositeIotDeviceRegistrationService);
  private readonly selection = inject(WifiNetworkSelectionService);
  private readonly bridges = inject(IotBridgeManagerService);
  private readonly kinds = inject(DEVICE_KINDS);

  /** Not the focus of a table: loads of the table move that. */
  private readonly own = signal<{ kind: Kind; record: EnrolledDevice } | undefined>(undefined);
  /** Stays while the bridge's leftover devices take their turns as the flow's record. */
  private bridgeId?: number;
  private onJoinNetwork: JoinNetwork = async (network) => network;
  private onConfirmJoin?: ConfirmJoin;
  private join?: AbortController;

  /** Begins a flow, whose transport hands the device its network by `onJoinNetwork`. */
  reset(onJoinNetwork: JoinNetwork, cloudModel?: EnrolledDevice, onConfirmJoin?: ConfirmJoin): void {
    this.selection.resetNetworkCache();
    this.onJoinNetwork = onJoinNetwork;
    this.onConfirmJoin = onConfirmJoin;
    this.bridgeId = undefined;
    this.setCloudModel(cloudModel);
  }

  // Join and claim

  /**
   * Gives the device its network, claims it and remembers the password. The signal, the end of the flow and the next
   * join interrupt it: its stream fails with "terminated", and it sends nothing more.
   */
  performBlockingJoinActions(left?: AbortSignal): Observable<Step> {
    const steps = new Subject<Step>();
    this.join?.abort();
    const join = (this.join = new AbortController());
    const { flowEnded } = this.context;
    for (const end of [flowEnded, left]) end?.addEventListener('abort', () => join.abort(), { signal: join.signal });
    if (flowEnded.aborted) join.abort();
    // Begins once the caller has subscribed.
    const run = Promise.resolve().then(() => this.runJoin(steps, join.signal));
    untilAborted(run, join.signal).then(
      () => steps.complete(),
      (error) => steps.error(join.signal.aborted ? new Error('terminated') : error),
    );
    return steps.asObservable();
  }

  joinTargetNetwork(stop = this.context.flowEnded): Promise<unknown> {
    const join = async () => this.onJoinNetwork(this.selection.targetNetwork, stop);
    return rejectWith(join(), DeviceJoinErrorType.WIFI_JOIN);
  }

  /** Claims the device whose serial the context holds. Its record becomes the flow's. */
  async claimDevice(
    extra?: Partial<DeviceRegistrationOptions>,
    stop = this.context.flowEnded,
  ): Promise<EnrolledDevice> {
    const options = this.context.getDeviceRegistrationOptions(extra);
    const claim = this.context.isMocked ? this.makeUpRecord() : this.registration.register(options, stop);
    const record = await rejectWith(claim, DeviceJoinErrorType.CLOUD_JOIN);
    stop.throwIfAborted();
    this.setCloudModel(record, options.apiType);
    return record;
  }

  regenerateRegistrationKeyForCachedDeviceSerial(): string {
    return this.keys.regenerateKey(this.context.deviceSerial);
  }

  clearRegistrationKeyForCachedDeviceSerial(): void {
    this.keys.removeKey(this.context.deviceSerial);
  }

  // The device's record

  /** None before the claim, and none once the flow has ended. */
  get cloudModel(): EnrolledDevice | undefined {
    const own = this.own();
    if (!own || !this.context.isFlowRunning) return undefined;
    return this.context.isMocked ? own.record : (this.kinds[own.kind].table.get(own.record.id) ?? own.record);
  }

  /** A mocked flow works on a copy, so that no row of the residence changes. */
  setCloudModel(record?: EnrolledDevice, kind = this.context.targetApiTypeConfig.registrationApiType): void {
    const { table } = this.kinds[kind];
    const isRow = !!record && table.get(record.id) === record;
    this.own.set(record && { kind, record: liveRecord(this.context.isMocked && isRow ? { ...record } : record) });
    if (record && !this.context.isMocked) table.focus = record;
    if (kind === Kind.IOT_BRIDGE) this.bridgeId = record?.id;
    this.reloadEditableDeviceName();
  }

  /** A made-up controller has no buttons to program. */
  isCloudModelFourButtonController(): boolean {
    return !this.context.isMocked && isFourButtonControllerModel(this.cloudModel?.model);
  }

  reloadEditableDeviceName(): void {
    this.context.editableDeviceName = this.cloudModel?.name;
  }

  async saveCloudModelEditableNameChange(): Promise<void> {
    const name = this.context.editableDeviceName;
    if (!isNameLongEnough(name)) throwTaggedError('invalid_name', DeviceNameInputError.MIN_INPUT_LENGTH);
    if (!isNameShortEnough(name)) throwTaggedError('invalid_name', DeviceNameInputError.MAX_INPUT_LENGTH);
    await this.patchCloudModel({ name });
  }

  identifyCloudModel(ms: number): Promise<void> {
    return this.patchCloudModel({ identify: Math.trunc(ms / 1000) });
  }

  /** Shows at once, and is taken back when the cloud refuses. Without a record there is nothing to save. */
  async patchCloudModel(changes: Partial<EnrolledDevice>): Promise<void> {
    const [record, own] = [this.cloudModel, this.own()];
    if (!record || !own) logger.warn('no device is being set up, nothing is saved');
    else if (this.context.isMocked) Object.assign(record, changes);
    else await this.kinds[own.kind].manager.patch(record.id, changes);
  }

  /** Takes the device out of the residence again. */
  async removeCloudModel(): Promise<void> {
    const [record, own] = [this.cloudModel, this.own()];
    assert(record && own, 'no_cloud_model');
    if (!this.context.isMocked) await this.kinds[own.kind].manager.removeDeviceById(record.id);
  }

  // The two-wire devices that a new bridge holds, while the residence has no record of them

  async loadOrphanPeripheralInfoForTargetBridge(): Promise<readonly string[]> {
    const { flowEnded, isMocked } = this.context;
    const serials = isMocked
      ? [0, 1, 2].map((index) => createFakeDeviceSerial(index))
      : await this.bridges.getOrphanBridgePeripheralsById(this.requireBridgeId());
    flowEnded.throwIfAborted();
    return (this.context.bridgeOrphanPeripheralSerials = serials);
  }

  async removeOrphanPeripheralsForTargetBridge(): Promise<PeripheralRemoval[]> {
    const serials = this.context.bridgeOrphanPeripheralSerials;
    return this.context.isMocked
      ? serials.map((serial) => ({ serial, removed: true }))
      : this.bridges.removeManyPeripheralsFromBridgeById(this.requireBridgeId(), serials);
  }

  private get keys(): RegistrationKeyMap {
    return this.registration.keysOf(this.context.targetApiTypeConfig.registrationApiType);
  }

  private requireBridgeId(): number {
    assert(this.bridgeId !== undefined, 'no_target_bridge');
    return this.bridgeId;
  }

  private async runJoin(steps: Subject<Step>, stop: AbortSignal): Promise<void> {
    const reach = (...reached: Step[]) => {
      stop.throwIfAborted();
      reached.forEach((step) => steps.next(step));
    };
    reach(Step.VALIDATE_NETWORK_CREDENTIALS, Step.NETWORK_JOIN_START);
    await this.joinTargetNetwork(stop);
    reach(Step.NETWORK_JOIN_COMPLETE, Step.CLOUD_JOIN_START);
    if (!this.context.isReconfigureOnly) await this.claimDevice({}, stop);
    // A claim succeeds for a device that the cloud knows from earlier, wherever it is now.
    if (this.onConfirmJoin) await rejectWith(this.onConfirmJoin(stop), DeviceJoinErrorType.WIFI_JOIN);
    reach(Step.CLOUD_JOIN_COMPLETE, Step.PASSWORD_SAVE_CHECK_START);
    if (!this.context.skipWifiCredentialsForJoinProcedure) await this.selection.savePasswordIfNecessary();
    reach(Step.PASSWORD_SAVE_CHECK_COMPLETE);
  }

  /** Named as a device is when it first shows up in the cloud. */
  private async makeUpRecord(): Promise<EnrolledDevice> {
    const { deviceSerial: serial, targetModelType: model } = this.context;
    await sleep(MOCK_CLAIM_MS);
    return { id: -1, serial, model, name: `Harlund Device ${getSerialSuffix(serial)}` };
  }
}
