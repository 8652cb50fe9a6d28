import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FlexImageComponent } from '../../ui/components/flex-image.component';
import { WizardPageComponent } from '../../ui/components/wizard-page.component';

/** A whole screen that asks whether the device's light is flashing. `ion-buttons` inside stand in the header. */
@Component({
  selector: 'app-preflight-check-view',
  template: `
    @let question =
      deviceFriendlyName() === ('DEVICE_TYPE.GENERIC' | translate)
        ? 'VANTRA_SMART_PREFLIGHT_CHECK_ANY_DEVICE'
        : 'VANTRA_SMART_PREFLIGHT_CHECK_MESSAGE';
    <app-wizard-page
      [heading]="'GETTING_STARTED' | translate"
      [backRoute]="backRoute()"
      [instruction]="question | translate: { deviceFriendlyName: deviceFriendlyName() }"
      [confirmText]="'YES_LETS_GO' | translate"
      [cancelText]="'I_DONT_SEE_A_FLASHING_LIGHT' | translate"
      (confirm)="confirm.emit()"
      (cancel)="help.emit()"
    >
      <ng-content select="ion-buttons" ngProjectAs="ion-buttons" />
      <app-flex-image height="42vh" [src]="illustrationPath()" />
    </app-wizard-page>
  `,
  styles: `
    :host {
      display: contents;
    }
    app-flex-image {
      margin-top: var(--app-space-6);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexImageComponent, TranslatePipe, WizardPageComponent],
})
export class PreflightCheckViewComponent {
  readonly deviceFriendlyName = input('');
  readonly illustrationPath = input('');
  readonly backRoute = input('');

  readonly confirm = output<void>();
  readonly help = output<void>();
}
