/*
 * Opens the connection modal through Ionic's real `ModalController`, with fakes for the
 * connection, the dialogs and the navigation. `open` returns helpers that change the links, read
 * the texts and tap buttons. The tests then check what the modal shows, when it leaves the DOM and
 * where its buttons lead.
 */
import { provideHttpClient } from '@angular/common/http';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LoadingController, ModalController, NavController, provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { fake } from '../../../core/util/fake.testing';
import { AppSessionService } from '../../../session/app-session.service';
import { ConnectionManagerService } from '../../../session/connection/connection-manager.service';
import { StartDialogsService } from '../../dialogs/start-dialogs.service';
import { ConnectionDownModalPage } from './connection-down-modal.page';

/**
 * Closing is asynchronous, so this waits 50 ms of real time before it looks. `isConnected` is the
 * DOM property here and has nothing to do with the network.
 */
const isClosed = async (modal: HTMLIonModalElement) => {
  await new Promise((resolve) => setTimeout(resolve, 50));
  return !modal.isConnected;
};

async function open(start: { internet: boolean; cloud: boolean; isConnected?: boolean }) {
  const links = signal(start);
  // A plain `Subject` repeats nothing, so whoever subscribes late misses earlier changes.
  const onCoarseConnectionChange = new Subject<void>();
  const connection = {
    onCoarseConnectionChange,
    // The raw states are getters, so that each read follows the signal. The plain `isConnected`
    // further down keeps its value from the opening, whatever `change` does.
    get isInternetConnectedRaw() {
      return links().internet;
    },
    get isHcsConnectedRaw() {
      return links().cloud;
    },
    get isConnectedRaw() {
      return links().internet && links().cloud;
    },
    isConnected: !!start.isConnected,
  };
  const dialogs = { showInternetStillDisconnectedAlert: vi.fn(async () => {}) };
  const navigation = { navigateForward: vi.fn(async () => true), navigateBack: vi.fn(async () => true) };
  const overlay = { present: async () => {}, dismiss: async () => {} };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideIonicAngular({ animated: false }),
      provideTranslateService(),
      { provide: AppSessionService, useValue: fake<AppSessionService>({ waitForBootstrap: async () => true }) },
      { provide: ConnectionManagerService, useValue: connection },
      { provide: StartDialogsService, useValue: dialogs },
      { provide: NavController, useValue: fake<NavController>(navigation) },
      { provide: LoadingController, useValue: { create: async () => overlay } },
    ],
  });
  const modal = await TestBed.inject(ModalController).create({ component: ConnectionDownModalPage });
  await modal.present();
  // The links are set before the event, because a `Subject` calls its subscribers at once and they
  // would otherwise read the old state.
  const change = (next: typeof start) => {
    links.set(next);
    onCoarseConnectionChange.next();
  };
  const texts = () => {
    // Runs pending change detection first, or the texts could still be those from before the last
    // change. They are translation keys, as no dictionary is loaded.
    TestBed.tick();
    return [...modal.querySelectorAll('h1, app-common-square-button')].map((element) => element.textContent!.trim());
  };
  // Counts the buttons in DOM order: 0 tries again, and 1 is the way out, which differs with the
  // kind of outage.
  const tap = (index: number) => modal.querySelectorAll<HTMLElement>('ion-button')[index].click();
  return { modal, change, texts, tap, dialogs, navigation };
}

// Some tests end with the modal still open, and it would stay in the document for the next one.
afterEach(() => document.querySelectorAll('ion-modal').forEach((modal) => modal.remove()));

it('tells what is down, follows the links and closes when both are back', async () => {
  const { modal, change, texts } = await open({ internet: false, cloud: false });
  expect(texts()).toEqual(['CONNECTION_DOWN.INTERNET_TITLE', 'TRY_AGAIN', 'BACK_TO_LOGIN']);
  change({ internet: true, cloud: false });
  expect(texts()).toEqual(['CONNECTION_DOWN.HCS_TITLE', 'TRY_AGAIN', 'CONTACT_SUPPORT_SHORT']);
  expect(await isClosed(modal)).toBe(false);
  change({ internet: true, cloud: true });
  expect(await isClosed(modal)).toBe(true);
});

// No change is announced here, so the modal has to close by the state it finds.
it('closes when the links came back before it was there', async () => {
  const { modal } = await open({ internet: true, cloud: true });
  expect(await isClosed(modal)).toBe(true);
});

// `as const` keeps the method names as literal types, which lets them index `navigation`.
it.each([
  ['back to login', { internet: false, cloud: false }, 'navigateBack', '/login'],
  ['contact support', { internet: true, cloud: false }, 'navigateForward', '/support/contact-us'],
] as const)('%s leaves for that page', async (_, links, method, target) => {
  const { modal, tap, navigation } = await open(links);
  tap(1);
  expect(await isClosed(modal)).toBe(true);
  expect(navigation[method]).toHaveBeenCalledWith(target);
});

// Both raw links are down in both cases, so only `isConnected` decides between closing and the
// alert.
it.each([
  ['closes when the outage is not confirmed yet', true],
  ['says so and stays when the outage goes on', false],
])('trying again %s', async (_, isConnected) => {
  const { modal, tap, dialogs } = await open({ internet: false, cloud: false, isConnected });
  tap(0);
  // Gives the new attempt a second of real time to finish, since this spec uses no fake timers.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(await isClosed(modal)).toBe(isConnected);
  expect(dialogs.showInternetStillDisconnectedAlert).toHaveBeenCalledTimes(isConnected ? 0 : 1);
});
