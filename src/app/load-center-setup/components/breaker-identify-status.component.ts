/*
 * Shows one of two translated labels, with an icon beside the first while identifying is active.
 * The template reads the flag straight from the injected service; nothing here starts or stops the
 * blinking. The role="status" element stays in the page while its content changes, which lets
 * screen readers announce the switch.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadCenterBreakerSetupWizardUtilityService } from '../services/load-center-breaker-setup-wizard-utility.service';

/** Tells whether the breaker that the wizard holds is blinking. */
@Component({
  selector: 'app-breaker-identify-status',
  template: `
    <div role="status">
      @if (wizard.isBreakerIdentifyActive) {
        <span class="identifying-icon"></span>
      }
      {{ (wizard.isBreakerIdentifyActive ? 'IDENTIFYING' : 'IDENTIFY') | translate }}
    </div>
  `,
  styles: `
    div {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--app-space-2);
      min-height: var(--app-touch);
      padding-inline: var(--app-space-4);
      font: var(--app-type-name);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TranslatePipe],
})
export class BreakerIdentifyStatusComponent {
  /**
   * With OnPush, a change of the flag redraws this view only if the read passes through a signal
   * or something else marks the view.
   */
  protected readonly wizard = inject(LoadCenterBreakerSetupWizardUtilityService);
}
