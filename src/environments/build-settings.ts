/** Addresses and codes of the build. Never written to a log. */
export interface BuildSettings {
  cloudBaseUrls: Record<'DEV' | 'QA' | 'PROD', string>;
}
