import { computed, inject, Injectable, signal, untracked } from '@angular/core';
import { map, tap } from 'rxjs';
import { ChangeQueue } from '../../cloud/change-queue';
import { cloudCall } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { isDuplicateNameError } from '../../cloud/errors';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import type { ResidentialRoom } from '../../cloud/models/residential-room';
import type { ResidentialScene } from '../../cloud/models/residential-scene';
import { ResidenceApi, ResidentialRoomApi } from '../../cloud/services';
import { ModelManagerBase } from '../../core/records/model-manager-base';
import { RepeatableCreation } from '../../core/records/repeatable-creation';
import { mapAsync } from '../../core/util/async';
import { ignoreGone, refusal, statusOf } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { PivotMap } from '../../core/util/pivot-map';
import { isPopulatedString } from '../../core/util/values';
import { isFourButtonControllerModel } from '../../devices/models/device-models';
import type { PendingDeviceSelection } from '../../devices/models/pending-device-selection';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import {
  createDeviceSelections,
  groupDeviceSelectionsByRoom,
  isAnyDeviceOn,
  RoomDeviceGroup,
  RoomStructureContext,
} from '../models/rooms';

const logger = getLoggerForName('RoomManagerService');

const powerOfRoom = 'the power of a room';

/** Makes, changes and removes rooms, and puts devices into them. Which room a device is in is written with the device. */
@Injectable({ providedIn: 'root' })
export class RoomManagerService extends ModelManagerBase<ResidentialRoom> {
  protected readonly logger = logger;
  private readonly session = inject(AppSessionService);
  private readonly translate = injectTranslate();
  private readonly residenceApi = inject(ResidenceApi);
  private readonly roomApi = inject(ResidentialRoomApi);
  private readonly devices = inject(IotSwitchManagerService);
  private readonly changes = inject(ChangeQueue);
  private readonly alerts = inject(AlertDialogManagerService);

  private readonly editing = signal<ResidentialRoom | undefined>(undefined);
  /** The editing room as it was when editing began, as JSON text. */
  private readonly comparator = signal('');
  private readonly available = signal<IotSwitch[]>([]);
  /** Each room's switch has a row, which keeps what was asked for until the devices have come to it. */
  private readonly powers = new PivotMap<{ id: number; isOn: boolean }>();
  private creation = new RepeatableCreation(this.table);
  /** Grouped in one go: a home can have many of both. */
  private readonly devicesByRoom = computed(() => {
    const byRoom = new Map<unknown, IotSwitch[]>();
    for (const device of this.session.iotSwitches.all()) {
      const others = byRoom.get(device.residentialRoomId);
      if (others) others.push(device);
      else byRoom.set(device.residentialRoomId, [device]);
    }
    return byRoom;
  });

  constructor() {
    super(inject(AppSessionService).residentialRooms, inject(ResidentialRoomApi));
    this.changes.guard(powerOfRoom, this.powers);
  }

  // The room in focus

  get targetRoom(): ResidentialRoom | undefined {
    return this.target;
  }

  set targetRoom(room: ResidentialRoom | undefined) {
    this.target = room;
  }

  get targetRoomIotSwitches(): IotSwitch[] {
    return this.target?.iotSwitches ?? [];
  }

  set targetRoomIotSwitches(devices: IotSwitch[]) {
    if (this.target) this.target.iotSwitches = devices;
  }

  /** An unknown room leaves the focus where it is. */
  setTargetRoomById(roomId: number): void {
    if (this.table.has(roomId)) this.table.setFocusByKey(roomId);
  }

  // Rooms and what is in them

  getRooms(): ResidentialRoom[] {
    return this.getRoomsByResidenceId(this.session.residenceId);
  }

  getRoomsByResidenceId(residenceId: number | undefined): ResidentialRoom[] {
    return this.table.all().filter((room) => room.residenceId === residenceId);
  }

  getUnassignedRoomIotSwitches(): IotSwitch[] {
    return this.getUnassignedRoomIotSwitchesByResidenceId(this.session.residenceId);
  }

  /** Also those whose room somebody has deleted: no room's list shows them. */
  getUnassignedRoomIotSwitchesByResidenceId(residenceId: number | undefined): IotSwitch[] {
    return this.session.iotSwitches
      .all()
      .filter((device) => device.residenceId === residenceId && !this.table.has(device.residentialRoomId));
  }

  getIotSwitchesByRoomId(roomId: number | string): IotSwitch[] {
    return [...(this.devicesByRoom().get(Number(roomId)) ?? [])];
  }

  getResidentialScenesByRoomId(roomId: number | string): ResidentialScene[] {
    return this.session.residentialScenes.filter((scene) => scene.residentialRoomId === Number(roomId));
  }

  getResidentialRoomName(roomId: number): string | undefined {
    return this.table.get(roomId)?.name;
  }

  getRoomGroupName(room?: Partial<ResidentialRoom> | null): string {
    return room?.name ?? this.translate('AVAILABLE_DEVICES');
  }

