/*
 * Checks the start-up with account, session and navigation replaced by fakes: how an address is
 * cut down to a page, which page follows the splash page, when the environment is logged, how a
 * missed session is loaded later and whom the guards let in. The first two are tables over plain
 * values. The other tests call configure first, because it resets the shared navigation mocks and
 * sets up TestBed, and inject what they test afterwards. Many outcomes are read from the calls
 * that those mocks and a fake load function have recorded.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateService } from '@ngx-translate/core';
import { buildSettings } from '../../../environments/build';
import { AfterSignInService } from '../../account/services/after-sign-in.service';
import { fake } from '../../core/util/fake.testing';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { ConnectionManagerService } from '../../session/connection/connection-manager.service';
import { HcsAppManagerService } from '../../session/hcs-app-manager.service';
import { LogManagerService } from '../../support/services/log-manager.service';
import { WebappViewStateService } from '../../ui/web-view/webapp-view-state.service';
import { CorePlatformModule } from '../core-platform.module';
import { HasResidenceGuard } from '../guards/has-residence.guard';
import { HasVerifiedEmailGuard } from '../guards/has-verified-email.guard';
import { entryPageFromSplash, subRouteUrlPattern } from './entry-page';
import { EnvironmentDumpService } from './environment-dump.service';
import { SessionRecoveryService } from './session-recovery.service';

// The pattern takes away /home together with what follows it up to the hash, so /home/x#/z leaves
// /z. It must match a whole segment: /homekit/landing begins with the same letters and stays as it
// is.
it.each([
  ['/', '/'],
  ['/home#/terms', '/terms'],
  ['/home/#/reset-password', '/reset-password'],
  ['/home/x#/z', '/z'],
  ['/home', ''],
  ['/homekit/landing', '/homekit/landing'],
  ['/wa/products', '/wa/products'],
])('the address %s opens "%s"', (address, page) => expect(address.replace(subRouteUrlPattern, '')).toBe(page));

// In the third column null stands for homes that were loaded and found to be none, undefined for
// homes that are not known. For a verified person the first leads to /landing and the second to
// /login.
it.each([
  ['nobody', {}, undefined, '/login'],
  ['a verified person with a home', { isLoggedIn: true, personEmailVerified: true }, 1, '/landing'],
  ['a verified person without one', { isLoggedIn: true, personEmailVerified: true }, null, '/landing'],
  ['a person whose homes could not be loaded', { isLoggedIn: true, personEmailVerified: true }, undefined, '/login'],
  ['an unverified person with a home', { isLoggedIn: true }, 1, '/registration/verify-email'],
  ['an unverified person without one', { isLoggedIn: true }, undefined, '/registration/verify-email'],
])('the splash page leads on for %s', (_, account, focusKey, page) => {
  // Both null and undefined become a missing focus here, so isWithoutResidence alone tells the two
  // cases apart. Setting a default focus does nothing, which keeps the focus missing.
  const residences = { focusKey: focusKey ?? undefined, setDefaultFocusToHead() {} };
  const session = { residences, isWithoutResidence: focusKey === null };
  expect(entryPageFromSplash(account as AccountManagerService, session as AppSessionService)).toBe(page);
});

/**
 * Shared by the whole file, so that tests can read the calls after the code under test has
 * received the fake controller.
 */
const navigation = { navigateBack: vi.fn(), navigateForward: vi.fn(), navigateRoot: vi.fn() };

/**
 * The given fields are spread after the defaults and win over them. They land in new objects, so a
 * later change to the object passed in does not reach the services.
 */
function configure(account: object, session: object = {}) {
  // Clears recorded calls as well as behaviour set by an earlier test, such as the navigateRoot
  // that changes the address.
  for (const navigate of Object.values(navigation)) navigate.mockReset().mockResolvedValue(true);
  const connection = { isConnectedRaw: true, isDisabled: false };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideIonicAngular({ animated: false }),
      provideRouter([]),
      provideTranslateService(),
      CorePlatformModule.forRoot(),
      { provide: NavController, useValue: fake<NavController>(navigation) },
      {
        provide: AccountManagerService,
        useValue: fake<AccountManagerService>({ attemptRealTimeKickStart: async () => true, ...account }),
      },
      {
        provide: AppSessionService,
        useValue: fake<AppSessionService>({ waitForBootstrap: async () => true, ...session }),
      },
      { provide: ConnectionManagerService, useValue: fake<ConnectionManagerService>(connection) },
      { provide: HcsAppManagerService, useValue: fake<HcsAppManagerService>({ initialize: async () => undefined }) },
      { provide: LogManagerService, useValue: {} },
      {
        provide: WebappViewStateService,
        useValue: fake<WebappViewStateService>({ isWebappActive: false, setViewAsync: () => undefined }),
      },
    ],
  });
}

