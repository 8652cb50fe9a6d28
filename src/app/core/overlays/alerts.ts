import type { AlertOptions } from '@ionic/angular';
import type { AlertController } from '@ionic/angular/alert-controller';
import { AlertButtonRole } from '../util/alert-button-role';

export type AlertPresenter = Pick<AlertController, 'create'>;

/** The answer of a dialog or modal that produces a value. */
export interface DialogResult<T> {
  cancelled: boolean;
  result: T;
}

export async function presentAlert(presenter: AlertPresenter, options: AlertOptions): Promise<HTMLIonAlertElement> {
  const alert = await presenter.create(options);
  await alert.present();
  return alert;
}

/** Asks, and tells whether the person closed the dialog with the confirming button. */
export async function showConfirmationAlert(
  presenter: AlertPresenter,
  options: AlertOptions,
  confirmRole: string = AlertButtonRole.CONFIRM,
): Promise<boolean> {
  return !(await showAlertForResult(presenter, options, confirmRole)).cancelled;
}

/** The same for a dialog that is already on screen. */
export async function alertDismissedWithConfirm(alert: Pick<HTMLIonAlertElement, 'onDidDismiss'>): Promise<boolean> {
  return (await alert.onDidDismiss()).role === AlertButtonRole.CONFIRM;
}

/** Asks, and hands over the dialog's data as it came, also when the person refused. */
export async function showAlertForResult<T = unknown>(
  presenter: AlertPresenter,
  options: AlertOptions,
  confirmRole: string = AlertButtonRole.CONFIRM,
): Promise<DialogResult<T>> {
  const alert = await presentAlert(presenter, options);
  const { data, role } = await alert.onDidDismiss<T>();
  return { cancelled: role !== confirmRole, result: data as T };
}
