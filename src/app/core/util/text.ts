const LETTERS_AND_DIGITS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** Letters and digits that nobody can guess. */
export function randomString(length: number): string {
  const numbers = crypto.getRandomValues(new Uint32Array(length));
  return Array.from(numbers, (number) => LETTERS_AND_DIGITS[number % LETTERS_AND_DIGITS.length]).join('');
}

export function toAsciiOnly(text: string): string {
  return [...text].filter((character) => character <= '\x7f').join('');
}

/** The members as URL query text, without the leading "?". Absent members are left out. */
export function toQueryString(record: Record<string, unknown>): string {
  return Object.entries(record)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`)
    .join('&');
}

export function emailPattern(): RegExp {
  return /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/;
}

/** 7 to 15 digits, written with blanks, dots, hyphens and brackets as people do. */
export function phonePattern(): RegExp {
  return /^\+?[\s.()-]*(\d[\s.()-]*){7,15}$/;
}
