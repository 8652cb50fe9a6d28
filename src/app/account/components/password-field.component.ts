/*
 * Wraps an Ionic input for passwords and puts one button at its end. By default that button
 * switches between hidden and readable text; a parent that sets an action icon gets its own button
 * instead, and then decides itself what a tap does. In both cases Enter on the button is kept from
 * bubbling up, so a key handler further out does not take it for a submit.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, computed, input, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';

/** A password under its label, with an eye that shows it. */
@Component({
  selector: 'app-password-field',
  template: `
    <ion-input
      labelPlacement="stacked"
      [clearOnEdit]="false"
      [label]="label()"
      [placeholder]="placeholder()"
      [name]="name()"
      [autocomplete]="$any(autocomplete())"
      [type]="isShown() ? 'text' : 'password'"
      [value]="value()"
      (ionInput)="value.set($event.detail.value ?? '')"
    >
      @if (actionIcon()) {
        <ion-button
          slot="end"
          fill="clear"
          [aria-label]="actionName()"
          (click)="action.emit()"
          (keyup.enter)="$event.stopPropagation()"
        >
          <ion-icon slot="icon-only" aria-hidden="true" [name]="actionIcon()" />
        </ion-button>
      } @else {
        <ion-button
          slot="end"
          fill="clear"
          [aria-label]="(isShown() ? 'SPOKEN.HIDE_PASSWORD' : 'SPOKEN.SHOW_PASSWORD') | translate"
          (click)="isShown.set(!isShown())"
          (keyup.enter)="$event.stopPropagation()"
        >
          <ion-icon slot="icon-only" aria-hidden="true" [name]="eye()" />
        </ion-button>
      }
    </ion-input>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-icon {
      font-size: 24px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonIcon, IonInput, TranslatePipe],
})
export class PasswordFieldComponent {
  readonly label = input('');
  readonly placeholder = input('');
  readonly name = input('password');
  /**
   * The default suits new passwords; a field for the existing one has to pass 'current-password'.
   */
  readonly autocomplete = input('new-password');
  /**
   * Undefined until something is typed or set. Clearing the field writes '' and not undefined, so
   * parents must treat both as empty.
   */
  readonly value = model<string>();
  /** Fields that share it are shown and hidden together. */
  readonly isShown = model(false);
  /** The eye tells the present state instead of what a tap does. */
  readonly eyeTellsState = input(false, { transform: booleanAttribute });
  /** Takes the place of the eye. */
  readonly actionIcon = input('');
  /**
   * The icon is hidden from screen readers, so this is the button's only spoken name; set it
   * together with actionIcon.
   */
  readonly actionName = input('');
  readonly action = output();

  /**
   * The open eye appears when both flags are equal. With a hidden password, false === false gives
   * 'ios-eye', the offer to show it; with eyeTellsState on, false === true fails and gives
   * 'ios-eye-off', the present state.
   */
  protected readonly eye = computed(() => (this.isShown() === this.eyeTellsState() ? 'ios-eye' : 'ios-eye-off'));
}
