/*
 * Runs the real accessory manager against a mock phone and checks what it makes of permissions,
 * homes, accessory values, bridges and setups. Each test calls `setUp()`, which fakes the session,
 * the flow, the cloud and the firmware lookup and hands back the phone, the manager and helpers.
 * Data enters in two ways: `give` puts characteristics into the phone's database, where a read
 * finds them, and `report` pushes an event as the phone would. Spies that make the phone silent or
 * failing go in after `load()` where the test needs a normal load first.
 */
import { TestBed } from '@angular/core/testing';
import { concat, NEVER, of } from 'rxjs';
import { buildEnvironment } from '../../../environments/build';
import { ZeroconfEvent } from '../../core/platform/plugins/zeroconf';
import { sleep } from '../../core/util/async';
import { fake } from '../../core/util/fake.testing';
import { BridgeNodeEnrollState } from '../../devices/models/bridge-node';
import { OnOffState } from '../../devices/models/on-off-state';
import { DeviceFirmwareMetadataService } from '../../firmware/services/device-firmware-metadata.service';
import { AppSessionService } from '../../session/app-session.service';
import { HcsAppManagerService } from '../../session/hcs-app-manager.service';
import { BridgeNodeCharacteristicType as Node, OtaCharacteristicType } from '../models/accessory-property-bindings';
import {
  createHomeKitModelStateChange,
  createHomeKitPluginApiStateChangeEvent,
  HMSerializedModelName as Kind,
  HMStateChangeEventType,
} from '../models/hm-change-events';
import { HMCharacteristicType } from '../models/hm-characteristic-type';
import { HMDataPermissionStatus } from '../models/hm-states';
import { VantraSmartMockPluginApi } from '../models/vantra-smart-mock-plugin-api';
import { HomekitEnrollmentApiService } from './homekit-enrollment-api.service';
import { HomeKitFlowService } from './homekit-flow.service';
import { MockableHomeKitApiDriver } from './mockable-homekit-api-driver';
import { NetworkApiDiscoveryService } from './network-api-discovery.service';
import { VantraHomeKitAccessoryManagerService } from './vantra-home-kit-accessory-manager.service';

const { ON, OFF } = OnOffState;
const { SUCCEEDED, FAILED } = BridgeNodeEnrollState;
const lampId = 'home-0-room-0-accessory-0';
const bridgeId = 'home-2-room-1-accessory-2';
const nodeId = 'home-2-room-2-accessory-1';

/**
 * The cloud rejects at once by default. The start must survive that, and because of it
 * `initialize()` ends without waiting for its three-second timer, so `load()` also works while the
 * clock is faked.
 */
function setUp() {
  TestBed.configureTestingModule({
    providers: [
      { provide: AppSessionService, useValue: fake<AppSessionService>({ waitForBootstrap: async () => undefined }) },
      { provide: HomeKitFlowService, useValue: fake<HomeKitFlowService>({ enableHomeKitFlow: async () => true }) },
      {
        provide: HcsAppManagerService,
        useValue: fake<HcsAppManagerService>({ initialize: () => Promise.reject('no cloud') }),
      },
      {
        provide: DeviceFirmwareMetadataService,
        useValue: fake<DeviceFirmwareMetadataService>({ getFirmwareMetadataForHomeKit: async () => undefined }),
      },
    ],
  });
  const driver = TestBed.inject(MockableHomeKitApiDriver);
  // The mock is put in place before the manager is injected, because the manager's constructor
  // already subscribes to the changes of the home manager that stands on this driver.
  const phone = (driver.mockApi = new VantraSmartMockPluginApi(() => driver));
  const manager = TestBed.inject(VantraHomeKitAccessoryManagerService);
  // The characteristic's id is the fourth part of the path, hence `path[3]`. Reads therefore
  // answer with whatever the phone's database holds at that moment, so a test can alter a value
  // there and see whether it is read again.
  vi.spyOn(phone, 'readCharacteristic').mockImplementation(async (...path) =>
    phone.mockDbSerializeCharacteristic(path[3]),
  );
  // Left without a `value`, the characteristic exists but holds nothing, which is how the tests
  // make a device that keeps its name or serial to itself.
  const give = (accessoryId: string, id: string, characteristicType: string, value?: unknown) =>
    phone.mockDbGenerateCharacteristic({ id, serviceId: `${accessoryId}-srv-1`, characteristicType, value });
  give(lampId, 'power', HMCharacteristicType.PowerState, 1);
  give(bridgeId, 'id', Node.NODE_ENROLL_ID);
  // The bridge starts out with a success on record. The removal tests rely on it as the leftover
  // of an earlier command.
  give(bridgeId, 'state', Node.NODE_ENROLL_STATE, SUCCEEDED);

  return {
    phone,
    manager,
    give,
    // Sets `currentHome` directly, so no preferred home is stored. A second call does not start
    // the manager again, but it does fetch the accessories again.
    async load(homeId = 'home-0') {
      await manager.initialize();
      manager.currentHome = manager.homeManager.getHomeById(homeId);
      const accessories = await manager.getAccessoriesForCurrentHome();
      // The list arrives before the accessories' values, which are read in the background; this
      // turn lets them come in. Under fake timers a plain `sleep(0)` would never end, since nobody
      // would move the clock.
      await (vi.isFakeTimers() ? vi.advanceTimersByTimeAsync(0) : sleep(0));
      return accessories;
    },
    // Carries a single change of the given kind. The event's own type stays `accessory` even for a
    // home or a characteristic, as the manager goes by the model name of each change.
    report(kind: Kind, value: { id: string; [field: string]: unknown }) {
      const changes = [createHomeKitModelStateChange(kind, value)];
      phone.stateChangeSubject.next(createHomeKitPluginApiStateChangeEvent(HMStateChangeEventType.accessory, changes));
    },
  };
}

