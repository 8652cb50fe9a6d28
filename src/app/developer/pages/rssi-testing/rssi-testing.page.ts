import { ChangeDetectionStrategy, Component, signal, WritableSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRange } from '@ionic/angular/ion-range';
import { SignalStrength } from '../../../core/util/numbers';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { RssiIconAssetPathPipe } from '../../../ui/pipes/rssi-icon-asset-path.pipe';

/** Shows what percentage and which picture a signal strength in dBm becomes. */
@Component({
  selector: 'app-rssi-testing',
  template: `
    <ion-header heading="RSSI Testing" backRoute="/development/dashboard" />
    <ion-content>
      <div class="app-web">
        <p><img alt="" [src]="rawRssi() | rssiIconAssetPath" />Raw RSSI: {{ rawRssi() }}</p>
        <p><img alt="" [src]="smoothRssi() | rssiIconAssetPath" />Smooth RSSI: {{ smoothRssi() }}</p>
        @for (slider of sliders; track slider.label) {
          <div class="label">{{ slider.label }}: {{ slider.value() }}</div>
          <ion-range
            [aria-label]="slider.label"
            [min]="bounds.min"
            [max]="bounds.max"
            [value]="slider.value()"
            (ionInput)="move(slider.value, +$event.detail.value)"
          />
        }
      </div>
    </ion-content>
  `,
  styles: `
    p {
      display: flex;
      align-items: center;
      gap: var(--app-space-4);
      min-height: 56px;
      margin: 0;
      font: var(--app-type-row);
      border-bottom: 1px solid var(--app-line);
    }
    img {
      width: 32px;
      height: 32px;
    }
    .label {
      margin-top: var(--app-space-5);
    }
    ion-range {
      min-height: var(--app-touch);
      padding-inline: 13px; /* half a knob */
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonRange, PageHeaderComponent, RssiIconAssetPathPipe],
})
export class RssiTestingPage {
  protected readonly bounds = { min: -100, max: 0 };
  protected readonly smoothRssiMin = signal(this.bounds.min);
  protected readonly smoothRssiMax = signal(this.bounds.max);
  protected readonly rawRssi = signal(0);
  protected readonly smoothRssi = signal(0);
  protected readonly sliders = [
    { label: 'Smoothed Min', value: this.smoothRssiMin },
    { label: 'Smoothed Max', value: this.smoothRssiMax },
    { label: 'Raw RSSI', value: this.rawRssi },
  ];

  protected move(slider: WritableSignal<number>, value: number): void {
    slider.set(value);
    this.smoothRssi.set(SignalStrength.translate(this.rawRssi(), this.smoothRssiMin(), this.smoothRssiMax()));
  }
}
