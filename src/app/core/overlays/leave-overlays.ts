import { AlertButtonRole } from '../util/alert-button-role';
import { openOverlays } from './open-overlays';

/** For a page that the person has not asked for here: what covers the present one must not cover it too. */
export async function leaveOverlays<T>(navigate: () => Promise<T>): Promise<T> {
  const overlays = openOverlays().filter((overlay) => !overlay.matches('ion-loading'));
  const result = await navigate();
  if (result === false) return result;
  await document.querySelector('ion-menu')?.close();
  await Promise.all(overlays.map((overlay) => overlay.dismiss(undefined, AlertButtonRole.CANCEL)));
  return result;
}
