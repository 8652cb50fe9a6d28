/*
 * Shows one room as a card with its devices and scenes, and hands taps on to the room, scene and
 * navigation services. The room input drives it all: two computed lists look up by its id what
 * belongs to the room and put it in the saved order. From the device list follows whether anything
 * is on, which an effect reports to the room service. What switching the room or running a scene
 * returns goes to the tap failure service.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { ResidentialRoom } from '../../../cloud/models/residential-room';
import { IotRoomCardComponent } from '../../../devices/components/iot-room-card.component';
import { isAnyDeviceOn } from '../../../residences/models/rooms';
import { RoomManagerService } from '../../../residences/services/room-manager.service';
import { SortOrderPreferencesService } from '../../../residences/services/sort-order-preferences.service';
import { SceneCardComponent } from '../../../scenes/components/scene-card.component';
import { SceneManagerService } from '../../../scenes/services/scene-manager.service';
import { ScenePreferencesService } from '../../../scenes/services/scene-preferences.service';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { HomeDevicesComponent } from './home-devices.component';

/** A room on the home screen with its devices and those of its scenes that want a card. */
@Component({
  selector: 'app-home-room',
  template: `
    <app-iot-room-card
      [name]="room().name"
      [isOn]="rooms.isRoomOn(room().id)"
      (isOnChange)="taps.watch(rooms.setRoomPower(room().id, $event))"
      (select)="openDetails()"
    >
      <app-home-devices [devices]="devices()" />
      @for (scene of scenes(); track scene.id) {
        <app-scene-card
          [name]="scene.name"
          [customIcon]="sceneManager.getCustomIcon(scene)"
          (executeScene)="taps.watch(sceneManager.executeResidentialScene(scene.id, scene.name))"
          (openDetails)="navigation.navigateForward(['/scenes/scene-details', scene.id])"
        />
      }
    </app-iot-room-card>
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [HomeDevicesComponent, IotRoomCardComponent, SceneCardComponent],
})
export class HomeRoomComponent {
  protected readonly rooms = inject(RoomManagerService);
  protected readonly taps = inject(TapFailureService);
  private readonly orders = inject(SortOrderPreferencesService);
  private readonly scenePreferences = inject(ScenePreferencesService);
  protected readonly sceneManager = inject(SceneManagerService);
  protected readonly navigation = inject(NavController);

  readonly room = input.required<ResidentialRoom>();

  protected readonly devices = computed(() => {
    const { id } = this.room();
    return this.orders.localSortRoomIotSwitches(id, this.rooms.getIotSwitchesByRoomId(id));
  });
  /**
   * Sorting works on the room's complete list and hiding comes after it. A scene without a
   * preference keeps its card, because a missing hideCard negates to true: if only B of A, B and C
   * is marked hidden, A and C remain.
   */
  protected readonly scenes = computed(() => {
    const { id } = this.room();
    return this.orders
      .localSortRoomScenes(id, this.rooms.getResidentialScenesByRoomId(id))
      .filter((scene) => !this.scenePreferences.getScenePreferenceById(scene.id)?.hideCard);
  });

  /**
   * Inside the arrow the bare name is the imported function, not this field. Being a computed
   * boolean, it tells the effect below only of a real flip: a second device going on leaves it
   * true.
   */
  private readonly isAnyDeviceOn = computed(() => isAnyDeviceOn(this.devices()));

  constructor() {
    // Signals that followDevices reads while it is being called become dependencies of this effect
    // as well.
    effect(() => this.rooms.followDevices(this.room().id, this.isAnyDeviceOn()));
  }

  protected openDetails(): void {
    const { id } = this.room();
    // Set before navigating, so that the target room is in place when the details page opens.
    this.rooms.setTargetRoomById(id);
    this.navigation.navigateForward(['/room-details', id]);
  }
}
