import { TestBed } from '@angular/core/testing';
import { lastValueFrom, Observable, toArray } from 'rxjs';
import { AppPlatform } from '../../core/platform/app-platform';
import { WiFiNetworkInfo } from '../../device-link/wifi/wifi-network-info';
import { DeviceEnrollmentFlowType, VantraSmartEnrollmentApiType as Api } from '../models/enrollment-types';
import { VantraSmartCompositeEnrollmentApiService } from '../services/composite-enrollment-api.service';
import { CompositeIotDeviceEnrollmentUtilityService } from '../services/device-enrollment-utility.service';
import { outcomeOf, restoreTimersAndMocks, setUpEnrollment } from '../services/enrollment.testing';
import { MockTwoWireEnrollmentApiService as TwoWireApi } from './mock-two-wire-enrollment-api.service';
import { MockWifiEnrollmentApiService as WifiApi } from './mock-wifi-enrollment-api.service';

afterEach(() => {
  restoreTimersAndMocks();
  TwoWireApi.simulateMultiBridgeEnrollment = true;
  WifiApi.simulateEmptyWifiNetworkList = WifiApi.simulateWifiDirectConnectionError = false;
});

const all = async (load: Promise<Observable<WiFiNetworkInfo>>) => lastValueFrom((await load).pipe(toArray()));

async function start(type: Api) {
  const world = setUpEnrollment();
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(false);
  const api = TestBed.inject(VantraSmartCompositeEnrollmentApiService);
  await api.initializeFlow(type, DeviceEnrollmentFlowType.STANDARD);
  vi.useFakeTimers();
  return { ...world, api };
}

it('makes up access points, networks and failures', async () => {
  const { api, context } = await start(Api.VANTRA_SMART_WIFI);
  const devices = await all(api.target.vsEnrollmentLoadP2pConnections());
  await outcomeOf(api.target.vsEnrollmentP2pConnect(devices[4]));
  expect([devices.length, context.deviceSerial]).toEqual([5, '0000_0000_0005']);
  expect(await outcomeOf(all(api.target.vsEnrollmentLoadRemoteConnections()))).toHaveLength(14);
  WifiApi.simulateEmptyWifiNetworkList = WifiApi.simulateWifiDirectConnectionError = true;
  expect(await outcomeOf(all(api.target.vsEnrollmentLoadRemoteConnections()))).toEqual([]);
  const connection = api.target.waitForDirectConnection!();
  expect(await outcomeOf(connection)).toEqual(new Error('simulated wifi connection error'));
});

it.each([
  [true, 'Mock Bridge 3', [8, -2, -12, -22, -32]],
  [false, 'Mock Bridge 1', [0, -10, -20, -30, -40]],
])('hears five devices (several bridges: %s) by %s and leaves the table alone', async (several, name, strengths) => {
  TwoWireApi.simulateMultiBridgeEnrollment = several;
  const { api, session, context } = await start(Api.VANTRA_SMART_TWO_WIRE);
  const target = api.target as TwoWireApi;
  const list = await target.loadAllEnrollableIotBridgePeripherals();
  expect(list.map(({ signalStrength }) => signalStrength)).toEqual(strengths);
  await target.vsEnrollmentAssignRemoteConnection(context.remoteConnectionList[0]);
  expect(target.targetBridge?.name).toBe(name);
  const { cloudModel } = TestBed.inject(CompositeIotDeviceEnrollmentUtilityService);
  expect(cloudModel).toMatchObject({ id: -1, serial: '1000_0000_0000' });
  expect(target.autoSelectBridge()?.name).toBe('Mock Bridge 1');
  expect([session.iotBridges.values(), session.iotBridges.focus]).toEqual([[], undefined]);
});
