/** Gives the text of a key in the app's language. */
export type Translate = (key: string, params?: object) => string;

/** For what dates, times, numbers and amounts are written. It isn't known yet while modules load. */
export function pageLanguage(): string {
  return document.documentElement.lang || 'en';
}

/** English gives each word of a title a capital, the other languages only the first. */
export function titleCase(text: string | null | undefined): string {
  const initials = /^(fr|es)/.test(pageLanguage()) ? /^\p{L}/u : /(^|\s)\p{L}/gu;
  return (text ?? '').toLowerCase().replace(initials, (initial) => initial.toUpperCase());
}
