import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { getDeviceIconNameForModel } from '../../devices/models/device-icons';
import { getDeviceTypeDisplayName } from '../../devices/models/device-models';
import { EnrollmentGenerationOption } from '../models/generations';
import { EnrollmentOptionComponent } from './enrollment-option.component';

/** The variants of a kind of device, each with its catalog numbers. */
@Component({
  selector: 'app-generation-choice',
  template: `
    @for (option of options(); track option.generationType) {
      <app-enrollment-option
        [iconName]="iconName()"
        [name]="(kindName() | translate) + ' : ' + (option.displayNameKey | translate)"
        [description]="option.possibleModelTypes.join(', ')"
        [enabled]="option.enabled"
        (choose)="choose.emit(option.targetModelType)"
      />
    }
    <ion-button fill="outline" expand="block" color="app-green-base" (click)="help.emit()">
      {{ 'HOW_CAN_I_TELL_THE_DIFFERENCE' | translate }}
    </ion-button>
  `,
  styles: 'ion-button { margin: var(--app-space-5) 0 0; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EnrollmentOptionComponent, IonButton, TranslatePipe],
})
export class GenerationChoiceComponent {
  readonly modelType = input.required<string>();
  readonly options = input.required<readonly EnrollmentGenerationOption[]>();
  readonly choose = output<string>();
  readonly help = output<void>();

  protected readonly iconName = computed(() => getDeviceIconNameForModel(this.modelType()));
  protected readonly kindName = computed(() => getDeviceTypeDisplayName(this.modelType()));
}
