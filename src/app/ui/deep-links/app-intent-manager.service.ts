import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { LaunchCaller, LaunchIntent, launchIntentPlugin } from '../../core/platform/plugins/launch-intent';
import { getLoggerForName } from '../../core/util/logging';

const logger = getLoggerForName('AppIntentManagerService');

/** Android: tells how another app started this one, and answers it. */
@Injectable({ providedIn: 'root' })
export class AppIntentManagerService {
  private readonly intents = new Subject<LaunchIntent>();
  private didInitialize = false;

  /** The launch intent, once. Only those who listen by then get it. */
  readonly onIntent = this.intents.asObservable();

  async initialize(): Promise<void> {
    if (this.didInitialize) {
      logger.warn('already initialized, skipping');
      return;
    }
    this.didInitialize = true;
    launchIntentPlugin.getIntent().then(
      (intent) => {
        // The values may be an account's secrets.
        logger.info(`launch intent: ${intent.action}`, Object.keys(intent.extras ?? {}));
        this.intents.next(intent);
      },
      () => logger.info('getIntent() - ERROR getting launch intent'),
    );
  }

  /** The app that started this one and waits for its result, as Android itself names it. */
  getCaller(): Promise<Partial<LaunchCaller>> {
    return launchIntentPlugin.getCaller();
  }

  async returnIntent(extras: Record<string, unknown> = {}): Promise<void> {
    logger.info('returnIntent()', Object.keys(extras));
    await launchIntentPlugin.sendResult({ extras });
  }
}
