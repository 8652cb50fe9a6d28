export type PerCloud<T> = Record<'DEV' | 'QA' | 'PROD', T>;

/** Addresses, codes and client ids of the build. Never written to a log. */
export interface BuildSettings {
  cloudBaseUrls: PerCloud<string>;
  /** Host name of the cloud services, as devices and panels are told it. */
  cloudHostNames: PerCloud<string>;
  /** Host of the links that open the phone app. */
  deeplinkHostNames: PerCloud<string>;
  /** Opens the hidden choice of cloud on the sign-in page; lower case. */
  cloudSwitchAccessCode: string;
  /** The registration key that a device gets when the caller has none for it. */
  staticRegisterKey: string;
  /** The cloud takes it in place of a device's own key for the two-wire devices that a new bridge holds. */
  twoWireRegistrationKey: string;
  /** What the name of the image in a firmware package begins with. */
  firmwarePackagePrefix: string;
  googleClientIds: PerCloud<string>;
  googleHome: {
    /** Where the path "/home-app/" lies. */
    baseUrl: string;
    agentId: string;
    /** The only addresses that an answer to a linking request may go to. Each has a path and no query. */
    returnAddresses: string[];
    /** The only Android app that may ask for a link, and the SHA-256 of its certificate: "AB:CD:…". */
    caller: { packageName: string; signatureSha256: string };
  };
  august: { baseUrl: string; clientId: string };
  schlage: { baseUrl: string; clientId: string };
  alexa: { regions: Record<'en' | 'eu' | 'fe', string>; skillIds: PerCloud<string> };
  mapsScriptUrl: string;
  captchaScriptUrl: string;
  /** Draws the PDF whose address it is given. */
  documentViewerUrl: string;
  helpCenterBaseUrl: string;
  webStore: {
    baseUrl: string;
    /** The store's 14-digit variant id of each colour change kit. */
    colorChangeKitIds: Record<'white' | 'light-almond' | 'ivory' | 'black' | 'brown' | 'gray', string>;
  };
  /** Web addresses of the maker's sister apps. */
  projects: { makerDomain: string; nexaraHost: string; roomControlUrl: string };
  appStore: { host: string; appId: string };
  /** Whether the phone projects hold the maker's push configuration. Without it, registering ends the Android app. */
  isPushConfigured: boolean;
}

function clouds(cloudBaseUrls: PerCloud<string>) {
  const { DEV, QA, PROD } = cloudBaseUrls;
  const hostName = (url: string) => new URL(url).hostname;
  const hostNames = { DEV: hostName(DEV), QA: hostName(QA), PROD: hostName(PROD) };
  return { cloudBaseUrls, cloudHostNames: hostNames, deeplinkHostNames: hostNames };
}

/** Ids that outside services issue are placeholders until the maker fills them in. */
export const makerSettings: BuildSettings = {
  ...clouds({
    DEV: 'https://dev.harlund.example',
    QA: 'https://qa.harlund.example',
    PROD: 'https://cloud.harlund.example',
  }),
  cloudSwitchAccessCode: 'tqbzwm4k',
  staticRegisterKey: 'harlund_home',
  twoWireRegistrationKey: 'two_wire_key',
  firmwarePackagePrefix: 'VS2',
  googleClientIds: { DEV: 'google-dev', QA: 'google-qa', PROD: '00000000000000000000000000000000' },
  googleHome: {
    baseUrl: 'https://home.google.example',
    agentId: 'harlund-agent',
    returnAddresses: ['https://oauth-redirect.google.example/a/com.harlund.home'],
    caller: { packageName: 'example.google.home', signatureSha256: '00:'.repeat(31) + '00' },
  },
  august: { baseUrl: 'https://oauth.august.example', clientId: '00000000-0000-4000-8000-000000000000' },
  schlage: { baseUrl: 'https://account.schlage.example', clientId: '0000000000000000000000000' },
  alexa: {
    regions: {
      en: 'https://api.alexa.example',
      eu: 'https://api.eu.alexa.example',
      fe: 'https://api.fe.alexa.example',
    },
    skillIds: { DEV: 'amzn1.ask.skill.dev', QA: 'amzn1.ask.skill.qa', PROD: 'amzn1.ask.skill.prod' },
  },
  mapsScriptUrl: 'https://maps.googleapis.com/maps/api/js',
  captchaScriptUrl: 'https://www.google.com/recaptcha/api.js',
  documentViewerUrl: 'https://docs.google.com/gview',
  helpCenterBaseUrl: 'https://help.harlund.example',
  webStore: {
    baseUrl: 'https://store.harlund.example',
    colorChangeKitIds: {
      white: '40000000000001',
      'light-almond': '40000000000002',
      ivory: '40000000000003',
      black: '40000000000004',
      brown: '40000000000005',
      gray: '40000000000006',
    },
  },
  projects: {
    makerDomain: 'harlund.example',
    nexaraHost: 'nexara.example',
    roomControlUrl: 'https://www.harlund.example/room-control',
  },
  appStore: { host: 'apps.apple.com', appId: '1000000000' },
  isPushConfigured: false,
};

/** The local cloud answers under three names on the port that also serves the app. */
const port = globalThis.location?.port || '8100';
const outside = `http://localhost:${port}/outside`;

export const localSettings: BuildSettings = {
  ...makerSettings,
  ...clouds({
    DEV: `http://dev.localhost:${port}`,
    QA: `http://qa.localhost:${port}`,
    PROD: `http://localhost:${port}`,
  }),
  isPushConfigured: true,
  mapsScriptUrl: `http://localhost:${port}/maps/api/js`,
  captchaScriptUrl: `http://localhost:${port}/recaptcha/api.js`,
  documentViewerUrl: `http://localhost:${port}/viewer`,
  helpCenterBaseUrl: `${outside}/help`,
  googleHome: {
    ...makerSettings.googleHome,
    baseUrl: `${outside}/google`,
    returnAddresses: [`${outside}/google/return`],
  },
  august: { ...makerSettings.august, baseUrl: `${outside}/august` },
  schlage: { ...makerSettings.schlage, baseUrl: `${outside}/schlage` },
  alexa: {
    ...makerSettings.alexa,
    regions: { en: `${outside}/alexa/en`, eu: `${outside}/alexa/eu`, fe: `${outside}/alexa/fe` },
  },
};
