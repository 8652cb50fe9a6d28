// Holds the projects in android/ and ios/ against the app's settings and its plugins, since nothing here compiles them.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { JSDOM } from 'jsdom';
import { appLinkPaths } from '../src/app/ui/deep-links/deep-link-metadata.ts';
import { phoneBuild } from '../src/environments/build-environment.ts';
import { makerSettings } from '../src/environments/build-settings.ts';

/** Their native sides are the maker's to write. */
const ownPlugins = ['HarlundHomeKit', 'HarlundWifiManager', 'LaunchIntent', 'LoginWithAmazon'];

const location = {
  android: ['permission.ACCESS_COARSE_LOCATION', 'permission.ACCESS_FINE_LOCATION', 'hardware.location'],
  ios: ['NSLocationWhenInUseUsageDescription', 'NSLocationAlwaysAndWhenInUseUsageDescription'],
};
/** The entries without which a plugin fails or ends the app: in the manifest, and in the iOS project's lists. */
const needs = {
  '@aparajita/capacitor-biometric-auth': { ios: ['NSFaceIDUsageDescription'] },
  '@capacitor-community/bluetooth-le': { ios: ['NSBluetoothAlwaysUsageDescription'] },
  '@capacitor-community/file-opener': {},
  '@capacitor-community/keep-awake': {},
  '@capacitor-mlkit/barcode-scanning': {
    android: ['permission.CAMERA', 'hardware.camera', 'hardware.camera.autofocus', 'vision.DEPENDENCIES'],
    ios: ['NSCameraUsageDescription'],
  },
  '@capacitor/app': { ios: ['CFBundleURLTypes'] },
  '@capacitor/app-launcher': {},
  '@capacitor/browser': {},
  '@capacitor/device': {},
  '@capacitor/filesystem': { ios: ['NSPrivacyAccessedAPICategoryFileTimestamp', 'C617.1'] },
  '@capacitor/geolocation': location,
  '@capacitor/keyboard': {},
  '@capacitor/network': { android: ['permission.INTERNET'] },
  '@capacitor/preferences': { ios: ['NSPrivacyAccessedAPICategoryUserDefaults', 'CA92.1'] },
  '@capacitor/push-notifications': { android: ['permission.POST_NOTIFICATIONS'], ios: ['aps-environment'] },
  '@capacitor/screen-orientation': {},
  '@capacitor/share': {},
  '@capacitor/splash-screen': {},
  '@capgo/capacitor-wifi': {
    android: [...location.android, 'hardware.wifi'],
    ios: [
      ...location.ios,
      'NSAllowsLocalNetworking',
      'com.apple.developer.networking.HotspotConfiguration',
      'com.apple.developer.networking.wifi-info',
    ],
  },
  'capacitor-native-settings': {},
  'capacitor-zeroconf': {
    android: ['permission.CHANGE_WIFI_MULTICAST_STATE'],
    ios: ['NSLocalNetworkUsageDescription', 'NSBonjourServices', '_hap._tcp'],
  },
};

const problems = [];
const read = (file) => readFileSync(file, 'utf8');
const below = (folder, pattern) =>
  readdirSync(folder, { recursive: true })
    .filter((name) => pattern.test(name))
    .map((name) => `${folder}/${name}`);

function elements(file, selector) {
  try {
    return [...new JSDOM(read(file), { contentType: 'text/xml' }).window.document.querySelectorAll(selector)];
  } catch (error) {
    problems.push(`${file} does not parse: ${error.message}`);
    return [];
  }
}

function same(what, found, expected) {
  const [is, should] = [found, [expected].flat()].map((list) => [...new Set(list)].sort().join(', '));
  if (is !== should) problems.push(`${what}: "${is}", but the app has "${should}"`);
}

const manifest = elements('android/app/src/main/AndroidManifest.xml', '*');
const inManifest = (attribute) => manifest.flatMap((element) => element.getAttribute(`android:${attribute}`) ?? []);
const inLists = ['Info.plist', 'App.entitlements', 'PrivacyInfo.xcprivacy']
  .flatMap((name) => elements(`ios/App/App/${name}`, 'key, string'))
  .map((element) => element.textContent);
for (const file of below('android/app/src/main/res', /\.xml$/)) elements(file, '*');

