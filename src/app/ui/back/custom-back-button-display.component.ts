import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CustomBackActionService } from './custom-back-action.service';

/** Looks like a back button. What going back means is up to the page. */
@Component({
  selector: 'app-custom-back-button-display',
  template: `
    <ion-button
      fill="clear"
      class="back-button-content"
      [disabled]="disabled()"
      [aria-label]="targetText"
      (click)="back.emit($event)"
    >
      @if (!hideIcon()) {
        <ion-icon
          class="app-large-icon"
          aria-hidden="true"
          [slot]="hideText() ? 'icon-only' : 'start'"
          [name]="targetIcon"
        />
      }
      @if (!hideText()) {
        {{ targetText }}
      }
    </ion-button>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonIcon],
})
export class CustomBackButtonDisplayComponent {
  private readonly backAction = inject(CustomBackActionService);

  readonly icon = input('');
  readonly text = input('');
  readonly hideText = input(true, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly hideIcon = input(false, { transform: booleanAttribute });
  readonly back = output<Event>();

  get targetIcon(): string {
    return this.icon() || this.backAction.targetIcon;
  }

  get targetText(): string {
    return this.text() || this.backAction.targetText;
  }
}
