/*
 * Collects the devices of a new activity and the state that each shall take. Every entry drops
 * what was composed before, loads the rooms and wraps each in a `WizardRoom` for the choice list.
 * Each change in that list goes through `compose`, which writes the state to the device and
 * updates the ticks and the chosen devices in `ActivityManagerService`. The confirm button depends
 * on the length of that shared list.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceChoiceComponent, DeviceChoiceRoom } from '../../../../devices/components/device-choice.component';
import { fromBoolean } from '../../../../devices/models/on-off-state';
import { PendingDeviceSelection } from '../../../../devices/models/pending-device-selection';
import { RoomStructureContext } from '../../../../residences/models/rooms';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageLoad } from '../../../../ui/pages/page-load';
import { ActivityCreationWizardUtilityService } from '../../../services/activity-creation-wizard-utility.service';
import { ActivityManagerService } from '../../../services/activity-manager.service';
import { DeviceChoiceService } from '../../../services/device-choice.service';

/** Its check box keeps what was last done with it, whatever becomes of the single devices. */
class WizardRoom implements DeviceChoiceRoom {
  /**
   * A signal, so that a template reading `allSelected` is refreshed under OnPush when the setter
   * changes it.
   */
  private readonly isTicked = signal(false);
  readonly roomName: string;
  readonly deviceContexts: PendingDeviceSelection[];

  constructor({ roomName, deviceContexts }: RoomStructureContext) {
    this.roomName = roomName;
    this.deviceContexts = deviceContexts;
  }

  get allSelected(): boolean {
    return this.isTicked();
  }

  set allSelected(flag: boolean) {
    this.isTicked.set(flag);
  }
}

/** First step to a new activity: what it does with which device. Begins anew whenever it is shown. */
@Component({
  selector: 'app-setup-wizard-select-device-actions',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs/activities"
      [heading]="'CREATE_AN_ACTIVITY.TITLE' | translate"
      [instruction]="'CREATE_AN_ACTIVITY.INSTRUCTIONS' | translate"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="!activities.mPendingResidentialActivityDevices.length"
      (confirm)="navigation.navigateForward('/activities/setup-wizard/select-activity-icon')"
      (cancel)="wizard.navigateBackToSourceContext()"
    >
      <app-device-choice
        switchesOn
        [emptyText]="'NO_DEVICES_FOUND' | translate"
        [rooms]="rooms()"
        [didFail]="pageLoad.didFail"
        (retry)="ionViewWillEnter()"
        (selectionChange)="compose($event)"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceChoiceComponent, TranslatePipe, WizardPageComponent],
})
export class SetupWizardSelectDeviceActionsPage {
  protected readonly activities = inject(ActivityManagerService);
  protected readonly navigation = inject(NavController);
  protected readonly wizard = inject(ActivityCreationWizardUtilityService);
  private readonly choice = inject(DeviceChoiceService);
  protected readonly pageLoad = pageLoad();

  protected readonly rooms = signal<DeviceChoiceRoom[] | undefined>(undefined);

  async ionViewWillEnter(): Promise<void> {
    // Takes the rooms of an earlier visit off the page while loading. Their ticks would no longer
    // agree with the selection that the next line empties.
    this.rooms.set(undefined);
    // Also unsets `sceneRoomId`. Left at a room's id, it would make `hasDevicesFor()` false in the
    // next step, which would then send the user back here.
    this.activities.clearResidentialActivitySetupData();
    await this.pageLoad.run(
      () => this.choice.loadRooms(),
      (rooms) => this.rooms.set(rooms.map((room) => new WizardRoom(room))),
    );
  }

  /** The chosen devices are copies that carry the state for the activity. */
  protected compose({ device, isSelected, isOn, brightness }: PendingDeviceSelection): void {
    // The state is written to the device object itself because the service keeps a device that is
    // already listed and does not replace it. A later change of level therefore reaches the list
    // only through the same object.
    device.power = fromBoolean(isOn);
    device.brightness = brightness;
    // The tick has to be set before the call below, which reads it to decide whether to add or
    // remove. With devices 3 and 1 chosen, unticking 3 leaves just 1.
    this.activities.iotSwitchSelectionMap.set(device.id, isSelected);
    void this.activities.onPendingActivitySelectionChange(device.id, device);
  }
}
