import { TaggedError } from '../../core/util/errors';
import { optInteger, optObject } from '../../core/util/values';

/** Only the cloud's refusals are worded for people; of all others the key of a text. */
export function sanitizeNetworkJoinErrorMessage(error: unknown): string {
  if (error instanceof TaggedError) return sanitizeNetworkJoinErrorMessage(error.error);
  const { statusCode, message } = optObject(error) as { statusCode?: unknown; message?: unknown };
  const isRefusal = optInteger(statusCode, 0) >= 400 && typeof message === 'string';
  return isRefusal ? message || 'UNKNOWN_EXCEPTION' : 'LOAD_CENTER_JOIN_FAILED';
}
