import { computed, inject, Injectable, signal } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { Person } from '../../cloud/models/person';
import { runWithLoadingOverlay, showMessageOverlay } from '../../core/overlays/loading-overlay';
import { regardless } from '../../core/util/async';
import { isRefusal } from '../../core/util/errors';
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

  readonly draft = computed(() => ({ ...fieldsOf(this.account.person), ...this.typed() }));
  /** Never without a person: empty fields could be saved. */
  readonly savable = computed(() => {
    const [draft, { person }] = [this.draft(), this.account];
    return !!person && personFields.some(({ name }) => (draft[name] ?? '') !== (person[name] ?? ''));
  });

  change(name: keyof Person, value: string): void {
    this.typed.update((typed) => ({ ...typed, [name]: value }));
  }

  /** Whether the cloud took the changes. The person has been told either way. */
  async save(): Promise<boolean> {
    const fields = this.draft();
    const person = { ...this.account.person!, ...fields };
    if (!emailPattern().test(person.email)) {
      await this.alerts.showEmailRequiredErrorDialog();
      return false;
    }
    try {
      await runWithLoadingOverlay(this.loadings, () => this.store(person));
    } catch (error) {
      logger.error('save() error: ', error);
      await showMessageOverlay(this.loadings, this.translate('COULD_NOT_SAVE_USER'), 500);
      return false;
    }
    Object.assign(this.account.person ?? {}, fields);
    this.discard();
    // The login page offers the stored address.
    await regardless(this.account.saveUserEmail(person.email));
    await showMessageOverlay(this.loadings, this.translate('SUCCESS_EMPHASIS'), 500);
    return true;
  }

  discard(): void {
    this.typed.set({});
  }

  /** After a lost answer the cloud's own record tells whether it has the changes. */
  private async store(person: Person): Promise<void> {
    try {
      await this.account.upsert(person);
    } catch (error) {
      if (!isRefusal(error)) await regardless(this.account.refreshAttributes());
      if (this.savable()) throw error;
    }
  }
}
