import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NothingFoundComponent } from '../../../../enrollment/components/nothing-found.component';
import { ScanListViewComponent } from '../../../../enrollment/components/scan-list-view.component';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { RadioGroupSelection } from '../../../../ui/radio-group-selection';
import { BridgeScanPageBase } from '../../../components/bridge-scan-page-base';
import { LeaveHomekitSetupButtonComponent } from '../../../components/leave-homekit-setup-button.component';
import { NodeScanEntry } from '../../../models/accessory-property-bindings';
import { VantraHomeKitAccessoryManagerService } from '../../../services/vantra-home-kit-accessory-manager.service';

/** Lists the bridges that hear a two-wire device, to choose the one that takes it over. */
@Component({
  selector: 'app-homekit-enrollment-select-wifi-bridge',
  template: `
    <app-scan-list-view
      backRoute="/homekit/enrollment/preflight-check"
      waitsForScan
      [heading]="'SELECT_WIFI_BRIDGE' | translate"
      [summary]="'SELECT_WIFI_BRIDGE_DESCRIPTION' | translate"
      [scanningText]="'SCANNING' | translate"
      [rows]="rows()"
      [selection]="selection"
      [isScanning]="load.isLoading"
      [progress]="timer.elapsedRatio"
      (confirm)="confirm()"
      (rescan)="scan()"
    >
      <ion-buttons appLeaveHomekitSetup />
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
export class HomekitEnrollmentSelectWifiBridgePage extends BridgeScanPageBase {
  private readonly manager = inject(VantraHomeKitAccessoryManagerService);

  protected readonly selection = new RadioGroupSelection<NodeScanEntry>();
  protected readonly rows = computed(() =>
    this.entries().map((entry) => ({
      value: entry,
      label: this.manager.accessories.get(entry.bridgeId)?.name ?? entry.bridgeId ?? '',
      signalStrength: entry.rssi ?? NaN,
    })),
  );

  protected async loadEntries(): Promise<NodeScanEntry[]> {
    const accessory = this.context.targetAccessory!;
    await accessory.requireSerial();
    return this.api.loadBridgeEnrollmentListByPeripheralNodeId(accessory.peripheralAdvertisingName);
  }
}
