/*
 * Supplies the multiple-choice variant of the bridge scan page. The base class and the shared
 * template do the common work; this class gives them the kind of selection, the texts and routes,
 * the label of an entry and the loading of the list.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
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
export class HomekitEnrollmentSelectBridgePeripheralPage extends BridgeScanPageBase {
  /**
   * Several entries can be ticked at once, unlike on the page that chooses a bridge.
   */
  protected readonly selection = new MultipleSelection<NodeScanEntry>();
  /**
   * The keys are translated by the shared template. No device is being set up in particular yet,
   * so the way back is the choice of type.
   */
  protected readonly look = {
    backRoute: '/homekit/enrollment/device-type-selection',
    headingKey: 'AVAILABLE_DEVICES',
    summaryKey: 'BRIDGE_FOUND_THESE_DEVICES',
    leavesWithoutAsking: true,
  };

  protected labelOf({ id }: NodeScanEntry): string {
    // A device that is yet to be enrolled is shown by its bare id.
    return id;
  }

  protected loadEntries(): Promise<NodeScanEntry[]> {
    return this.api.loadEnrollableBridgePeripheralDevices();
  }
}
