/*
 * Drives the rating service with faked storage, dialogs, router and navigation. It checks who is
 * asked, what each series of answers stores and opens, and that an answer counts even where the
 * phone cannot store it. start() plays one start of the app and reports two tabs; a test then
 * answers a dialog by calling the entry of alerts at its index with the label of a button. The
 * service gives no promise for a report, so the tests have to settle before they look.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { expect, it } from 'vitest';
import { Dialog, DialogService } from '../../core/overlays/dialog.service';
import { AppStoreRouterService } from '../../core/platform/app-store-router.service';
import { NullStoragePlugin } from '../../core/platform/plugins/storage';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { fake } from '../../core/util/fake.testing';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { toEnglish } from '../../ui/language/english.testing';
import { WebappViewStateService } from '../../ui/web-view/webapp-view-state.service';
import { AppRatingManagerService, AppRatingState } from './app-rating-manager.service';

/**
 * The service does not export its keys, so they are repeated here; a key changed there makes these
 * tests fail.
 */
const counter = '$APP_RATE_EXPIRY$';
const flag = '$APP_RATE_ALREADY_PROMPTED$';
/**
 * Time for the chain of storage reads and dialog calls behind a report to run out.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

interface Start {
  person?: object | null;
  /** Switches, schedules, activities, rooms. */
  home?: number[];
  /**
   * Texts, as the phone keeps them, laid over the tour flag that start() sets.
   */
  stored?: Record<string, string>;
  canWrite?: boolean;
  url?: string;
}

const tab = '/landing-tabs/devices';

/**
 * The defaults describe a person who is asked: 3 switches, schedules and activities, the tour
 * completed, no counter and the devices tab open. A case names only what differs from that.
 */
async function start({ person = null, home = [3, 3, 3, 0], canWrite = true, url = tab, ...facts }: Start = {}) {
  const stored: Record<string, string> = { landingTabsTourCompleted: 'true', ...facts.stored };
  // Gets one function for each dialog shown, in order, so its length is the number of dialogs.
  const alerts: ((label: string) => void)[] = [];
  const opened: string[] = [];
  const tables = ['iotSwitches', 'residentialSchedules', 'residentialActivities', 'residentialRooms'];
  // Pairs tables and numbers by position: [2, 5, 0, 0] means 2 switches and 5 schedules.
  const session = Object.fromEntries(tables.map((name, index) => [name, { size: () => home[index] }]));
  const phoneStorage = {
    // An absent key rejects, so the service has to get along with its default values.
    getItem: async (key: string) => stored[key] ?? Promise.reject(new Error('absent')),
    setItem: async (key: string, value: string) => (canWrite ? (stored[key] = value) : Promise.reject('disk full')),
  };
  const tell = async ({ buttons }: Dialog) => ({
    onDidDismiss: async () => {
      // Stays pending until the test presses a button, which leaves the dialog open while further
      // reports come in.
      const label = await new Promise((press) => alerts.push(press));
      // A label that fits no button, such as "outside", closes the dialog with a role that is
      // neither confirm nor cancel.
      return buttons.find(({ text }) => toEnglish(text as string) === label) ?? { role: 'backdrop' };
    },
  });
  // Notes the flag at the moment of opening, which proves that it was written before the store
  // came up.
  const openAppStoreDynamic = () => opened.push(`store, flag ${stored[flag]}`);
  TestBed.configureTestingModule({
    providers: [
      { provide: AccountManagerService, useValue: { person } },
      { provide: AppSessionService, useValue: fake<AppSessionService>(session) },
      { provide: NullStoragePlugin, useValue: fake<NullStoragePlugin>(phoneStorage) },
      { provide: DialogService, useValue: { tell } },
      { provide: AppStoreRouterService, useValue: { openAppStoreDynamic } },
      { provide: Router, useValue: fake<Router>({ url }) },
      { provide: WebappViewStateService, useValue: fake<WebappViewStateService>({ hasDesktopDimensions: false }) },
      { provide: NavController, useValue: { navigateForward: (route: string) => opened.push(route) } },
    ],
  });
  // Has to precede initialize(), which already reads and lowers the stored counter.
  TestBed.inject(NativeStorageService).setUseNativeProxy(true);
  const rating = TestBed.inject(AppRatingManagerService);
  await rating.initialize();
  // The second report arrives while the first is still being checked, so it must not lead to a
  // dialog of its own.
  const report = () => {
    rating.emitStateChange(AppRatingState.HOME_DEVICES);
    rating.emitStateChange(AppRatingState.HOME_SCHEDULES);
    return settle();
  };
  await report();
  return { alerts, opened, stored, report };
}

