import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import type { ViewWillEnter } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { runWithLoadingOverlay } from '../../../../core/overlays/loading-overlay';
import { getLoggerForName } from '../../../../core/util/logging';
import { AutomationIdentityComponent } from '../../../components/automation-identity.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { ActivityCreationWizardUtilityService } from '../../../services/activity-creation-wizard-utility.service';
import { ActivityManagerService } from '../../../services/activity-manager.service';
import { AutomationDialogsService } from '../../../services/automation-dialogs.service';

const logger = getLoggerForName('SetupWizardEnterActivityNamePage');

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
      (cancel)="skip()"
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
export class SetupWizardEnterActivityNamePage implements ViewWillEnter {
  protected readonly activities = inject(ActivityManagerService);
  private readonly wizard = inject(ActivityCreationWizardUtilityService);
  private readonly dialogs = inject(AutomationDialogsService);
  private readonly loadings = inject(LoadingController);
  private readonly navigation = inject(NavController);

  protected readonly anyLength = 1e5;
  protected readonly name = signal('');

  ionViewWillEnter(): void {
    this.wizard.returnToStartWithoutDevices();
  }

  protected async save(): Promise<void> {
    try {
      await runWithLoadingOverlay(this.loadings, async () => {
        this.activities.pendingResidentialActivityName = this.name();
        await this.activities.saveActivity();
        await this.wizard.navigateBackToSourceContext();
      });
    } catch (error) {
      logger.warn('caught error during save -> ', error);
      await this.dialogs.tellSaveFailed(error, 'SAVE_ACTIVITY_ERROR_MESSAGE');
    }
  }

  protected skip(): void {
    this.activities.clearResidentialActivitySetupData();
    this.navigation.navigateBack('/landing-tabs/activities', { skipLocationChange: true });
  }
}
