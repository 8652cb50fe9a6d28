import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { getFanSpeedLevelTextKey, snapFanSpeedLevel } from '../models/fan-speed';

/** The name of a fan's speed. With `exact` a level between two speeds counts as off instead of the nearer one. */
@Pipe({ name: 'fanSpeedLevelDisplay', pure: false })
export class FanSpeedLevelDisplayPipe implements PipeTransform {
  private readonly translations = inject(TranslateService);

  transform(level: unknown, exact = false): string {
    return this.translations.instant(getFanSpeedLevelTextKey(exact ? level : snapFanSpeedLevel(level)));
  }
}
