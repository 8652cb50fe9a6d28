import { inject, Injectable, signal } from '@angular/core';
import { Observable, Subject } from 'rxjs';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { untilAborted } from '../../core/util/async';
import { assert, getErrorCode, rejectWith, tagError, throwTaggedError } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { WifiNetworkSelectionService } from '../../device-link/wifi/wifi-network-selection.service';
import { isFourButtonControllerModel } from '../../devices/models/device-models';
import { PeripheralRemoval } from '../../devices/services/iot-bridge-manager.service';
import type { IotSwitchRoomAssignmentUtilityService as RoomChoice } from '../../residences/services/iot-switch-room-assignment-utility.service';
import { DeviceRegistrationApiType as Kind } from '../models/enrollment-types';
import { DeviceJoinErrorType, reachOfJoin, WifiJoinProcessStep as Step } from '../models/join-process';
import { isNameLongEnough, isNameShortEnough } from '../models/name-length';
import { EnrolledDevice } from './device-kinds';
import { CompositeIotDeviceRegistrationService, DeviceRegistrationOptions } from './device-registration.service';
import { EnrollmentCloud, EnrollmentCloudService } from './enrollment-cloud.service';
import { RegistrationKeyMap } from './registration-key-manager';
import { EnrollmentTargetApi } from './transports/enrollment-target-api';
import { VantraSmartEnrollmentContextService } from './vantra-smart-enrollment-context.service';

const logger = getLoggerForName('CompositeIotDeviceEnrollmentUtilityService');

export enum DeviceNameInputError {
  MIN_INPUT_LENGTH = 'MIN_INPUT_LENGTH',
  MAX_INPUT_LENGTH = 'MAX_INPUT_LENGTH',
}

/** What a flow works with from its start to its end. */
interface EnrollmentFlowParts {
  target: EnrollmentTargetApi;
  cloud?: EnrollmentCloud;
  /** A device of the residence. */
  cloudModel?: EnrolledDevice;
}

/** The steps of a set-up that are the same over every transport: join, claim, and the changes to the device's record. */
@Injectable({ providedIn: 'root' })
export class CompositeIotDeviceEnrollmentUtilityService {
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly registration = inject(CompositeIotDeviceRegistrationService);
  private readonly selection = inject(WifiNetworkSelectionService);
  private readonly ownCloud = inject(EnrollmentCloudService);

  /** Not the focus of a table: loads of the table move that. */
  private readonly own = signal<{ kind: Kind; record: EnrolledDevice } | undefined>(undefined);
  /** Stays while the bridge's leftover devices take their turns as the flow's record. */
  private bridgeId?: number;
  private target?: EnrollmentTargetApi;
  private cloud: EnrollmentCloud = this.ownCloud;
  private join?: AbortController;

