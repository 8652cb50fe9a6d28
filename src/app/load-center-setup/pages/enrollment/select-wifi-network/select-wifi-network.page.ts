/*
 * Has the hub scan for Wi-Fi networks and lets the person pick the one it is to join. Entering the
 * page restores an earlier choice and starts a scan; the results are read from the Wi-Fi selection
 * service, which also takes the confirmed choice. The signal strength of that network then decides
 * whether the password page follows directly or the weak signal advice comes first.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { SignalStrengthThreshold } from '../../../../core/util/numbers';
import { WifiNetworkSelectionService } from '../../../../device-link/wifi/wifi-network-selection.service';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { NothingFoundComponent } from '../../../../enrollment/components/nothing-found.component';
import { TickListComponent } from '../../../../enrollment/components/tick-list.component';
import { networkRows } from '../../../../enrollment/models/tick-rows';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { waitingOverlay } from '../../../../ui/pages/waiting-overlay';
import { RadioGroupSelection } from '../../../../ui/radio-group-selection';
import { setupPage } from '../../../models/enrollment-flow';
import { LoadCenterCompositeEnrollmentApiService } from '../../../services/load-center-composite-enrollment-api.service';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

/** The networks that the hub sees. */
@Component({
  selector: 'app-load-center-enrollment-select-wifi-network',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      [heading]="'SELECT_YOUR_WIFI' | translate"
      [instruction]="'NOW_WILL_CONNECT_LOAD_CENTER_TO_HOME_NETWORK' | translate"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="!chosenNetwork()"
      [cancelText]="'I_DONT_SEE_MY_WIFI_NETWORK_TRY_AGAIN' | translate"
      (confirm)="onNetworkSelectionConfirmed()"
      (cancel)="loadWifiNetworks()"
    >
      <ion-buttons appLeaveSetup />
      @if (scanState() !== 'scanning') {
        @if (rows().length) {
          <app-tick-list [rows]="rows()" [selection]="selection" />
        } @else if (scanState() === 'failed') {
          <app-load-failure (retry)="loadWifiNetworks()" />
        } @else {
          <app-nothing-found titleKey="" messageKey="DID_NOT_FIND_HARLUND_DEVICES" size="md" />
        }
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    LeaveSetupButtonComponent,
    LoadFailureComponent,
    NothingFoundComponent,
    TickListComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterEnrollmentSelectWifiNetworkPage {
  private readonly api = inject(LoadCenterCompositeEnrollmentApiService);
  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  private readonly wifi = inject(WifiNetworkSelectionService);
  private readonly navigation = inject(NavController);
  private readonly behindOverlay = waitingOverlay();
  private readonly action = pageAction({ endsWithPage: true });

  /**
   * Starts as 'scanning' so that neither the failure view nor the "nothing found" text shows
   * before the first scan has ended.
   */
  protected readonly scanState = signal<'scanning' | 'scanned' | 'failed'>('scanning');
  protected readonly selection = new RadioGroupSelection<string>();
  protected readonly rows = computed(() => networkRows(this.wifi.networks));
  /**
   * Matches by SSID against the present list, so a remembered network that the hub no longer sees
   * gives undefined and keeps the confirm button disabled. If several entries share an SSID, the
   * first one is taken.
   */
  protected readonly chosenNetwork = computed(() =>
    this.wifi.networks.find(({ ssid }) => this.selection.isSelected(ssid)),
  );

  ionViewWillEnter(): void {
    // Set at every entry, before the scan. Without an earlier target the selection is cleared.
    this.selection.selected = this.wifi.targetNetwork?.ssid;
    void this.loadWifiNetworks();
  }

  /**
   * Shared by page entry, the retry button and the cancel button. The scan itself runs behind the
   * waiting overlay, while scanState hides the list until the outcome is known.
   */
  protected loadWifiNetworks(): Promise<void> {
    const scan = () => {
      this.scanState.set('scanning');
      return this.api.getWifiNetworks();
    };
    return this.action.run(() => this.behindOverlay(scan, 'LOADING_WIFI_NETWORKS'), {
      done: () => this.scanState.set('scanned'),
      failed: (error) => {
        // The state changes before the dialog opens, so the page behind it is already up to date.
        // The failure view appears only if the service holds no networks; rows from an earlier
        // scan take precedence in the template.
        this.scanState.set('failed');
        return this.setup.showWifiScanErrorDialog(error);
      },
    });
  }

  protected async onNetworkSelectionConfirmed(): Promise<void> {
    // Stores the choice in the service before navigating, so that the next pages need no route
    // parameter. The assertion relies on the disabled confirm button.
    const { signalStrength } = await this.wifi.selectNetwork(this.chosenNetwork()!);
    // The limit belongs to the weak side: a strength equal to WEAK leads to the advice page, and
    // only a higher one goes straight to the password.
    const isWeak = signalStrength <= SignalStrengthThreshold.WEAK;
    await this.navigation.navigateForward(setupPage(isWeak ? 'weak-wifi-signal-detected' : 'enter-wifi-password'));
  }
}
