/*
 * Lets the signed-in person edit the account's own data. The fields work on a PersonEditorService,
 * and save() hands its work to the page action, which runs it.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { MissingPersonComponent } from '../../components/missing-person.component';
import { PersonFieldsComponent } from '../../components/person-fields.component';
import { PersonEditorService } from '../../services/person-editor.service';

/**
 * Providing the editor here gives each instance of the page its own one, shared with the
 * components inside it. Unsaved input therefore ends with the page and doesn't reach another user
 * of the service.
 */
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
  private readonly action = pageAction();
  protected readonly account = inject(AccountManagerService);
  protected readonly editor = inject(PersonEditorService);

  /**
   * The editor's promise is returned to the action, so the action can tell when saving has ended
   * and whether it failed.
   */
  protected save(): Promise<void> {
    return this.action.run(() => this.editor.save());
  }
}
