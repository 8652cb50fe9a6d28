/*
 * Drives the real-time service and its connection, subscription managers and bound tables through
 * a fake socket, so that a test plays the cloud. Most tests start from `startReady()`, which opens
 * the service and lets the first socket report ready; the others use `start()` and walk through
 * the opening by hand. The sockets that the factory makes are collected in order, so `sockets[1]`
 * is the one that replaced the first. Timers are faked, which lets timeouts of seconds or minutes
 * pass at once.
 */
import { TestBed } from '@angular/core/testing';
import { CloudAuth } from '../../cloud/cloud-auth';
import { fake } from '../../core/util/fake.testing';
import { PivotMap, StringPivotMap } from '../../core/util/pivot-map';
import { HardbRealTime } from './hardb-real-time';
import { HardbSocketConnection, SocketFactory } from './hardb-socket-connection';
import { ModelId } from './real-time-message';
import { RealTimeMessageFactory } from './real-time-message.factory';

/** A socket whose cloud side is played by the test. */
class FakeSocket {
  /**
   * Uses the numbers of the WebSocket standard: 0 connecting, 1 open, 3 closed.
   */
  readyState = 0;
  /**
   * Undefined means that `close` was never called; a call without arguments leaves [undefined,
   * undefined].
   */
  closedWith?: [code?: number, reason?: string];
  readonly sent: any[] = [];
  /**
   * Holds one listener a type: a second one for the same type would replace the first.
   */
  private readonly listeners = new Map<string, (event: unknown) => void>();

  addEventListener = (type: string, listener: (event: unknown) => void) => this.listeners.set(type, listener);
  removeEventListener = (type: string) => this.listeners.delete(type);
  dispatch = (type: string, event: unknown = {}) => this.listeners.get(type)?.(event);

  /**
   * Throws while connecting, as a browser's socket does, so a frame that is sent too early makes
   * itself known.
   */
  send(text: string): void {
    if (this.readyState === 0) throw new Error('still connecting');
    this.sent.push(JSON.parse(text));
  }

  /**
   * No close event follows by itself; a test that needs one dispatches it.
   */
  close(code?: number, reason?: string): void {
    this.readyState = 3;
    this.closedWith = [code, reason];
  }

  open(): void {
    this.readyState = 1;
    this.dispatch('open');
  }

  receive(frame: unknown): void {
    this.dispatch('message', { data: JSON.stringify(frame) });
  }

  becomeReady(): void {
    this.open();
    this.dispatch('message', RealTimeMessageFactory.createReadyEventSocketMessage());
  }

  save(modelId: ModelId, data: unknown, modelName = 'IotSwitch'): void {
    const message = RealTimeMessageFactory.createRealTimeSaveNotificationSocketMessage(modelName, modelId, data);
    this.dispatch('message', message);
  }

  delete(modelId: ModelId): void {
    this.receive({
      type: 'notification',
      notification: { event: 'deleted', modelName: 'IotSwitch', modelId, data: {} },
    });
  }

  /**
   * The token frame has no type, so it never shows up here.
   */
  framesOf = (type: string) => this.sent.filter((frame) => frame.type === type).map((frame) => frame.subscription);
}

const token = { id: 't1', userId: 1 };

/**
 * Only wires things up: no socket exists until the service is told to open.
 */
function start() {
  const sockets: FakeSocket[] = [];
  const auth = { getToken: () => token };
  const newSocket = () => {
    sockets.push(new FakeSocket());
    return sockets.at(-1)!;
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: SocketFactory, useValue: fake<SocketFactory>(newSocket) },
      { provide: CloudAuth, useValue: auth },
    ],
  });
  const realTime = TestBed.inject(HardbRealTime);
  return { auth, realTime, connection: realTime.connection, sockets, switches: realTime.forModelName('IotSwitch') };
}

/**
 * The order matters: `open()` creates the socket, which then has to become ready before the
 * promise can be awaited.
 */
async function startReady() {
  const app = start();
  const opening = app.realTime.open();
  app.sockets[0].becomeReady();
  await opening;
  return { ...app, socket: app.sockets[0] };
}

beforeEach(() => {
  vi.useFakeTimers();
  // Both settings are static and outlive a test, and one test empties the address, so they are set
  // anew each time.
  HardbRealTime.setSocketURL('http://localhost/socket');
  HardbSocketConnection.heartbeatTimeoutDuration = 1_200_000;
});
afterEach(() => vi.useRealTimers());