// Both the preferred home and the granted permission are kept in storage. Left behind, they would
// choose the home of the next test or spare it the permission question.
afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

it('has no pretend homes in a production build', async () => {
  buildEnvironment.production = true;
  // `buildEnvironment` is shared by all tests, so the flag is put back even when an expectation
  // fails.
  onTestFinished(() => void (buildEnvironment.production = false));
  const { manager } = setUp();
  // In production this step leaves out `useMock()`, so the homes are asked of a driver that was
  // not switched to the mock, although `setUp()` has supplied one.
  await manager.enableHomeKitFlow();
  await expect(manager.loadHomes()).rejects.toThrow('unimplemented');
});

// The manager asks up to five times, 2000 ms apart. The requests at 0 and 2 s find the question
// open and the third finds the answer given at 3 s, so both a grant and a refusal end after 3
// requests. An open question uses up all 5.
it.each([
  ['an answer after three seconds is waited for', 'authorized', true, 3],
  ['a refusal is final', 'restricted', false, 3],
  ['a question left open is given up', 'unauthorized', false, 5],
] as const)('permission: %s', async (_, answer, isGranted, requests) => {
  vi.useFakeTimers();
  const { phone, manager } = setUp();
  let status = HMDataPermissionStatus.unauthorized;
  const request = vi
    .spyOn(phone, 'requestHomeDataPermission')
    .mockImplementation(async () => ({ status, hasPermission: status === HMDataPermissionStatus.authorized }));
  // Two starts at once must share one run; otherwise the phone would be asked twice as often as
  // the table says.
  const starts = Promise.all([manager.initialize(), manager.initialize()]);
  await vi.advanceTimersByTimeAsync(3000);
  status = HMDataPermissionStatus[answer];
  await vi.advanceTimersByTimeAsync(20_000);

  expect([...(await starts), await manager.loadCachedPermissionStatus()]).toEqual([isGranted, isGranted, isGranted]);
  expect(request).toHaveBeenCalledTimes(requests);
});

it('asks anew for a permission that was withdrawn since, and does not take its homes for none', async () => {
  const { phone, manager } = setUp();
  // With the permission cached, the start skips the question and goes straight to the homes. The
  // empty list then makes it check whether the permission still holds; the refusal clears the
  // cache, so the second `initialize()` asks again and finds the three homes.
  await manager.markPermissionStatusActive();
  vi.spyOn(phone, 'getHomes').mockResolvedValueOnce({ homes: [] });
  const answer = { hasPermission: false, status: HMDataPermissionStatus.restricted };
  vi.spyOn(phone, 'hasHomeDataPermission').mockResolvedValueOnce(answer);
  expect([await manager.initialize(), await manager.loadCachedPermissionStatus()]).toEqual([false, false]);
  expect([await manager.initialize(), manager.homes.length]).toEqual([true, 3]);
});

