/*
 * Runs the access-point transport through the real composite service and context, with the phone's
 * Wi-Fi, the device, the connection state machine and the HTTP mask replaced by mocks. setUp
 * starts a standard flow with 'Home' as the chosen network and hands out the mocks along with a
 * list of events, in which joins, leaves and switches between offline and online appear in the
 * order they happen. The tests compare that list, the context's fields and the outcome of each
 * promise. joined builds on setUp for the tests that begin after the device got its network, and
 * scripts what the cloud reports from then on.
 */
import { TestBed } from '@angular/core/testing';
import { lastValueFrom, Observable, toArray } from 'rxjs';
import { LocationDiagnosticsService } from '../../../core/permissions/location-diagnostics.service';
import { AppPlatform } from '../../../core/platform/app-platform';
import { WifiControl } from '../../../core/platform/plugins/wifi-control';
import { fake } from '../../../core/util/fake.testing';
import { NgVantraSmartIotDeviceApi } from '../../../device-link/device-api/vantra-smart-iot-device-api';
import { WifiDirectConnectionStateMachineService } from '../../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { WiFiNetworkInfo } from '../../../device-link/wifi/wifi-network-info';
import { WifiNetworkSelectionService } from '../../../device-link/wifi/wifi-network-selection.service';
import { HttpClientMaskService } from '../../../session/connection/http-client-mask.service';
import { DeviceEnrollmentFlowType, VantraSmartEnrollmentApiType } from '../../models/enrollment-types';
import { VantraSmartCompositeEnrollmentApiService } from '../composite-enrollment-api.service';
import { outcomeOf, restoreTimersAndMocks, setUpEnrollment } from '../enrollment.testing';
import { VantraSmartWifiEnrollmentApiService as WifiApi } from './wifi-enrollment-api.service';

afterEach(restoreTimersAndMocks);

const named = (ssid: string) => new WiFiNetworkInfo({ ssid });
/**
 * Waits for the promise, then for the Observable to complete. toArray gives one array even when
 * nothing was emitted, where lastValueFrom alone would reject.
 */
const all = async (load: Promise<Observable<WiFiNetworkInfo>>) => lastValueFrom((await load).pipe(toArray()));

async function setUp({ isAndroid = true } = {}) {
  const events: string[] = [];
  // Makes a mock that logs its call. Only a string argument is added to the entry:
  // wifi.connect('One') gives 'join One', while device.connectSecure gets a network object and
  // logs just 'secure'.
  const note = (event: string) =>
    vi.fn(async (detail?: unknown) => void events.push(typeof detail === 'string' ? `${event} ${detail}` : event));
  const wifi = {
    // The radio reports that it is off, so every scan has to go through setWifiEnabled first.
    isWifiEnabled: async () => false,
    setWifiEnabled: vi.fn(),
    scan: vi.fn(async () => ['Home', 'Harlund Device 1E01', 'HARDS-Plug 1A03'].map((ssid) => ({ ssid, rssi: -40 }))),
    connect: note('join'),
    disconnect: note('leave'),
  };
  const device = {
    getSerialNumber: vi.fn(async () => 'A'),
    getFirmwareVersionGuarded: vi.fn(async () => ({ output: '1.1.0' })),
    getConnectedSsid: vi.fn(async () => ''),
    setConnectionTypeFromCurrentDomain: vi.fn(),
    connect: note('plain'),
    connectSecure: note('secure'),
  };
  const machine = {
    disableInternetConnectionServicesAndInitialize: note('offline'),
    waitForOnlineState: note('online'),
    startDirectConnectionProcess: async () => true,
    resetAndCancelProcess: vi.fn(),
  };
  const http = {
    preventNativeResponseCachingForHost: vi.fn(),
    setUseNativeMask: vi.fn(),
    revertTemporaryNativeTimeout: vi.fn(),
  };
  const world = setUpEnrollment([
    { provide: WifiControl, useValue: fake<WifiControl>(wifi) },
    { provide: NgVantraSmartIotDeviceApi, useValue: fake<NgVantraSmartIotDeviceApi>(device) },
    {
      provide: WifiDirectConnectionStateMachineService,
      useValue: fake<WifiDirectConnectionStateMachineService>(machine),
    },
    { provide: HttpClientMaskService, useValue: fake<HttpClientMaskService>(http) },
    { provide: LocationDiagnosticsService, useValue: { getNextAuthorizationError: async () => 'NONE' } },
  ]);
  vi.spyOn(AppPlatform, 'isAndroid', 'get').mockReturnValue(isAndroid);
  await TestBed.inject(VantraSmartCompositeEnrollmentApiService).initializeFlow(
    VantraSmartEnrollmentApiType.VANTRA_SMART_WIFI,
    DeviceEnrollmentFlowType.STANDARD,
  );
  await TestBed.inject(WifiNetworkSelectionService).selectNetwork(named('Home'));
  // Set-up runs on the real clock. From here on time stands still until a test moves it.
  vi.useFakeTimers();
  // Drops what the set-up itself logged. The array is emptied in place because the mocks keep
  // pushing to this same one.
  events.length = 0;
  return { ...world, transport: TestBed.inject(WifiApi), events, wifi, device };
}

