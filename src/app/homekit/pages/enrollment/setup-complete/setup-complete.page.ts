/*
 * Closes the wizard with two ways out, both through the flow router: finishing ejects the active
 * flow, and adding another device returns to the choice of type. The page keeps no state.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { SetupCompleteViewComponent } from '../../../../enrollment/components/setup-complete-view.component';
import { HomekitEnrollmentStartupFlowRouterService } from '../../../services/homekit-enrollment-startup-flow-router.service';

/** The end of the wizard. */
@Component({
  selector: 'app-homekit-enrollment-setup-complete',
  template: `
    <app-setup-complete-view
      illustrationSize="lg"
      (finish)="flows.ejectActiveFlow()"
      (addAnother)="flows.returnToDeviceTypeSelection()"
    />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SetupCompleteViewComponent],
})
export class HomekitEnrollmentSetupCompletePage {
  protected readonly flows = inject(HomekitEnrollmentStartupFlowRouterService);
}
