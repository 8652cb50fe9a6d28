import { TranslateService } from '@ngx-translate/core';
import texts from '../../../assets/i18n/en-us.json';
import { fake } from '../../core/util/fake.testing';

/** Translates into English. */
export function toEnglish(key: string, params: object = {}): string {
  const text: string = Reflect.get(texts, key) ?? key;
  return text.replace(/\{\{\s*(\w+)\s*\}\}/g, (_, name) => String(Reflect.get(params, name)));
}

/** For services that translate; components need the real one. */
export const englishTexts = { provide: TranslateService, useValue: fake<TranslateService>({ instant: toEnglish }) };
