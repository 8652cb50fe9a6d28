/*
 * Checks the pure helpers for errors, JSON, numbers, versions, lists, patterns and addresses by
 * comparing what they return with fixed expectations. Most cases are tables whose rows hold the
 * input and the expected result, and the row's values are put into the test's name. No state
 * passes from one test to another, so rows can be added or moved freely. Where a helper is handed
 * straight to `map`, it also receives the index and the whole list as further arguments.
 */
import { HarlundDomain, HarlundDomainUtility } from './domains';
import { assertPromise, errorText, getErrorCode, refusal, rejectWith, statusOf, tagError, TaggedError } from './errors';
import { isHttpStatusCodeLikeProperty, isHttpSuccessEntry } from './http-like';
import { sortItemsById } from './lists';
import { RelativeSort, SignalStrength, SignalStrengthLevel } from './numbers';
import { parseSemanticVersion, Semver } from './semver';
import { emailPattern, phonePattern, toQueryString } from './text';
import * as values from './values';

describe('errors', () => {
  it('carry the code that was attached last and what they wrap', async () => {
    const inner = tagError('no answer', 'PING');
    const outer: TaggedError = await rejectWith(Promise.reject(inner), 'JOIN').catch((error) => error);
    expect([getErrorCode(outer), getErrorCode(outer.error), outer.message]).toEqual(['JOIN', 'PING', 'no answer']);
    // JSON.stringify passes over members that aren't enumerable, so the code and the wrapped error
    // must be enumerable to reach a log. Other members may appear beside them, as toMatchObject
    // ignores what it isn't told of.
    expect(JSON.parse(JSON.stringify(outer))).toMatchObject({
      code: 'JOIN',
      error: { code: 'PING', error: 'no answer' },
    });
  });

  // A plain record's `code` isn't taken for one that tagError attached, while statusOf does read
  // its `statusCode`.
  it('have no code when only the cloud gave them one', () => {
    expect(getErrorCode({ code: 'LOGIN_FAILED', statusCode: 401 })).toBeUndefined();
    expect(statusOf({ code: 'LOGIN_FAILED', statusCode: 401 })).toBe(401);
    expect(statusOf('Server error')).toBeUndefined();
  });

  // Each row holds a label, the failure and the words to show. A sentence wins over a code: the
  // body with both ERR_SSID and "No such network" yields the latter, and BUSY appears only for
  // lack of a sentence. Over Wi-Fi the body arrives as JSON text and has to be parsed first.
  it.each<[string, unknown, string]>([
    ["the cloud's refusal", { statusCode: 422, name: 'Error', message: 'No such room' }, 'No such room'],
    [
      'one that went past the cloud client',
      { status: 404, message: 'Http failure', error: { error: { message: 'Gone' } } },
      'Gone',
    ],
    ["a device's refusal by Bluetooth", tagError({ code: 500, body: { error: { code: 'BUSY' } } }, 'JOIN'), 'BUSY'],
    [
      "a device's that has both",
      { status: 400, body: { error: 'ERR_SSID', message: 'No such network' } },
      'No such network',
    ],
    ['the same over Wi-Fi', { status: 500, error: '{"error":{"code":"BUSY"}}' }, 'BUSY'],
    ["the app's own", refusal('The panel is offline'), 'The panel is offline'],
    ['a reply without words', { status: 502, message: 'Http failure', error: '<html>' }, ''],
    ['a request without a reply', { status: 0, error: new Error('unexpected end of stream') }, ''],
    ["a plugin's complaint", { error: 'write', message: 'socket_closed' }, ''],
    ["a library's", tagError(new Error('Timeout has occurred'), 'JOIN'), ''],
    ['a fault of the app', new TypeError('Cannot read properties of undefined'), ''],
    ['no answer of the cloud', 'Server error', ''],
  ])('tell people of %s', (_, failure, text) => expect(errorText(failure)).toBe(text));

  // The first argument is the condition. The second settles the promise either way, so a rejection
  // carries the bare value and no Error.
  it('settle with the given value', async () => {
    await expect(assertPromise(1, 'value')).resolves.toBe('value');
    await expect(assertPromise(0, 'value')).rejects.toBe('value');
    await expect(assertPromise(0)).rejects.toBe('assertion_failed');
  });
});

