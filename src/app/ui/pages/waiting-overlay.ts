import { inject } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { TranslateService } from '@ngx-translate/core';
import { runWithLoadingOverlayOptions } from '../../core/overlays/loading-overlay';

/** Covers the screen while work runs, and says what it waits for. Call it where `inject` may be called. */
export function waitingOverlay(): <T>(messageKey: string, work: () => Promise<T>) => Promise<T> {
  const loading = inject(LoadingController);
  const translations = inject(TranslateService);
  return (messageKey, work) =>
    runWithLoadingOverlayOptions(loading, { message: translations.instant(messageKey) }, work);
}
