import { computed, inject, Injectable, signal } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { runWithLoadingOverlay, showMessageOverlay } from '../../core/overlays/loading-overlay';
import { getLoggerForName } from '../../core/util/logging';
import { emailPattern } from '../../core/util/text';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { personFields } from '../models/person-fields';

const logger = getLoggerForName('PersonEditorService');

/**
 * Changes the signed-in person for one page, which provides it. The held person changes while they type; the cloud
 * hears of it on "Save".
 */
@Injectable()
export class PersonEditorService {
  private readonly account = inject(AccountManagerService);
  private readonly dialogs = inject(AlertDialogManagerService);
  private readonly loadings = inject(LoadingController);
  private readonly values = computed(() => {
    const { person } = this.account;
    return JSON.stringify(personFields.map(({ name }) => person?.[name] ?? ''));
  });
  /** None until the start: only then is it clear what was there before the first change. */
  private readonly savedValues = signal('');

  readonly isStarted = computed(() => !!this.savedValues());
  readonly savable = computed(() => this.isStarted() && this.values() !== this.savedValues());

  start(): void {
    this.savedValues.set(this.values());
  }

  /** Whether the cloud took the changes. The person has been told either way. */
  async save(): Promise<boolean> {
    const person = this.account.person!;
    if (!emailPattern().test(person.email)) {
      await this.dialogs.showEmailRequiredErrorDialog();
      return false;
    }
    const values = this.values();
    try {
      await runWithLoadingOverlay(this.loadings, () => this.account.upsert(person));
    } catch (error) {
      logger.error('save() error: ', error);
      await showMessageOverlay(this.loadings, 'Could not save user.', 500);
      return false;
    }
    this.savedValues.set(values);
    await showMessageOverlay(this.loadings, 'Success!', 500);
    return true;
  }

  discard(): void {
    const values: string[] = JSON.parse(this.savedValues());
    personFields.forEach(({ name }, index) => (this.account.person![name] = values[index]));
  }
}
