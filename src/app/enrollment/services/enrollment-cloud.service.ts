/*
 * Spreads the cloud work of a set-up over the services that do it and keeps no state of its own.
 * Claims go to the composite registration, while reading, patching and removing a record go to the
 * table or manager that DEVICE_KINDS holds under the record's kind. A room choice is passed in by
 * the caller and must be opened before it is saved, because saving hands over no device. Leftovers
 * of a bridge are listed, then claimed one by one or removed together.
 */
import { inject, Injectable } from '@angular/core';
import { buildSettings } from '../../../environments/build';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { IotBridgeManagerService, PeripheralRemoval } from '../../devices/services/iot-bridge-manager.service';
import type { IotSwitchRoomAssignmentUtilityService as RoomChoice } from '../../residences/services/iot-switch-room-assignment-utility.service';
import { DeviceRegistrationApiType as Kind } from '../models/enrollment-types';
import { DEVICE_KINDS, EnrolledDevice } from './device-kinds';
import { CompositeIotDeviceRegistrationService, DeviceRegistrationOptions } from './device-registration.service';
import { VantraSmartEnrollmentContextService } from './vantra-smart-enrollment-context.service';

/** The cloud's half of a set-up: claims, and the records of what was claimed. */
export interface EnrollmentCloud {
  /** False where the controller that was set up is in no cloud. */
  readonly canProgramButtons: boolean;

  claim(options: DeviceRegistrationOptions, stop: AbortSignal): Promise<EnrolledDevice>;

  /** What the flow works on when it is given this record. */
  adopt(kind: Kind, record: EnrolledDevice): EnrolledDevice;
  latest(kind: Kind, record: EnrolledDevice): EnrolledDevice;
  /**
   * A record without a serial counts as a match for whatever serial is asked about.
   */
  isRecordOf(record: EnrolledDevice, serial: string): boolean;
  patch(kind: Kind, record: EnrolledDevice, changes: Partial<EnrolledDevice>): Promise<unknown>;
  remove(kind: Kind, record: EnrolledDevice): Promise<unknown>;

  /** Readies the choice of a room for the device, and stores what was chosen. */
  openRoomChoice(choice: RoomChoice, record?: EnrolledDevice): Promise<unknown>;
  saveRoomChoice(choice: RoomChoice, record?: EnrolledDevice): Promise<unknown>;

  // The two-wire devices that a new bridge holds, while the residence has no record of them

  loadLeftovers(bridgeId: number): Promise<readonly string[]>;
  claimLeftover(serial: string, stop: AbortSignal): Promise<IotSwitch>;
  removeLeftovers(bridgeId: number, serials: readonly string[]): Promise<PeripheralRemoval[]>;
}

@Injectable({ providedIn: 'root' })
export class EnrollmentCloudService implements EnrollmentCloud {
  readonly canProgramButtons = true;

  private readonly kinds = inject(DEVICE_KINDS);
  private readonly registration = inject(CompositeIotDeviceRegistrationService);
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly bridges = inject(IotBridgeManagerService);

  claim(options: DeviceRegistrationOptions, stop: AbortSignal): Promise<EnrolledDevice> {
    return this.registration.register(options, stop);
  }

  adopt(kind: Kind, record: EnrolledDevice): EnrolledDevice {
    // Besides returning the same object, this makes it the focus of its kind's table, so code that
    // reads the focus sees the new record from here on.
    this.kinds[kind].table.focus = record;
    return record;
  }

  latest(kind: Kind, record: EnrolledDevice): EnrolledDevice {
    // The table may hold a newer object under the same id; when it holds none, the caller's own
    // record is the answer, so the result is never undefined.
    return this.kinds[kind].table.get(record.id) ?? record;
  }

  isRecordOf(record: EnrolledDevice, serial: string): boolean {
    return !record.serial || record.serial === serial;
  }

  /**
   * Takes nothing but the id from the record: edits made on the record object itself are not sent
   * unless they are also in the changes.
   */
  patch(kind: Kind, { id }: EnrolledDevice, changes: Partial<EnrolledDevice>): Promise<unknown> {
    return this.kinds[kind].manager.patch(id, changes);
  }

  remove(kind: Kind, { id }: EnrolledDevice): Promise<unknown> {
    return this.kinds[kind].manager.removeDeviceById(id);
  }

  openRoomChoice(choice: RoomChoice, record?: EnrolledDevice): Promise<unknown> {
    // Without a record the choice is opened for the id -1. An id of 0 would be kept, since only
    // null and undefined fall back.
    return choice.initializeForTargetIotSwitch(record?.id ?? -1);
  }

  saveRoomChoice(choice: RoomChoice): Promise<unknown> {
    return choice.commitCurrentSelectionState();
  }

  loadLeftovers(bridgeId: number): Promise<readonly string[]> {
    return this.bridges.getOrphanBridgePeripheralsById(bridgeId);
  }

  async claimLeftover(deviceSerial: string, stop: AbortSignal): Promise<IotSwitch> {
    const registrationKey = buildSettings.twoWireRegistrationKey;
    // The kind is fixed to a switch, which is what the cast of the claimed record below relies on;
    // nothing checks it at run time.
    const options = { deviceSerial, registrationKey, apiType: Kind.IOT_SWITCH };
    return (await this.claim(this.context.getDeviceRegistrationOptions(options), stop)) as IotSwitch;
  }

  removeLeftovers(bridgeId: number, serials: readonly string[]): Promise<PeripheralRemoval[]> {
    return this.bridges.removeManyPeripheralsFromBridgeById(bridgeId, serials);
  }
}
