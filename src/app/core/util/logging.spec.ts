import { vi } from 'vitest';
import { getLoggerForName, LevelFilter, LogEvent, RxConsole } from './logging';
import { liveRecord } from './live-record';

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
    expect(logger.isLevelEnabled(LevelFilter.WARN)).toBe(false);
    logger.warn('below the logger');
    handle.minLevel = LevelFilter.TRACE;
    handle.enabled = false;
    logger.fatal('switched off');
    handle.enabled = true;
    logger.fatal('second', 3);
    expect(events).toEqual([
      { level: LevelFilter.INFO, message: expect.stringMatching(/INFO LoggingSpec: first$/), optionalParams: [] },
      { level: LevelFilter.FATAL, message: expect.stringMatching(/FATAL LoggingSpec: second$/), optionalParams: [3] },
    ]);
  });

  it('streams at the level last configured', () => {
    const seen: number[] = [];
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
      logger.error('logged by an output');
      throw new Error('disk full');
    });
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
      logger.info('dimmed', Object.assign(lamp, { level }));
      return level;
    });
    expect(levels.length).toBeLessThan(sent.length);
    await vi.runAllTimersAsync();
    expect(levels).toEqual(sent);
    output.unsubscribe();
    vi.useRealTimers();
  });

  const token = { id: 'SECRET', ttl: 1209600, userId: 7 };
  const cyclic: Record<string, unknown> = { password: 'SECRET' };
  cyclic['self'] = cyclic;
  it.each<[string, unknown]>([
    ['a record', { email: 'me@x.org', PassWord: 'SECRET' }],
    ['a live record', liveRecord({ wifi: { passphrase: 'SECRET' } })],
    ['a list in a record', { devices: [{ registerKey: 'SECRET' }] }],
    ['a cycle', cyclic],
    ['an error', Object.assign(new Error('failed'), { error: { accessToken: 'SECRET' } })],
    ['an error message', new Error('{"pin":"SECRET"}')],
    ['a map', new Map([['authorization', 'SECRET']])],
    ['a request header', { headers: [{ name: 'Authorization', value: 'SECRET' }] }],
    ['a sign-in record', token],
    ['a sign-in record as text', JSON.stringify({ reply: token })],
    ['JSON text', 'sent {"passphrase" : "a\\"SECRET", "ssid":"home"}'],
    ['JSON text within JSON text', JSON.stringify({ body: JSON.stringify({ authCode: 'a"SECRET' }) })],
    ['JSON text that was cut', '{"password":"SECRET'],
    ['an address', { url: 'https://x.org/a?access_token=SECRET&b=1' }],
    ['an invitation link', '/accept-invitation?invitationId=1&accessTokenId=SECRET'],
    ['a request for a new password', 'POST /applyPassword?password=SECRET&confirmation=SECRET&tokenId=SECRET'],
  ])('masks the secret in %s', (_, value) => {
    const before = JSON.stringify(value === cyclic ? cyclic['password'] : value);
    logger.debug(typeof value === 'string' ? value : 'value', value);
    const [event] = events;
    const shown = event.optionalParams.map((param) =>
      param instanceof Error
        ? param.message
        : JSON.stringify(value === cyclic ? { ...(param as object), self: 0 } : param),
    );
    expect(event.message + shown).not.toContain('SECRET');
    expect(event.message + shown).toContain('***');
    expect(JSON.stringify(value === cyclic ? cyclic['password'] : value)).toBe(before);
  });

  it('leaves everything else as it is', () => {
    const change = { key: 'name', value: 'Pin oak', id: 4, password: '', note: 'the password is wrong' };
    logger.debug('{"keypin":1}', change);
    expect(events[0].message).toContain('{"keypin":1}');
    expect(events[0].optionalParams[0]).toBe(change);
  });
});
