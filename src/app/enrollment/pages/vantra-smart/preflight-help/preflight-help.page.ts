/*
 * Wraps the shared help view, giving it the target model type from the enrollment context and a
 * way back to the preflight check. The model type is read in the template, so it follows the
 * context instead of being fixed when the page is created.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { PreflightHelpViewComponent } from '../../../components/preflight-help-view.component';
import { stepRoute } from '../../../models/enrollment-steps';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

/** How to make the light of the device that is being set up flash green. */
@Component({
  selector: 'app-vantra-smart-enrollment-preflight-help',
  template: `
    <app-preflight-help-view [modelType]="context.targetModelType" [backRoute]="backRoute">
      <ion-buttons appLeaveSetup />
    </app-preflight-help-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LeaveSetupButtonComponent, PreflightHelpViewComponent],
})
export class VantraSmartEnrollmentPreflightHelpPage {
  protected readonly context = inject(VantraSmartEnrollmentContextService);
  /**
   * Built once for each page instance; it depends on nothing in the context.
   */
  protected readonly backRoute = stepRoute('preflight-check');
}
