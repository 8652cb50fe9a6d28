/*
 * Runs the app's HomeKit models, driver and accessory manager against the mock plugin, so that two
 * databases are in play: the phone's, inside the mock, and the app's, filled from its replies and
 * events. A test changes the phone's side or reports an event, then checks what the app's side
 * shows. The database, removal and custom property tests start from setUp, which has loaded one
 * home and the configuration of one accessory. The timeout tests build a bare driver under fake
 * timers, and the announcement tests call a matching function without either database.
 */
import { computed } from '@angular/core';
import { AsyncQueue, sleep } from '../../core/util/async';
import { isAnnouncementOf } from './announcement-match';
import {
  createHomeKitModelStateChange as change,
  createHomeKitPluginApiStateChangeEvent,
  HMModelChangeActionType,
  HMSerializedModelName as Kind,
  HMStateChangeEventType,
  HomeKitModelStateChange,
} from './hm-change-events';
import { HMCharacteristicType } from './hm-characteristic-type';
import { HomeKitApiDriver } from './homekit-api-driver';
import { HomeKitCustomAccessoryManager } from './homekit-custom-accessory-manager';
import { HomeKitCustomPropertyBinding } from './homekit-custom-property';
import { idsOf } from './homekit-entity';
import { MockHomeKitPluginApi } from './mock-homekit-plugin-api';

const { deleted } = HMModelChangeActionType;
/**
 * Both ids are put together as the mock does it when it furnishes a home, so they must change
 * along with its id patterns. The lamp is the first accessory in the first room of home-0.
 */
const lampId = 'home-0-room-0-accessory-0';
const serviceId = `${lampId}-srv-1`;

async function setUp() {
  // The phone and the driver need each other. The arrow function puts off reading driver until
  // after the next line has set it; passing driver itself here would fail, as the constant has no
  // value yet.
  const phone: MockHomeKitPluginApi = new MockHomeKitPluginApi(() => driver);
  const driver = new HomeKitApiDriver(phone);
  const manager = new HomeKitCustomAccessoryManager(driver);
  const { homeManager } = manager;
  phone.initializeDatabase();
  await homeManager.registerStateChangeListener();
  await manager.loadHomes();
  const [lamp] = await manager.getAccessoriesForCurrentHome();
  // Services, characteristics and profiles come only with an accessory's own configuration, so
  // after this step the app knows those of the lamp and of no other accessory.
  await lamp.loadConfiguration(true);
  // A subject calls its subscribers before next returns, so tests can check the outcome of a
  // report on the following line without waiting. The event is of the home type whatever it
  // carries, because each change names its own kind of model.
  const report = (...changes: HomeKitModelStateChange[]) =>
    phone.stateChangeSubject.next(createHomeKitPluginApiStateChangeEvent(HMStateChangeEventType.home, changes));
  return { phone, manager, homeManager, database: homeManager.database, home: manager.currentHome!, lamp, report };
}

/**
 * Empty tables are left out. A kind whose last model has gone is therefore missing from the
 * result, not 0.
 */
const sizesOf = ({ database }: { database: MockHomeKitPluginApi['database'] }) =>
  Object.fromEntries(
    [...database.mTableMap].filter(([, table]) => table.size()).map(([kind, table]) => [kind, table.size()]),
  );

// The timeout tests switch to fake timers. Left on, they would keep a later sleep from ever
// ending.
afterEach(() => vi.useRealTimers());

