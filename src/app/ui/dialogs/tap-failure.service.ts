import { inject, Injectable } from '@angular/core';
import { CloudAuth } from '../../cloud/cloud-auth';
import { getLoggerForName } from '../../core/util/logging';
import { AlertDialogManagerService } from './alert-dialog-manager.service';
import { errorSummary } from './error-text';

const logger = getLoggerForName('TapFailureService');

/** For controls that show a tap at once and stay usable: tells when the cloud didn't follow, one dialog at a time. */
@Injectable({ providedIn: 'root' })
export class TapFailureService {
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly auth = inject(CloudAuth);

  /** Never rejects, and tells nobody else than who tapped. `takeBack` is for a control that holds the tap itself. */
  async watch(
    request: Promise<unknown>,
    takeBack?: () => void,
    tell: (error: unknown) => Promise<unknown> = () => this.alerts.showGenericErrorAlert(),
  ): Promise<void> {
    const isForSamePerson = this.rememberPerson();
    try {
      await request;
    } catch (error) {
      logger.warn('a tap was not carried out: ', errorSummary(error));
      takeBack?.();
      if (!isForSamePerson()) return;
      await tell(error).catch((failure) => logger.warn('could not say so: ', failure));
    }
  }

  /** For what is told later: whether the person who taps now is still the one who is signed in. */
  rememberPerson(): () => boolean {
    const signIn = this.auth.getAccessTokenId();
    return () => this.auth.getAccessTokenId() === signIn;
  }
}
