import { tagError } from '../../core/util/errors';
import { describeJoinError, explainJoinFailure, NEVER_JOINED, reachOfJoin } from './join-process';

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

const neverJoined = tagError(NEVER_JOINED, 'WIFI_JOIN');
const refusal = tagError({ code: 500, body: {} }, 'WIFI_JOIN');
const lost = tagError(new Error('socket_closed'), 'WIFI_JOIN');
const noCloud = tagError(NEVER_JOINED, 'CLOUD_JOIN');
const unknownDevice = tagError(tagError({ status: 404 }, 'UNKNOWN'), 'CLOUD_JOIN');
const unidentified = tagError(tagError({}, 'INVALID_DEVICE_IDENTIFY_INSTANCE'), 'CLOUD_JOIN');
const noAnswer = tagError(tagError({ status: 0 }, 'UNKNOWN'), 'CLOUD_JOIN');
const lostClaim = tagError(tagError({ status: 404 }, 'REGISTRATION_FAILURE'), 'CLOUD_JOIN');
const refusedKey = tagError(tagError({ error: { message: 'Invalid key' } }, 'REGISTRATION_FAILURE'), 'CLOUD_JOIN');

it.each([
  ['the link stands', neverJoined, 'not joined', 'DOUBLE_CHECK_WIFI_CREDENTIALS'],
  ['the link stands', refusal, 'unknown', 'COULD_NOT_TRANSFER_WIFI_SETTINGS_TRY_AGAIN'],
  ['the link stands', noCloud, 'offline', 'DEVICE_HAS_NO_INTERNET'],
  ['the link stands', unknownDevice, 'unclaimed', 'COULD_NOT_ADD_DEVICE_TO_HOME'],
  ['the link stands', refusedKey, 'unclaimed', 'COULD_NOT_ADD_DEVICE_TO_HOME'],
  ['the link has broken', lost, 'unknown', 'DEVICE_LOST_IN_JOIN'],
  ['the link has broken', unknownDevice, 'not joined', 'DEVICE_LOST_IN_JOIN'],
  ['the link has broken', lostClaim, 'unclaimed', 'COULD_NOT_ADD_DEVICE_TO_HOME'],
  ['the access point has closed', neverJoined, 'not joined', 'DOUBLE_CHECK_WIFI_CREDENTIALS'],
  ['the access point has closed', unknownDevice, 'not joined', 'DOUBLE_CHECK_WIFI_CREDENTIALS'],
  ['the access point has closed', noCloud, 'not joined', 'DOUBLE_CHECK_WIFI_CREDENTIALS'],
  ['the access point has closed', unidentified, 'not joined', 'DOUBLE_CHECK_WIFI_CREDENTIALS'],
  ['the access point has closed', noAnswer, 'unknown', 'COULD_NOT_TRANSFER_WIFI_SETTINGS'],
  ['the access point has closed', lostClaim, 'unclaimed', 'COULD_NOT_ADD_DEVICE_TO_HOME'],
  ['the access point has closed', refusedKey, 'not joined', 'DOUBLE_CHECK_WIFI_CREDENTIALS'],
])('%s: after %j the device is %s, and that is told as %s', (link, failure, reach, text) => {
  const isLinked = link === 'the link stands';
  const circumstances = { isDirect: link !== 'the access point has closed', isLinked, hasPassword: true };
  expect(reachOfJoin(failure, { isLinked })).toBe(reach);
  expect(explainJoinFailure(reachOfJoin(failure, { isLinked }), circumstances)).toBe(text);
});
