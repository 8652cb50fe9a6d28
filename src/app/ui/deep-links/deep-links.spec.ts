/*
 * Drives the deep-link services against fakes and checks where a link leads, which cloud it
 * selects and what happens to a sign-in. Tests of the links manager begin with `start()`, then
 * push addresses into `links` as the phone would. What follows shows in module-level state: pages
 * in `went`, the cloud in `baseUrls`, while `tokenId` stands for the sign-in held. `start()`
 * resets this state, so a test sets its token after calling it. The hand-over service, the intent
 * manager and the address parser are tested with set-ups of their own.
 */
import { HttpClient, HttpHeaders } from '@angular/common/http';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { of, Subject, throwError } from 'rxjs';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { CloudAuth } from '../../cloud/cloud-auth';
import { DialogService } from '../../core/overlays/dialog.service';
import { AppPlatform } from '../../core/platform/app-platform';
import { DeepLink, DeepLinkPlugin } from '../../core/platform/plugins/deep-links';
import { regardless } from '../../core/util/async';
import { HarlundDomain, HarlundDomainUtility } from '../../core/util/domains';
import { fake } from '../../core/util/fake.testing';
import { LevelFilter, LogEvent, RxConsole } from '../../core/util/logging';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { AppDeeplinksManagerService } from './app-deeplinks-manager.service';
import { AppIntentManagerService } from './app-intent-manager.service';
import { parseDeepLink } from './deep-link-metadata';
import { WebappNativeDeeplinkUtilityService } from './webapp-native-deeplink-utility.service';

let links: Subject<DeepLink>;
/**
 * A plain object, so a cloud written by the manager can be read back. `saveBaseUrl` must return a
 * promise, because the manager passes its result to `regardless`.
 */
const baseUrls = { currentBaseUrl: HarlundDomain.PROD, saveBaseUrl: vi.fn(async () => undefined) };
/**
 * A signal, because the manager stores the cloud from an `effect` that reruns only when a signal
 * it read has changed. Being a function too, it serves directly as `getAccessTokenId`.
 */
const tokenId = signal<string | null>(null);
const went: unknown[][] = [];
/**
 * Records the call at once. `push` returns the new length, at least 1, so the result is true, like
 * that of a navigation that worked.
 */
const navigate = async (...args: unknown[]) => !!went.push(args);

async function start() {
  links = new Subject();
  went.length = 0;
  tokenId.set(null);
  baseUrls.saveBaseUrl.mockClear();
  baseUrls.currentBaseUrl = HarlundDomain.PROD;
  TestBed.configureTestingModule({
    providers: [
      { provide: DeepLinkPlugin, useValue: fake<DeepLinkPlugin>({ onDeepLink: () => links }) },
      { provide: BaseUrlManagerService, useValue: baseUrls },
      { provide: CloudAuth, useValue: fake<CloudAuth>({ getAccessTokenId: tokenId }) },
      { provide: NavController, useValue: fake<NavController>({ navigateRoot: navigate, navigateForward: navigate }) },
    ],
  });
  const manager = TestBed.inject(AppDeeplinksManagerService);
  // The window opens before the plugin is listened to, in the order of a real start. Until a test
  // closes it, links are remembered but neither navigate nor switch the cloud.
  manager.enableStartupWindow();
  await manager.initialize();
  return manager;
}

it('only a link to a known cloud switches the cloud, and the one after another service not', async () => {
  const manager = await start();
  manager.disableStartupWindow();
  // The switch happens synchronously while the link is emitted, so the cloud can be read right
  // after `next`.
  const open = (address: string) => {
    links.next({ url: address });
    return baseUrls.currentBaseUrl;
  };
  expect(open('https://dev.example.com.evil.example/')).toBe(HarlundDomain.PROD);
  expect(open('no address')).toBe(HarlundDomain.PROD);
  // The flag is used up by the next link, whatever that link is. Of the two equal QA links below,
  // the first therefore leaves PROD in place and the second switches to QA.
  manager.disableBaseUrlChangeForNextInteraction();
  expect(open(`${HarlundDomain.QA}/reset`)).toBe(HarlundDomain.PROD);
  expect(open(`${HarlundDomain.QA}/reset`)).toBe(HarlundDomain.QA);
});

// The two rows reach `useLinkedCloud` by different ways: on arrival when the app runs, from
// `handleStartupDeepLink` when it starts. The held token has to stop the switch in both.
it.each([
  ['runs', true],
  ['starts', false],
])('a held sign-in stays with its cloud when a link to another one comes while the app %s', async (_, isRunning) => {
  const manager = await start();
  tokenId.set('own');
  if (isRunning) manager.disableStartupWindow();
  links.next({ url: `${HarlundDomain.DEV}/reset?access_token=abc` });
  expect(baseUrls.currentBaseUrl).toBe(HarlundDomain.PROD);
  manager.disableStartupWindow();
  await manager.handleStartupDeepLink();
  expect(baseUrls.currentBaseUrl).toBe(HarlundDomain.PROD);

  const ownCloud = CloudApiSettings.getPath();
  // The link's cloud stays known although the app did not switch to it. While the callback builds,
  // the path is DEV and the hook drops `Authorization`; afterwards the path must be the former one
  // again. A call without a hook would give undefined instead of false and fail.
  const sent = manager.requestOfLinkedCloud((hook) => [
    CloudApiSettings.getPath(),
    hook?.(new HttpHeaders({ Authorization: 'own' })).has('Authorization'),
  ]);
  expect([...sent, CloudApiSettings.getPath()]).toEqual([HarlundDomain.DEV, false, ownCloud]);
});

