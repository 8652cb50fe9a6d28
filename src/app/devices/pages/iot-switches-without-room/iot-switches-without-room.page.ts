/*
 * Lists the devices without a room, lets the person reorder them and sends each one on to the room
 * choice. Entering the page loads rooms, devices and the saved order in turn; the list is then
 * derived from the room manager's answer and the sort preferences. A drag saves a new order
 * through those same preferences, so the page keeps no list of its own. The room choice returns
 * here as long as other devices still lack a room.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonReorderGroup } from '@ionic/angular/ion-reorder-group';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { commitReorderEvent, ReorderEvent } from '../../../residences/models/commit-reorder-event';
import { RoomManagerService } from '../../../residences/services/room-manager.service';
import { SortOrderPreferencesService } from '../../../residences/services/sort-order-preferences.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackTriggerDirective } from '../../../ui/back/custom-back-trigger.directive';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { ReorderHandleComponent } from '../../../ui/components/reorder-handle.component';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { pageLoad } from '../../../ui/pages/page-load';
import { DeviceRowComponent } from '../../components/device-row.component';
import { IotSwitchManagerService } from '../../services/iot-switch-manager.service';

/** The devices that are in no room yet, in the order that the person drags them into. */
@Component({
  selector: 'app-iot-switches-without-room',
  templateUrl: './iot-switches-without-room.page.html',
  styleUrl: './iot-switches-without-room.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CloseIconComponent,
    CustomBackTriggerDirective,
    DeviceRowComponent,
    FlexOverlayComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonReorderGroup,
    PageHeaderComponent,
    ReorderHandleComponent,
    TranslatePipe,
  ],
})
export class IotSwitchesWithoutRoomPage {
  private readonly session = inject(AppSessionService);
  private readonly deviceManager = inject(IotSwitchManagerService);
  private readonly rooms = inject(RoomManagerService);
  private readonly sortOrders = inject(SortOrderPreferencesService);
  private readonly taps = inject(TapFailureService);
  private readonly navigation = inject(NavController);
  protected readonly pageLoad = pageLoad();

  protected readonly reorderActive = signal(false);
  /**
   * Recomputed only when a signal read inside these two calls changes. Filtering comes first, so
   * the sort sees only devices without a room.
   */
  protected readonly devices = computed(() =>
    this.sortOrders.localSortUnassignedRoomIotSwitches(this.rooms.getUnassignedRoomIotSwitches()),
  );

  async ionViewWillEnter(): Promise<void> {
    // The steps are awaited one after another, so a failure in one skips those after it and
    // reaches pageLoad.
    await this.pageLoad.run(async () => {
      // Without the rooms every device seems to be in none.
      await this.session.loadResidentialRooms();
      await this.deviceManager.loadResidenceDevices();
      // Must come last: devices() is evaluated here as an argument, and before the two loads it
      // would hand over an outdated or empty list.
      await this.sortOrders.loadUnassignedRoomIotSwitchSortOrder(this.devices(), true);
    });
  }

  toggleReorder(): void {
    this.reorderActive.update((isActive) => !isActive);
  }

  async onReorderDevices(event: ReorderEvent): Promise<void> {
    // The event is applied to the list as currently shown, so its positions must refer to that
    // same order. Saving happens in the callback, with the list that commitReorderEvent passes to
    // it.
    await commitReorderEvent(event, this.devices(), (devices) =>
      this.taps.watch(this.sortOrders.saveUnassignedRoomIotSwitchSortOrder(devices)),
    );
  }

  /**
   * Needs nothing but the id, so a whole device record can be passed in.
   */
  onAddDeviceToRoom({ id }: { id: number }): Promise<boolean> {
    return this.navigation.navigateForward(`/iot-switch-select-room/${id}`);
  }

  navigateBack(): Promise<boolean> {
    return this.navigation.navigateBack('/landing-tabs');
  }
}
