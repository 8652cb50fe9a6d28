/*
 * Gives templates the weekday text for an index.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { indexToWeekday } from '../models/schedule-time';

/**
 * Impure, so the text can follow a change of language while the index stays the same.
 */
@Pipe({ name: 'indexToWeekday', pure: false })
export class IndexToWeekdayPipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(index: unknown): string {
    return indexToWeekday(index, this.translate);
  }
}
