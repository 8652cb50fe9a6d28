/*
 * Builds the addresses of help centre pages for a language of the app. A language selects a base
 * address, to which `createZenDeskDictionary` appends the page paths; pages without a translation
 * stay on the English base.
 */
import { buildSettings } from '../../../environments/build';
import { AppLanguage } from './app-language';

const center = `${buildSettings.helpCenterBaseUrl}/hc`;

export const ZenDeskBaseUrl = {
  ENGLISH: `${center}/en-us`,
  FRENCH: `${center}/fr`,
  SPANISH: `${center}/es`,
} as const;

const english = ZenDeskBaseUrl.ENGLISH;
/**
 * The help centre names its languages differently from the app: "fr-ca" becomes "fr" and "es-mx"
 * becomes "es". English has no entry and is reached through the fallback.
 */
const languageBases: Partial<Record<AppLanguage, string>> = {
  [AppLanguage.FR_CA]: ZenDeskBaseUrl.FRENCH,
  [AppLanguage.ES_MX]: ZenDeskBaseUrl.SPANISH,
};

/** Pages about outside services, as they follow the language in an address. */
export const helpCenterPaths = {
  main: 'categories/1260800000001-Vantra-Smart-Wi-Fi-Devices',
  google: 'articles/1260800000003-Does-Vantra-Smart-work-with-Google-Assistant-',
  alexa: 'articles/1260800000004-Does-Vantra-Smart-work-with-Amazon-Alexa-',
  ifttt: 'articles/1260800000005-Does-Vantra-Smart-work-with-IFTTT-',
  homekit: 'articles/1260800000010-Does-Vantra-Smart-work-with-Apple-HomeKit-',
  schlage: 'articles/1260800000011-Does-Vantra-Smart-work-with-Schlage-Encode-locks-',
};

/**
 * Derived from the function's result, so a page added there appears in the type by itself.
 */
export type ZenDeskDictionary = ReturnType<typeof createZenDeskDictionary>;

/** Pages of the maker's help centre. Two of them exist in every language. */
export function createZenDeskDictionary(language: AppLanguage) {
  // For "fr-ca", `main` and `homekit` get the French base, while `google` keeps the English one.
  const translated = languageBases[language] ?? english;
  return {
    main: `${translated}/${helpCenterPaths.main}`,
    nest: `${english}/articles/1260800000002-Does-Vantra-Smart-work-with-Nest-`,
    google: `${english}/${helpCenterPaths.google}`,
    alexa: `${english}/${helpCenterPaths.alexa}`,
    ifttt: `${english}/${helpCenterPaths.ifttt}`,
    samsung: `${english}/articles/1260800000006-Does-Vantra-Smart-work-with-Samsung-SmartThings-`,
    enrollmentWifiSettingsInfo: `${english}/articles/1260800000007-Adding-a-device-on-iOS-14-spins-and-never-connects`,
    homekitCompatibility: `${english}/articles/1260803279649-How-do-I-know-if-my-Vantra-Smart-Device-is-HomeKit-compatible-`,
    supportVideos: `${english}/sections/1260800000009-Support-Videos`,
    homekit: `${translated}/${helpCenterPaths.homekit}`,
  };
}

/**
 * Built once when the module loads, so it does not follow a later choice of language.
 */
export const defaultZenDeskDictionary = createZenDeskDictionary(AppLanguage.EN_US);
