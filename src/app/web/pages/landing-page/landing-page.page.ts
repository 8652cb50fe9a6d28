import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { getLoggerForName } from '../../../core/util/logging';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { LandingBandsComponent } from './landing-bands.component';

const logger = getLoggerForName('LandingPagePage');

/** The home page of the web site. Who is signed in comes here for a moment when the app starts, and is spared it. */
@Component({
  selector: 'app-landing-page',
  template: `
    <ion-content>
      @defer (when !isSpared()) {
        <app-landing-bands />
      } @placeholder {
        <app-flex-overlay isLoading height="70%" />
      } @loading {
        <app-flex-overlay isLoading height="70%" />
      }
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LandingBandsComponent, FlexOverlayComponent],
})
export class LandingPagePage {
  private readonly account = inject(AccountManagerService);
  private readonly view = inject(WebappViewStateService);
  private readonly router = inject(Router);

  /**
   * Also while the cloud can't be asked: the stored sign-in is tried until it is accepted or refused. Who has been led on
   * has this page behind the next one for a moment.
   */
  protected readonly isSpared = computed(
    () =>
      this.view.isPassing() ||
      (this.account.hasAccessTokenId && (!this.account.isLoggedIn || !this.router.url.includes('/landing-page'))),
  );

  constructor() {
    logger.debug('entering webapp landing page');
  }
}
