/*
 * Lets a navigation pass when the session has a residence, and otherwise refuses it and opens the
 * setup wizard. It waits for the session's bootstrap before it asks, and it consults the e-mail
 * guard so that only one of the two redirects.
 */
import { inject, Injectable } from '@angular/core';
import { CanActivate, CanActivateChild } from '@angular/router';
import { getLoggerForName } from '../../core/util/logging';
import {
  ResidenceSetupWizardSourceContext,
  ResidenceSetupWizardUtilityService,
} from '../../residences/services/residence-setup-wizard-utility.service';
import { AppSessionService } from '../../session/app-session.service';
import { HasVerifiedEmailGuard } from './has-verified-email.guard';

const logger = getLoggerForName('HasResidenceGuard');

/** Whoever has no residence sets one up first. */
@Injectable({ providedIn: 'root' })
export class HasResidenceGuard implements CanActivate, CanActivateChild {
  private readonly session = inject(AppSessionService);
  /**
   * Asked only for its present state through `isPassed()`; calling its `canActivate()` here would
   * start a second redirect.
   */
  private readonly emailGuard = inject(HasVerifiedEmailGuard);
  private readonly wizard = inject(ResidenceSetupWizardUtilityService);

  async canActivate(): Promise<boolean> {
    logger.debug('canActivate()');
    await this.session.waitForBootstrap();
    if (!this.session.isWithoutResidence) return true;
    // Both guards run at once. When the other one refuses, it alone leads elsewhere.
    if (this.emailGuard.isPassed()) {
      // A later task lets the refused navigation end before the wizard starts its own.
      setTimeout(() => {
        this.wizard
          .startResidenceSetupWizard(ResidenceSetupWizardSourceContext.HAS_RESIDENCE_GUARD)
          .catch((error) => logger.fatal('could not open the wizard', error));
      });
    }
    // Refuses also when the e-mail guard hasn't passed; then no wizard is opened from here.
    return false;
  }

  canActivateChild(): Promise<boolean> {
    return this.canActivate();
  }
}
