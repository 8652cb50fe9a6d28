import { Pipe, PipeTransform } from '@angular/core';
import { getColorChangeKitTypeFromId } from '../../devices/models/color-change-kit';

/** The colour of a kit by its id in the web store; white when there is no such kit. */
@Pipe({ name: 'fourButtonControllerColorChangeKitName' })
export class FourButtonControllerColorChangeKitNamePipe implements PipeTransform {
  readonly transform = getColorChangeKitTypeFromId;
}
