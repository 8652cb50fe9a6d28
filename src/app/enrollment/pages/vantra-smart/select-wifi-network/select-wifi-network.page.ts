/*
 * Scans, through the linked device, for the networks it can see and lets the person pick one. Each
 * entry starts a scan that fills the shared network selection, from which the rows are derived,
 * while a timer estimates the progress. The end of the scan decides the mode: a list, or a page
 * that offers another scan. A ticked row is written to the selection service at once, so
 * confirming only has to navigate to the password step. Leaving stops both the timer and, where
 * the transport supports it, the scan.
 */
import { ChangeDetectionStrategy, Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { followToEnd } from '../../../../core/util/async';
import { EstimatedProgressTimer } from '../../../../core/util/estimated-progress-timer';
import { WifiNetworkSelectionService } from '../../../../device-link/wifi/wifi-network-selection.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { RadioGroupSelection } from '../../../../ui/radio-group-selection';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { NothingFoundComponent } from '../../../components/nothing-found.component';
import { ScanListViewComponent } from '../../../components/scan-list-view.component';
import { networkRows } from '../../../models/tick-rows';
import { VantraSmartCompositeEnrollmentApiService } from '../../../services/composite-enrollment-api.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

/**
 * One minute, used for the progress display alone: it sets no time limit, and a scan goes on until
 * its stream ends or the page is left.
 */
const ESTIMATED_SCAN_MS = 60_000;

/** Lists the networks that the device sees, growing while it scans. */
@Component({
  selector: 'app-vantra-smart-enrollment-select-wifi-network',
  template: `
    @if (mode() === 'nothing' || mode() === 'failed') {
      <app-wizard-page
        backRoute="/enrollment/vantra-smart/preflight-check"
        asksBeforeBack
        [heading]="'SELECT_YOUR_WIFI' | translate"
        [confirmText]="'SCAN_AGAIN' | translate"
        [cancelText]="'CONTACT_SUPPORT_SHORT' | translate"
        (confirm)="scanAgain()"
        (cancel)="wizard.navigateToSupportContactInfo()"
        (back)="wizard.onNavigateBackFromWifiNetworkSelection()"
      >
        <ion-buttons appLeaveSetup />
        <app-nothing-found
          size="xl"
          titleKey="PONDERING"
          [messageKey]="mode() === 'failed' ? 'COULD_NOT_LOAD_WIFI_NETWORKS' : 'DID_NOT_FIND_WIFI_NETWORKS'"
        />
      </app-wizard-page>
    } @else {
      <app-scan-list-view
        backRoute="/enrollment/vantra-smart/preflight-check"
        asksBeforeBack
        [heading]="'SELECT_YOUR_WIFI' | translate"
        [summary]="'NOW_WILL_CONNECT_PRODUCT_TO_HOME_NETWORK' | translate"
        [scanningText]="'LOADING_WIFI_NETWORKS' | translate"
        [rescanText]="'I_DONT_SEE_MY_WIFI_NETWORK' | translate"
        [rows]="rows()"
        [selection]="choice"
        [isScanning]="mode() === 'scanning'"
        [progress]="progress.elapsedRatio"
        (confirm)="wizard.navigateTo('enter-wifi-password')"
        (rescan)="loadWifiNetworks()"
        (back)="wizard.onNavigateBackFromWifiNetworkSelection()"
      >
        <ion-buttons appLeaveSetup />
      </app-scan-list-view>
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    LeaveSetupButtonComponent,
    NothingFoundComponent,
    ScanListViewComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class VantraSmartEnrollmentSelectWifiNetworkPage {
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly api = inject(VantraSmartCompositeEnrollmentApiService);
  private readonly selection = inject(WifiNetworkSelectionService);
  private readonly scan = pageAction({ endsWithPage: true });

  /**
   * Picks the view: `scanning` and `listed` share the list, `nothing` and `failed` share the page
   * with the repeat button and differ in their message.
   */
  protected readonly mode = signal<'scanning' | 'listed' | 'nothing' | 'failed'>('scanning');
  protected readonly progress = new EstimatedProgressTimer(ESTIMATED_SCAN_MS);
  protected readonly rows = computed(() =>
    networkRows(this.selection.networks, { withBars: this.context.canTargetApiShowNetworkRssi }),
  );
  /** An emptied choice leaves the network chosen, so that the next list brings back what was typed for it. */
  protected readonly choice = new RadioGroupSelection<string>((name) => {
    // Rows are known by name here, so of two networks with the same `displaySsid` the first is
    // taken. A cleared choice matches no name and therefore selects nothing.
    const network = this.selection.networks.find(({ displaySsid }) => displaySsid === name);
    if (network) void this.selection.selectNetwork(network);
  });

  constructor() {
    // Covers a page that is destroyed without `ionViewWillLeave` having run.
    inject(DestroyRef).onDestroy(() => this.progress.stop());
  }

  ionViewWillEnter(): Promise<void> {
    // Takes back a former "stay connected" answer: whoever reaches this list is choosing a
    // network, so the join must not skip the credentials.
    this.context.skipWifiCredentialsForJoinProcedure = false;
    return this.loadWifiNetworks();
  }

  ionViewWillLeave(): void {
    this.progress.stop();
    // Does nothing for transports whose configuration doesn't have `stopsNetworkScan`.
    this.api.terminateActiveWifiNetworkScan();
  }

  /** A device that has broken its link answers no scan: it has to be found first. */
  protected scanAgain(): Promise<unknown> {
    // Compared with `false` on purpose: a transport that leaves the property undefined doesn't
    // count as lost, and is scanned again.
    const isLost = this.api.target.hasConnectedDeviceTransport === false;
    // A lost device takes the same way as the back button, instead of starting a scan that could
    // only fail.
    return isLost ? this.wizard.onNavigateBackFromWifiNetworkSelection() : this.loadWifiNetworks();
  }

  protected loadWifiNetworks(): Promise<void> {
    const load = async (left: AbortSignal) => {
      this.choice.resetSelection();
      this.mode.set('scanning');
      this.progress.start();
      try {
        await followToEnd(this.api.vsEnrollmentLoadRemoteConnections(), left);
      } finally {
        // Runs after a failure too, and before `done` or `failed`, so the progress is completed
        // before the mode changes. When the page has been left, `ionViewWillLeave` has already
        // stopped the timer and there is nothing to complete.
        if (!left.aborted) await this.progress.complete();
      }
    };
    return this.scan.run(load, {
      // Judged by the rows after the stream has ended: three rows give `listed`, none gives
      // `nothing`. An empty result is thus not an error.
      done: () => this.mode.set(this.rows().length ? 'listed' : 'nothing'),
      failed: () => this.mode.set('failed'),
    });
  }
}
