/** The names that the screen framework's platform test knows. */
export const PlatformName = {
  ios: 'ios',
  ipad: 'ipad',
  iphone: 'iphone',
  android: 'android',
  phablet: 'phablet',
  tablet: 'tablet',
  nativeShell: 'capacitor',
  alternativeNativeShell: 'cordova',
  desktopShell: 'electron',
  pwa: 'pwa',
  mobile: 'mobile',
  mobileweb: 'mobileweb',
  desktop: 'desktop',
  hybrid: 'hybrid',
} as const;
/**
 * The values, such as 'capacitor', while the map below is keyed by property names, such as
 * `nativeShell`.
 */
export type PlatformName = (typeof PlatformName)[keyof typeof PlatformName];
export type PlatformQueryMap = Record<keyof typeof PlatformName, boolean>;

/**
 * Files each answer under the key, not the tested value: `test('cordova')` ends up as
 * `alternativeNativeShell`.
 */
export function queryPlatform(test: (name: PlatformName) => boolean): PlatformQueryMap {
  const answers = Object.entries(PlatformName).map(([key, name]) => [key, test(name)]);
  // `Object.fromEntries` forgets the key names, hence the cast.
  return Object.fromEntries(answers) as PlatformQueryMap;
}
