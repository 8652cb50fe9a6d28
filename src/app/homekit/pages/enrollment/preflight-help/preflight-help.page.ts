/*
 * Shows the shared help view for the model type of the current target. The page holds no state of
 * its own and its way back is the preflight check.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { PreflightHelpViewComponent } from '../../../../enrollment/components/preflight-help-view.component';
import { LeaveHomekitSetupButtonComponent } from '../../../components/leave-homekit-setup-button.component';
import { HomekitEnrollmentContextService } from '../../../services/homekit-enrollment-context.service';

/** Tells how to make the device ready to be added. */
@Component({
  selector: 'app-homekit-enrollment-preflight-help',
  template: `
    <app-preflight-help-view backRoute="/homekit/enrollment/preflight-check" [modelType]="context.targetModelType">
      <ion-buttons appLeaveHomekitSetup />
    </app-preflight-help-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LeaveHomekitSetupButtonComponent, PreflightHelpViewComponent],
})
export class HomekitEnrollmentPreflightHelpPage {
  /**
   * The model type is read from here, not from a route parameter, so the target has to be chosen
   * beforehand.
   */
  protected readonly context = inject(HomekitEnrollmentContextService);
}
