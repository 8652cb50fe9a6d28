import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { catchError, Observable, of } from 'rxjs';
import startSet from '../../../assets/i18n/start.json';
import { getLoggerForName } from '../../core/util/logging';
import { AppLanguage } from './app-language';

const logger = getLoggerForName('DictionaryLoader');

/** The English texts of the first page come with the app, or its first picture would show their keys. `WholeDictionary` adds the rest. */
@Injectable()
export class DictionaryLoader implements TranslateLoader {
  private readonly http = inject(HttpClient);

  getTranslation(language: string): Observable<TranslationObject> {
    if (language === AppLanguage.EN_US) return of(startSet);
    return this.http.get<TranslationObject>(`./assets/i18n/${language}.json`).pipe(
      catchError((error) => {
        logger.warn(`could not load the texts of ${language}: `, error);
        return of({});
      }),
    );
  }
}
