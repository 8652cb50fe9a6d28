/*
 * Hands the handler one uncaught value of each kind and checks the text it logs, with the logger's
 * `fatal` silenced meanwhile.
 */
import { getLoggerForName } from '../../core/util/logging';
import { AppErrorHandlerService } from './app-error-handler.service';

it.each([
  ['an error', new Error('boom'), /<raw> = Error: boom\n> Error <message> = boom\n> Error <stack> = Error: boom/],
  ['a text', 'boom', /\n> Error <raw> = boom$/],
  ['a record', { status: 500 }, /<json> = \{"status":500\}$/],
  ['something that cannot be written', Object.create(null), /META-ERROR/],
])('%s that nobody caught is written down', (_, error, description) => {
  const fatal = vi.spyOn(getLoggerForName('AppErrorHandlerService'), 'fatal').mockReturnValue();
  new AppErrorHandlerService().handleError(error);
  // `handleError` calls `fatal` three times, banner, description, banner, so index 1 is the
  // description.
  expect(fatal.mock.calls[1][0]).toMatch(description);
  fatal.mockRestore();
});
