/*
 * Supplies the single-choice variant of the bridge scan page, for one device that is already the
 * target of the flow. The list is loaded by the advertising name of that device, and each entry
 * stands for a bridge, shown by its accessory name. Selection, texts and loading are handed to the
 * base class and the shared template.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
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
  templateUrl: '../../../components/bridge-scan-page.html',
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
  protected readonly look = {
    backRoute: '/homekit/enrollment/preflight-check',
    headingKey: 'SELECT_WIFI_BRIDGE',
    summaryKey: 'SELECT_WIFI_BRIDGE_DESCRIPTION',
    leavesWithoutAsking: false,
  };

  protected labelOf({ bridgeId }: NodeScanEntry): string {
    // The name is used when the manager knows the bridge, otherwise its id; an entry without a
    // bridge id gets an empty label instead of undefined.
    return this.manager.accessories.get(bridgeId)?.name ?? bridgeId ?? '';
  }

  protected async loadEntries(): Promise<NodeScanEntry[]> {
    // The assertion holds only if an earlier step has set the target accessory; without one the
    // next line throws and the load fails.
    const accessory = this.context.targetAccessory!;
    // Awaited before the advertising name is read, so that the name is taken once the serial is
    // there. If the serial cannot be had, the rejection ends the load and no list is requested.
    await accessory.requireSerial();
    return this.api.loadBridgeEnrollmentListByPeripheralNodeId(accessory.peripheralAdvertisingName);
  }
}
