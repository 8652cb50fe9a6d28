import { inject, Injectable } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { AlertDialogManagerService } from './alert-dialog-manager.service';
import { errorSummary } from './error-text';

const logger = getLoggerForName('TapFailureService');

/** For controls that show a tap at once and stay usable: tells when the cloud didn't follow, one dialog at a time. */
@Injectable({ providedIn: 'root' })
export class TapFailureService {
  private readonly dialogs = inject(AlertDialogManagerService);

  /** Never rejects. `takeBack` is for a control that holds the tap itself. */
  async watch(request: Promise<unknown>, takeBack?: () => void): Promise<void> {
    try {
      await request;
    } catch (error) {
      logger.warn('a tap was not carried out: ', errorSummary(error));
      takeBack?.();
      await this.dialogs.showGenericErrorAlert().catch((failure) => logger.warn('could not say so: ', failure));
    }
  }
}
