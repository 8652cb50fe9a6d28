/*
 * Lists a controller's buttons by their text and emits the whole button that is tapped; what
 * follows is up to the holder.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IotButton } from '../../cloud/models/iot-button';

/** A controller's buttons by what they do. */
@Component({
  selector: 'app-four-button-controller-controls',
  template: `
    @for (button of iotButtons(); track button.id) {
      <button type="button" [disabled]="!connected()" (click)="selected.emit(button)">
        <span>{{ button.text }}</span>
        @if (showIcon()) {
          <ion-icon name="md-create" aria-hidden="true" />
        }
      </button>
    }
  `,
  styleUrl: './controller-face.scss',
  styles: `
    button:disabled {
      opacity: 0.5;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
})
export class FourButtonControllerControlsComponent {
  /**
   * Rows are tracked by id, so the ids must be unique within the list. An empty list draws
   * nothing.
   */
  readonly iotButtons = input<readonly IotButton[]>([]);
  /**
   * When false, each button is disabled and emits nothing. The bare attribute counts as true.
   */
  readonly connected = input(true, { transform: booleanAttribute });
  readonly showIcon = input(false, { transform: booleanAttribute });

  readonly selected = output<IotButton>();
}
