import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { getFanSpeedLevelTextKey, snapFanSpeedLevel } from '../models/fan-speed';

/** The name of a fan's speed. With `exact` a level between two speeds counts as off instead of the nearer one. */
@Pipe({ name: 'fanSpeedLevelDisplay', pure: false })
export class FanSpeedLevelDisplayPipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(level: unknown, exact = false): string {
    return this.translate(getFanSpeedLevelTextKey(exact ? level : snapFanSpeedLevel(level)));
  }
}
