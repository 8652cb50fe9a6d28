import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { TranslatePipe } from '@ngx-translate/core';
import { IllustrationComponent } from '../../ui/components/illustration.component';
import { TitleCasePipe } from '../../ui/pipes/title-case.pipe';

/** Says that no device has an update, and offers to look for one. Content inside stands above the button. */
@Component({
  selector: 'app-all-clear-card',
  template: `
    <app-illustration name="illustration-system-updates" size="lg" />
    @if (isChecking()) {
      <h2>{{ 'CHECKING_FOR_UPDATES' | translate | titlecase }}</h2>
      <p>{{ 'CHECKING_FOR_UPDATES_DESCRIPTION' | translate }}</p>
      <ion-progress-bar type="indeterminate" color="app-green-base" [attr.aria-label]="'LOADING' | translate" />
    } @else {
      <h2>{{ 'ALL_CLEAR' | translate }}</h2>
      <p>{{ 'NO_SYSTEM_UPDATES_MESSAGE' | translate }}</p>
      <ng-content />
      <ion-button expand="block" color="app-green-base" (click)="check.emit()">
        {{ 'CHECK_FOR_UPDATES' | translate }}
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: block;
      max-width: 28rem;
      margin-inline: auto;
      padding: var(--app-space-6) var(--app-gutter);
      text-align: center;
    }
    h2 {
      margin: var(--app-space-5) 0 var(--app-space-2);
      font: var(--app-type-display);
    }
    p {
      margin: 0 0 var(--app-space-5);
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, IonButton, IonProgressBar, TitleCasePipe, TranslatePipe],
})
export class AllClearCardComponent {
  /** Nothing is clear yet. */
  readonly isChecking = input(false);
  readonly check = output<void>();
}
