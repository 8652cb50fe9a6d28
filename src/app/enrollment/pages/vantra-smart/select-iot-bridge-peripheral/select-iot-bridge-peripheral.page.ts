/*
 * Lists the devices that the bridges report and puts the picked one into the context for the join
 * step. Entering the page and asking for another scan share one reload, which sets the scan signal
 * that chooses between the failure and the nothing-found content. Rescans are counted, and from
 * the limit on the troubleshooting modal follows a scan whether it succeeded or failed. The rows
 * come from the context's connection list, not from a result of the reload.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { untilAborted } from '../../../../core/util/async';
import { getLoggerForName } from '../../../../core/util/logging';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { waitingOverlay } from '../../../../ui/pages/waiting-overlay';
import { RadioGroupSelection } from '../../../../ui/radio-group-selection';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { NothingFoundComponent } from '../../../components/nothing-found.component';
import { ScanListViewComponent } from '../../../components/scan-list-view.component';
import { stepRoute } from '../../../models/enrollment-steps';
import { networkRows } from '../../../models/tick-rows';
import { VantraSmartCompositeEnrollmentApiService } from '../../../services/composite-enrollment-api.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import type { VantraSmartTwoWireEnrollmentApiService } from '../../../services/transports/two-wire-enrollment-api.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

const logger = getLoggerForName('VantraSmartEnrollmentSelectIotBridgePeripheralPage');

/** From this press of "Scan again" on, help is offered too. */
const PRESSES_BEFORE_HELP = 2;

/** The two-wire devices in enrollment mode that the residence's bridges hear. */
@Component({
  selector: 'app-vantra-smart-enrollment-select-iot-bridge-peripheral',
  template: `
    <app-scan-list-view
      [heading]="'SELECT_YOUR_DEVICE' | translate"
      [backRoute]="backRoute"
      [summary]="
        'BRIDGE_FOUND_THESE_DEVICES'
          | translate: { bridgeName: bridgeName(), deviceNamePlural: 'NO_NEUTRAL_SWITCHES' | translate }
      "
      [rows]="rows()"
      [selection]="selection"
      (confirm)="wizard.navigateToBridgePeripheralJoin()"
      (rescan)="onPeripheralMissing()"
    >
      <ion-buttons appLeaveSetup />
      @if (scan() === 'failed') {
        <app-load-failure text="BRIDGE_SCAN_FAILED" (retry)="onPeripheralMissing()" />
      } @else if (scan() === 'done') {
        <app-nothing-found />
      }
    </app-scan-list-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    LeaveSetupButtonComponent,
    LoadFailureComponent,
    NothingFoundComponent,
    ScanListViewComponent,
    TranslatePipe,
  ],
})
export class VantraSmartEnrollmentSelectIotBridgePeripheralPage {
  private readonly context = inject(VantraSmartEnrollmentContextService);
  /**
   * Taken once, when the page is created, and the cast checks nothing at run time. The composite
   * must therefore already point at the two-wire transport.
   */
  private readonly twoWire = inject(VantraSmartCompositeEnrollmentApiService)
    .target as VantraSmartTwoWireEnrollmentApiService;
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly behindOverlay = waitingOverlay();
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly action = pageAction({ endsWithPage: true });
  /**
   * Counts rescans since the page was entered, including the retry button of the failure notice
   * but not the scan on entry.
   */
  private missingCounter = 0;

  protected readonly backRoute = stepRoute('preflight-check');
  protected readonly scan = signal<'running' | 'done' | 'failed'>('running');
  protected readonly rows = computed(() => networkRows(this.context.remoteConnectionList));
  /**
   * The row's value is matched against ssid, the same field for these devices as for networks. A
   * value that no entry carries puts null into the context, so an earlier device does not linger
   * there.
   */
  protected readonly selection = new RadioGroupSelection<string>((nodeId) => {
    this.context.remoteConnection = this.context.remoteConnectionList.find(({ ssid }) => ssid === nodeId) ?? null;
  });
  /**
   * A target bridge is named alone. Without one, the names of all reporting bridges are joined, as
   * in "Attic, Hall".
   */
  protected readonly bridgeName = computed(() => {
    const { targetBridge, reportingBridges } = this.twoWire;
    return (targetBridge ? [targetBridge] : reportingBridges).map(({ name }) => name).join(', ');
  });

  /**
   * Has no handlers of its own for the outcome, so the first scan does not lead to help; its
   * failure still shows through the scan signal.
   */
  ionViewWillEnter(): Promise<void> {
    this.missingCounter = 0;
    return this.action.run((left) => this.reloadPeripherals(left));
  }

  protected onPeripheralMissing(): Promise<void> {
    return this.action.run(
      (left) => {
        // Counted before the scan starts, so the running press is included when its outcome is
        // handled.
        this.missingCounter++;
        return this.reloadPeripherals(left);
      },
      { done: () => this.offerHelpIfDue(), failed: (error) => this.reportAndOfferHelp(error) },
    );
  }

  /** A bridge may take minutes, so the overlay goes with the page. */
  private async reloadPeripherals(left: AbortSignal): Promise<void> {
    // Cleared before the list is loaded again, since the device picked earlier may be gone from
    // the new one.
    this.selection.resetSelection();
    this.scan.set('running');
    try {
      await this.behindOverlay(() => untilAborted(this.twoWire.loadAllEnrollableIotBridgePeripherals(), left));
      this.scan.set('done');
    } catch (error) {
      this.scan.set('failed');
      // Thrown on for the action's failed handler. The signal alone would show the notice, but
      // bring neither the alert nor the offer of help.
      throw error;
    }
  }

  private async offerHelpIfDue(): Promise<void> {
    // With the limit at 2, the first press stops here and the second goes on, as does each later
    // one until the page is entered again.
    if (this.missingCounter < PRESSES_BEFORE_HELP) return;
    logger.warn('the device is still missing after this many scans: ', this.missingCounter);
    // The inner await comes first: the modal's answer is what the wizard then acts on.
    await this.wizard.performEnrollmentTroubleshootingAction(
      await this.wizard.showEnrollmentTroubleshootingModalForResult(),
    );
  }

  private async reportAndOfferHelp(error: unknown): Promise<void> {
    // The first await gives the alert once it is presented, the second waits until it is
    // dismissed. Without the second, the help modal could open while the alert is still up.
    await (await this.alerts.showGenericErrorAlert(error)).onDidDismiss();
    await this.offerHelpIfDue();
  }
}
