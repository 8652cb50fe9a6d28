import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceIconComponent } from '../../devices/components/device-icon.component';
import { DeviceIconName } from '../../devices/models/device-icons';

/** A device with a firmware update, in a list of such. */
@Component({
  selector: 'app-update-device-card',
  template: `
    <ion-item class="udc" lines="none">
      <app-device-icon slot="start" state="on" [customType]="icon()" />
      <ion-label>
        <h3>{{ name() }}</h3>
        <p>{{ 'CURRENT_VERSION' | translate }}: {{ currentVersion() }}</p>
        @if (updateVersion()) {
          <p>{{ 'AVAILABLE_VERSION' | translate }}: {{ updateVersion() }}</p>
        }
      </ion-label>
      <ion-button
        slot="end"
        size="small"
        color="app-green-base"
        [fill]="isUpdateActive() ? 'clear' : 'solid'"
        [disabled]="isUpdateActive()"
        (click)="update.emit()"
      >
        {{ (isUpdateActive() ? 'UPDATING' : 'UPDATE') | translate }}
        @if (isUpdateActive()) {
          <ion-spinner slot="end" name="lines" aria-hidden="true" />
        }
      </ion-button>
    </ion-item>
  `,
  styles: `
    /* Where the text would have no room beside the button, the button goes below it. */
    ion-item::part(inner) {
      flex-wrap: wrap;
    }
    ion-item::part(container) {
      flex-basis: 8rem;
    }
    ion-button {
      margin-inline-start: auto;
    }
    h3 {
      font: var(--app-type-name);
    }
    p {
      font: var(--app-type-note);
      color: var(--ion-text-color-step-200);
    }
    ion-label {
      margin-block: var(--app-space-3);
    }
    ion-spinner {
      margin-inline-start: var(--app-space-2);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceIconComponent, IonButton, IonItem, IonLabel, IonSpinner, TranslatePipe],
})
export class UpdateDeviceCardComponent {
  readonly name = input<string | null | undefined>('Switch');
  readonly icon = input<string>(DeviceIconName.SWITCH);
  readonly currentVersion = input<string | null | undefined>('0.0.0');
  readonly updateVersion = input<string | null | undefined>('0.0.0');
  readonly isUpdateActive = input(false, { transform: booleanAttribute });
  readonly update = output<void>();
}
