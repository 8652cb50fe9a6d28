/*
 * Logs an uncaught error as a block between two banner lines. `handleError` has `describe` build
 * the text: a raw line first, then message and stack for an `Error`, or JSON for another object.
 */
import { ErrorHandler, Injectable } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { jsonStringifySafe } from '../../core/util/values';

const logger = getLoggerForName('AppErrorHandlerService');

const banner = `> ${'-'.repeat(23)} FATAL ${'-'.repeat(23)}`;

/** Writes down every error that nobody caught. The app goes on. */
@Injectable({ providedIn: 'root' })
export class AppErrorHandlerService implements ErrorHandler {
  handleError(error: unknown): void {
    logger.fatal(banner);
    logger.fatal(`> error was: ${describe(error)}`);
    logger.fatal(banner);
  }
}

function describe(error: unknown): string {
  let description = '';
  const add = (label: string, value: unknown) => {
    // Null and undefined become empty text, so an `Error` without a stack still gets its label.
    const text = typeof value === 'object' && value !== null ? jsonStringifySafe(value) : String(value ?? '');
    description += `\n> Error <${label}> = ${text}`;
  };
  try {
    // This throws for an object without a prototype, which leaves only the META-ERROR part.
    add('raw', String(error));
    if (error instanceof Error) {
      add('message', error.message);
      add('stack', error.stack);
    } else if (typeof error === 'object' && error !== null) {
      add('json', error);
    }
  } catch (failure) {
    description += ` \n\n !!! META-ERROR !!! - ${failure}`;
  }
  return description;
}
