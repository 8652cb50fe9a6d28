import { TestBed } from '@angular/core/testing';
import { lastValueFrom, Observable, toArray } from 'rxjs';
import { AppPlatform } from '../../../core/platform/app-platform';
import { WifiControl } from '../../../core/platform/plugins/wifi-control';
import { NgVantraSmartIotDeviceApi } from '../../../device-link/device-api/vantra-smart-iot-device-api';
import { WifiDirectConnectionStateMachineService } from '../../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { WiFiNetworkInfo } from '../../../device-link/wifi/wifi-network-info';
import { WifiNetworkSelectionService } from '../../../device-link/wifi/wifi-network-selection.service';
import { HttpClientMaskService } from '../../../session/connection/http-client-mask.service';
import { DeviceEnrollmentFlowType, VantraSmartEnrollmentApiType } from '../../models/enrollment-types';
import { VantraSmartCompositeEnrollmentApiService } from '../composite-enrollment-api.service';
import { outcomeOf, restoreTimersAndMocks, setUpEnrollment } from '../enrollment.testing';
import { VantraSmartWifiEnrollmentApiService as WifiApi } from './wifi-enrollment-api.service';

afterEach(() => {
  restoreTimersAndMocks();
  WifiApi.simulateEmptyWifiNetworkList = WifiApi.simulateWifiDirectConnectionError = false;
});

const named = (ssid: string) => new WiFiNetworkInfo({ ssid });
const all = async (load: Promise<Observable<WiFiNetworkInfo>>) => lastValueFrom((await load).pipe(toArray()));

async function setUp({ isAndroid = true } = {}) {
  const events: string[] = [];
  const note = (event: string) =>
    vi.fn(async (detail?: unknown) => void events.push(typeof detail === 'string' ? `${event} ${detail}` : event));
  const wifi = {
    isWifiEnabled: async () => false,
    setWifiEnabled: vi.fn(),
    scan: async () => ['Home', 'Harlund Device 1E01', 'HARDS-Plug 1A03'].map((ssid) => ({ ssid, rssi: -40 })),
    connect: note('join'),
    disconnect: note('leave'),
  };
  const device = {
    getSerialNumber: vi.fn(async () => 'A'),
    getFirmwareVersionGuarded: vi.fn(async () => ({ output: '1.1.0' })),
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
    { provide: WifiControl, useValue: wifi },
    { provide: NgVantraSmartIotDeviceApi, useValue: device },
    { provide: WifiDirectConnectionStateMachineService, useValue: machine },
    { provide: HttpClientMaskService, useValue: http },
  ]);
  vi.spyOn(AppPlatform, 'isAndroid', 'get').mockReturnValue(isAndroid);
  await TestBed.inject(VantraSmartCompositeEnrollmentApiService).initializeFlow(
    VantraSmartEnrollmentApiType.VANTRA_SMART_WIFI,
    DeviceEnrollmentFlowType.STANDARD,
  );
  await TestBed.inject(WifiNetworkSelectionService).selectNetwork(named('Home'));
  vi.useFakeTimers();
  events.length = 0;
  return { ...world, transport: TestBed.inject(WifiApi), events, wifi, device };
}

it('enrolls one device after the other; firmware before 1.1.0 gets no key, also where it had one', async () => {
  const { transport, events, device, cloud } = await setUp();
  device.getFirmwareVersionGuarded
    .mockResolvedValueOnce({ output: '1.1.0' })
    .mockResolvedValueOnce({ output: '1.0.9' });
  await transport.enrollManyWifiDevices([named('One'), named('Two')]);
  expect(events.join()).toBe('offline,join One,secure,online,leave One,offline,join Two,plain,online,leave Two');
  const [, key] = device.connectSecure.mock.calls[0] as unknown[];
  expect(key).toHaveLength(12);
  expect(cloud.register.mock.calls.map((call) => call[3])).toEqual([key, '']);
});

it.each<[string, string, unknown[], string | undefined, boolean?]>([
  ['fails when the device stays offline', 'A', [false], 'assertion_failed'],
  ['waits for a device that takes its time', 'A', [false, 'no answer', true], undefined],
  ['believes the cloud, not a row from before the join', 'A', [false], 'assertion_failed', true],
  ['goes by the device that got the network', 'B', [false], undefined],
])('a reconfiguration %s', async (_, deviceSerial, reports, outcome, connected = false) => {
  const { transport, context, session, switches } = await setUp();
  Object.assign(context, { flowType: DeviceEnrollmentFlowType.RECONFIGURATION, deviceSerial, deviceVersion: '1.1.0' });
  const row = session.iotSwitches.upsert({ id: 1, serial: 'A', connected });
  switches.loadById.mockImplementation(async () => {
    const report = reports.shift() ?? row.connected;
    if (report === 'no answer') throw new Error(report);
    row.connected = report;
  });
  expect(await outcomeOf(transport.vsEnrollmentAssignRemoteConnection(named('Home'), context.flowEnded))).toBe(outcome);
});

it('switches the internet services off for every wait', async () => {
  const { transport, events, context } = await setUp();
  expect(await transport.waitForDirectConnection()).toBe(true);
  expect([events, context.deviceSerial, context.deviceVersion]).toEqual([['offline'], 'A', '1.1.0']);
});

it('lists the access points of devices, with the radio switched on, and tries three times to join one', async () => {
  const { transport, wifi } = await setUp();
  const [found, ...others] = await all(transport.vsEnrollmentLoadP2pConnections());
  expect([found.extras.serialNumber, others, wifi.setWifiEnabled.mock.calls]).toEqual(['1E01', [], [[true]]]);
  wifi.connect.mockRejectedValue('out of range');
  expect(await outcomeOf(transport.vsEnrollmentP2pConnect(found))).toBe('out of range');
  expect(wifi.connect).toHaveBeenCalledTimes(3);
});

it("leaves an iPhone's Wi-Fi to the person", async () => {
  const { transport } = await setUp({ isAndroid: false });
  await transport.vsEnrollmentP2pDisconnect();
  await expect(transport.loadNativeWifiScanList()).rejects.toThrow('unsupported operation');
  await expect(transport.vsEnrollmentP2pConnect(named('One'))).rejects.toThrow('unsupported operation');
});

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

it('makes up devices, networks and failures in a mocked flow', async () => {
  const { transport, context, events } = await setUp();
  context.isMocked = true;
  const devices = await all(transport.vsEnrollmentLoadP2pConnections());
  await outcomeOf(transport.vsEnrollmentP2pConnect(devices[4]));
  expect([devices.length, context.deviceSerial]).toEqual([5, '0000_0000_0005']);
  expect(await outcomeOf(all(transport.vsEnrollmentLoadRemoteConnections()))).toHaveLength(14);
  WifiApi.simulateEmptyWifiNetworkList = WifiApi.simulateWifiDirectConnectionError = true;
  expect(await outcomeOf(all(transport.vsEnrollmentLoadRemoteConnections()))).toEqual([]);
  expect(await outcomeOf(transport.waitForDirectConnection())).toEqual(new Error('simulated wifi connection error'));
  expect(events).toEqual([]);
});
