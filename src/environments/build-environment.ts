/** The build's constant settings. Written to the log at start, so it holds no secret. */
export interface BuildEnvironment {
  production: boolean;
  webapp: boolean;
  web_target: string;
  version: string;
  app_id: string;
  app_notification_id: string;
  client_id: string;
  person_registration_client_id: string;
  base_href: string;
  google_maps_api_key: string;
  google_recaptcha_site_key: string;
  deeplink_scheme: string;
  bundle_id: string;
  build_watermark: string;
  password_reset_client_id: string;
}

export const phoneBuild: BuildEnvironment = {
  production: true,
  webapp: false,
  web_target: '',
  version: '3.1.32',
  app_id: 'VANTRA_SMART',
  app_notification_id: 'VANTRA_WIFI',
  client_id: 'MY_HARLUND_3',
  person_registration_client_id: 'hardb-echo-proto',
  base_href: '',
  google_maps_api_key: '',
  google_recaptcha_site_key: '',
  deeplink_scheme: 'vudodezerorode',
  bundle_id: 'com.harlund.home',
  build_watermark: '',
  password_reset_client_id: 'MyHarlund',
};

/** What the builds for the local cloud share. Its captcha takes any key. */
export const localBuild: BuildEnvironment = {
  ...phoneBuild,
  production: false,
  google_recaptcha_site_key: 'local-site-key',
};
