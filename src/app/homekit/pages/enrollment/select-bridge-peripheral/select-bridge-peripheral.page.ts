import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NothingFoundComponent } from '../../../../enrollment/components/nothing-found.component';
import { ScanListViewComponent } from '../../../../enrollment/components/scan-list-view.component';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { MultipleSelection } from '../../../../ui/multiple-selection';
import { BridgeScanPageBase } from '../../../components/bridge-scan-page-base';
import { LeaveHomekitSetupButtonComponent } from '../../../components/leave-homekit-setup-button.component';
import { NodeScanEntry } from '../../../models/accessory-property-bindings';

/** Lists the two-wire devices that the bridges hear, to tick those to add. */
@Component({
  selector: 'app-homekit-enrollment-select-bridge-peripheral',
  template: `
    <app-scan-list-view
      backRoute="/homekit/enrollment/device-type-selection"
      waitsForScan
      [heading]="'AVAILABLE_DEVICES' | translate"
      [summary]="
        'BRIDGE_FOUND_THESE_DEVICES'
          | translate: { bridgeName: 'YOUR_BRIDGES' | translate, deviceNamePlural: 'NO_NEUTRAL_SWITCHES' | translate }
      "
      [scanningText]="'SCANNING' | translate"
      [rows]="rows()"
      [selection]="selection"
      [isScanning]="load.isLoading"
      [progress]="timer.elapsedRatio"
      (confirm)="confirm()"
      (rescan)="scan()"
    >
      <ion-buttons appLeaveHomekitSetup withoutAsking />
      @if (load.didFail) {
        <app-load-failure text="HOMEKIT_BRIDGE_SCAN_FAILED" (retry)="scan()" />
      } @else {
        <app-nothing-found />
      }
    </app-scan-list-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    LeaveHomekitSetupButtonComponent,
    LoadFailureComponent,
    NothingFoundComponent,
    ScanListViewComponent,
    TranslatePipe,
  ],
})
export class HomekitEnrollmentSelectBridgePeripheralPage extends BridgeScanPageBase {
  protected readonly selection = new MultipleSelection<NodeScanEntry>();
  protected readonly rows = computed(() =>
    this.entries().map((entry) => ({ value: entry, label: entry.id, signalStrength: entry.rssi ?? NaN })),
  );

  protected loadEntries(): Promise<NodeScanEntry[]> {
    return this.api.loadEnrollableBridgePeripheralDevices();
  }
}
