import type { ToastOptions } from '@ionic/angular';
import { ToastController } from '@ionic/angular/toast-controller';

/** Shows a toast. Options of the caller replace the default place and duration altogether. */
export async function presentToast(
  presenter: Pick<ToastController, 'create'>,
  message: string,
  options: ToastOptions = { position: 'bottom', duration: 25000 },
): Promise<HTMLIonToastElement> {
  const toast = await presenter.create({ ...options, message });
  await toast.present();
  return toast;
}
