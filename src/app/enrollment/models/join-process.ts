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

interface JoinCircumstances {
  /** Phone and device have a link of their own. An access point closes with the join. */
  isDirect: boolean;
  hasFallenSilent: boolean;
}

/** The key of the text that tells the person what went wrong, and what to do. */
export function explainJoinFailure(
  failure: unknown,
  { isDirect, hasFallenSilent, hasPassword }: JoinCircumstances & { hasPassword: boolean },
): string {
  const isUnknown = isUnknownDevice(failure);
  const hasNetwork = getErrorCode(failure) === DeviceJoinErrorType.CLOUD_JOIN;
  const didClaimFail = hasNetwork && causeOf(failure) instanceof TaggedError;
  // Without a link only the cloud can tell of the join, and one that it doesn't know has never joined.
  const hasNeverJoined = hasNetwork ? didClaimFail && isUnknown && !isDirect : causeOf(failure) === NEVER_JOINED;
  if (hasNeverJoined && hasPassword) return 'DOUBLE_CHECK_WIFI_CREDENTIALS';
  if (didClaimFail && !(isUnknown && (hasFallenSilent || !isDirect))) return 'COULD_NOT_ADD_DEVICE_TO_HOME';
  if (!isDirect) return 'COULD_NOT_TRANSFER_WIFI_SETTINGS';
  if (hasFallenSilent) return 'DEVICE_LOST_IN_JOIN';
  return hasNetwork ? 'DEVICE_HAS_NO_INTERNET' : 'COULD_NOT_TRANSFER_WIFI_SETTINGS_TRY_AGAIN';
}

/** Whether the device got as far as its network: it said so, or the cloud has heard of it. */
export function provesPassword(failure: unknown, { isDirect, hasFallenSilent }: JoinCircumstances): boolean {
  if (getErrorCode(failure) !== DeviceJoinErrorType.CLOUD_JOIN) return false;
  const claimError = getErrorCode(causeOf(failure), 'UNKNOWN');
  return (isDirect && !hasFallenSilent) || !(claimError === 'UNKNOWN' || isUnknownDevice(failure));
}

/** The claim failed because the cloud has never heard of the device. */
export function isUnknownDevice(failure: unknown): boolean {
  if (!(failure instanceof TaggedError)) return statusOf(failure) === 404;
  return failure.code === 'INVALID_DEVICE_IDENTIFY_INSTANCE' || isUnknownDevice(failure.error);
}