it("a sign-in on a link's cloud is stored with that cloud", async () => {
  (await start()).disableStartupWindow();
  links.next({ url: `${HarlundDomain.DEV}/after_password_reset` });
  // Runs the effect while no token is held, so that the next check proves that switching alone
  // stores nothing.
  TestBed.tick();
  expect(baseUrls.saveBaseUrl).not.toHaveBeenCalled();
  tokenId.set('new');
  TestBed.tick();
  expect(baseUrls.saveBaseUrl).toHaveBeenCalledWith(HarlundDomain.DEV);
});

it('addresses are read without URL.canParse, which older phones lack', () => {
  // Makes a call of `canParse` throw, so the two reads below must manage without it.
  const canParse = vi.spyOn(URL, 'canParse').mockImplementation(() => expect.unreachable());
  onTestFinished(() => canParse.mockRestore());
  expect(HarlundDomainUtility.toDomain(`${HarlundDomain.QA}/x`)).toBe(HarlundDomain.QA);
  expect(parseDeepLink({ url: 'no address' }).url.host).toBe('');
});

describe('a link that brings a sign-in', () => {
  const own = { id: 'own', userId: 1 };
  // The columns after the name are the sign-in held, the link's user id and cloud type, the status
  // that cloud answers, the person's answer to the dialog and the token held at the end. An answer
  // of undefined means that nobody may be asked. The app itself is on PROD, so in the fifth row
  // the same user 1 on DEV still counts as another sign-in: the dialog comes, false declines it
  // and 'own' stays.
  it.each([
    ['signs in when nobody is', {}, 2, 'PROD', 200, undefined, 'linked'],
    ['renews that of the same person', own, 1, 'PROD', 200, undefined, 'linked'],
    ['changes nothing when its token is junk', own, 1, 'PROD', 401, undefined, 'own'],
    ["changes nothing when another person's is declined", own, 2, 'PROD', 200, false, 'own'],
    ["changes nothing when another cloud's is declined", own, 1, 'DEV', 200, false, 'own'],
    ["takes another person's when that is wanted", own, 2, 'DEV', 200, true, 'linked'],
  ] as const)('%s', async (_, held, userId, cloudType, status, answer, tokenAfter) => {
    // Outside the native shell the service returns before it reads the token, and no row would
    // test anything.
    const shell = vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
    onTestFinished(() => shell.mockRestore());
    // The real class over a storage that keeps nothing, so the token read at the end is the one
    // that `setToken` really left.
    const auth = new CloudAuth({ get: () => null, set() {}, remove() {} } as never);
    auth.setToken(held);
    const [ask, saveBaseUrl] = [vi.fn(async () => answer), vi.fn()];
    const get = vi.fn(() => (status === 200 ? of({ id: userId }) : throwError(() => ({ status }))));
    const fakes: [unknown, object][] = [
      [CloudAuth, auth],
      [BaseUrlManagerService, { currentBaseUrl: HarlundDomain.PROD, saveBaseUrl }],
      [DialogService, { ask }],
      [HttpClient, { get }],
    ];
    TestBed.configureTestingModule({ providers: fakes.map(([provide, useValue]) => ({ provide, useValue })) });
    const query = { isNativeDeeplinkRequest: 'true', accessToken: 'linked', userId: String(userId), cloudType };
    await TestBed.inject(WebappNativeDeeplinkUtilityService).applyDeepLinkQueryParameters(query);
    expect(auth.getAccessTokenId()).toBe(tokenAfter);
    // An accepted link saves its cloud exactly once, even when that is PROD already; a refused one
    // saves nothing.
    expect(saveBaseUrl.mock.calls).toEqual(tokenAfter === 'own' ? [] : [[HarlundDomain[cloudType]]]);
    expect(ask).toHaveBeenCalledTimes(answer === undefined ? 0 : 1);
    // The check has to carry the link's token also in the rows where 'own' is held.
    expect(get).toHaveBeenCalledWith(`${HarlundDomain[cloudType]}/api/Person/${userId}`, {
      headers: { Authorization: 'linked' },
    });
  });
});

