/*
 * Guides the person into the phone's Wi-Fi settings and waits for the hub to answer over its own
 * network. The connection state machine drives the texts and the button, while the page's action
 * holds the running attempt. Once the hub answers, the page initializes the direct connection and
 * picks the next step: the choice of network, or the breaker wizard. Entering resets the state
 * machine and leaving cancels it, so no wait outlives the visit.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../../core/util/logging';
import { WifiDirectConnectionStateMachineService } from '../../../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { OpenWifiSettingsViewComponent } from '../../../../enrollment/components/open-wifi-settings-view.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { setupPage } from '../../../models/enrollment-flow';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../services/load-center-breaker-setup-wizard-utility.service';
import { LoadCenterCompositeEnrollmentApiService } from '../../../services/load-center-composite-enrollment-api.service';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

const logger = getLoggerForName('LoadCenterEnrollmentOpenWifiSettingsPage');

/** The person joins the hub's access point in the phone's settings, and the app waits until the hub answers. */
@Component({
  selector: 'app-load-center-enrollment-open-wifi-settings',
  template: `
    @let offersSettings = connection.isInitialStateActive || connection.showCancelOptions;
    @let didFail = connection.isErrorStateActive;
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      [heading]="'CONNECT_HLC' | translate"
      [confirmText]="(didFail ? 'RETRY' : offersSettings ? 'GO_TO_MY_WIFI_SETTINGS' : '') | translate"
      [cancelText]="'LOAD_CENTER_NOT_IN_LIST' | translate"
      [withoutCancel]="didFail"
      (confirm)="didFail ? connection.reset() : onTriggerDirectConnectionProcess()"
      (cancel)="onNotInList()"
    >
      <ion-buttons appLeaveSetup />
      <app-open-wifi-settings-view
        enrollmentType="load-center"
        [state]="connection.state"
        [showCancelOptions]="connection.showCancelOptions"
        [productType]="'LOAD_CENTER_ABBREV' | translate"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LeaveSetupButtonComponent, OpenWifiSettingsViewComponent, TranslatePipe, WizardPageComponent],
})
export class LoadCenterEnrollmentOpenWifiSettingsPage {
  private readonly api = inject(LoadCenterCompositeEnrollmentApiService);
  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  private readonly wizard = inject(LoadCenterBreakerSetupWizardUtilityService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });
  /**
   * The button follows its state, with failure checked first: after an error it reads RETRY and
   * only resets. In the initial state, or once cancel options show, it leads to the settings;
   * otherwise its text is empty.
   */
  protected readonly connection = inject(WifiDirectConnectionStateMachineService);

  /** People also come back here from a failed join or from Bluetooth, so every visit readies the phone anew. */
  ionViewWillEnter(): void {
    this.connection.reset();
    // Not awaited, so the button works at once. A failure is merely logged, as the person can
    // still try to connect.
    this.api.redirectEnrollmentFlowToWifi().catch((error) => logger.warn('could not prepare the phone: ', error));
  }

  /**
   * Ends a wait that is still running; otherwise the hub's answer could arrive while another page
   * is showing.
   */
  ionViewWillLeave(): void {
    this.connection.resetAndCancelProcess();
  }

  /** During a wait it only opens the settings again. */
  protected onTriggerDirectConnectionProcess(): Promise<unknown> {
    // The button can come back during a wait, when the cancel options show. A second tap must not
    // start a second attempt beside the first, so it goes past the action.
    if (this.action.isBusy()) return this.connection.openWifiSettingsDynamic();
    return this.action.run((left) => this.connect(left), {
      done: (goOn) => goOn?.(),
      // The error goes to the state machine, not to a dialog: its error state is what turns the
      // button into RETRY.
      failed: (error) => this.connection.cancelWithError(error),
    });
  }

  protected onNotInList(): Promise<boolean> {
    return this.navigation.navigateForward(setupPage('load-center-enrollment-not-available'));
  }

  /** Gives the way to the next step, or nothing when the hub never answered. */
  private async connect(left: AbortSignal): Promise<(() => Promise<boolean>) | undefined> {
    // Resolves before the hub is reachable; the waiting itself is done by the next call.
    await this.connection.openWifiSettingsDynamic();
    // The person may leave while the settings are being opened, so this is checked before the wait
    // begins. No answer gives undefined, and done then stays on the page without treating it as a
    // failure.
    if (left.aborted || !(await this.connection.startDirectConnectionProcess())) return undefined;
    // Has to come after the answer, since there is no hub to talk to before, and ahead of the
    // question about its breakers.
    await this.api.initializeDirectConnection();
    // A flow that is only about the network skips the breakers, so the hub is not asked for them.
    if (this.setup.activeFlowRequiresJumpToNetworkJoin) {
      return () => this.navigation.navigateForward(setupPage('wifi-ethernet-fork'));
    }
    const hasBreakers = await this.api.doesConnectedLoadCenterHaveDiscoveredBreakers();
    // Returns the step instead of taking it, so that the navigation happens in done, after the
    // attempt has finished.
    return () => this.wizard.openEnrollmentBreakerSteps(hasBreakers);
  }
}
