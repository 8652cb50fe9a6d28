import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { TranslatePipe } from '@ngx-translate/core';

/** Takes the place of a button while its action runs, so that the page doesn't jump. */
@Component({
  selector: 'app-button-progress-bar-placeholder',
  template: `<ion-progress-bar
    [color]="color()"
    [type]="$any(type())"
    [value]="value()"
    [attr.aria-label]="'LOADING' | translate"
  />`,
  styles: `
    :host {
      display: grid;
      place-items: center;
      width: 100%;
      height: 54px;
    }
    ion-progress-bar {
      width: 94%;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonProgressBar, TranslatePipe],
})
export class ButtonProgressBarPlaceholderComponent {
  readonly color = input('app-green-base');
  readonly type = input('indeterminate');
  readonly value = input(0);
}
