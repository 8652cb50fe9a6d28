/*
 * Offers a choice of icons for the scene whose id is in the address and saves the chosen one
 * through SceneManagerService. A successful save and a cancel both lead to the devices tab, while
 * a failed save shows a notice and leaves the page open for another choice.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { idFromAddress } from '../../../core/util/values';
import { pageAction } from '../../../ui/pages/page-action';
import { IconChoicePageComponent } from '../../components/icon-choice-page.component';
import { AutomationDialogsService } from '../../services/automation-dialogs.service';
import { SceneManagerService } from '../../services/scene-manager.service';

const logger = getLoggerForName('SceneSelectIconPage');

/** Gives a scene another picture. */
@Component({
  selector: 'app-scene-select-icon',
  template: `
    <app-icon-choice-page [heading]="'CHOOSE_AN_ICON' | translate" (choose)="save($event)" (cancel)="leave()" />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconChoicePageComponent, TranslatePipe],
})
export class SceneSelectIconPage {
  private readonly scenes = inject(SceneManagerService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();

  readonly id = input(0, { transform: idFromAddress });

  protected save(customIcon: string): Promise<void> {
    // Sends customIcon alone, so the patch names no other field of the scene. The id is read when
    // the action runs.
    return this.action.run(() => this.scenes.patchResidentialScene(this.id(), { customIcon }), {
      done: (scene) => {
        logger.debug('onSave - scene: ', scene);
        this.leave();
      },
      failed: (error) => this.notices.tellSaveFailed(error),
    });
  }

  protected leave(): void {
    // With skipLocationChange the router shows the devices tab without writing its address to the
    // browser history.
    this.navigation.navigateBack('/landing-tabs/devices', { skipLocationChange: true });
  }
}
