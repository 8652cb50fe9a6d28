import { ChangeDetectionStrategy, Component, model } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { PasswordFieldComponent } from '../../account/components/password-field.component';
import { BlurOnEnterKeyDirective } from '../../ui/directives/blur-on-enter-key.directive';

/** The password of the home's network, and whether this phone is to remember it. */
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
      [value]="password()"
      [(isShown)]="isShown"
      (valueChange)="password.set($event ?? '')"
    />
    <ion-checkbox
      labelPlacement="end"
      justify="start"
      [checked]="remember()"
      (ionChange)="remember.set($event.detail.checked)"
    >
      <span>{{ 'REMEMBER_NETWORK_PASSWORD' | translate }}</span>
    </ion-checkbox>
  `,
  styleUrl: './wizard-text.scss',
  styles: `
    ion-checkbox {
      margin-top: var(--app-space-5);
    }
    span {
      white-space: normal;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BlurOnEnterKeyDirective, IonCheckbox, PasswordFieldComponent, TranslatePipe],
})
export class WifiPasswordFormComponent {
  readonly password = model('');
  readonly remember = model(false);
  readonly isShown = model(false);
}
