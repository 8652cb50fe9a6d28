import { errorText, getErrorCode, statusOf, TaggedError } from '../../core/util/errors';
import { isHttpStatusCodeLikeProperty } from '../../core/util/http-like';
import { firstAvailableProperty, optString } from '../../core/util/values';

export enum WifiJoinProcessStep {
  VALIDATE_NETWORK_CREDENTIALS = 'VALIDATE_NETWORK_CREDENTIALS',
  NETWORK_JOIN_START = 'NETWORK_JOIN_START',
  NETWORK_JOIN_COMPLETE = 'NETWORK_JOIN_COMPLETE',
  CLOUD_JOIN_START = 'CLOUD_JOIN_START',
  CLOUD_JOIN_COMPLETE = 'CLOUD_JOIN_COMPLETE',
  PASSWORD_SAVE_CHECK_START = 'PASSWORD_SAVE_CHECK_START',
  PASSWORD_SAVE_CHECK_COMPLETE = 'PASSWORD_SAVE_CHECK_COMPLETE',
}

export enum DeviceJoinErrorType {
  WIFI_JOIN = 'WIFI_JOIN',
  CLOUD_JOIN = 'CLOUD_JOIN',
  NONE = 'NONE',
}

/** What a join fails with that nobody has refused: the device, or the cloud, answers but never tells of it. */
export const NEVER_JOINED = 'never_joined';

const causeOf = (failure: unknown) => (failure instanceof TaggedError ? failure.error : undefined);

/** What a failed join is called on screen: the reason that the device or the cloud gave, else the step that failed. */
export function describeJoinError(failure: unknown): string {
  const code = getErrorCode(failure, '');
  const cause = causeOf(failure);
  if (code === DeviceJoinErrorType.CLOUD_JOIN) return getErrorCode(cause, code);
  if (code !== DeviceJoinErrorType.WIFI_JOIN) return code;
  const joinError = firstAvailableProperty(cause, ['body.joinError']);
  return optString(joinError) || errorText(cause) || bareStatusOf(cause) || code;
}

/** A device may refuse without a word. */
function bareStatusOf(refusal: unknown): string | undefined {
  const key = ['code', 'status'].find((name) => isHttpStatusCodeLikeProperty(refusal, name));
  return key && String((refusal as Record<string, unknown>)[key]);
}

/** "offline" has joined a network without internet, "unclaimed" is a device that the cloud has heard of. */
export type JoinReach = 'unknown' | 'not joined' | 'offline' | 'unclaimed';

/** How far a device got. Where it can't say so itself only the cloud can, and one that the cloud doesn't know has not joined. */
export function reachOfJoin(failure: unknown, { isLinked }: { isLinked: boolean }): JoinReach {
  const cause = causeOf(failure);
  const hasNeverJoined = cause === NEVER_JOINED;
  if (getErrorCode(failure) !== DeviceJoinErrorType.CLOUD_JOIN) return hasNeverJoined ? 'not joined' : 'unknown';
  if (hasNeverJoined) return isLinked ? 'offline' : 'not joined';
  if (!isLinked && isClaimRefused(cause)) return 'not joined';
  const claimError = getErrorCode(cause, 'UNKNOWN');
  if (isLinked || !['UNKNOWN', 'INVALID_DEVICE_IDENTIFY_INSTANCE'].includes(claimError)) return 'unclaimed';
  return isUnknownDevice(cause) ? 'not joined' : 'unknown';
}

interface JoinCircumstances {
  /** Phone and device had a link of their own. An access point closes with the join. */
  isDirect: boolean;
  /** That link still stands. */
  isLinked: boolean;
  hasPassword: boolean;
}

/** The key of the text that tells the person what went wrong, and what to do. */
export function explainJoinFailure(reach: JoinReach, { isDirect, isLinked, hasPassword }: JoinCircumstances): string {
  if (reach === 'offline') return 'DEVICE_HAS_NO_INTERNET';
  if (reach === 'unclaimed') return 'COULD_NOT_ADD_DEVICE_TO_HOME';
  if (isDirect && !isLinked) return 'DEVICE_LOST_IN_JOIN';
  if (reach === 'not joined' && hasPassword) return 'DOUBLE_CHECK_WIFI_CREDENTIALS';
  return isDirect ? 'COULD_NOT_TRANSFER_WIFI_SETTINGS_TRY_AGAIN' : 'COULD_NOT_TRANSFER_WIFI_SETTINGS';
}

/** The cloud has never heard of the device. */
function isUnknownDevice(failure: unknown): boolean {
  if (!(failure instanceof TaggedError)) return statusOf(failure) === 404;
  return failure.code === 'INVALID_DEVICE_IDENTIFY_INSTANCE' || isUnknownDevice(failure.error);
}

/** The cloud answers the claim, with a no: so it does for a device that still has the key of an earlier join. */
function isClaimRefused(claimFailure: unknown): boolean {
  const reply = causeOf(claimFailure);
  const isAnswer = statusOf(reply) === undefined && errorText(reply) !== '';
  return isAnswer && getErrorCode(claimFailure) === 'REGISTRATION_FAILURE';
}
