/*
 * Runs the modal manager against a fake controller and fake pages, to see which page opens for a
 * device and what answer a closed modal gives. The fake controller records the options of each
 * modal in `opened`, and `close` settles the dismissal that all modals of one test share. Device
 * models come from a real `PivotMap`, so the focus can be checked as well.
 */
import { TestBed } from '@angular/core/testing';
import { NavigationStart, Router } from '@angular/router';
import type { ModalOptions } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { Residence } from '../../cloud/models/residence';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { AppSessionService } from '../../session/app-session.service';
import { ModalController } from './modal-controller';
import { ModalManagerService } from './modal-manager.service';
import { ModalModulesBundle } from './modal-modules-bundle';

/**
 * The fake bundle loads a page as its bare name, so `component` holds a string here.
 */
let opened: (Omit<ModalOptions, 'component'> & { component: unknown })[];
let close: (dismissal: { role?: string; data?: unknown }) => void;
let events: Subject<unknown>;
let iotSwitches: PivotMap<IotSwitch>;
let modals: ModalManagerService;

beforeEach(() => {
  opened = [];
  // Made anew for each test. It may be settled before anybody asks for it, as the promise keeps
  // its value.
  const dismissal = new Promise((resolve) => (close = resolve));
  const create = async (options: ModalOptions) => {
    opened.push(options);
    return { present: async () => undefined, onWillDismiss: () => dismissal };
  };
  events = new Subject();
  iotSwitches = new PivotMap<IotSwitch>();
  iotSwitches.resetMany([
    { id: 1, model: 'QBC02' },
    { id: 2, model: 'QFN02' },
    { id: 3, model: 'QDM02' },
    { id: 4, model: 'QSW02' },
  ] as IotSwitch[]);
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ModalController, useValue: { create } },
      {
        provide: ModalModulesBundle,
        useValue: {
          load: async (name: string) => name,
          preloadAll: async () => undefined,
          preloadConnectionDown: async () => undefined,
        },
      },
      {
        provide: AppSessionService,
        useValue: fake<AppSessionService>({ iotSwitches, residences: new PivotMap<Residence>() }),
      },
      { provide: Router, useValue: { events } },
    ],
  });
  modals = TestBed.inject(ModalManagerService);
});

// Device 99 is not in the map: it has no model, so the choice falls through to the switch page,
// and no focus is set.
it.each([
  [1, 'ControlModalPage'],
  [2, 'FanSpeedModalPage'],
  [3, 'DimmerModalPage'],
  [4, 'SwitchModalPage'],
  [99, 'SwitchModalPage'],
])('device %s opens the %s', async (id, page) => {
  await modals.openIotSwitchModalById(id);
  expect(iotSwitches.focusKey).toBe(id === 99 ? undefined : id);
  expect(opened).toEqual([{ component: page, cssClass: 'device-modal', componentProps: { modelId: id } }]);
});

it.each([
  ['the device that was tapped last counts', () => modals.openIotSwitchModalById(4), ['SwitchModalPage']],
  ['nothing opens for who has left', async () => events.next(new NavigationStart(1, '/rooms')), []],
])('on a slow line %s', async (_, goOn, pages) => {
  // The first call has set its device and subscribed to the router before it first waits, so
  // `goOn` always comes in between. With a tap on 4, the loop finds that 3 is no longer wanted,
  // goes round again and opens only the page for 4. After a navigation nothing is wanted, and the
  // loop ends.
  await Promise.all([modals.openIotSwitchModalById(3), goOn()]);
  expect(opened.map(({ component }) => component)).toEqual(pages);
});

// A confirmed modal without the expected member gives the fallback, '' for an icon and -1 for a
// room, whereas a cancelled one gives null. The bridge modal passes its data on in either case.
it.each([
  ['openDeviceIconSelectorModalForResult', { role: 'cancel' }, { cancelled: true, result: null }],
  ['openDeviceIconSelectorModalForResult', { role: 'confirm', data: {} }, { cancelled: false, result: '' }],
  ['openDeviceRoomSelectorModalForResult', { role: 'confirm' }, { cancelled: false, result: -1 }],
  ['openDeviceRoomSelectorModalForResult', { role: 'confirm', data: { roomId: 7 } }, { cancelled: false, result: 7 }],
  [
    'openWiFiBridgeSetupRequiredModalForResult',
    { role: 'cancel', data: { learnMore: true } },
    { cancelled: true, result: { learnMore: true } },
  ],
] as const)('%s closed with %j', async (method, dismissal, answer) => {
  const result = modals[method]();
  close(dismissal);
  expect(await result).toEqual(answer);
});

it('a double press has one answer', async () => {
  const modal = await modals.openDeviceIconSelectorModal();
  // The fake controller would make a second modal, so both presses are given the same one here.
  // The first claims the answer, and the second counts as cancelled although the modal was
  // confirmed.
  vi.spyOn(modals, 'openDeviceIconSelectorModal').mockResolvedValue(modal);
  const answers = [modals.openDeviceIconSelectorModalForResult(), modals.openDeviceIconSelectorModalForResult()];
  close({ role: 'confirm', data: { selectedIcon: 'lamp' } });
  expect((await Promise.all(answers)).map(({ cancelled }) => cancelled)).toEqual([false, true]);
});
