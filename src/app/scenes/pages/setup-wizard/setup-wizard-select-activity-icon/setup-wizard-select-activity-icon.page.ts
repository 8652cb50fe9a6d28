/*
 * Lets the user pick the icon of an activity in the making and passes on to the naming step. Each
 * entry first asks the wizard service to go back to the device step if no devices are chosen for
 * an activity. The icon is kept in the shared `ActivityManagerService`, and cancelling returns to
 * the place where the wizard was started.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { IconChoicePageComponent } from '../../../components/icon-choice-page.component';
import { ActivityCreationWizardUtilityService } from '../../../services/activity-creation-wizard-utility.service';
import { ActivityManagerService } from '../../../services/activity-manager.service';

/** Second step to a new activity: its picture. */
@Component({
  selector: 'app-setup-wizard-select-activity-icon',
  template: `
    <app-icon-choice-page
      backRoute="/activities/setup-wizard/select-device-actions"
      [heading]="'ASSIGN_AN_ICON.TITLE' | translate"
      [instruction]="'ASSIGN_AN_ICON.ACTIVITY_DESCRIPTION' | translate"
      (choose)="next($event)"
      (cancel)="wizard.navigateBackToSourceContext()"
    />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconChoicePageComponent, TranslatePipe],
})
export class SetupWizardSelectActivityIconPage {
  private readonly activities = inject(ActivityManagerService);
  protected readonly wizard = inject(ActivityCreationWizardUtilityService);
  private readonly navigation = inject(NavController);

  ionViewWillEnter(): void {
    this.wizard.returnToStartWithoutDevices();
  }

  protected next(icon: string): void {
    // Stored before moving on, since the address of the next step does not carry the icon.
    this.activities.pendingResidentialActivityIcon = icon;
    this.navigation.navigateForward('/activities/setup-wizard/enter-activity-name');
  }
}
