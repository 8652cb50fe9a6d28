/** The power of a device, a room or an action. */
export enum OnOffState {
  ON = 'ON',
  OFF = 'OFF',
}

/** Anything but "ON" counts as off. */
export function sanitizeOnOffState(value: unknown): OnOffState {
  return fromBoolean(value === OnOffState.ON);
}

export function isOn(state: unknown): boolean {
  return state === OnOffState.ON;
}

/** Stricter than "not on": a missing or unreadable state is neither. */
export function isOff(state: unknown): boolean {
  return state === OnOffState.OFF;
}

export function fromBoolean(flag: unknown): OnOffState {
  return flag ? OnOffState.ON : OnOffState.OFF;
}

export function toggle(state: unknown): OnOffState {
  return fromBoolean(state !== OnOffState.ON);
}

/** A record id that names something: a room chosen, a device in a room. */
export function isPositiveInteger(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) > 0;
}
