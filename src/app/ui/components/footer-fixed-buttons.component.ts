import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ButtonProgressBarPlaceholderComponent } from './button-progress-bar-placeholder.component';

/** How far a step has come, from 0 to 1, if that can be told. */
export type FooterProgress = number | 'indeterminate';

/** The buttons that end a step or a form, fixed to the bottom of the page. Texts come translated. */
@Component({
  selector: 'app-footer-fixed-buttons',
  template: `
    <div class="fixed-footer-button-holder">
      @if (confirmText()) {
        <ion-button
          expand="block"
          [class]="'standard-border-radius app-wizard-footer-button confirm-button ' + addClassButtonOne()"
          [color]="inlineColorButtonOne()"
          [fill]="$any(fillButtonOne())"
          [disabled]="isConfirmDisabled()"
          (click)="confirm.emit()"
          >{{ confirmText() }}</ion-button
        >
      }
      <ng-content />
      @if (alternativeText()) {
        <ion-button expand="block" fill="outline" color="app-green-base" (click)="alternative.emit()">
          {{ alternativeText() }}
        </ion-button>
      }
      @let ratio = progress();
      @if (ratio === 'indeterminate') {
        <app-button-progress-bar-placeholder />
      } @else if (ratio !== undefined) {
        <app-button-progress-bar-placeholder type="determinate" [value]="ratio" />
      }
      @if (showCancel()) {
        <ion-button
          expand="block"
          [class]="'app-cancel app-wizard-footer-button no-style ' + addClassButtonTwo()"
          [color]="inlineColorButtonTwo() || undefined"
          [fill]="inlineColorButtonTwo() ? $any(fillButtonTwo()) : 'clear'"
          [disabled]="isCancelDisabled()"
          (click)="cancel.emit()"
          >{{ cancelText() }}</ion-button
        >
      }
    </div>
  `,
  styles: `
    ion-button {
      min-height: 48px;
      margin: 0;
    }
    ion-button + ion-button {
      margin-top: var(--app-space-2);
    }
    .app-cancel.button-disabled {
      opacity: 0.5;
    }
    @media (min-width: 992px) {
      .confirm-button {
        min-width: 175px;
      }
      ion-button + ion-button {
        margin-top: 0;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonProgressBarPlaceholderComponent, IonButton],
})
export class FooterFixedButtonsComponent {
  readonly confirmText = input('NEXT');
  readonly cancelText = input('CANCEL');
  readonly showCancel = input(true, { transform: booleanAttribute });
  readonly isConfirmDisabled = input(false, { transform: booleanAttribute });
  readonly isCancelDisabled = input(false, { transform: booleanAttribute });
  readonly alternativeText = input('');
  readonly progress = input<FooterProgress>();
  readonly inlineColorButtonOne = input('app-green-base');
  readonly addClassButtonOne = input('');
  readonly fillButtonOne = input('solid');
  /** Without a colour the cancelling button is plain text. */
  readonly inlineColorButtonTwo = input('');
  readonly addClassButtonTwo = input('');
  readonly fillButtonTwo = input('solid');

  readonly confirm = output<void>();
  readonly alternative = output<void>();
  readonly cancel = output<void>();
}
