import { computed, inject, Injectable, signal } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { Person } from '../../cloud/models/person';
import { runWithLoadingOverlay, showMessageOverlay } from '../../core/overlays/loading-overlay';
import { regardless } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { emailPattern } from '../../core/util/text';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import { personFields } from '../models/person-fields';

const logger = getLoggerForName('PersonEditorService');

const fieldsOf = (person: Person | null): Partial<Person> =>
  Object.fromEntries(personFields.map(({ name }) => [name, person?.[name]]));

/** Changes the signed-in person for one page, which provides it. What they type stays beside the record until it is saved. */
@Injectable()
export class PersonEditorService {
  private readonly account = inject(AccountManagerService);
  private readonly translate = injectTranslate();
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly loadings = inject(LoadingController);
  /** Every other field follows the record. */
  private readonly typed = signal<Partial<Person>>({});
  private loading: Promise<unknown> = Promise.resolve();

  readonly draft = computed(() => ({ ...fieldsOf(this.account.person), ...this.typed() }));
  /** Never without a person: empty fields could be saved. */
  private readonly changes = computed(() => {
    const [typed, { person }] = [this.typed(), this.account];
    const changed = personFields.filter(({ name }) => name in typed && typed[name] !== (person?.[name] ?? ''));
    return person ? Object.fromEntries(changed.map(({ name }) => [name, typed[name]])) : {};
  });
  readonly savable = computed(() => Object.keys(this.changes()).length > 0);

  /** Shows what the person has changed on other phones. */
  load(): void {
    this.loading = regardless(this.account.refreshAttributes());
  }

  change(name: keyof Person, value: string): void {
    this.typed.update((typed) => ({ ...typed, [name]: value }));
  }

  /** Whether the cloud took the changes. The person has been told either way. */
  async save(): Promise<boolean> {
    const { email = '' } = this.draft();
    if (!emailPattern().test(email)) {
      await this.alerts.showEmailRequiredErrorDialog();
      return false;
    }
    try {
      await runWithLoadingOverlay(this.loadings, async () => {
        // A late reply to the load would take the changes back.
        await this.loading;
        await this.account.patchAttributes(this.changes());
      });
    } catch (error) {
      logger.error('save() error: ', error);
      await showMessageOverlay(this.loadings, this.translate('COULD_NOT_SAVE_USER'), 500);
      return false;
    }
    this.discard();
    // The login page offers the stored address.
    await regardless(this.account.saveUserEmail(email));
    await showMessageOverlay(this.loadings, this.translate('SUCCESS_EMPHASIS'), 500);
    return true;
  }

  discard(): void {
    this.typed.set({});
  }
}
