import { HttpClient } from '@angular/common/http';
import { DOCUMENT, inject, Injectable, signal } from '@angular/core';
import { TranslateService, TranslationObject } from '@ngx-translate/core';
import { firstValueFrom, retry, timeout, timer } from 'rxjs';
import { AppPlatform } from '../../core/platform/app-platform';
import { getLoggerForName } from '../../core/util/logging';
import { AppLanguage } from './app-language';

const logger = getLoggerForName('WholeDictionary');

/** All English texts, which every language falls back to. Whatever is not part of the first page waits for them. */
@Injectable({ providedIn: 'root' })
export class WholeDictionary {
  private readonly http = inject(HttpClient);
  private readonly translations = inject(TranslateService);
  private readonly document = inject(DOCUMENT);
  private readonly isMissing = signal(false);
  private arrival = () => Promise.resolve();

  get isThere(): boolean {
    return !this.isMissing();
  }

  /** Has them fetched, if they aren't on their way yet. */
  whenThere(): Promise<void> {
    return this.arrival();
  }

  /** They come when they are needed, or when the first touch of the page tells that they soon will be. */
  prepare(): void {
    this.isMissing.set(true);
    let arrival: Promise<void> | undefined;
    this.arrival = () => (arrival ??= this.fetch());
    if (AppPlatform.hasGlobalNativeShellInterface) void this.arrival();
    for (const touch of ['pointerdown', 'keydown'])
      this.document.addEventListener(touch, () => void this.arrival(), { capture: true, once: true });
  }

  /** Tries until it has them. */
  private async fetch(): Promise<void> {
    const pause = (error: unknown, attempt: number) => {
      logger.warn('could not load the texts: ', error);
      return timer(Math.min(attempt * 500, 5000));
    };
    const texts = this.http.get<TranslationObject>(`./assets/i18n/${AppLanguage.EN_US}.json`);
    const english = await firstValueFrom(texts.pipe(timeout(15_000), retry({ delay: pause })));
    this.translations.setTranslation(AppLanguage.EN_US, english, true);
    this.isMissing.set(false);
  }
}
