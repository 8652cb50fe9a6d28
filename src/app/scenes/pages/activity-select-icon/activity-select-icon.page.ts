/*
 * Stores the chosen icon as the activity's `customIcon` and returns to the activities tab. The
 * shared icon page does the choosing and reports either a choice, which goes to `save`, or a
 * cancel, which goes straight to `leave`.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { idFromAddress } from '../../../core/util/values';
import { pageAction } from '../../../ui/pages/page-action';
import { IconChoicePageComponent } from '../../components/icon-choice-page.component';
import { ActivityManagerService } from '../../services/activity-manager.service';
import { AutomationDialogsService } from '../../services/automation-dialogs.service';

const logger = getLoggerForName('ActivitySelectIconPage');

/** Gives an activity another picture. */
@Component({
  selector: 'app-activity-select-icon',
  template: `
    <app-icon-choice-page [heading]="'CHOOSE_AN_ICON' | translate" (choose)="save($event)" (cancel)="leave()" />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconChoicePageComponent, TranslatePipe],
})
export class ActivitySelectIconPage {
  private readonly activities = inject(ActivityManagerService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();

  readonly id = input(0, { transform: idFromAddress });

  protected save(customIcon: string): Promise<void> {
    // The patch carries `customIcon` alone, so the page needs the activity's id but never loads
    // the activity itself.
    return this.action.run(() => this.activities.patchResidentialActivity(this.id(), { customIcon }), {
      done: (activity) => {
        logger.debug('onSave - activity: ', activity);
        this.leave();
      },
      // The page stays open after a failure, so that an icon can be chosen again.
      failed: (error) => this.notices.tellSaveFailed(error),
    });
  }

  protected leave(): void {
    // `skipLocationChange` has the router show the tab without writing a new entry to the
    // browser's history.
    this.navigation.navigateBack('/landing-tabs/activities', { skipLocationChange: true });
  }
}
