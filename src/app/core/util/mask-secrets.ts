/** How the names of members end whose values must not reach a log, however they are capitalised. */
const NAME =
  '(?:password|passwordHash|passphrase|access_?token|deviceToken|tokenId|authorization|authorization_?code|authCode|code_?challenge|' +
  'regKey|registerKey|registrationKey|encryptionKey|(?<![a-z])pin)';
const MASK = '***';
/** Larger values, such as a service given by mistake, are left out: reading all of them would stop the page. */
const MAX_OBJECTS = 20000;

const secretName = new RegExp(`${NAME}$`, 'i');
/** A text that is the name of a secret or ends in "name:". What follows it in a list is the secret. */
const announcement = new RegExp(String.raw`^[\w.-]*${NAME}$|${NAME}\s*[:=]\s*$`, 'i');
const mayHoldSecret = new RegExp(`${NAME}|ttl|%|state=|BearerToken`, 'i');
const secretMember = quotedMember(NAME);
const tokenId = quotedMember('(?<=")id');
const bearerToken = quotedMember('(?<=")token');
const sessionKey = quotedMember('(?<=")key');
/** In an address a value ends where the next begins. Elsewhere only the end of the line is sure to end it. */
const unquotedSecret = new RegExp(
  String.raw`([?&#](?:\w*(?:${NAME}|confirmation)|state)=)[^&\s"#\\]*|(${NAME}\s*[:=]\s*)\S.*`,
  'gi',
);

/** A member in JSON text, also in JSON text within JSON text, where each quote carries more backslashes. */
function quotedMember(name: string): RegExp {
  // Name and value may also be two members of a record, or a pair.
  const start = String.raw`(${name}(\\*)(["'])(?:,\s*\2"value\2")?\s*(?::|(?<=\[\2"\w+\2"),)\s*)`;
  // A backslash of the value itself is written with twice as many as a quote, and two more.
  const text = String.raw`\2\3[^]*?(?<!\\)(?:\2\2\\\\)*\2\3`;
  // A value whose end isn't plain to see takes the rest along.
  return new RegExp(String.raw`${start}(?:${text}|\[[\d\s,]*\]|[\w.+-]+|[^]+)`, 'gi');
}

type Readable = Record<string, unknown>;

/** What was given to a logger: each value itself when it holds no secret, otherwise a copy with its secrets masked. */
export function maskSecrets(values: unknown[]): unknown[] {
  return values.map((value, index) => {
    if (isSecret(String(index), value, values)) return MASK;
    const seen = new Set<object>();
    const isUnsafe = holdsSecret(value, seen);
    if (seen.size > MAX_OBJECTS) return '[too large for the log]';
    return isUnsafe ? maskedCopy(value, new Map()) : value;
  });
}

/** Looks at both what JSON makes of the value and what a console shows of it. */
function holdsSecret(value: unknown, seen: Set<object>): boolean {
  if (typeof value === 'string') return maskText(value) !== value;
  if (!isReadable(value) || seen.has(value) || seen.size > MAX_OBJECTS) return false;
  seen.add(value);
  const isUnsafe = ([name, member]: [string, unknown]) =>
    isSecret(name, member, value) || holdsSecret(name, seen) || holdsSecret(member, seen);
  return holdsSecret(jsonFormOf(value), seen) || membersOf(value).some(isUnsafe);
}

function maskedCopy(given: unknown, copies: Map<unknown, object>): unknown {
  const value = isReadable(given) ? jsonFormOf(given) : given;
  if (typeof value === 'string') return maskText(value);
  if (!isReadable(value)) return value;
  const known = copies.get(given);
  if (known) return known;
  const copy = (Array.isArray(value) ? [] : {}) as Readable;
  copies.set(given, copy);
  for (const [name, member] of membersOf(value)) {
    copy[maskText(name)] = isSecret(name, member, value) ? MASK : maskedCopy(member, copies);
  }
  return copy;
}

function isReadable(value: unknown): value is Readable {
  const isOpaque = ArrayBuffer.isView(value) || (typeof Node !== 'undefined' && value instanceof Node);
  return typeof value === 'object' && value !== null && !isOpaque;
}

function jsonFormOf(value: Readable): unknown {
  return typeof value.toJSON === 'function' ? value.toJSON() : value;
}

function membersOf(value: Readable): [string, unknown][] {
  if (value instanceof Set) return Object.entries([...value]);
  // Maps, and the browser's forms, headers and queries.
  if (!Array.isArray(value) && typeof value.entries === 'function') {
    return [...value.entries()].map(([name, member]) => [String(name), member]);
  }
  if (!(value instanceof Error)) return Object.entries(value);
  return ['name', 'message', ...Object.getOwnPropertyNames(value)].map((name) => [name, value[name]]);
}

function isSecret(name: string, member: unknown, holder: Readable | unknown[]): boolean {
  if (member === undefined || member === null || member === '') return false;
  const matches = (pattern: RegExp, text: unknown) => typeof text === 'string' && pattern.test(text);
  if (Array.isArray(holder)) return matches(announcement, holder[Number(name) - 1]);
  // A request header, a parameter or a change is a record of a name and a value.
  if (name === 'value' || name === 'previousValue') {
    return [holder.name, holder.param, holder.key].some((text) => matches(secretName, text));
  }
  // The scope of an event for Alexa.
  if (name === 'token' && holder.type === 'BearerToken') return true;
  // The body that hands a device its session key.
  if (name === 'key') return matches(/^AES_/, holder.type);
  // The `id` of a sign-in record is the token itself.
  return name === 'id' ? 'ttl' in holder && 'userId' in holder : secretName.test(name);
}

function maskText(text: string): string {
  if (!mayHoldSecret.test(text)) return text;
  const quotedMask = `$1$2$3${MASK}$2$3`;
  let masked = text.replace(secretMember, quotedMask).replace(unquotedSecret, `$1$2${MASK}`);
  if (/"ttl\\*"/.test(masked) && /"userId\\*"/.test(masked)) masked = masked.replace(tokenId, quotedMask);
  if (masked.includes('BearerToken')) masked = masked.replace(bearerToken, quotedMask);
  if (/"encryptionKey\\*"(?!:)/.test(masked)) masked = masked.replace(sessionKey, quotedMask);
  // An address may carry another one, or JSON text, in escaped form.
  const unescaped = masked.replace(/%[2-7][\da-f]/gi, decodeURIComponent);
  const inner = unescaped === masked ? unescaped : maskText(unescaped);
  return inner === unescaped ? masked : inner;
}