describe('the database', () => {
  // All three homes are listed, but only the current one is loaded with its parts: 3 rooms of 3
  // accessories make 9. The user outlives the deleted home because the mock gives all its homes
  // the same one.
  it('holds a loaded home with its parts, and drops all but the users with it', async () => {
    const { homeManager, home, lamp, report } = await setUp();
    const parts = { accessory: 9, room: 3, zone: 1, trigger: 1, actionSet: 3, serviceGroup: 3 };
    expect(sizesOf(homeManager)).toEqual({
      home: 3,
      user: 1,
      ...parts,
      service: 1,
      characteristic: 1,
      accessoryProfile: 1,
    });
    expect([home.currentUser?.name, home.zones[0].rooms.length, home.triggers[0].actionSets.length]).toEqual([
      'User 0',
      3,
      3,
    ]);
    expect(lamp.source.primaryService?.characteristics[0].home).toBe(home);

    report(change(Kind.home, { id: home.id }, deleted));
    expect(sizesOf(homeManager)).toEqual({ home: 2, user: 1 });
    expect(lamp.source.isOrphanReference).toBe(true);
  });

  it('merges an event into the same model: named fields are replaced or cleared, bad changes are skipped', async () => {
    const { database, lamp, report } = await setUp();
    // Read once before the report so that a value is cached. The later read can then differ only
    // if the changed fields notify the computed.
    const shown = computed(() => [lamp.name, lamp.source.roomId, lamp.source.homeId]);
    shown();
    report(
      change('camera' as Kind, { id: lampId }),
      change(Kind.accessory, { name: 'No id' }),
      undefined as never,
      change(Kind.accessory, { id: lampId, name: 'Lamp', roomId: undefined }),
    );
    // The name is replaced, roomId is cleared because the change names it with undefined, and
    // homeId stays because no change names it. The three bad changes come first, which shows that
    // they don't stop the good one after them.
    expect(shown()).toEqual(['Lamp', undefined, 'home-0']);
    expect([database.accessories.get(lampId) === lamp.source, database.accessories.size()]).toEqual([true, 9]);
  });

  it('tells a model of its own changes alone, once they are applied', async () => {
    const { homeManager, lamp, report } = await setUp();
    const heard: string[] = [];
    // Notes the name as it stands when the event arrives. Had the event been passed on before it
    // was applied, the old name would be in the list.
    lamp.source.onSave.subscribe(() => heard.push(lamp.name));
    // The first change is of a part of the lamp, and the second has the lamp's id but is of
    // another kind. Neither may reach the lamp's onSave.
    report(
      change(Kind.characteristic, { id: `${serviceId}chr-1`, value: 1 }),
      change(Kind.room, { id: lampId }),
      change(Kind.accessory, { id: lampId, name: 'Lamp' }),
    );
    await homeManager.removeStateChangeListener();
    report(change(Kind.accessory, { id: lampId, name: 'Unheard' }));
    expect([heard, lamp.name]).toEqual([['Lamp'], 'Lamp']);
  });

  it('drops what a configuration no longer lists, and leaves other homes alone', async () => {
    const { phone, manager, database, home, lamp } = await setUp();
    // Loads a second home, so that the app holds 18 accessories. The last check then shows that
    // reading home-0 again drops one of its own and none of the other nine: 17.
    await manager.getAccessoriesForHome(manager.homes[1]);
    // Removes the service from the phone's database only. The app learns of it by loading the
    // configuration again.
    phone.database.services.get(serviceId)!.onRemoveFromDatabase();
    await lamp.loadConfiguration(true);
    expect([lamp.source.serviceIds, database.characteristics.size()]).toEqual([[], 0]);

    phone.database.accessories.delete(lampId);
    await manager.getAccessoriesForHome(home);
    expect([database.accessories.size(), manager.accessories.size(), manager.accessories.has(lampId)]).toEqual([
      17,
      17,
      false,
    ]);
  });
});

