/** A failure with a code that callers tell it by, and the failure it was made from. */
export class TaggedError extends Error {
  override readonly name = 'TaggedError';

  constructor(
    readonly error: unknown,
    readonly code: string,
  ) {
    super(messageOf(error));
  }

  toJSON(): object {
    return errorRecord(this);
  }
}

/** What is worth writing down of an error; its own members would not show in JSON. */
export function errorRecord(error: Error): object {
  const { name, message, code, error: inner } = error as Error & { code?: unknown; error?: unknown };
  return { name, message, code, error: inner instanceof Error && inner !== error ? errorRecord(inner) : inner };
}

function messageOf(error: unknown): string {
  const message = (error as { message?: unknown } | null | undefined)?.message;
  return typeof message === 'string' ? message : String(error);
}

/** Tagging an error that has a code already wraps it again; the inner code stays readable under `error`. */
export function tagError(error: unknown, code: string): TaggedError {
  return new TaggedError(error, code);
}

/** A failure that callers tell by its code alone. */
export function codedError(code: string): TaggedError {
  return tagError(code, code);
}

export function throwTaggedError(error: unknown, code: string): never {
  throw tagError(error, code);
}

/** The same result; a failure is replaced by one that carries the code. */
export async function rejectWith<T>(promise: PromiseLike<T>, code: string): Promise<T> {
  try {
    return await promise;
  } catch (error) {
    throw tagError(error, code);
  }
}

/** The code that was attached to the error. The `code` members of the cloud's own errors don't count. */
export function getErrorCode(error: unknown): string | undefined;
export function getErrorCode<F>(error: unknown, fallback: F): string | F;
export function getErrorCode(error: unknown, fallback?: unknown): unknown {
  return error instanceof TaggedError ? error.code : fallback;
}

/** What a reply says of its refusal, whichever way it came. Without a reply it is empty. */
export function innerErrorOf(failure: unknown): { code?: unknown; message?: unknown } {
  type Reply = { error?: unknown; body?: unknown } | null | undefined;
  const { error, body } = (failure ?? {}) as NonNullable<Reply>;
  const bare = (statusOf(failure) ?? 0) >= 400 ? failure : undefined;
  const inner = error === undefined ? (body ?? bare) : error;
  const record = (typeof inner === 'string' ? optNiceTry(() => JSON.parse(inner) as unknown) : inner) as Reply;
  const told = typeof record?.error === 'string' ? record : (record?.error ?? record);
  // Where no reply came, it is the complaint of a library or of the phone.
  return told instanceof Error && told !== failure ? {} : (told ?? {});
}

/** What a person may read of a failure: what a reply of the cloud or a device says. All other words are for the log. */
export function errorText(failure: unknown): string {
  if (failure instanceof TaggedError) return errorText(failure.error);
  const { message, code } = innerErrorOf(failure);
  return [message, code].find((text): text is string => typeof text === 'string' && !!text) ?? '';
}

/** The HTTP status of a failed request. */
export function statusOf(error: unknown): number | undefined {
  const { status, statusCode } = (error ?? {}) as { status?: unknown; statusCode?: unknown };
  return [status, statusCode].find((value): value is number => Number.isInteger(value));
}

/** Whether the cloud said no. After any other failure the request may have been carried out. */
export function isRefusal(error: unknown): boolean {
  const status = statusOf(error) ?? 0;
  return status >= 400 && status < 500;
}

/** For deletions, and for the changes of many records at once: one that has gone already needs neither. */
export function ignoreGone(error: unknown): void {
  if (statusOf(error) !== 404) throw error;
}

/** In words for people: for a refusal that came as a successful reply, and for the app's own. */
export function refusal(message: string): Error {
  return Object.assign(new Error(message), { status: 400 });
}

export function assert(condition: unknown, message: string): asserts condition {
  if (!condition) throw new Error(message);
}

/** Settles with the value: resolved when the condition holds, rejected when it doesn't. */
export async function assertPromise<T>(condition: unknown, value?: T): Promise<T> {
  if (condition) return value as T;
  throw value === undefined ? 'assertion_failed' : value;
}

type Callable = (...args: never[]) => unknown;

/** Calls a function of the target, by itself or by name; the fallback when there is none or it throws. */
export function applySafe(
  target: unknown,
  functionOrName: Callable | string,
  args: readonly unknown[] = [],
  fallback?: unknown,
): unknown {
  return optNiceTry(() => {
    const fn =
      typeof functionOrName === 'string' ? (target as Record<string, Callable>)[functionOrName] : functionOrName;
    return Reflect.apply(fn, target, args);
  }, fallback);
}

export function optNiceTry<T>(fn: () => T): T | undefined;
export function optNiceTry<T, F>(fn: () => T, fallback: F): T | F;
export function optNiceTry(fn: () => unknown, fallback?: unknown): unknown {
  try {
    return fn();
  } catch {
    return fallback;
  }
}
