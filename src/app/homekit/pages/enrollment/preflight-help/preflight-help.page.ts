import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { PreflightHelpViewComponent } from '../../../../enrollment/components/preflight-help-view.component';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
import { EjectActiveHomekitEnrollmentFlowDirective } from '../../../components/eject-active-homekit-enrollment-flow.directive';
import { HomekitEnrollmentContextService } from '../../../services/homekit-enrollment-context.service';

/** Tells how to make the device ready to be added. */
@Component({
  selector: 'app-homekit-enrollment-preflight-help',
  template: `
    <app-preflight-help-view backRoute="/homekit/enrollment/preflight-check" [modelType]="context.targetModelType">
      <ion-buttons slot="end">
        <app-enrollment-close-button appEjectActiveHomekitEnrollmentFlow />
      </ion-buttons>
    </app-preflight-help-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EjectActiveHomekitEnrollmentFlowDirective,
    EnrollmentCloseButtonComponent,
    IonButtons,
    PreflightHelpViewComponent,
  ],
})
export class HomekitEnrollmentPreflightHelpPage {
  protected readonly context = inject(HomekitEnrollmentContextService);
}
