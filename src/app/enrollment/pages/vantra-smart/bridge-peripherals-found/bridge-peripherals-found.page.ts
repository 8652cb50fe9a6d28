/*
 * Lets the person decide what happens to the devices that a new bridge still holds. Importing
 * hands over to the join page in its mode for several devices; forgetting asks for confirmation,
 * has the bridge remove them, and then goes to 'setup-complete'. A failed removal can be repeated
 * or skipped, and both end in the same step. The abort signal of the action runs through the whole
 * removal, so leaving the page stops the dialogs and the navigation that would follow.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { untilAborted } from '../../../../core/util/async';
import { getLoggerForName } from '../../../../core/util/logging';
import { IllustrationComponent } from '../../../../ui/components/illustration.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../../../ui/language/inject-translate';
import { pageAction } from '../../../../ui/pages/page-action';
import { waitingOverlay } from '../../../../ui/pages/waiting-overlay';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { BridgePeripheralJoinMode, stepRoute } from '../../../models/enrollment-steps';
import { CompositeIotDeviceEnrollmentUtilityService } from '../../../services/device-enrollment-utility.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

const logger = getLoggerForName('VantraSmartEnrollmentBridgePeripheralsFoundPage');

/** A new bridge still holds two-wire devices: they can be brought into the residence, or forgotten. */
@Component({
  selector: 'app-vantra-smart-enrollment-bridge-peripherals-found',
  template: `
    <app-wizard-page
      [heading]="'DEVICES_DISCOVERED' | translate"
      [backRoute]="backRoute"
      [confirmText]="'YES_IMPORT_DEVICES' | translate"
      [cancelText]="'FORGET_THESE_DEVICES' | translate"
      (confirm)="onContinue()"
      (cancel)="onForgetDevices()"
    >
      <ion-buttons appLeaveSetup />
      <app-illustration name="add-device" size="lg" />
      <h2>{{ 'DEVICES_DISCOVERED' | translate }}</h2>
      <p>{{ 'FOUND_PERIPHERALS_LINKED_TO_BRIDGE' | translate: translateOptions() }}</p>
    </app-wizard-page>
  `,
  styleUrl: '../../../components/wizard-text.scss',
  styles: `
    app-illustration {
      margin-bottom: var(--app-space-4);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, LeaveSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class VantraSmartEnrollmentBridgePeripheralsFoundPage {
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly translate = injectTranslate();
  private readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly behindOverlay = waitingOverlay();
  private readonly action = pageAction();

  protected readonly backRoute = stepRoute('enter-device-name');
  /**
   * Fills the placeholders of the sentence about the devices found. Because of the || a name that
   * is empty, and not just one that is missing, gives way to the translated general wording.
   */
  protected readonly translateOptions = computed(() => ({
    bridgeName: this.utility.cloudModel?.name || this.translate('YOUR_WIFI_BRIDGE'),
    residenceName: this.context.targetResidence?.name || this.translate('YOUR_RESIDENCE'),
    deviceCount: this.context.bridgeOrphanPeripheralCount,
  }));

  protected onContinue(): Promise<void> {
    // MULTI has the join page claim everything the bridge still holds, where its other mode takes
    // in one chosen device.
    return this.action.run(() => this.wizard.navigateToBridgePeripheralJoin(BridgePeripheralJoinMode.MULTI));
  }

  protected onForgetDevices(): Promise<void> {
    return this.action.run(async (left) => {
      // Declining leaves the person on this page with both choices still open and nothing removed.
      if (!(await this.alerts.showForgetIotBridgePeripheralDevicesConfirmation())) return;
      await this.tryDeleteBridgePeripherals(left);
      // Reached after a removal that worked and also after one the person gave up on, since
      // tryDeleteBridgePeripherals does not tell them apart. The signal is checked because the
      // page may have been left during either.
      if (!left.aborted) await this.wizard.navigateTo('setup-complete');
    });
  }

  /** Ends when the bridge has answered for every device, or when the person gives up. */
  private async tryDeleteBridgePeripherals(left: AbortSignal): Promise<void> {
    try {
      // Waiting ends as soon as the page is left, even if the bridge has not answered by then. The
      // abort comes out as a rejection or as a plain return; the checks of the signal further on
      // cover both.
      await this.behindOverlay(() => untilAborted(this.utility.removeOrphanPeripheralsForTargetBridge(), left));
    } catch (error) {
      logger.warn('could not make the bridge forget its devices: ', error);
      // The order of the test matters: for a page that was left, the dialog is not even opened.
      // SKIP_FOR_NOW labels the way out that ends the repetition.
      const triesAgain =
        !left.aborted && (await this.alerts.showGenericErrorTryAgainConfirmation('SKIP_FOR_NOW', error));
      // Repeats under the same signal and inside the same action. If the first try fails and the
      // second works, both calls return one after the other, and onForgetDevices navigates once.
      if (triesAgain) await this.tryDeleteBridgePeripherals(left);
    }
  }
}
