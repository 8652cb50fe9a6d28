/*
 * Shows one room and handles renaming it, switching and dimming its devices, ordering its devices
 * and scenes, and deleting it. The room id from the address drives the computed room, device and
 * scene values, and the handlers pass the same id or those lists to the managers. Each entry
 * selects the devices tab and then loads the room, its sort order and the devices of the home, one
 * after the other. Most taps hand their promise to the tap failure service, while deletion goes
 * through the page action, which gets the question, the work and both outcomes.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonReorderGroup } from '@ionic/angular/ion-reorder-group';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { isDuplicateNameError } from '../../../cloud/errors';
import type { IotSwitch } from '../../../cloud/models/iot-switch';
import { confirmButton, DialogService } from '../../../core/overlays/dialog.service';
import { ignoreGone } from '../../../core/util/errors';
import { NameEdit } from '../../../core/util/name-edit';
import { idFromAddress } from '../../../core/util/values';
import { DeviceRowComponent } from '../../../devices/components/device-row.component';
import { isFourButtonControllerModel } from '../../../devices/models/device-models';
import { fromBoolean } from '../../../devices/models/on-off-state';
import { IotSwitchManagerService } from '../../../devices/services/iot-switch-manager.service';
import { ActivityManagerService } from '../../../scenes/services/activity-manager.service';
import { AutomationDialogsService } from '../../../scenes/services/automation-dialogs.service';
import { SceneManagerService } from '../../../scenes/services/scene-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { NgHardbRealTimeWatcherDirective } from '../../../session/real-time/ng-hardb-real-time-watcher.directive';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { CustomBackTriggerDirective } from '../../../ui/back/custom-back-trigger.directive';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { ReorderRowComponent } from '../../components/reorder-row.component';
import { commitReorderEvent, ReorderEvent } from '../../models/commit-reorder-event';
import { ROOM_NAME_MAX_LENGTH } from '../../models/rooms';
import { RoomManagerService } from '../../services/room-manager.service';
import { SortOrderPreferencesService } from '../../services/sort-order-preferences.service';

/**
 * The two lists the page can show. One is selected at a time, and each entry to the page starts
 * with devices.
 */
export enum RoomDetailsTab {
  devices = 'devices',
  scenes = 'scenes',
}

