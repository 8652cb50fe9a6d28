import { tagError } from '../../core/util/errors';
import { describeJoinError, isUnknownDevice } from './join-process';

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
