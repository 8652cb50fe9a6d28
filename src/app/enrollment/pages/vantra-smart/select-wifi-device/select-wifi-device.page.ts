/*
 * Scans for devices that await set-up and opens a direct link to the one chosen. Entering the page
 * starts a scan; the devices it finds land in the shared enrollment context, and the rows on
 * screen are derived from there. Confirming looks the ticked id up in that same list, connects
 * behind a waiting overlay, checks that the device belongs to this flow, and then hands over to
 * the wizard for the next step. A link to the wrong device leads back into a new scan.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { followToEnd, untilAborted } from '../../../../core/util/async';
import { getErrorCode } from '../../../../core/util/errors';
import { pageAction } from '../../../../ui/pages/page-action';
import { waitingOverlay } from '../../../../ui/pages/waiting-overlay';
import { RadioGroupSelection } from '../../../../ui/radio-group-selection';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { NothingFoundComponent } from '../../../components/nothing-found.component';
import { ScanListViewComponent } from '../../../components/scan-list-view.component';
import {
  OTHER_DEVICE,
  VantraSmartCompositeEnrollmentApiService,
} from '../../../services/composite-enrollment-api.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

/** Lists the devices that wait for their set-up as they are found, and connects to the one that the person ticks. */
@Component({
  selector: 'app-vantra-smart-enrollment-select-wifi-device',
  template: `
    <app-scan-list-view
      backRoute="/enrollment/vantra-smart/preflight-check"
      [heading]="'SELECT_YOUR_DEVICE' | translate"
      [summary]="'SELECT_A_DEVICE_TO_PROCEED' | translate"
      [scanningText]="'SEARCHING' | translate"
      [rows]="rows()"
      [selection]="choice"
      [isScanning]="isScanning()"
      (confirm)="onSelectDevice()"
      (rescan)="reloadEnrollableDevices()"
    >
      <ion-buttons appLeaveSetup />
      <app-nothing-found>
        <ion-button fill="outline" expand="block" color="app-green-base" (click)="wizard.navigateTo('preflight-help')">
          {{ 'TROUBLESHOOTING' | translate }}
        </ion-button>
      </app-nothing-found>
    </app-scan-list-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, LeaveSetupButtonComponent, NothingFoundComponent, ScanListViewComponent, TranslatePipe],
})
export class VantraSmartEnrollmentSelectWifiDevicePage {
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly api = inject(VantraSmartCompositeEnrollmentApiService);
  private readonly behindOverlay = waitingOverlay();
  private readonly scan = pageAction({ endsWithPage: true });
  /**
   * Kept apart from `scan`, because the `failed` handler of a connection may itself start a new
   * scan.
   */
  private readonly connection = pageAction({ endsWithPage: true });

  protected readonly isScanning = signal(true);
  protected readonly choice = new RadioGroupSelection<number>();
  /**
   * The id is the value, since names need not be unique: a device with id 3 gives a row of value
   * 3, and ticking it makes `isSelected(3)` true in `onSelectDevice`.
   */
  protected readonly rows = computed(() =>
    this.context.enrollableDeviceList.map(({ id, displaySsid }) => ({ value: id, label: displaySsid })),
  );

  ionViewWillEnter(): Promise<void> {
    return this.reloadEnrollableDevices();
  }

  protected reloadEnrollableDevices(): Promise<void> {
    const load = (left: AbortSignal) => {
      // The next scan gives the same ids to other devices.
      this.choice.resetSelection();
      this.context.enrollableDeviceList = [];
      this.isScanning.set(true);
      return followToEnd(this.api.vsEnrollmentLoadP2pConnections(), left);
    };
    // Both outcomes have to clear `isScanning`, or the view would go on showing a search that has
    // ended.
    return this.scan.run(load, {
      done: () => this.isScanning.set(false),
      failed: (error) => {
        this.isScanning.set(false);
        return this.wizard.handleScanError(error);
      },
    });
  }

  protected onSelectDevice(): Promise<void> {
    // The `!` checks nothing at run time: without a ticked row that is still in the list, `device`
    // is undefined and goes on into the connect call.
    const device = this.context.enrollableDeviceList.find(({ id }) => this.choice.isSelected(id))!;
    const connect = async (left: AbortSignal) => {
      await this.api.target.vsEnrollmentP2pConnect(device);
      // Needs the link to be open. In a flow that only reconfigures a known device, another device
      // is disconnected here and the call throws `OTHER_DEVICE`, which skips the navigation and
      // ends in `failed`.
      await this.api.expectDeviceOfFlow();
      // The connect call takes no signal and may finish after the person has gone; the check keeps
      // a late success from navigating away from wherever they are now.
      return !left.aborted && this.wizard.onIotP2pConnectionSelected();
    };
    // The overlay goes with the page, however long the device takes.
    return this.connection.run((left) => this.behindOverlay(() => untilAborted(connect(left), left), 'CONNECTING'), {
      failed: async (error) => {
        await this.wizard.handleConnectionError(error);
        // The link ended the scan, maybe before it heard the right one.
        if (getErrorCode(error) === OTHER_DEVICE) void this.reloadEnrollableDevices();
      },
    });
  }
}
