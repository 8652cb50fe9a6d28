import { setActiveConsumer } from '@angular/core/primitives/signals';
import { Observable, Subscription } from 'rxjs';
import { isLiveRecord } from './live-record';
import { maskSecrets } from './mask-secrets';

export enum LevelFilter {
  TRACE,
  DEBUG,
  INFO,
  WARN,
  ERROR,
  FATAL,
}

export interface LogEvent {
  level: LevelFilter;
  /** The time, the level, the logger's name and what it says. */
  message: string;
  /** The values given with the message, their secrets masked. */
  optionalParams: unknown[];
}

/** Switches for a logger that its owner lets others use; one can't log through it. */
export interface LoggerHandle {
  enabled: boolean;
  minLevel: LevelFilter;
}

interface Listener {
  minLevel(): LevelFilter;
  handle(event: LogEvent): void;
}

/** What lines of a burst have in common. */
interface LineHead {
  time: number;
  level: LevelFilter;
  tag: string;
  /** The message and its values. */
  length: number;
}

/** So many lines within so many ms go out at once. Those of a larger burst wait, so that it doesn't stop the page. */
const burst = { lines: 200, ms: 20 };
/** ms that waiting lines may take of one task */
const taskShare = 10;

/** The hub that every logger's events pass. */
export class RxConsole {
  static readonly main = new RxConsole();

  private readonly listeners = new Set<Listener>();
  private minLevel = LevelFilter.TRACE;
  private isDelivering = false;
  private recent = { since: 0, lines: 0 };
  /** For each line its head, its message and its values. A record a line would double what a burst costs its caller. */
  private readonly waiting: unknown[] = [];
  /** Alike lines share it, and with it the time, until the next ones go out. */
  private lastHead?: LineHead;

  /** The events at or above the level last configured. */
  readonly configured = new Observable<LogEvent>((subscriber) =>
    this.listen({ minLevel: () => this.minLevel, handle: (event) => subscriber.next(event) }),
  );

  /** Hands every event at or above the level to the handler until the subscription ends. */
  static enable(minLevel: LevelFilter, handle: (event: LogEvent) => void): Subscription {
    return RxConsole.main.listen({ minLevel: () => minLevel, handle });
  }

  configure(minLevel = LevelFilter.TRACE): Observable<LogEvent> {
    this.minLevel = minLevel;
    return this.configured;
  }

  takes(level: LevelFilter): boolean {
    for (const listener of this.listeners) if (level >= listener.minLevel()) return true;
    return false;
  }

  /** Never fails. What a handler logs itself is dropped, it would come back to the handler without end. */
  emit(level: LevelFilter, tag: string, message: unknown, values: unknown[]): void {
    if (this.isDelivering) return;
    try {
      const head = this.headOf(level, tag, values.length + 1);
      if (this.isBurst(head.time)) this.postpone(head, String(message), values);
      else this.deliver(head, [String(message), ...values]);
    } catch {
      // A value that can't even be read is not worth a failure in the code that logs it.
    }
  }

  private headOf(level: LevelFilter, tag: string, length: number): LineHead {
    const last = this.lastHead;
    const isAlike = last?.level === level && last.tag === tag && last.length === length;
    return isAlike ? last : { time: Date.now(), level, tag, length };
  }

  private isBurst(time: number): boolean {
    if (this.waiting.length) return true;
    if (Math.abs(time - this.recent.since) >= burst.ms) this.recent = { since: time, lines: 0 };
    return ++this.recent.lines > burst.lines;
  }

  private postpone(head: LineHead, message: string, values: unknown[]): void {
    for (let i = 0; i < values.length; i++) values[i] = presentState(values[i]);
    if (!this.waiting.length) setTimeout(() => this.deliverWaiting());
    this.waiting.push((this.lastHead = head), message);
    for (let i = 0; i < values.length; i++) this.waiting.push(values[i]);
  }

