import { Pipe, PipeTransform } from '@angular/core';
import { ratioToPercent } from '../../core/util/ratio';

@Pipe({ name: 'ratioAsPercentage' })
export class RatioAsPercentagePipe implements PipeTransform {
  readonly transform = ratioToPercent;
}
