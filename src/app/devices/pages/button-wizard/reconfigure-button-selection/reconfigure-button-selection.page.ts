/*
 * Shows the buttons of a controller that is already set up and opens the summary of the one that
 * is tapped. To find the right summary, it works out what the button does now, loading the linked
 * activity if there is one. The result and the button are then stored in the shared services
 * before the page changes. Unlike ButtonTypeSelectorPage, which leads to the routes for making a
 * choice, this leads to the routes for reviewing one.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { IotButton } from '../../../../cloud/models/iot-button';
import { getLoggerForName } from '../../../../core/util/logging';
import { idFromAddress } from '../../../../core/util/values';
import { AppSessionService } from '../../../../session/app-session.service';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { pageLoad } from '../../../../ui/pages/page-load';
import { FourButtonControllerControlsComponent } from '../../../components/four-button-controller-controls.component';
import {
  getLinkedActivityId,
  IotButtonConfigurationType,
  recognizeIotButtonConfiguration,
} from '../../../models/iot-button';
import { buttonSummaryRoutes } from '../../../models/iot-button-routes';
import { FourButtonControllerManagerService } from '../../../services/four-button-controller-manager.service';
import { IotSwitchManagerService } from '../../../services/iot-switch-manager.service';

const logger = getLoggerForName('ReconfigureButtonSelectionPage');

/** Opens what a controller's buttons do, one at a time. */
@Component({
  selector: 'app-reconfigure-button-selection',
  template: `
    <app-wizard-page
      backAsRoot
      withoutCancel
      backRoute="/landing-tabs/devices"
      [heading]="'4BC_RECONFIGURE_BUTTONS.TITLE' | translate"
      [instruction]="'4BC_RECONFIGURE_BUTTONS.INSTRUCTIONS' | translate"
      [confirmText]="'COMMON.DONE' | translate"
      (confirm)="navigation.navigateBack('/landing-tabs/devices')"
    >
      @if (pageLoad.didFail) {
        <app-load-failure (retry)="ionViewWillEnter()" />
      }
      <app-four-button-controller-controls showIcon [iotButtons]="buttons()" (selected)="buttonSelected($event)" />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FourButtonControllerControlsComponent, LoadFailureComponent, TranslatePipe, WizardPageComponent],
})
export class ReconfigureButtonSelectionPage {
  private readonly session = inject(AppSessionService);
  private readonly manager = inject(FourButtonControllerManagerService);
  private readonly devices = inject(IotSwitchManagerService);
  protected readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });

  readonly id = input(0, { transform: idFromAddress });

  protected readonly pageLoad = pageLoad();
  /**
   * Follows the id in the address, as the enrollment page does, and reads the buttons from the
   * same manager.
   */
  protected readonly buttons = computed(() => this.manager.loadButtonsForSwitch(this.id()));

  ionViewWillEnter(): Promise<void> {
    // The flag is shared with the enrollment page, which sets it to true, so it is set back on
    // each entry here before the controller is opened.
    this.manager.isInitialEnrollment = false;
    return this.pageLoad.run(() => this.manager.openController(this.id()));
  }

  /**
   * Splits the work in two: recognizing the type may have to wait for the cloud, and what follows
   * needs its result. State is therefore changed only in the second part.
   */
  protected buttonSelected(button: IotButton): Promise<void> {
    logger.debug('buttonSelected() : ', button);
    return this.action.run(() => this.recognize(button), {
      done: (type) => {
        // Both services are told before navigating, because the route carries just the id. For
        // button 7 the summary gets 7 from the address and the type from the manager.
        this.devices.targetIotButton = button;
        this.manager.startChoice(button.id, type);
        return this.navigation.navigateForward([buttonSummaryRoutes[type], button.id]);
      },
    });
  }

  /**
   * Gives a type even if the activity can't be loaded: the error is logged, and recognition goes
   * on with the button alone.
   */
  private async recognize(button: IotButton): Promise<IotButtonConfigurationType> {
    const activityId = getLinkedActivityId(button);
    // Without a linked id there is nothing to fetch, so a button that has none is recognized
    // without waiting for a load.
    const activity = activityId
      ? await this.session
          .loadResidentialActivityById(activityId, true)
          .catch((error) => logger.error('error loading activity: ', error))
      : undefined;
    // The catch handler yields the result of the logger and not an activity; the fallback turns
    // that into a plain undefined, which is also what a button without a link passes.
    const type = recognizeIotButtonConfiguration(button, activity || undefined);
    logger.debug('buttonConfigurationType : ', type);
    return type;
  }
}
