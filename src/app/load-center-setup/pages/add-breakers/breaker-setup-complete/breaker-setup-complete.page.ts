/*
 * Shows the closing view of the add-breakers wizard and, once the person finishes, returns to
 * whoever started it. No exit code is passed here, whereas the pages that break off the wizard
 * hand over one of the error codes.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { SetupCompleteViewComponent } from '../../../../enrollment/components/setup-complete-view.component';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../services/load-center-breaker-setup-wizard-utility.service';

/** The end of the walk through the breakers, outside the set-up of a panel. */
@Component({
  selector: 'app-load-center-add-breakers-wizard-breaker-setup-complete',
  template: `
    <app-setup-complete-view
      illustration="enrollment/setup-complete/setup-complete@3x.png"
      illustrationSize="lg"
      messageKey=""
      addAnotherKey=""
      (finish)="wizard.navigateBackToSourceContext()"
    />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [SetupCompleteViewComponent],
})
export class LoadCenterAddBreakersWizardBreakerSetupCompletePage {
  protected readonly wizard = inject(LoadCenterBreakerSetupWizardUtilityService);
}
