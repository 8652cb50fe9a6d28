import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { idFromAddress } from '../../../core/util/values';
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
  private readonly dialogs = inject(AutomationDialogsService);
  private readonly navigation = inject(NavController);

  readonly id = input(0, { transform: idFromAddress });

  protected async save(customIcon: string): Promise<void> {
    try {
      const scene = await this.scenes.patchResidentialScene(this.id(), { customIcon });
      logger.debug('onSave - scene: ', scene);
      this.leave();
    } catch (error) {
      await this.dialogs.tellSaveFailed(error);
    }
  }

  protected leave(): void {
    this.navigation.navigateBack('/landing-tabs/devices', { skipLocationChange: true });
  }
}
