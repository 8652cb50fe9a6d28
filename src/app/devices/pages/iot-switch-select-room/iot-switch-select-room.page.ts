import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { runWithLoadingOverlay } from '../../../core/overlays/loading-overlay';
import { getLoggerForName } from '../../../core/util/logging';
import { idFromAddress } from '../../../core/util/values';
import { IotSwitchRoomAssignmentUtilityService } from '../../../residences/services/iot-switch-room-assignment-utility.service';
import { RoomManagerService } from '../../../residences/services/room-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackTriggerDirective } from '../../../ui/back/custom-back-trigger.directive';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { pageAction } from '../../../ui/pages/page-action';
import { PageLoad } from '../../../ui/pages/page-load';
import { RoomChoiceComponent } from '../../components/room-choice.component';

const logger = getLoggerForName('IotSwitchSelectRoomPage');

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
  private readonly loading = inject(LoadingController);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();
  protected readonly assignment = inject(IotSwitchRoomAssignmentUtilityService);
  protected readonly pageLoad = new PageLoad(logger);

  readonly id = input(0, { transform: idFromAddress });

  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(async () => {
      await this.session.waitForBootstrap();
      await this.assignment.initializeForTargetIotSwitch(this.id());
    });
  }

  onConfirmRoomAssignment(): Promise<void> {
    return this.action.run(
      () => runWithLoadingOverlay(this.loading, () => this.assignment.commitCurrentSelectionState()),
      {
        done: () => this.onNavigateBack(),
        failed: (error) => this.assignment.showGenericRoomAssignmentErrorDialog(error),
      },
    );
  }

  /** To the other devices that still lack a room, or home when this was the last one. */
  onNavigateBack(): Promise<boolean> {
    const isAnyLeft = this.rooms.getUnassignedRoomIotSwitches().length > 0;
    return this.navigation.navigateBack(isAnyLeft ? '/iot-switches-without-room' : '/landing-tabs/devices');
  }
}