it('starts within seconds although the cloud is silent', async () => {
  vi.useFakeTimers();
  const { manager } = setUp();
  vi.spyOn(TestBed.inject(HcsAppManagerService), 'initialize').mockReturnValue(new Promise(() => undefined));
  // Not awaited, because it cannot end before the clock moves. The wait for the cloud is capped at
  // 3000 ms, which the 5000 below exceed.
  void manager.initialize();
  await vi.advanceTimersByTimeAsync(5000);
  expect(manager.didInitialize).toBe(true);
});

it('takes the primary home when the preferred one is gone', async () => {
  localStorage.setItem('homekit$preferredHomeId', 'sold');
  const { phone, manager } = setUp();
  // Makes a home other than the first the only primary one, so that taking simply the first home
  // would not pass.
  phone.database.homes.forEach((home) => home.updateState({ isPrimary: home.id === 'home-1' }));
  await manager.initialize();
  expect(manager.currentHome?.id).toBe('home-1');
});

// While the start runs, events choose no home and announce none; `town` is taken when it ends.
// When `cabin` arrives later, it replaces `town` only if somebody listens to
// `onCurrentHomeReplaced`.
it.each([
  ['is taken while the list of the home is shown', true, 'cabin'],
  ['leaves the home alone to which somebody adds an accessory', false, 'town'],
])('a remembered home that comes after the start %s', async (_, isListShown, home) => {
  localStorage.setItem('homekit$preferredHomeId', 'cabin');
  const { phone, manager, report } = setUp();
  vi.spyOn(phone, 'getHomes').mockResolvedValue({ homes: [] });
  vi.spyOn(TestBed.inject(HcsAppManagerService), 'initialize').mockImplementation(async () => {
    report(Kind.home, { id: 'town', name: 'Town' });
  });
  const replaced = vi.fn();
  const list = manager.onCurrentHomeReplaced.subscribe(replaced);
  await manager.initialize();
  expect([manager.currentHome?.id, replaced.mock.calls.length]).toEqual(['town', 0]);
  if (!isListShown) list.unsubscribe();
  report(Kind.home, { id: 'cabin', name: 'Cabin' });
  expect([manager.currentHome?.id, replaced.mock.calls.length]).toEqual([home, isListShown ? 1 : 0]);
  // Listening again must not make up for the missed switch. `cabin` counted as arrived at the
  // earlier event, so its renaming is no new arrival and the current home stays.
  manager.onCurrentHomeReplaced.subscribe(replaced);
  report(Kind.home, { id: 'cabin', name: 'Lake Cabin' });
  expect(manager.currentHome?.id, 'renamed while the list is shown again').toBe(home);
});

it('prefers the remembered home to one that is there already when it comes while the start still runs', async () => {
  localStorage.setItem('homekit$preferredHomeId', 'cabin');
  const { manager, report } = setUp();
  // The mock's own homes are loaded by now and one of them is current. The event itself switches
  // nothing during the start; the choice made once more at the end of `initialize()` picks
  // `cabin`.
  vi.spyOn(TestBed.inject(HcsAppManagerService), 'initialize').mockImplementation(async () => {
    report(Kind.home, { id: 'cabin', name: 'Cabin' });
  });
  await manager.initialize();
  expect(manager.currentHome?.id).toBe('cabin');
});

it('drops the accessories that a home no longer lists, and loads the rest although one fails', async () => {
  const { phone, manager, load } = setUp();
  await load();
  const accessories = [{ id: 'broken' }, { id: lampId }] as never;
  // Changed after the first load, so `OFF` in the result proves that the lamp was read again by
  // the second one, despite the failing record listed before it.
  phone.database.characteristics.upsertState({ id: 'power', value: 0 });
  vi.spyOn(phone, 'getHomeConfiguration').mockResolvedValue({ accessories });
  await load();
  expect(manager.accessoriesOf(manager.currentHome).map(({ id, power }) => [id, power])).toEqual([
    [lampId, OFF],
    ['broken', undefined],
  ]);
});

it('asks an accessory anew that is back in reach', async () => {
  const { phone, load, report } = setUp();
  const [lamp] = await load();
  report(Kind.accessory, { id: lampId, isReachable: false });
  // No event tells of this new value. Only a fresh read, set off by the return to reach, can bring
  // it to the lamp.
  phone.database.characteristics.upsertState({ id: 'power', value: 0 });
  report(Kind.accessory, { id: lampId, isReachable: true });
  await vi.waitFor(() => expect(lamp.power).toBe(OFF));
});

