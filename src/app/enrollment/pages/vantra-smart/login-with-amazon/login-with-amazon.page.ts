/*
 * Offers to connect an Amazon account, and does nothing with the account itself: the button leads
 * to 'alexa-join', where the login starts on entry. Skipping leads to 'setup-complete' and so
 * passes by the whole Alexa branch. The page keeps no state, so it can be entered again at no
 * cost.
 */
import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LoginWithAmazonButtonComponent } from '../../../../integrations/components/login-with-amazon-button.component';
import { OrBreakComponent } from '../../../../ui/components/or-break.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';

@Component({
  selector: 'app-vantra-smart-enrollment-login-with-amazon',
  template: `
    <app-wizard-page
      [heading]="'AMAZON_ALEXA' | translate"
      [task]="'CONNECT_AMAZON_ACCOUNT' | translate"
      [instruction]="'CONNECT_AMAZON_ACCOUNT_DESCRIPTION' | translate"
      [alternativeText]="'SKIP_FOR_NOW' | translate"
      (alternative)="wizard.navigateTo('setup-complete')"
    >
      <app-login-with-amazon-button (click)="wizard.navigateTo('alexa-join')" />
      <app-or-break>{{ 'OR' | translate | uppercase }}</app-or-break>
      <p>{{ 'CONNECT_AMAZON_ACCOUNT_SKIP' | translate }}</p>
    </app-wizard-page>
  `,
  styleUrl: '../../../components/wizard-text.scss',
  styles: `
    app-login-with-amazon-button,
    app-or-break {
      margin: var(--app-space-6) auto;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LoginWithAmazonButtonComponent, OrBreakComponent, TranslatePipe, UpperCasePipe, WizardPageComponent],
})
export class VantraSmartEnrollmentLoginWithAmazonPage {
  /**
   * Protected and not private, because the template calls it directly for both ways on, and
   * Angular templates cannot reach private members.
   */
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
}