  /** For a room's own page: whoever enters a room of another home chooses that home. */
  async enterRoom(roomId: number): Promise<void> {
    await this.session.chooseResidenceOf(async () => this.table.get(roomId) ?? this.loadResidentialRoomById(roomId));
    await this.session.loadResidentialRooms();
    this.setTargetRoomById(roomId);
  }

  /** The room with its devices and scenes. The row of one that was deleted goes. */
  async loadResidentialRoomById(roomId: number, setFocus = false): Promise<ResidentialRoom> {
    const include = ['iotSwitches', 'residentialScenes'];
    const ask = () => cloudCall(this.roomApi.findById(roomId, { include }));
    const store = (room: ResidentialRoom) => {
      this.session.iotSwitches.upsertMany(room.iotSwitches);
      this.session.takeScenes([room]);
      return this.table.upsertWithFocusOption(room, setFocus);
    };
    return this.table.receive(ask, store).catch((error) => {
      if (statusOf(error) === 404) this.table.delete(roomId);
      throw error;
    });
  }

  // The room that a page makes or edits

  get editingRoom(): ResidentialRoom | undefined {
    return this.editing();
  }

  setEditingRoom(room: ResidentialRoom | undefined): void {
    this.editing.set(room && liveRecord(room));
    this.creation = new RepeatableCreation(this.table);
  }

  /** Takes the room as it stands: `isSavable` wants a difference from it. */
  setComparatorRoom(room: ResidentialRoom): void {
    this.comparator.set(JSON.stringify(room));
  }

  isSavable(): boolean {
    const room = this.editingRoom;
    return isPopulatedString(room?.name) && JSON.stringify(room) !== this.comparator();
  }

  /** Devices that can join the editing room, as of the last `calculateRemainders`. */
  get remainders(): IotSwitch[] {
    return this.available();
  }

  calculateRemainders(room = this.editingRoom): void {
    const containedIds = new Set(room?.iotSwitches?.map(({ id }) => id));
    this.available.set(this.getUnassignedRoomIotSwitches().filter(({ id }) => !containedIds.has(id)));
  }

  /** With the same `creation` a further try takes up the room that an earlier one made. */
  createNewRoom(
    room: Partial<ResidentialRoom> & Pick<ResidentialRoom, 'name'>,
    creation = new RepeatableCreation(this.table),
  ): Promise<ResidentialRoom> {
    const home = this.session.preferredResidenceId!;
    const { name } = room;
    return creation.save(name, {
      create: async () =>
        this.table.upsert(await cloudCall(this.residenceApi.createResidentialRooms(home, { ...room }))),
      update: (id) => this.patch(id, { name }),
      list: () => this.session.loadResidentialRooms(),
    });
  }

  /** Makes the editing room with the selected devices. After a failure call it again: no second room is made. */
  async saveNewRoom(selections: readonly PendingDeviceSelection[]): Promise<ResidentialRoom> {
    const editing = this.editingRoom!;
    const room = await this.createNewRoom(editing, this.creation);
    editing.iotSwitches = selections.filter(({ isSelected }) => isSelected).map(({ device }) => device);
    await this.addDevicesToRoom(room.id, editing.iotSwitches);
    return room;
  }

  /** Leaves the room's own row to the caller. */
  async saveRoom(isNew: boolean, room: ResidentialRoom): Promise<void> {
    const request = isNew
      ? this.residenceApi.createResidentialRooms(this.session.residenceId!, { ...room })
      : this.roomApi.updateAttributes(room.id ?? this.targetId, { ...room });
    try {
      const { id } = await cloudCall(request, null);
      await this.addDevicesToRoom(id, room.iotSwitches);
    } catch (error) {
      logger.warn('saveRoom() caught error:', error);
      if (!isNew && isDuplicateNameError(error)) await this.alerts.showDuplicateNameErrorAlert();
      throw error;
    }
    this.calculateRemainders();
    if (isNew) this.setEditingRoom(undefined);
  }

  // Changes in the cloud

  async createResidentialRoomScene(roomId: number, scene: Partial<ResidentialScene>): Promise<ResidentialScene> {
    const reply = await cloudCall(this.roomApi.createResidentialScenes(roomId, scene));
    return this.session.residentialScenes.upsertFocus(reply);
  }

  /** As the person last asked, or as the devices are. */
  isRoomOn(roomId: number): boolean {
    return !!this.powers.get(roomId)?.isOn;
  }

  /** For whoever shows the room's switch: what its devices do is the news of it. */
  followDevices(roomId: number, isOn: boolean): void {
    untracked(() => this.changes.timeline.hear(() => this.powers.upsertByKey(roomId, { isOn })));
  }

