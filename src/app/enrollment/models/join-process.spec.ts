import { tagError } from '../../core/util/errors';
import { describeJoinError, explainJoinFailure, isUnknownDevice } from './join-process';

it.each([
  ["the device's reason", tagError({ body: { joinError: 'NO_AP', message: 'other' } }, 'WIFI_JOIN'), 'NO_AP'],
  ['a time-out', tagError(new Error('Timeout has occurred'), 'WIFI_JOIN'), 'Timeout has occurred'],
  ['no answer', tagError({ status: 0, body: null, error: new Error('No route') }, 'WIFI_JOIN'), 'No route'],
  ['a wait that ran out', tagError('assertion_failed', 'WIFI_JOIN'), 'WIFI_JOIN'],
  ['a reason that is no text', tagError({ body: { joinError: 7 }, error: {} }, 'WIFI_JOIN'), 'WIFI_JOIN'],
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

const noAnswer = tagError('assertion_failed', 'WIFI_JOIN');
const refusal = tagError({ code: 500, body: {} }, 'WIFI_JOIN');
const noCloud = tagError('assertion_failed', 'CLOUD_JOIN');
const unknownDevice = tagError(tagError({ status: 404 }, 'UNKNOWN'), 'CLOUD_JOIN');
const refusedClaim = tagError(tagError({}, 'ALREADY_REGISTERED'), 'CLOUD_JOIN');

it.each([
  ['the link stands', true, false, noAnswer, 'DOUBLE_CHECK_WIFI_CREDENTIALS'],
  ['the link stands', true, false, refusal, 'COULD_NOT_TRANSFER_WIFI_SETTINGS_TRY_AGAIN'],
  ['the link stands', true, false, noCloud, 'DEVICE_HAS_NO_INTERNET'],
  ['the link stands', true, false, refusedClaim, 'COULD_NOT_ADD_DEVICE_TO_HOME'],
  ['the link stands', true, false, unknownDevice, 'COULD_NOT_ADD_DEVICE_TO_HOME'],
  ['the link has broken', true, true, tagError(new Error('socket_closed'), 'WIFI_JOIN'), 'DEVICE_LOST_IN_JOIN'],
  ['the link has broken', true, true, unknownDevice, 'DEVICE_LOST_IN_JOIN'],
  ['the link has broken', true, true, refusedClaim, 'COULD_NOT_ADD_DEVICE_TO_HOME'],
  ['the access point has closed', false, false, unknownDevice, 'COULD_NOT_TRANSFER_WIFI_SETTINGS'],
  ['the access point has closed', false, false, noCloud, 'COULD_NOT_TRANSFER_WIFI_SETTINGS'],
  ['the access point has closed', false, false, refusedClaim, 'COULD_NOT_ADD_DEVICE_TO_HOME'],
])('%s (%j, %j): %j is told as %s', (_, isDirect, hasFallenSilent, failure, text) =>
  expect(explainJoinFailure(failure, { isDirect, hasFallenSilent, hasPassword: true })).toBe(text),
);
