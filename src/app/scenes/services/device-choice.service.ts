import { inject, Injectable } from '@angular/core';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { ResidentialScene } from '../../cloud/models/residential-scene';
import { getLoggerForName } from '../../core/util/logging';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { RoomDeviceGroup, RoomStructureContext } from '../../residences/models/rooms';
import { RoomManagerService } from '../../residences/services/room-manager.service';
import { AppSessionService } from '../../session/app-session.service';

const logger = getLoggerForName('DeviceChoiceService');

/** Brings the devices that the pages of activities and scenes show or offer. */
@Injectable({ providedIn: 'root' })
export class DeviceChoiceService {
  private readonly session = inject(AppSessionService);
  private readonly devices = inject(IotSwitchManagerService);
  private readonly rooms = inject(RoomManagerService);

  /** The devices of the chosen residence by room. Those that the actions target are selected, in the state given there. */
  async loadRooms(actions?: ResidentialAction[]): Promise<RoomStructureContext[]> {
    await this.session
      .loadResidentialRooms()
      .catch((error) => logger.warn('could not load the rooms, showing those known: ', error));
    await this.devices.loadResidenceDevices();
    return this.select(actions, () => this.rooms.getGroupedDeviceContexts());
  }

  /** The same for a scene, which has the devices of its own room. */
  async loadRoomOfScene({ residentialRoomId, residentialActions }: ResidentialScene): Promise<RoomStructureContext[]> {
    const room = await this.rooms.loadResidentialRoomById(residentialRoomId!, true);
    this.session.iotSwitches.upsertMany(room.iotSwitches);
    return this.select(residentialActions, () => this.rooms.getRoomDeviceContexts());
  }

  /** After a reload no device is known yet. */
  async ensureDevices(): Promise<void> {
    if (this.session.iotSwitches.isEmpty()) await this.devices.loadResidenceDevices();
  }

  /** The grouping reads the working table, which may still hold the actions of something else. */
  private select(actions: ResidentialAction[] | undefined, group: () => RoomDeviceGroup[]): RoomStructureContext[] {
    this.session.residentialActions.resetMany(actions);
    return this.rooms.convertRoomGroupsToRoomContexts(group());
  }
}
