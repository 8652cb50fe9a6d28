/*
 * Keeps a text field and a two-way bound name in step: each input event is cut to length, then
 * written to both.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import { BlurOnEnterKeyDirective } from '../../ui/directives/blur-on-enter-key.directive';
import { FooterStateChangeTriggerDirective } from '../../ui/directives/footer-state-change-trigger.directive';
import { truncateName } from '../models/name-length';

/** The name of a new device. It cuts what is too long by itself: `maxlength` would count an emoji twice. */
@Component({
  selector: 'app-device-name-field',
  template: `
    <ion-input
      #field
      appBlurOnEnterKey
      appFooterStateChangeTrigger
      labelPlacement="stacked"
      enterkeyhint="done"
      [label]="label()"
      [placeholder]="'EDIT_DEVICE_NAME' | translate"
      [value]="name()"
      (ionInput)="take(field)"
    />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BlurOnEnterKeyDirective, FooterStateChangeTriggerDirective, IonInput, TranslatePipe],
})
export class DeviceNameFieldComponent {
  readonly label = input('');
  /**
   * A name set from outside is shown as it is; only typing runs it through the cut.
   */
  readonly name = model('');

  protected take(field: IonInput): void {
    const name = truncateName(field.value);
    // Needed besides the signal: when the name is already full, one more character leaves name
    // unchanged, so the binding wouldn't remove it from the field.
    field.value = name;
    this.name.set(name);
  }
}
