/*
 * Runs the room manager and the room assignment service against fakes kept in memory, so each test
 * can decide when the cloud refuses, loses an answer or is out of reach. The cloud's rooms and the
 * app's rows live in separate collections, which lets a test tell what was really made from what
 * is shown. A test sets the flags, calls the services and then reads the recorded assignments,
 * alerts and rooms. All of that state is shared through variables of the suite and mostly filled
 * anew before each test.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import type { ResidentialRoom } from '../../cloud/models/residential-room';
import { ResidenceApi, ResidentialRoomApi } from '../../cloud/services';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { englishTexts } from '../../ui/language/english.testing';
import { NameVerificationResultType } from '../models/name-verification';
import { createDeviceSelections } from '../models/rooms';
import { IotSwitchRoomAssignmentUtilityService } from './iot-switch-room-assignment-utility.service';
import { RoomManagerService } from './room-manager.service';

describe('making and filling rooms', () => {
  let manager: RoomManagerService;
  let assignment: IotSwitchRoomAssignmentUtilityService;
  // What the cloud holds, while `rooms` is the app's own table. Its length tells whether a
  // repeated save made a second room.
  let cloudRooms: ResidentialRoom[];
  let devices: PivotMap<IotSwitch>;
  let rooms: PivotMap<ResidentialRoom>;
  // Pairs of device and room id, noted only for assignments that went through.
  let assigned: [number, number | null][];
  let roomDevices: Partial<IotSwitch>[];
  let canAssign: boolean;
  let canDelete: boolean;
  // Loses the answer to a creation, not the creation itself. It also makes loading the rooms and
  // turning a room on fail.
  let isCutOff: boolean;
  let alerts: string[];
  let homeOfRooms: number | undefined;

  beforeEach(() => {
    [cloudRooms, assigned, alerts, roomDevices, canAssign, isCutOff] = [[], [], [], [], true, false];
    rooms = new PivotMap();
    rooms.upsert({ id: 8, name: 'Hall' });
    devices = new PivotMap();
    // Devices 1, 2 and 4 count as free: the first has no room, and neither 0 nor 9 has a row in
    // `rooms`. Only device 3 is in a room that exists.
    devices.upsertMany([
      { id: 1, name: 'Lamp', residenceId: 1 },
      { id: 2, residenceId: 1, residentialRoomId: 0 },
      { id: 3, residenceId: 1, residentialRoomId: 8 },
      { id: 4, residenceId: 1, residentialRoomId: 9 },
    ] as IotSwitch[]);
    let home: number | undefined = 1;
    const session = {
      residenceId: 1,
      preferredResidenceId: 1,
      residentialRooms: rooms,
      iotSwitches: devices,
      takeScenes: () => undefined,
      // Moves `home` to the residence of the loaded device. Loading the rooms then notes `home`,
      // so a load that came before the choice would show up as residence 1.
      chooseResidenceOf: async (load: () => Promise<IotSwitch>) => (home = (await load()).residenceId ?? home),
      loadResidentialRooms: async () => {
        homeOfRooms = home;
        if (isCutOff) throw 'offline';
        // Hands out copies, so that a change to an app row can't pass for a change in the cloud.
        return rooms.resetMany(cloudRooms.map((room) => ({ ...room })));
      },
      loadIotSwitchInfoById: async (id: number) => devices.get(id),
    };
    const residenceApi = {
      createResidentialRooms: (residenceId: number, { name }: ResidentialRoom) => {
        // The first room gets id 50 and the next 51, clear of the ids 8 and 9 that the fixtures
        // use.
        const room = { id: 50 + cloudRooms.length, name, residenceId };
        cloudRooms.push(room);
        // The room is already stored when this fails, as when a connection breaks after the cloud
        // has done its work.
        return isCutOff ? throwError(() => 'Server error') : of({ ...room });
      },
    };
    const roomApi = {
      patchAttributes: (id: number, changes: object) =>
        of({
          ...Object.assign(
            cloudRooms.find((room) => room.id === id)!,
            changes,
          ),
        }),
      // Answers for any room id. After a lost switching call the manager judges from these devices
      // whether the room was switched.
      findById: () => of({ iotSwitches: roomDevices }),
      deleteById: () => (canDelete ? of({}) : throwError(() => 'Server error')),
      turnOn: () => (isCutOff ? throwError(() => 'Server error') : of({ result: 'OK' })),
      // A reply that arrives and yet refuses, unlike the thrown errors.
      turnOff: () => of({ result: 'BUSY' }),
    };
    const deviceManager = {
      patch: async (id: number, { residentialRoomId }: IotSwitch) => {
        // Being offline must stop a save, while the 404 of a deleted device is passed over by
        // `addDevicesToRoom`. Both throw before anything is noted in `assigned`.
        if (!canAssign) throw 'offline';
        if (!devices.has(id)) throw { status: 404 };
        assigned.push([id, residentialRoomId!]);
      },
    };
    // Whichever alert is called, its name is noted and it resolves with undefined, so no alert has
    // to be listed here.
    const dialogs = new Proxy({}, { get: (_, name: string) => async () => void alerts.push(name) });
    TestBed.configureTestingModule({
      providers: [
        { provide: AppSessionService, useValue: session },
        { provide: ResidenceApi, useValue: residenceApi },
        { provide: ResidentialRoomApi, useValue: roomApi },
        { provide: IotSwitchManagerService, useValue: deviceManager },
        { provide: AlertDialogManagerService, useValue: fake<AlertDialogManagerService>(dialogs) },
        englishTexts,
      ],
    });
    manager = TestBed.inject(RoomManagerService);
    assignment = TestBed.inject(IotSwitchRoomAssignmentUtilityService);
  });

  // Runs after a failed test too, so faked time can't leak into the next one.
  afterEach(() => void vi.useRealTimers());

  const edit = (name: string) => {
    const room = { name } as ResidentialRoom;
    // This also begins a new creation in the manager, so a save after `edit` makes another room
    // instead of taking up the last one.
    manager.setEditingRoom(room);
    manager.setComparatorRoom({} as ResidentialRoom);
  };

  it('offers a new room the free devices, also those whose room has gone', () => {
    manager.calculateRemainders();
    expect(manager.remainders.map(({ id }) => id)).toEqual([1, 2, 4]);
  });

  it.each([
    ['devices could not join', () => (canAssign = false)],
    ['the connection was cut before the answer', () => (isCutOff = true)],
  ])('makes one room however often it is saved after %s', async (_, breakCloud) => {
    edit('Kitchen');
    manager.calculateRemainders();
    const selections = createDeviceSelections(manager.remainders, []);
    selections[0].isSelected = true;
    breakCloud();
    await expect(manager.saveNewRoom(selections)).rejects.toBeTruthy();
    [canAssign, isCutOff] = [true, false];
    // Renamed between the tries: room 50 must be found again and patched, though it was made as
    // "Kitchen".
    manager.editingRoom!.name = 'Pantry';
    expect(await manager.saveNewRoom(selections)).toMatchObject({ id: 50, name: 'Pantry' });
    expect(cloudRooms).toHaveLength(1);
    // One entry only, for the first try failed either at the device or before reaching it.
    expect(assigned).toEqual([[1, 50]]);
    edit('Pantry 2');
    await manager.saveNewRoom([]);
    expect(cloudRooms).toHaveLength(2);
  });

  it('fills a new room although somebody has deleted one of the chosen devices', async () => {
    edit('Kitchen');
    manager.calculateRemainders();
    const selections = createDeviceSelections(manager.remainders, []);
    for (const selection of selections) selection.isSelected = true;
    // The selections were made earlier and still hold device 1, so its assignment meets the 404
    // while 2 and 4 must still join.
    devices.delete(1);
    await manager.saveNewRoom(selections);
    expect(assigned).toEqual([
      [2, 50],
      [4, 50],
    ]);
  });

  it('takes nothing but an "OK" for a switched room', async () => {
    expect(await manager.setRoomPower(1, true)).toEqual({ result: 'OK' });
    await expect(manager.setRoomPower(1, false)).rejects.toThrow('BUSY');
  });

  it('takes a room for switched when the answer was lost and somebody has changed one lamp since', async () => {
    isCutOff = true;
    roomDevices = [
      { connected: true, power: 'ON' },
      { connected: true, power: 'OFF' },
    ];
    expect(await manager.setRoomPower(1, true)).toMatchObject({ result: 'OK' });
    // Drops the lamp that is on. With only an "OFF" left the room doesn't match the wish, and the
    // original error comes through.
    roomDevices.shift();
    await expect(manager.setRoomPower(1, true)).rejects.toBe('Server error');
  });

  it('takes the switch of a room back when no device has followed it', async () => {
    // Must come before the switching, so that the timers it starts run on faked time.
    vi.useFakeTimers();
    roomDevices = [{ connected: false, power: 'ON' }];
    await manager.setRoomPower(1, true);
    // The wish shows at once. It falls back within the five seconds because the only device is
    // disconnected, and its "ON" doesn't count.
    expect(manager.isRoomOn(1)).toBe(true);
    await vi.advanceTimersByTimeAsync(5000);
    expect(manager.isRoomOn(1)).toBe(false);
  });

  it('lets go of the devices of a room once it is deleted, not before', async () => {
    const room = rooms.get(8)!;
    canDelete = false;
    await expect(manager.deleteRoomWithCleanup(room)).rejects.toBe('Server error');
    expect([rooms.has(8), manager.getIotSwitchesByRoomId(8).length]).toEqual([true, 1]);
    canDelete = true;
    await manager.deleteRoomWithCleanup(room);
    // Device 3 has joined the free ones, since the deletion cleared its room and the cleanup
    // worked out the remainders again.
    expect([rooms.has(8), manager.remainders.map(({ id }) => id)]).toEqual([false, [1, 2, 3, 4]]);
  });

  it.each([
    ['', NameVerificationResultType.ERR_BLANK_NAME, 'showBlankRoomNameErrorAlert'],
    ['HALL', NameVerificationResultType.ERR_DUPLICATE_NAME, 'showDuplicateNameErrorAlert'],
    ['lamp', NameVerificationResultType.ERR_DUPLICATE_NAME, 'showDuplicateNameErrorAlert'],
    ['Hall ', NameVerificationResultType.SUCCESS, undefined],
  ])('answers the room name "%s" with %s', async (name, type, alert) => {
    // Room 9 has no name, which the comparison must cope with.
    rooms.upsertMany([{ id: 8, name: 'Hall' }, { id: 9 } as ResidentialRoom]);
    expect((await assignment.createRoomByNameWithErrorHandling(name)).type).toBe(type);
    expect(alerts).toEqual(alert ? [alert] : []);
  });

  it('holds either a room or a free default name', async () => {
    rooms.upsert({ id: 8, name: 'Kitchen', residenceId: 1 });
    const choice = () => [assignment.targetRoomId, assignment.targetRoomPreset, assignment.hasValidRoomSelection];
    assignment.targetRoomPreset = 'Kitchen';
    // "Kitchen" is already the name of room 8, so the default name isn't free and the selection is
    // not valid.
    expect(choice()).toEqual([0, 'Kitchen', false]);
    assignment.targetRoomPreset = 'Porch';
    expect(choice()).toEqual([-1, 'Porch', true]);
    assignment.targetRoomId = 8;
    expect(choice()).toEqual([8, '', true]);
    assignment.targetRoomId = -1;
    await expect(assignment.commitCurrentSelectionState()).rejects.toThrow('invalid_state');
  });

  it('offers a device of another home the rooms of that home', async () => {
    devices.upsert({ id: 5, residenceId: 2 } as IotSwitch);
    await assignment.initializeForTargetIotSwitch(5);
    expect(homeOfRooms).toBe(2);
  });

  it('keeps the room that is chosen while the device still loads', async () => {
    // Not awaited yet, so the choice falls while the device is loading and must survive the end of
    // it.
    const opening = assignment.initializeForTargetIotSwitch(1);
    assignment.targetRoomId = 8;
    await opening;
    expect(assignment.targetRoomId).toBe(8);
  });

  it('makes the room of a chosen default name once, also when the device could not join it at first', async () => {
    await assignment.initializeForTargetIotSwitch(1);
    assignment.targetRoomPreset = 'Porch';
    canAssign = false;
    // The room is made before the device fails to join, so the second commit has to reuse room 50.
    await expect(assignment.commitCurrentSelectionState()).rejects.toBe('offline');
    canAssign = true;
    await assignment.commitCurrentSelectionState();
    expect([cloudRooms.length, assigned]).toEqual([1, [[1, 50]]]);
  });
});
