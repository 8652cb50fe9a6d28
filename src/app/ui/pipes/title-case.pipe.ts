import { Pipe, PipeTransform } from '@angular/core';
import { titleCase } from '../../core/util/language';

@Pipe({ name: 'titlecase' })
export class TitleCasePipe implements PipeTransform {
  readonly transform = titleCase;
}
