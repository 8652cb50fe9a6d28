import { inject, Injectable } from '@angular/core';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { sleep } from '../../core/util/async';
import { PeripheralRemoval } from '../../devices/services/iot-bridge-manager.service';
import type { IotSwitchRoomAssignmentUtilityService as RoomChoice } from '../../residences/services/iot-switch-room-assignment-utility.service';
import { DeviceRegistrationApiType as Kind } from '../models/enrollment-types';
import { createFakeDeviceSerial } from '../models/fake-serial';
import { getSerialSuffix } from '../models/serial-suffix';
import { DEVICE_KINDS, EnrolledDevice } from '../services/device-kinds';
import { EnrollmentCloud } from '../services/enrollment-cloud.service';
import { VantraSmartEnrollmentContextService } from '../services/vantra-smart-enrollment-context.service';

const CLAIM_MS = 1000;
const LEFTOVER_CLAIM_MS = 3000;

/** Claims whatever it is asked for. Nothing reaches the cloud, and no row of the residence changes. */
@Injectable({ providedIn: 'root' })
export class MockEnrollmentCloudService implements EnrollmentCloud {
  readonly canProgramButtons = false;

  private readonly kinds = inject(DEVICE_KINDS);
  private readonly context = inject(VantraSmartEnrollmentContextService);

  /** Named as a device is when it first shows up in the cloud. */
  async claim(): Promise<EnrolledDevice> {
    const { deviceSerial: serial, targetModelType: model } = this.context;
    await sleep(CLAIM_MS);
    return { id: -1, serial, model, name: `Harlund Device ${getSerialSuffix(serial)}` };
  }

  /** A copy of what is a row of the residence. */
  adopt(kind: Kind, record: EnrolledDevice): EnrolledDevice {
    return this.kinds[kind].table.get(record.id) === record ? { ...record } : record;
  }

  latest(_: Kind, record: EnrolledDevice): EnrolledDevice {
    return record;
  }

  /** Any made-up device stands for the one that was chosen. */
  isRecordOf(): boolean {
    return true;
  }

  async patch(_: Kind, record: EnrolledDevice, changes: Partial<EnrolledDevice>): Promise<void> {
    Object.assign(record, changes);
  }

  async remove(): Promise<void> {}

  openRoomChoice(choice: RoomChoice, record?: EnrolledDevice): Promise<unknown> {
    return choice.initializeForTargetRoom(record?.residentialRoomId ?? -1);
  }

  /** A suggested room is not made for it. */
  async saveRoomChoice(choice: RoomChoice, record?: EnrolledDevice): Promise<void> {
    if (record) record.residentialRoomId = choice.targetRoomId;
  }

  async loadLeftovers(): Promise<string[]> {
    return [0, 1, 2].map((index) => createFakeDeviceSerial(index));
  }

  async claimLeftover(serial: string): Promise<IotSwitch> {
    await sleep(LEFTOVER_CLAIM_MS);
    return new IotSwitch({ id: parseInt(getSerialSuffix(serial), 16), serial, name: serial });
  }

  async removeLeftovers(_: number, serials: readonly string[]): Promise<PeripheralRemoval[]> {
    return serials.map((serial) => ({ serial, removed: true }));
  }
}
