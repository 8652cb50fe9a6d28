import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { TranslatePipe } from '@ngx-translate/core';
import { ratioToPercent } from '../../core/util/ratio';
import { EnrollmentProgressSpinnerComponent } from '../../enrollment/components/enrollment-progress-spinner.component';

/** How far the transfer of an image has come. Content inside follows the bar. */
@Component({
  selector: 'app-transfer-progress',
  template: `
    @let heading = headingKey() | translate;
    <h2 aria-live="polite">{{ heading }}</h2>
    <div class="percentage">{{ percentage() }}%</div>
    <ion-progress-bar color="app-green-base" [value]="ratio()" [attr.aria-label]="heading" />
    <ng-content />
    <app-enrollment-progress-spinner height="25vh" />
  `,
  styles: `
    :host {
      display: block;
      padding-top: var(--app-space-6);
      text-align: center;
    }
    h2 {
      margin: 0 0 var(--app-space-4);
      font: var(--app-type-heading);
    }
    .percentage {
      font: var(--app-type-display);
      font-variant-numeric: tabular-nums;
    }
    ion-progress-bar {
      max-width: 22rem;
      margin: var(--app-space-3) auto var(--app-space-5);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EnrollmentProgressSpinnerComponent, IonProgressBar, TranslatePipe],
})
export class TransferProgressComponent {
  readonly headingKey = input.required<string>();
  readonly ratio = input.required<number>();

  protected readonly percentage = computed(() => Math.round(ratioToPercent(this.ratio())));
}
