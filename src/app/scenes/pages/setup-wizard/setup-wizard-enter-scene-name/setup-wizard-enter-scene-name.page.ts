/*
 * Takes the name of a new scene and saves the scene for the room whose id is in the address. The
 * icon chosen one step earlier comes from `ActivityManagerService`, which also holds the chosen
 * devices, while the typed name stays in this page until saving. A successful save and a cancel
 * both close the wizard through `WizardEndService`, the first at the devices tab and the second at
 * the room's details.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../../core/util/values';
import { WizardEndService } from '../../../../ui/back/wizard-end.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { AutomationIdentityComponent } from '../../../components/automation-identity.component';
import { ActivityManagerService } from '../../../services/activity-manager.service';
import { AutomationDialogsService } from '../../../services/automation-dialogs.service';
import { SceneManagerService } from '../../../services/scene-manager.service';

/** Last step to a new scene of a room: its name. The scene takes the devices as they are when it is saved. */
@Component({
  selector: 'app-setup-wizard-enter-scene-name',
  template: `
    <app-wizard-page
      [backRoute]="'/scenes/setup-wizard/select-scene-icon/' + id()"
      [heading]="'NAME_YOUR_SCENE.TITLE' | translate"
      [instruction]="'NAME_YOUR_SCENE.MESSAGE' | translate"
      [confirmText]="'FINISH' | translate"
      [isConfirmDisabled]="!name()"
      (confirm)="save()"
      (cancel)="leave()"
    >
      <app-automation-identity
        [icon]="activities.pendingResidentialActivityIcon"
        [label]="'SCENE_NAME' | translate"
        [name]="name()"
        (nameChange)="name.set($event)"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AutomationIdentityComponent, TranslatePipe, WizardPageComponent],
})
export class SetupWizardEnterSceneNamePage {
  protected readonly activities = inject(ActivityManagerService);
  private readonly scenes = inject(SceneManagerService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly wizardEnd = inject(WizardEndService);
  private readonly action = pageAction();

  /** of the room */
  readonly id = input(0, { transform: idFromAddress });
  /**
   * Starts empty, which keeps the confirm button disabled until something is typed.
   */
  protected readonly name = signal('');

  ionViewWillEnter(): void {
    // The chosen devices live in a service, not in the address, so a page opened directly has
    // none. Devices chosen for another room do not count either, and both cases end at the room.
    if (!this.activities.hasDevicesFor(this.id())) void this.leave();
  }

  protected save(): Promise<void> {
    const save = () => {
      // Must come before the call below, which is handed nothing but the room's id.
      this.activities.pendingResidentialActivityName = this.name();
      return this.scenes.saveNewScene(this.id());
    };
    return this.action.runCovered(save, {
      done: () => this.wizardEnd.endAt('/landing-tabs/devices'),
      failed: (error) => this.notices.tellSaveFailed(error, 'SAVE_ACTIVITY_ERROR_MESSAGE'),
    });
  }

  protected leave(): Promise<boolean> {
    return this.wizardEnd.endAt(`/room-details/${this.id()}`);
  }
}
