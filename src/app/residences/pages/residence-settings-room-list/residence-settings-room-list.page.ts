/*
 * Lists the rooms of a residence and lets the person add, open, remove and reorder them. Entry
 * loads the rooms and their sort order, then keeps nothing but the ids; the displayed list is
 * computed by looking those ids up in the session and sorting the result. Deleting and saving an
 * order go through the tap failure service, which watches their promises.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonReorderGroup } from '@ionic/angular/ion-reorder-group';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { watchRows } from '../../../session/real-time/watch-rows';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { pageLoad } from '../../../ui/pages/page-load';
import { ReorderRowComponent } from '../../components/reorder-row.component';
import { ResidencePageBase } from '../../components/residence-page-base';
import { commitReorderEvent, ReorderEvent } from '../../models/commit-reorder-event';
import { RoomManagerService } from '../../services/room-manager.service';
import { SortOrderPreferencesService } from '../../services/sort-order-preferences.service';

/** The rooms of a residence in the order that the person drags them into. */
@Component({
  selector: 'app-residence-settings-room-list',
  templateUrl: './residence-settings-room-list.page.html',
  styleUrl: './residence-settings-room-list.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    FlexOverlayComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonReorderGroup,
    PageHeaderComponent,
    ReorderRowComponent,
    TranslatePipe,
  ],
})
export class ResidenceSettingsRoomListPage extends ResidencePageBase {
  private readonly roomManager = inject(RoomManagerService);
  private readonly sortOrders = inject(SortOrderPreferencesService);
  private readonly taps = inject(TapFailureService);
  private readonly navController = inject(NavController);
  protected readonly pageLoad = pageLoad();

  /** Nothing until the rooms have loaded. */
  private readonly roomIds = signal<number[] | undefined>(undefined);
  /**
   * An empty array is truthy, so a residence without rooms counts as loaded. Testing the length
   * instead would make it look as if it were still loading.
   */
  protected readonly didLoad = computed(() => !!this.roomIds());
  protected readonly rooms = computed(() =>
    this.sortOrders.localSortRooms(this.session.residentialRooms.getMany(this.roomIds() ?? [])),
  );
  protected readonly reorderActive = signal(false);

  constructor() {
    super();
    // Passed as a function, so the rows are read when needed and not fixed at construction. The
    // field initializers have run once super() returns, so rooms already exists here.
    watchRows('ResidentialRoom', () => this.rooms());
  }

  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(async () => {
      const rooms = await this.session.loadResidentialRoomsByResidenceId(this.home()!);
      // The order has to be there before the ids are set. Setting them makes the list appear, and
      // it would otherwise show up first in another order and then jump.
      await this.sortOrders.loadRoomSortOrder(rooms, true);
      this.roomIds.set(rooms.map(({ id }) => id));
    });
  }

  /** New rooms belong to the chosen residence. */
  async onAddRoom(): Promise<void> {
    // The page for adding a room gets no residence in its route and loads rooms from the session
    // without naming one, so the focus has to be set before navigating.
    await this.session.setResidenceFocus(this.home());
    await this.navController.navigateForward('/room-add');
  }

  navigateToRoomSettingsById(roomId: number): Promise<boolean> {
    return this.navController.navigateForward(`/room-details/${roomId}`);
  }

  async confirmRemoveRoomById(roomId: number): Promise<void> {
    // Declining the confirmation ends it here, and the deletion isn't started.
    if (await this.roomManager.confirmDeleteRoomById(roomId))
      await this.taps.watch(this.roomManager.deleteRoom(roomId));
  }

  async onReorderRooms(event: ReorderEvent): Promise<void> {
    // The positions in a reorder event refer to the list on screen, so the sorted rooms are passed
    // and not the ids in the order they were loaded.
    await commitReorderEvent(event, this.rooms(), (rooms) => this.taps.watch(this.sortOrders.saveRoomSortOrder(rooms)));
  }
}
