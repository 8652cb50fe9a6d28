/*
 * Maps each registration type to what a set-up needs for it: the record class, the session table,
 * the manager that changes the record, the API that finds the device by serial, and the call that
 * claims it. Callers pick an entry by kind and then work the same way for a switch, a bridge or a
 * meter. The tables belong to the app session, so a row stored through an entry is seen by the
 * session's other users.
 */
import { inject, InjectionToken } from '@angular/core';
import { Observable } from 'rxjs';
import { IotBridge } from '../../cloud/models/iot-bridge';
import { IotMma } from '../../cloud/models/iot-mma';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { RecordClass } from '../../cloud/models/record-class';
import { IotBridgeApi, IotMmaApi, IotSwitchApi, ResidenceApi } from '../../cloud/services';
import { PivotMap } from '../../core/util/pivot-map';
import { IotBridgeManagerService } from '../../devices/services/iot-bridge-manager.service';
import { IotMmaManagerService } from '../../devices/services/iot-mma-manager.service';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { DeviceRegistrationApiType } from '../models/enrollment-types';

/** What a set-up reads and writes of a switch, a bridge or a meter. */
export type EnrolledDevice = Pick<IotSwitch, 'id'> &
  Partial<Pick<IotSwitch, 'name' | 'serial' | 'residenceId' | 'identify' | 'customType' | 'residentialRoomId'>> & {
    model?: string;
  };

/** A refusal of the cloud may come inside a successful reply. */
export interface ClaimReply {
  /**
   * Read from the replies to identify and discover, where its absence counts as a failure.
   */
  device?: EnrolledDevice;
  /**
   * The claimed device in the reply to a registration; its id must equal the one that was sent.
   */
  messages?: EnrolledDevice;
  error?: { message?: string };
}

export interface DeviceKind {
  /**
   * Its model name also separates the registration keys of the kinds, so one serial can have a key
   * for each.
   */
  recordClass: RecordClass;
  table: PivotMap;
  manager: {
    patch(id: number, changes: object): Promise<unknown>;
    removeDeviceById(id: number): Promise<unknown>;
    loadById(id: number): Promise<unknown>;
  };
  api: {
    identify(serial: string, seconds: number): Observable<ClaimReply>;
    /**
     * Left out by a kind without discovery, for which that step is skipped with a warning.
     */
    discover?(serial: string): Observable<ClaimReply>;
  };
  register(residenceId: number, deviceId: number, key: string): Observable<ClaimReply>;
}

/** Where the record of each kind of device lies, and how it is claimed and changed. */
export const DEVICE_KINDS = new InjectionToken<Record<DeviceRegistrationApiType, DeviceKind>>('DEVICE_KINDS', {
  // Runs once, when the token is first injected, and then creates the managers and APIs of all
  // three kinds together.
  factory: () => {
    const session = inject(AppSessionService);
    const residences = inject(ResidenceApi);
    return {
      IOT_SWITCH: {
        recordClass: IotSwitch,
        table: session.iotSwitches,
        manager: inject(IotSwitchManagerService),
        api: inject(IotSwitchApi),
        // The arrow function calls the method on residences, so its this is kept when the entry is
        // used elsewhere.
        register: (...claim) => residences.registerDevice(...claim),
      },
      IOT_BRIDGE: {
        recordClass: IotBridge,
        table: session.iotBridges,
        manager: inject(IotBridgeManagerService),
        api: inject(IotBridgeApi),
        register: (...claim) => residences.registerBridge(...claim),
      },
      IOT_MMA: {
        recordClass: IotMma,
        table: session.iotMmas,
        manager: inject(IotMmaManagerService),
        api: inject(IotMmaApi),
        register: (...claim) => residences.registerHsmma(...claim),
      },
    };
  },
});
