/*
 * Offers the activities of a residence and saves the one to run on arrival as soon as it is
 * tapped. Entering the page loads the activities and shows the present choice; until then the
 * template has the loading overlay in place of the list, with a retry that runs the same loading
 * again. The next button therefore has nothing to save and just moves on to the page for leaving.
 * Back and cancel both lead to the home and away settings of the residence.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResidentialActivity } from '../../../../cloud/models/residential-activity';
import { AutomationDialogsService } from '../../../../scenes/services/automation-dialogs.service';
import { WizardEndService } from '../../../../ui/back/wizard-end.service';
import { FlexOverlayComponent } from '../../../../ui/components/flex-overlay.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageLoad } from '../../../../ui/pages/page-load';
import { ActivityChoiceComponent } from '../../../components/activity-choice.component';
import { ResidencePageBase } from '../../../components/residence-page-base';
import { ActivityChoice, presentChoice } from '../../../models/home-away';
import { HomeAwaySetupService } from '../../../services/home-away-setup.service';

/** First step: what runs when somebody comes home. Each choice is saved at once. */
@Component({
  selector: 'app-setup-wizard-select-home-activity',
  template: `
    <app-wizard-page
      [heading]="'HOME_SETTINGS' | translate"
      [instruction]="'HOME_SETTINGS_INSTRUCTIONS' | translate"
      [confirmText]="'NEXT' | translate"
      [backRoute]="settingsRoute()"
      (confirm)="onNext()"
      (cancel)="wizardEnd.endAt(settingsRoute())"
    >
      @if (activities(); as activities) {
        <app-activity-choice
          [residenceId]="home()!"
          [activities]="activities"
          [choice]="choice()"
          [noneText]="'DO_NOT_RUN_ACTIVITY' | translate"
          (choose)="onSelectHomeActivity($event)"
        />
      } @else {
        <app-flex-overlay [load]="pageLoad" isLoading (retry)="ionViewWillEnter()" />
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ActivityChoiceComponent, FlexOverlayComponent, TranslatePipe, WizardPageComponent],
})
export class HomeAwaySetupHomeActivityPage extends ResidencePageBase {
  private readonly setup = inject(HomeAwaySetupService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly navigation = inject(NavController);
  protected readonly wizardEnd = inject(WizardEndService);
  protected readonly pageLoad = pageLoad();

  /**
   * Shared by the back route and the cancel button of the template, so that both end at the same
   * place. It follows the id of the residence.
   */
  protected readonly settingsRoute = computed(() => `/residence-settings/home-away/settings/${this.home()}`);
  /** Nothing until they have loaded. */
  protected readonly activities = signal<ResidentialActivity[] | undefined>(undefined);
  protected readonly choice = signal<ActivityChoice>(undefined);

  /**
   * Ionic calls this on each entry, so it also runs when the person comes back from the next step,
   * and the choice is then read anew.
   */
  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(
      () => this.setup.loadActivities(this.home()!),
      (activities) => {
        // Has to come before the choice is read: what this page shows on entry is the state of the
        // residence, not an attempt left over in the setup service.
        this.setup.forgetUnsavedHome();
        // The residence may be undefined here, a case left to presentChoice. "onHomeId" selects
        // the field for coming home.
        this.choice.set(presentChoice(this.session.residences.get(this.home()), activities, 'onHomeId'));
        // Set last, since this is what makes the template swap the overlay for the list; by then
        // the choice is ready. An empty array is truthy, so a residence without activities gets
        // the list and not endless loading.
        this.activities.set(activities);
      },
    );
  }

  protected async onSelectHomeActivity(choice: ActivityChoice): Promise<void> {
    // Marks the tapped entry at once, without waiting for the answer to the save below.
    this.choice.set(choice);
    // The activities are certain to be there, because the template shows the choice component, the
    // source of this call, after they have loaded. The promise is not awaited here but handed on.
    const save = this.setup.saveHomeActivity(this.home()!, this.activities()!, choice);
    // Takes over the running save together with the key of the message for a failure.
    await this.notices.watchSave(save, 'SAVE_ACTIVITY_ERROR_MESSAGE');
  }

  /**
   * Goes forward, so this page stays below the next one in the stack and the back gesture can
   * return to it.
   */
  protected onNext(): Promise<boolean> {
    return this.navigation.navigateForward(
      `/residence-settings/home-away/setup-wizard/select-away-activity/${this.home()}`,
    );
  }
}
