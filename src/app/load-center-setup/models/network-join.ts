import { optInteger, optObject } from '../../core/util/values';

/** Only the cloud's refusals are worded for people. */
export function sanitizeNetworkJoinErrorMessage(error: unknown): string {
  const { statusCode, message } = optObject(error) as { statusCode?: unknown; message?: unknown };
  const isRefusal = optInteger(statusCode, 0) >= 400 && typeof message === 'string';
  return isRefusal ? message || 'Unknown exception occurred' : 'Load Center failed to Join Harlund Cloud Services';
}
