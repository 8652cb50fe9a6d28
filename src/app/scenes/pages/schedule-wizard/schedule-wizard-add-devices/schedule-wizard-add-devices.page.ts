/*
 * Starts the wizard for a new schedule by offering the devices of the home. The choice is kept in
 * ScheduleService, where the later steps read it, and this page remembers only the rooms it has
 * offered. On entering it decides whether those rooms still match the service: if so it keeps
 * them, otherwise it loads the home and offers the rooms afresh. Going on needs rooms and at least
 * one chosen device.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceChoiceComponent } from '../../../../devices/components/device-choice.component';
import { RoomStructureContext } from '../../../../residences/models/rooms';
import { WizardEndService } from '../../../../ui/back/wizard-end.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageLoad } from '../../../../ui/pages/page-load';
import { DeviceChoiceService } from '../../../services/device-choice.service';
import { ScheduleService } from '../../../services/schedule.service';

/** First step to a new schedule: what it does with which device. */
@Component({
  selector: 'app-add-devices',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs/schedules"
      [heading]="'CREATE_A_SCHEDULE.TITLE' | translate"
      [instruction]="'CREATE_A_SCHEDULE.INSTRUCTIONS' | translate"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="!rooms() || !schedules.getFlattenedDeviceContexts(true).length"
      (confirm)="navigation.navigateForward('/schedule-wizard/set-times')"
      (cancel)="wizardEnd.endAt('/landing-tabs/schedules')"
    >
      <app-device-choice
        [emptyText]="'NO_DEVICES_FOUND' | translate"
        [rooms]="rooms()"
        [didFail]="pageLoad.didFail"
        (retry)="ionViewWillEnter()"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceChoiceComponent, TranslatePipe, WizardPageComponent],
})
export class AddDevicesPage {
  protected readonly schedules = inject(ScheduleService);
  protected readonly navigation = inject(NavController);
  protected readonly wizardEnd = inject(WizardEndService);
  private readonly choice = inject(DeviceChoiceService);
  protected readonly pageLoad = pageLoad();

  protected readonly rooms = signal<RoomStructureContext[] | undefined>(undefined);

  /** Times and name begin anew each time; the devices stay chosen when somebody comes back from the next step. */
  async ionViewWillEnter(): Promise<void> {
    // The first device offered last time stands for the whole offer. It is undefined on a first
    // visit or when the rooms had no devices, and then everything is loaded anew.
    const [offered] = (this.rooms() ?? []).flatMap((room) => room.deviceContexts);
    // Another schedule may have put its own devices in their place meanwhile.
    const keepsDevices = !!offered && this.schedules.getFlattenedDeviceContexts().includes(offered);
    if (!keepsDevices) this.rooms.set(undefined);
    await this.pageLoad.run(
      async () => keepsDevices || this.choice.loadHome(),
      () => {
        // Happens in both cases, and before a new offer is made, so the offer builds on the
        // emptied state.
        this.schedules.reset();
        if (!keepsDevices) this.rooms.set(this.choice.offerForSchedule());
      },
    );
  }
}
