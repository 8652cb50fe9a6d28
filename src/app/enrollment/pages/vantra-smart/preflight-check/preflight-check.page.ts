/*
 * Shows the preflight view for the device type held in the enrollment context and hands its
 * confirm and help events on to the wizard. Confirming runs the wizard's completion step through
 * the page action, with the wizard's own handler for an error. Help goes straight to the wizard's
 * navigation, outside that action. The page keeps no progress of its own.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { pageAction } from '../../../../ui/pages/page-action';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { PreflightCheckViewComponent } from '../../../components/preflight-check-view.component';
import { EnrollmentStartupFlowRouterService } from '../../../services/enrollment-startup-flow-router.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

/** The first step: is the device waiting to be set up? */
@Component({
  selector: 'app-vantra-smart-enrollment-preflight-check',
  template: `
    <app-preflight-check-view
      backRoute="/enrollment/device-type-selection"
      [deviceFriendlyName]="context.targetModelTypeFriendlyName | translate"
      [illustrationPath]="flows.targetTypeEnrollmentIllustrationAssetPath"
      (confirm)="onContinue()"
      (help)="wizard.navigateTo('preflight-help')"
    >
      <ion-buttons appLeaveSetup />
    </app-preflight-check-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LeaveSetupButtonComponent, PreflightCheckViewComponent, TranslatePipe],
})
export class VantraSmartEnrollmentPreflightCheckPage {
  protected readonly context = inject(VantraSmartEnrollmentContextService);
  protected readonly flows = inject(EnrollmentStartupFlowRouterService);
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly action = pageAction({ endsWithPage: true });

  /**
   * The wizard's promise is handed back to the action rather than left floating, so a rejection
   * can reach the failed handler. No next route is named here: where the flow goes is up to the
   * wizard.
   */
  protected onContinue(): Promise<void> {
    return this.action.run(() => this.wizard.onEnrollmentPreflightCheckComplete(), {
      failed: (error) => this.wizard.handlePreflightCheckError(error),
    });
  }
}