it('enrolls one device after the other; firmware before 1.1.0 gets no key, also where it had one', async () => {
  const { transport, events, device, cloud } = await setUp();
  // The version is read once per joined device, so the first answer belongs to 'One' and the
  // second to 'Two'. 1.1.0 is the threshold itself and still gets a key.
  device.getFirmwareVersionGuarded
    .mockResolvedValueOnce({ output: '1.1.0' })
    .mockResolvedValueOnce({ output: '1.0.9' });
  await transport.enrollManyWifiDevices([named('One'), named('Two')]);
  // The second 'offline' matters: the online wait for 'One' has ended by then, and 'Two' needs the
  // internet services off again. 'leave One' has to come before 'join Two', as both use the same
  // radio.
  expect(events.join()).toBe('offline,join One,secure,online,leave One,offline,join Two,plain,online,leave Two');
  const [, key] = device.connectSecure.mock.calls[0] as unknown[];
  expect(key).toHaveLength(12);
  // The fourth argument of the registration is the key. It must be the one that the device
  // received, and the key of 'One' must not carry over to 'Two'.
  expect(cloud.register.mock.calls.map((call) => call[3])).toEqual([key, '']);
});

// Status 0 is no answer from the device, so the join goes on to the online wait and only the flag
// tells of it. 403 is an answer: it is passed on as it came, and the wait is never reached.
it.each([
  ['a lost reply', { status: 0 }, undefined, true],
  ["the device's refusal", { status: 403 }, { status: 403 }, false],
])('%s ends the join with %j', async (_, failure, outcome, isSilent) => {
  const { transport, device, events, context } = await setUp();
  device.connectSecure.mockRejectedValue(failure);
  // The key is passed by hand, so connectSecure is used whatever the version says.
  const join = transport.vsEnrollmentAssignRemoteConnection(named('Home'), context.flowEnded, 'key');
  expect(await outcomeOf(join)).toEqual(outcome);
  expect([events.includes('online'), context.hasDeviceFallenSilent]).toEqual([isSilent, isSilent]);
});

