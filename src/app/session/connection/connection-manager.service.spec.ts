/*
 * Tests how the connection manager turns network events, cloud probes and the state of the socket
 * into a raw and a smoothed connection state. The surroundings are simulated by `world`: a test
 * flips its flags, moves the fake clock on and looks at what was emitted, probed or called.
 * start() builds the manager on these fakes, subscribes to both states before initialize() so that
 * no early event is missed, and lets one second pass. The link tests leave the manager out and
 * feed ConnectionStateContext directly, and the last test covers the news of a return that pages
 * listen for.
 */
import { HttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Network } from '@capacitor/network';
import { defer, of, Subject, throwError } from 'rxjs';
import { CloudApiErrorHandler } from '../../cloud/errors';
import { ConnectionReturn } from '../../core/connection-return';
import { AppPlatform } from '../../core/platform/app-platform';
import { fake } from '../../core/util/fake.testing';
import { AccountManagerService } from '../account/account-manager.service';
import { AppSessionService } from '../app-session.service';
import { HardbRealTime } from '../real-time/hardb-real-time';
import { AppSessionStateEvent } from '../tables/session-tables';
import { ConnectionManagerService, ConnectionState } from './connection-manager.service';
import { ConnectionStateContext } from './connection-state-context';

const up: ConnectionState = { internet: true, hcs: true };
const cloudDown: ConnectionState = { internet: true, hcs: false };
const allDown: ConnectionState = { internet: false, hcs: false };

/**
 * The async variant also lets promises settle between timers, which probes and status checks need
 * in order to finish.
 */
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

let world: { internet: boolean; cloud: boolean; socket: boolean; probes: number };
let realTime: { setResumeEnabled: any; resume: any; pause: any; connection: { isAlive(): boolean } };
let account: { isLoggedIn: boolean; attemptRealTimeKickStart: any };
let running: ConnectionManagerService | undefined;
const onAppBootstrap = new Subject<AppSessionStateEvent>();

async function start() {
  const http = {
    // Deferred, so that a probe is counted and looks at the world when it is subscribed to, not
    // when the request is built.
    get: () =>
      defer(() => {
        world.probes++;
        return world.internet && world.cloud ? of('1.0.0') : throwError(() => new Error('unreachable'));
      }),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpClient, useValue: http },
      { provide: AccountManagerService, useValue: fake<AccountManagerService>(account) },
      { provide: AppSessionService, useValue: fake<AppSessionService>({ onAppBootstrap }) },
      { provide: HardbRealTime, useValue: realTime },
    ],
  });
  // Remembered outside as well, so that afterEach can stop the manager even when the test fails.
  const manager = (running = TestBed.inject(ConnectionManagerService));
  const raw: ConnectionState[] = [];
  const smoothed: ConnectionState[] = [];
  manager.onCoarseConnectionChange.subscribe((state) => raw.push(state));
  manager.onConnectionChange.subscribe((state) => smoothed.push(state));
  await manager.initialize();
  await seconds(1);
  return { manager, raw, smoothed };
}

