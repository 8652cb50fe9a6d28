import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getLoggerForName } from '../../core/util/logging';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { WizardEndService } from '../../ui/back/wizard-end.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { ActivityManagerService } from './activity-manager.service';

const logger = getLoggerForName('ActivityCreationWizardUtilityService');

const firstStep = '/activities/setup-wizard/select-device-actions';

/** Where the wizard was started, and so where it ends. */
export enum ActivityCreationWizardSourceContext {
  STANDARD = 'STANDARD',
  HOME_AWAY = 'HOME_AWAY',
}

/** Starts the wizard that creates an activity and leads back from it. */
@Injectable({ providedIn: 'root' })
export class ActivityCreationWizardUtilityService {
  private readonly session = inject(AppSessionService);
  private readonly switches = inject(IotSwitchManagerService);
  private readonly activities = inject(ActivityManagerService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly navigation = inject(NavController);
  private readonly wizardEnd = inject(WizardEndService);
  private source = ActivityCreationWizardSourceContext.STANDARD;

  get sourceContext(): ActivityCreationWizardSourceContext {
    return this.source;
  }

  get dynamicBackRouteFromSourceContext(): string {
    return this.source === ActivityCreationWizardSourceContext.HOME_AWAY
      ? `/residence-settings/home-away/setup-wizard/select-home-activity/${this.session.residenceId}`
      : '/landing-tabs/activities';
  }

  startActivityCreationWizard(source = ActivityCreationWizardSourceContext.STANDARD): Promise<boolean> {
    this.source = source;
    this.activities.startNewActivity();
    return this.navigation.navigateForward(firstStep);
  }

  /** A later step that was opened by itself, or after a new scene was begun, has nothing to go on with. */
  returnToStartWithoutDevices(): void {
    if (!this.activities.hasDevicesFor()) this.navigation.navigateBack(firstStep, { replaceUrl: true });
  }

  /** Without devices there is nothing to compose, so the person is offered to add one. */
  async onAddActivity(): Promise<void> {
    if (await this.switches.hasResidenceDevices()) await this.startActivityCreationWizard();
    else if (await this.alerts.showNoDevicesConfirmation('ACTIVITY'))
      await this.navigation.navigateForward('/enrollment');
  }

  navigateBackToSourceContext(): Promise<boolean> {
    const route = this.dynamicBackRouteFromSourceContext;
    logger.debug(`navigateBackToSourceContext(): ${this.source} -> ${route}`);
    return this.wizardEnd.endAt(route);
  }
}
