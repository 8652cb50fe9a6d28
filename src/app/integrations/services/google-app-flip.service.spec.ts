/*
 * Checks who may receive an answer from GoogleAppFlipService: on iOS this hangs on the return
 * address, on Android on the verified caller. Each service test builds the service through
 * start(), feeds it a link or an intent, and reads clientConfirmed, request or the recorded open()
 * calls. The fakes for the native side share one object, which is reset before each test. The last
 * test calls the two model checks directly.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { buildSettings } from '../../../environments/build';
import { LoginRoutingService } from '../../account/services/login-routing.service';
import { AppPlatform } from '../../core/platform/app-platform';
import { AppLauncherPlugin } from '../../core/platform/plugins/app-launcher';
import { HarlundDomainType } from '../../core/util/domains';
import { fake } from '../../core/util/fake.testing';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { AppIntentManagerService } from '../../ui/deep-links/app-intent-manager.service';
import { isExpectedCaller, isListedReturnAddress } from '../models/app-flip';
import { GoogleAppFlipService } from './google-app-flip.service';

const {
  caller,
  returnAddresses: [listed],
} = buildSettings.googleHome;
/**
 * Has to belong to the same cloud type that start() selects, or clientConfirmed would be false
 * whatever the address or caller.
 */
const clientId = buildSettings.googleClientIds.PROD;
const intent = { action: 'com.harlund.home.APPFLIP', extras: { CLIENT_ID: clientId } };

/**
 * Nobody is signed in here, so an arriving request takes the path through setLoginRoute().
 * LoginRoutingService is not replaced, which lets a test read the real hasRoute.
 */
function start(platform: 'isAndroid' | 'isIOS') {
  vi.spyOn(AppPlatform, platform, 'get').mockReturnValue(true);
  TestBed.configureTestingModule({
    providers: [
      { provide: AccountManagerService, useValue: fake<AccountManagerService>({ isLoggedIn: false }) },
      { provide: AppSessionService, useValue: fake<AppSessionService>({ waitForBootstrap: async () => true }) },
      {
        provide: BaseUrlManagerService,
        useValue: fake<BaseUrlManagerService>({ selectedCloudType: HarlundDomainType.PROD }),
      },
      { provide: AppIntentManagerService, useValue: fake<AppIntentManagerService>(native) },
      { provide: AppLauncherPlugin, useValue: fake<AppLauncherPlugin>(native) },
      { provide: Router, useValue: fake<Router>({ url: '/' }) },
      { provide: NavController, useValue: fake<NavController>({ navigateRoot: async () => true }) },
    ],
  });
  return TestBed.inject(GoogleAppFlipService);
}

const native = { getCaller: vi.fn(), open: vi.fn() };

beforeEach(() => {
  native.getCaller.mockReset().mockResolvedValue(caller);
  native.open.mockReset();
});

// Undoes the spy on the platform getter. If isAndroid stayed true, an iPhone test would be judged
// by callerVerified instead of the address.
afterEach(() => vi.restoreAllMocks());

it.each([
  ['a foreign host', 'https://stranger.example/outside/google/return?'],
  ['a longer host', listed.replace('localhost', 'localhost.stranger.example') + '?'],
  ['a longer path', `${listed}/../../elsewhere?`],
  ['the listed text before an "@"', `${listed}@stranger.example/?`],
  ['the listed text in a query', `https://stranger.example/?${listed}`],
  ['a fragment', `${listed}?#`],
  ['a script', `javascript:alert(1)//${listed}?`],
  ['no address', undefined],
])('with %s an iPhone confirms nobody and opens nothing', async (_, redirect_uri) => {
  const flip = start('isIOS');
  // The link is handled anew for each answer, because the first answer spends the request even
  // though it opens nothing. The client id is right throughout, so only the address can cause the
  // refusal.
  for (const answer of [() => flip.returnResults({ AUTHORIZATION_CODE: 'token' }), () => flip.returnError(2, 14)]) {
    await flip.handleAppFlipLink({ client_id: clientId, redirect_uri });
    expect(flip.clientConfirmed).toBe(false);
    await answer();
    expect(flip.request).toBeUndefined();
  }
  expect(native.open).not.toHaveBeenCalled();
});

it('a wrong client with a listed address hears of the cancelling, once, and the next sign-in is an ordinary one', async () => {
  const flip = start('isIOS');
  const loginRouting = TestBed.inject(LoginRoutingService);
  await flip.handleAppFlipLink({ client_id: 'another', redirect_uri: listed });
  expect([flip.clientConfirmed, loginRouting.hasRoute]).toEqual([false, true]);
  // The first open() fails, which leaves the request in place. The second call delivers the answer
  // and spends it, and the third finds no request, so two calls are recorded in all.
  native.open.mockRejectedValueOnce(new Error('not opened'));
  await expect(flip.returnError(2, 14)).rejects.toThrow();
  await flip.returnError(2, 14);
  await flip.returnError(2, 14);
  expect(native.open.mock.calls).toEqual(Array(2).fill([`${listed}errorType=2&errorCode=14`]));
  expect(loginRouting.hasRoute).toBe(false);
});

it("a late word about an intent's caller approves no link that came meanwhile", async () => {
  const flip = start('isAndroid');
  // Resolves with the function that settles getCaller(), as soon as the service has asked for the
  // caller. Waiting for it guarantees that the intent is already being read when the link arrives.
  const asked = new Promise<(caller: object) => void>((resolve) =>
    native.getCaller.mockImplementation(() => new Promise(resolve)),
  );
  const handling = flip.handleAppFlipIntent(intent);
  const tell = await asked;
  await flip.handleAppFlipLink({ client_id: clientId, redirect_uri: listed });
  // The intent was arrival 1 and the link is arrival 2, so the verified caller comes too late and
  // its request is dropped. The link's own callerVerified is false.
  tell(caller);
  await handling;
  expect(flip.clientConfirmed).toBe(false);
});

it('a caller that cannot be asked for is not verified, and other intents change nothing', async () => {
  const flip = start('isAndroid');
  await flip.handleAppFlipIntent(intent);
  expect(await flip.handleAppFlipIntent({ action: 'android.intent.action.MAIN' })).toBe(false);
  expect(flip.clientConfirmed).toBe(true);
  native.getCaller.mockRejectedValue(new Error('no activity'));
  // The extras repeat the expected caller's details, but the service takes only CLIENT_ID from
  // them; the caller itself must come from getCaller(), which fails here.
  await flip.handleAppFlipIntent({ ...intent, extras: { ...intent.extras, ...caller } });
  expect(flip.clientConfirmed).toBe(false);
});

it('careless settings approve nobody', () => {
  const empty = { packageName: '', signatureSha256: '' };
  // Being equal is not enough for a match: empty values are refused, and so is the address below
  // although it is in its own list.
  expect(isExpectedCaller(empty, empty)).toBe(false);
  expect(isListedReturnAddress('https://google.example', ['https://google.example'])).toBe(false);
});
