/*
 * Joins the set-up form, which keeps no values, to the wizard service, which does. Five bindings
 * are two-way, so an edit in the form is assigned to the service's property at once, with no
 * submit step in between. The other seven only flow down and tell the form which mode, warning and
 * choices to show. A new form field needs its binding here as well.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { LoadCenterBreakerSetupWizardUtilityService } from '../services/load-center-breaker-setup-wizard-utility.service';
import { LoadCenterBreakerSetupComponent } from './load-center-breaker-setup.component';

/** The form, bound to the smart breaker that the wizard holds. */
@Component({
  selector: 'app-breaker-setup-editor',
  template: `
    <app-load-center-breaker-setup
      [(breakerName)]="wizard.breakerName"
      [(breakerPosition)]="wizard.breakerPosition"
      [(breakerBranchType)]="wizard.breakerBranchType"
      [(applyMeteringAccessoryPairing)]="wizard.applyMeteringAccessoryPairing"
      [(pairedMeteringAccessoryId)]="wizard.pairedMeteringAccessoryId"
      [isMissingBreakerModel]="wizard.isMissingBreakerModel"
      [isBreakerUpdateActive]="wizard.isBreakerUpdateActive"
      [selectedPositionIsAlreadyTaken]="wizard.selectedPositionIsAlreadyTaken"
      [breakerIsMeteringAccessory]="wizard.breakerIsMeteringAccessory"
      [overlappedBreakerName]="wizard.overlappedBreakerName"
      [breakerPositionOptions]="wizard.breakerPositionOptions"
      [adjacentMeteringAccessories]="wizard.adjacentMeteringAccessories"
    />
  `,
  styles: `
    :host {
      display: block;
      padding-bottom: var(--app-space-7); /* clears the status line among the fixed buttons */
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LoadCenterBreakerSetupComponent],
})
export class BreakerSetupEditorComponent {
  /**
   * No providers are listed on this component, so the instance comes from an injector above it. A
   * provider added here would cut the form off from the wizard's other parts.
   */
  protected readonly wizard = inject(LoadCenterBreakerSetupWizardUtilityService);
}
