/*
 * Runs the real dialog service against a fake AlertController and compares answers and English
 * wording. The fake's `create` records the options it receives in `shown` and hands back an
 * overlay that closes as `dismissal` says. A test therefore sets `dismissal` first, then calls a
 * method, then looks at the answer or at `shown`. Both variables are reset before each test.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController, AlertOptions } from '@ionic/angular';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { TimeoutError } from 'rxjs';
import english from '../../../assets/i18n/en-us.json';
import { answeredOverlay } from '../../core/overlays/overlay.testing';
import { AlertDialogManagerService } from './alert-dialog-manager.service';

let shown: AlertOptions[];
/**
 * How the fake dialog gets closed: the role of the button or backdrop, and the data that comes
 * with it.
 */
let dismissal: { role?: string; data?: unknown };
let dialogs: AlertDialogManagerService;

beforeEach(() => {
  shown = [];
  const create = async (options: AlertOptions) => {
    shown.push(options);
    // Reads `dismissal` at the moment a dialog is created, not when the module is set up, so a
    // test can still assign it after `beforeEach` has run.
    return answeredOverlay(dismissal);
  };
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: AlertController, useValue: { create } }],
  });
  const translations = TestBed.inject(TranslateService);
  // Without the texts loaded and the language chosen, the dialogs would hold bare translation keys
  // and the wording tests would fail.
  translations.setTranslation('en-us', english);
  translations.use('en-us');
  dialogs = TestBed.inject(AlertDialogManagerService);
  dismissal = {};
});

/**
 * Calls a method by its name so that the tables can list names. The cast switches off type
 * checking: a misspelt name or wrong argument shows up when the test runs, not when it compiles.
 */
const ask = (method: string, ...args: unknown[]) => (dialogs as any)[method](...args);

// One role per dialog counts as yes. For the transfer dialog that is "destructive", so even
// "confirm" must answer false there.
it.each([
  ['showDeleteRoomConfirmation', 'confirm', true],
  ['showDeleteRoomConfirmation', 'cancel', false],
  ['showDeleteRoomConfirmation', 'backdrop', false],
  ['showDeleteRoomConfirmation', undefined, false],
  ['showWifiLocalOtaCancelConfirmation', 'destructive', true],
  ['showWifiLocalOtaCancelConfirmation', 'cancel', false],
  ['showWifiLocalOtaCancelConfirmation', 'confirm', false],
  ['showExitAppConfirmation', 'confirm', true],
  ['showExitAppConfirmation', 'backdrop', false],
])('%s closed with the role "%s" answers %s', async (method, role, answer) => {
  dismissal = { role };
  expect(await ask(method)).toBe(answer);
});

// An empty name that was confirmed and a dialog that was dismissed both give an empty result;
// `cancelled` is what tells them apart.
it.each([
  ['confirm', { values: { roomName: 'Den' } }, { cancelled: false, result: 'Den' }],
  ['confirm', { values: { roomName: '' } }, { cancelled: false, result: '' }],
  ['backdrop', undefined, { cancelled: true, result: '' }],
])('room name: %s with %j', async (role, data, answer) => {
  dismissal = { role, data };
  expect(await dialogs.showRoomNameInputDialogForResult()).toEqual(answer);
});

/** Each dialog as a person reads it: header, sub-header, message, then the buttons with their roles. */
it.each([
  [
    'showDeleteRoomWithNameConfirmation',
    ['A <b>&</b> "B"'],
    'Delete Room A <b>&</b> "B" | Deleting room A <b>&</b> "B" will not remove its devices from your residence. Are you sure you want to continue? | Cancel:cancel Yes, Delete:confirm',
  ],
  [
    'showDeleteDeviceConfirmation',
    ['<img>'],
    'Delete Device | Are you sure you want to delete <img>? | Cancel:cancel Ok:confirm',
  ],
  ['showModelNameMinLengthErrorDialog', [], 'Error | The name must be at least 2 characters long. | OKAY:'],
  [
    'showSaveRoomErrorAlert',
    [{ statusCode: 400, message: 'Too <long>' }],
    'Save Error | Failed to save room, please try again | Too <long> | OK:',
  ],
  ['showSaveRoomErrorAlert', [{}], 'Save Error | Failed to save room, please try again | OK:'],
  [
    'showLoadCenterPropertyChangeErrorAlert',
    [{ error: { code: 'E-12' } }],
    'Error | Something went wrong. (E-12) | Ok:',
  ],
  ['showLoadCenterPropertyChangeErrorAlert', [new TimeoutError()], 'Error | Something went wrong. | Ok:'],
  [
    'showGenericErrorTryAgainConfirmation',
    ['SKIP_FOR_NOW'],
    'Error | Something went wrong. | Try Again:confirm Skip this step for now:cancel',
  ],
  [
    'showBiometricsErrorAlert',
    [-104],
    'Biometric Verification Failed | There are no biometrics available for this device. | Ok:',
  ],
  [
    'showNoDevicesConfirmation',
    ['ACTIVITY'],
    "Add a Device | You don't have any devices yet. Please add a device before adding an activity. | Add a Device:confirm Cancel:cancel",
  ],
  [
    'showConfirmDeleteSchlageIntegrationConfirmation',
    [],
    'Remove Schlage Integration? | Are you sure you want to remove this Schlage integration from your residence? | Cancel:cancel Yes, Delete:confirm',
  ],
  [
    'showLoginFailedAlert',
    [],
    'Login Error | Unable to login. Please check your email and password and try again. | OK:',
  ],
])('%s(%j)', async (method, args, text) => {
  await ask(method, ...args);
  const [{ header, subHeader, message, buttons }] = shown;
  // A button without a role leaves nothing after its colon, as in "OK:".
  const labels = (buttons as { text: string; role?: string }[]).map((button) => `${button.text}:${button.role ?? ''}`);
  // Parts a dialog doesn't have are dropped, so a header with only a message reads "Error | The
  // name must be...".
  expect([header, subHeader, message, labels.join(' ')].filter(Boolean).join(' | ')).toBe(text);
});

it('has a text for everything it shows, but for the word that stands as it is', async () => {
  // Own property names are the methods declared in the class itself, not the inherited ones. The
  // second pattern leaves out the general methods, which take finished options and have no wording
  // of their own.
  const methods = Object.getOwnPropertyNames(AlertDialogManagerService.prototype).filter(
    (name) => /^show/.test(name) && !/^show(Alert|Confirmation)Dialog/.test(name),
  );
  for (const method of methods) await ask(method, 'x');
  const texts = shown.flatMap(({ header, subHeader, message, buttons }) => [
    header,
    subHeader,
    message,
    ...buttons!.map((button) => (button as { text: string }).text),
  ]);
  // A key with no translation is shown as the key itself, so text in capitals of three or more
  // characters gives it away: "SAVE_ERROR" would match, "OK" is too short. "OKAY" matches too, but
  // is the real English label.
  expect(new Set(texts.filter((text) => /^[A-Z]+[A-Z_.\d]{2,}$/.test(String(text))))).toEqual(new Set(['OKAY']));
});
