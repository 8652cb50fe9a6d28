/*
 * Builds console forwarders by name that look at the flag at each call, so switching it also works
 * on a logger that already exists.
 */
import { Injectable } from '@angular/core';
import { CloudApiSettings } from './cloud-api-settings';

/** The console, as long as the client's debug flag is set. */
const forward =
  (name: string) =>
  (...values: unknown[]): void => {
    // A console without such a method is passed over instead of throwing.
    if (CloudApiSettings.debuggable()) Reflect.get(console, name)?.call(console, ...values);
  };

@Injectable({ providedIn: 'root' })
export class CloudApiConsoleLogger {
  readonly log = forward('log');
  readonly info = forward('info');
  readonly error = forward('error');
  readonly count = forward('count');
  readonly group = forward('group');
  readonly groupEnd = forward('groupEnd');
  readonly profile = forward('profile');
  readonly profileEnd = forward('profileEnd');
  readonly time = forward('time');
  readonly timeEnd = forward('timeEnd');
}
