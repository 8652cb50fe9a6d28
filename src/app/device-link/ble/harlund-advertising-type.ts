export enum HarlundAdvertisingType {
  GEN_2 = 'GEN_2',
  BRIDGE = 'BRIDGE',
  VOICE_DIMMER = 'VOICE_DIMMER',
  LOAD_CENTER = 'LOAD_CENTER',
  LOAD_CENTER_MMA = 'LOAD_CENTER_MMA',
  UNKNOWN = 'UNKNOWN',
}

/** In the order of trial: a bridge's name fits the second generation's pattern too. */
const namePatterns = {
  [HarlundAdvertisingType.BRIDGE]: /^HARDS-Bridge[ -]([A-F0-9]+)/,
  [HarlundAdvertisingType.GEN_2]: /^HARDS-([A-Za-z\-_0-9]+)[ -]([A-F0-9]+)/,
  [HarlundAdvertisingType.VOICE_DIMMER]: /^HDV_([A-F0-9]+)/,
  [HarlundAdvertisingType.LOAD_CENTER]: /^HDATA_([A-Z0-9]+)_([A-Z0-9.]+)/,
  [HarlundAdvertisingType.LOAD_CENTER_MMA]: /HARLC-Meter-([A-F0-9]+)/,
};

/** A peripheral that is not the maker's is UNKNOWN under its first name, or nothing without that name. */
export function matchHarlundAdvertisingType(
  ...names: (string | undefined)[]
): { type: HarlundAdvertisingType; matchingName: string } | undefined {
  for (const [type, pattern] of Object.entries(namePatterns)) {
    const matchingName = names.find((name) => name && pattern.test(name));
    if (matchingName) return { type: type as HarlundAdvertisingType, matchingName };
  }
  return names[0] ? { type: HarlundAdvertisingType.UNKNOWN, matchingName: names[0] } : undefined;
}

const paddedId = (pattern: RegExp, name: string) => (pattern.exec(name)?.[1] ?? '').padStart(4, '0');

export function getVoiceDimmerDisplayName(name: string): string {
  return `Voice Dimmer ${paddedId(namePatterns.VOICE_DIMMER, name)}`;
}

export function getAdvertisedDisplayName(type: HarlundAdvertisingType, safeName: string): string {
  if (type === HarlundAdvertisingType.VOICE_DIMMER) return getVoiceDimmerDisplayName(safeName);
  if (type === HarlundAdvertisingType.LOAD_CENTER) return `Load Center ${paddedId(namePatterns.LOAD_CENTER, safeName)}`;
  return safeName;
}
