/*
 * Binds the shared preflight view to the target device in the enrollment context, which supplies
 * its name and illustration. Confirming lets the flow router pick the next step; asking for help
 * opens the preflight-help step.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PreflightCheckViewComponent } from '../../../../enrollment/components/preflight-check-view.component';
import { LeaveHomekitSetupButtonComponent } from '../../../components/leave-homekit-setup-button.component';
import { HomekitEnrollmentContextService } from '../../../services/homekit-enrollment-context.service';
import { HomekitEnrollmentStartupFlowRouterService } from '../../../services/homekit-enrollment-startup-flow-router.service';

/** Asks whether the device is ready to be added. */
@Component({
  selector: 'app-homekit-enrollment-preflight-check',
  template: `
    <app-preflight-check-view
      backRoute="/homekit/enrollment/device-type-selection"
      [deviceFriendlyName]="context.targetModelTypeFriendlyName | translate"
      [illustrationPath]="context.targetTypeEnrollmentIllustrationAssetPath"
      (confirm)="flows.onPreflightCheckComplete()"
      (help)="flows.navigateTo('preflight-help')"
    >
      <ion-buttons appLeaveHomekitSetup />
    </app-preflight-check-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LeaveHomekitSetupButtonComponent, PreflightCheckViewComponent, TranslatePipe],
})
export class HomekitEnrollmentPreflightCheckPage {
  /**
   * Has to describe the target before this page opens, since the page sets nothing in it and loads
   * nothing itself.
   */
  protected readonly context = inject(HomekitEnrollmentContextService);
  /**
   * Used straight from the template, hence protected and not private: Angular templates cannot
   * reach private members.
   */
  protected readonly flows = inject(HomekitEnrollmentStartupFlowRouterService);
}
