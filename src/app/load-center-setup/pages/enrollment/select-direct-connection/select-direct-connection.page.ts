/*
 * Scans for hubs over Bluetooth, lists them as they are held by the Bluetooth service, and
 * connects to the one that is picked. Entering the page starts a scan and leaving it stops the
 * scan and the progress timer. Confirming connects first and then goes either to the factory reset
 * page or to the breaker steps, depending on the flow held in the enrollment utility service. The
 * cancel button is the other way on: it prepares the full Wi-Fi flow and opens the Wi-Fi settings
 * page.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import {
  BluetoothDiagnosticsError,
  BluetoothDiagnosticsService,
} from '../../../../core/permissions/bluetooth-diagnostics.service';
import { PermissionsPrimingService } from '../../../../core/permissions/permissions-priming.service';
import { EstimatedProgressTimer } from '../../../../core/util/estimated-progress-timer';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { NothingFoundComponent } from '../../../../enrollment/components/nothing-found.component';
import { TickListComponent } from '../../../../enrollment/components/tick-list.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { waitingOverlay } from '../../../../ui/pages/waiting-overlay';
import { RadioGroupSelection } from '../../../../ui/radio-group-selection';
import { setupPage } from '../../../models/enrollment-flow';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../services/load-center-breaker-setup-wizard-utility.service';
import { LoadCenterCompositeEnrollmentApiService } from '../../../services/load-center-composite-enrollment-api.service';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';
import { LOAD_CENTER_SCAN_MS } from '../../../services/transports/load-center-ble-enrollment.service';

/** The hubs that the phone hears over Bluetooth. */
@Component({
  selector: 'app-load-center-enrollment-select-direct-connection',
  template: `
    @let isScanning = scanStart.isBusy() || bluetooth.isBleScanActive;
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      [heading]="'SELECT_YOUR_DEVICE' | translate"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="!selectedDevice()"
      [alternativeText]="isScanning ? '' : ('RESCAN' | translate)"
      [cancelText]="'I_DONT_SEE_MY_DEVICE_SCAN_AGAIN' | translate"
      [withoutCancel]="setup.isBleFactoryResetFlow"
      [progress]="isScanning ? timer.elapsedRatio : undefined"
      (confirm)="onConfirmDeviceSelection()"
      (alternative)="reloadDeviceList()"
      (cancel)="onDontSeeMyDeviceSelected()"
    >
      <ion-buttons appLeaveSetup />
      @if (isScanning) {
        <p class="note">{{ 'LOAD_CENTER_REBOOT_DURATION_MESSAGE' | translate }}</p>
        <p class="scan"><ion-spinner name="crescent" aria-hidden="true" /> {{ 'SCAN_HLC' | translate }}</p>
      }
      @if (rows().length) {
        <p>{{ 'SELECT_A_DEVICE_TO_PROCEED' | translate }}</p>
        <app-tick-list [rows]="rows()" [selection]="selection" />
      } @else if (!isScanning) {
        <app-nothing-found titleKey="" messageKey="DID_NOT_FIND_HARLUND_DEVICES" />
      }
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  styles: `
    .note {
      font: var(--app-type-note);
      font-style: italic;
    }
    .scan {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--app-space-3);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonSpinner,
    LeaveSetupButtonComponent,
    NothingFoundComponent,
    TickListComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterEnrollmentSelectDirectConnectionPage {
  private readonly api = inject(LoadCenterCompositeEnrollmentApiService);
  private readonly wizard = inject(LoadCenterBreakerSetupWizardUtilityService);
  private readonly permissions = inject(PermissionsPrimingService);
  private readonly diagnostics = inject(BluetoothDiagnosticsService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly navigation = inject(NavController);
  private readonly behindOverlay = waitingOverlay();
  private readonly action = pageAction({ endsWithPage: true });
  protected readonly setup = inject(LoadCenterEnrollmentUtilityService);
  protected readonly bluetooth = this.api.bluetooth;

  /**
   * Kept apart from the action used for connecting, because the template reads its busy state to
   * tell that a scan is being started. Together with isBleScanActive it hides the rescan button
   * and the "nothing found" text during a scan.
   */
  protected readonly scanStart = pageAction({ endsWithPage: true });
  /**
   * The progress shown is time passed against the planned scan length, not a count of hubs found.
   * The template drops it as soon as no scan is running.
   */
  protected readonly timer = new EstimatedProgressTimer(LOAD_CENTER_SCAN_MS);
  protected readonly selection = new RadioGroupSelection<string>();
  protected readonly rows = computed(() =>
    this.bluetooth.scannedDevices.map(({ id, displayName }) => ({ value: id, label: displayName })),
  );
  /**
   * Looked up in the current scan results instead of being stored. If the picked hub is missing
   * after a rescan, this becomes undefined and the confirm button is disabled, although the
   * selection may still hold the old id.
   */
  protected readonly selectedDevice = computed(() =>
    this.bluetooth.scannedDevices.find(({ id }) => this.selection.isSelected(id)),
  );

  ionViewWillEnter(): void {
    void this.reloadDeviceList();
  }

  /**
   * Leaving for any page ends the scan, including the move forward after a hub was picked. The
   * hook does not wait for the scan to stop.
   */
  ionViewWillLeave(): void {
    this.timer.stop();
    void this.bluetooth.stopScan();
  }

  /**
   * Serves both the first scan and the rescan button. The timer is started before the scan, so the
   * progress counts from the request and includes the time the scan takes to get going.
   */
  protected reloadDeviceList(): Promise<void> {
    this.timer.start();
    return this.scanStart.run(
      async (left) => {
        await this.bluetooth.scanForLoadCenterBleDevices();
        // The page can be left while the scan call is still pending, in which case
        // ionViewWillLeave may have asked for a stop too early. Stopping once more after the call
        // returns keeps a scan from running on behind another page.
        if (left.aborted) await this.bluetooth.stopScan();
      },
      { failed: () => this.permissions.showDynamicBluetoothStatusErrorDialog() },
    );
  }

  protected onConfirmDeviceSelection(): Promise<void> {
    // Read once, so that the connection step and the choice of the next page follow the same flow
    // even if the service changes in between.
    const { isBleFactoryResetFlow } = this.setup;
    const connect = async () => {
      // The non-null assertion rests on the confirm button being disabled while selectedDevice is
      // undefined. A new caller would have to keep that condition.
      await this.api.establishBluetoothTransport(this.selectedDevice()!);
      // The hub can be asked about its breakers only once the transport stands, hence the order.
      // In the factory reset flow the && stops at false and the question is skipped; done does not
      // use the answer there.
      return !isBleFactoryResetFlow && this.api.doesConnectedLoadCenterHaveDiscoveredBreakers();
    };
    return this.action.run(() => this.behindOverlay(connect, 'CONNECTING'), {
      done: (hasBreakers) =>
        isBleFactoryResetFlow
          ? this.navigation.navigateForward(setupPage('factory-reset'))
          : this.wizard.openEnrollmentBreakerSteps(hasBreakers),
      failed: () => this.explainFailedConnection(),
    });
  }

  /**
   * The template hides this button in the factory reset flow, so the change to Wi-Fi is offered
   * only for ordinary enrollment.
   */
  protected onDontSeeMyDeviceSelected(): Promise<void> {
    return this.action.run(() => this.api.initializeForFullWifiEnrollmentFlow(), {
      done: () => this.navigation.navigateForward(setupPage('open-wifi-settings')),
    });
  }

  /** Where nothing is wrong with the phone's Bluetooth, the failure is told all the same. */
  private async explainFailedConnection(): Promise<void> {
    // The phone's Bluetooth state is asked for after the failure, and it decides which dialog
    // appears: NONE gives the generic alert, any other value the Bluetooth status dialog.
    const isBluetoothFine = (await this.diagnostics.getNextAuthorizationError()) === BluetoothDiagnosticsError.NONE;
    await (isBluetoothFine
      ? this.alerts.showGenericErrorAlert()
      : this.permissions.showDynamicBluetoothStatusErrorDialog());
  }
}
