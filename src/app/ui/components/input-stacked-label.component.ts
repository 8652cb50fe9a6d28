/*
 * Wraps an Ionic text field and keeps its text in a writable signal that follows the bound value.
 * Typing writes that signal and is emitted, while a newly bound value changes the field without
 * any event. The host stops the browser's bubbling `select` event, which marking text sets off, so
 * it can't be taken for an ancestor's own `select`.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, linkedSignal, output } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { IonInputPasswordToggle } from '@ionic/angular/ion-input-password-toggle';

/** A text field under its label. */
@Component({
  selector: 'app-input-stacked-label',
  template: `
    <ion-input
      labelPlacement="stacked"
      [label]="label()"
      [type]="$any(inputType())"
      [required]="isRequired()"
      [placeholder]="placeHolder() ?? ''"
      [maxlength]="+maxlength()"
      [disabled]="isDisabled()"
      [autocapitalize]="autocapitalize()"
      [autocomplete]="$any(autocomplete())"
      [name]="name() ?? ''"
      [value]="text()"
      (ionInput)="type($event.detail.value ?? '')"
      (ionFocus)="focus.emit($event.detail)"
      (ionBlur)="blur.emit($event.detail)"
    >
      @if (inputType() === 'password') {
        <ion-input-password-toggle slot="end" showIcon="ios-eye" hideIcon="ios-eye-off" />
      }
    </ion-input>
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  host: { '(select)': '$event.stopPropagation()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonInput, IonInputPasswordToggle],
})
export class InputStackedLabelComponent {
  readonly label = input('Label');
  /** The label, when nothing else is said. */
  readonly placeHolder = input<string>();
  /**
   * May come as text or number; the template's `+` turns '32' into 32.
   */
  readonly maxlength = input<string | number>('32');
  readonly isDisabled = input(false, { transform: booleanAttribute });
  readonly autocapitalize = input('off');
  readonly autocomplete = input('on');
  readonly name = input<string>();
  readonly inputType = input('text');
  readonly isRequired = input(false, { transform: booleanAttribute });
  readonly value = input<string | null | undefined>();

  readonly valueChange = output<string>();
  readonly focus = output<Event>();
  readonly blur = output<Event>();

  /**
   * Typed text stands until the bound value really changes: with 'Hall' bound and 'Halls' typed,
   * binding 'Hall' again leaves 'Halls'.
   */
  protected readonly text = linkedSignal(() => this.value());

  /**
   * The signal is written first, so it already agrees with the field when the holder hears of the
   * text.
   */
  protected type(text: string): void {
    this.text.set(text);
    this.valueChange.emit(text);
  }
}
