/*
 * Puts the device being set up into a room. The assignment service carries the choice: the utility
 * prepares it on entry and saves from it on confirm, and its validity flag enables the confirm
 * button. Confirming and skipping lead to the same wizard call, so a missing room does not hold up
 * the flow.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../../core/util/logging';
import { RoomChoiceComponent } from '../../../../devices/components/room-choice.component';
import { IotSwitchRoomAssignmentUtilityService } from '../../../../residences/services/iot-switch-room-assignment-utility.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { waitingOverlay } from '../../../../ui/pages/waiting-overlay';
import { stepRoute } from '../../../models/enrollment-steps';
import { CompositeIotDeviceEnrollmentUtilityService } from '../../../services/device-enrollment-utility.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';

const logger = getLoggerForName('VantraSmartEnrollmentSelectDeviceRoomPage');

/** The room of the new device. A failure is told, and the set-up goes on. */
@Component({
  selector: 'app-vantra-smart-enrollment-select-device-room',
  template: `
    <app-wizard-page
      [heading]="'ASSIGN_A_ROOM' | translate"
      [backRoute]="backRoute"
      [instruction]="'ASSIGN_PRODUCT_TO_ROOM_DESCRIPTION' | translate"
      [confirmText]="'ADD_TO_ROOM' | translate"
      [cancelText]="'SKIP_FOR_NOW' | translate"
      [isConfirmDisabled]="!assignment.hasValidRoomSelection"
      (confirm)="onConfirmRoomAssignment()"
      (cancel)="onSkip()"
    >
      <app-room-choice />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [RoomChoiceComponent, TranslatePipe, WizardPageComponent],
})
export class VantraSmartEnrollmentSelectDeviceRoomPage {
  protected readonly assignment = inject(IotSwitchRoomAssignmentUtilityService);
  private readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly behindOverlay = waitingOverlay();
  private readonly action = pageAction();

  protected readonly backRoute = stepRoute('enter-device-name');

  /**
   * Ionic does not wait for this hook, so an error let through would end as an unhandled
   * rejection. It is logged instead and the page stays up; skipping does not depend on the rooms
   * having loaded.
   */
  async ionViewWillEnter(): Promise<void> {
    try {
      await this.behindOverlay(() => this.utility.openRoomChoice(this.assignment));
    } catch (error) {
      logger.fatal('FATAL: ', error);
    }
  }

  protected onConfirmRoomAssignment(): Promise<void> {
    return this.action.runCovered(() => this.utility.saveRoomChoice(this.assignment), {
      done: () => this.wizard.onRoomAssignmentCompleteOrSkip(),
      failed: async (error) => {
        // Awaited before the wizard is asked to move on, so the message comes before the change of
        // page.
        await this.assignment.showGenericRoomAssignmentErrorDialog(error);
        // Asked only after the dialog, because the answer may have changed while it was open. When
        // it is false, the page makes no move.
        if (this.wizard.canGoOn) await this.wizard.onRoomAssignmentCompleteOrSkip();
      },
    });
  }

  /**
   * Leaves any selection unsaved; only the confirm path calls saveRoomChoice.
   */
  protected onSkip(): Promise<void> {
    return this.action.run(() => this.wizard.onRoomAssignmentCompleteOrSkip());
  }
}
