import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import type { AlertButton } from '@ionic/angular';
import { AlertController } from '@ionic/angular/alert-controller';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { runWithLoadingOverlay } from '../../../core/overlays/loading-overlay';
import { AlertButtonRole } from '../../../core/util/alert-button-role';
import { statusOf } from '../../../core/util/errors';
import { getLoggerForName } from '../../../core/util/logging';
import { emailPattern, escapeHtml } from '../../../core/util/text';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { IconComponent } from '../../../ui/components/icon.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { presentAlert } from '../../../core/overlays/alerts';
import { errorText } from '../../../ui/dialogs/error-text';
import { CustomBackButtonComponent } from '../../../ui/back/custom-back-button.component';

const logger = getLoggerForName('ForgotPasswordPage');

/** Has a link sent that leads to a new password. */
@Component({
  selector: 'app-forgot-password',
  templateUrl: './forgot-password.page.html',
  styleUrls: ['../../account-form.scss', './forgot-password.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    CustomBackButtonComponent,
    IconComponent,
    InputStackedLabelComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonToolbar,
    TranslatePipe,
  ],
})
export class ForgotPasswordPage {
  private readonly account = inject(AccountManagerService);
  private readonly navigation = inject(NavController);
  private readonly loadings = inject(LoadingController);
  private readonly alerts = inject(AlertController);
  private readonly translate = inject(TranslateService);

  protected readonly email = signal('');
  private readonly address = computed(() => this.email().replaceAll(' ', ''));
  protected readonly canSend = computed(() => emailPattern().test(this.address()));

  ionViewWillEnter(): void {
    this.email.set(this.account.loginCredentials.email);
  }

  protected async resetPassword(): Promise<void> {
    if (!this.canSend()) return;
    try {
      await runWithLoadingOverlay(this.loadings, () => this.account.resetPassword(this.address()));
    } catch (error) {
      await this.explain(error);
      return;
    }
    await presentAlert(this.alerts, {
      header: this.translate.instant('RESET_PASSWORD'),
      message: this.translate.instant('RESET_PASSWORD_CHECK_EMAIL'),
      buttons: [{ text: 'OK', role: AlertButtonRole.CANCEL }],
    });
    await this.navigation.navigateBack('/login');
  }

  private async explain(error: unknown): Promise<void> {
    logger.warn('Reset Password Caught: ', error);
    const text = (key: string) => this.translate.instant(key);
    const status = statusOf(error);
    const reason = errorText(error);
    let header = 'CANNOT_RESET_PASSWORD';
    // Without an answer of the cloud nothing is known about the address.
    let message = text(status ? 'PASSWORD_RESET_ERROR' : 'GENERIC_ERROR_TRY_AGAIN_LATER');
    let buttons: AlertButton[] = [{ text: 'OK', role: AlertButtonRole.CANCEL }];
    if (status === 404) {
      header = 'EMAIL_NOT_FOUND';
      message = text('NO_ACCOUNT_ASSOCIATED_WITH_EMAIL');
      buttons = [
        { text: text('TRY_ANOTHER_EMAIL'), role: AlertButtonRole.CANCEL },
        { text: text('CREATE_AN_ACCOUNT'), role: 'create' },
      ];
    } else if (reason.includes('already been sent')) {
      header = 'ALREADY_SENT';
      message = escapeHtml(reason);
    }
    const alert = await presentAlert(this.alerts, { header: text(header), message, buttons });
    const { role } = await alert.onDidDismiss();
    logger.info('forgot-password - alert', role);
    if (role === 'create') await this.navigation.navigateForward('registration');
  }
}
