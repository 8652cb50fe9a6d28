import { inject, Injectable, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { injectLater } from '../../core/inject-later';
import { regardless } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { WizardEndService } from '../../ui/back/wizard-end.service';

const logger = getLoggerForName('ResidenceSetupWizardUtilityService');

/** From where the wizard was started. */
export enum ResidenceSetupWizardSourceContext {
  NEW_ACCOUNT = 'NEW_ACCOUNT',
  RESIDENCE_LIST = 'RESIDENCE_LIST',
  RESIDENCE_DASHBOARD = 'RESIDENCE_DASHBOARD',
  HAS_RESIDENCE_GUARD = 'HAS_RESIDENCE_GUARD',
}

const backRoutes: Record<ResidenceSetupWizardSourceContext, string> = {
  NEW_ACCOUNT: 'landing-tabs',
  RESIDENCE_LIST: 'residence-list',
  RESIDENCE_DASHBOARD: 'residence-list',
  HAS_RESIDENCE_GUARD: 'landing-tabs',
};

/** Starts the wizard that makes a residence, and leads back to where it was started. */
@Injectable({ providedIn: 'root' })
export class ResidenceSetupWizardUtilityService {
  private readonly navController = inject(NavController);
  private readonly wizardEnd = inject(WizardEndService);
  private readonly residences = injectLater(() =>
    import('./residence-manager.service').then((m) => m.ResidenceManagerService),
  );
  private readonly source = signal(ResidenceSetupWizardSourceContext.NEW_ACCOUNT);

  get sourceContext(): ResidenceSetupWizardSourceContext {
    return this.source();
  }

  get dynamicBackRouteFromSourceContext(): string {
    return backRoutes[this.sourceContext] ?? 'landing-tabs';
  }

  async startResidenceSetupWizard(
    source = ResidenceSetupWizardSourceContext.NEW_ACCOUNT,
    direction: 'Forward' | 'Root' = 'Forward',
  ): Promise<void> {
    this.source.set(source);
    // Without that code nothing was begun, and the navigation tells that the line is down.
    await regardless(this.residences().then((residences) => residences.startEditingResidence()));
    // Whoever is without a home would be led here again from the page before.
    const replaceUrl = this.dynamicBackRouteFromSourceContext === 'landing-tabs';
    await this.navController[`navigate${direction}`]('residence-setup-wizard', { replaceUrl });
  }

  /** A later step that was opened by itself, as by a reload or the browser's back button, has nothing to go on with. */
  returnToStartWithoutName({ name }: { name?: string }): void {
    if (!name) this.navController.navigateBack('residence-setup-wizard/residence-name', { replaceUrl: true });
  }

  async navigateBackToSourceContext(): Promise<void> {
    const route = this.dynamicBackRouteFromSourceContext;
    logger.debug(`navigateBackToSourceContext(): ${this.sourceContext} -> ${route}`);
    await this.wizardEnd.endAt(route);
  }
}
