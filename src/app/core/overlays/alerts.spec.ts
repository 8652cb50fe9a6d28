import type { AlertOptions } from '@ionic/angular';
import { AlertPresenter, showConfirmationAlert } from './alerts';

it('the same question opens once, and only who asked first has its answer', async () => {
  const opened: { alert: HTMLElement; answer(role: string): void }[] = [];
  const create = async ({ header }: AlertOptions) => {
    const alert = document.createElement('ion-alert');
    const answered = new Promise((resolve) => {
      const answer = (role: string) => {
        alert.remove();
        resolve({ role });
      };
      opened.push({ alert, answer });
    });
    document.body.append(alert);
    return Object.assign(alert, { header, present: async () => undefined, onDidDismiss: () => answered });
  };
  const ask = (header: string) => showConfirmationAlert({ create } as unknown as AlertPresenter, { header });

  const first = ask('Unpair?');
  expect(await ask('Unpair?')).toBe(false); // while the first is on its way
  expect(await ask('Unpair?')).toBe(false); // while it is open
  const other = ask('Leave?');
  await vi.waitFor(() => expect(opened.length).toBe(2));
  opened.forEach(({ answer }) => answer('confirm'));
  expect([await first, await other]).toEqual([true, true]);

  const next = ask('Unpair?');
  await vi.waitFor(() => expect(opened.length).toBe(3));
  opened[2].answer('confirm');
  expect(await next).toBe(true);
});
