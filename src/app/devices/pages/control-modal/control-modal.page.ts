/*
 * Shows the buttons of one controller and runs what the pressed one is set up for. Entering opens
 * the controller through its manager. A press records the button as the target, and the
 * configuration type then picks the branch: run the linked activity, toggle the residence status,
 * do nothing, or offer to configure. Activities are watched by the tap failure service, while the
 * residence branch reports its own outcome in a toast.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { IotButton } from '../../../cloud/models/iot-button';
import { getLoggerForName } from '../../../core/util/logging';
import { ResidenceManagerService } from '../../../residences/services/residence-manager.service';
import { ActivityManagerService } from '../../../scenes/services/activity-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { presentToast } from '../../../ui/dialogs/present-toast';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { ModalController } from '../../../ui/modals/modal-controller';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { DeviceControlComponent } from '../../components/device-control.component';
import { FourButtonControllerControlsComponent } from '../../components/four-button-controller-controls.component';
import { getLinkedActivityId, IotButtonConfigurationType } from '../../models/iot-button';
import { FourButtonControllerManagerService } from '../../services/four-button-controller-manager.service';
import { IotSwitchManagerService } from '../../services/iot-switch-manager.service';

const logger = getLoggerForName('ControlModalPage');

/** Presses the buttons of a four-button controller. */
@Component({
  selector: 'app-control-modal',
  template: `
    <app-device-control [modelId]="modelId()">
      @if (device()?.connected) {
        @if (pageLoad.didFail) {
          <app-load-failure (retry)="ionViewWillEnter()" />
        }
        <app-four-button-controller-controls [iotButtons]="buttons()" (selected)="executeButtonActivity($event)" />
      }
    </app-device-control>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceControlComponent, FourButtonControllerControlsComponent, LoadFailureComponent],
})
export class ControlModalPage {
  private readonly session = inject(AppSessionService);
  private readonly manager = inject(FourButtonControllerManagerService);
  private readonly devices = inject(IotSwitchManagerService);
  private readonly activities = inject(ActivityManagerService);
  private readonly residences = inject(ResidenceManagerService);
  private readonly taps = inject(TapFailureService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly modals = inject(ModalController);
  private readonly navigation = inject(NavController);
  private readonly toasts = inject(ToastController);
  private readonly translate = injectTranslate();

  /**
   * Used for the residence status alone; activities go through the tap failure service instead.
   */
  private readonly switching = pageAction();

  readonly modelId = input(0);

  /**
   * Undefined while the session holds no switch with this id. The template then shows no buttons,
   * just as for a device that is not connected.
   */
  protected readonly device = computed(() => this.session.iotSwitches.get(this.modelId()));
  protected readonly pageLoad = pageLoad();
  protected readonly buttons = computed(() => this.manager.loadButtonsForSwitch(this.modelId()));

  ionViewWillEnter(): Promise<void> {
    // The retry in the template calls this method again, so a failed opening can be repeated
    // without leaving the modal.
    return this.pageLoad.run(() => this.manager.openController(this.modelId()));
  }

  /** Does what the button on the wall does; a button that does nothing yet can be configured. */
  protected async executeButtonActivity(button: IotButton): Promise<void> {
    logger.debug('executeButtonActivity() : ', button);
    // Set before the type is read, since that call is not told which button is meant.
    this.devices.targetIotButton = button;
    switch (this.manager.getButtonConfigurationType()) {
      case IotButtonConfigurationType.activity:
      case IotButtonConfigurationType.group:
      case IotButtonConfigurationType.toggle:
        // Three types share this branch because each runs an activity whose id is taken from the
        // button.
        return this.taps.watch(this.activities.executeActivity(getLinkedActivityId(button)));
      case IotButtonConfigurationType.homeaway:
        return this.switching.run(() => this.toggleResidenceStatus());
      case IotButtonConfigurationType.ifttt:
        // The press ends here without a message, as the app runs nothing for this type.
        return;
      case IotButtonConfigurationType.unconfigured:
        return this.offerConfiguration(button);
    }
  }

  private async toggleResidenceStatus(): Promise<void> {
    // Success is assumed and replaced if the call throws, so a single toast serves both outcomes.
    // The error is logged and goes no further: a failed toggle does not reject the promise that
    // the caller waits for.
    let outcome = 'ACTIVITY_RUN_SUCCESSFULLY';
    try {
      await this.residences.toggleResidenceStatus();
    } catch (error) {
      logger.error('activity ERROR: ', error);
      outcome = 'ACTIVITY_FAILED_TO_RUN';
    }
    await presentToast(this.toasts, this.translate(outcome), { position: 'bottom', duration: 2000 });
  }

  private async offerConfiguration({ id }: IotButton): Promise<void> {
    // Declining leaves the modal open and the manager's enrolment flag as it was.
    if (!(await this.alerts.showUnconfiguredIotButtonAlert())) return;
    // Cleared before navigating, so that the page opened next can already read it.
    this.manager.isInitialEnrollment = false;
    await this.navigation.navigateForward(['/button-type-selection', id]);
    // Comes after the awaited navigation, so the modal covers the change of pages; if the
    // navigation is rejected, the modal stays open.
    await this.modals.dismiss();
  }
}
