/*
 * Follows log lines from a logger through `RxConsole.main` and the masking of secrets to the
 * outputs: which levels pass, what a failing value or output does, how a burst is spread and what
 * is masked. Before each test an output at DEBUG starts to fill a fresh `events`, and it ends
 * after the test. The logger and the hub outlive a test, so a test that changes their switches
 * sets them back. Outside a burst lines go out synchronously, so `events` can be read right after
 * logging.
 */
import { HttpHeaders, HttpParams } from '@angular/common/http';
import { vi } from 'vitest';
import { liveRecord } from './live-record';
import { getLoggerForName, LevelFilter, LogEvent, RxConsole } from './logging';
import { jsonStringifySafe } from './values';

describe('logging', () => {
  const logger = getLoggerForName('LoggingSpec');
  let events: LogEvent[];
  let output: { unsubscribe(): void };
  beforeEach(() => {
    events = [];
    output = RxConsole.enable(LevelFilter.DEBUG, (event) => events.push(event));
  });
  afterEach(() => output.unsubscribe());

  it('passes what the output, the logger and its handle let through', () => {
    const handle = getLoggerForName('LoggingSpec').toReadOnly();
    logger.trace('below the output');
    logger.log('first');
    handle.minLevel = LevelFilter.ERROR;
    // WARN is 3 and the logger's minimum is now ERROR, 4, so the logger refuses although the
    // output at DEBUG would take it.
    expect(logger.isLevelEnabled(LevelFilter.WARN)).toBe(false);
    logger.warn('below the logger');
    handle.minLevel = LevelFilter.TRACE;
    handle.enabled = false;
    logger.fatal('switched off');
    // Left off, the switch would silence the later tests too, as the name gives them the same
    // logger.
    handle.enabled = true;
    logger.fatal('second', 3);
    expect(events).toEqual([
      { level: LevelFilter.INFO, message: expect.stringMatching(/INFO LoggingSpec: first$/), optionalParams: [] },
      { level: LevelFilter.FATAL, message: expect.stringMatching(/FATAL LoggingSpec: second$/), optionalParams: [3] },
    ]);
  });

  it('streams at the level last configured', () => {
    const seen: number[] = [];
    // The level is read again for each event, so this one subscription follows the later
    // `configure`: INFO (2) fails against WARN (3), then passes against INFO.
    const main = RxConsole.main.configure(LevelFilter.WARN).subscribe((event) => seen.push(event.level));
    logger.info('left out');
    RxConsole.main.configure(LevelFilter.INFO);
    logger.info('taken');
    RxConsole.main.configure();
    main.unsubscribe();
    expect(seen).toEqual([LevelFilter.INFO]);
  });

  it('never fails the code that logs, nor the other outputs', () => {
    const broken = RxConsole.enable(LevelFilter.TRACE, () => {
      // Arrives while `isDelivering` is set, so `emit` returns at once and `events` doesn't get
      // this line.
      logger.error('logged by an output');
      throw new Error('disk full');
    });
    // Enumerable, so the search for secrets reads the member and throws; `deliver` then leaves out
    // the whole line.
    const unreadable = Object.defineProperty({}, 'member', {
      enumerable: true,
      get: () => {
        throw new Error('gone');
      },
    });
    logger.info('unreadable', unreadable);
    logger.info('readable');
    broken.unsubscribe();
    expect(events.map((event) => event.message.split(': ')[1])).toEqual(['readable']);
  });

  it('spreads a burst over several tasks, in order and with the values of the moment', async () => {
    vi.useFakeTimers();
    const levels: unknown[] = [];
    const output = RxConsole.enable(LevelFilter.DEBUG, (event) => levels.push((event.optionalParams[0] as any).level));
    const lamp = liveRecord({ level: 0 });
    const sent = Array.from({ length: 1000 }, (_, level) => {
      // One record is changed in place 1000 times. A line sent at once is read before the next
      // change; a postponed one holds a plain copy, without which every waiting line would show
      // 999.
      logger.info('dimmed', Object.assign(lamp, { level }));
      return level;
    });
    expect(levels.length).toBeLessThan(sent.length);
    // Also runs the timers that `deliverWaiting` sets for the rest. The queue has to be empty
    // before the next test: while lines wait, new ones queue behind them, and `events[0]` would be
    // missing right after logging.
    await vi.runAllTimersAsync();
    expect(levels).toEqual(sent);
    output.unsubscribe();
    vi.useRealTimers();
  });

  /** What the log files show of an event, and all that a console lets one unfold. */
  const shown = ({ message, optionalParams }: LogEvent) =>
    [message, jsonStringifySafe(optionalParams), unfolded(optionalParams)].join(' ');
  // Includes members that aren't enumerable, such as the message and stack of an error, and the
  // entries of maps, forms and headers. The depth ends the walk through a cycle.
  const unfolded = (value: any, depth = 8): string => {
    if (typeof value !== 'object' || value === null) return String(value);
    const members = Object.getOwnPropertyNames(value).map((name) => [name, value[name]]);
    const parts = [...members, ...(value.entries?.() ?? [])].flat();
    return depth ? parts.map((part) => unfolded(part, depth - 1)).join(' ') : '';
  };

  const token = { id: 'SECRET', ttl: 1209600, userId: 7 };
  const cyclic: Record<string, unknown> = { password: 'SECRET' };
  cyclic['self'] = cyclic;
  const form = new FormData();
  form.append('password', 'SECRET');
  const link = 'https://x.org/a?access_token=SECRET&b=1';
  const twice = (value: object) => JSON.stringify({ body: JSON.stringify(value) });
  // A name counts by its ending, in upper or lower case: `PassWord`, `oldPassword` and the key
  // `wifi.passphrase` all match. In a list the element before decides, as in the pair of
  // `authCode` and its value.
  it.each<[string, unknown]>([
    ['a record', { email: 'me@x.org', PassWord: 'SECRET' }],
    ['a change of password', { oldPassword: 'SECRET', newPassword: 'SECRET', tokenId: 'SECRET' }],
    ['a live record', liveRecord({ wifi: { passphrase: 'SECRET' } })],
    ['a list in a record', { devices: [{ registerKey: 'SECRET' }] }],
    ['a cycle', cyclic],
    ['a record that shows itself otherwise', { toJSON: () => ({ pin: 'SECRET' }) }],
    ['the name of a member', { [link]: 200 }],
    ['an error', Object.assign(new Error('failed'), { error: { accessToken: 'SECRET' } })],
    ['an error message', new Error('{"pin":"SECRET"}')],
    ['the cause of an error', new Error('failed', { cause: token })],
    ['the stack of an error', Object.assign(new Error('failed'), { stack: `at ${link}` })],
    ['one of several errors', new AggregateError([new Error(link)])],
    ['a map', new Map([['authorization', 'SECRET']])],
    ['a set', new Set([token])],
    ['the state of an address', 'https://locks.example/authorize?client_id=1&state=7%3ASECRET%3A1&scope=x'],
    ['an answer to Google', { extras: { AUTHORIZATION_CODE: 'SECRET' } }],
    ['an address with that answer', 'https://google.example/return?AUTHORIZATION_CODE=SECRET'],
    ["a device's code challenge", { codeChallenge: 'SECRET' }],
    ['the scope of an event for Alexa', { scope: { type: 'BearerToken', token: 'SECRET' } }],
    ['that scope as JSON text', JSON.stringify({ scope: { type: 'BearerToken', token: 'SECRET' } })],
    ['a list of pairs', [['authCode', 'SECRET']]],
    ['a form', form],
    ["the browser's headers", new Headers({ Authorization: 'SECRET' })],
    ["the browser's query", new URLSearchParams({ access_token: 'SECRET' })],
    ["the framework's headers", new HttpHeaders().set('Authorization', 'SECRET')],
    ["the framework's query", new HttpParams().set('access_token', 'SECRET')],
    ['a change of a view model', { key: 'wifi.passphrase', value: 'SECRET', previousValue: 'SECRET' }],
    ['a sign-in record', token],
    ['a sign-in record as text', JSON.stringify({ reply: token })],
    ['JSON text', 'sent {"passphrase" : "a\\"SECRET", "ssid":"home"}'],
    ['JSON text behind a backslash', JSON.stringify({ password: 'a\\', pin: 'SECRET' })],
    ['JSON text whose secret is a record', JSON.stringify({ encryptionKey: { parts: [[1], 'SECRET'] } })],
    ['JSON text of a header', JSON.stringify({ name: 'Authorization', value: 'SECRET' })],
    ['JSON text of a pair', JSON.stringify([['pin', 'SECRET']])],
    ['JSON text within JSON text', twice({ authCode: 'a"SECRET\\', registrationKey: 'SECRET' })],
    ['JSON text that was cut', '{"password":"SECRET'],
    ['a record written by hand', "{ passwordHash: 'a, SECRET', 'pin': 'SECRET' }"],
    ['a header line', 'GET /api\nAuthorization: Bearer SECRET\nHost: x.org'],
    ['a sentence', 'joining with passphrase = my own SECRET'],
    ['an address', { url: link }],
    ['an address object', new URL(link)],
    ['an address within an address', `/login?next=${encodeURIComponent(link)}`],
    ['JSON text within an address', `/a?filter=${encodeURIComponent('{"pin":"SECRET"}')}`],
    ['a link that signs in', 'app://open?userId=7&accessToken=SECRET#authorizationCode=SECRET'],
    ['an invitation link', '/accept-invitation?invitationId=1&accessTokenId=SECRET'],
    ['a request for a new password', "POST /applyPassword?password=it'sSECRET&confirmation=SECRET&tokenId=SECRET"],
  ])('masks the secret in %s', (_, value) => {
    const before = unfolded(value);
    logger.debug(typeof value === 'string' ? value : 'value', value);
    expect(shown(events[0])).not.toContain('SECRET');
    // Rules out success by omission: a value replaced by "[too large for the log]" would show no
    // secret either.
    expect(shown(events[0])).toContain('***');
    expect(unfolded(value)).toBe(before);
  });

  // The text before a value announces a secret if it ends in a name and a colon, or is just the
  // name. So `pin` itself stays, and 7 stays because the text before it is no such name.
  it('masks a value that follows the name of a secret', () => {
    logger.debug('new password: ', 'SECRET');
    logger.debug('patchSafe()', 'pin', 'SECRET', 7);
    expect(events.map((event) => event.optionalParams)).toEqual([['***'], ['pin', '***', 7]]);
  });

  it('keeps what stands beside a secret', () => {
    // `key` keeps its list because "encryptionKey" is followed by a colon here, so it is a
    // member's name and not a value.
    const text = JSON.stringify({ pin: 1234, key: [1, 2], encryptionKey: [3, 4], password: 'x', ssid: 'home' });
    logger.debug(`GET ${link} failed`, { at: new Date(0), pin: 1 }, text);
    expect(events[0].message).toMatch(/GET https:\/\/x.org\/a\?access_token=\*\*\*&b=1 failed$/);
    // The record holds a secret, so it is copied, and the copy has the date as its `toJSON` gives
    // it.
    expect(events[0].optionalParams).toEqual([
      { at: '1970-01-01T00:00:00.000Z', pin: '***' },
      '{"pin":"***","key":[1,2],"encryptionKey":"***","password":"***","ssid":"home"}',
    ]);
  });

  it('leaves everything else as it is', () => {
    // Near misses: the password is empty, `id` has no `ttl` and `userId` beside it, and no colon
    // or equals sign follows the name in the note.
    const change = { key: 'name', value: 'Pin oak', id: 4, password: '', note: 'the password is wrong' };
    logger.debug('{"keypin":1}', change);
    expect(events[0].message).toContain('{"keypin":1}');
    // The same object, not an equal one: without a secret no copy is made.
    expect(events[0].optionalParams[0]).toBe(change);
  });
});
