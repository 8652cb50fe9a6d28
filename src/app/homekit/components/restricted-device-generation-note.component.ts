/*
 * Shows a centred note with a button below it; both texts are inputs, and the click is left to the
 * parent.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

/** Says that something works with some generations of devices only, and offers help. Texts come translated. */
@Component({
  selector: 'app-restricted-device-generation-note',
  template: `
    <p>
      <b>{{ 'NOTE' | translate }}</b>: {{ messageText() }}
    </p>
    <ion-button fill="clear" (click)="buttonSelect.emit($event)">
      <span class="app-link">{{ buttonText() }}</span>
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
      text-align: center;
    }
    p {
      margin: 0;
      font: var(--app-type-note);
    }
    b {
      font-family: var(--app-font-medium);
      font-weight: inherit;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, TranslatePipe],
})
export class RestrictedDeviceGenerationNoteComponent {
  /**
   * Only the word before the colon goes through the translate pipe. This default and the one below
   * appear in English as they stand, so a parent has to bind translated texts.
   */
  readonly messageText = input('Note: device type is restricted');
  readonly buttonText = input('How can I tell?');
  /**
   * Carries the original click event, so the parent can still act on it.
   */
  readonly buttonSelect = output<Event>();
}
