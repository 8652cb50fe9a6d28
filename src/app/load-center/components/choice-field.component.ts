/*
 * Offers a list of values under their labels in an action sheet and reports the pick without
 * keeping it. The held value comes in from the parent and picks go out to it. On each change the
 * select is first set back to the held value and then the pick is emitted, so the new choice shows
 * only once the parent binds it.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { TranslatePipe } from '@ngx-translate/core';

export interface Choice<T> {
  value: T;
  label: string;
}

/** Each value is its own label. */
export const plainChoices = <T>(values: readonly T[]): Choice<T>[] =>
  values.map((value) => ({ value, label: String(value) }));

/** A choice under its label. It shows what its holder gives it: a choice that isn't taken up goes back. */
@Component({
  selector: 'app-choice-field',
  template: `
    <ion-select
      #select
      interface="action-sheet"
      labelPlacement="stacked"
      [label]="label()"
      [placeholder]="placeholder()"
      [cancelText]="'CANCEL' | translate"
      [disabled]="disabled()"
      [value]="value()"
      (ionChange)="select.value = value(); valueChange.emit($event.detail.value)"
    >
      @for (choice of choices(); track choice.value) {
        <ion-select-option [value]="choice.value">{{ choice.label }}</ion-select-option>
      }
    </ion-select>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    ion-select.select-disabled {
      opacity: 0.6;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonSelect, IonSelectOption, TranslatePipe],
})
export class ChoiceFieldComponent<T> {
  readonly label = input.required<string>();
  /**
   * The options are tracked by their value, so no two in one list should share it.
   */
  readonly choices = input.required<readonly Choice<T>[]>();
  /**
   * While this is undefined, the placeholder stands in its place.
   */
  readonly value = input<T>();
  readonly placeholder = input('');
  readonly disabled = input(false);
  readonly valueChange = output<T>();
}
