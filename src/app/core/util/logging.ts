import { untracked } from '@angular/core';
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

/** What was logged, before its secrets are masked. */
interface Entry {
  time: number;
  level: LevelFilter;
  tag: string;
  message: string;
  values: unknown[];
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
  private readonly waiting: Entry[] = [];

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
      const entry = { time: Date.now(), level, tag, message: String(message), values };
      if (this.isBurst(entry.time)) this.postpone(entry);
      else this.deliver(entry);
    } catch {
      // A value that can't even be read is not worth a failure in the code that logs it.
    }
  }

  private isBurst(time: number): boolean {
    if (this.waiting.length) return true;
    if (Math.abs(time - this.recent.since) >= burst.ms) this.recent = { since: time, lines: 0 };
    return ++this.recent.lines > burst.lines;
  }

  private postpone(entry: Entry): void {
    entry.values = entry.values.map(presentState);
    if (this.waiting.push(entry) === 1) setTimeout(() => this.deliverWaiting());
  }

  private deliverWaiting(): void {
    const end = performance.now() + taskShare;
    let count = 0;
    while (count < this.waiting.length && performance.now() < end) this.deliver(this.waiting[count++]);
    this.waiting.splice(0, count);
    if (this.waiting.length) setTimeout(() => this.deliverWaiting());
    else this.recent.lines = 0;
  }

  private deliver({ time, level, tag, message, values }: Entry): void {
    this.isDelivering = true;
    try {
      const [text, ...optionalParams] = maskSecrets([message, ...values]);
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

/** Records change in place; a line shows what they held when it was logged. What they hold is replaced whole. */
function presentState(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return [...value];
  return isLiveRecord(value) || Object.getPrototypeOf(value) === Object.prototype ? { ...value } : value;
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
    untracked(() => RxConsole.main.emit(level, this.tag, message, values));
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