// Decimal texts must be numbers as a whole, so "12abc" falls back where plain parseInt would give
// 12. To other bases each character is checked: "ff" is 15 × 16 + 15 = 255, but the "g" of "g1" is
// no digit to the base 16.
it.each<[unknown, number, number | string]>([
  ['12', 10, 12],
  [' -7 ', 10, -7],
  [12.9, 10, 12],
  ['ff', 16, 255],
  ['12abc', 10, 'none'],
  ['null', 10, 'none'],
  ['', 10, 'none'],
  [NaN, 10, 'none'],
  [null, 10, 'none'],
  ['g1', 16, 'none'],
])('the whole number in %j to the base %i is %s', (value, radix, expected) => {
  expect(values.parseIntSafe(value, radix, 'none')).toBe(expected);
});

describe('JSON', () => {
  it('is made of anything', () => {
    // The same record twice side by side is no cycle. Only ancestors stay on the path that
    // jsonStringifySafe keeps: `first` is dropped from it before `second` is visited, whereas the
    // root is still there when `self` is reached.
    const shared = { a: 1 };
    const cyclic: Record<string, unknown> = { first: shared, second: shared };
    cyclic['self'] = cyclic;
    expect(values.jsonStringifySafe(cyclic)).toBe('{"first":{"a":1},"second":{"a":1},"self":"[Circular]"}');
    expect(values.jsonStringifySafe(undefined)).toBe('null');
    expect(values.jsonStringifySafe(() => 1)).toBe('null');
    // JSON.stringify throws on a bigint, so the replacer has to turn it into text beforehand.
    expect(values.jsonStringifySafe({ big: 5n })).toBe('{"big":"5"}');
    // The name and message of an Error aren't enumerable members of its own; without the
    // conversion to a record this would come out as {}.
    expect(JSON.parse(values.jsonStringifySafe([new TypeError('bad')]))).toEqual([
      { name: 'TypeError', message: 'bad' },
    ]);
    expect(values.optJsonStringifySafe('{"a":1}')).toBe('{"a":1}');
  });

  it('is read where it is JSON; everything else comes back as it is', () => {
    const record = {};
    expect(['{"a":1}', 'Lamp', '', 5, record].map(values.jsonParseSafe)).toEqual([{ a: 1 }, 'Lamp', '', 5, record]);
  });
});

// A numeric enumeration also holds its names as values for the way back, so "WEAK" would pass a
// check against Object.values. "3" fails because the set compares without converting.
it('only values of an enumeration pass its sanitizer', () => {
  const level = values.createEnumSanitizer(SignalStrengthLevel, 'other');
  expect([3, 'WEAK', '3', 9, null].map(level)).toEqual([3, 'other', 'other', 'other', 'other']);
});

it('the first available property is found by dotted paths, on anything', () => {
  // `a` is null and `x` is missing, so both are passed over; 0 is a value and ends the search.
  expect(values.firstAvailableProperty({ a: null, b: { c: 0 } }, ['a', 'x.y', 'b.c'])).toBe(0);
  expect([null, undefined, 'text'].map((from) => values.firstAvailableProperty(from, ['a.b']))).toEqual(
    Array(3).fill(undefined),
  );
});

// 77 belongs to no item and leaves no gap. Ids compare as numbers; as texts 10 would come before
// 9.
it('items follow the listed ids, the others by rising id', () => {
  const items = [{ id: 10 }, { id: 9 }, { id: 2 }, { id: 1 }];
  expect(sortItemsById(items, [2, 77, 10]).map((item) => item.id)).toEqual([2, 10, 1, 9]);
  expect(sortItemsById(items).map((item) => item.id)).toEqual([1, 2, 9, 10]);
});

it.each([
  ['1.0.1.73', '1.0.1.74', -1],
  ['1.10', '1.9.9', 1],
  ['2', 'v2.0.0', 0],
  ['', '1.0.0', NaN],
  ['1.0.0', 'none', NaN],
])('version "%s" against "%s": %d', (a, b, expected) => {
  // One signed number stands for three answers: -1 expects true, false, false and 0 expects false,
  // false, true. NaN expects false three times, since a version that can't be read is neither
  // older, newer nor equal.
  expect([Semver.lt(a, b), Semver.gt(a, b), Semver.gte(a, b, false)]).toEqual([
    expected < 0,
    expected > 0,
    expected >= 0,
  ]);
});

