/** Named as their dictionaries are. */
export enum AppLanguage {
  EN_US = 'en-us',
  ES_MX = 'es-mx',
  FR_CA = 'fr-ca',
}

/** The app's language for a language tag such as "es-419"; English for those it doesn't speak. */
export function toAppLanguage(tag: unknown): AppLanguage {
  const text = String(tag ?? '').toLowerCase();
  if (text.startsWith('es')) return AppLanguage.ES_MX;
  return text.startsWith('fr') ? AppLanguage.FR_CA : AppLanguage.EN_US;
}
