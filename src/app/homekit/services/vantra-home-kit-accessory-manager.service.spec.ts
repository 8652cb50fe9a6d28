import { TestBed } from '@angular/core/testing';
import { buildEnvironment } from '../../../environments/build';
import { sleep } from '../../core/util/async';
import { OnOffState } from '../../devices/models/on-off-state';
import { HcsAppManagerService } from '../../session/hcs-app-manager.service';
import { HMCharacteristic, HMCharacteristicType } from '../models/homekit-records';
import { HomeKitApiDriver } from './homekit-api-driver';
import { HomeKitFlowService } from './homekit-flow.service';
import { SimulatedHomeKit, SimulatedHomeKitControls } from './simulated-homekit';
import { VantraHomeKitAccessoryManagerService } from './vantra-home-kit-accessory-manager.service';

const { ON, OFF } = OnOffState;

function setUp() {
  const controls: SimulatedHomeKitControls = {};
  Object.assign(window, { simulatedPhone: { homeKit: controls } });
  const phone = new SimulatedHomeKit();
  TestBed.configureTestingModule({
    providers: [
      { provide: HomeKitApiDriver, useValue: phone },
      { provide: HomeKitFlowService, useValue: { enableHomeKitFlow: async () => true } },
      { provide: HcsAppManagerService, useValue: { initialize: () => Promise.reject('no cloud') } },
    ],
  });
  const manager = TestBed.inject(VantraHomeKitAccessoryManagerService);
  const load = async () => {
    await manager.initialize();
    const accessories = await manager.getAccessoriesForHome(manager.currentHome!);
    await sleep(0);
    return accessories;
  };
  return { controls, phone, manager, load };
}

const power = (value: unknown): HMCharacteristic => ({
  id: 'home-0-accessory-0-PowerState',
  serviceId: 'home-0-accessory-0-srv-1',
  characteristicType: HMCharacteristicType.PowerState,
  value,
});

afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
  delete window.simulatedPhone;
});

it('has no simulated homes in a production build', async () => {
  buildEnvironment.production = true;
  onTestFinished(() => void (buildEnvironment.production = false));
  await expect(new HomeKitApiDriver().getHomes()).rejects.toBe('unimplemented');
});

it.each([
  ['an answer after three seconds is waited for', 'authorized', true, 3],
  ['a refusal is final', 'restricted', false, 3],
  ['a question left open is given up', 'unauthorized', false, 5],
] as const)('permission: %s', async (_, answer, isGranted, requests) => {
  vi.useFakeTimers();
  const { controls, phone, manager } = setUp();
  const request = vi.spyOn(phone, 'requestHomeDataPermission');
  controls.permission = 'unauthorized';
  const result = manager.requireAccess();
  await vi.advanceTimersByTimeAsync(3000);
  controls.permission = answer;
  await vi.advanceTimersByTimeAsync(20_000);

  expect([await result, await manager.loadCachedPermissionStatus()]).toEqual([isGranted, isGranted]);
  expect(request).toHaveBeenCalledTimes(requests);
});

it('takes the primary home when the preferred one is gone', async () => {
  localStorage.setItem('homekit$preferredHomeId', 'sold');
  const { controls, manager } = setUp();
  controls.report!({ modelName: 'home', action: 'saved', value: { id: 'home-0', isPrimary: false } });
  controls.report!({ modelName: 'home', action: 'saved', value: { id: 'home-1', isPrimary: true } });
  await manager.initialize();
  expect(manager.currentHome?.id).toBe('home-1');
});

it('drops the accessories that a home no longer lists, and loads the rest although one fails', async () => {
  const { phone, manager, load } = setUp();
  const accessories = [{ id: 'broken' }, { id: 'home-0-accessory-0' }];
  await load();
  vi.spyOn(phone, 'getHomeConfiguration').mockResolvedValue({ home: undefined, accessories });
  vi.spyOn(phone, 'getAccessoryConfiguration').mockRejectedValueOnce('no answer');
  await load();
  expect(manager.accessoriesOf(manager.currentHome).map(({ name, power }) => [name, power])).toEqual([
    ['Dining Room', ON],
    ['', undefined],
  ]);
});

it('asks an accessory anew that is back in reach', async () => {
  const { controls, load } = setUp();
  controls.failing = ['setAccessoryScopeNotificationsEnabled'];
  const [lamp] = await load();
  controls.report!({ modelName: 'accessory', action: 'saved', value: { id: lamp.id, isReachable: false } });
  controls.report!({ modelName: 'characteristic', action: 'saved', value: power(0) });
  controls.report!({ modelName: 'accessory', action: 'saved', value: { id: lamp.id, isReachable: true } });
  await vi.waitFor(() => expect(lamp.power).toBe(OFF));
});

it.each([
  [true, ON],
  ['1', ON],
  [false, OFF],
  [null, undefined],
])('reads the power value %j as %s', async (value, expected) => {
  const { controls, load } = setUp();
  const [lamp] = await load();
  controls.report!({ modelName: 'characteristic', action: 'saved', value: power(value) });
  expect(lamp.power).toBe(expected);
});

it('shows the last of two quick taps until it fails, then what the first one did', async () => {
  const { phone, load } = setUp();
  const [lamp] = await load();
  let refuse!: () => void;
  vi.spyOn(phone, 'writeCharacteristic')
    .mockResolvedValueOnce({ characteristic: power(0) })
    .mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));

  const first = lamp.setPowerState(OFF);
  expect(lamp.power).toBe(OFF);
  const second = lamp.setPowerState(ON);
  await first;
  expect(lamp.power).toBe(ON);
  refuse();
  await second;
  expect(lamp.power).toBe(OFF);
});
