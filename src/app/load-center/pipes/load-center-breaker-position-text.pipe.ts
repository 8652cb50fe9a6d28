import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { FeedItemOfBreaker, getFeedItemPosition } from '../models/feed';

/** "Position 7" for the event of a breaker, nothing for any other. */
@Pipe({ name: 'loadCenterBreakerPositionText', pure: false })
export class LoadCenterBreakerPositionTextPipe implements PipeTransform {
  private readonly translations = inject(TranslateService);

  transform(item: FeedItemOfBreaker): string {
    const position = getFeedItemPosition(item);
    return position && `${this.translations.instant('POSITION')} ${this.translations.instant(position)}`;
  }
}
