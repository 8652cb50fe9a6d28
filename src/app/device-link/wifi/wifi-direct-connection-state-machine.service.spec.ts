import { TestBed } from '@angular/core/testing';
import { throwError } from 'rxjs';
import { AppPlatform } from '../../core/platform/app-platform';
import { WifiControl } from '../../core/platform/plugins/wifi-control';
import { ConnectionManagerService } from '../../session/connection/connection-manager.service';
import { HttpClientMaskService } from '../../session/connection/http-client-mask.service';
import { WifiDirectConnectionStateMachineService } from './wifi-direct-connection-state-machine.service';

const done = () => vi.fn((..._: unknown[]) => Promise.resolve());
const makeCollaborators = () => ({
  wifi: { enforceWiFiUsage: done(), setWifiEnabled: done() },
  connection: { enable: done(), disable: done() },
  http: {
    request: vi.fn(() => throwError(() => 'offline')),
    configureNativeClearTextCommunication: done(),
    revertNativeClearTextCommunication: done(),
    setTemporaryNativeTimeout: vi.fn(),
    revertTemporaryNativeTimeout: vi.fn(),
  },
  testConnection: vi.fn(() => Promise.resolve(false)),
});

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

function setUp(system: 'android' | 'ios' | 'browser' = 'android') {
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(system !== 'browser');
  vi.spyOn(AppPlatform, 'isAndroid', 'get').mockReturnValue(system === 'android');
  const all = makeCollaborators();
  TestBed.configureTestingModule({
    providers: [
      { provide: WifiControl, useValue: all.wifi },
      { provide: ConnectionManagerService, useValue: all.connection },
      { provide: HttpClientMaskService, useValue: all.http },
    ],
  });
  const machine = TestBed.inject(WifiDirectConnectionStateMachineService);
  machine.onTestForWifiDirectConnection = all.testConnection;
  return { machine, ...all };
}

beforeEach(() => void vi.useFakeTimers());

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it.each([
  ['android', 0, true],
  ['browser', 30, false],
] as const)('without a resume, %s has made %i tests within a minute', async (system, tests, showsOptions) => {
  const { machine, testConnection } = setUp(system);
  const run = machine.startDirectConnectionProcess();
  expect(await machine.startDirectConnectionProcess()).toBe(false);
  await pass(59_999);
  expect(testConnection).toHaveBeenCalledTimes(tests);
  await pass(20_001);
  expect(machine.showCancelOptions).toBe(showsOptions);
  await pass(10_000);
  expect([await run, machine.state, testConnection.mock.calls.length]).toEqual([false, 'ERROR', 30]);
});

it('a cancelled run neither wipes the error it was cancelled with nor touches the next run', async () => {
  const { machine, testConnection } = setUp();
  const first = machine.startDirectConnectionProcess();
  await pass(30_000);
  void machine.cancelWithError(false);
  const second = machine.startDirectConnectionProcess();
  expect(await first).toBe(false);
  await pass(59_999);
  expect(machine).toMatchObject({ state: 'ERROR', progressError: false, isWaitingForDirectConnection: true });
  expect([machine.showCancelOptions, testConnection.mock.calls.length]).toEqual([false, 0]);
  testConnection.mockResolvedValue(true);
  await pass(1);
  expect(await second).toBe(true);
});

it('switches everything back on although the plugin fails', async () => {
  const { machine, wifi, connection, http } = setUp();
  wifi.enforceWiFiUsage.mockRejectedValue('broken');
  await expect(machine.disableInternetConnectionServicesAndInitialize()).rejects.toBe('broken');
  expect(connection.disable).not.toHaveBeenCalled();
  await expect(machine.enableInternetConnectionServicesAndReset()).rejects.toBe('broken');
  expect(connection.enable).toHaveBeenCalled();
  expect(http.revertTemporaryNativeTimeout).toHaveBeenCalled();
});

it.each([
  ['ios', 0],
  ['android', 1],
] as const)("does without the maker's plugin on %s", async (system, calls) => {
  const { machine, wifi } = setUp(system);
  wifi.enforceWiFiUsage.mockRejectedValue({ code: 'UNIMPLEMENTED' });
  expect(await machine.setWifiUsageEnforced(true)).toBe(false);
  expect(wifi.enforceWiFiUsage).toHaveBeenCalledTimes(calls);
});

it.each([
  ['android', 9],
  ['ios', 0],
] as const)('30 failed online checks on %s restart the radio %i times', async (system, restarts) => {
  const { machine, wifi, http, connection } = setUp(system);
  await Promise.all([expect(machine.waitForOnlineState(30)).rejects.toBe('offline'), vi.runAllTimersAsync()]);
  expect(http.request).toHaveBeenCalledTimes(30);
  expect(wifi.setWifiEnabled).toHaveBeenCalledTimes(restarts * 2);
  expect(connection.enable).not.toHaveBeenCalled();
});

it('an online wait that is ended checks no more, but switches the radio on again', async () => {
  const { machine, wifi, http } = setUp();
  const flow = new AbortController();
  const wait = expect(machine.waitForOnlineState(10, flow.signal)).rejects.toBeDefined();
  await pass(22_000);
  flow.abort();
  await Promise.all([wait, vi.runAllTimersAsync()]);
  expect(http.request).toHaveBeenCalledTimes(8);
  expect(wifi.setWifiEnabled.mock.calls).toEqual([[false], [true]]);
});
