/*
 * Explains what to do when the hub's network is not in the phone's list, and offers the factory
 * reset as the way on. Both buttons go to the flow router: confirming starts the reset wizard,
 * cancelling asks before it ends the flow. The page remembers the enrollment flow when it is
 * created and resumes it on each entry.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AppPlatform } from '../../../../core/platform/app-platform';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { EnrollmentStartupFlowRouterService } from '../../../../enrollment/services/enrollment-startup-flow-router.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { injectTranslate } from '../../../../ui/language/inject-translate';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

/** A hub that opens no access point has to be reset over Bluetooth. */
@Component({
  selector: 'app-load-center-enrollment-not-available',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      isConfirmDestructive
      [task]="'LOAD_CENTER_DOESNT_APPEAR_HEADER_COPY' | translate"
      [confirmText]="'FACTORY_RESET_CONTINUE' | translate"
      [cancelText]="'CANCEL_SETUP' | translate"
      (confirm)="flows.startLoadCenterBleFactoryResetWizard()"
      (cancel)="flows.ejectActiveFlowWithConfirmation()"
    >
      <ion-buttons appLeaveSetup />
      <p>{{ 'LOAD_CENTER_DOESNT_APPEAR_BODY_COPY' | translate: { phoneOrTablet } }}</p>
      <p>{{ 'LOAD_CENTER_DOESNT_APPEAR_BODY_ADDENDUM' | translate }}</p>
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LeaveSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class LoadCenterEnrollmentNotAvailablePage {
  protected readonly flows = inject(EnrollmentStartupFlowRouterService);

  /** Who comes back from the reset is in the flow that led here again. */
  private readonly resumeFlow = inject(LoadCenterEnrollmentUtilityService).rememberFlow();
  /**
   * Translated once when the page is created, then passed as a parameter into the body text. The
   * sentence can so name the device in the person's hand.
   */
  protected readonly phoneOrTablet = injectTranslate()(AppPlatform.isTablet ? 'TABLET' : 'PHONE_DEVICE');

  /**
   * The field that holds the resume function is filled only once, in the constructor. This hook
   * also runs when the page is shown again after the reset wizard, which is when the remembered
   * flow is needed; on the first entry it resumes the flow just remembered.
   */
  ionViewWillEnter(): void {
    this.resumeFlow();
  }
}
