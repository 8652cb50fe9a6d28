/*
 * Lists devices with a checkbox for each and one above them that switches the whole list. The
 * picks are written straight into the selection objects that the holder passed in, and nothing is
 * emitted, so the holder reads the result from those same objects. The upper checkbox has no state
 * of its own: it is worked out from the list whenever the template is checked.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceIconComponent } from '../../devices/components/device-icon.component';
import { PendingDeviceSelection } from '../../devices/models/pending-device-selection';
import { DeviceDynamicIconStatePipe } from '../../devices/pipes/device-dynamic-icon-state.pipe';
import { areAllSelected, selectAll } from '../models/rooms';

/** The devices that can join a room, to be chosen one by one or all at once. */
@Component({
  selector: 'app-device-selection-list',
  template: `
    <ion-checkbox
      class="all"
      labelPlacement="end"
      justify="start"
      [checked]="areAllSelected(selections())"
      (ionChange)="selectAll(selections(), $event.detail.checked)"
      >{{ 'AVAILABLE_DEVICES' | translate }}</ion-checkbox
    >
    @for (selection of selections(); track selection.device.id) {
      <ion-checkbox
        labelPlacement="end"
        justify="start"
        [checked]="selection.isSelected"
        (ionChange)="selection.isSelected = $event.detail.checked"
      >
        <div class="device" [class.dimmed]="!selection.isSelected">
          <app-device-icon
            [customType]="selection.device.customType"
            [model]="selection.device.model"
            [state]="selection.isSelected | deviceDynamicIconState"
          />
          {{ selection.device.name }}
        </div>
      </ion-checkbox>
    }
  `,
  styles: `
    ion-checkbox {
      display: block;
      min-height: 72px;
      border-bottom: 1px solid var(--app-line);
    }
    .all {
      min-height: 56px;
      font: var(--app-type-title);
      border: 0;
    }
    .device {
      display: flex;
      align-items: center;
      gap: var(--app-space-3);
      min-height: 72px;
      font: var(--app-type-row);
    }
    .dimmed {
      opacity: 0.72;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceDynamicIconStatePipe, DeviceIconComponent, IonCheckbox, TranslatePipe],
})
export class DeviceSelectionListComponent {
  /**
   * Readonly covers the array, not its members: isSelected changes in place, so copies made by a
   * holder would miss the picks. Rows are tracked by the id of the device, which should therefore
   * occur once.
   */
  readonly selections = input.required<readonly PendingDeviceSelection[]>();

  /**
   * A template reaches only members of its class, hence the field for an imported function.
   */
  protected readonly areAllSelected = areAllSelected;
  /**
   * Gets the list and the new state of the upper checkbox.
   */
  protected readonly selectAll = selectAll;
}