const empty = [0, 0, 0, 0];

// The limits are tried from both sides. For the counter, the start itself is included: a stored 1
// falls to 0 in initialize() and the dialog comes, a stored 2 falls to 1 and it does not.
it.each<[string, Start, boolean]>([
  ['three switches, schedules and activities', {}, true],
  ['a switch less', { home: [2, 3, 3, 0] }, false],
  ['a schedule less', { home: [3, 2, 3, 0] }, false],
  ['an activity less', { home: [3, 3, 2, 0] }, false],
  ['two switches and five schedules', { home: [2, 5, 0, 0] }, true],
  ['two switches and four rooms', { home: [2, 0, 0, 4] }, true],
  ['two switches, four schedules and three rooms', { home: [2, 4, 0, 3] }, false],
  ['one switch and much else', { home: [1, 9, 9, 9] }, false],
  ["an address of the maker's", { home: empty, person: { email: 'ann@harlund.example' } }, true],
  ['an address that only ends alike', { home: empty, person: { email: 'ann@notharlund.example' } }, false],
  ['an administrator', { home: empty, person: { roleMappings: [{}] } }, true],
  ['a member of a programme', { home: empty, person: { hcsRoleMappings: [{}] } }, true],
  ['the last start to wait for', { stored: { [counter]: '1' } }, true],
  ['one more start to wait for', { stored: { [counter]: '2' } }, false],
  ['a counter that is no number', { stored: { [counter]: 'abc' } }, true],
  ['a visit to the store', { stored: { [flag]: 'true' } }, false],
  ['a flag that is not the boolean', { stored: { [flag]: '1' } }, true],
  ['the tour of the tabs still to come', { stored: { landingTabsTourCompleted: 'false' } }, false],
  ['another page opened meanwhile', { url: '/support/dashboard' }, false],
])('with %s', async (_, facts, isAsked) => expect((await start(facts)).alerts).toHaveLength(isAsked ? 1 : 0));

// "No" to the first question stores 50 before the feedback question appears, so whatever follows
// leaves it at 50. After "Yes", only "No, Thanks" gives 50.
it.each([
  [['outside'], '5', []],
  [['No', 'No'], '50', []],
  [['No', 'outside'], '50', []],
  [['No', 'Yes'], '50', ['/support/submit-feedback']],
  [['Yes', 'No, Thanks'], '50', []],
  [['Yes', 'Remind Me Later'], '5', []],
  [['Yes', 'outside'], '5', []],
  [['Yes', 'Rate It Now'], '5', ['store, flag true']],
])('the taps %j store %s, whatever is reported meanwhile', async (taps, expiry, places) => {
  const { alerts, opened, stored, report } = await start();
  for (const [index, label] of taps.entries()) {
    // Comes while a dialog is open. If it brought up another one, there would be more alerts than
    // taps.
    await report();
    alerts[index](label);
    await settle();
  }
  // By now the counter stands at 5 or 50, so this report has to stay without a dialog.
  await report();
  expect(alerts).toHaveLength(taps.length);
  expect([stored[counter], opened]).toEqual([expiry, places]);
  // The flag must be absent altogether unless the person chose to rate, not merely false.
  expect(flag in stored).toBe(taps.includes('Rate It Now'));
});

it('respects an answer that the phone could not store', async () => {
  const { alerts, report } = await start({ canWrite: false });
  // The write of the short wait is rejected, so the next report can learn of it from the cache
  // only.
  alerts[0]('outside');
  await settle();
  await report();
  expect(alerts).toHaveLength(1);
});
