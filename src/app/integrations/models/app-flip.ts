export enum AppFlipErrorType {
  RECOVERABLE = 1,
  UNRECOVERABLE = 2,
  INVALID = 3,
}

export enum AppFlipErrorCode {
  INVALID_REQUEST = 1,
  NO_INTERNET_CONNECTION = 2,
  OFFLINE_MODE_ACTIVE = 3,
  CONNECTION_TIMEOUT = 4,
  INTERNAL_ERROR = 5,
  AUTHENTICATION_SERVICE_UNAVAILABLE = 6,
  CLIENT_VERIFICATION_FAILED = 8,
  INVALID_CLIENT = 9,
  INVALID_APP_ID = 10,
  AUTHENTICATION_SERVICE_UNKNOWN_ERROR = 12,
  AUTHENTICATION_DENIED_BY_USER = 13,
  CANCELLED_BY_USER = 14,
  FAILURE_OTHER = 15,
  USER_AUTHENTICATION_FAILED = 16,
}

/** A request to link the account. Any app or web page can send one. */
export interface AppFlipRequest {
  readonly clientId: string | null;
  /** Where an iPhone's answer goes. */
  readonly redirectUri: string;
  /** Whether Android named Google's app as the sender of this very request. */
  readonly callerVerified: boolean;
}

/** The answer is appended to the address as it stands, so only an entry with a path keeps it on that entry's host. */
export function isListedReturnAddress(address: string, listed: readonly string[]): boolean {
  const [beforeQuery] = address.split('?');
  return !address.includes('#') && listed.includes(beforeQuery) && /^https?:\/\/[^/]+\//.test(beforeQuery);
}

interface Caller {
  packageName?: string;
  signatureSha256?: string;
}

export function isExpectedCaller(caller: Caller | null | undefined, expected: Caller): boolean {
  return (['packageName', 'signatureSha256'] as const).every(
    (name) => !!expected[name] && caller?.[name] === expected[name],
  );
}