/** One room: its name, its devices with their controls, its scenes, and the order of both. */
@Component({
  selector: 'app-room-details',
  templateUrl: './room-details.page.html',
  styleUrl: './room-details.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    CloseIconComponent,
    CustomBackTriggerDirective,
    DeviceRowComponent,
    FlexOverlayComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonLabel,
    IonReorderGroup,
    IonSegment,
    IonSegmentButton,
    NgHardbRealTimeWatcherDirective,
    PageHeaderComponent,
    ReorderRowComponent,
    TranslatePipe,
  ],
})
export class RoomDetailsPage {
  private readonly session = inject(AppSessionService);
  private readonly taps = inject(TapFailureService);
  private readonly rooms = inject(RoomManagerService);
  private readonly deviceManager = inject(IotSwitchManagerService);
  private readonly activities = inject(ActivityManagerService);
  private readonly sceneManager = inject(SceneManagerService);
  private readonly sortOrders = inject(SortOrderPreferencesService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly backAction = inject(CustomBackActionService);
  private readonly navController = inject(NavController);
  private readonly notices = inject(AutomationDialogsService);
  private readonly translate = injectTranslate();
  private readonly dialogs = inject(DialogService);
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  /**
   * Address parameters arrive as text, so the transform turns them into the number that the
   * lookups below take. The value is 0 until the address has been bound.
   */
  readonly roomId = input(0, { transform: idFromAddress });

  protected readonly Tab = RoomDetailsTab;
  protected readonly nameMaxLength = ROOM_NAME_MAX_LENGTH;
  /**
   * Starts as true so that the page already counts as loading before ionViewWillEnter has run for
   * the first time.
   */
  protected readonly isLoading = signal(true);
  protected readonly isReordering = signal(false);
  /**
   * Written through the selectedTab setter, because a change made directly here would leave
   * reordering switched on.
   */
  private readonly tab = signal(RoomDetailsTab.devices);

  /**
   * Undefined while the session holds no room with this id, so readers that can run before loading
   * must allow for that.
   */
  protected readonly room = computed(() => this.session.residentialRooms.get(this.roomId()));
  /**
   * The callback reads the id when it is called, so the patch goes to the room shown at that
   * moment. It sends the name and no other field.
   */
  protected readonly roomName = new NameEdit(this.room, (name) => this.rooms.patch(this.roomId(), { name }));
  /**
   * This is the displayed order. onReorderDevices passes the same list on, because the positions
   * in a reorder event refer to it.
   */
  protected readonly devices = computed(() =>
    this.sortOrders.localSortRoomIotSwitches(this.roomId(), this.rooms.getIotSwitchesByRoomId(this.roomId())),
  );
  protected readonly scenes = computed(() =>
    this.sortOrders.localSortRoomScenes(this.roomId(), this.rooms.getResidentialScenesByRoomId(this.roomId())),
  );

  /**
   * Reading the accessor reads the signal, so a template that uses it still updates under OnPush.
   */
  get selectedTab(): RoomDetailsTab {
    return this.tab();
  }

  /**
   * Each assignment also ends reordering, even when the tab stays the same. Someone who is
   * reordering scenes and switches to devices therefore finds the devices in their normal state.
   */
  set selectedTab(tab: RoomDetailsTab) {
    this.tab.set(tab);
    this.isReordering.set(false);
  }

  /**
   * Ionic keeps a page alive beneath the ones opened on top of it, so this runs on each return and
   * not only after creation. That is why tab and loading state are set again here. The catch sits
   * inside the callback, so ignoreGone gets an error first and the page load sees only what it
   * passes on.
   */
  async ionViewWillEnter(): Promise<void> {
    this.selectedTab = RoomDetailsTab.devices;
    this.isLoading.set(true);
    // Another try won't bring a deleted room back.
    await this.pageLoad.run(() => this.load().catch(ignoreGone));
    this.isLoading.set(false);
  }

  async saveName(): Promise<void> {
    // Not awaited here: a rejection has to reach the watch call below, which picks the alert. The
    // callback given to save holds the notice for a saved name.
    const saved = this.roomName.save(() => this.notices.tellSaved(this.translate('ROOM_NAME')));
    await this.taps.watch(saved, undefined, (error) =>
      isDuplicateNameError(error) ? this.alerts.showDuplicateNameErrorAlert() : this.rooms.savingFailed(error),
    );
  }

  setPower(device: IotSwitch, isOn: boolean): Promise<unknown> {
    return this.taps.watch(this.deviceManager.setPowerState(device.id, fromBoolean(isOn)));
  }

  /**
   * The level is passed on unscaled, so callers must give it in the unit that the device manager
   * takes.
   */
  updateBrightness(device: IotSwitch, level: number): Promise<unknown> {
    return this.taps.watch(this.deviceManager.updateBrightness(device.id, level));
  }

  /**
   * The event carries positions rather than devices, so the displayed list goes along to give them
   * meaning. The watch call sits inside the callback and therefore covers the saving of the new
   * order.
   */
  async onReorderDevices(event: ReorderEvent): Promise<void> {
    await commitReorderEvent(event, this.devices(), (devices) =>
      this.taps.watch(this.sortOrders.saveRoomIotSwitchSortOrder(this.roomId(), devices)),
    );
  }

  async onReorderScenes(event: ReorderEvent): Promise<void> {
    await commitReorderEvent(event, this.scenes(), (scenes) =>
      this.taps.watch(this.sortOrders.saveRoomSceneSortOrder(this.roomId(), scenes)),
    );
  }

  confirmRemoveIotSwitchById(deviceId: number): Promise<void> {
    return this.taps.watch(this.rooms.removeIotSwitchFromRoomByIdWithConfirmation(deviceId));
  }

  async confirmRemoveSceneById(sceneId: number): Promise<void> {
    await this.taps.watch(this.sceneManager.promptDeleteSceneAlertDialog(sceneId));
    // Checked once the prompt and its work have settled. If the last scene is gone, the length is
    // 0 and the page returns to the devices tab; with one of two scenes left, the tab stays.
    if (!this.scenes().length) this.selectedTab = RoomDetailsTab.devices;
  }

  goToSceneDetails(sceneId: number): Promise<boolean> {
    return this.navController.navigateForward(`/scenes/scene-details/${sceneId}`);
  }

  /**
   * The choice rests on the unassigned devices of the whole home, which is why load also fetches
   * devices outside this room. With none left, an alert appears and the page stays.
   */
  async goToAddDevices(): Promise<void> {
    if (this.rooms.getUnassignedRoomIotSwitches().length) {
      await this.navController.navigateForward(`/add-devices-to-room/${this.roomId()}`);
    } else {
      await this.rooms.noUnassignedDevicesAlert();
    }
  }

  /** The scene takes the devices as they are when the wizard ends. Controllers have no state to take. */
  async onSaveRoomSceneSettings(): Promise<void> {
    const devices = this.devices().filter(({ model }) => !isFourButtonControllerModel(model));
    // The devices and the room id go into the shared service before the navigation, so that they
    // are in place when the next page opens. They are written even if the list is empty.
    this.activities.mPendingResidentialActivityDevices = devices;
    this.activities.sceneRoomId = this.roomId();
    // Counts only the devices left after filtering. A room with one lamp and two four-button
    // controllers goes on with one device; a room with just the two controllers gets the prompt.
    if (devices.length)
      await this.navController.navigateForward(`/scenes/setup-wizard/select-scene-icon/${this.roomId()}`);
    else await this.noDevicePrompt();
  }

  deleteRoom(): Promise<void> {
    // Taken before the question is asked, so the removal works on the room that was shown at the
    // tap, even if the computed value changes meanwhile. The room must be loaded by then.
    const room = this.room()!;
    const remove = async () => {
      // Set within the work itself and not before the question. Success leaves the page, so only
      // the failed handler switches it off again.
      this.isLoading.set(true);
      await this.rooms.deleteRoomWithCleanup(room);
    };
    return this.action.runCovered(remove, {
      confirm: () => this.rooms.confirmDelete(),
      done: () => this.navController.navigateForward('/landing-tabs'),
      failed: (error) => {
        this.isLoading.set(false);
        return this.alerts.showGenericErrorAlert(error);
      },
    });
  }

  onRoomDetailsClose(): Promise<boolean> {
    return this.backAction.execute('/landing-tabs/devices');
  }

  /**
   * The steps run in order, and a failure ends the sequence. If entering the room fails, neither
   * the sort order nor the devices are requested.
   */
  private async load(): Promise<void> {
    await this.rooms.enterRoom(this.roomId());
    await this.sortOrders.loadSortPreferencesForRoomById(this.roomId());
    // "Add Device" looks among all devices of the home.
    await this.session.loadIotSwitches();
  }

  /**
   * Called when no usable device is left, so a device still in the list must be a four-button
   * controller. Two controllers give the 4BTN message, and an empty room gives the plain one.
   */
  private noDevicePrompt(): Promise<boolean> {
    const message = this.devices().length
      ? 'SCENE_SETUP.NO_ASSIGNED_DEVICES_IN_ROOM_MESSAGE_4BTN_VERSION'
      : 'SCENE_SETUP.NO_ASSIGNED_DEVICES_IN_ROOM_MESSAGE';
    return this.dialogs.ask({
      header: 'NO_ASSIGNED_DEVICES_TITLE',
      message: { key: message, params: { roomName: this.room()?.name } },
      buttons: [confirmButton('OKAY')],
      dark: true,
    });
  }
}
