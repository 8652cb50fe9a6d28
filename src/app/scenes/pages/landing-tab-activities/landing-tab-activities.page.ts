/*
 * Fills the activities tab with those of the chosen residence and opens the details of one of
 * them. `initialize` marks the tab as selected, ensures a residence and then loads its activities,
 * all through the `session` and `tabs` inherited from `LandingTab`. Opening an activity first puts
 * it in focus in the shared services, so the pages that follow can pick it up there.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidentialActivity } from '../../../cloud/models/residential-activity';
import { getLoggerForName } from '../../../core/util/logging';
import { AppRatingManagerService, AppRatingState } from '../../../support/services/app-rating-manager.service';
import { EmptyListCardComponent } from '../../../ui/components/empty-list-card.component';
import { EmptyListCardContentComponent } from '../../../ui/components/empty-list-card-content.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { pageLoad } from '../../../ui/pages/page-load';
import { TitleCasePipe } from '../../../ui/pipes/title-case.pipe';
import { LandingPageTabType } from '../../../ui/tabs/landing-page-tabs.service';
import { LandingTab } from '../../../ui/tabs/landing-tab';
import { LandingTabsAddButtonDirective } from '../../../ui/tabs/landing-tabs-add-button.directive';
import { ActivityCardComponent } from '../../components/activity-card.component';
import { ActivityCreationWizardUtilityService } from '../../services/activity-creation-wizard-utility.service';
import { ActivityManagerService } from '../../services/activity-manager.service';

const logger = getLoggerForName('LandingTabActivitiesPage');

/** The activities of the chosen residence, each a tap away. */
@Component({
  selector: 'app-landing-tab-activities',
  templateUrl: './landing-tab-activities.page.html',
  styleUrl: './landing-tab-activities.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ActivityCardComponent,
    EmptyListCardComponent,
    EmptyListCardContentComponent,
    FlexOverlayComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    LandingTabsAddButtonDirective,
    TitleCasePipe,
    TranslatePipe,
  ],
})
export class LandingTabActivitiesPage extends LandingTab {
  /**
   * Tells which tab this page is; `initialize` passes it on when it selects the tab.
   */
  readonly landingPageTabType = LandingPageTabType.activities;

  protected readonly manager = inject(ActivityManagerService);
  protected readonly taps = inject(TapFailureService);
  protected readonly wizard = inject(ActivityCreationWizardUtilityService);
  private readonly rating = inject(AppRatingManagerService);
  private readonly navigation = inject(NavController);
  protected readonly pageLoad = pageLoad();

  protected openDetails(activity: ResidentialActivity): void {
    // The page for adding devices reads its activity from here and not from an address, so the
    // focus must be set before anything is opened.
    this.manager.targetActivity = activity;
    // Hands the activity's actions to the session before the details open, so they are in place
    // when that page is entered.
    this.session.residentialActions.resetMany(activity.residentialActions);
    this.navigation.navigateForward(['/activities/activity-details', activity.id]);
  }

  /** Cards that are there already stay while they are refreshed. */
  protected async initialize(): Promise<void> {
    logger.debug('initialize()');
    // Selected before the load starts, so the tab is marked even if loading is slow or fails.
    this.tabs.selectTab(this.landingPageTabType);
    await this.pageLoad.run(async () => {
      // Activities are loaded for a residence, so one has to be there first. If this rejects, the
      // activities are not requested at all.
      await this.session.ensureResidence();
      // The load is passed as a function and not started here, which leaves it to
      // `lazyLoadResidentialComponents` when to call it.
      await this.session.lazyLoadResidentialComponents(() => this.session.loadResidentialActivities());
    });
    // Checked after the run has ended, so the rating service hears of this tab only when its
    // activities did load and not after a failure.
    if (this.pageLoad.isLoaded) this.rating.emitStateChange(AppRatingState.HOME_ACTIVITIES);
  }
}
