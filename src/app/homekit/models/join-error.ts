import { firstAvailableProperty } from '../../core/util/values';

/** What a join page shows of a failure of the plugin or a bridge: its own words or the key of a text. */
export function joinErrorText(error: unknown): string {
  const text: unknown = firstAvailableProperty(error, ['message', 'error', 'code']) ?? error;
  return String(text ?? '') || 'UNKNOWN_ERROR_OCCURRED';
}
