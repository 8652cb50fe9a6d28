import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { PasswordFieldComponent } from '../../account/components/password-field.component';
import { WifiNetworkSelectionService } from '../../device-link/wifi/wifi-network-selection.service';
import { BlurOnEnterKeyDirective } from '../../ui/directives/blur-on-enter-key.directive';

/** The password of the chosen network, and whether this phone is to remember it. */
@Component({
  selector: 'app-wifi-password-form',
  template: `
    <p>{{ 'ENTER_NETWORK_PASSWORD_INSTRUCTION' | translate }}</p>
    <app-password-field
      appBlurOnEnterKey
      eyeTellsState
      name="wifi-password"
      autocomplete="off"
      [label]="'PASSWORD' | translate"
      [placeholder]="'PASSWORD' | translate"
      [value]="wifi.wifiPassword"
      [(isShown)]="wifi.isWifiPasswordVisible"
      (valueChange)="wifi.wifiPassword = $event ?? ''"
    />
    <ion-checkbox
      labelPlacement="end"
      justify="start"
      [checked]="wifi.rememberWifiPassword"
      (ionChange)="wifi.rememberWifiPassword = $event.detail.checked"
    >
      {{ 'REMEMBER_NETWORK_PASSWORD' | translate }}
    </ion-checkbox>
  `,
  styleUrl: './wizard-text.scss',
  styles: `
    ion-checkbox {
      margin-top: var(--app-space-5);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BlurOnEnterKeyDirective, IonCheckbox, PasswordFieldComponent, TranslatePipe],
})
export class WifiPasswordFormComponent {
  protected readonly wifi = inject(WifiNetworkSelectionService);
}
