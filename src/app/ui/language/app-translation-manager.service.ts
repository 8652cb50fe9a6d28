import { inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { getLoggerForName } from '../../core/util/logging';
import { AppLanguage, toAppLanguage } from './app-language';
import { createZenDeskDictionary, ZenDeskDictionary } from './zen-desk-links';

const logger = getLoggerForName('AppTranslationManagerService');

/** Chooses the app's language when it starts. */
@Injectable({ providedIn: 'root' })
export class AppTranslationManagerService {
  private readonly translations = inject(TranslateService);
  private readonly target = signal(AppLanguage.EN_US);

  get activeTarget(): AppLanguage {
    return this.target();
  }

  get dynamicZenDeskDictionary(): ZenDeskDictionary {
    return createZenDeskDictionary(this.activeTarget);
  }

  /** Takes the language of the phone or browser. Its dictionary arrives in the background. */
  loadActiveTranslationTarget(): AppLanguage {
    const tag = navigator.language ?? '';
    const target = toAppLanguage(tag);
    this.target.set(target);
    logger.info(`navigator language set to: ${tag}`);
    logger.info(`using target language: ${target} (fallback: ${AppLanguage.EN_US})`);
    this.translations.setFallbackLang(AppLanguage.EN_US);
    this.translations.use(target);
    // Screen readers choose their voice by it.
    document.documentElement.lang = target;
    return target;
  }
}
