/*
 * Asks the cloud to mail a link for a new password. The address starts as the one typed on the
 * login page and is cleaned of spaces before it is tested and sent. Success shows a notice and
 * goes back to the login. A failure is turned into a dialog by dialogFor(), and one of its buttons
 * can lead on to the registration.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { cancelButton, Dialog, DialogService } from '../../../core/overlays/dialog.service';
import { errorText, isRefusal, statusOf } from '../../../core/util/errors';
import { getLoggerForName } from '../../../core/util/logging';
import { emailPattern } from '../../../core/util/text';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { CustomBackButtonComponent } from '../../../ui/back/custom-back-button.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { IconComponent } from '../../../ui/components/icon.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { pageAction } from '../../../ui/pages/page-action';

const logger = getLoggerForName('ForgotPasswordPage');

/**
 * Shared by the dialogs here that need no decision.
 */
const ok = cancelButton('DIALOGS_OK');

/**
 * The order of the tests matters: a 404 is recognised by its status alone, the repeated request
 * only by the words of the error, and the rest falls through to a general text.
 */
function dialogFor(error: unknown): Dialog {
  const reason = errorText(error);
  if (statusOf(error) === 404) {
    // The role 'create' is what explain() looks for after the dialog has closed. Change both
    // together.
    const buttons = [cancelButton('TRY_ANOTHER_EMAIL'), { text: 'CREATE_AN_ACCOUNT', role: 'create' }];
    return { header: 'EMAIL_NOT_FOUND', message: 'NO_ACCOUNT_ASSOCIATED_WITH_EMAIL', buttons };
  }
  // The error's own text is shown as it came, so it is wrapped as a literal instead of being
  // passed as a translation key.
  if (reason.includes('already been sent'))
    return { header: 'ALREADY_SENT', message: { literal: reason }, buttons: [ok] };
  // Without the cloud's own word nothing is known about the address.
  const message = isRefusal(error) ? 'PASSWORD_RESET_ERROR' : 'GENERIC_ERROR_TRY_AGAIN_LATER';
  return { header: 'CANNOT_RESET_PASSWORD', message, buttons: [ok] };
}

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
  private readonly dialogs = inject(DialogService);
  private readonly action = pageAction({ endsWithPage: true });

  protected readonly email = signal('');
  private readonly address = computed(() => this.email().replaceAll(' ', ''));
  protected readonly canSend = computed(() => emailPattern().test(this.address()));

  /**
   * Runs at each entry, so text typed here earlier gives way to the address of the login page.
   */
  ionViewWillEnter(): void {
    this.email.set(this.account.loginCredentials.email);
  }

  protected async resetPassword(): Promise<void> {
    // Holds however the template calls the method, for instance by a key press instead of the
    // button.
    if (!this.canSend()) return;
    await this.action.runCovered(() => this.account.resetPassword(this.address()), {
      done: async () => {
        await this.dialogs.tell({ header: 'RESET_PASSWORD', message: 'RESET_PASSWORD_CHECK_EMAIL', buttons: [ok] });
        // tell() resolves with the alert and not with its dismissal, so the login page appears
        // behind the open notice.
        await this.navigation.navigateBack('/login');
      },
      failed: (error) => this.explain(error),
    });
  }

  private async explain(error: unknown): Promise<void> {
    logger.warn('Reset Password Caught: ', error);
    const alert = await this.dialogs.tell(dialogFor(error));
    // The choice is known only after the dismissal. Roles other than 'create' leave the person on
    // this page with the address still in the field.
    const { role } = await alert.onDidDismiss();
    logger.info('forgot-password - alert', role);
    if (role === 'create') await this.navigation.navigateForward('registration');
  }
}
