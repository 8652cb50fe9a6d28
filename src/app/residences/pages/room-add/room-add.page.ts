/*
 * Creates a room in two views of one page, first the name and then the devices. Entry resets the
 * shared editing room and starts loading devices and rooms in the background, and the name check
 * waits for that load. A free name leads to the device view, or straight to saving if there are no
 * devices to offer. After a save the page shows a toast and leaves; after a failed save from the
 * device view it stays, so the person can try again.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidentialRoom } from '../../../cloud/models/residential-room';
import { regardless } from '../../../core/util/async';
import { PendingDeviceSelection } from '../../../devices/models/pending-device-selection';
import { IotSwitchManagerService } from '../../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { WizardEndService } from '../../../ui/back/wizard-end.service';
import { FooterFixedButtonsComponent } from '../../../ui/components/footer-fixed-buttons.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { presentToast } from '../../../ui/dialogs/present-toast';
import { BlurOnEnterKeyDirective } from '../../../ui/directives/blur-on-enter-key.directive';
import { FooterStateChangeTriggerDirective } from '../../../ui/directives/footer-state-change-trigger.directive';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { MatchesFooterActiveStatePipe } from '../../../ui/pipes/matches-footer-active-state.pipe';
import { DeviceSelectionListComponent } from '../../components/device-selection-list.component';
import { createDeviceSelections, ROOM_NAME_MAX_LENGTH } from '../../models/rooms';
import { IotSwitchRoomAssignmentUtilityService } from '../../services/iot-switch-room-assignment-utility.service';
import { RoomManagerService } from '../../services/room-manager.service';

export enum RoomAddPageState {
  createName = 'createName',
  addDevices = 'addDevices',
}

/** Makes a room: first its name, then the devices that go into it. */
@Component({
  selector: 'app-room-add',
  templateUrl: './room-add.page.html',
  styleUrl: './room-add.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BlurOnEnterKeyDirective,
    DeviceSelectionListComponent,
    FooterFixedButtonsComponent,
    FooterStateChangeTriggerDirective,
    InputStackedLabelComponent,
    IonContent,
    MatchesFooterActiveStatePipe,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class RoomAddPage {
  private readonly session = inject(AppSessionService);
  private readonly devices = inject(IotSwitchManagerService);
  private readonly assignment = inject(IotSwitchRoomAssignmentUtilityService);
  private readonly backAction = inject(CustomBackActionService);
  private readonly wizardEnd = inject(WizardEndService);
  private readonly behindOverlay = waitingOverlay();
  private readonly toasts = inject(ToastController);
  private readonly translate = injectTranslate();
  private readonly action = pageAction();
  protected readonly rooms = inject(RoomManagerService);

  /**
   * Templates see class members and not imports, so the enum is exposed here.
   */
  protected readonly State = RoomAddPageState;
  protected readonly nameMaxLength = ROOM_NAME_MAX_LENGTH;
  protected readonly pageView = signal(RoomAddPageState.createName);
  protected readonly selections = signal<PendingDeviceSelection[]>([]);
  /**
   * Starts out resolved so that there is a promise to wait for even before the first entry.
   */
  private selectionsLoad: Promise<void> = Promise.resolve();
  /** Passed the check. It isn't checked again: a save that was cut off may have made a room of this very name. */
  private freeName?: string;

  get roomName(): string {
    return this.rooms.editingRoom?.name ?? '';
  }

  set roomName(name: string) {
    // Cuts text beyond the limit, whatever the input itself allows. Without an editing room the
    // text is dropped.
    if (this.rooms.editingRoom) this.rooms.editingRoom.name = name.slice(0, ROOM_NAME_MAX_LENGTH);
  }

  ionViewWillEnter(): void {
    this.rooms.setEditingRoom(new ResidentialRoom({ name: '' }));
    // Two separate objects on purpose: were they the same one, typing a name would change the room
    // to compare with as well.
    this.rooms.setComparatorRoom(new ResidentialRoom({ name: '' }));
    // A name that passed in an earlier visit may be taken by now, so it has to be checked anew.
    this.freeName = undefined;
    this.pageView.set(RoomAddPageState.createName);
    // Not awaited, so the name can be typed during the load. The promise is kept for verifyName,
    // which still sees a rejection; the wrapped one below just keeps that rejection from going
    // unhandled in the meantime.
    this.selectionsLoad = this.offerDevices();
    void regardless(this.selectionsLoad);
  }

  async onNext(): Promise<void> {
    // run hands its result to done and not to the caller, so the answer is carried out through
    // this variable. If the check fails with an error, it stays false and nothing moves on.
    let isFree = false;
    await this.action.run(() => this.verifyName(), { done: (result) => (isFree = result) });
    if (!isFree) return;
    // The selections can be trusted to be loaded here, because a name passes the check no sooner
    // than the load has succeeded.
    if (this.selections().length) this.pageView.set(RoomAddPageState.addDevices);
    else await this.save([], () => this.onBack());
  }

  onSaveRoom(): Promise<void> {
    return this.save(this.selections());
  }

  onSaveRoomWithoutDevices(): Promise<void> {
    return this.save([]);
  }

  smartBack(): void {
    // The device view is not a page of its own. Going back from it just switches the view, and the
    // typed name stays.
    if (this.pageView() === RoomAddPageState.addDevices) this.pageView.set(RoomAddPageState.createName);
    else void this.onBack();
  }

  onBack(): Promise<boolean> {
    // Leaving by the back button and leaving after a save both come through here, so the wizard is
    // ended in either case.
    this.wizardEnd.end();
    return this.backAction.execute('landing-tabs/devices');
  }

  private async offerDevices(): Promise<void> {
    await this.session.waitForBootstrap();
    // The two loads don't depend on each other and run side by side, but the remainders below are
    // worked out after both are done.
    await Promise.all([this.devices.loadResidenceDevices(), this.session.loadResidentialRooms()]);
    this.rooms.calculateRemainders();
    // The empty second argument fits a new room, which has no devices yet.
    this.selections.set(createDeviceSelections(this.rooms.remainders, []));
  }

  /** Against the home's rooms as the cloud has them now. */
  private async verifyName(): Promise<boolean> {
    const name = this.roomName;
    // Applies to exactly the name that passed. Changing 'Den' to 'Den 2' leads to a full check
    // again.
    if (name === this.freeName) return true;
    await this.behindOverlay(async () => {
      // If the background load failed, it is tried once more here. A second failure rejects the
      // check, and since the failed promise stays in the field, the next attempt loads again.
      await this.selectionsLoad.catch(() => this.offerDevices());
      // Runs even if the load above has just finished, since it may date from when the page was
      // entered and rooms may have been added since.
      await this.session.loadResidentialRooms();
    });
    const result = this.assignment.verifyRoomName(name);
    // Stored just on success, so a rejected name is checked again even if it is entered unchanged.
    if (result.success) this.freeName = name;
    else await this.assignment.showRoomCreationErrorDialogForResult(result);
    return !!result.success;
  }

  private save(selections: readonly PendingDeviceSelection[], afterFailure?: () => unknown): Promise<void> {
    // Both ways of saving end up here. The name is not passed on, because saveNewRoom belongs to
    // the service that holds the editing room.
    return this.action.runCovered(() => this.rooms.saveNewRoom(selections), {
      done: () => this.tellAndLeave(),
      failed: async (error) => {
        // Awaited first, so leaving the page, where that is wanted, comes after the error has been
        // dealt with.
        await this.rooms.savingFailed(error);
        await afterFailure?.();
      },
    });
  }

  private async tellAndLeave(): Promise<void> {
    // Read before leaving, while the editing room is still this one. 'Den ' is shown as 'Den', and
    // a blank name gives way to the translated 'YOUR_ROOM'.
    const name = this.roomName.trim() || this.translate('YOUR_ROOM');
    const message = `${name} ${this.translate('SAVED_SUCCESSFULLY')}`;
    await presentToast(this.toasts, message, { position: 'bottom', duration: 2000 });
    await this.onBack();
  }
}