  /** Begins a flow. */
  reset({ target, cloud = this.ownCloud, cloudModel }: EnrollmentFlowParts): void {
    this.selection.resetNetworkCache();
    this.target = target;
    this.cloud = cloud;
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

  /** Fails tagged: WIFI_JOIN, or CLOUD_JOIN when the device has its network and reaches nothing by it. */
  async joinTargetNetwork(stop = this.context.flowEnded): Promise<unknown> {
    assert(this.target, 'no_enrollment_target');
    this.context.hasDeviceFallenSilent = this.context.mayHaveKeptFormerNetwork = false;
    const { targetNetwork } = this.selection;
    try {
      return await this.target.vsEnrollmentAssignRemoteConnection(targetNetwork, stop, this.chooseKey(this.target));
    } catch (error) {
      throw getErrorCode(error) === DeviceJoinErrorType.CLOUD_JOIN
        ? error
        : tagError(error, DeviceJoinErrorType.WIFI_JOIN);
    }
  }

  /** Claims the device whose serial the context holds. Its record becomes the flow's. */
  async claimDevice(
    extra?: Partial<DeviceRegistrationOptions>,
    stop = this.context.flowEnded,
  ): Promise<EnrolledDevice> {
    const options = this.context.getDeviceRegistrationOptions(extra);
    const record = await rejectWith(this.cloud.claim(options, stop), DeviceJoinErrorType.CLOUD_JOIN);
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
    return this.cloud.latest(own.kind, own.record);
  }

  setCloudModel(record?: EnrolledDevice, kind = this.context.targetApiTypeConfig.registrationApiType): void {
    this.own.set(record && { kind, record: liveRecord(this.cloud.adopt(kind, record)) });
    if (kind === Kind.IOT_BRIDGE) this.bridgeId = record?.id;
    this.reloadEditableDeviceName();
  }

  /** False when the phone reached another device than the one that the flow is about. */
  isDeviceOfCloudModel(): boolean {
    const { cloudModel } = this;
    return !cloudModel || this.cloud.isRecordOf(cloudModel, this.context.deviceSerial);
  }

  isCloudModelFourButtonController(): boolean {
    return this.cloud.canProgramButtons && isFourButtonControllerModel(this.cloudModel?.model);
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
    else await this.cloud.patch(own.kind, record, changes);
  }

  /** Takes the device out of the residence again. */
  async removeCloudModel(): Promise<void> {
    const [record, own] = [this.cloudModel, this.own()];
    assert(record && own, 'no_cloud_model');
    await this.cloud.remove(own.kind, record);
  }

  /** Readies the choice of the device's room. */
  openRoomChoice(choice: RoomChoice): Promise<unknown> {
    return this.cloud.openRoomChoice(choice, this.cloudModel);
  }

  saveRoomChoice(choice: RoomChoice): Promise<unknown> {
    return this.cloud.saveRoomChoice(choice, this.cloudModel);
  }

  // The two-wire devices that a new bridge holds, while the residence has no record of them

  async loadOrphanPeripheralInfoForTargetBridge(): Promise<readonly string[]> {
    const { flowEnded } = this.context;
    const serials = await this.cloud.loadLeftovers(this.requireBridgeId());
    flowEnded.throwIfAborted();
    return (this.context.bridgeOrphanPeripheralSerials = serials);
  }

  claimOrphanPeripheral(serial: string): Promise<IotSwitch> {
    return this.cloud.claimLeftover(serial, this.context.flowEnded);
  }

  removeOrphanPeripheralsForTargetBridge(): Promise<PeripheralRemoval[]> {
    return this.cloud.removeLeftovers(this.requireBridgeId(), this.context.bridgeOrphanPeripheralSerials);
  }

  private get keys(): RegistrationKeyMap {
    return this.registration.keysOf(this.context.targetApiTypeConfig.registrationApiType);
  }

  /** A device that fell silent may be joining yet, and gets twice the time to show up in the cloud. */
  private async claimJoinedDevice(stop: AbortSignal): Promise<void> {
    try {
      await this.claimDevice({}, stop);
    } catch (error) {
      const isLinked = !this.context.hasDeviceFallenSilent;
      if (reachOfJoin(error, { isLinked }) !== 'not joined') throw error;
      await this.claimDevice({}, stop);
    }
  }

  /** The same at every try: a device that is still joining keeps the one that it has. */
  private chooseKey({ takesRegistrationKey = true }: EnrollmentTargetApi): string | undefined {
    if (!takesRegistrationKey) this.clearRegistrationKeyForCachedDeviceSerial();
    else return this.keys.getKey(this.context.deviceSerial) ?? this.regenerateRegistrationKeyForCachedDeviceSerial();
    return undefined;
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
    if (!this.context.isReconfigureOnly) await this.claimJoinedDevice(stop);
    // A claim succeeds for a device that the cloud knows from earlier, wherever it is now.
    const confirmation = this.target?.vsEnrollmentConfirmRemoteConnection?.(stop);
    if (confirmation) await rejectWith(confirmation, DeviceJoinErrorType.WIFI_JOIN);
    reach(Step.CLOUD_JOIN_COMPLETE, Step.PASSWORD_SAVE_CHECK_START);
    const { skipWifiCredentialsForJoinProcedure: isUnused, mayHaveKeptFormerNetwork: isUnproven } = this.context;
    if (!isUnused && !isUnproven) await this.selection.savePasswordIfNecessary();
    reach(Step.PASSWORD_SAVE_CHECK_COMPLETE);
  }
}
