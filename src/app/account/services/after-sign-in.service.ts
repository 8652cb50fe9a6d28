import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import {
  ResidenceSetupWizardSourceContext,
  ResidenceSetupWizardUtilityService,
} from '../../residences/services/residence-setup-wizard-utility.service';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { HcsAppManagerService } from '../../session/hcs-app-manager.service';

/** The way into the app for somebody who has just signed in. */
@Injectable({ providedIn: 'root' })
export class AfterSignInService {
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly hcsApps = inject(HcsAppManagerService);
  private readonly residenceWizard = inject(ResidenceSetupWizardUtilityService);
  private readonly navigation = inject(NavController);

  private logins = 0;

  /** While somebody signs in by hand, nothing else loads their session or leads them anywhere. */
  get isSigningIn(): boolean {
    return this.logins > 0;
  }

  async signIn(login: () => Promise<void>): Promise<void> {
    this.logins++;
    try {
      await login();
    } finally {
      this.logins--;
    }
  }

  /** Loads what the person has, and leads to the page that comes first for them. */
  async enterApp(direction: 'Forward' | 'Root'): Promise<void> {
    const baseModels = this.session.initialize();
    await Promise.all([baseModels, this.hcsApps.initialize(baseModels)]);
    await this.openFirstPage(direction);
  }

  async openFirstPage(direction: 'Forward' | 'Root'): Promise<void> {
    if (!this.account.personEmailVerified) {
      await this.navigation[`navigate${direction}`]('/registration/verify-email');
    } else if (this.session.residences.isEmpty()) {
      await this.residenceWizard.startResidenceSetupWizard(ResidenceSetupWizardSourceContext.NEW_ACCOUNT, direction);
    } else {
      // Nothing may stay beneath the tabs, or the back key would have somewhere to go. The browser's led to the login.
      await this.navigation.navigateRoot('landing-tabs', { animationDirection: 'forward', replaceUrl: true });
    }
  }
}
