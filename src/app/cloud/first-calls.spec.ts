/*
 * Tests the interceptor firstCalls, which answers a request with a reply that the page fetched
 * before the app ran, and repeats a request that stays without an answer. start builds an app with
 * or without such an early reply and returns the HTTP client and ask, whose result tells the early
 * reply from one of the mocked cloud. The tests cover when an early reply counts, when a call is
 * made again, and which calls are stored for the next start.
 */
import { HttpClient, HttpHeaders, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { CloudApiSettings } from './cloud-api-settings';
import { CloudAuth } from './cloud-auth';
import { FirstCalls, firstCalls, FirstReplies } from './first-calls';

const cloud = 'https://cloud.test';
const token = 'token of 7';
const switches = `${cloud}/api/Residences/1/iotSwitches`;
const filter = '{"include":"iotButtons"}';

/** The app, after index.html has asked for the switches. */
function start({ reply = Promise.resolve<unknown>(['early']), askedAt = Date.now(), early = true } = {}) {
  // The key holds the address and the headers without Authorization, as text, so even the order of
  // its members counts. The token is kept beside the map, once for the whole set of replies.
  const call = JSON.stringify({ url: switches, headers: { filter } });
  const replies: FirstReplies = { token, askedAt, replies: new Map([[call, reply]]) };
  if (early) vi.stubGlobal('firstReplies', replies);
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([firstCalls])), provideHttpClientTesting()],
  });
  CloudApiSettings.setBaseURL(cloud);
  TestBed.inject(CloudAuth).setToken({ id: token, userId: 7 });
  const [http, cloudSide] = [TestBed.inject(HttpClient), TestBed.inject(HttpTestingController)];
  /** The early reply, or "late" from the cloud itself. */
  const ask = async (url = switches, headers: Record<string, string> = { filter }, asker = token) => {
    const reply = firstValueFrom(http.get(url, { headers: new HttpHeaders({ ...headers, Authorization: asker }) }));
    // Gives the interceptor time to answer or to pass the call on; what has reached the mocked
    // cloud is then flushed. This needs real timers, so the tests with fake ones use http instead
    // of ask.
    await new Promise((resolve) => setTimeout(resolve));
    cloudSide.match(() => true).forEach((request) => request.flush(['late']));
    return reply;
  };
  return { http, ask };
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  localStorage.clear();
});

it('a call that the page has made already is answered by its reply, once', async () => {
  const { ask } = start();
  expect([await ask(), await ask()]).toEqual([['early'], ['late']]);
});

// Each row spoils one condition and leaves the others as they were: token, address, headers, reply
// or age.
it.each<[string, Parameters<typeof start>[0], Parameters<ReturnType<typeof start>['ask']>]>([
  ['another person', {}, [switches, { filter }, 'token of 8']],
  ['another cloud', {}, [switches.replace('cloud', 'dev')]],
  ['another filter', {}, [switches, {}]],
  ['a call that failed', { reply: Promise.resolve(undefined) }, []],
  ['a page that slept for a minute', { askedAt: Date.now() - 60_000 }, []],
])('%s gets an answer of its own', async (_, options, call) => {
  const { ask } = start(options);
  expect(await ask(...call)).toEqual(['late']);
});

