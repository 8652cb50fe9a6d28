import { tagError } from '../../core/util/errors';
import { describeJoinError, explainJoinFailure, isUnknownDevice, NEVER_JOINED, provesPassword } from './join-process';

it.each([
  [
    "the device's reason",
    tagError({ code: 400, body: { joinError: 'NO_AP', message: 'other' } }, 'WIFI_JOIN'),
    'NO_AP',
  ],
  ['a time-out', tagError(new Error('Timeout has occurred'), 'WIFI_JOIN'), 'WIFI_JOIN'],
  ['no answer', tagError({ status: 0, body: null, error: new Error('No route') }, 'WIFI_JOIN'), 'WIFI_JOIN'],
  ['a reason that is no text', tagError({ code: 400, body: { joinError: 7 }, error: {} }, 'WIFI_JOIN'), '400'],
  ['a bare refusal over Bluetooth', tagError({ code: 500, body: {} }, 'WIFI_JOIN'), '500'],
  ['a bare refusal over HTTP', tagError({ status: 403, body: {}, error: '{}' }, 'WIFI_JOIN'), '403'],
  ['a refused claim', tagError(tagError({}, 'IDENTIFY_FAILURE'), 'CLOUD_JOIN'), 'IDENTIFY_FAILURE'],
  ['anything else', new Error('terminated'), ''],
])('%s', (_, failure, text) => expect(describeJoinError(failure)).toBe(text));

it.each([
  [tagError(tagError({ status: 404 }, 'UNKNOWN'), 'CLOUD_JOIN'), true],
  [tagError(tagError({}, 'INVALID_DEVICE_IDENTIFY_INSTANCE'), 'CLOUD_JOIN'), true],
  [tagError(tagError({ status: 500 }, 'UNKNOWN'), 'CLOUD_JOIN'), false],
])('%j tells of an unknown device: %s', (failure, isUnknown) => expect(isUnknownDevice(failure)).toBe(isUnknown));

const neverJoined = tagError(NEVER_JOINED, 'WIFI_JOIN');
const refusal = tagError({ code: 500, body: {} }, 'WIFI_JOIN');
const lost = tagError(new Error('socket_closed'), 'WIFI_JOIN');
const noCloud = tagError(NEVER_JOINED, 'CLOUD_JOIN');
const unknownDevice = tagError(tagError({ status: 404 }, 'UNKNOWN'), 'CLOUD_JOIN');
const claimWithoutAnswer = tagError(tagError({ status: 0 }, 'UNKNOWN'), 'CLOUD_JOIN');
const refusedClaim = tagError(tagError({}, 'ALREADY_REGISTERED'), 'CLOUD_JOIN');

it.each([
  ['the link stands', neverJoined, 'DOUBLE_CHECK_WIFI_CREDENTIALS', false],
  ['the link stands', lost, 'COULD_NOT_TRANSFER_WIFI_SETTINGS_TRY_AGAIN', false],
  ['the link stands', refusal, 'COULD_NOT_TRANSFER_WIFI_SETTINGS_TRY_AGAIN', false],
  ['the link stands', noCloud, 'DEVICE_HAS_NO_INTERNET', true],
  ['the link stands', refusedClaim, 'COULD_NOT_ADD_DEVICE_TO_HOME', true],
  ['the link stands', unknownDevice, 'COULD_NOT_ADD_DEVICE_TO_HOME', true],
  ['the link has broken', lost, 'DEVICE_LOST_IN_JOIN', false],
  ['the link has broken', unknownDevice, 'DEVICE_LOST_IN_JOIN', false],
  ['the link has broken', refusedClaim, 'COULD_NOT_ADD_DEVICE_TO_HOME', true],
  ['the access point has closed', unknownDevice, 'DOUBLE_CHECK_WIFI_CREDENTIALS', false],
  ['the access point has closed', noCloud, 'COULD_NOT_TRANSFER_WIFI_SETTINGS', false],
  ['the access point has closed', claimWithoutAnswer, 'COULD_NOT_ADD_DEVICE_TO_HOME', false],
  ['the access point has closed', refusedClaim, 'COULD_NOT_ADD_DEVICE_TO_HOME', true],
])('%s: %j is told as %s and proves the password: %s', (link, failure, text, isProven) => {
  const circumstances = {
    isDirect: link !== 'the access point has closed',
    hasFallenSilent: link === 'the link has broken',
    hasPassword: true,
  };
  expect([explainJoinFailure(failure, circumstances), provesPassword(failure, circumstances)]).toEqual([
    text,
    isProven,
  ]);
});
