/*
 * Opens real Ionic alerts and answers them from code, to check that equal questions share one
 * alert and that its answer counts once. Questions are told apart by their options, so a different
 * header opens a second alert beside the first.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { provideIonicAngular } from '@ionic/angular/provide';
import { presentOnce, showConfirmationAlert } from './alerts';
import { openOverlays } from './open-overlays';

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false })] });
});

it('the same question opens once, and only who asked first has its answer', async () => {
  const alerts = TestBed.inject(AlertController);
  const ask = (header: string) => showConfirmationAlert(alerts, { header });
  const open = (count: number) => vi.waitFor(() => expect(openOverlays()).toHaveLength(count), 4000);
  const confirm = () => Promise.all(openOverlays().map((alert) => alert.dismiss(undefined, 'confirm')));

  // Not awaited here, since it settles when the alert is closed.
  const first = ask('Unpair?');
  expect(await ask('Unpair?')).toBe(false); // while the first is on its way
  expect(await ask('Unpair?')).toBe(false); // while it is open
  const other = ask('Leave?');
  await open(2);
  await confirm();
  expect([await first, await other]).toEqual([true, true]);

  // The closed alert no longer stands for these words, so a new one opens and its answer can be
  // claimed again.
  const next = ask('Unpair?');
  await open(1);
  await confirm();
  expect(await next).toBe(true);
});

it('an answer that is given while the question opens is heard', async () => {
  const answer = (event: Event) => (event.target as HTMLIonAlertElement).dismiss(1, 'confirm');
  // Dismisses the alert before `present` has finished, thus before the caller holds it.
  document.addEventListener('willPresent', answer, { once: true });
  const alert = await presentOnce(TestBed.inject(AlertController), { header: 'Delete?' });
  // Both dismiss events have passed by now, so the answers below must have been kept.
  await vi.waitFor(() => expect(alert.isConnected).toBe(false));
  expect(await alert.onWillDismiss()).toEqual({ data: 1, role: 'confirm' });
  expect(await alert.onDidDismiss()).toEqual({ data: 1, role: 'confirm' });
});
