import { inject } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { runWithLoadingOverlayOptions } from '../../core/overlays/loading-overlay';
import { injectTranslate } from '../language/inject-translate';

/** Covers the screen while work runs, and says what it waits for. Call it where `inject` may be called. */
export function waitingOverlay(): <T>(messageKey: string, work: () => Promise<T>) => Promise<T> {
  const loading = inject(LoadingController);
  const translate = injectTranslate();
  return (messageKey, work) => runWithLoadingOverlayOptions(loading, { message: translate(messageKey) }, work);
}
