import { inject } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { runWithLoadingOverlayOptions } from '../../core/overlays/loading-overlay';
import { injectTranslate } from '../language/inject-translate';

/** Covers the screen while work runs, and may say what it waits for. Call it where `inject` may be called. */
export function waitingOverlay(): <T>(work: () => Promise<T>, messageKey?: string) => Promise<T> {
  const loadings = inject(LoadingController);
  const translate = injectTranslate();
  return (work, messageKey) =>
    runWithLoadingOverlayOptions(loadings, messageKey ? { message: translate(messageKey) } : {}, work);
}
