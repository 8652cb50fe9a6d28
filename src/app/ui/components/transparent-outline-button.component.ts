/*
 * Wraps an outlined Ionic button over the full width and passes its click on as `select`, which
 * carries no value.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TextColorDirective } from '../directives/text-color.directive';

/** An ordinary second action; red for what deletes. */
@Component({
  selector: 'app-transparent-outline-button',
  template: `
    <ion-button fill="outline" expand="block" [color]="color()" [disabled]="disabled()" (click)="select.emit()">
      <span class="app-text-titlecase" [appTextColor]="textColor()">{{ text() }}</span>
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-button {
      min-height: 48px;
      margin: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, TextColorDirective],
})
export class TransparentOutlineButtonComponent {
  readonly text = input('Transparent Outline Button Component');
  readonly color = input('app-green-base');
  /**
   * Colours the words apart from the outline, so a button in another `color` keeps this text
   * colour unless both are bound.
   */
  readonly textColor = input('app-white-base');
  /**
   * The bare attribute counts as true, the text "false" as false.
   */
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly select = output<void>();
}
