import { HttpClient } from '@angular/common/http';
import { inject, Injectable, signal } from '@angular/core';
import { TranslateService, TranslationObject } from '@ngx-translate/core';
import { firstValueFrom, retry, timeout, timer } from 'rxjs';
import { getLoggerForName } from '../../core/util/logging';
import { AppLanguage } from './app-language';

const logger = getLoggerForName('WholeDictionary');

/** All English texts, which every language falls back to. Whatever is not part of the first page waits for them. */
@Injectable({ providedIn: 'root' })
export class WholeDictionary {
  private readonly http = inject(HttpClient);
  private readonly translate = inject(TranslateService);
  private readonly isMissing = signal(false);
  private arrival: Promise<void> = Promise.resolve();

  get isThere(): boolean {
    return !this.isMissing();
  }

  whenThere(): Promise<void> {
    return this.arrival;
  }

  /** Tries until it has them. */
  fetch(): void {
    this.isMissing.set(true);
    const pause = (error: unknown, attempt: number) => {
      logger.warn('could not load the texts: ', error);
      return timer(Math.min(attempt * 500, 5000));
    };
    const texts = this.http.get<TranslationObject>(`./assets/i18n/${AppLanguage.EN_US}.json`);
    this.arrival = firstValueFrom(texts.pipe(timeout(15_000), retry({ delay: pause }))).then((english) => {
      this.translate.setTranslation(AppLanguage.EN_US, english, true);
      this.isMissing.set(false);
    });
  }
}
