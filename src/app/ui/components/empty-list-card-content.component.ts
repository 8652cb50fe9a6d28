import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IllustrationComponent } from './illustration.component';

/** Says that there is nothing yet and offers the first step. */
@Component({
  selector: 'app-empty-list-card-content',
  template: `
    <app-illustration [name]="illustrationSource() ?? ''" />
    <h2>{{ titleText() }}</h2>
    <p>{{ subTitleText() }}</p>
    <ion-button color="app-green-base" (click)="addItem.emit($event)">
      <span class="app-text-titlecase">{{ buttonText() }}</span>
    </ion-button>
  `,
  styles: `
    app-illustration {
      height: 31vh;
    }
    h2 {
      margin: var(--app-space-5) 0 var(--app-space-2);
      font: var(--app-type-display);
    }
    p {
      margin: 0 0 var(--app-space-5);
      color: var(--ion-text-color-step-200);
    }
    ion-button {
      min-width: 50%;
      min-height: 50px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, IonButton],
})
export class EmptyListCardContentComponent {
  readonly illustrationSource = input<string>();
  readonly titleText = input<string>();
  readonly subTitleText = input<string>();
  readonly buttonText = input<string>();
  readonly addItem = output<Event>();
}
