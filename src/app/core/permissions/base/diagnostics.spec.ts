/*
 * Checks the app's Bluetooth service, the library's own diagnostics, the priming service and the
 * Android permission driver without a phone. `window.simulatedPhone` holds the state that the
 * simulated plugin reports, and tests change it while a check is running. Platform getters are
 * mocked or the platform is replaced through the injector. Time is fake throughout, so waits pass
 * only when a test moves the clock.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AppPlatform } from '../../platform/app-platform';
import { HardbPlatform } from '../../platform/hardb-platform';
import { BluetoothState, NullDiagnosticsPlugin } from '../../platform/plugins/diagnostics';
import { PHONE_ACCESS } from '../../platform/plugins/phone-access.token';
import { SimulatedPhoneAccess } from '../../platform/plugins/simulated-phone-access';
import { BluetoothDiagnosticsService as AppBluetoothDiagnosticsService } from '../bluetooth-diagnostics.service';
import { AndroidPermissionApiDriver } from './android-permission.service';
import {
  BluetoothDiagnosticsService,
  CameraDiagnosticsService,
  LocationDiagnosticsService,
} from './diagnostics.services';
import { PermissionCallbacks, PermissionsPrimingServiceBase } from './permissions-priming-service-base';

beforeEach(() => {
  vi.useFakeTimers();
  // A fresh object for each test, so no radio state leaks from one into the next.
  window.simulatedPhone = {};
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  delete window.simulatedPhone;
});

describe('Bluetooth on an iPhone', () => {
  // Each row gives the name, the radio's first and last state, the expected code and the time in
  // ms that the check may take.
  it.each<[string, BluetoothState[], string, number]>([
    ['gets a moment to power on', [BluetoothState.POWERING_ON, BluetoothState.POWERED_ON], 'NONE', 500],
    ['is given up on after two more looks', [BluetoothState.POWERING_ON], 'NOT_POWERED_ON', 500],
    ['is off at once when it is off', [BluetoothState.POWERED_OFF], 'NOT_POWERED_ON', 0],
    ['is not authorized while its state stays unknown', [BluetoothState.UNKNOWN], 'NOT_AUTHORIZED', 4000],
  ])('%s', async (_, states, expected, ms) => {
    vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
    vi.spyOn(AppPlatform, 'isIOS', 'get').mockReturnValue(true);
    TestBed.configureTestingModule({ providers: [{ provide: PHONE_ACCESS, useClass: SimulatedPhoneAccess }] });
    window.simulatedPhone = { bluetooth: states[0] };
    // Not awaited yet: the check waits on the fake clock, which the lines below have to move.
    const check = TestBed.inject(AppBluetoothDiagnosticsService).getNextAuthorizationError();
    await vi.advanceTimersByTimeAsync(ms / 2);
    // The change comes at half time. In the first row the radio is powering on for 250 ms and on
    // for the other 250. With a single state `at(-1)` is that same state, so nothing changes.
    window.simulatedPhone.bluetooth = states.at(-1);
    await vi.advanceTimersByTimeAsync(ms / 2);
    // Also an upper bound: the clock stands still from here, so a check that needed a longer wait
    // would never settle and the test would time out.
    expect(await check).toBe(expected);
  });
});

describe("the library's own diagnostics", () => {
  const onAndroidPhone = { isNativeShell: true, isAndroid: true, isIOS: false };

  it('take the silence of a missing plugin for no permission', async () => {
    TestBed.configureTestingModule({ providers: [{ provide: HardbPlatform, useValue: onAndroidPhone }] });
    const [location, camera] = [TestBed.inject(LocationDiagnosticsService), TestBed.inject(CameraDiagnosticsService)];
    // The platform passes as a native shell, so the code comes from a later step: `DISABLED` shows
    // that the listener step was passed even without a real plugin.
    expect([await location.getNextAccessError(), await location.requestAccess()]).toEqual(['DISABLED', false]);
    expect([await camera.getNextAccessError(), await camera.requestAccess()]).toEqual(['CAMERA_NOT_PRESENT', false]);
  });

  it('look at the radio before they wait for other plugins, and talk through the callbacks', async () => {
    TestBed.configureTestingModule({
      providers: [
        { provide: HardbPlatform, useValue: onAndroidPhone },
        { provide: NullDiagnosticsPlugin, useClass: SimulatedPhoneAccess },
      ],
    });
    window.simulatedPhone = { bluetooth: BluetoothState.POWERED_OFF };
    const bluetooth = TestBed.inject(BluetoothDiagnosticsService);
    // This sync would give `PLUGINS_NOT_SYNCED` if it were reached. `DISABLED` below proves that
    // the list stops at the radio, which is known and authorized but off.
    bluetooth.onSyncPluginStates = () => Promise.reject('not in step');
    expect(await bluetooth.getNextAccessError()).toBe('DISABLED');

    const priming = TestBed.inject(PermissionsPrimingServiceBase);
    // Before callbacks are set the call has nobody to tell and rejects.
    await expect(priming.invokeBluetoothErrorStatusApi()).rejects.toThrow('no permission callbacks');
    const told = vi.fn();
    // Holds just the one callback that a radio that is off should lead to; the cast satisfies the
    // type for the rest.
    priming.setPermissionCallbacks({
      onBluetoothPermissionErrorNotReady: told,
    } as Partial<PermissionCallbacks> as PermissionCallbacks);
    expect(await priming.requireBluetoothServices()).toBe(true);
    expect(await priming.invokeBluetoothErrorStatusApi()).toBe(true);
    expect(told).toHaveBeenCalledOnce();
  });
});

it('Android is asked only for permissions that are missing', async () => {
  const granted = new Set(['id-a']);
  const requestPermissions = vi.fn(async () => ({ hasPermission: false }));
  // Built by hand with a stub plugin, so this test needs no injector.
  const driver = new AndroidPermissionApiDriver({
    PERMISSION: { a: 'id-a', b: 'id-b' },
    checkPermission: async (id) => ({ hasPermission: granted.has(id) }),
    requestPermission: async () => ({ hasPermission: false }),
    requestPermissions,
  });
  expect(await driver.requirePermissionListWithSafeChecks(['a'])).toEqual({ hasPermission: true });
  expect(requestPermissions).not.toHaveBeenCalled();
  await expect(driver.requirePermissionListWithSafeChecks(['a', 'b', 'c'])).rejects.toEqual({ hasPermission: false });
  // 'a' is left out because its check succeeded. 'c' is missing from `PERMISSION` and still takes
  // its place in the list, after 'b' as in the keys.
  expect(requestPermissions).toHaveBeenCalledWith(['id-b', '']);
});
