/*
 * Ends the wizard for a new activity by asking for its name and saving it. The name stays in this
 * page until the save, which copies it to ActivityManagerService, where the icon from the earlier
 * step is already waiting. A successful save returns to where the wizard was started from, whereas
 * skipping goes to the activities tab without saving here.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { WizardEndService } from '../../../../ui/back/wizard-end.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { AutomationIdentityComponent } from '../../../components/automation-identity.component';
import { ActivityCreationWizardUtilityService } from '../../../services/activity-creation-wizard-utility.service';
import { ActivityManagerService } from '../../../services/activity-manager.service';
import { AutomationDialogsService } from '../../../services/automation-dialogs.service';

/** Last step to a new activity: its name. */
@Component({
  selector: 'app-setup-wizard-enter-activity-name',
  template: `
    <app-wizard-page
      backRoute="/activities/setup-wizard/select-activity-icon"
      [heading]="'NAME_YOUR_ACTIVITY' | translate"
      [instruction]="'NAME_YOUR_ACTIVITY_DESCRIPTION' | translate"
      [confirmText]="'SAVE_AND_COMPLETE' | translate"
      [cancelText]="'SKIP_FOR_NOW' | translate"
      [isConfirmDisabled]="!name()"
      (confirm)="save()"
      (cancel)="wizardEnd.endAt('/landing-tabs/activities')"
    >
      <app-automation-identity
        [icon]="activities.pendingResidentialActivityIcon"
        [label]="'ACTIVITY_NAME' | translate"
        [maxLength]="anyLength"
        [name]="name()"
        (nameChange)="name.set($event)"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AutomationIdentityComponent, TranslatePipe, WizardPageComponent],
})
export class SetupWizardEnterActivityNamePage {
  protected readonly activities = inject(ActivityManagerService);
  private readonly wizard = inject(ActivityCreationWizardUtilityService);
  private readonly notices = inject(AutomationDialogsService);
  protected readonly wizardEnd = inject(WizardEndService);
  private readonly action = pageAction();

  /**
   * The name field wants a maximum, and 1e5, or 100,000 characters, is far more than a name needs,
   * so in practice there is no limit.
   */
  protected readonly anyLength = 1e5;
  /**
   * Starts empty, which keeps the confirm button disabled until something is entered.
   */
  protected readonly name = signal('');

  ionViewWillEnter(): void {
    this.wizard.returnToStartWithoutDevices();
  }

  protected save(): Promise<void> {
    const save = () => {
      // saveActivity() takes no arguments and so needs the name in the service beforehand. On
      // another try after a failure the current text replaces the one from before.
      this.activities.pendingResidentialActivityName = this.name();
      return this.activities.saveActivity();
    };
    return this.action.runCovered(save, {
      done: () => this.wizard.navigateBackToSourceContext(),
      // The page stays open and the name signal is untouched, so the same name can be sent again.
      failed: (error) => this.notices.tellSaveFailed(error, 'SAVE_ACTIVITY_ERROR_MESSAGE'),
    });
  }
}
