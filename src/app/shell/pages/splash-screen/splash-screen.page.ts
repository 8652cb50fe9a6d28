/*
 * Shows a spinner while the app is connected, next to the overlay for a lost connection, and
 * passes on whoever returns to this page after the start is over. When Ionic is about to show the
 * page, it asks the start-up service whether the first page has been entered. If so, it works out
 * the entry page from account and session and navigates there as the new root.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { ConnectionManagerService } from '../../../session/connection/connection-manager.service';
import { DisconnectedOverlayComponent } from '../../components/disconnected-overlay.component';
import { AppBootstrapService } from '../../services/app-bootstrap.service';
import { entryPageFromSplash, splashPage } from '../../services/entry-page';

const logger = getLoggerForName('SplashScreenPage');

/** Shown while the app starts. The start-up leads on from here; who comes later is led on at once. */
@Component({
  selector: 'app-splash-screen',
  template: `
    <app-disconnected-overlay style="--app-tab-bar-height: 0px" />
    <ion-content>
      @if (connection.isConnected) {
        <div class="app-start-spinner" role="progressbar" [attr.aria-label]="'LOADING' | translate"></div>
      }
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DisconnectedOverlayComponent, IonContent, TranslatePipe],
})
export class SplashScreenPage {
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly start = inject(AppBootstrapService);
  protected readonly connection = inject(ConnectionManagerService);

  /**
   * Ionic calls this also when it shows a kept page again, which ngOnInit would miss.
   */
  ionViewWillEnter(): void {
    // On a slow phone the first page may be there before this one has slid in.
    const isPassed = !this.router.url.startsWith(splashPage);
    // Before the first page is entered, AppBootstrapService makes this navigation itself. With the
    // flag set and the router already at /login, say, a second navigation would take the user away
    // from the page just reached.
    if (!this.start.didEnterFirstPage || isPassed) return;
    this.navController
      .navigateRoot(entryPageFromSplash(this.account, this.session), { replaceUrl: true })
      .catch((error) => logger.fatal('initialize() FATAL: ', error));
  }
}
