/*
 * Plays the energy rate prompt through with scripted answers and checks what gets saved. `seen`
 * records the value each prompt opens with and an entry for each error alert, in order, so it
 * shows the whole course of a dialog. `setKwhRate` succeeds unless a test makes it fail.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { fake } from '../../core/util/fake.testing';
import { ResidenceManagerService } from '../../residences/services/residence-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { LoadCenterDialogsService } from './load-center-dialogs.service';

/** Answers one prompt after the other with what is typed; null cancels. */
function setUp(...answers: (string | null)[]) {
  const setKwhRate = vi.fn().mockResolvedValue({});
  const seen: string[] = [];
  const session = { targetKwhRate: 0.16, residenceId: 1 };
  const dialogs = {
    showAlertDialogForResult: async ({ inputs }: { inputs: { value: string }[] }) => {
      seen.push(inputs[0].value);
      const kwh = answers.shift();
      // A cancelled prompt still carries a value, 9, which must not be saved. When the answers
      // have run out, the prompt counts as confirmed with 9, so one prompt too many shows up as a
      // save of 9.
      return { cancelled: kwh === null, result: { values: { kwh: kwh ?? '9' } } };
    },
    // The entry is made only when the dismissal is asked for, not when the alert is shown.
    showLoadCenterPropertyChangeErrorAlert: async () => ({ onDidDismiss: async () => seen.push('error') }),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: AppSessionService, useValue: fake<AppSessionService>(session) },
      { provide: ResidenceManagerService, useValue: fake<ResidenceManagerService>({ setKwhRate }) },
      { provide: AlertDialogManagerService, useValue: dialogs },
      { provide: TranslateService, useValue: fake<TranslateService>({ instant: String }) },
    ],
  });
  return { prompts: TestBed.inject(LoadCenterDialogsService), setKwhRate, seen, session };
}

describe('the prompt for the energy rate', () => {
  // The last column lists the arguments of each save. 0 is falsy in JavaScript, so a plain truth
  // check would mistake it for a missing rate.
  it.each([
    ['saves what is typed as a number', '0.21', [[0.21]]],
    ['takes 0 for a rate', '0', [[0]]],
    ['keeps the rate when the field is empty', '', [[0.16]]],
    ['saves nothing when cancelled', null, []],
  ])('%s', async (_, typed, saves) => {
    const { prompts, setKwhRate } = setUp(typed);
    await prompts.setKwhWithPrompt();
    expect(setKwhRate.mock.calls).toEqual(saves);
  });

  it('asks again for a negative rate', async () => {
    const { prompts, setKwhRate, seen } = setUp('-1', '0.2');
    await prompts.setKwhWithPrompt();
    expect([seen, setKwhRate.mock.calls]).toEqual([['0.16', '-1'], [[0.2]]]);
  });

  it('tells of a failed save and asks again with what was typed', async () => {
    const { prompts, setKwhRate, seen } = setUp('0.21', null);
    // Each save fails, so the null above is what ends the asking.
    setKwhRate.mockRejectedValue(new Error('down'));
    expect((await prompts.setKwhWithPrompt()).confirmed).toBe(false);
    expect(seen).toEqual(['0.16', 'error', '0.21']);
  });

  it('does not ask again for another home', async () => {
    const { prompts, setKwhRate, seen, session } = setUp('0.21');
    // The home changes while the save is under way. Another prompt would add '0.21' to `seen`.
    setKwhRate.mockImplementation(async () => {
      session.residenceId = 2;
      throw new Error('down');
    });
    expect((await prompts.setKwhWithPrompt()).confirmed).toBe(false);
    expect(seen).toEqual(['0.16', 'error']);
  });
});
