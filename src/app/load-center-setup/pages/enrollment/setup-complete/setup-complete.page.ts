/*
 * Shows the closing screen of the panel set-up. Finishing ends the active flow through the startup
 * flow router, so this page names no next route of its own.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SetupCompleteViewComponent } from '../../../../enrollment/components/setup-complete-view.component';
import { EnrollmentStartupFlowRouterService } from '../../../../enrollment/services/enrollment-startup-flow-router.service';

/** The end of the set-up of a panel. */
@Component({
  selector: 'app-load-center-enrollment-setup-complete',
  template: `
    <app-setup-complete-view
      illustration="enrollment/setup-complete/setup-complete@3x.png"
      messageKey="LOAD_CENTER_SETUP_COMPLETE_MESSAGE_PART_1"
      addAnotherKey=""
      (finish)="flows.ejectActiveFlow()"
    >
      <p>{{ 'LOAD_CENTER_SETUP_COMPLETE_MESSAGE_PART_2' | translate }}</p>
    </app-setup-complete-view>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SetupCompleteViewComponent, TranslatePipe],
})
export class LoadCenterEnrollmentSetupCompletePage {
  /**
   * Protected because the template calls the router directly when the view emits finish; a private
   * field would be out of its reach.
   */
  protected readonly flows = inject(EnrollmentStartupFlowRouterService);
}
