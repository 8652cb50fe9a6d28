/*
 * Offers getColorChangeKitTypeFromId to templates; being pure, it runs again only for changed
 * arguments.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { getColorChangeKitTypeFromId } from '../models/color-change-kit';

@Pipe({ name: 'fourButtonControllerColorChangeKitName' })
export class FourButtonControllerColorChangeKitNamePipe implements PipeTransform {
  readonly transform = getColorChangeKitTypeFromId;
}
