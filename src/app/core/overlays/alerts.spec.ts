import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { provideIonicAngular } from '@ionic/angular/provide';
import { showConfirmationAlert } from './alerts';
import { openOverlays } from './open-overlays';

it('the same question opens once, and only who asked first has its answer', async () => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false })] });
  const alerts = TestBed.inject(AlertController);
  const ask = (header: string) => showConfirmationAlert(alerts, { header });
  const open = (count: number) => vi.waitFor(() => expect(openOverlays()).toHaveLength(count), 4000);
  const confirm = () => Promise.all(openOverlays().map((alert) => alert.dismiss(undefined, 'confirm')));

  const first = ask('Unpair?');
  expect(await ask('Unpair?')).toBe(false); // while the first is on its way
  expect(await ask('Unpair?')).toBe(false); // while it is open
  const other = ask('Leave?');
  await open(2);
  await confirm();
  expect([await first, await other]).toEqual([true, true]);

  const next = ask('Unpair?');
  await open(1);
  await confirm();
  expect(await next).toBe(true);
});
