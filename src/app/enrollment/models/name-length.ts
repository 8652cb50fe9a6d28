/** In characters: one outside the basic plane, such as an emoji, counts once. */
export enum NameLengthLimit {
  MIN = 2,
  MAX = 32,
}

export function isNameLongEnough(name: string): boolean {
  return [...name].length >= NameLengthLimit.MIN;
}

export function isNameShortEnough(name: string): boolean {
  return [...name].length <= NameLengthLimit.MAX;
}

export function truncateName(value?: string | number | null): string {
  return [...String(value ?? '')].slice(0, NameLengthLimit.MAX).join('');
}
