import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TextColorDirective } from '../directives/text-color.directive';

/** A button whose label is placed inside. Listen to `select`: a click also comes from a disabled one. */
@Component({
  selector: 'app-common-square-button',
  template: `
    <ion-button
      [size]="$any(size())"
      [fill]="$any(fill())"
      [expand]="$any(expand())"
      [color]="color()"
      [disabled]="disabled()"
      (click)="select.emit()"
    >
      @if (iconName()) {
        <ion-icon slot="start" aria-hidden="true" [name]="iconName()" />
      }
      <span class="app-text-titlecase" [appTextColor]="textColor()"><ng-content /></span>
    </ion-button>
  `,
  styles: `
    ion-button {
      min-height: 46px;
      margin: 0;
      font: var(--app-type-action);
    }
    ion-icon {
      font-size: 12px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonIcon, TextColorDirective],
})
export class CommonSquareButtonComponent {
  readonly size = input('large');
  readonly fill = input('solid');
  readonly iconName = input('');
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly expand = input('block');
  readonly color = input('app-green-base');
  readonly textColor = input('app-white-base');
  readonly select = output<void>();
}