describe('a removal', () => {
  type World = Awaited<ReturnType<typeof setUp>>;
  it.each([
    ['removeAccessoryFromHome', Kind.accessory, ({ home }: World) => home.removeAccessoryById(lampId)],
    ['removeRoomFromHome', Kind.room, ({ home }: World) => home.removeRoom(home.rooms[0])],
    ['removeZoneFromHome', Kind.zone, ({ home }: World) => home.removeZone(home.zones[0])],
    ['removeHome', Kind.home, ({ home, homeManager }: World) => homeManager.removeHome(home)],
  ] as const)('by %s shows only when the phone agrees', async (operation, kind, remove) => {
    const world = await setUp();
    const before = sizesOf(world);
    // Only the first call is refused. The second reaches the mock's own method, which resolves, so
    // one world shows both outcomes.
    vi.spyOn(world.phone, operation).mockRejectedValueOnce('refused');
    await expect(remove(world)).rejects.toBe('refused');
    expect(sizesOf(world)).toEqual(before);
    await remove(world);
    // The fallback covers the zone: home-0 has one, and after its removal sizesOf no longer lists
    // the kind.
    expect(sizesOf(world)[kind] ?? 0).toBe(before[kind] - 1);
  });

  it('has succeeded although the home cannot be read again', async () => {
    const { phone, home, lamp } = await setUp();
    vi.spyOn(phone, 'getHomeConfiguration').mockRejectedValue('no answer');
    await lamp.source.removeFromHome();
    expect(idsOf(home.accessories)).not.toContain(lampId);
  });

  // The deletion is reported to the app alone, so the phone still lists the lamp and the next load
  // brings it back as a new record. The lamp object held from before must follow that record too,
  // which the second event shows.
  it('that the next load undoes leaves the device object on the new record', async () => {
    const { manager, lamp, report } = await setUp();
    report(change(Kind.accessory, { id: lampId }, deleted));
    await manager.getAccessoriesForCurrentHome();
    report(change(Kind.accessory, { id: lampId, name: 'Back' }));
    expect(manager.accessories.get(lampId)?.name).toBe('Back');
    expect(lamp.name).toBe('Back');
  });
});

it("folds the replies of a home's operations into its models", async () => {
  const { homeManager, home, lamp } = await setUp();
  const room = await home.addRoom('Attic');
  await room.addAccessory(lamp.source);
  await home.updateName('Cabin');
  await homeManager.updatePrimaryHomeById('home-2');
  expect([lamp.source.room?.name, idsOf(room.accessories), room.home?.name]).toEqual(['Attic', [lampId], 'Cabin']);
  // The reply to the last call carries home-2 alone. Only that home is merged, and home-0 keeps
  // the flag it had.
  expect(homeManager.homes.map(({ isPrimary }) => isPrimary)).toEqual([true, false, true]);
});

describe('a custom property', () => {
  const { level } = HomeKitCustomPropertyBinding.dictionary({
    level: HomeKitCustomPropertyBinding.forType(HMCharacteristicType.Brightness),
  });
  const type = '00000008-0000-1000-8000-0026BB765291';

  it('finds the later characteristic of its type, redraws its readers, and follows events', async () => {
    const { phone, lamp, report } = await setUp();
    // These are added to the phone after setUp has loaded the lamp, so the app doesn't know them
    // yet and the first snapshot has no level.
    for (const id of ['first', 'later'])
      phone.mockDbGenerateCharacteristic({ id, serviceId, characteristicType: type, value: '7' });
    const property = level.asProperty(lamp);
    const shown = computed(() => lamp.customPropertyMap.toSnapshot());
    expect(shown()).toEqual({ level: undefined });

    // This one array also collects whatever comes during the write and the read below. That it
    // ends as [[2]] shows that the starting 7, the event of the first characteristic, the written
    // 9 and the read 42 are not passed to the watcher. Text is parsed on the way: '7' becomes 7
    // and '[2]' becomes a list.
    const values: unknown[] = [];
    property.watch().subscribe((value) => values.push(value));
    await sleep(0);
    expect(shown()).toEqual({ level: 7 });
    report(
      change(Kind.characteristic, { id: 'first', value: 1 }),
      change(Kind.characteristic, { id: 'later', value: '[2]' }),
    );
    expect([values, await property.write(9), await property.read()]).toEqual([[[2]], 9, 42]);
  });

  it('fails where the type is written in lower case', async () => {
    const { phone, lamp } = await setUp();
    phone.mockDbGenerateCharacteristic({ id: 'level', serviceId, characteristicType: type.toLowerCase() });
    await expect(level.asProperty(lamp).read()).rejects.toThrow(`Missing characteristic for type - ${type}`);
  });
});

