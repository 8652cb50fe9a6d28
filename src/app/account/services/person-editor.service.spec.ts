import { TestBed } from '@angular/core/testing';
import { LoadingController } from '@ionic/angular/loading-controller';
import { expect, it, vi } from 'vitest';
import { liveRecord } from '../../core/util/live-record';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { englishTexts } from '../../ui/language/english.testing';
import { PersonEditorService } from './person-editor.service';

it('keeps what was typed beside the person until the cloud has it', async () => {
  const person = liveRecord({ id: 1, firstName: 'Robin', email: 'robin@harlund.test' });
  const upsert = vi.fn().mockRejectedValueOnce('Server error').mockResolvedValue({});
  const refreshAttributes = vi.fn();
  const saveUserEmail = vi.fn(async () => undefined);
  const overlay = { present: async () => undefined, dismiss: async () => true };
  TestBed.configureTestingModule({
    providers: [
      PersonEditorService,
      englishTexts,
      { provide: AccountManagerService, useValue: { person, upsert, refreshAttributes, saveUserEmail } },
      { provide: AlertDialogManagerService, useValue: {} },
      { provide: LoadingController, useValue: { create: async () => overlay } },
    ],
  });
  const editor = TestBed.inject(PersonEditorService);
  editor.change('firstName', 'Rob');
  expect([await editor.save(), person.firstName, editor.savable()]).toEqual([false, 'Robin', true]);
  expect([await editor.save(), person.firstName, editor.savable()]).toEqual([true, 'Rob', false]);
  expect(upsert).toHaveBeenLastCalledWith({ id: 1, firstName: 'Rob', email: 'robin@harlund.test' });

  editor.change('email', 'rob@harlund.test');
  await editor.save();
  expect(saveUserEmail, 'for the next login').toHaveBeenLastCalledWith('rob@harlund.test');

  upsert.mockRejectedValue('Server error');
  refreshAttributes.mockImplementation(async () => void (person.firstName = 'Bobby'));
  editor.change('firstName', 'Bobby');
  expect(await editor.save(), 'saved, but the answer was lost').toBe(true);

  person.firstName = 'Bob';
  expect([editor.draft().firstName, editor.savable()], 'changed elsewhere').toEqual(['Bob', false]);
});
