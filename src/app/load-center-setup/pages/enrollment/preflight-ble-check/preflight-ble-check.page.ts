/*
 * Shows the step that asks for the hub to be switched off and on, then checks the phone's
 * Bluetooth before the wizard goes on. Confirming runs the permission service's check inside a
 * page action: when it resolves, the device list page opens; when it rejects, the permission
 * service shows its Bluetooth status dialog and the person stays here.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { PermissionsPrimingService } from '../../../../core/permissions/permissions-priming.service';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { IllustrationComponent } from '../../../../ui/components/illustration.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { setupPage } from '../../../models/enrollment-flow';

/** A hub can be found over Bluetooth only after it has been switched off and on. */
@Component({
  selector: 'app-load-center-enrollment-preflight-ble-check',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      withoutCancel
      [heading]="'POWER_CYCLE_HLC_TITLE' | translate"
      [instruction]="'POWER_CYCLE_HLC_ENROLLMENT_MESSAGE' | translate"
      [confirmText]="'POWER_CYCLE_HLC_CONFIRM' | translate"
      (confirm)="onContinue()"
    >
      <ion-buttons appLeaveSetup />
      <app-illustration name="enrollment/flashing-LED-breaker" size="xl" />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, LeaveSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class LoadCenterEnrollmentPreflightBleCheckPage {
  private readonly permissions = inject(PermissionsPrimingService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });

  /** Goes on after a refusal too: the scan then says what is wrong. */
  protected onContinue(): Promise<void> {
    // What the check resolves with is not read, since done takes no argument. So any check that
    // resolves leads forward, and only one that throws ends in the dialog. Returning false from
    // the check would therefore not hold anybody back on this page.
    return this.action.run(() => this.permissions.requireBluetoothServices(), {
      done: () => this.navigation.navigateForward(setupPage('select-direct-connection')),
      failed: () => this.permissions.showDynamicBluetoothStatusErrorDialog(),
    });
  }
}
