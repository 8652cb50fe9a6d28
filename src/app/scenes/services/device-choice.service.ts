import { inject, Injectable } from '@angular/core';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { ResidentialScene } from '../../cloud/models/residential-scene';
import { getLoggerForName } from '../../core/util/logging';
import { IotSwitchModelType } from '../../devices/models/device-models';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { RoomDeviceGroup, RoomStructureContext } from '../../residences/models/rooms';
import { RoomManagerService } from '../../residences/services/room-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { actionTargetsDevice } from '../models/actions';
import { AVAILABLE_DEVICES_GROUP, ScheduleService } from './schedule.service';

const logger = getLoggerForName('DeviceChoiceService');

/** Brings the devices that the pages of activities, scenes and schedules show or offer. */
@Injectable({ providedIn: 'root' })
export class DeviceChoiceService {
  private readonly session = inject(AppSessionService);
  private readonly devices = inject(IotSwitchManagerService);
  private readonly rooms = inject(RoomManagerService);
  private readonly schedules = inject(ScheduleService);

  /** When the cloud doesn't answer, what is known has to do. */
  async loadHome(): Promise<void> {
    await this.session
      .loadResidentialRooms()
      .catch((error) => logger.warn('could not load the rooms, showing those known: ', error));
    await this.devices.loadResidenceDevices();
  }

  /** The devices of the chosen residence by room. Those that the actions target are selected, in the state given there. */
  async loadRooms(actions?: ResidentialAction[]): Promise<RoomStructureContext[]> {
    await this.loadHome();
    return this.select(actions, () => this.rooms.getGroupedDeviceContexts());
  }

  /** The same for the edited schedule of a loaded home. Its service keeps the choices: rooms of the same name are one. */
  offerForSchedule(): RoomStructureContext[] {
    const actions = this.schedules.editingSchedule?.residentialActions ?? [];
    this.schedules.selectedIds = actions.map(({ targetModelId }) => Number(targetModelId));
    this.schedules.createScheduleRoomStructure(
      this.session.iotSwitches.filter(({ model }) => model !== IotSwitchModelType.FOUR_BUTTON_CONTROLLER_WITHOUT_LOAD),
    );
    return [...this.schedules.roomStructure]
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .map(([group, value]) => {
        const key = group === AVAILABLE_DEVICES_GROUP ? this.rooms.getRoomGroupName() : group;
        return this.rooms.createRoomStructureContext({ key, value });
      });
  }

  /** The same for a scene, which has the devices of its own room. */
  async loadRoomOfScene({ residentialRoomId, residentialActions }: ResidentialScene): Promise<RoomStructureContext[]> {
    const room = await this.rooms.loadResidentialRoomById(residentialRoomId!, true);
    this.session.iotSwitches.upsertMany(room.iotSwitches);
    return this.select(residentialActions, () => this.rooms.getRoomDeviceContexts());
  }

  /** Brings what the actions target. After a reload nothing is known yet, after a change of home what the former had. */
  async ensureDevices(actions: readonly ResidentialAction[] = []): Promise<void> {
    const { iotSwitches, residentialRooms } = this.session;
    const isKnown = (action: ResidentialAction) => iotSwitches.some(({ id }) => actionTargetsDevice(action, id));
    const isRoom = ({ targetModelName }: ResidentialAction) => targetModelName === 'ResidentialRoom';
    if (!actions.every((action) => isRoom(action) || isKnown(action))) {
      await this.session.loadResidentialIotSwitchesAndIotButtons();
    }
    if (actions.some((action) => isRoom(action) && !residentialRooms.has(action.targetModelId))) {
      await this.session.loadResidentialRooms();
    }
  }

  /** The grouping reads the working table, which may still hold the actions of something else. */
  private select(actions: ResidentialAction[] | undefined, group: () => RoomDeviceGroup[]): RoomStructureContext[] {
    this.session.residentialActions.resetMany(actions);
    return this.rooms.convertRoomGroupsToRoomContexts(group());
  }
}
