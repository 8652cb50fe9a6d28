/*
 * Drives the account service through HTTP replies given by hand, on a faked clock, with a small
 * object in place of the live connection. A typical test starts a service call without awaiting
 * it, answers its requests in the order the service sends them, and only then awaits the result;
 * awaiting first would hang, since nothing else answers. The setup builds a new service, token
 * holder and socket state for every test. The fake connection changes that socket state, and the
 * tests read it to see whether the connection ended up open or locked.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { AlertController, LoadingController } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { CloudApiModule } from '../../cloud/cloud-api.module';
import { CloudAuth } from '../../cloud/cloud-auth';
import { answeredOverlay } from '../../core/overlays/overlay.testing';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { fake } from '../../core/util/fake.testing';
import { NgHardbRealTime } from '../real-time/hardb-real-time';
import { AccountManagerService } from './account-manager.service';

const ann = { id: 7, email: 'ann@harlund.test', firstName: 'Ann', lastName: 'Lee', emailVerified: true };
const role = (name: string) => ({ id: name.length, hcsRole: { name } });

let account: AccountManagerService;
let auth: CloudAuth;
let cloud: HttpTestingController;
let socket: { isOpen: boolean; isLocked: boolean };

beforeEach(() => {
  // Must come before the service runs: its pause before reopening the connection, its retry delays
  // and its call timeouts then pass only when a test advances the clock.
  vi.useFakeTimers();
  // Browser storage outlives the injector, so a stored token or the flag of a finished takeover
  // would otherwise change what the next test's recovery finds.
  localStorage.clear();
  socket = { isOpen: false, isLocked: false };
  // Opens the socket unless it is locked, and leaves an open one open. With both flags false it
  // ends open; with `isLocked` true it stays closed.
  const resume = async () => void (socket.isOpen ||= !socket.isLocked);
  const realTime = {
    connection: { isConnected: () => socket.isOpen },
    pause: () => (socket.isOpen = false),
    pauseAndLock: () => Object.assign(socket, { isOpen: false, isLocked: true }),
    resume,
    // The lock has to go first, because `resume` does nothing on a locked socket.
    resumeAndUnlock: () => ((socket.isLocked = false), resume()),
  };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      CloudApiModule.forRoot(NativeStorageService),
      { provide: NgHardbRealTime, useValue: realTime },
      { provide: AlertController, useValue: { create: async () => answeredOverlay() } },
      { provide: LoadingController, useValue: { create: async () => answeredOverlay() } },
      { provide: TranslateService, useValue: fake<TranslateService>({ instant: (key: string) => key }) },
    ],
  });
  account = TestBed.inject(AccountManagerService);
  auth = TestBed.inject(CloudAuth);
  cloud = TestBed.inject(HttpTestingController);
});
afterEach(() => vi.useRealTimers());

/** Lets pending work run, then answers the one request below that path. */
async function answer(path: string, body: object | null, status = 200) {
  // Lets the service get as far as sending its request, as `expectOne` throws unless exactly one
  // open request matches.
  await vi.advanceTimersByTimeAsync(0);
  const request = cloud.expectOne(({ url }) => url.includes(path));
  request.flush(body, { status, statusText: String(status) });
  // Lets the service act on the reply, so a follow-up request is out, or its state is settled,
  // when the caller goes on.
  await vi.advanceTimersByTimeAsync(0);
  return request.request;
}

/**
 * Two requests in sequence: the login yields the token and user id, then the person is loaded by
 * that id. `person` needs the same id as `userId`, or the load rejects.
 */
async function signIn(person: object = ann, userId = 7) {
  const login = account.loginWithCredentials('ann@harlund.test', 'Lights0n!');
  await answer('/Person/login', { id: 't0ken', ttl: 60, userId });
  await answer(`/Person/${userId}`, person);
  return login;
}

it('signs in, remembers the address and opens the live connection', async () => {
  await expect(signIn()).resolves.toMatchObject(ann);
  expect([account.isLoggedIn, account.storedUserEmail, socket.isOpen]).toEqual([true, ann.email, true]);
});

it.each([
  ['a refused sign-in changes nothing', 401],
  ['nor does a locked account', 403],
])('%s', async (_, statusCode) => {
  // The expectation is attached before the reply arrives, so the rejection already has a handler
  // when it happens.
  const login = expect(account.loginWithCredentials('a', 'b')).rejects.toEqual({ statusCode });
  await answer('/Person/login', { error: { statusCode } }, statusCode);
  await login;
  expect(account.hasAccessTokenId).toBe(false);
});

