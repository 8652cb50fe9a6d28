import { computed, inject, Injectable, signal } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { Person } from '../../cloud/models/person';
import { runWithLoadingOverlay, showMessageOverlay } from '../../core/overlays/loading-overlay';
import { regardless } from '../../core/util/async';
import { isRefusal } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { emailPattern } from '../../core/util/text';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import { personFields } from '../models/person-fields';

const logger = getLoggerForName('PersonEditorService');

const fieldsOf = (person?: Partial<Person>): Partial<Person> =>
  Object.fromEntries(personFields.map(({ name }) => [name, person?.[name]]));

/** Changes the signed-in person for one page, which provides it. What they type stays beside the record until it is saved. */
@Injectable()
export class PersonEditorService {
  private readonly account = inject(AccountManagerService);
  private readonly translate = injectTranslate();
  private readonly dialogs = inject(AlertDialogManagerService);
  private readonly loadings = inject(LoadingController);
  private readonly typed = signal<Partial<Person> | undefined>(undefined);

  /** What the fields show and write; nothing until the start, and without a person: empty fields could be saved. */
  readonly draft = this.typed.asReadonly();
  readonly savable = computed(() => {
    const [draft, { person }] = [this.draft(), this.account];
    return !!draft && personFields.some(({ name }) => (draft[name] ?? '') !== (person?.[name] ?? ''));
  });

  start(): void {
    const { person } = this.account;
    this.typed.set(person ? liveRecord(fieldsOf(person)) : undefined);
  }

  /** Whether the cloud took the changes. The person has been told either way. */
  async save(): Promise<boolean> {
    const fields = fieldsOf(this.draft());
    const person = { ...this.account.person!, ...fields };
    if (!emailPattern().test(person.email)) {
      await this.dialogs.showEmailRequiredErrorDialog();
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
    await showMessageOverlay(this.loadings, this.translate('SUCCESS_EMPHASIS'), 500);
    return true;
  }

  discard(): void {
    this.start();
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
