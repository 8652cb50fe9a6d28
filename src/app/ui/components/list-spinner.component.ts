import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';

/** Stands in the middle of a list's area while the list loads. */
@Component({
  selector: 'app-list-spinner',
  template: `<ion-spinner name="crescent" [attr.aria-label]="'LOADING' | translate" />`,
  styles: `
    :host {
      display: grid;
      place-items: center;
      min-height: 40vh;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonSpinner, TranslatePipe],
})
export class ListSpinnerComponent {}
