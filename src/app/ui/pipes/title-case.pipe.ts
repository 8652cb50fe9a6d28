import { Pipe, PipeTransform } from '@angular/core';

/** English gives each word of a title a capital, the other languages only the first. */
export function titleCase(text: string | null | undefined): string {
  const initials = /^(fr|es)/.test(document.documentElement.lang) ? /^\p{L}/u : /(^|\s)\p{L}/gu;
  return (text ?? '').toLowerCase().replace(initials, (initial) => initial.toUpperCase());
}

@Pipe({ name: 'titlecase' })
export class TitleCasePipe implements PipeTransform {
  readonly transform = titleCase;
}