// The first dump is at 0. At 3,600,000 exactly an hour has passed, which is not enough; at
// 3,600,001 it is. The call at 3,600,002 logs nothing although it is over an hour from the start,
// because the hour counts from the latest dump.
it('describes its environment without the keys, and again after more than an hour', async () => {
  configure({});
  const start = TestBed.inject(EnvironmentDumpService);
  // The dump is read from the logger of this name, so getLoggerForName has to give the same object
  // for the same name.
  const warn = vi.spyOn(getLoggerForName('AppBootstrapService'), 'warn');
  const now = vi.spyOn(Date, 'now').mockReturnValue(0);
  await start.dumpEnvironmentToLogs('START');
  for (const time of [3_600_000, 3_600_001, 3_600_002]) {
    now.mockReturnValue(time);
    await start.dumpEnvironmentToLogsAfterExtendedDelay(`AT ${time}`);
  }
  const text = warn.mock.calls.join('\n');
  // Comes before the expectations, so that a failing one does not leave the clock frozen for the
  // next tests.
  vi.restoreAllMocks();
  expect(text.match(/APPLICATION .*/g)).toEqual(['APPLICATION START', 'APPLICATION AT 3600001']);
  expect(text).toContain('"google_maps_api_key": "***"');
  expect(text).toContain('"google_recaptcha_site_key": "***"');
  expect(text).not.toContain(buildSettings.cloudSwitchAccessCode);
});

