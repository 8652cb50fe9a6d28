import { inject, Injectable } from '@angular/core';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { getLoggerForName } from '../../core/util/logging';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { RoomStructureContext } from '../../residences/models/rooms';
import { RoomManagerService } from '../../residences/services/room-manager.service';
import { AppSessionService } from '../../session/app-session.service';

const logger = getLoggerForName('DeviceChoiceService');

/** Brings what the pages offer where people choose devices for an activity. */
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
    this.session.residentialActions.resetMany(actions);
    return this.rooms.convertRoomGroupsToRoomContexts(this.rooms.getGroupedDeviceContexts());
  }
}
