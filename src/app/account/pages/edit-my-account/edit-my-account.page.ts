import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { LoadingController } from '@ionic/angular/loading-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { runWithLoadingOverlay, showMessageOverlay } from '../../../core/managers/loading-overlay';
import { getLoggerForName } from '../../../core/util/logging';
import { emailPattern } from '../../../core/util/text';
import { AccountManagerService } from '../../../session/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { CustomBackButtonComponent } from '../../../ui/navigation/custom-back-button.component';

const logger = getLoggerForName('EditMyAccountPage');

const fields = [
  { name: 'firstName', text: 'FIRST_NAME', type: 'text', maxLength: 32, autocomplete: 'given-name' },
  { name: 'lastName', text: 'LAST_NAME', type: 'text', maxLength: 32, autocomplete: 'family-name' },
  { name: 'email', text: 'EMAIL', type: 'email', maxLength: 512, autocomplete: 'email' },
  { name: 'phone', text: 'PHONE', type: 'text', maxLength: 32, autocomplete: 'tel' },
] as const;

/** Changes the held person while they type; the cloud hears of it on "Save". */
@Component({
  selector: 'app-edit-my-account',
  templateUrl: './edit-my-account.page.html',
  styleUrl: '../../account-form.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomBackButtonComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
})
export class EditMyAccountPage {
  private readonly session = inject(AppSessionService);
  private readonly dialogs = inject(AlertDialogManagerService);
  private readonly loadings = inject(LoadingController);
  private readonly values = computed(() => {
    const { person } = this.account;
    return JSON.stringify(fields.map(({ name }) => person?.[name] ?? ''));
  });

  protected readonly account = inject(AccountManagerService);
  protected readonly fields = fields;
  /** None until the start has ended: only then is it clear what was there before the first change. */
  protected readonly savedValues = signal('');
  protected readonly savable = computed(() => this.values() !== this.savedValues());

  ionViewWillEnter(): void {
    this.initialize().catch((error) => logger.fatal('initialize() FATAL: ', error));
  }

  protected async saveAccountSettings(): Promise<void> {
    const person = this.account.person!;
    if (!emailPattern().test(person.email)) {
      await this.dialogs.showEmailRequiredErrorDialog();
      return;
    }
    const values = this.values();
    try {
      await runWithLoadingOverlay(this.loadings, () => this.account.upsert(person));
    } catch (error) {
      logger.error('saveAccountSettings() error: ', error);
      await showMessageOverlay(this.loadings, 'Could not save user.', 500);
      return;
    }
    this.savedValues.set(values);
    await showMessageOverlay(this.loadings, 'Success!', 500);
  }

  private async initialize(): Promise<void> {
    await this.session.waitForBootstrap();
    this.savedValues.set(this.values());
  }
}
