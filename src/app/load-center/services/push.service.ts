/*
 * Turns the plugin's event-driven registration into a promise of one token. A request passes the
 * platform check, then the permission, then registration, where the listeners feed two subjects
 * and the first event decides. The token, the listeners and the fact that permission was requested
 * are kept in the service, so later requests reuse them.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom, merge, mergeMap, Subject, throwError, timeout } from 'rxjs';
import { HardbPlatform } from '../../core/platform/hardb-platform';
import { PushNotificationsPlugin } from '../../core/platform/plugins/push-notifications';
import { regardless } from '../../core/util/async';
import { refusal, rejectWith, throwTaggedError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { injectTranslate } from '../../ui/language/inject-translate';

const logger = getLoggerForName('PushService');

export enum PushRegistrationErrorType {
  INVALID_PLATFORM = 'INVALID_PLATFORM',
  PERMISSION_NOT_GRANTED = 'PERMISSION_NOT_GRANTED',
  UNKNOWN = 'UNKNOWN',
}

/** Gets the token by which the cloud reaches this phone. The token is never logged. */
@Injectable({ providedIn: 'root' })
export class PushService {
  private readonly platform = inject(HardbPlatform);
  private readonly plugin = inject(PushNotificationsPlugin);
  private readonly translate = injectTranslate();
  private readonly registrations = new Subject<string>();
  private readonly errors = new Subject<unknown>();
  private listening?: Promise<void>;
  private didAskForPermission = false;
  private token = '';

  hasPermission(): Promise<boolean> {
    return regardless(this.plugin.hasPermission(), false);
  }

  /** Fails with an error that is tagged with a `PushRegistrationErrorType`. */
  async getPushRegistrationToken(): Promise<string> {
    if (!this.platform.isNativeShell) throwTaggedError('platform', PushRegistrationErrorType.INVALID_PLATFORM);
    // The first request may bring up the system's question; later ones only look at the current
    // state, so the person isn't asked again after a refusal.
    const isAllowed = this.didAskForPermission
      ? await this.hasPermission()
      : await rejectWith(this.plugin.requestPermission(), PushRegistrationErrorType.UNKNOWN);
    // Not reached when the permission request itself rejects, so the next call asks once more.
    this.didAskForPermission = true;
    if (!isAllowed) {
      const words = refusal(this.translate('ADDITIONAL_PERMISSIONS_ERROR'));
      throwTaggedError(words, PushRegistrationErrorType.PERMISSION_NOT_GRANTED);
    }
    try {
      // Only a successful registration stores a token; after a failure the next call registers
      // anew.
      return (this.token ||= await this.register());
    } catch (error) {
      logger.error('pushService.getPushRegistrationToken() - push notification registration failed: ', error);
      return throwTaggedError(error, PushRegistrationErrorType.UNKNOWN);
    }
  }

  private async register(): Promise<string> {
    // The promise is stored, not its result, so calls that overlap share one set of listeners.
    await (this.listening ??= this.plugin.listen({
      registration: (token) => {
        logger.info('push registration: received');
        this.registrations.next(token);
      },
      error: (error) => {
        logger.warn('push error: ', error);
        this.errors.next(error);
      },
      notification: (message) => logger.debug('push notification: ', message),
    }));
    // Errors arrive as plain values and become a failure only in this pipe. The subject itself
    // never ends, so a later attempt can use it again.
    const failures = this.errors.pipe(mergeMap((error) => throwError(() => error)));
    // `firstValueFrom` subscribes at once, ahead of `register()` below. A subject doesn't replay,
    // so a token sent during registration would otherwise be lost. Silence for 10,000 ms rejects.
    const answer = firstValueFrom(merge(this.registrations, failures).pipe(timeout(10000)));
    // Either promise can fail the attempt, so a rejected `register()` doesn't wait for the
    // timeout.
    const [token] = await Promise.all([answer, this.plugin.register()]);
    return token;
  }
}
