import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { minuteMs } from '../../../core/util/time-unit';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { MissingPersonComponent } from '../../components/missing-person.component';
import { PersonFieldsComponent } from '../../components/person-fields.component';
import { PersonEditorService } from '../../services/person-editor.service';

const logger = getLoggerForName('EditMyAccountPage');

@Component({
  selector: 'app-edit-my-account',
  templateUrl: './edit-my-account.page.html',
  styleUrl: '../../account-form.scss',
  providers: [PersonEditorService],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    MissingPersonComponent,
    PageHeaderComponent,
    PersonFieldsComponent,
    TranslatePipe,
  ],
})
export class EditMyAccountPage {
  private readonly session = inject(AppSessionService);
  private readonly action = pageAction();
  protected readonly account = inject(AccountManagerService);
  protected readonly editor = inject(PersonEditorService);

  async ionViewWillEnter(): Promise<void> {
    try {
      // With a silent cloud the start takes longer than the usual limit.
      await this.session.waitForBootstrap(5 * minuteMs());
      this.editor.start();
    } catch (error) {
      logger.fatal('initialize() FATAL: ', error);
    }
  }

  protected save(): Promise<void> {
    return this.action.run(() => this.editor.save());
  }
}
