import { buildSettings } from '../../../environments/build';
import { AppLanguage } from './app-language';

const center = `${buildSettings.helpCenterBaseUrl}/hc`;
const english = `${center}/en-us`;
const languageBases: Partial<Record<AppLanguage, string>> = {
  [AppLanguage.FR_CA]: `${center}/fr`,
  [AppLanguage.ES_MX]: `${center}/es`,
};

export type ZenDeskDictionary = ReturnType<typeof createZenDeskDictionary>;

/** Pages of the maker's help centre. Two of them exist in every language. */
export function createZenDeskDictionary(language: AppLanguage) {
  const translated = languageBases[language] ?? english;
  return {
    main: `${translated}/categories/1260800000001-Vantra-Smart-Wi-Fi-Devices`,
    nest: `${english}/articles/1260800000002-Does-Vantra-Smart-work-with-Nest-`,
    google: `${english}/articles/1260800000003-Does-Vantra-Smart-work-with-Google-Assistant-`,
    alexa: `${english}/articles/1260800000004-Does-Vantra-Smart-work-with-Amazon-Alexa-`,
    ifttt: `${english}/articles/1260800000005-Does-Vantra-Smart-work-with-IFTTT-`,
    samsung: `${english}/articles/1260800000006-Does-Vantra-Smart-work-with-Samsung-SmartThings-`,
    enrollmentWifiSettingsInfo: `${english}/articles/1260800000007-Adding-a-device-on-iOS-14-spins-and-never-connects`,
    homekitCompatibility: `${english}/articles/1260803279649-How-do-I-know-if-my-Vantra-Smart-Device-is-HomeKit-compatible-`,
    supportVideos: `${english}/sections/1260800000009-Support-Videos`,
    homekit: `${translated}/articles/1260800000010-Does-Vantra-Smart-work-with-Apple-HomeKit-`,
  };
}
