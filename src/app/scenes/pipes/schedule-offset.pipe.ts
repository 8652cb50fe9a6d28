/*
 * Gives templates the translated text for an offset in minutes.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { scheduleOffset } from '../models/schedule-time';

/**
 * Impure, because a new language changes the text but not the arguments.
 */
@Pipe({ name: 'scheduleOffset', pure: false })
export class ScheduleOffsetPipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(minutes: number, short = false): string {
    return scheduleOffset(minutes, this.translate, short);
  }
}