describe('opening', () => {
  it('sends the token once on open and is alive after the ready status', async () => {
    const { realTime, connection, sockets } = start();
    const opening = realTime.open();
    sockets[0].open();
    // An open socket isn't enough; the connection counts as alive only after the ready status.
    expect(connection.isAlive()).toBe(false);
    sockets[0].receive({ type: 'status', status: 'ready' });
    await opening;
    expect(sockets[0].sent).toEqual([{ token }]);
    expect(await realTime.open()).toBe('alive');
    expect(sockets).toHaveLength(1);
  });

  it('waits 30 seconds for the ready status, then leaves the socket to the next open', async () => {
    const { realTime, sockets } = start();
    // The rejection is caught right away, because it happens while the clock is being advanced and
    // would otherwise count as unhandled.
    const failure = realTime.open().catch((error) => error);
    sockets[0].open();
    await vi.advanceTimersByTimeAsync(30000);
    expect((await failure).name).toBe('TimeoutError');
    expect(sockets[0].closedWith).toBeUndefined();
    realTime.open().catch(() => {});
    // The next `open()` finds the connection not alive and makes a new socket, which closes this
    // one without code or reason.
    expect(sockets[0].closedWith).toEqual([undefined, undefined]);
  });

  it('rejects without an address', async () => {
    HardbRealTime.setSocketURL('');
    const { realTime, sockets } = start();
    await expect(realTime.open()).rejects.toThrow();
    expect(sockets).toHaveLength(0);
  });

  it('serves overlapping calls with the last socket and closes the others', async () => {
    const { realTime, sockets } = start();
    // Each call replaces the socket of the one before. All three promises wait on the same ready
    // stream, so the ready status of the third socket settles them all.
    const openings = [realTime.open(), realTime.open(), realTime.open()];
    // The open event of a socket that was replaced must not send the token.
    sockets[0].open();
    sockets[2].becomeReady();
    await Promise.all(openings);
    expect(sockets.map(({ closedWith }) => !!closedWith)).toEqual([true, true, false]);
    expect(sockets[0].sent).toEqual([]);
  });

  it('authenticates anew on a new socket after a challenge', async () => {
    const { realTime, connection, sockets, socket } = await startReady();
    socket.receive({ type: 'challenge' });
    expect(connection.isAlive()).toBe(false);
    const reopening = realTime.open();
    sockets[1].becomeReady();
    await reopening;
    expect(socket.closedWith).toBeDefined();
    expect(sockets[1].sent).toEqual([{ token }]);
  });
});

describe('pause and lock', () => {
  it('pause closes an open socket and leaves a connecting one', async () => {
    const { realTime, sockets } = start();
    realTime.open().catch(() => {});
    realTime.pause();
    expect(sockets[0].closedWith).toBeUndefined();
    // Now open but not ready yet, which is enough for `pause()` to close it.
    sockets[0].open();
    realTime.pause();
    expect(sockets[0].closedWith).toEqual([4002, 'pause']);
  });

  it('a sign-out also closes a connecting socket and keeps it closed until unlocked', async () => {
    const { realTime, sockets } = start();
    realTime.open().catch(() => {});
    realTime.pauseAndLock();
    expect(sockets[0].closedWith).toEqual([4002, 'pause']);
    // While locked, `resume()` answers without making a socket, so the count stays at one.
    expect(await realTime.resume()).toBe('resume_disabled');
    expect(sockets).toHaveLength(1);
    // This socket never becomes ready here, so the promise is left to itself and its failure
    // ignored.
    realTime.resumeAndUnlock().catch(() => {});
    expect(sockets).toHaveLength(2);
  });
});

describe('a socket that fails', () => {
  it.each([
    ['an unreadable frame closes it', (socket: FakeSocket) => socket.dispatch('message', { data: 'no JSON' }), 4001],
    ['a message without text closes it', (socket: FakeSocket) => socket.dispatch('message', {}), 4001],
    ['the text "null" is dropped', (socket: FakeSocket) => socket.dispatch('message', { data: 'null' }), undefined],
    [
      'an error with a long text closes it',
      (socket: FakeSocket) => socket.dispatch('error', new Error('ü'.repeat(500))),
      4001,
    ],
  ])('%s', async (_, act, code) => {
    const { socket } = await startReady();
    act(socket);
    expect(socket.closedWith?.[0]).toBe(code);
    // The standard allows a close reason of 123 bytes in UTF-8. The 500 letters "ü" take 1000
    // bytes, so the text must be cut by bytes and not by characters. The dropped "null" has no
    // reason, which encodes to length 0.
    expect(new TextEncoder().encode(socket.closedWith?.[1]).length).toBeLessThanOrEqual(123);
  });

  it('is given up after 20 silent minutes, counted from the last frame', async () => {
    const { socket } = await startReady();
    // One second short of the limit of 1,200,000 ms. The frame that follows restarts the count
    // whatever its type, so the next 1,199,000 ms pass as well and only the last 1000 ms reach the
    // limit.
    await vi.advanceTimersByTimeAsync(1_199_000);
    socket.receive({ type: 'anything' });
    await vi.advanceTimersByTimeAsync(1_199_000);
    expect(socket.closedWith).toBeUndefined();
    await vi.advanceTimersByTimeAsync(1000);
    expect(socket.closedWith).toEqual([4001, 'heartbeatTimeout']);
  });

  it('leaves no timer behind that would close the next one', async () => {
    const { realTime, sockets, socket } = await startReady();
    // The two waits add up to 2,000,000 ms, beyond the limit for a timer left over from the first
    // socket, while the second socket has been silent for only 1,000,000 ms.
    await vi.advanceTimersByTimeAsync(1_000_000);
    socket.dispatch('close');
    const reopening = realTime.open();
    sockets[1].becomeReady();
    await reopening;
    await vi.advanceTimersByTimeAsync(1_000_000);
    expect(sockets[1].closedWith).toBeUndefined();
  });
});

