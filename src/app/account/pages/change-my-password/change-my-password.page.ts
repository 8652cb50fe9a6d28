/*
 * Shows the page on which a person changes the password. The class has no logic of its own: it
 * only hands the two services to the template, and the work lies in the imported components.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { ChangePasswordFormComponent } from '../../components/change-password-form.component';
import { MissingPersonComponent } from '../../components/missing-person.component';

@Component({
  selector: 'app-change-my-password',
  templateUrl: './change-my-password.page.html',
  styleUrl: '../../account-form.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChangePasswordFormComponent, IonContent, MissingPersonComponent, PageHeaderComponent, TranslatePipe],
})
export class ChangeMyPasswordPage {
  /**
   * Protected rather than private, because the template can't reach private members.
   */
  protected readonly backAction = inject(CustomBackActionService);
  protected readonly account = inject(AccountManagerService);
}
