import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';

/** Takes the place of a list: a spinner while it loads, then the line of text inside. */
@Component({
  selector: 'app-flex-overlay',
  template: `
    @if (isLoading()) {
      <ion-spinner name="crescent" [attr.aria-label]="'LOADING' | translate" />
    } @else {
      <ng-content />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      width: 100%;
    }
  `,
  host: { '[style.height]': 'height()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonSpinner, TranslatePipe],
})
export class FlexOverlayComponent {
  readonly isLoading = input(false, { transform: booleanAttribute });
  readonly height = input('40vh');
}