it('makes no call to a silent accessory whose time was over before its turn', async () => {
  vi.useFakeTimers();
  const { phone, load } = setUp();
  const [lamp] = await load();
  const write = vi.spyOn(phone, 'writeCharacteristic').mockReturnValue(new Promise(() => undefined));
  const outcomes: unknown[] = [];
  // Both limits of 30 s begin with the call, not with the turn. The first write never ends and
  // holds up the second, so at 30,001 ms both have failed and the phone has seen one write.
  for (const power of [0, 1]) lamp.patchAttribute('powerState', power).catch((error) => outcomes.push(error));
  await vi.advanceTimersByTimeAsync(30_001);
  expect([outcomes.length, write.mock.calls.length]).toEqual([2, 1]);
});

it('finds the address of an accessory that tells nothing of itself, within the one limit', async () => {
  vi.useFakeTimers();
  const { phone, manager, load, give } = setUp();
  give(lampId, 'name', HMCharacteristicType.Name);
  await load();
  vi.spyOn(phone, 'readCharacteristic').mockReturnValue(new Promise(() => undefined));
  const service = { name: 'Accessory 0A01', ipv4Addresses: ['192.168.1.7'] };
  const sightings = concat(of({ action: 'resolved', service } as ZeroconfEvent), NEVER);
  vi.spyOn(TestBed.inject(NetworkApiDiscoveryService), 'scanForHomeKitAccessoryServices').mockReturnValue(sightings);
  // Half the limit, 5 s, goes to reading the name and serial, which never arrive here. The
  // sighting is held back until then and matched by the name the phone knows, so the address is
  // there by 9 s. An identity wait without its own cap would use up the full 10 s.
  const search = manager.loadLocalNetworkInfoForAccessoryById(lampId, 10_000);
  await vi.advanceTimersByTimeAsync(9000);
  expect((await search).localIP).toBe('192.168.1.7');
});

// A value of `null` means that the state is unknown, and must not be shown as off.
it.each([
  [true, ON],
  ['1', ON],
  [false, OFF],
  [null, undefined],
])('reads the power value %j as %s', async (value, expected) => {
  const { load, report } = setUp();
  const [lamp] = await load();
  report(Kind.characteristic, { id: 'power', value });
  expect(lamp.power).toBe(expected);
});

it('shows the last of two quick taps until it fails, then what the first one did', async () => {
  const { phone, load } = setUp();
  const [lamp] = await load();
  // Assigned as soon as the spy below is built, since a promise runs its executor at once.
  let refuse!: () => void;
  vi.spyOn(phone, 'writeCharacteristic')
    .mockImplementationOnce(() => phone.mockDbCreateCharacteristicValueResponse('power', 0))
    .mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));

  const first = lamp.setPowerState(OFF);
  expect(lamp.power).toBe(OFF);
  const second = lamp.setPowerState(ON);
  await first;
  // The reply to the first tap says 0, yet the newer tap is still under way and keeps the display.
  expect(lamp.power).toBe(ON);
  refuse();
  await second;
  // The lamp began with 1, so going back to the value before both taps would show `ON`. What
  // counts is the last value confirmed, the 0 of the first tap. The failed write does not make
  // `setPowerState` reject.
  expect(lamp.power).toBe(OFF);
});

// The firmware lookup gives nothing, so the second device ends with an empty version and no
// update. The first holds a downloaded `1.10`, which is newer than `1.9.0` part by part, though as
// a decimal number it would be smaller. The third is out of reach and drops out.
it('offers the cloud road alone where the cloud has no firmware, and reads "1.10" as a version', async () => {
  const { phone, manager, load, give } = setUp();
  const makers = { manufacturer: 'Harlund Manufacturing Co.', firmwareVersion: '1.9.0' };
  const [first, second, third] = phone.database.accessories.values();
  first.updateState({ ...makers, model: 'QDM02' });
  second.updateState({ ...makers, model: 'QDM03' });
  third.updateState({ ...makers, model: 'QDM02', isReachable: false });
  give(lampId, 'downloaded', OtaCharacteristicType.DOWNLOADED_VERSION, '1.10');
  await load();
  const contexts = await manager.getUpdatableHarlundDevicesInCurrentHome();
  expect(contexts.map((each) => [each.isCloudOtaEnabled, each.updateVersion, each.updateAvailable])).toEqual([
    [true, '1.10.0', true],
    [false, '', false],
  ]);
});

