/*
 * Builds the Angular test bed that the enrollment specs share, and handles their fake timers.
 * `setUpEnrollment` puts stubs in place of the cloud, the session, the device managers and the
 * permissions, and returns them so that a test can change answers or check calls. The enrollment
 * context itself is the real service. A spec turns on fake timers itself, waits for results
 * through `outcomeOf` and cleans up with `restoreTimersAndMocks`.
 */
import { EnvironmentProviders, Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Observable, of, Subject } from 'rxjs';
import { vi } from 'vitest';
import { IotBridgeApi, IotMmaApi, IotSwitchApi, ResidenceApi } from '../../cloud/services';
import { PermissionsPrimingService } from '../../core/permissions/permissions-priming.service';
import { AppPlatform } from '../../core/platform/app-platform';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { WifiNetworkPreferencesService } from '../../device-link/wifi/wifi-network-preferences.service';
import { IotBridgeManagerService } from '../../devices/services/iot-bridge-manager.service';
import { IotMmaManagerService } from '../../devices/services/iot-mma-manager.service';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { NgHardbRealTime } from '../../session/real-time/hardb-real-time';
import { ClaimReply } from './device-kinds';
import { VantraSmartEnrollmentContextService } from './vantra-smart-enrollment-context.service';

export const homeId = 5;
export const deviceId = 9;
export const serial = '1000_00A1_1A01';

/** The phone app around the set-up's services, with a cloud that knows one device without a residence. */
export function setUpEnrollment(providers: (Provider | EnvironmentProviders)[] = [], { model = 'QDM02' } = {}) {
  // A spy on the getter, so it lasts until `restoreTimersAndMocks` undoes it.
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
  const record = { id: deviceId, serial, model, name: 'New', identify: 0 };
  type Reply = Observable<ClaimReply>;
  const cloud = {
    identify: vi.fn((asked: string): Reply => of({ device: { ...record, serial: asked } })),
    discover: vi.fn((): Reply => of({ device: record })),
    register: vi.fn((_call: string, residenceId: number, _id: number, _key: string): Reply =>
      of({ messages: { ...record, residenceId } }),
    ),
    changes: new Subject<object>(),
  };
  const session = {
    residenceId: homeId as number | undefined,
    iotSwitches: new PivotMap(),
    iotBridges: new PivotMap(),
    iotMmas: new PivotMap(),
    residentialBreakerPanels: new PivotMap(),
    loadPreferredResidenceId: vi.fn(async () => 77),
    loadIotBridges: vi.fn(),
    loadResidentialBreakerPanelsAndBreakers: vi.fn(),
  };
  // A new set of mocks on each call, so that calls to one manager aren't counted for another.
  const manager = () => ({ patch: vi.fn(), removeDeviceById: vi.fn(), loadById: vi.fn() });
  const switches = manager();
  const bridges = { ...manager(), getOrphanBridgePeripheralsById: vi.fn(async (): Promise<string[]> => []) };
  const passwords = { saveNetworkMetadata: vi.fn(), removeNetworkMetadata: vi.fn() };
  const permissions = { requireLocationServices: vi.fn(async () => true) };
  // Three claim calls share one mock, which gets the call's name first: `registerBridge(5, 9,
  // key)` arrives as `register('registerBridge', 5, 9, key)`.
  const claims = ['registerDevice', 'registerBridge', 'registerHsmma'].map((call) => [
    call,
    (...claim: [number, number, string]) => cloud.register(call, ...claim),
  ]);
  // The caller's providers come last, because a later provider for the same token replaces an
  // earlier one.
  TestBed.configureTestingModule({
    providers: [
      { provide: AppSessionService, useValue: session },
      { provide: ResidenceApi, useValue: Object.fromEntries(claims) },
      { provide: IotSwitchApi, useValue: cloud },
      { provide: IotBridgeApi, useValue: cloud },
      { provide: IotMmaApi, useValue: { identify: cloud.identify } },
      { provide: IotSwitchManagerService, useValue: fake<IotSwitchManagerService>(switches) },
      { provide: IotBridgeManagerService, useValue: fake<IotBridgeManagerService>(bridges) },
      { provide: IotMmaManagerService, useValue: manager() },
      {
        provide: NgHardbRealTime,
        useValue: { forModel: () => ({ forId: () => ({ watch: () => cloud.changes }) }) },
      },
      { provide: WifiNetworkPreferencesService, useValue: fake<WifiNetworkPreferencesService>(passwords) },
      { provide: PermissionsPrimingService, useValue: fake<PermissionsPrimingService>(permissions) },
      ...providers,
    ],
  });
  // Injecting creates the injector, after which the test bed takes no more providers. Extra ones
  // must therefore come in as an argument.
  const context = TestBed.inject(VantraSmartEnrollmentContextService);
  return { record, cloud, session, switches, bridges, passwords, permissions, context };
}

/** Under fake timers: the result or the failure, once every wait has passed. */
export async function outcomeOf(work: Promise<unknown>): Promise<unknown> {
  // The handler is attached before the clock moves. A rejection during the timers would otherwise
  // be reported as unhandled.
  const outcome = work.catch((error: unknown) => error);
  // Also runs timers that are set by other timers, so a polling loop is followed to its end; one
  // without an end would make this fail.
  await vi.runAllTimersAsync();
  return outcome;
}

export function restoreTimersAndMocks(): void {
  vi.useRealTimers();
  vi.restoreAllMocks();
}
