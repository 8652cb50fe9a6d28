/*
 * Picks a breaker cell's look from one boolean, true giving 'primary' and false 'secondary', so
 * the pipe can stay pure.
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { BreakerGridCellDisplayType } from '../components/load-center-breaker-grid-cell.component';

@Pipe({ name: 'loadCenterBreakerCellDisplayType' })
export class LoadCenterBreakerCellDisplayTypePipe implements PipeTransform {
  transform(isSmart: boolean): BreakerGridCellDisplayType {
    return isSmart ? 'primary' : 'secondary';
  }
}
