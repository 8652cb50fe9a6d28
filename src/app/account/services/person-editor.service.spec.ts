/*
 * Takes one editor through a failed save, a save during a load, a new address and a change made
 * elsewhere. The steps build on one another, so their order matters. The fake account writes into
 * the same live record that the editor reads, which is how a saved value reaches the draft.
 */
import { TestBed } from '@angular/core/testing';
import { LoadingController } from '@ionic/angular/loading-controller';
import { expect, it, vi } from 'vitest';
import { sleep } from '../../core/util/async';
import { liveRecord } from '../../core/util/live-record';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { englishTexts } from '../../ui/language/english.testing';
import { PersonEditorService } from './person-editor.service';

it('sends what was typed, and keeps it beside the person until the cloud has it', async () => {
  const person = liveRecord({ id: 1, firstName: 'Robin', lastName: 'Maple', email: 'robin@harlund.test' });
  const take = async (attributes: object) => Object.assign(person, attributes);
  // Only the first call is rejected; later ones write into the record. The first save therefore
  // leaves 'Robin' there and 'Rob' still to be saved.
  const patchAttributes = vi.fn(take).mockRejectedValueOnce('Server error');
  const refreshAttributes = vi.fn(async () => undefined as unknown);
  const saveUserEmail = vi.fn(async () => undefined);
  const overlay = { present: async () => undefined, dismiss: async () => true };
  TestBed.configureTestingModule({
    providers: [
      PersonEditorService,
      englishTexts,
      { provide: AccountManagerService, useValue: { person, patchAttributes, refreshAttributes, saveUserEmail } },
      { provide: AlertDialogManagerService, useValue: {} },
      { provide: LoadingController, useValue: { create: async () => overlay } },
    ],
  });
  const editor = TestBed.inject(PersonEditorService);
  editor.change('firstName', 'Rob');
  expect([await editor.save(), person.firstName, editor.savable()]).toEqual([false, 'Robin', true]);

  // The reply comes after 10 ms and still has the old first name. A save that didn't wait for it
  // would end with 'Robin' again.
  refreshAttributes.mockImplementationOnce(async () => {
    await sleep(10);
    Object.assign(person, { firstName: 'Robin', lastName: 'Birch' });
  });
  editor.load();
  expect(await editor.save(), 'while the person is still being loaded').toBe(true);
  expect([person.firstName, person.lastName, editor.savable()]).toEqual(['Rob', 'Birch', false]);
  // The last name came with the load and was never typed, so it isn't sent.
  expect(patchAttributes).toHaveBeenLastCalledWith({ firstName: 'Rob' });

  editor.change('email', 'rob@harlund.test');
  await editor.save();
  expect(saveUserEmail, 'for the next login').toHaveBeenLastCalledWith('rob@harlund.test');

  editor.change('firstName', 'Bobby');
  // Typed text and record now agree, which leaves nothing to save.
  person.firstName = 'Bobby';
  expect([editor.draft().firstName, editor.savable()], 'changed elsewhere').toEqual(['Bobby', false]);
});
