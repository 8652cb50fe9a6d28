/*
 * Offers the bridges known to the two-wire service and makes the chosen one its target for the
 * peripheral step. Entering the page and both rescan buttons run the same reload, and the rows are
 * derived from the service's list. The choice stays local until it is confirmed. Confirming sets
 * the target, checks it and navigates, and a failure on the way takes the target back.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { assert } from '../../../../core/util/errors';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { waitingOverlay } from '../../../../ui/pages/waiting-overlay';
import { RadioGroupSelection } from '../../../../ui/radio-group-selection';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { NothingFoundComponent } from '../../../components/nothing-found.component';
import { ScanListViewComponent } from '../../../components/scan-list-view.component';
import { stepRoute } from '../../../models/enrollment-steps';
import { VantraSmartCompositeEnrollmentApiService } from '../../../services/composite-enrollment-api.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import type { VantraSmartTwoWireEnrollmentApiService } from '../../../services/transports/two-wire-enrollment-api.service';

/** Picks by hand the bridge that a two-wire device is to join. The usual way leaves that to the strongest signal. */
@Component({
  selector: 'app-vantra-smart-enrollment-select-iot-bridge',
  template: `
    <app-scan-list-view
      [heading]="'SELECT_YOUR_SMART_BRIDGE' | translate"
      [backRoute]="backRoute"
      [summary]="'SELECT_SMART_BRIDGE_DESCRIPTION' | translate"
      [rows]="rows()"
      [selection]="selection"
      [rescanText]="'I_DONT_SEE_MY_BRIDGE' | translate"
      (confirm)="onSelectBridge()"
      (rescan)="reloadBridgeList()"
    >
      <ion-buttons appLeaveSetup />
      <app-nothing-found titleKey="" messageKey="DID_NOT_FIND_HARLUND_DEVICES">
        <ion-button expand="block" fill="outline" color="app-green-base" (click)="reloadBridgeList()">
          {{ 'RESCAN' | translate }}
        </ion-button>
      </app-nothing-found>
    </app-scan-list-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, LeaveSetupButtonComponent, NothingFoundComponent, ScanListViewComponent, TranslatePipe],
})
export class VantraSmartEnrollmentSelectIotBridgePage {
  /**
   * The cast is a promise to the type checker only: this page must be created while the
   * composite's target is the two-wire transport.
   */
  private readonly twoWire = inject(VantraSmartCompositeEnrollmentApiService)
    .target as VantraSmartTwoWireEnrollmentApiService;
  private readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly behindOverlay = waitingOverlay();
  private readonly action = pageAction({ endsWithPage: true });

  protected readonly backRoute = stepRoute('preflight-check');
  protected readonly selection = new RadioGroupSelection<number>();
  /**
   * The id is the value and the name merely the label, so two bridges of the same name stay
   * distinct. A bridge without a name keeps its row, with an empty label.
   */
  protected readonly rows = computed(() =>
    this.twoWire.bridges.map(({ id, name }) => ({ value: id, label: name ?? '' })),
  );

  ionViewWillEnter(): Promise<void> {
    return this.reloadBridgeList();
  }

  /**
   * The overlay runs inside the action, so an error from the reload passes through it to the
   * wizard's scan handler. The selection is left alone here.
   */
  protected reloadBridgeList(): Promise<void> {
    return this.action.run(() => this.behindOverlay(() => this.twoWire.reloadAvailableBridges(), 'SEARCHING'), {
      failed: (error) => this.wizard.handleScanError(error),
    });
  }

  protected onSelectBridge(): Promise<void> {
    // Setting, checking and navigating are kept in one function so that all of it runs behind the
    // overlay, and a throw at any step reaches the failed handler below.
    const select = async () => {
      // Set before targetBridge is read, so the check on the next line concerns the new choice and
      // not an earlier one.
      this.twoWire.targetBridgeId = this.selection.selected;
      // Stops the flow before navigation when the service has no bridge for the selection, for
      // instance because nothing was picked.
      assert(this.twoWire.targetBridge, 'no_target_bridge');
      return this.wizard.navigateTo('select-iot-bridge-peripheral');
    };
    return this.action.run(() => this.behindOverlay(select, 'CONNECTING'), {
      failed: (error) => {
        // The id was already set when the failure came, so it is taken back. Otherwise the
        // peripheral page would still name this bridge alone instead of all that report.
        this.twoWire.targetBridgeId = undefined;
        return this.alerts.showEnrollmentDeviceConnectionErrorDialog(error);
      },
    });
  }
}