describe('when the connection is back', () => {
  // A sign-in token is held but no person is loaded: the state that a start without a network
  // leaves behind.
  const signedOut = { hasAccessTokenId: true, hasPersonModel: false, recoverHeldSignIn: async () => false };

  it('loads a session that the start missed, again after a failure, only once, and without the live connection', async () => {
    const account = {
      ...signedOut,
      personEmailVerified: true,
      // Does not settle at all. If the recovery waited for the live connection, this test would
      // hang.
      attemptRealTimeKickStart: () => new Promise(() => undefined),
      // Sets the flag through this, not through account: configure has copied the fields, and the
      // copy is what the recovery reads.
      async recoverHeldSignIn() {
        return (this.hasPersonModel = true);
      },
    };
    const load = vi.fn().mockRejectedValueOnce('offline again').mockResolvedValue(undefined);
    configure(account, { initialize: load, residences: { isEmpty: () => false } });
    const address = vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/login');
    // Moves the faked address along as a real navigation would, so that later calls see the new
    // page.
    navigation.navigateRoot.mockImplementation(async (page) => address.mockReturnValue(page));
    const start = TestBed.inject(SessionRecoveryService);
    await expect(start.tryKickStartSession()).rejects.toBe('offline again');
    expect(navigation.navigateRoot).not.toHaveBeenCalled();
    // Two calls at once must share one load, and the call after them must find the session loaded.
    // With the failed first try that makes two loads in all, and one navigation.
    await Promise.all([start.tryKickStartSession(), start.tryKickStartSession()]);
    await start.tryKickStartSession();
    expect(load).toHaveBeenCalledTimes(2);
    expect(navigation.navigateRoot.mock.calls).toEqual([['landing-tabs', expect.anything()]]);
  });

  it('leaves a login that is under way alone', async () => {
    const load = vi.fn();
    configure({ hasAccessTokenId: true, hasPersonModel: true, isLoggedIn: true }, { initialize: load });
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/login');
    const recovery = TestBed.inject(SessionRecoveryService);
    // The recovery runs as the work handed to signIn, so it is tried while that call is still
    // going on.
    await TestBed.inject(AfterSignInService).signIn(() => recovery.tryKickStartSession());
    expect(load).not.toHaveBeenCalled();
  });

  it('a load that keeps failing is tried ever more rarely, at once on a return, and without a new socket', async () => {
    vi.useFakeTimers({ now: 0 });
    // Runs after a failed expectation too, so that the fake clock does not leak into other tests.
    onTestFinished(() => void vi.useRealTimers());
    const seconds: number[] = [];
    const recoverHeldSignIn = vi.fn(async () => true);
    // Notes the time of each try in seconds and then rejects; the reason, the new length of the
    // list, has no meaning.
    const initialize = async () => Promise.reject(seconds.push(Date.now() / 1000));
    configure({ hasAccessTokenId: true, hasPersonModel: true, isLoggedIn: true, recoverHeldSignIn }, { initialize });
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/landing-tabs/devices');
    const start = TestBed.inject(SessionRecoveryService);
    // Not awaited, since it goes on for as long as the load fails.
    void start.recoverMissedSession();
    await vi.advanceTimersByTimeAsync(190_000);
    await start.tryKickStartSession();
    await vi.advanceTimersByTimeAsync(0);
    // The waits are 2, 4, 8, 16, 32, 60 and 60 seconds: they double up to a limit of a minute. The
    // next would end at 242, so the 190 comes from the direct call, which does not wait.
    expect(seconds).toEqual([2, 6, 14, 30, 62, 122, 182, 190]);
    expect(recoverHeldSignIn).not.toHaveBeenCalled();
  });

  it('enters the shown pages again, except the one on which somebody has typed', async () => {
    configure({ hasAccessTokenId: true, isLoggedIn: true }, { initialize: async () => undefined });
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/room-add');
    const recovery = TestBed.inject(SessionRecoveryService);
    document.body.innerHTML = `<ion-router-outlet>
      <div class="ion-page" id="below"></div><div class="ion-page" id="form"><input /></div>
    </ion-router-outlet>`;
    const entered: string[] = [];
    for (const page of document.querySelectorAll('.ion-page'))
      page.addEventListener('ionViewWillEnter', () => entered.push(page.id));
    await recovery.reloadUserInfoOnConnectionRecovery();
    // It has to bubble, as a real one does, to reach a listener on an element above the field.
    document.querySelector('input')!.dispatchEvent(new Event('input', { bubbles: true }));
    await recovery.reloadUserInfoOnConnectionRecovery();
    // The first reload enters both pages. After the typing the second one enters just the page
    // below, so that the form keeps its input.
    expect(entered).toEqual(['below', 'form', 'below']);
  });

  // The fields of a row are merged over signedOut, so a row states just what differs from it.
  it.each([
    ['the start loaded it', {}, { didLoadUserInfoOnBootstrap: true }],
    ['nobody was signed in', { hasAccessTokenId: false }, {}],
    ['somebody has signed in since', { hasPersonModel: true }, {}],
  ])('loads nothing when %s', async (_, account, session) => {
    const load = vi.fn();
    configure({ ...signedOut, ...account }, { initialize: load, ...session });
    await TestBed.inject(SessionRecoveryService).tryKickStartSession();
    expect(load).not.toHaveBeenCalled();
  });
});

// The answers are those of the e-mail guard and then of the residence guard. An unverified person
// without a home is refused by both, yet led to one place. Who signed out still has a verified
// address on record, which alone does not open the home.
it.each([
  ['a verified person with a home', { isLoggedIn: true, personEmailVerified: true }, false, [true, true], []],
  ['a verified person without one', { isLoggedIn: true, personEmailVerified: true }, true, [true, false], ['wizard']],
  ['an unverified person', { isLoggedIn: true }, true, [false, false], ['/registration/verify-email']],
  ['a visitor', { person: null }, false, [false, true], ['/login']],
  ['who signed out', { person: {}, personEmailVerified: true }, false, [false, true], ['/login']],
])('home is open to %s or leads elsewhere, once', async (_, account, isHomeless, answers, targets) => {
  configure(account, { isWithoutResidence: isHomeless });
  const guards = [TestBed.inject(HasVerifiedEmailGuard), TestBed.inject(HasResidenceGuard)];
  expect(await Promise.all(guards.map((guard) => guard.canActivate()))).toEqual(answers);
  // Leaves time for a second, unwanted navigation to show up before the calls are compared.
  await new Promise((resolve) => setTimeout(resolve, 10));
  const wentTo = () =>
    [...navigation.navigateBack.mock.calls, ...navigation.navigateForward.mock.calls].map(([page]) =>
      page.includes('residence-setup-wizard') ? 'wizard' : page,
    );
  await vi.waitFor(() => expect(wentTo()).toEqual(targets), 5000);
});
