/*
 * Lends getFeedItemActionText to templates; impure, so it is called again at each check.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { getFeedItemActionText } from '../models/feed';

@Pipe({ name: 'loadCenterEventAction', pure: false })
export class LoadCenterEventActionPipe implements PipeTransform {
  readonly transform = getFeedItemActionText;
}
