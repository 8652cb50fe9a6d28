import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { RssiIconAssetPathPipe } from '../../ui/pipes/rssi-icon-asset-path.pipe';
import { Ticks } from '../../ui/radio-group-selection';
import { TickRow } from '../models/tick-rows';

/** Devices, networks or bridges to tick one or several of. */
@Component({
  selector: 'app-tick-list',
  template: `
    <ion-list class="app-rows">
      @for (row of rows(); track row.value) {
        @let tick = selection().forValue(row.value);
        <ion-item>
          @if (row.signalStrength !== undefined) {
            <img slot="start" alt="" [src]="row.signalStrength | rssiIconAssetPath" />
          }
          <ion-checkbox
            justify="space-between"
            [checked]="tick.selected"
            (ionChange)="tick.selected = $event.detail.checked"
          >
            <span>{{ row.label }}</span>
          </ion-checkbox>
        </ion-item>
      }
    </ion-list>
  `,
  styles: `
    img {
      width: 2em;
      height: 2em;
    }
    span {
      overflow-wrap: anywhere;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonCheckbox, IonItem, IonList, RssiIconAssetPathPipe],
})
export class TickListComponent<T> {
  readonly rows = input.required<readonly TickRow<T>[]>();
  readonly selection = input.required<Ticks<T>>();
}
