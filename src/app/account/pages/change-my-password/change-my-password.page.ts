import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { ChangePasswordFormComponent } from '../../components/change-password-form.component';
import { MissingPersonComponent } from '../../components/missing-person.component';
import { PasswordManagerService } from '../../services/password-manager.service';

const logger = getLoggerForName('ChangeMyPasswordPage');

@Component({
  selector: 'app-change-my-password',
  templateUrl: './change-my-password.page.html',
  styleUrl: '../../account-form.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChangePasswordFormComponent, IonContent, MissingPersonComponent, PageHeaderComponent, TranslatePipe],
})
export class ChangeMyPasswordPage {
  private readonly backAction = inject(CustomBackActionService);
  private readonly translate = injectTranslate();
  private readonly action = pageAction();

  protected readonly manager = inject(PasswordManagerService);
  protected readonly account = inject(AccountManagerService);
  protected readonly rules = this.manager.createRules();

  ionViewWillEnter(): void {
    logger.info('initialize()');
  }

  protected submit(): Promise<void> {
    return this.action.run(() => this.manager.changePassword(), {
      done: async (isChanged) => {
        if (!isChanged) return;
        await this.manager.sendAlert(this.translate('PASSWORD_CHANGED'));
        await this.backAction.execute('global-settings');
      },
    });
  }
}
