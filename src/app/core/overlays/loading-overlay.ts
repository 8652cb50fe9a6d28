import type { LoadingController, LoadingOptions } from '@ionic/angular';
import { sleep } from '../util/async';
import { pageLanguage } from '../util/language';
import { getLoggerForName } from '../util/logging';

const logger = getLoggerForName('LoadingOverlay');

type Overlays = Pick<LoadingController, 'create'>;

const loadingWords: Partial<Record<string, string>> = { fr: 'Chargement', es: 'Cargando' };

/** What screen readers say for an overlay without a message, also before any dictionary is there. */
export function spokenLoadingName(): LoadingOptions {
  return { htmlAttributes: { 'aria-label': loadingWords[pageLanguage().slice(0, 2)] ?? 'Loading' } };
}

export function runWithLoadingOverlay<T>(controller: Overlays, action: () => Promise<T>): Promise<T> {
  return runWithLoadingOverlayOptions(controller, {}, action);
}

/** Leaves the screen free when the action ends before anybody would call it a wait. Only a failure waits for the fading. */
export async function runWithLateLoadingOverlay<T>(
  controller: Overlays,
  delay: number,
  action: () => Promise<T>,
): Promise<T> {
  const result = action();
  const ended = result.then(
    () => true,
    () => true,
  );
  const isQuick = await Promise.race([ended, sleep(delay)]);
  if (isQuick) return result;
  const overlay = runWithLoadingOverlay(controller, () => ended).catch((error) =>
    logger.warn('no loading overlay', error),
  );
  // The failure's alert is not to open while the overlay comes and goes.
  return result.catch(async (error: unknown) => {
    await overlay;
    throw error;
  });
}

/** Covers the screen while the action runs. The outcome is the action's, also when the overlay fails to close. */
export async function runWithLoadingOverlayOptions<T>(
  controller: Overlays,
  options: LoadingOptions,
  action: () => Promise<T>,
): Promise<T> {
  const overlay = await controller.create({ ...spokenLoadingName(), ...options });
  await overlay.present();
  try {
    return await action();
  } finally {
    await overlay.dismiss().catch((error) => logger.warn('could not close the loading overlay', error));
  }
}

/** Covers the screen with a short text that goes away by itself. */
export async function showMessageOverlay(controller: Overlays, text: string, durationMs: number): Promise<void> {
  const overlay = await controller.create({
    message: text,
    spinner: null,
    duration: durationMs,
    translucent: true,
  });
  await overlay.present();
}
