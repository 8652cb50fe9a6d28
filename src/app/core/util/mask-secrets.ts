/** Members whose values must not reach a log, however their names are capitalised. */
const SECRET_NAMES = [
  'password',
  'passphrase',
  'passwordHash',
  'accessToken',
  'access_token',
  'accessTokenId',
  'authorization',
  'authorizationCode',
  'registerKey',
  'registrationKey',
  'encryptionKey',
  'pin',
  'authCode',
];
const MASK = '***';
/** Larger values, such as a service given by mistake, are left out: reading all of them would stop the page. */
const MAX_OBJECTS = 20000;

const secretNames = new Set(SECRET_NAMES.map((name) => name.toLowerCase()));
const mayHoldSecret = new RegExp(`${SECRET_NAMES.join('|')}|ttl`, 'i');
const secretMember = jsonMember(SECRET_NAMES.join('|'));
const tokenId = jsonMember('id');
const secretParameter = /((?:access_token|tokenId|password|confirmation)=)[^&\s"'#\\]+/gi;

/** A member in JSON text, also in JSON text within JSON text, where each quote carries more backslashes. */
function jsonMember(name: string): RegExp {
  return new RegExp(
    String.raw`(?<!\\)(\\*")(${name})\1(\s*:\s*)(?:\1[^]*?(?:(?<!\\)\1|$)|\[[^\]]*\]?|[^\s,}\]]+)`,
    'gi',
  );
}

/** The value itself when it holds no secret, otherwise a copy with its secrets masked. */
export function maskSecrets(value: unknown): unknown {
  const seen = new Set<object>();
  const isUnsafe = holdsSecret(value, seen);
  if (seen.size > MAX_OBJECTS) return '[too large for the log]';
  return isUnsafe ? maskedCopy(value, new Map()) : value;
}

function holdsSecret(value: unknown, seen: Set<object>): boolean {
  if (typeof value === 'string') return maskText(value) !== value;
  if (!isReadable(value) || seen.has(value) || seen.size > MAX_OBJECTS) return false;
  seen.add(value);
  return membersOf(value).some(([name, member]) => isSecret(name, member, value) || holdsSecret(member, seen));
}

function maskedCopy(value: unknown, copies: Map<object, object>): unknown {
  if (typeof value === 'string') return maskText(value);
  if (!isReadable(value)) return value;
  const known = copies.get(value);
  if (known) return known;
  const copy: any = Array.isArray(value) ? [] : {};
  copies.set(value, copy);
  for (const [name, member] of membersOf(value)) {
    copy[name] = isSecret(name, member, value) ? MASK : maskedCopy(member, copies);
  }
  return copy;
}

function isReadable(value: unknown): value is object {
  const isOpaque = ArrayBuffer.isView(value) || (typeof Node !== 'undefined' && value instanceof Node);
  return typeof value === 'object' && value !== null && !isOpaque;
}

function membersOf(value: object): [string, unknown][] {
  if (value instanceof Map) return [...value].map(([name, member]) => [String(name), member]);
  const members = Object.entries(value);
  return value instanceof Error ? [['name', value.name], ['message', value.message], ...members] : members;
}

function isSecret(name: string, member: unknown, holder: any): boolean {
  if (member === undefined || member === null || member === '') return false;
  if (secretNames.has(name.toLowerCase())) return true;
  // A request header or form field is a record of its name and its value.
  if (name === 'value' && typeof holder.name === 'string') return secretNames.has(holder.name.toLowerCase());
  // The `id` of a sign-in record is the token itself.
  return name === 'id' && 'ttl' in holder && 'userId' in holder;
}

function maskText(text: string): string {
  if (!mayHoldSecret.test(text)) return text;
  const masked = text.replace(secretMember, `$1$2$1$3$1${MASK}$1`).replace(secretParameter, `$1${MASK}`);
  const isToken = /"ttl\\*"/.test(masked) && /"userId\\*"/.test(masked);
  return isToken ? masked.replace(tokenId, `$1$2$1$3$1${MASK}$1`) : masked;
}