it('versions are shown in three parts, or in all that they have', () => {
  expect(['fw 1.2-rc', '1.0.1.73', '', null].map(parseSemanticVersion)).toEqual(['1.2.0', '1.0.1.73', '', '']);
});

// Strengths below zero are read on another scale than the rest: -40 ranks with 100 and -95 with 0.
// -250 lies outside both and has no level.
it.each([
  [100, SignalStrengthLevel.VERY_STRONG],
  [59, SignalStrengthLevel.WEAK],
  [0, SignalStrengthLevel.VERY_POOR],
  [-40, SignalStrengthLevel.VERY_STRONG],
  [-95, SignalStrengthLevel.VERY_POOR],
  [-250, undefined],
  [undefined, undefined],
])('signal strength %s has level %s', (strength, level) => expect(SignalStrength.getLevel(strength)).toBe(level));

it('a signal strength lies between its bounds, in either order', () => {
  // Each row is a value and two bounds. -70 between -100 and -35 is 30 / 65, thus 46 percent, and
  // -200 is held at 0. Equal bounds would divide by zero; 100 is expected instead.
  const translated = [
    [-35, -100, -35],
    [-200, -100, -35],
    [-70, -35, -100],
    [5, 5, 5],
  ].map(([v, a, b]) => SignalStrength.translate(v, a, b));
  expect(translated).toEqual([100, 0, 46, 100]);
  // 5 is as far from 0 as from 10; the tie goes to the lower step.
  expect(RelativeSort.snapValue(5, [0, 10, 20])).toBe(0);
});

it.each([
  ['me+x@mail.example.org', true],
  ['me@example', false],
  ['me@@example.org', false],
  ['m e@example.org', false],
  ['me@example..org', false],
])('e-mail address %s: %s', (text, expected) => expect(emailPattern().test(text)).toBe(expected));

// The first number has 11 digits. The next two have 6 and 16, one too few and one too many.
it.each([
  ['+1 (555) 010-9999', true],
  ['123456', false],
  ['1234567890123456', false],
  ['555 call me', false],
])('phone number %s: %s', (text, expected) => expect(phonePattern().test(text)).toBe(expected));

it('texts are escaped for an address', () => {
  // An unescaped "&" or "=" within a value would start a new member. Zero stays, as only null and
  // undefined are left out.
  expect(toQueryString({ name: 'a&b=c', none: undefined, zero: 0 })).toBe('name=a%26b%3Dc&zero=0');
});

// The host has to match as a whole, with or without its scheme. A known domain that merely begins
// a longer host, stands in the query or precedes an "@" doesn't count.
it.each([
  [`${HarlundDomain.QA}/some/path?x=1`, HarlundDomain.QA],
  [new URL(HarlundDomain.DEV).host, HarlundDomain.DEV],
  [`${HarlundDomain.QA}.evil.example`, null],
  [`https://evil.example/?${HarlundDomain.QA}`, null],
  [`https://${new URL(HarlundDomain.PROD).host}@evil.example`, null],
  ['', null],
])('the cloud of %s is %s', (address, expected) => expect(HarlundDomainUtility.toDomain(address, null)).toBe(expected));

it('a base URL is always usable', () => {
  // Only the origin with its port is kept, so "/api/" goes. "javascript:alert(1)" is a well-formed
  // URL, hence parsing alone isn't enough: the scheme must fit too.
  const urls = ['http://10.0.0.5:3000/api/', 'javascript:alert(1)', '', null, new URL(HarlundDomain.QA).host];
  const { PROD, QA } = HarlundDomain;
  expect(urls.map(HarlundDomainUtility.sanitizeBaseUrl)).toEqual(['http://10.0.0.5:3000', PROD, PROD, PROD, QA]);
});

it('a reply succeeds by its code, else by its status', () => {
  // The second entry has both, and its code 500 outweighs the status 200.
  expect([{ code: 204 }, { code: 500, status: 200 }, { status: 200 }, null].map(isHttpSuccessEntry)).toEqual([
    true,
    false,
    true,
    false,
  ]);
  const like = [404, '404', 1000, 99, 'ok', null].map((code) => isHttpStatusCodeLikeProperty({ code }, 'code'));
  expect(like).toEqual([true, true, false, false, false, false]);
});
