import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertButtonRole } from '../../../core/util/alert-button-role';
import { getLoggerForName } from '../../../core/util/logging';
import { RoomChoiceComponent } from '../../../devices/components/room-choice.component';
import { IotSwitchRoomAssignmentUtilityService } from '../../../residences/services/iot-switch-room-assignment-utility.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackListenerDirective } from '../../../ui/back/custom-back-listener.directive';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { ModalController } from '../../../ui/modals/modal-controller';
import { pageAction } from '../../../ui/pages/page-action';

const logger = getLoggerForName('DeviceRoomSelectorModalPage');

/** Hands the id of the chosen room to whoever opened it. A suggested room is made first. */
@Component({
  selector: 'app-device-room-selector-modal',
  template: `
    <app-wizard-page
      appCustomBackListener
      [heading]="'ASSIGN_A_ROOM' | translate"
      [instruction]="
        (deviceName() ? 'ASSIGN_PRODUCT_TO_ROOM_DESCRIPTION_DYNAMIC' : 'ASSIGN_PRODUCT_TO_ROOM_DESCRIPTION')
          | translate: { name: deviceName() }
      "
      [confirmText]="'SAVE' | translate"
      [isConfirmDisabled]="!assignment.hasValidRoomSelection"
      (confirm)="onSave()"
      (cancel)="onCancel()"
      (back)="onCancel()"
    >
      <app-room-choice />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CustomBackListenerDirective, RoomChoiceComponent, TranslatePipe, WizardPageComponent],
})
export class DeviceRoomSelectorModalPage {
  private readonly modals = inject(ModalController);
  private readonly session = inject(AppSessionService);
  protected readonly assignment = inject(IotSwitchRoomAssignmentUtilityService);
  private readonly action = pageAction();

  readonly roomId = input<number | null>();
  readonly deviceName = input('');

  async ionViewWillEnter(): Promise<void> {
    try {
      await this.session.waitForBootstrap();
      await this.assignment.initializeForTargetRoom(this.roomId() ?? -1);
    } catch (error) {
      logger.fatal('FATAL: ', error);
    }
  }

  protected onSave(): Promise<void> {
    return this.action.run(() => this.assignment.verifyPresetSelectionIfNecessary(), {
      done: (hasRoom) => hasRoom && this.dismiss(AlertButtonRole.CONFIRM),
    });
  }

  protected onCancel(): Promise<boolean> {
    return this.dismiss(AlertButtonRole.CANCEL);
  }

  private dismiss(role: AlertButtonRole): Promise<boolean> {
    return this.modals.dismiss({ roomId: this.assignment.targetRoomId }, role);
  }
}
