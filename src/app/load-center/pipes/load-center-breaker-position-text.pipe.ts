/*
 * Words the position of a feed item from two translated parts, anew at each check because the pipe
 * is impure.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { injectTranslate } from '../../ui/language/inject-translate';
import { FeedItemOfBreaker, getFeedItemPosition } from '../models/feed';

/** "Position 7" for the event of a breaker, nothing for any other. */
@Pipe({ name: 'loadCenterBreakerPositionText', pure: false })
export class LoadCenterBreakerPositionTextPipe implements PipeTransform {
  private readonly translate = injectTranslate();

  transform(item: FeedItemOfBreaker): string {
    const position = getFeedItemPosition(item);
    // An empty position is returned as it is, or the word for it would stand alone.
    return position && `${this.translate('POSITION')} ${this.translate(position)}`;
  }
}