describe('a call without an answer', () => {
  const [hall, porch] = [
    ['home-0', 'hall', 'load', 'power'],
    ['home-0', 'porch', 'load', 'power'],
  ] as const;

  // The last column names the calls that must wait behind the stuck one. A stuck getHomes holds up
  // the renaming but no characteristic, a stuck read holds up the write to the same accessory but
  // not to the other, and a stuck setup holds up nothing.
  it.each([
    ['the homes', 'getHomes', [], 30_000, ['name of the hall']],
    ['an accessory', 'readCharacteristic', hall, 30_000, ['power of the hall']],
    ["the phone's accessory setup", 'addAndSetupAccessories', ['home-0'], 300_000, []],
  ] as const)(
    'about %s is given up in the end, and holds up only its like',
    async (_, operation, args, limit, late) => {
      // Must come before the calls, so that the time limits they start run on the fake clock.
      vi.useFakeTimers();
      const phone: MockHomeKitPluginApi = new MockHomeKitPluginApi(() => driver);
      const driver = new HomeKitApiDriver(phone);
      // Only the first call hangs, so the operation under test has to be called before the others.
      vi.spyOn(phone, operation).mockReturnValueOnce(new Promise<never>(() => undefined));
      const ended: unknown[] = [];
      // Notes that a call has ended, however it ended. This phone was given no homes, so the mock
      // rejects these calls for want of the characteristic or accessory.
      const note = (name: string, call: Promise<unknown>) =>
        void call.catch(() => undefined).then(() => ended.push(name));
      (driver[operation] as (...args: unknown[]) => Promise<unknown>)(...args).catch((error) => ended.push(error));
      note('power of the porch', driver.writeCharacteristic(...porch, 1));
      note('power of the hall', driver.writeCharacteristic(...hall, 1));
      note('name of the hall', driver.updateAccessoryName('home-0', 'hall', 'Hall'));

      // One millisecond short of the limit, the calls that don't share a queue with the stuck one
      // have ended, in whatever order; the others have not.
      await vi.advanceTimersByTimeAsync(limit - 1);
      const others = ['power of the porch', 'power of the hall', 'name of the hall'];
      expect(new Set(ended)).toEqual(new Set(others.filter((name) => !late.includes(name as never))));
      // Emptied in place, because the callbacks above push to this same array.
      ended.length = 0;
      await vi.advanceTimersByTimeAsync(1);
      // Order counts here: the stuck call is given up first, and only then do those behind it get
      // their turn.
      expect(ended).toEqual([AsyncQueue.ERR_TIMEOUT, ...late]);
    },
  );
});

it.each([
  ['its name with a suffix', 'Lamp 0A01', 'Lamp', undefined, true],
  ['its own name after a rename', 'Lamp 0A01', 'Reading', 'Lamp', true],
  ['a longer name that nobody has', 'Floor Lamp 0A01', 'Lamp', undefined, true],
  ["another's longer name", 'Table Lamp 0A02', 'Lamp', 'Lamp', false],
  ["another's longer own name", 'Desk Lamp 0A03', 'Lamp', undefined, false],
  ['an empty name', 'Porch 0A04', '', '', false],
])('an announcement of %s', (_, announced, name, customName, isMatch) => {
  // The last entry has the very name that is looked for and doesn't prevent a match. Only a longer
  // name that fits the announcement better does, as "Table Lamp" does for "Table Lamp 0A02".
  const others = [
    { name: 'Table Lamp', customName: undefined },
    { name: 'Office', customName: 'Desk Lamp' },
    { name: 'Lamp', customName: 'Lamp' },
  ];
  expect(isAnnouncementOf(announced, { name, customName, isHarlundAccessory: true, serialSuffix: '' }, others)).toBe(
    isMatch,
  );
});

it.each([
  ['its own', 'Lamp 0A01', {}, true],
  ['that of a device of the same name', 'Lamp 1B05', {}, false],
  ["not compared for another maker's", 'Lamp 1B05', { isHarlundAccessory: false }, true],
  ['part of its name', 'Room 1204', { name: 'Room 1204' }, true],
])('an announced suffix that is %s', (_, announced, differences, isMatch) => {
  // The lamp's own suffix is 0A01, so "Lamp 1B05" is refused although the name fits. In "Room
  // 1204" the last four characters belong to the name itself and are not held against it.
  const lamp = { name: 'Lamp', customName: undefined, isHarlundAccessory: true, serialSuffix: '0A01' };
  expect(isAnnouncementOf(announced, { ...lamp, ...differences }, [])).toBe(isMatch);
});