it('signs out here although the cloud fails, and keeps the connection closed', async () => {
  await signIn();
  // Typed in here because `loginWithCredentials` takes its arguments without filling this record;
  // otherwise an empty password after the logout would prove nothing.
  account.loginCredentials.password = 'Lights0n!';
  const logout = expect(account.logout()).rejects.toBe('Server error');
  await answer('/Person/logout', null, 500);
  await logout;
  // The person stays held, yet `isLoggedIn` is false because it needs the token as well. The
  // address is back because the logout empties the record and then reloads the stored one.
  expect([account.isLoggedIn, account.person?.id, { ...account.loginCredentials }]).toEqual([
    false,
    7,
    { email: ann.email, password: '' },
  ]);
  expect(Object.keys(localStorage).filter((key) => key.startsWith('$HarlundCloud$'))).toEqual([]);
  await expect(account.attemptRealTimeKickStart()).resolves.toBe(false);
});

it('leaves the connection locked when the person signs out while it is renewed', async () => {
  await signIn();
  // The socket is open after the sign-in, so the renewal closes it and sleeps 1000 ms. The logout
  // falls into that pause, and the renewal finds no token when it wakes.
  const renewal = account.respawnRealTimeSocket();
  account.logout().catch(() => undefined);
  await vi.advanceTimersByTimeAsync(1000);
  await renewal;
  expect(socket).toEqual({ isOpen: false, isLocked: true });
});

it('leaves it locked when its renewal ends while the sign-out still reads the storage', async () => {
  await signIn();
  const logout = account.logout();
  // The logout has already closed the socket, so this renewal skips the pause, still finds the
  // token and unlocks. Only the second lock, set once the storage is read, closes it again.
  await account.respawnRealTimeSocket();
  await answer('/Person/logout', {});
  await logout;
  expect(socket).toEqual({ isOpen: false, isLocked: true });
});

it('shows nothing of the former person while the next one is loaded', async () => {
  await signIn({ ...ann, hcsRoleMappings: [role('VANTRA_SMART_BETA')] });
  account.editingPerson = { email: 'guest.of.ann@harlund.test' };
  const login = account.loginWithCredentials('bob@harlund.test', 'Lights0n!');
  await answer('/Person/login', { id: 'other', ttl: 60, userId: 8 });
  // Read between the two replies, when the token of user 8 is held but person 7 was the last one
  // loaded. A loaded flag left standing would make `isLoggedIn` true for the wrong person.
  const { isLoggedIn, person, isBetaUser, editingPerson } = account;
  expect([isLoggedIn, person, isBetaUser, editingPerson]).toEqual([false, null, false, undefined]);
  await answer('/Person/8', { ...ann, id: 8 });
  await login;
  expect(account.isLoggedIn).toBe(true);
});

it('never shows a person whose load ends after somebody else has signed in', async () => {
  auth.setToken({ id: 'a', userId: 7 });
  const late = expect(account.loadAuthenticatedPersonModel()).rejects.toThrow('another person has signed in');
  // The load began with token "a" and finds "b" when it ends, so it rejects without storing person
  // 7.
  auth.setToken({ id: 'b', userId: 8 });
  await answer('/Person/7', ann);
  await late;
  expect(account.person).toBeNull();
});

