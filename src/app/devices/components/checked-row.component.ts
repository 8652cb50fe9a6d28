/*
 * Draws a labelled row as one button that assistive technology reads as a check box. The
 * ion-checkbox inside is a picture of the state: its inert wrapper keeps focus and clicks away
 * from it, so the button handles them. A click emits `choose` and changes nothing here.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { InputSettingHeaderComponent } from './input-setting-header.component';

/** A row that as a whole is a check box. A tap tells the page, which alone decides what is checked. */
@Component({
  selector: 'app-checked-row',
  template: `
    <button
      type="button"
      role="checkbox"
      [attr.aria-checked]="isChecked()"
      [disabled]="disabled()"
      (click)="choose.emit()"
    >
      <app-input-setting-header startLabelSize="extended" [startText]="label()">
        <span inert><ion-checkbox [checked]="isChecked()" [disabled]="disabled()" [aria-label]="label()" /></span>
      </app-input-setting-header>
    </button>
  `,
  styles: `
    button {
      display: block;
      width: 100%;
      padding: 0;
      color: inherit;
      text-align: start;
      background: none;
      border: 0;
      cursor: pointer;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [InputSettingHeaderComponent, IonCheckbox],
})
export class CheckedRowComponent {
  readonly label = input.required<string>();
  /**
   * The mark moves when the parent passes a new value; a tap that the parent ignores leaves it as
   * it was.
   */
  readonly isChecked = input.required<boolean>();
  readonly disabled = input(false);
  readonly choose = output<void>();
}