  private deliverWaiting(): void {
    this.lastHead = undefined;
    const end = performance.now() + taskShare;
    let count = 0;
    while (count < this.waiting.length && performance.now() < end) {
      const head = this.waiting[count++] as LineHead;
      this.deliver(head, this.waiting.slice(count, (count += head.length)));
    }
    this.waiting.splice(0, count);
    if (this.waiting.length) setTimeout(() => this.deliverWaiting());
    else this.recent.lines = 0;
  }

  private deliver({ time, level, tag }: LineHead, line: unknown[]): void {
    this.isDelivering = true;
    try {
      const [text, ...optionalParams] = maskSecrets(line);
      const start = `${new Date(time).toISOString()} ${LevelFilter[level]} ${tag}`;
      const event: LogEvent = { level, message: `${start}: ${text}`, optionalParams };
      for (const listener of this.listeners) if (level >= listener.minLevel()) handOver(listener, event);
    } catch {
      // As above: the line is left out.
    } finally {
      this.isDelivering = false;
    }
  }

  private listen(listener: Listener): Subscription {
    this.listeners.add(listener);
    return new Subscription(() => this.listeners.delete(listener));
  }
}

/** Live records change in place; a line shows what they held when it was logged. What they hold is replaced whole. */
function presentState(value: unknown): unknown {
  return typeof value === 'object' && value !== null && isLiveRecord(value) ? { ...value } : value;
}

function handOver(listener: Listener, event: LogEvent): void {
  try {
    listener.handle(event);
  } catch {
    // A broken output must stop neither the other outputs nor the code that logs.
  }
}

export class Logger implements LoggerHandle {
  enabled = true;
  minLevel = LevelFilter.TRACE;

  constructor(readonly tag: string) {}

  trace(message: unknown, ...values: unknown[]): void {
    this.write(LevelFilter.TRACE, message, values);
  }

  debug(message: unknown, ...values: unknown[]): void {
    this.write(LevelFilter.DEBUG, message, values);
  }

  info(message: unknown, ...values: unknown[]): void {
    this.write(LevelFilter.INFO, message, values);
  }

  log(message: unknown, ...values: unknown[]): void {
    this.write(LevelFilter.INFO, message, values);
  }

  warn(message: unknown, ...values: unknown[]): void {
    this.write(LevelFilter.WARN, message, values);
  }

  error(message: unknown, ...values: unknown[]): void {
    this.write(LevelFilter.ERROR, message, values);
  }

  fatal(message: unknown, ...values: unknown[]): void {
    this.write(LevelFilter.FATAL, message, values);
  }

  isLevelEnabled(level: LevelFilter): boolean {
    return this.enabled && level >= this.minLevel && RxConsole.main.takes(level);
  }

  toReadOnly(): LoggerHandle {
    return new LoggerSwitches(this);
  }

  /** Untracked: a view that logs a record doesn't depend on it. */
  private write(level: LevelFilter, message: unknown, values: unknown[]): void {
    if (!this.isLevelEnabled(level)) return;
    const reader = setActiveConsumer(null);
    RxConsole.main.emit(level, this.tag, message, values);
    setActiveConsumer(reader);
  }
}

class LoggerSwitches implements LoggerHandle {
  readonly #logger: Logger;

  constructor(logger: Logger) {
    this.#logger = logger;
  }

  get enabled(): boolean {
    return this.#logger.enabled;
  }

  set enabled(enabled: boolean) {
    this.#logger.enabled = enabled;
  }

  get minLevel(): LevelFilter {
    return this.#logger.minLevel;
  }

  set minLevel(level: LevelFilter) {
    this.#logger.minLevel = level;
  }
}

const loggers = new Map<string, Logger>();

/** The one logger of that name, a class's name by custom. */
export function getLoggerForName(name: string, options: { minLevel?: LevelFilter } = {}): Logger {
  let logger = loggers.get(name);
  if (!logger) loggers.set(name, (logger = new Logger(name)));
  if (options.minLevel !== undefined) logger.minLevel = options.minLevel;
  return logger;
}