describe('after the join', () => {
  // serial and connected describe the cloud's row before the join, deviceSerial is what the phone
  // read from the device, and ssid is the network that the device says it is on.
  interface World {
    serial?: string;
    deviceSerial?: string;
    connected?: boolean;
    ssid?: string;
    isAndroid?: boolean;
  }

  async function joined({ serial = 'A', connected = false, ssid = 'Old', isAndroid, ...others }: World) {
    const world = await setUp({ isAndroid });
    const { transport, context, session, switches } = world;
    // Unless a case says otherwise, the row belongs to the device being set up.
    const { deviceSerial = serial } = others;
    // Filled in by hand, since these tests skip the connect step that reads both from the device.
    Object.assign(context, { deviceSerial, deviceVersion: '1.1.0' });
    // The row and the SSID have to be in place before the assignment, which decides there and then
    // whether the device may have kept its former network.
    const row = session.iotSwitches.upsert({ id: 1, serial, connected });
    world.device.getConnectedSsid.mockResolvedValue(ssid);
    await transport.vsEnrollmentAssignRemoteConnection(named('Home'), context.flowEnded);
    // Scripts the cloud: each load uses up one report, and once they have run out the row keeps
    // its last state. 'no answer' makes the load fail and leaves the row as it was.
    const confirm = (...reports: unknown[]) => {
      switches.loadById.mockImplementation(async () => {
        // With ?? a report of false still counts. || would skip it and take the old state instead.
        const report = reports.shift() ?? row.connected;
        if (report === 'no answer') throw new Error(report);
        row.connected = report;
      });
      return outcomeOf(transport.vsEnrollmentConfirmRemoteConnection(context.flowEnded));
    };
    return { ...world, confirm };
  }

  // In the third case the row says true from before, the first load fails and the second says
  // false: the old true must not pass as success. In the last case the context holds serial B
  // while the row has A, so there is no record to wait for and the step resolves.
  it.each<[string, World, unknown[], string | undefined]>([
    ['a device that stays offline has not joined', {}, [false], 'never_joined'],
    ['a device may take its time', {}, [false, 'no answer', true], undefined],
    ['the cloud counts, not a row from before', { connected: true }, ['no answer', false], 'never_joined'],
    ['another device of the home has no say', { deviceSerial: 'B' }, [false], undefined],
  ])('%s', async (_, world, reports, outcome) => {
    const { confirm } = await joined(world);
    expect(await confirm(...reports)).toBe(outcome);
  });

  // The boolean is the flag after the confirmation. It is never raised for a device that was
  // offline or already on 'Home'. On Android three looks without a sighting clear it; an iPhone
  // can't look, so it stays raised.
  it.each<[string, World, boolean, string | undefined]>([
    ['was offline', { connected: false }, false, undefined],
    ['was online', { connected: true }, false, undefined],
    ['was online, for an iPhone', { connected: true, isAndroid: false }, true, undefined],
    ['was on the chosen network', { connected: true, ssid: 'Home' }, false, undefined],
    ['opens its access point again after 20 s', { connected: true, serial: '1000_00E1_1E01' }, true, 'never_joined'],
  ])('a device that %s', async (_, world, mayHaveKeptFormerNetwork, outcome) => {
    const { confirm, context, wifi } = await joined(world);
    // Date.now follows the fake clock, so the 20 seconds pass with the pauses between the looks.
    const start = Date.now();
    const onAir = await wifi.scan();
    // The third look comes at least 24 seconds after the first, so by then the list holds '1E01',
    // which matches the end of the serial '1000_00E1_1E01'. The rejection comes before the flag is
    // cleared, hence true.
    wifi.scan.mockImplementation(async () => (Date.now() - start < 20_000 ? [] : onAir));
    expect(await confirm(true)).toBe(outcome);
    expect(context.mayHaveKeptFormerNetwork).toBe(mayHaveKeptFormerNetwork);
  });
});

it('switches the internet services off for every wait', async () => {
  const { transport, events, context } = await setUp();
  // The set-up's events are gone by now, so the one 'offline' below comes from this wait.
  expect(await transport.waitForDirectConnection()).toBe(true);
  expect([events, context.deviceSerial, context.deviceVersion]).toEqual([['offline'], 'A', '1.1.0']);
});

it('lists the access points of devices, with the radio switched on, and tries three times to join one', async () => {
  const { transport, wifi } = await setUp();
  const [found, ...others] = await all(transport.vsEnrollmentLoadP2pConnections());
  // An empty rest shows that the two foreign names were dropped, and the single call with true
  // that the radio was switched on once for the scan.
  expect([found.extras.serialNumber, others, wifi.setWifiEnabled.mock.calls]).toEqual(['1E01', [], [[true]]]);
  wifi.connect.mockRejectedValue('out of range');
  expect(await outcomeOf(transport.vsEnrollmentP2pConnect(found))).toBe('out of range');
  // The limit counts the first try as well: three joins in all, after which the last error reaches
  // the caller.
  expect(wifi.connect).toHaveBeenCalledTimes(3);
});

it("leaves an iPhone's Wi-Fi to the person", async () => {
  const { transport } = await setUp({ isAndroid: false });
  // Resolves without touching the radio: the context holds no access point that the app joined, so
  // the platform check isn't reached.
  await transport.vsEnrollmentP2pDisconnect();
  await expect(transport.loadNativeWifiScanList()).rejects.toThrow('unsupported operation');
  await expect(transport.vsEnrollmentP2pConnect(named('One'))).rejects.toThrow('unsupported operation');
});

// Each of the three conditions is enough to refuse. In the second and third case the answer falls
// before the location is asked for.
it.each([
  [true, false, true, true],
  [false, false, true, false],
  [true, true, true, false],
  [true, false, false, false],
])('Android %s, settings forced %s, location %s: may steer Wi-Fi: %s', async (isAndroid, isForced, isAllowed, may) => {
  const { transport, context, permissions } = await setUp({ isAndroid });
  context.forceShowWifiSettings = isForced;
  permissions.requireLocationServices.mockResolvedValue(isAllowed);
  expect(await transport.tryToEnableWifiWizardApi()).toBe(may);
});
