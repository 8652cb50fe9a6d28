/*
 * Offers the devices that the activity in focus does not have yet and saves the ones picked. On
 * entry it loads the rooms against the activity's actions and drops the devices that come back
 * selected. A change in the list is written to the device and to the selection map of
 * `ActivityManagerService`, so the pending choice lives in that service and saving needs just the
 * activity's id.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceChoiceComponent } from '../../../devices/components/device-choice.component';
import { fromBoolean } from '../../../devices/models/on-off-state';
import { PendingDeviceSelection } from '../../../devices/models/pending-device-selection';
import { RoomStructureContext } from '../../../residences/models/rooms';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { ActivityManagerService } from '../../services/activity-manager.service';
import { AutomationDialogsService } from '../../services/automation-dialogs.service';
import { DeviceChoiceService } from '../../services/device-choice.service';

/** Adds devices to the activity in focus. Those that it has already are left out. */
@Component({
  selector: 'app-add-devices',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs/activities"
      [heading]="'ADD_DEVICE' | translate"
      [instruction]="'CREATE_AN_ACTIVITY.INSTRUCTIONS' | translate"
      [confirmText]="'SAVE' | translate"
      (confirm)="save()"
      (cancel)="leave()"
    >
      <app-device-choice
        onlyDevices
        switchesOn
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
export class AddDevicesPage {
  private readonly activities = inject(ActivityManagerService);
  private readonly choice = inject(DeviceChoiceService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  /**
   * Undefined as long as no rooms have been loaded, as distinct from an empty list.
   */
  protected readonly rooms = signal<RoomStructureContext[] | undefined>(undefined);

  async ionViewWillEnter(): Promise<void> {
    // The pending choice is held in the service, so what is left there is dropped before rooms are
    // loaded. A retry comes through here too and starts over as well.
    this.activities.clearPendingActivityActions();
    await this.pageLoad.run(
      async () => {
        // With no activity in focus there is nothing to add to. The page leaves, and the load
        // yields undefined, which the callback below stores as no rooms.
        if (!this.activities.targetActivity) return void (await this.leave());
        const rooms = await this.choice.loadRooms(this.activities.targetActivity.residentialActions);
        return rooms.map(({ roomName, deviceContexts }) => {
          // A room with three devices, one of them in the activity, keeps two. A room with none
          // left stays in the list with an empty value.
          const value = deviceContexts.filter(({ isSelected }) => !isSelected);
          return new RoomStructureContext({ key: roomName, value });
        });
      },
      (rooms) => this.rooms.set(rooms ?? undefined),
    );
  }

  protected compose({ device, isSelected, isOn, brightness }: PendingDeviceSelection): void {
    device.power = fromBoolean(isOn);
    device.brightness = brightness;
    // Deselecting is recorded as false under the same id, not removed. The device and the map are
    // both up to date before the service is told of the device.
    this.activities.iotSwitchSelectionMap.set(device.id, isSelected);
    void this.activities.iotSwitchActionSelection(device);
  }

  protected save(): Promise<void> {
    return this.action.run(() => this.activities.saveAddDeviceActivity(this.activities.targetActivityId!), {
      // Only a successful save leaves; after a failure the page stays open.
      done: () => this.leave(),
      failed: (error) => this.notices.tellSaveFailed(error),
    });
  }

  /**
   * Serves cancelling, a finished save and an entry without an activity. With an id in focus it
   * returns to that activity's details, otherwise to the activities tab.
   */
  protected leave(): Promise<boolean> {
    this.activities.clearPendingActivityActions();
    const { targetActivityId: id } = this.activities;
    return id
      ? this.navigation.navigateBack(['/activities/activity-details', id], { skipLocationChange: true })
      : this.navigation.navigateBack('/landing-tabs/activities');
  }
}