describe('a call that got no answer for three seconds is made again', () => {
  const refusal = { status: 403, statusText: 'Forbidden' };

  // The events happen in the given order, after the repeat has gone out. The expected value is the
  // body of the answer that counts, or the status of a refusal.
  it.each<[string, unknown, ('first' | 'again' | 'refused' | 'lost' | 'lostAgain')[]]>([
    ['the first answer counts', ['first'], ['first']],
    ['whichever it comes to', ['again'], ['again']],
    ['also a refusal', 403, ['refused']],
    ['but not the end of the first connection', ['again'], ['lost', 'again']],
    ['nor that of the second one', ['first'], ['lostAgain', 'first']],
  ])('%s', async (_, expected, events) => {
    vi.useFakeTimers();
    let [answer, fail] = [(_: Response) => {}, (_: unknown) => {}];
    // Doesn't settle by itself: resolve and reject are kept in answer and fail, so that the events
    // decide how the repeat ends.
    const fetch = vi.fn(() => new Promise<Response>((...ends) => ([answer, fail] = ends)));
    vi.stubGlobal('fetch', fetch);
    const { http } = start({ early: false });
    const outcome = firstValueFrom(http.get(switches, { headers: { filter, Authorization: token } })).catch(
      ({ status }) => status,
    );
    const first = TestBed.inject(HttpTestingController).expectOne(switches);
    // Two seconds are below the limit of three and four are above it, so the repeat has to fall
    // into the second step.
    await vi.advanceTimersByTimeAsync(2000);
    expect(fetch).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(2000);
    // Out of its cache the browser would answer only after the first one.
    const options = { cache: 'no-store', headers: { filter, Authorization: token } };
    expect(fetch).toHaveBeenCalledExactlyOnceWith(switches, expect.objectContaining(options));
    const happen = {
      first: () => first.flush(['first']),
      again: () => answer(Response.json(['again'])),
      refused: () => answer(Response.json({}, refusal)),
      lost: () => first.error(new ProgressEvent('error')),
      lostAgain: () => fail(new TypeError('Failed to fetch')),
    };
    for (const event of events) {
      happen[event]();
      // Lets the promises of one event run out before the next one happens, or their order
      // wouldn't be tested.
      await vi.advanceTimersByTimeAsync(0);
    }
    expect(await outcome).toEqual(expected);
  });

  it('also when index.html has made it', async () => {
    vi.useFakeTimers();
    vi.stubGlobal('fetch', async () => Response.json(['again']));
    const { http } = start({ reply: new Promise(() => {}) });
    const answer = firstValueFrom(http.get(switches, { headers: { filter, Authorization: token } }));
    await vi.advanceTimersByTimeAsync(4000);
    expect(await answer).toEqual(['again']);
  });

  it('until the home is there, and at the next sign-in anew', async () => {
    vi.useFakeTimers();
    const fetch = vi.fn(() => new Promise<Response>(() => {}));
    vi.stubGlobal('fetch', fetch);
    const { http } = start({ early: false });
    TestBed.inject(FirstCalls).end();
    // The counts are a running total: none for the person whose home is there, then one for the
    // next token.
    for (const [asker, calls] of [
      [token, 0],
      ['token of 8', 1],
    ] as const) {
      http.get(switches, { headers: { Authorization: asker } }).subscribe();
      await vi.advanceTimersByTimeAsync(4000);
      expect(fetch).toHaveBeenCalledTimes(calls);
    }
  });

  it('not for the whole run when the home is never opened', async () => {
    vi.useFakeTimers();
    const fetch = vi.fn(() => new Promise<Response>(() => {}));
    vi.stubGlobal('fetch', fetch);
    const { http } = start({ early: false });
    // The second call starts after 34 seconds, 4 of the first round and 30 of pause, and isn't
    // repeated, so the total stays at one.
    for (const pause of [0, 30_000]) {
      await vi.advanceTimersByTimeAsync(pause);
      http.get(switches, { headers: { Authorization: token } }).subscribe();
      await vi.advanceTimersByTimeAsync(4000);
    }
    expect(fetch).toHaveBeenCalledTimes(1);
  });
});

it.each<[string, (http: HttpClient) => void]>([
  ['a change', (http) => void http.put(switches, {}, { headers: { Authorization: token } }).subscribe()],
  ['live news', () => TestBed.inject(FirstCalls).dropReplies()],
])('after %s nothing older counts', async (_, happen) => {
  // The early reply is there and would fit. ask also flushes the pending PUT, since it matches
  // whatever is open.
  const { http, ask } = start();
  happen(http);
  expect(await ask()).toEqual(['late']);
});

it('the next start repeats what this person asked this cloud for until the home was there', async () => {
  const { ask } = start();
  localStorage.setItem('cloudBaseUrl', cloud);
  // Stored although an early reply has answered it. The three calls after it are left out: one to
  // another cloud, one by another person and one made after end.
  await ask();
  await ask('https://dev.test/api/Person/7');
  await ask(`${cloud}/api/Person/8`, {}, 'token of 8');
  TestBed.inject(FirstCalls).end();
  await ask(`${cloud}/api/Person/7`);
  const call = JSON.stringify({ url: switches, headers: { filter } });
  expect(JSON.parse(localStorage.getItem('firstCalls')!)).toEqual({ personId: 7, cloud, calls: [call] });
});