for (const file of below('src', /(?<!\.spec)\.ts$/)) {
  for (const [, name] of read(file).matchAll(/\bregisterPlugin(?:<[^(]*>)?\(\s*([^,)\s]+)/g)) {
    if (!ownPlugins.includes(name.slice(1, -1))) problems.push(`${file}: no phone has a plugin ${name}`);
  }
}

const { dependencies, version } = JSON.parse(read('package.json'));
for (const name of Object.keys(dependencies)) {
  if (!JSON.parse(read(`node_modules/${name}/package.json`)).capacitor) continue;
  if (!needs[name]) problems.push(`${name}: say in tools/check-phone-projects.mjs which entries it needs`);
  const { android = [], ios = [] } = needs[name] ?? {};
  const missing = [
    ...android.filter((entry) => !inManifest('name').some((each) => each.endsWith(`.${entry}`))),
    ...ios.filter((entry) => !inLists.includes(entry)),
  ];
  if (missing.length) problems.push(`${name} lacks ${missing.join(', ')}`);
}

const values = (file, name) =>
  [...read(file).matchAll(new RegExp(`\\b${name} (?:= )?"?([\\w.]+)`, 'g'))].map(([, value]) => value);
const [gradle, project] = ['android/app/build.gradle', 'ios/App/App.xcodeproj/project.pbxproj'];
const linkHosts = Object.values(makerSettings.deeplinkHostNames);
const iosSchemes = elements('ios/App/App/Info.plist', 'key')
  .filter((key) => key.textContent === 'CFBundleURLSchemes')
  .flatMap((key) => [...key.nextElementSibling.children].map((scheme) => scheme.textContent));

same("Capacitor's id", [JSON.parse(read('capacitor.config.json')).appId], phoneBuild.bundle_id);
same("Android's id", values(gradle, 'applicationId'), phoneBuild.bundle_id);
same('The id for iOS', values(project, 'PRODUCT_BUNDLE_IDENTIFIER'), phoneBuild.bundle_id);
same('The version of package.json', [version], phoneBuild.version);
same("Android's version", values(gradle, 'versionName'), phoneBuild.version);
same('The version for iOS', values(project, 'MARKETING_VERSION'), phoneBuild.version);
same("Android's schemes", inManifest('scheme'), ['https', phoneBuild.deeplink_scheme]);
same('The schemes for iOS', iosSchemes, phoneBuild.deeplink_scheme);
same("Android's link hosts", inManifest('host'), linkHosts);
for (const host of manifest.filter((element) => element.hasAttribute('android:host'))) {
  const paths = [...host.parentNode.children].flatMap((element) => element.getAttribute('android:path') ?? []);
  same(`Android's link paths on ${host.getAttribute('android:host')}`, paths, appLinkPaths);
}
const siteFiles = /^.*`apple-app-site-association`.*$/m.exec(read('docs/maker.md'))?.[0] ?? '';
same(
  'The link paths in docs/maker.md',
  [...siteFiles.matchAll(/`(\/[^`]*)`/g)].map(([, path]) => path),
  appLinkPaths,
);
same(
  'The link hosts for iOS',
  inLists.flatMap((text) => /^applinks:(.*)/.exec(text)?.[1] ?? []),
  linkHosts,
);
/** Entries that count only when another file names them. */
const wiring = [
  [project, 'CODE_SIGN_ENTITLEMENTS = App/App.entitlements;'],
  [project, '/* PrivacyInfo.xcprivacy in Resources */,'],
  ['ios/App/App/AppDelegate.swift', '.capacitorDidRegisterForRemoteNotifications'],
  ['ios/App/App/AppDelegate.swift', '.capacitorDidFailToRegisterForRemoteNotifications'],
];
for (const [file, text] of wiring) if (!read(file).includes(text)) problems.push(`${file} lacks ${text}`);
// Devices speak plain HTTP, and the token stays out of backups.
same("Android's network rules", inManifest('networkSecurityConfig'), '@xml/network_security_config');
same("Android's backup", inManifest('allowBackup'), 'false');
same("Android's transfer rules", inManifest('dataExtractionRules'), '@xml/data_extraction_rules');
// On Android, registering for push without this file ends the app.
same('google-services.json is there', [existsSync('android/app/google-services.json')], makerSettings.isPushConfigured);

console.log(problems.length ? problems.join('\n') : 'The phone projects fit the app.');
process.exitCode = problems.length ? 1 : 0;
