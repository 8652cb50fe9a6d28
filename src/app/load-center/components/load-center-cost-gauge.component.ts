/*
 * Draws a cost as a partly filled ring around three lines of text, with the supply voltages and an
 * offline mark below. A computed signal hands cost and target to the cost model, which returns
 * share, colour and texts, and the template only places them. Hiding the gauge removes the ring
 * but leaves the texts.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { costGauge } from '../models/cost-gauge';

/** The cost of a billing cycle as an arc on its way to the target cost. Texts come translated. */
@Component({
  selector: 'app-load-center-cost-gauge',
  template: `
    <div class="square" [style.width]="size()">
      @if (showGauge()) {
        <svg
          viewBox="0 0 100 100"
          role="meter"
          aria-valuemin="0"
          aria-valuemax="100"
          [attr.aria-valuenow]="(100 * gauge().share).toFixed()"
          [attr.aria-label]="'SPOKEN.SHARE_OF_TARGET_COST' | translate: { target: gauge().target }"
          [attr.aria-hidden]="value() === undefined || null"
        >
          <path class="track" [attr.d]="ring" />
          <path pathLength="1" [class]="gauge().color" [attr.d]="ring" [attr.stroke-dasharray]="gauge().share + ' 2'" />
        </svg>
      }
      <span>{{ headerText() }}</span>
      <span class="amount">{{ value() === undefined ? '–' : gauge().amount }}</span>
      <span class="soft">{{ footerText() }}</span>
    </div>
    <div class="supply">
      @for (volts of [voltage(), voltage2()]; track $index) {
        @if (volts) {
          <div [class]="$first ? 'left' : 'right'">
            <div class="soft">{{ 'PHASE' | translate }} {{ $first ? 'A' : 'B' }}</div>
            <div class="volts">{{ volts }}V</div>
          </div>
        }
      }
      @if (!connected()) {
        <div class="offline"><ion-icon name="warning" aria-hidden="true" />{{ 'COMMON.OFFLINE' | translate }}</div>
      }
    </div>
  `,
  styleUrl: './load-center-cost-gauge.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, TranslatePipe],
})
export class LoadCenterCostGaugeComponent {
  readonly headerText = input('This Month');
  readonly footerText = input('Jan 1 - Jan 12');
  /** Width and height of the ring. */
  readonly size = input('32vh');
  /**
   * Undefined or 0 leaves this phase out.
   */
  readonly voltage = input<number>();
  /**
   * Labelled B and placed on the right even when the first voltage is absent. The two are tracked
   * by index because they may be equal.
   */
  readonly voltage2 = input<number>();
  readonly connected = input(true);
  /** Dollars; nothing when the cost isn't known. */
  readonly value = input<number>();
  readonly max = input(100);
  readonly showGauge = input(true);

  /** Three quarters of a circle, clockwise from the lower left. */
  protected readonly ring = 'M18.53 81.47 A44.5 44.5 0 1 1 81.47 81.47';
  /**
   * An unknown cost is computed as 0, but the template then prints a dash and hides the meter from
   * screen readers. The path's length is normalised to 1, so a share of 0.25 is a dash over a
   * quarter of the ring; the gap of 2 is longer than the path, so no second dash appears.
   */
  protected readonly gauge = computed(() => costGauge(this.value() ?? 0, this.max()));
}
