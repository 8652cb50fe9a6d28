import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { AccountManagerService } from '../../../session/account-manager.service';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { PasswordFieldComponent } from '../../../ui/components/password-field.component';
import { PasswordRulesComponent } from '../../../ui/components/password-rules.component';
import { CustomBackActionService } from '../../../ui/navigation/custom-back-action.service';
import { CustomBackButtonComponent } from '../../../ui/navigation/custom-back-button.component';
import { PasswordManagerService } from '../../services/password-manager.service';

const logger = getLoggerForName('ChangeMyPasswordPage');

@Component({
  selector: 'app-change-my-password',
  templateUrl: './change-my-password.page.html',
  styleUrl: '../../account-form.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    CustomBackButtonComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    PasswordFieldComponent,
    PasswordRulesComponent,
    TranslatePipe,
  ],
})
export class ChangeMyPasswordPage {
  private readonly manager = inject(PasswordManagerService);
  private readonly backAction = inject(CustomBackActionService);

  protected readonly account = inject(AccountManagerService);
  protected readonly passwords = this.manager.editingPasswords;
  protected readonly rules = this.manager.createRules();
  protected readonly canSubmit = computed(
    () =>
      this.rules.meetsAllRequirements() &&
      this.passwords.newPassword1 === this.passwords.newPassword2 &&
      !!this.passwords.currentPassword,
  );

  ionViewWillEnter(): void {
    logger.info('initialize()');
  }

  protected async submit(): Promise<void> {
    if (!(await this.manager.changePassword())) return;
    await this.manager.sendAlert('Password changed successfully!');
    await this.backAction.execute('global-settings');
  }
}
