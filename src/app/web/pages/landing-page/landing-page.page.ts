import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { getLoggerForName } from '../../../core/util/logging';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LandingBandsComponent } from './landing-bands.component';

const logger = getLoggerForName('LandingPagePage');

/** The home page of the web site. Who is signed in comes here for a moment when the app starts, and is spared it. */
@Component({
  selector: 'app-landing-page',
  template: `
    <ion-content>
      @defer (when !isPassing()) {
        <app-landing-bands />
      } @placeholder {
        <app-list-spinner />
      }
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LandingBandsComponent, ListSpinnerComponent],
})
export class LandingPagePage {
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly router = inject(Router);

  /** Until the start has tried the stored sign-in, and while it leads on from here. */
  protected readonly isPassing = computed(
    () => this.account.hasAccessTokenId && (!this.session.didBootstrap || !!this.router.currentNavigation()),
  );

  constructor() {
    logger.debug('entering webapp landing page');
  }
}