describe('a stored sign-in', () => {
  it.each([
    ['is restored', 200, ann, true, 't0ken'],
    ['is dropped when the cloud refuses it', 401, { error: { statusCode: 401 } }, false, null],
    ['is kept through an outage', 503, null, false, 't0ken'],
    ['is kept when the cloud answers with somebody else', 200, { ...ann, id: 8 }, false, 't0ken'],
  ])('%s', async (_, status, body, isRecovered, tokenId) => {
    auth.setToken({ id: 't0ken', userId: 7 });
    const recovery = account.recover();
    await answer('/Person/7', body, status);
    // The recovery is awaited before the token is read, so the second value shows whether the
    // failure dropped it. Only the 401 does.
    expect([await recovery, auth.getAccessTokenId()]).toEqual([isRecovered, tokenId]);
  });

  it.each([
    ['both values', 'old', '42', true],
    ['no user', 'old', undefined, false],
    ['no token', undefined, '42', false],
  ])('of the former generation is taken over once: %s', async (_, id, userId, isTaken) => {
    if (id) localStorage.setItem(AccountManagerService.legacyPelionTokenIdStorageKey, id);
    if (userId) localStorage.setItem(AccountManagerService.legacyPelionTokenUserIdStorageKey, userId);
    await expect(account.loadStoredAuthToken()).resolves.toBe(isTaken);
    // The stored "42" has to come back as the number 42.
    expect(auth.getCurrentUserId()).toBe(isTaken ? 42 : null);

    // Without a held token the search reaches the old keys again. The first attempt set the flag
    // even when a value was absent, so this complete pair is ignored.
    auth.clear();
    localStorage.setItem(AccountManagerService.legacyPelionTokenIdStorageKey, 'x');
    localStorage.setItem(AccountManagerService.legacyPelionTokenUserIdStorageKey, '1');
    await expect(account.loadStoredAuthToken()).resolves.toBe(false);
  });
});

it.each([
  ['VANTRA_SMART_INTERNAL', 'isInternalUser isAlphaUser isBetaUser'],
  ['INTERNAL_USER', 'isInternalUser'],
  ['VANTRA_SMART_ALPHA', 'isAlphaUser isBetaUser'],
  ['VANTRA_SMART_BETA', 'isBetaUser'],
  ['HLC_ALPHA', 'isLoadCenterBetaUser'],
  ['vantra_smart_beta', ''],
])('the user role %s gives: %s', (name, predicates) => {
  account.populateRoleMappingsFromPersonModel({ ...ann, hcsRoleMappings: [role(name)] });
  // `filter` keeps this order, so the expected texts must list the names in it.
  const all = ['isInternalUser', 'isAlphaUser', 'isBetaUser', 'isLoadCenterBetaUser'] as const;
  expect(all.filter((predicate) => account[predicate]).join(' ')).toBe(predicates);
});

it('keeps the roles of a person whose details change', async () => {
  await signIn({ ...ann, hcsRoleMappings: [role('HLC_QA')] });
  const change = account.patchAttributes({ phone: '15551234567' });
  // The reply carries no roles; they are merged in from the person held before.
  await answer('/Person/7', { ...ann, phone: '15551234567' });
  expect(await change).toMatchObject({ phone: '15551234567', hcsRoleMappings: [role('HLC_QA')] });
});

it('waits for the verified address as often as was last asked for', async () => {
  auth.setToken({ id: 't0ken', userId: 7 });
  const waiting = account.waitForUserEmailVerification(2, 500);
  await answer('/Person/7', { ...ann, emailVerified: false });
  await vi.advanceTimersByTimeAsync(500);
  await answer('/Person/7', ann);
  await waiting;

  // Called without arguments, it reuses the 2 attempts 500 ms apart from above, and rejects with
  // the last unverified person itself.
  const again = expect(account.waitForUserEmailVerification()).rejects.toMatchObject({ emailVerified: false });
  await answer('/Person/7', { ...ann, emailVerified: false });
  await vi.advanceTimersByTimeAsync(500);
  await answer('/Person/7', { ...ann, emailVerified: false });
  await again;
});

it('deletes no account without consent', async () => {
  await expect(account.deletePerson(ann)).rejects.toThrow('Delete failed.');
  cloud.expectNone(() => true);
});

it.each([
  ['done, when the cloud no longer knows the token', 401, 'fulfilled'],
  ['failed, when the account is still there', 200, 'rejected'],
])('a deletion without an answer counts as %s', async (_, status, outcome) => {
  vi.spyOn(account, 'deleteAccountWarning').mockResolvedValue(true);
  const deletion = Promise.allSettled([account.deletePerson(ann)]);
  await vi.advanceTimersByTimeAsync(0);
  // Matching takes the DELETE off the list of open requests, so `answer` later finds just the
  // lookup at the same path. It is left unanswered on purpose.
  cloud.expectOne(({ method }) => method === 'DELETE');
  // Reaches the 30000 ms limit of the deletion call, after which the service looks the person up:
  // a 401 means gone, a found person means failure.
  await vi.advanceTimersByTimeAsync(30_000);
  await answer('/Person/7', { error: { statusCode: status } }, status);
  expect(await deletion).toMatchObject([{ status: outcome }]);
});
