import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { catchError, Observable, of } from 'rxjs';
import english from '../../../assets/i18n/en-us.json';
import { getLoggerForName } from '../../core/util/logging';
import { AppLanguage } from './app-language';

const logger = getLoggerForName('DictionaryLoader');

/** English, which every language falls back to, comes with the app: otherwise the first picture would show the texts' keys. */
@Injectable()
export class DictionaryLoader implements TranslateLoader {
  private readonly http = inject(HttpClient);

  getTranslation(language: string): Observable<TranslationObject> {
    if (language === AppLanguage.EN_US) return of(english);
    return this.http.get<TranslationObject>(`./assets/i18n/${language}.json`).pipe(
      catchError((error) => {
        logger.warn(`could not load the texts of ${language}: `, error);
        return of({});
      }),
    );
  }
}
