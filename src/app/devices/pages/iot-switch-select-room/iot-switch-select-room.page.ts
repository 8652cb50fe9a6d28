/*
 * Assigns the device named in the address to a room, leaving the selection itself to the
 * assignment service. Entering the page prepares that service for the device, confirming commits
 * whatever is selected in it, and a successful commit leads back. The service holds the state
 * between these steps, so it must be initialised for this id before anything is confirmed.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../core/util/values';
import { IotSwitchRoomAssignmentUtilityService } from '../../../residences/services/iot-switch-room-assignment-utility.service';
import { RoomManagerService } from '../../../residences/services/room-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackTriggerDirective } from '../../../ui/back/custom-back-trigger.directive';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { RoomChoiceComponent } from '../../components/room-choice.component';

/** Puts a device into a room: one of the home's, a suggested one, or a new one. */
@Component({
  selector: 'app-iot-switch-select-room',
  templateUrl: './iot-switch-select-room.page.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CloseIconComponent,
    CustomBackTriggerDirective,
    IonButton,
    IonButtons,
    LoadFailureComponent,
    RoomChoiceComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class IotSwitchSelectRoomPage {
  private readonly session = inject(AppSessionService);
  private readonly rooms = inject(RoomManagerService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();
  protected readonly assignment = inject(IotSwitchRoomAssignmentUtilityService);
  protected readonly pageLoad = pageLoad();

  /**
   * Stays 0 until a value is bound; the transform is applied to bound values, not to this default.
   */
  readonly id = input(0, { transform: idFromAddress });

  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(() => this.assignment.initializeForTargetIotSwitch(this.id()));
  }

  onConfirmRoomAssignment(): Promise<void> {
    // A failed commit shows the service's dialog and does not navigate, so the person stays on the
    // page with the selection at hand.
    return this.action.runCovered(() => this.assignment.commitCurrentSelectionState(), {
      done: () => this.onNavigateBack(),
      failed: (error) => this.assignment.showGenericRoomAssignmentErrorDialog(error),
    });
  }

  /** To the other devices that still lack a room, or home when this was the last one. */
  onNavigateBack(): Promise<boolean> {
    // The list is asked for at the moment of leaving, so after a commit it has to reflect the new
    // assignment already. With two devices left the way leads to their list, with none to the
    // devices tab.
    const isAnyLeft = this.rooms.getUnassignedRoomIotSwitches().length > 0;
    return this.navigation.navigateBack(isAnyLeft ? '/iot-switches-without-room' : '/landing-tabs/devices');
  }
}