it('a link that comes while the app starts leads on when the start is over', async () => {
  const manager = await start();
  // No link has been captured yet, so there is nothing to route.
  expect(await manager.handleStartupDeepLink()).toBe(false);
  links.next({ url: 'vudodezerorode://reset?access_token=abc%2F1' });
  // Lets pending microtasks run, so that a navigation begun too early would show in `went`.
  await Promise.resolve();
  expect(went).toEqual([]);
  expect(manager.didReceiveDeeplinkOnStartup).toBe(true);
  manager.disableStartupWindow();
  expect(await manager.handleStartupDeepLink()).toBe(true);
  // The token arrives decoded: `abc%2F1` in the link becomes `abc/1`.
  expect(went).toEqual([['/reset-password', { queryParams: { access_token: 'abc/1' }, skipLocationChange: true }]]);
});

it("the cloud of a link that launched the app outlasts the start's loading of the stored one", async () => {
  const manager = await start();
  links.next({ url: `${HarlundDomain.QA}/reset?access_token=abc` });
  // Plays the start loading the stored cloud after the link has come. The manager has only
  // remembered QA until now and applies it in `handleStartupDeepLink`, so the loading can't undo
  // it.
  baseUrls.currentBaseUrl = HarlundDomain.PROD;
  manager.disableStartupWindow();
  await manager.handleStartupDeepLink();
  expect(baseUrls.currentBaseUrl).toBe(HarlundDomain.QA);
});

it('the link to the phone app carries no sign-in when there is none', () => {
  TestBed.configureTestingModule({
    providers: [
      { provide: CloudAuth, useValue: fake<CloudAuth>({ getCurrentUserId: () => null, getAccessTokenId: () => null }) },
      { provide: BaseUrlManagerService, useValue: { selectedCloudType: 'QA' } },
      { provide: DialogService, useValue: {} },
    ],
  });
  expect(TestBed.inject(WebappNativeDeeplinkUtilityService).generateDeepLinkQueryParams()).toBe(
    'isNativeDeeplinkRequest=true&userId=&accessToken=&cloudType=QA',
  );
});

it('of the answer to another app only the names get into the log', async () => {
  const events: LogEvent[] = [];
  // The lowest level, so that no log event escapes the check.
  const output = RxConsole.enable(LevelFilter.TRACE, (event) => events.push(event));
  // The names are logged before the plugin is called, so it doesn't matter here whether that call
  // fails.
  await regardless(TestBed.inject(AppIntentManagerService).returnIntent({ ANSWER: 's3cr3t' }));
  output.unsubscribe();
  expect(JSON.stringify(events)).toContain('ANSWER');
  expect(JSON.stringify(events)).not.toContain('s3cr3t');
});

// The first address matches two rules, `after_password_reset` and `reset?access_token`. The order
// of the checks decides, and it leads to the login.
it.each([
  ['vudodezerorode://x?after_password_reset&reset?access_token=1', '/login'],
  ['https://cloud/registration-successful', '/landing-tabs'],
  ['https://cloud/api/AugustIntegrations/redirect?code=1', '/august'],
  ['vudodezerorode://schlage_integration/o_auth?code=1', '/schlage'],
  ['https://cloud/else', undefined],
])('%s leads to %s', async (url, page) => {
  const manager = await start();
  manager.disableStartupWindow();
  tokenId.set('own');
  links.next({ url });
  await Promise.resolve();
  expect(went[0]?.[0]).toBe(page);
});

const invitation = 'accept-invitation?invitationId=1&accessTokenId=abc';

// An address goes to the browser only if its origin is exactly that of a known cloud and its path
// is not one the app takes itself. The ftp row has a cloud's host but another scheme, so its
// origin differs and it stays closed.
it.each([
  [`${HarlundDomain.PROD}/${invitation}`, true],
  [`${HarlundDomain.QA}/api/Person/confirm?uid=1&token=abc`, true],
  // The app takes this one at its start.
  [`${HarlundDomain.PROD}/webapp-native-deeplink?accessToken=abc`, false],
  [`https://evil.example/${invitation}`, false],
  [`${HarlundDomain.PROD.replace(/^\w+/, 'ftp')}/${invitation}`, false],
  [`vudodezerorode://${invitation}`, false],
])('without a page in the app, %s opens in the browser: %s', async (url, isOpened) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  onTestFinished(() => open.mockRestore());
  const manager = await start();
  links.next({ url });
  expect(open, 'while the app starts').not.toHaveBeenCalled();
  manager.disableStartupWindow();
  // False although the browser may have opened: the link led to no page of the app, so the start
  // still has to choose one.
  expect(await manager.handleStartupDeepLink(), 'a page of the app comes too').toBe(false);
  expect(open.mock.calls.map(([address]) => address)).toEqual(isOpened ? [url] : []);
});

it.each([
  'https://cloud/registration-successful',
  'https://cloud/api/AugustIntegrations/redirect?code=1',
  'vudodezerorode://schlage_integration/o_auth?code=1',
])('who is signed out signs in after the link %s', async (url) => {
  // `start()` leaves the token at null, so even the lock pages give way to the login.
  (await start()).disableStartupWindow();
  links.next({ url });
  await Promise.resolve();
  expect(went[0][0]).toBe('/login');
});
