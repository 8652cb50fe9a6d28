/*
 * Edits which devices a scene uses, offering just what is loaded for the scene's room. Entry opens
 * the scene and passes it on to load that room; saving sends the selected devices with the scene's
 * id. Both saving and cancelling end on the scene's details.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../core/util/values';
import { DeviceChoiceComponent } from '../../../devices/components/device-choice.component';
import { RoomStructureContext } from '../../../residences/models/rooms';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { ActivityManagerService } from '../../services/activity-manager.service';
import { AutomationDialogsService } from '../../services/automation-dialogs.service';
import { DeviceChoiceService } from '../../services/device-choice.service';
import { SceneManagerService } from '../../services/scene-manager.service';

/** Changes what a scene does with which device of its room. */
@Component({
  selector: 'app-edit-scene-wizard',
  template: `
    <app-wizard-page
      [backRoute]="'/scenes/scene-details/' + id()"
      [heading]="'MANAGE_DEVICES.TITLE' | translate"
      [confirmText]="'SAVE' | translate"
      [isConfirmDisabled]="isSaving() || !selected().length"
      (confirm)="save()"
      (cancel)="leave()"
    >
      <app-device-choice onlyDevices [rooms]="rooms()" [didFail]="pageLoad.didFail" (retry)="ionViewWillEnter()" />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceChoiceComponent, TranslatePipe, WizardPageComponent],
})
export class EditSceneWizardPage {
  private readonly scenes = inject(SceneManagerService);
  /**
   * Used only to clear pending actions on leaving; the scene itself goes through
   * `SceneManagerService`.
   */
  private readonly activities = inject(ActivityManagerService);
  private readonly choice = inject(DeviceChoiceService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  readonly id = input(0, { transform: idFromAddress });

  protected readonly rooms = signal<RoomStructureContext[] | undefined>(undefined);
  protected readonly isSaving = this.action.isBusy;
  /**
   * Feeds both the save button and the save itself. If two of four devices are selected, it holds
   * those two. Before the load it is empty, which keeps the button disabled, so a scene cannot be
   * saved here without a device.
   */
  protected readonly selected = computed(() =>
    (this.rooms() ?? []).flatMap((room) => room.deviceContexts).filter(({ isSelected }) => isSelected),
  );

  async ionViewWillEnter(): Promise<void> {
    // The scene has to be open before its room can be loaded. Both calls happen inside one run, so
    // a failure of either shows the same retry.
    await this.pageLoad.run(
      async () => this.choice.loadRoomOfScene(await this.scenes.openScene(this.id())),
      (rooms) => this.rooms.set(rooms),
    );
  }

  protected save(): Promise<void> {
    // The button depends on there being a selection, not on a change, so saving an untouched
    // selection sends it again.
    return this.action.run(() => this.scenes.updateManyDevicesForScene(this.selected(), this.id()), {
      done: () => this.leave(),
      failed: (error) => this.notices.tellSaveFailed(error),
    });
  }

  protected leave(): Promise<boolean> {
    // Cleared ahead of the navigation, so that no pending action is carried over to the next page.
    // A failed save does not come through here.
    this.activities.clearPendingActivityActions();
    return this.navigation.navigateBack(['/scenes/scene-details', this.id()]);
  }
}
