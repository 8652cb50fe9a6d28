import { errorRecord, optNiceTry } from './errors';

/** A text of at least one character; a blank counts. */
export function isPopulatedString(value: unknown): value is string {
  return typeof value === 'string' && value.length > 0;
}

/** The whole number that a number or a text denotes; a text counts only when all of it is a number. */
export function parseIntSafe(value: unknown, radix?: number): number | undefined;
export function parseIntSafe<F>(value: unknown, radix: number | undefined, fallback: F): number | F;
export function parseIntSafe(value: unknown, radix = 10, fallback?: unknown): unknown {
  if (typeof value === 'number') return Number.isFinite(value) ? Math.trunc(value) : fallback;
  if (typeof value !== 'string') return fallback;
  if (radix === 10) return parseIntSafe(parseFloatSafe(value), radix, fallback);
  const digits = value.trim().replace(/^[+-]/, '');
  const isNumber = digits !== '' && [...digits].every((digit) => !Number.isNaN(parseInt(digit, radix)));
  return isNumber ? parseInt(value, radix) : fallback;
}

/** The id of a record as the address of a page has it; 0, which no record has, for anything else. */
export const idFromAddress = (text: unknown): number => parseIntSafe(text, 10, 0);

export function parseFloatSafe(value: unknown): number | undefined {
  const isNumber =
    typeof value === 'number' || (typeof value === 'string' && /^\s*[+-]?(\d+\.?\d*|\.\d+)\s*$/.test(value));
  return isNumber && Number.isFinite(Number(value)) ? Number(value) : undefined;
}

export function optInteger(value: unknown): number | undefined;
export function optInteger<F>(value: unknown, fallback: F): number | F;
export function optInteger(value: unknown, fallback?: unknown): unknown {
  return Number.isInteger(value) ? value : fallback;
}

export function optString(value: unknown): string;
export function optString<F>(value: unknown, fallback: F): string | F;
export function optString(value: unknown, fallback: unknown = ''): unknown {
  return typeof value === 'string' ? value : fallback;
}

/** The value, or the fallback for null and nothing. */
export function optDefined<T, F>(value: T, fallback: F): NonNullable<T> | F {
  return value ?? fallback;
}

/** The value when it is a record, neither null nor a list; by default a new empty record. */
export function optObject<T>(value: T, fallback: object = {}): any {
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? value : fallback;
}

type Replacer = (this: unknown, key: string, value: unknown) => unknown;

/** JSON text of anything: cycles, errors, functions and big numbers included. Never throws. */
export function jsonStringifySafe(value: unknown, replacer?: Replacer | null, indent?: string | number): string {
  // The records on the way from the root to the present member, as written and as given.
  const path: { written: unknown; given: unknown }[] = [];
  function replace(this: unknown, key: string, member: unknown): unknown {
    const given = replacer ? replacer.call(this, key, member) : member;
    if (typeof given === 'bigint') return String(given);
    if (typeof given !== 'object' || given === null) return given;
    while (path.length && path.at(-1)!.written !== this) path.pop();
    if (path.some((step) => step.given === given)) return '[Circular]';
    const written = given instanceof Error ? errorRecord(given) : given;
    path.push({ written, given });
    return written;
  }
  return optNiceTry(() => JSON.stringify(value, replace, indent) ?? 'null', '"[unreadable]"');
}

/** Whether two JSON values say the same, however their members are ordered. A missing one says the same as null. */
export function isSameValue(a: unknown, b: unknown): boolean {
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return (a ?? null) === (b ?? null);
  const [one, other] = [a, b] as Record<string, unknown>[];
  const names = new Set([...Object.keys(a), ...Object.keys(b)]);
  return Array.isArray(a) === Array.isArray(b) && [...names].every((name) => isSameValue(one[name], other[name]));
}

/** A text unchanged, anything else as JSON text. */
export function optJsonStringifySafe(value: unknown): string {
  return typeof value === 'string' ? value : jsonStringifySafe(value);
}

/** What a JSON text denotes. Other texts and values come back unchanged. */
export function jsonParseSafe(value: unknown): any {
  return typeof value === 'string' ? optNiceTry(() => JSON.parse(value), value) : value;
}

/** The value at the first of the dotted paths that holds one. */
export function firstAvailableProperty(object: unknown, paths: readonly string[]): unknown {
  const memberOf = (holder: unknown, name: string) => (holder as Record<string, unknown> | null | undefined)?.[name];
  const values = paths.map((path) => path.split('.').reduce(memberOf, object));
  return values.find((value) => value !== undefined && value !== null);
}

type Enumeration = Readonly<Record<string, string | number>>;

/** Makes a function that gives its argument back when the enumeration has it, else the fallback. */
export function createEnumSanitizer<E extends Enumeration, F>(enumeration: E, fallback: F) {
  // A numeric enumeration also maps its numbers back to names; those names are no values of it.
  const names = Object.keys(enumeration).filter((name) => Number.isNaN(Number(name)));
  const values = new Set<unknown>(names.map((name) => enumeration[name]));
  return (value: unknown): E[keyof E] | F => (values.has(value) ? (value as E[keyof E]) : fallback);
}

export function sanitizeEnumValue<E extends Enumeration, F>(
  enumeration: E,
  value: unknown,
  fallback: F,
): E[keyof E] | F {
  return createEnumSanitizer(enumeration, fallback)(value);
}

/** The next settings over the previous ones over the defaults. */
export function combinedConfig<T extends object>(
  defaults: T,
  next?: Partial<T> | null,
  previous?: Partial<T> | null,
): T {
  return { ...defaults, ...previous, ...next };
}
