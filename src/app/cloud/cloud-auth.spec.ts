/*
 * Checks how the access token is written to a store, read back and cleared, and which stores the
 * injector hands out. A CloudAuth loads its token when it is made, so several tests write through
 * one and make a second over the same memory store to see what was kept. Each test starts with an
 * empty memory store; the last ones use the real cookies and local storage.
 */
import { TestBed } from '@angular/core/testing';
import { CloudLocalStorage } from '../core/storage/cloud-local-storage';
import { CloudStorage } from '../core/storage/cloud-storage';
import { fake } from '../core/util/fake.testing';
import { CloudAccessToken } from './cloud-access-token';
import { CloudApiModule, CloudDataStorage, CloudTokenStorage } from './cloud-api.module';
import { CloudAuth } from './cloud-auth';
import { CloudCookieStorage } from './cloud-cookie-storage';

class MemoryStorage extends CloudStorage {
  readonly values = new Map<string, unknown>();
  readonly expiries: unknown[] = [];

  override get(key: string): unknown {
    return this.values.get(key);
  }

  override set(key: string, value: unknown, expires?: Date): void {
    // Refuses one member in the middle of the save, so that the members after it show whether the
    // loop goes on.
    if (key.endsWith('$created')) throw new Error('full');
    this.values.set(key, value);
    // Reached only by writes that succeeded.
    this.expiries.push(expires);
  }

  override remove(key: string): void {
    this.values.delete(key);
  }
}

const token = { id: 't0ken', ttl: 60, userId: 7, user: { id: 7 } as any };
let storage: MemoryStorage;
beforeEach(() => {
  storage = new MemoryStorage();
  // Each save logs the refused member, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});

it('keeps the token member by member; one that cannot be written does not stop the others', () => {
  new CloudAuth(storage).setToken(token);
  // The refused member is missing, while ttl and rememberMe, which are written after it, are
  // there. A null is stored as the text 'null'.
  expect(Object.fromEntries(storage.values)).toEqual({
    $HarlundCloud$id: 't0ken',
    $HarlundCloud$user: '{"id":7}',
    $HarlundCloud$userId: 7,
    $HarlundCloud$ttl: 60,
    $HarlundCloud$rememberMe: 'null',
  });
  const restored = new CloudAuth(storage);
  // This store gives text back unparsed, so the user stays JSON text in the token until
  // getCurrentUserData parses it.
  expect(restored.getToken()).toEqual({ ...new CloudAccessToken(token), user: '{"id":7}' });
  expect(restored.getCurrentUserData()).toEqual({ id: 7 });
});

// Only a remembered login with a lifetime above zero gets an end: 60 seconds from a clock at 0 is
// 60,000 ms. null counts as 0, and NaN is not above 0.
it.each([
  ['a remembered login', { rememberMe: true, ttl: 60 }, new Date(60_000)],
  ['a login that is not remembered', { rememberMe: false, ttl: 60 }, undefined],
  ['no lifetime', { rememberMe: true, ttl: null }, undefined],
  ['an unreadable lifetime', { rememberMe: true, ttl: NaN }, undefined],
])('with %s the stored token ends at %s', (_, fields, end) => {
  vi.useFakeTimers({ now: 0 });
  new CloudAuth(storage).setToken({ ...token, ...fields });
  expect(new Set(storage.expiries)).toEqual(new Set([end]));
  vi.useRealTimers();
});

it('gives ids the type that the cloud gives them, whatever a link or the storage made of them', () => {
  const auth = new CloudAuth(storage);
  auth.setToken({ id: 12345 as any, userId: '7' as any });
  expect([auth.getAccessTokenId(), auth.getCurrentUserId()]).toEqual(['12345', 7]);
  // Goes past setToken, so this checks the conversion on loading.
  storage.values.set('$HarlundCloud$id', 678);
  expect(new CloudAuth(storage).getAccessTokenId()).toBe('678');
});

it('replaces members that are given, also by null, and leaves nothing behind when cleared', () => {
  const auth = new CloudAuth(storage);
  auth.setToken({ ...token, rememberMe: true, principal: 'x' } as any);
  // A new CloudAccessToken has null for whatever it wasn't given, so ttl, user and rememberMe are
  // overwritten too.
  auth.setToken(new CloudAccessToken({ id: 'other', userId: 8 }));
  expect(auth.getToken()).toMatchObject({ id: 'other', userId: 8, ttl: null, user: null, rememberMe: null });
  // The token holds this extra member, but saving skips it. Put there by hand, it shows that clear
  // goes by the members held, not by the list of stored ones.
  storage.values.set('$HarlundCloud$principal', 'x');
  auth.clear();
  expect([auth.getToken(), storage.values.size]).toEqual([new CloudAccessToken(), 0]);
});

it('a browser tab whose sign-in has ended leaves the one that another tab has stored since', () => {
  const [former, later] = [new CloudAuth(storage), new CloudAuth(storage)];
  former.setToken(token);
  // This one was made while the store was empty and holds no id, so the token stored by the other
  // stays.
  later.clear();
  later.setToken({ ...token, id: 'new' });
  former.clear();
  expect([former.getAccessTokenId(), new CloudAuth(storage).getAccessTokenId()]).toEqual([null, 'new']);
});

it('binds token and data to one given store, and to cookies and local storage otherwise', () => {
  const bound = () => [TestBed.inject(CloudTokenStorage), TestBed.inject(CloudDataStorage)];
  expect(bound()).toEqual([TestBed.inject(CloudCookieStorage), TestBed.inject(CloudLocalStorage)]);
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: MemoryStorage, useValue: fake<MemoryStorage>(storage) },
      CloudApiModule.forRoot(MemoryStorage),
    ],
  });
  expect(bound().every((store) => store === storage)).toBe(true);
});

describe.each([
  ['cookies', CloudCookieStorage],
  ['local storage', CloudLocalStorage],
])('%s', (_, Store) => {
  // The first text has signs that separate or escape cookies, so it comes back whole only if it is
  // encoded.
  it.each([
    ['text', 'a; b=c, ü%', 'a; b=c, ü%'],
    ['a number', 7, 7],
    ['a record as JSON text', '{"name":"x;y"}', { name: 'x;y' }],
    ['an empty value', 'null', null],
  ])('give back %s', (_kind, value, read) => {
    new Store().set('$a$key', value);
    // A new instance each time, so the value has to come from the browser and not from the object.
    expect(new Store().get('$a$key')).toEqual(read);
    new Store().remove('$a$key');
    expect(new Store().get('$a$key')).toBeNull();
  });
});

it('reads cookies of older versions and drops expired ones', () => {
  document.cookie = 'old=%7B%22a%22:1%7D; path=/';
  expect(new CloudCookieStorage().get('old')).toEqual({ a: 1 });
  // This end lies in the past, so the browser drops the cookie at once.
  new CloudCookieStorage().set('old', 'x', new Date(0));
  expect(new CloudCookieStorage().get('old')).toBeNull();
});
