/*
 * Edits two short texts in a modal and gives them back when it closes. The inputs supply the
 * starting texts, writable signals hold the edits, and the template draws one field with a counter
 * for each entry in the list of lines. Both ways of closing deliver an object of the same shape,
 * so the role tells them apart.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertButtonRole } from '../../../../core/util/alert-button-role';
import { CustomBackListenerDirective } from '../../../../ui/back/custom-back-listener.directive';
import { InputStackedLabelComponent } from '../../../../ui/components/input-stacked-label.component';
import { ModalController } from '../../../../ui/modals/modal-controller';
import { engravingLineLength } from '../../../models/button-engraving';

/** Takes the two lines that are engraved on a button's cap. */
@Component({
  selector: 'app-edit-button-name-modal',
  template: `
    <h1>{{ 'EDIT_BUTTON_NAME' | translate }}</h1>
    @for (line of lines; track line.label) {
      <app-input-stacked-label
        [label]="line.label | translate"
        [placeHolder]="line.label | translate"
        [maxlength]="maxLength"
        [value]="line.text()"
        (valueChange)="line.text.set($event)"
      />
      <p>{{ line.text().length }} / {{ maxLength }} {{ 'CHARACTERS' | translate }}</p>
    }
    <div>
      <ion-button fill="clear" appCustomBackListener (back)="cancel()" (click)="cancel()">
        {{ 'CANCEL' | translate }}
      </ion-button>
      <ion-button color="app-green-base" (click)="save()">{{ 'SAVE' | translate }}</ion-button>
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--app-space-5) var(--app-gutter);
      contain: content; /* instead of the full size of a page: the modal is as high as this */
    }
    h1 {
      margin: 0 0 var(--app-space-4);
      font: var(--app-type-title);
      text-align: center;
    }
    p {
      margin: var(--app-space-1) 0 var(--app-space-4);
      font: var(--app-type-note);
      color: var(--app-text-soft);
      text-align: end;
    }
    div {
      display: flex;
      gap: var(--app-space-3);
    }
    ion-button {
      flex: 1;
      min-height: 48px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CustomBackListenerDirective, InputStackedLabelComponent, IonButton, TranslatePipe],
})
export class EditButtonNameModalPage {
  private readonly modals = inject(ModalController);

  readonly mLineOneText = input('');
  readonly mLineTwoText = input('');

  /**
   * A linked signal can be written, unlike an input. Typing changes only this copy, and a new
   * value of the input replaces what was typed.
   */
  private readonly lineOne = linkedSignal(() => this.mLineOneText());
  private readonly lineTwo = linkedSignal(() => this.mLineTwoText());
  /**
   * Limits the fields and is the second number of the counter: a line of five characters shows 5
   * before the slash and this after it.
   */
  protected readonly maxLength = engravingLineLength;
  /**
   * Holds the signals themselves and not their values, so the template can both read and set each
   * line through the same entry.
   */
  protected readonly lines = [
    { label: '4BC_WIZARD.ENGRAVING.LINE_ONE', text: this.lineOne },
    { label: '4BC_WIZARD.ENGRAVING.LINE_TWO', text: this.lineTwo },
  ];

  protected save(): void {
    // Gives back the texts as typed, without trimming; both may be empty.
    void this.modals.dismiss({ lineOneText: this.lineOne(), lineTwoText: this.lineTwo() }, AlertButtonRole.CONFIRM);
  }

  protected cancel(): void {
    // The empty texts don't mean that the lines were erased. Saving two empty lines gives the same
    // data, so a caller has to go by the role.
    void this.modals.dismiss({ lineOneText: '', lineTwoText: '' }, AlertButtonRole.CANCEL);
  }
}
