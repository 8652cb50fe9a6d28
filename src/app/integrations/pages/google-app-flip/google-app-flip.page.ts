import { ChangeDetectionStrategy, Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AfterSignInService } from '../../../account/services/after-sign-in.service';
import { LoginRoutingService, LoginSourceContext } from '../../../account/services/login-routing.service';
import { CloudAuth } from '../../../cloud/cloud-auth';
import { DialogService } from '../../../core/overlays/dialog.service';
import { regardless } from '../../../core/util/async';
import { getLoggerForName } from '../../../core/util/logging';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { errorSummary } from '../../../ui/dialogs/error-text';
import { presentToast } from '../../../ui/dialogs/present-toast';
import { pageAction } from '../../../ui/pages/page-action';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { AppFlipErrorCode, AppFlipErrorType } from '../../models/app-flip';
import { GoogleAppFlipService } from '../../services/google-app-flip.service';

const logger = getLoggerForName('GoogleAppFlipPage');

/** Asks whether Google may use the account. */
@Component({
  selector: 'app-google-app-flip',
  templateUrl: './google-app-flip.page.html',
  styleUrl: './google-app-flip.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, IonButton, IonContent, IonIcon, PageHeaderComponent, TranslatePipe],
})
export class GoogleAppFlipPage {
  private readonly appFlip = inject(GoogleAppFlipService);
  private readonly auth = inject(CloudAuth);
  private readonly session = inject(AppSessionService);
  private readonly loginRouting = inject(LoginRoutingService);
  private readonly afterSignIn = inject(AfterSignInService);
  private readonly dialogs = inject(DialogService);
  private readonly toasts = inject(ToastController);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();
  private readonly isShown = signal(false);

  protected readonly account = inject(AccountManagerService);
  protected readonly canAgree = computed(() => this.account.isLoggedIn && this.appFlip.clientConfirmed);
  protected readonly rights = [
    { title: 'APP_FLIP.VIEW', description: 'APP_FLIP.VIEW_DESCRIPTION', isExpanded: signal(false) },
    { title: 'APP_FLIP.CONTROL', description: 'APP_FLIP.CONTROL_DESCRIPTION', isExpanded: signal(false) },
    { title: 'APP_FLIP.SYNC', description: 'APP_FLIP.SYNC_DESCRIPTION', isExpanded: signal(false) },
  ];

  constructor() {
    effect((onCleanup) => {
      const isAnswered = !this.appFlip.request && untracked(this.action.isBusy);
      if (!this.isShown() || this.appFlip.clientConfirmed || isAnswered) return;
      const toast = untracked(() => this.warnOfClient());
      onCleanup(() => void regardless(toast.then((shown) => shown.dismiss())));
    });
  }

  ionViewWillEnter(): void {
    this.isShown.set(true);
  }

  ionViewWillLeave(): void {
    this.isShown.set(false);
  }

  protected changeAccount(): Promise<void> {
    return this.action.run(async () => this.account.hasAccessTokenId && regardless(this.account.logout()), {
      done: () => this.loginRouting.setLoginRoute(LoginSourceContext.OAUTH),
    });
  }

  protected cancel(): Promise<void> {
    return this.answer(() =>
      this.appFlip.returnError(AppFlipErrorType.UNRECOVERABLE, AppFlipErrorCode.CANCELLED_BY_USER),
    );
  }

  protected agree(): Promise<void> {
    if (!this.canAgree()) return this.cancel();
    return this.answer(() => this.appFlip.returnResults({ AUTHORIZATION_CODE: this.auth.getAccessTokenId()! }));
  }

  /** The page stays for a request that came meanwhile. */
  private answer(send: () => Promise<void>): Promise<void> {
    return this.action.run(send, { done: () => this.appFlip.request ?? this.leave() });
  }

  private async leave(): Promise<unknown> {
    if (!this.account.isLoggedIn) return this.navigation.navigateRoot('/login');
    return this.afterSignIn.enterApp('Root').catch((error) => {
      logger.warn('could not load the session: ', errorSummary(error));
      return this.navigation.navigateRoot(this.session.residence ? '/landing-tabs' : '/login');
    });
  }

  private async warnOfClient(): Promise<HTMLIonToastElement> {
    const message = await this.dialogs.text('APP_FLIP.INVALID_CLIENT');
    return presentToast(this.toasts, message, { position: 'bottom', duration: 20000, cssClass: 'app-danger' });
  }
}
