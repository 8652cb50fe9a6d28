import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import type { SpinnerTypes } from '@ionic/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FlexOverlayComponent } from '../../ui/components/flex-overlay.component';

/** The large spinner of a step that takes long. */
@Component({
  selector: 'app-enrollment-progress-spinner',
  template: `
    <app-flex-overlay [height]="height()">
      <ion-spinner
        class="enrollment-progress-spinner"
        [class]="cssClass()"
        [name]="name()"
        [color]="color()"
        [attr.aria-label]="'LOADING' | translate"
      />
    </app-flex-overlay>
  `,
  styles: `
    ion-spinner {
      transform: scale(4);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexOverlayComponent, IonSpinner, TranslatePipe],
})
export class EnrollmentProgressSpinnerComponent {
  readonly name = input<SpinnerTypes>('bubbles');
  readonly color = input('app-ocean-darken-40');
  readonly height = input('32vh');
  readonly cssClass = input('');
}