beforeEach(async () => {
  // The plugin loads its web implementation on first use; this gets that done before the clock is
  // faked.
  await Network.getStatus();
  vi.useFakeTimers();
  world = { internet: true, cloud: true, socket: true, probes: 0 };
  const connection = { isAlive: () => world.socket };
  realTime = { setResumeEnabled: vi.fn(), resume: vi.fn(async () => {}), pause: vi.fn(), connection };
  // A kick-start revives the socket, so a manager that works properly asks once for each cut and
  // not at every check.
  account = { isLoggedIn: true, attemptRealTimeKickStart: vi.fn(async () => (world.socket = true)) };
  vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => world.internet);
});
afterEach(async () => {
  // Comes before the real clock returns, so that the manager's timers are cleared on the fake
  // clock that they were set on. The link tests start no manager, hence the optional call.
  await running?.reset();
  running = undefined;
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('reports a lost cloud at once in the raw state, after 20 seconds in the smoothed one, and its return at once', async () => {
  const { manager, raw, smoothed } = await start();
  world.cloud = false;
  // A reachable cloud is probed every ten seconds, so within 12 the loss has been seen at least
  // once, but the smoothed state still holds.
  await seconds(12);
  expect(manager.coarseConnection).toEqual(cloudDown);
  expect(manager.isConnected).toBe(true);
  // Now 37 seconds after the cut: even if the first failure came only at 10, the 20 seconds are
  // over, and probes two seconds apart have given more than five failures.
  await seconds(25);
  expect(manager.connection).toEqual(cloudDown);
  // Gives the first argument when only the cloud is lost, the second when the internet is, and
  // null when neither is.
  expect(manager.returnDisconnectionValueBasedOnType('cloud', 'internet')).toBe('cloud');
  world.cloud = true;
  await seconds(5);
  expect(manager.returnDisconnectionValueBasedOnType('cloud', 'internet')).toBeNull();
  expect(raw.slice(-2)).toEqual([cloudDown, up]);
  expect(smoothed).toEqual([cloudDown, up]);
});

it('never tells of a cloud without internet', async () => {
  const { manager, raw, smoothed } = await start();
  world.internet = false;
  window.dispatchEvent(new Event('offline'));
  // No time has passed since the event, so the raw state must follow it at once and take the cloud
  // down along with the internet.
  expect(manager.coarseConnection).toEqual(allDown);
  await seconds(60);
  expect(manager.returnDisconnectionValueBasedOnType('cloud', 'internet')).toBe('internet');
  expect([...raw, ...smoothed]).not.toContainEqual({ internet: false, hcs: true });
  // Internet without cloud could only appear here if a status check begun before the event were
  // allowed to overrule it.
  expect(raw, 'an older look at the network counts').not.toContainEqual(cloudDown);
  expect(raw.at(-1)).toEqual(allDown);
});

it('probes a reachable cloud every ten seconds and an unreachable one every two', async () => {
  await start();
  await seconds(100);
  expect(world.probes).toBe(10);
  world.cloud = false;
  // Lets the last slow interval run out, so that the count afterwards covers the fast rhythm
  // alone: 20 seconds at one probe every two make 10.
  await seconds(10);
  world.probes = 0;
  await seconds(20);
  expect(world.probes).toBe(10);
});

it('stays silent while disabled and locks the socket meanwhile', async () => {
  const { manager, raw } = await start();
  await manager.disable();
  expect(realTime.setResumeEnabled).toHaveBeenLastCalledWith(false);
  expect(realTime.pause).toHaveBeenCalled();
  await seconds(10); // a probe that was under way
  const [events, probes] = [raw.length, world.probes];
  world.internet = false;
  window.dispatchEvent(new Event('offline'));
  // Initializing must not start a disabled manager: neither events nor probes may increase in the
  // minute that follows.
  await manager.initialize();
  await seconds(60);
  expect([raw.length, world.probes]).toEqual([events, probes]);

  await manager.enable();
  expect(realTime.setResumeEnabled).toHaveBeenLastCalledWith(true);
  expect(realTime.resume).toHaveBeenCalledTimes(1);
  await seconds(5);
  // The internet went away while the manager was disabled; enabling it has to find that out by
  // itself, as the event has passed.
  expect(raw.at(-1)).toEqual(allDown);
  // Enabling twice is harmless: the socket is not resumed a second time.
  await manager.enable();
  expect(realTime.resume).toHaveBeenCalledTimes(1);
});

it('reopens a socket that a short cut has closed, for the signed-in person only', async () => {
  await start();
  await seconds(30);
  expect(account.attemptRealTimeKickStart).not.toHaveBeenCalled();
  world.socket = false;
  await seconds(30);
  expect(account.attemptRealTimeKickStart).toHaveBeenCalledTimes(1);
  // Closes the socket and signs the person out together, so the count has to stay at one.
  world.socket = account.isLoggedIn = false;
  await seconds(30);
  expect(account.attemptRealTimeKickStart).toHaveBeenCalledTimes(1);
});

it('a phone on a cable has internet, though its kind of connection is unknown', async () => {
  const { manager } = await start();
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
  // Pins down the premise: the plugin reports a connection of unknown kind, so the check has to go
  // by `connected` and not by the type.
  expect(await Network.getStatus()).toEqual({ connected: true, connectionType: 'unknown' });
  expect(await manager.forceCheckInternetConnection()).toBe(true);
  world.internet = false;
  expect(await manager.forceCheckInternetConnection()).toBe(false);
});

// A link is lost only with at least five failures in a row and 20 seconds since the first of them.
// With the first at second 1, a fifth at 20.9 is 19.9 seconds later and too early, while one at 21
// is exactly enough. A single success ends the run, so a failure at 24 after a success at 5 is the
// first of a new one.
describe('a link', () => {
  /** Observations as [second, connected], then the smoothed state. */
  it.each<[string, [number, boolean][], boolean]>([
    [
      'is not lost before the fifth failure',
      [
        [1, false],
        [20, false],
        [40, false],
        [60, false],
      ],
      true,
    ],
    [
      'is not lost before 20 seconds',
      [
        [1, false],
        [2, false],
        [3, false],
        [4, false],
        [20.9, false],
      ],
      true,
    ],
    [
      'is lost with both',
      [
        [1, false],
        [2, false],
        [3, false],
        [4, false],
        [21, false],
      ],
      false,
    ],
    [
      'begins anew after one success',
      [
        [1, false],
        [2, false],
        [3, false],
        [4, false],
        [5, true],
        [24, false],
      ],
      true,
    ],
    [
      'comes back with one success',
      [
        [1, false],
        [2, false],
        [3, false],
        [4, false],
        [21, false],
        [22, true],
      ],
      true,
    ],
  ])('%s', async (_, observations, expected) => {
    const link = new ConnectionStateContext();
    let now = 0;
    for (const [second, connected] of observations) {
      // The table gives absolute seconds, so only the difference to the previous observation is
      // waited for.
      await seconds(second - now);
      now = second;
      link.queueChange('test', connected);
      expect(link.connectedRaw).toBe(connected);
    }
    expect(link.connected).toBe(expected);
  });

  // The third argument is the time of the observation. An equal time is refused just like an
  // earlier one, so a slow probe can't undo newer knowledge.
  it('ignores an observation that is not newer than the last one', () => {
    const link = new ConnectionStateContext();
    link.queueChange('new', true, 1000);
    link.queueChange('same time', false, 1000);
    link.queueChange('late probe', false, 999);
    expect(link.connectedRaw).toBe(true);
  });
});

it('tells of the return after a gap that only a request has noticed, but rarely of a request that never gets an answer', async () => {
  await start();
  const errors = TestBed.inject(CloudApiErrorHandler);
  let returns = 0;
  TestBed.inject(ConnectionReturn).subscribe(() => {
    returns++;
    // Plays a page that repeats its request on each return and again gets no answer, which could
    // go round forever.
    errors.reportSilence();
  });
  await seconds(60);
  expect(returns).toBe(0);
  errors.reportSilence();
  await seconds(0.1); // in which a page draws its failure notice, which listens for the return
  expect(returns).toBe(0);
  await seconds(0.9);
  expect(returns).toBe(1);
  await seconds(60);
  // A return within a second of each silence would make about 60 in this minute, so the repeats
  // have to be spaced out.
  expect(returns).toBeLessThan(9);
});
