import { ChangeDetectionStrategy, Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

/** Says that the energy figures beside it are missing or old. */
@Component({
  selector: 'app-energy-load-failure',
  template: `
    <span role="status">{{ 'ENERGY_NOT_LOADED' | translate }}</span>
    <ion-button fill="clear" (click)="$event.stopPropagation(); retry.emit()">
      <span class="app-link">{{ 'TRY_AGAIN' | translate }}</span>
    </ion-button>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: center;
      font: var(--app-type-note);
      text-align: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, TranslatePipe],
})
export class EnergyLoadFailureComponent {
  readonly retry = output<void>();
}