  /** Switches everything in the room with one call. The devices' new states come from the cloud. */
  async setRoomPower(roomId: number, isOn: boolean): Promise<{ result?: string }> {
    logger.debug(`setRoomPower() ${roomId}, isOn = ${isOn}`);
    const request = this.changes.add<{ result?: string }>(
      powerOfRoom,
      roomId,
      { isOn },
      {
        send: (wish) =>
          (wish['isOn'] ? this.roomApi.turnOn(roomId) : this.roomApi.turnOff(roomId)).pipe(
            tap((reply) => {
              if (reply?.result !== 'OK') throw refusal(`the room was not switched: ${reply?.result}`);
            }),
          ),
        find: () =>
          this.roomApi
            .findById(roomId, { include: ['iotSwitches'] })
            .pipe(map(({ iotSwitches = [] }) => ({ isOn: isAnyDeviceOn(iotSwitches), result: 'OK' }))),
      },
    );
    const answer = cloudCall(request);
    this.powers.upsertByKey(roomId, { isOn });
    return answer;
  }

  addDeviceToRoom(roomId: number, deviceId: number): Promise<IotSwitch> {
    return this.devices.patch(deviceId, { residentialRoomId: roomId });
  }

  async addDevicesToRoom(roomId: number, devices?: readonly IotSwitch[]): Promise<void> {
    await mapAsync(devices, ({ id }) => this.addDeviceToRoom(roomId, id).catch(ignoreGone));
  }

  clearDeviceAssignedRoom(deviceId: number): Promise<IotSwitch> {
    return this.devices.patch(deviceId, { residentialRoomId: null });
  }

  /** The cloud lets go of the room's devices; their rows follow at once. */
  async deleteRoom(roomId = this.editingRoom!.id): Promise<void> {
    await deleteAndMakeSure(this.roomApi.deleteById(roomId), () => this.roomApi.findById(roomId));
    this.table.delete(roomId);
    for (const device of this.getIotSwitchesByRoomId(roomId)) device.residentialRoomId = null;
  }

  async deleteRoomWithCleanup(room: ResidentialRoom): Promise<void> {
    await this.deleteRoom(room.id);
    this.setEditingRoom(undefined);
    this.calculateRemainders();
  }

  /** Resolves with whether the person agreed. */
  async removeIotSwitchFromRoom(device: IotSwitch): Promise<boolean> {
    const isConfirmed = await this.removeIotSwitchFromRoomByIdWithConfirmation(device.id);
    if (isConfirmed) {
      this.targetRoomIotSwitches = this.targetRoomIotSwitches.filter(({ id }) => id !== device.id);
      this.calculateRemainders(this.targetRoom);
    }
    return isConfirmed;
  }

  async removeIotSwitchFromRoomByIdWithConfirmation(deviceId: number): Promise<boolean> {
    const isConfirmed = await this.confirmRemoveIotSwitch();
    if (isConfirmed) await this.clearDeviceAssignedRoom(deviceId);
    return isConfirmed;
  }

  // Questions and notices

  savingFailed(error: unknown): Promise<HTMLIonAlertElement> {
    return this.alerts.showSaveRoomErrorAlert(error);
  }

  confirmRemoveIotSwitch(): Promise<boolean> {
    return this.alerts.showRemoveDeviceFromRoomConfirmation();
  }

  noUnassignedDevicesAlert(): Promise<HTMLIonAlertElement> {
    return this.alerts.showNoUnassignedDevicesForRoomAlert();
  }

  confirmDelete(): Promise<boolean> {
    return this.alerts.showDeleteRoomConfirmation();
  }

  confirmDeleteRoomById(roomId: number): Promise<boolean> {
    return this.alerts.showDeleteRoomWithNameConfirmation(
      this.getResidentialRoomName(roomId) ?? this.translate('ROOM'),
    );
  }

  // Device pickers: their selections hold copies, so nothing that is chosen there shows as a device's true state

  getGroupedDeviceContexts(): RoomDeviceGroup[] {
    return this.groupForSelection(this.session.iotSwitches.values());
  }

  getRoomDeviceContexts(): RoomDeviceGroup[] {
    return this.groupForSelection(
      this.targetRoomIotSwitches.map((device) => this.session.iotSwitches.getEntry(device) ?? device),
    );
  }

  createRoomStructureContext(group: { key: string; value: PendingDeviceSelection[] }): RoomStructureContext {
    return new RoomStructureContext(group);
  }

  convertRoomGroupsToRoomContexts(groups: readonly RoomDeviceGroup[]): RoomStructureContext[] {
    return groups.map(({ room, roomDeviceContextList }) =>
      this.createRoomStructureContext({ key: this.getRoomGroupName(room), value: roomDeviceContextList }),
    );
  }

  /** Controllers switch nothing themselves, so they are left out. */
  private groupForSelection(devices: readonly IotSwitch[]): RoomDeviceGroup[] {
    const switchable = devices.filter(({ model }) => !isFourButtonControllerModel(model));
    const selections = createDeviceSelections(switchable, this.session.residentialActions.values());
    return groupDeviceSelectionsByRoom(selections).map((group) => ({ ...group, room: this.table.get(group.roomId) }));
  }
}
