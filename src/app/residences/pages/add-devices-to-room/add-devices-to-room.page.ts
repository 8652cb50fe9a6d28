/*
 * Lists the devices without a room as things to tick, and adds the ticked ones to the room named
 * in the route. Entering the page loads the room and the devices into shared services, and the
 * list is computed from there, so it follows later changes to them. The ticks live in this page
 * alone until they are saved. Saving and going back both end in the same step, which leads to the
 * details of the room.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../core/util/values';
import { PendingDeviceSelection } from '../../../devices/models/pending-device-selection';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { CustomBackListenerDirective } from '../../../ui/back/custom-back-listener.directive';
import { FooterFixedButtonsComponent } from '../../../ui/components/footer-fixed-buttons.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { DeviceSelectionListComponent } from '../../components/device-selection-list.component';
import { RoomManagerService } from '../../services/room-manager.service';

/** Puts devices that are in no room into this one. */
@Component({
  selector: 'app-add-devices-to-room',
  templateUrl: './add-devices-to-room.page.html',
  styleUrl: '../room-add/room-add.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomBackListenerDirective,
    DeviceSelectionListComponent,
    FooterFixedButtonsComponent,
    IonContent,
    LoadFailureComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class AddDeviceToRoomPage {
  private readonly session = inject(AppSessionService);
  private readonly translate = injectTranslate();
  private readonly rooms = inject(RoomManagerService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly backAction = inject(CustomBackActionService);
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  readonly roomId = input(0, { transform: idFromAddress });

  /**
   * The translated word for a room stands in while the manager has no name for this id. An empty
   * name would be shown as it is, because ?? replaces just null and undefined.
   */
  protected readonly roomName = computed(
    () => this.rooms.getResidentialRoomName(this.roomId()) ?? this.translate('ROOM'),
  );
  /** By the id of the device. They outlast a reload of the devices. */
  private readonly offers = new Map<number, PendingDeviceSelection>();
  /**
   * Recomputed when the devices without a room change. A device that drops out of that list
   * disappears from here, but its entry in the map stays, so its tick is back if the device
   * returns.
   */
  protected readonly selections = computed(() =>
    this.rooms.getUnassignedRoomIotSwitches().map((device) => {
      // The first sight of a device makes its offer, from a copy; later runs reuse that object and
      // with it the tick. Without untracked, signals read while copying or constructing would
      // become dependencies of this computed.
      const offer = this.offers.get(device.id) ?? untracked(() => new PendingDeviceSelection({ ...device }));
      // The map is no signal, so writing to it inside a computed is allowed and triggers nothing.
      this.offers.set(device.id, offer);
      return offer;
    }),
  );
  protected readonly isSaving = this.action.isBusy;
  protected readonly selected = computed(() => this.selections().filter(({ isSelected }) => isSelected));

  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(async () => {
      // The room comes first: if entering it fails, the devices are not requested.
      await this.rooms.enterRoom(this.roomId());
      await this.session.loadIotSwitches();
    });
  }

  saveAddedDevices(): Promise<void> {
    const save = async () => {
      // Somebody may have deleted the room.
      await this.rooms.loadResidentialRoomById(this.roomId());
      // Read after the room has loaded, so the ticks count as they are at that moment. If the load
      // rejects, nothing is added.
      const devices = this.selected().map(({ device }) => device);
      await this.rooms.addDevicesToRoom(this.roomId(), devices);
    };
    return this.action.run(save, {
      // The page is left after a successful save; a failure goes to the manager instead and the
      // ticks remain for another try.
      done: () => this.leave(),
      failed: (error) => this.rooms.savingFailed(error),
    });
  }

  async goBack(): Promise<void> {
    // With nothing ticked there is nothing to lose, so the question is skipped. Otherwise the
    // person stays unless the discarding is confirmed.
    if (!this.selected().length || (await this.alerts.showDiscardAddedDevicesConfirmation())) await this.leave();
  }

  private leave(): Promise<boolean> {
    return this.backAction.execute(`/room-details/${this.roomId()}`);
  }
}
