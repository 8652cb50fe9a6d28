import type { IotSwitch } from '../../cloud/models/iot-switch';
import type { ResidentialAction } from '../../cloud/models/residential-action';
import type { ResidentialRoom } from '../../cloud/models/residential-room';
import type { Translate } from '../../core/util/language';
import { isFourButtonControllerModel } from '../../devices/models/device-models';
import { isOn, isPositiveInteger } from '../../devices/models/on-off-state';
import { PendingDeviceSelection } from '../../devices/models/pending-device-selection';
import { actionTargetsDevice, dressDevice } from '../../scenes/models/actions';

const defaultRoomNames = ['LIVING_ROOM', 'BEDROOM', 'KITCHEN', 'ENTRYWAY', 'PORCH', 'BATHROOM'];

export const ROOM_NAME_MAX_LENGTH = 32;
const NO_ROOM_ID = -1;

/** The default room names that the home doesn't use yet. */
export function getAvailableRoomPresets(names: readonly string[], translate: Translate): string[] {
  return defaultRoomNames.map((key) => translate(key)).filter((name) => !names.includes(name));
}

/** What a room's switch shows of the devices that it reaches. */
export function isAnyDeviceOn(devices: readonly IotSwitch[]): boolean {
  return devices.some(({ connected, model, power }) => connected && !isFourButtonControllerModel(model) && isOn(power));
}

/** The devices of one room in a list to choose from. Devices without a room form the group with id -1. */
export interface RoomDeviceGroup {
  roomId: number;
  roomDeviceContextList: PendingDeviceSelection[];
  room?: ResidentialRoom;
}

/** Devices that an action targets are selected, in the state that the action gives them. */
export function createDeviceSelections(
  devices: readonly IotSwitch[],
  actions: readonly ResidentialAction[],
): PendingDeviceSelection[] {
  return devices.map((device) => {
    const action = actions.find((candidate) => actionTargetsDevice(candidate, device.id));
    const selection = new PendingDeviceSelection(action ? dressDevice(device, action) : { ...device });
    selection.isSelected = !!action;
    return selection;
  });
}

/** Rooms by rising id, then the devices without one. */
export function groupDeviceSelectionsByRoom(selections: readonly PendingDeviceSelection[]): RoomDeviceGroup[] {
  const groups = new Map<number, PendingDeviceSelection[]>();
  for (const selection of selections) {
    const { residentialRoomId } = selection.device;
    const roomId = isPositiveInteger(residentialRoomId) ? residentialRoomId : NO_ROOM_ID;
    groups.set(roomId, [...(groups.get(roomId) ?? []), selection]);
  }
  const rank = ({ roomId }: RoomDeviceGroup) => (roomId === NO_ROOM_ID ? Infinity : roomId);
  return [...groups]
    .map(([roomId, roomDeviceContextList]) => ({ roomId, roomDeviceContextList }))
    .sort((a, b) => (rank(a) < rank(b) ? -1 : 1));
}

export function areAllSelected(selections: readonly PendingDeviceSelection[]): boolean {
  return selections.every(({ isSelected }) => isSelected);
}

export function selectAll(selections: readonly PendingDeviceSelection[], isSelected: boolean): void {
  for (const selection of selections) selection.isSelected = isSelected;
}

/** One room section of a device picker. */
export class RoomStructureContext {
  readonly roomName: string;
  readonly deviceContexts: PendingDeviceSelection[];

  constructor({ key, value }: { key: string; value: PendingDeviceSelection[] }) {
    this.roomName = key;
    this.deviceContexts = value;
  }

  get allSelected(): boolean {
    return areAllSelected(this.deviceContexts);
  }

  set allSelected(flag: boolean) {
    selectAll(this.deviceContexts, flag);
  }
}
