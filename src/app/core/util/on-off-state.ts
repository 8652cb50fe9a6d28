/** Power of a device, a room or a device action. */
export enum OnOffState {
  ON = 'ON',
  OFF = 'OFF',
}

/** Anything but "ON" counts as off. */
export const sanitizeOnOffState = (value: unknown): OnOffState => fromBoolean(value === OnOffState.ON);

export const isOn = (state: unknown): boolean => state === OnOffState.ON;
export const isOff = (state: unknown): boolean => state === OnOffState.OFF;
export const fromBoolean = (flag: unknown): OnOffState => (flag ? OnOffState.ON : OnOffState.OFF);
export const toggle = (state: unknown): OnOffState => fromBoolean(state !== OnOffState.ON);
