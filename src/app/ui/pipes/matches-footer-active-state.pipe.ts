import { inject, Pipe, PipeTransform } from '@angular/core';
import { FooterManagerService } from '../web-view/footer-manager.service';

/** `@if (true | matchesFooterActiveState)` around a page's bottom bar. */
@Pipe({ name: 'matchesFooterActiveState', pure: false })
export class MatchesFooterActiveStatePipe implements PipeTransform {
  private readonly footer = inject(FooterManagerService);

  transform(isActive: boolean): boolean {
    return isActive === this.footer.isFooterActive;
  }
}
