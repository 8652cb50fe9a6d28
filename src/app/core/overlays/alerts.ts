import type { AlertOptions } from '@ionic/angular';
import type { AlertController } from '@ionic/angular/alert-controller';
import { AlertButtonRole } from '../util/alert-button-role';
import { keepAnswer } from './keep-answer';
import { openOverlays } from './open-overlays';

export type AlertPresenter = Pick<AlertController, 'create'>;

/** The answer of a dialog or modal that produces a value. */
export interface DialogResult<T> {
  cancelled: boolean;
  result: T;
}

type Alert = HTMLIonAlertElement;
type Overlay = Alert | HTMLIonActionSheetElement;
const coming = new Map<string, Promise<Overlay>>();
const wordsOf = new WeakMap<object, string>();
const answering = new WeakSet<object>();

/** Opens the alert or action sheet. Where one with the same words is open or on its way, that one stands for both. */
export function presentOnce<Options, Element extends Overlay>(
  presenter: { create(options: Options): Promise<Element> },
  options: Options,
): Promise<Element> {
  const words = JSON.stringify(options);
  const open = openOverlays().find((overlay) => wordsOf.get(overlay) === words);
  if (open) return Promise.resolve(open as unknown as Element);
  let overlay = coming.get(words) as Promise<Element> | undefined;
  if (!overlay) {
    overlay = create(presenter, options, words).finally(() => coming.delete(words));
    coming.set(words, overlay);
  }
  return overlay;
}

async function create<Options, Element extends Overlay>(
  presenter: { create(options: Options): Promise<Element> },
  options: Options,
  words: string,
): Promise<Element> {
  const overlay = keepAnswer(await presenter.create(options));
  wordsOf.set(overlay, words);
  await overlay.present();
  return overlay;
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
export async function alertDismissedWithConfirm(alert: Pick<Alert, 'onDidDismiss'>): Promise<boolean> {
  return !(await answerOf(alert)).cancelled;
}

/** Asks, and hands over the dialog's data as it came, also when the person refused. */
export async function showAlertForResult<T = unknown>(
  presenter: AlertPresenter,
  options: AlertOptions,
  confirmRole: string = AlertButtonRole.CONFIRM,
): Promise<DialogResult<T>> {
  return answerOf(await presentOnce(presenter, options), confirmRole);
}

/** One answer is for who asked first, or one "yes" would be carried out twice. */
export function claimAnswer(overlay: object): boolean {
  const isFirst = !answering.has(overlay);
  answering.add(overlay);
  return isFirst;
}

/** To a second one that asks, every answer is a refusal. */
async function answerOf<T>(
  alert: Pick<Alert, 'onDidDismiss'>,
  confirmRole: string = AlertButtonRole.CONFIRM,
): Promise<DialogResult<T>> {
  if (!claimAnswer(alert)) return { cancelled: true, result: undefined as T };
  const { data, role } = await alert.onDidDismiss<T>();
  return { cancelled: role !== confirmRole, result: data as T };
}