describe('a bridge', () => {
  // The outcome arrives as an event while the write is still unanswered, so the bridge must be
  // listened to before the command is sent. In the last case only the old success is there, in the
  // database and in the reply, and it must not pass for a new one.
  it.each([
    ['a success', SUCCEEDED, true],
    ['a failure', FAILED, false],
    ['nothing but what an earlier command left', undefined, 'TimeoutError'],
  ])('that reports %s before its reply', async (_, outcome, result) => {
    vi.useFakeTimers();
    const { phone, manager, load, give, report } = setUp();
    give(nodeId, 'serial', HMCharacteristicType.SerialNumber, '1000');
    await load('home-2');
    const write = vi.spyOn(phone, 'writeCharacteristic').mockImplementation(async (...[, , , id]) => {
      if (id === 'state' && outcome) report(Kind.characteristic, { id, value: outcome });
      return phone.mockDbSerializeCharacteristic(id);
    });
    // The handler is attached at once, so a timeout that strikes while the clock is moved is
    // already caught, and its name can be compared like the other results.
    const removal = manager.removeAccessoryById(nodeId).catch((error: Error) => error.name);
    await vi.advanceTimersByTimeAsync(30_000);

    expect([await removal, manager.accessories.has(nodeId)]).toEqual([result, result !== true]);
    // Dropping the first three arguments leaves the characteristic and its value. The serial has
    // to be written before the command that acts on it.
    expect(write.mock.calls.map((call) => call.slice(3))).toEqual([
      ['id', '1000'],
      ['state', 2],
    ]);
  });

  // The serial is checked before the first write, so the bridge never gets a command without
  // knowing which device is meant.
  it('is told nothing about a device without a serial', async () => {
    const { phone, manager, load, give } = setUp();
    give(nodeId, 'serial', HMCharacteristicType.SerialNumber);
    await load('home-2');
    const write = vi.spyOn(phone, 'writeCharacteristic');
    await expect(manager.removeAccessoryById(nodeId)).rejects.toThrow('no serial');
    expect(write).not.toHaveBeenCalled();
  });

  // The list may come as text or as an object. Entries whose `id` is not a string are dropped, and
  // unreadable or absent lists give an empty array. The raw -35 is kept as `rssiRaw` beside the
  // converted 100, and each entry is marked with its bridge.
  it.each([
    ['text with a stray character', '\u00ff[{"id":"A","rssi":-35}]', [{ id: 'A', rssi: 100, rssiRaw: -35, bridgeId }]],
    ['a record with bad entries', { a: { id: 'A' }, b: { id: 7 }, c: null }, [{ id: 'A', bridgeId }]],
    ['text that is no JSON', 'busy', []],
    ['nothing', undefined, []],
  ])('whose scan list is %s', async (_, value, entries) => {
    const { manager, load, give } = setUp();
    give(bridgeId, 'list', Node.NODE_SCAN_LIST, value);
    await load('home-2');
    expect(await manager.accessories.get(bridgeId)!.getNodeScanList()).toEqual(entries);
  });
});

it('lets one accessory setup run at a time, for minutes, and reports its success although the reload fails', async () => {
  vi.useFakeTimers();
  const { phone, load } = setUp();
  const api = TestBed.inject(HomekitEnrollmentApiService);
  await expect(api.runHomeKitAccessoryWizard()).rejects.toThrow('INVALID_HOME_SELECTION');
  await load();
  // Two minutes is far beyond the 30 s that limit other calls, so a setup bound by such a limit
  // would fail here. The clock below runs 3 s longer to leave room for the reload.
  vi.spyOn(phone, 'addAndSetupAccessories').mockImplementation(() => sleep(120_000));
  // Set after `load()`, which needs this call itself. From here on only the reload after the setup
  // meets the failure, and the accessory has been added by then, so the setup still resolves.
  vi.spyOn(phone, 'getHomeConfiguration').mockRejectedValue('no answer');

  const setup = api.runHomeKitAccessoryWizard();
  await expect(api.runHomeKitAccessoryWizard()).rejects.toThrow('ALREADY_IN_PROGRESS');
  await vi.advanceTimersByTimeAsync(123_000);
  await expect(setup).resolves.toBeUndefined();
});