describe('subscriptions', () => {
  it('tell the cloud about the first and the last subscriber only', async () => {
    const { switches, socket } = await startReady();
    const [first, second] = [{}, {}];
    // The same subscriber counts once however often it opens, and '12' and 12 mean the same
    // record.
    switches.forId('12').open(first).open(first);
    // Closing a subscriber that never opened changes nothing, and `second` still holds the record
    // after `first` has left.
    switches.forId(12).open(second).close({}).close(first);
    expect(socket.framesOf('subscribe')).toEqual([{ modelName: 'IotSwitch', modelId: 12 }]);
    expect(socket.framesOf('unsubscribe')).toEqual([]);
    switches.forId(12).close(second);
    expect(socket.framesOf('unsubscribe')).toEqual([{ modelName: 'IotSwitch', modelId: 12 }]);
  });

  it('survive a lost connection and a socket that is still connecting', async () => {
    const { realTime, switches, sockets, socket } = await startReady();
    switches.forId(1).open('page');
    // Opened and closed again, so id 2 must be missing from what the new socket is told.
    switches.forId(2).open('page').close('page');
    socket.readyState = 3;
    socket.dispatch('close');
    const reopening = realTime.open();
    // Nothing can be sent to a connecting socket, so this subscription has to wait. Id 4 comes
    // after the open event but before the ready status; both must reach the cloud exactly once.
    switches.forId(3).open('page');
    sockets[1].open();
    switches.forId(4).open('page');
    sockets[1].receive({ type: 'status', status: 'ready' });
    await reopening;
    expect(sockets[1].framesOf('subscribe').map(({ modelId }) => modelId)).toEqual([1, 3, 4]);
  });

  it("tell the next person nothing that comes over the former one's socket", async () => {
    const { auth, switches, socket } = await startReady();
    const table = new PivotMap();
    switches.bindMap(table);
    // The socket was opened with the token of person 1. Now that person 2 is signed in, its
    // updates no longer count.
    auth.getToken = () => ({ id: 't2', userId: 2 });
    socket.save(12, { name: 'Lamp' });
    expect(table.values()).toEqual([]);
  });

  it('watch() gives the updates of its record and ends with it', async () => {
    const { switches, socket } = await startReady();
    const seen: unknown[] = [];
    switches
      .forId(12)
      .watch()
      .subscribe({ next: (update) => seen.push(update), complete: () => seen.push('end') });
    // Of these five, one gets through: 13 is another record, a text is no record, the deletion
    // ends the stream, and the last save comes after that end. The id 99 in the data gives way to
    // the 12 of the notification.
    socket.save(13, { power: 'ON' });
    socket.save(12, { id: 99, power: 'ON' });
    socket.save(12, 'no record');
    socket.delete(12);
    socket.save(12, { power: 'OFF' });
    expect(seen).toEqual([{ id: 12, power: 'ON' }, 'end']);
    // The end of the stream also gives back the subscription that `watch()` took.
    expect(switches.forId(12).getSubscriberCount()).toBe(0);
  });
});

describe('a bound table', () => {
  it('merges what is saved, inserts new rows and drops deleted ones', async () => {
    const { switches, socket } = await startReady();
    const table = new PivotMap<{ id: number; name?: string; power?: string }>();
    switches.bindMap(table);
    // Row 1 must keep its name when only the power is saved, row 2 is deleted, row 3 is new, and
    // the null saved for 4 must not create a row.
    table.upsertMany([{ id: 1, name: 'Lamp', power: 'OFF' }, { id: 2 }]);
    socket.save(1, { power: 'ON' });
    socket.save(3, { power: 'ON' });
    socket.save(4, null);
    socket.delete(2);
    expect(table.values()).toEqual([
      { id: 1, name: 'Lamp', power: 'ON' },
      { id: 3, power: 'ON' },
    ]);
  });

  it('keeps ids of digits as texts where the model has text ids', async () => {
    const { realTime, socket } = await startReady();
    const table = new StringPivotMap<{ id: string; name: string }>();
    const panels = realTime.forModelName('ResidentialBreakerPanel');
    panels.bindMap(table);
    // As a number this id would become 42 and lose its leading zeros, and so name another record.
    panels.forId('0042').open('page');
    socket.save('0042', { name: 'Cellar' }, 'ResidentialBreakerPanel');
    expect(socket.framesOf('subscribe')).toEqual([{ modelName: 'ResidentialBreakerPanel', modelId: '0042' }]);
    expect(table.get('0042')).toEqual({ id: '0042', name: 'Cellar' });
  });
});

it('refuses what is no model of the cloud', () => {
  const { realTime } = start();
  expect(() => realTime.forModelName('Nonsense')).toThrow('UNKNOWN_TYPE');
  expect(() => realTime.forModel({} as any)).toThrow('INVALID_INSTANCE');
});
