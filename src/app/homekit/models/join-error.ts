import { firstAvailableProperty } from '../../core/util/values';

/** What a join page shows of a failure of the plugin or a bridge. */
export function joinErrorText(error: unknown): string {
  const text: unknown = firstAvailableProperty(error, ['message', 'error', 'code']) ?? error;
  return String(text ?? '') || 'Unknown error occurred';
}
