import { getErrorCode, statusOf, TaggedError } from '../../core/util/errors';
import { isHttpStatusCodeLikeProperty } from '../../core/util/http-like';
import { firstAvailableProperty, isPopulatedString } from '../../core/util/values';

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

/** A device's HTTP server may also answer with a page or a bare record. */
const isWording = (reason: unknown): reason is string => isPopulatedString(reason) && !/^\s*[<{[]/.test(reason);

const reasonPaths = ['body.joinError', 'body.message', 'message', 'error', 'error.message'];

const causeOf = (failure: unknown) => (failure instanceof TaggedError ? failure.error : undefined);

/** What a failed join is called on screen: the reason that the device or the cloud gave, else the step that failed. */
export function describeJoinError(failure: unknown): string {
  const code = getErrorCode(failure, '');
  const cause = causeOf(failure);
  if (code === DeviceJoinErrorType.CLOUD_JOIN) return getErrorCode(cause, code);
  if (code !== DeviceJoinErrorType.WIFI_JOIN) return code;
  const reason = reasonPaths.map((path) => firstAvailableProperty(cause, [path])).find(isWording);
  return reason ?? bareStatusOf(cause) ?? code;
}

/** A device that refuses without a word says nothing against the password. */
function bareStatusOf(refusal: unknown): string | undefined {
  const key = ['code', 'status'].find((name) => isHttpStatusCodeLikeProperty(refusal, name));
  return key && String((refusal as Record<string, unknown>)[key]);
}

interface JoinCircumstances {
  /** Phone and device have a link of their own. An access point closes with the join. */
  isDirect: boolean;
  hasFallenSilent: boolean;
  hasPassword: boolean;
}

/** The key of the text that tells the person what went wrong, and what to do. */
export function explainJoinFailure(
  failure: unknown,
  { isDirect, hasFallenSilent, hasPassword }: JoinCircumstances,
): string {
  const isUnknown = isUnknownDevice(failure);
  const hasNetwork = getErrorCode(failure) === DeviceJoinErrorType.CLOUD_JOIN;
  const didClaimFail = hasNetwork && causeOf(failure) instanceof TaggedError;
  const isOnLink = isDirect && !hasFallenSilent;
  if (isUnknown && hasFallenSilent) return 'DEVICE_LOST_IN_JOIN';
  if (hasPassword && describeJoinError(failure) === DeviceJoinErrorType.WIFI_JOIN) {
    return 'DOUBLE_CHECK_WIFI_CREDENTIALS';
  }
  // Without a link only the cloud can tell of the join, and one that it doesn't know may never have joined.
  if (didClaimFail && (isOnLink || !isUnknown)) return 'COULD_NOT_ADD_DEVICE_TO_HOME';
  if (!isDirect) return 'COULD_NOT_TRANSFER_WIFI_SETTINGS';
  if (hasFallenSilent) return 'DEVICE_LOST_IN_JOIN';
  return hasNetwork ? 'DEVICE_HAS_NO_INTERNET' : 'COULD_NOT_TRANSFER_WIFI_SETTINGS_TRY_AGAIN';
}

/** The claim failed because the cloud has never heard of the device. */
export function isUnknownDevice(failure: unknown): boolean {
  if (!(failure instanceof TaggedError)) return statusOf(failure) === 404;
  return failure.code === 'INVALID_DEVICE_IDENTIFY_INSTANCE' || isUnknownDevice(failure.error);
}
