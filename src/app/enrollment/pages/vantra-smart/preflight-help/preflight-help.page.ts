import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
import { EjectActiveEnrollmentFlowDirective } from '../../../components/eject-active-enrollment-flow.directive';
import { PreflightHelpViewComponent } from '../../../components/preflight-help-view.component';
import { stepRoute } from '../../../models/enrollment-steps';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

/** How to make the light of the device that is being set up flash green. */
@Component({
  selector: 'app-vantra-smart-enrollment-preflight-help',
  template: `
    <app-preflight-help-view [modelType]="context.targetModelType" [backRoute]="backRoute">
      <ion-buttons slot="end">
        <app-enrollment-close-button appEjectActiveEnrollmentFlow />
      </ion-buttons>
    </app-preflight-help-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EjectActiveEnrollmentFlowDirective, EnrollmentCloseButtonComponent, IonButtons, PreflightHelpViewComponent],
})
export class VantraSmartEnrollmentPreflightHelpPage {
  protected readonly context = inject(VantraSmartEnrollmentContextService);
  protected readonly backRoute = stepRoute('preflight-check');
}
