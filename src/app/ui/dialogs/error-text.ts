import { TimeoutError } from 'rxjs';
import type { DialogText } from '../../core/overlays/dialog.service';
import { getErrorCode, innerErrorOf, statusOf } from '../../core/util/errors';
import { optString } from '../../core/util/values';

/** What a person can read of a failure: its text, code or message, never a dumped object or a library's complaint. */
export function errorText(error: unknown): string {
  if (error instanceof SyntaxError || error instanceof TimeoutError) return '';
  if (typeof error === 'string' || typeof error === 'number') return String(error);
  const message = (error as { message?: unknown } | null | undefined)?.message;
  if (typeof message === 'string') return getErrorCode(error) ?? message;
  const inner = innerErrorOf(error);
  return optString(inner.message) || optString(inner.code);
}

/** The same for a dialog, which has to say something. */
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
