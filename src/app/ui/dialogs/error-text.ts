import type { DialogText } from '../../core/overlays/dialog.service';
import { errorText, statusOf } from '../../core/util/errors';

/** What a dialog says of a failure: the reply's own words, else that something went wrong. */
export function errorMessage(error: unknown): DialogText {
  const literal = errorText(error);
  return literal ? { literal } : 'GENERIC_ERROR_TRY_AGAIN_LATER';
}

/** What the log may hold of a failure. Addresses lose their query: it can carry an invitation's token. */
export function errorSummary(error: unknown): Record<string, unknown> {
  const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown };
  const text = typeof error === 'string' ? error : message;
  return { code, status: statusOf(error), message: typeof text === 'string' ? text.replace(/\?\S*/g, '') : undefined };
}
