/*
 * Lists the schedules of the current residence as a landing tab and passes what is done with them
 * on to ScheduleService. Loading makes sure of a residence first, then fetches the schedules,
 * sorts them and last reports the state to the rating service. The rows come from the service's
 * sortedSchedules, which is also handed to a watcher for ResidentialSchedule. Opening a schedule
 * hands it to the service for editing before the page changes, as the settings page shows a
 * schedule only while the service is editing that same one.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonReorderGroup } from '@ionic/angular/ion-reorder-group';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidentialSchedule, ScheduleTime } from '../../../cloud/models/residential-schedule';
import { getLoggerForName } from '../../../core/util/logging';
import { watchRows } from '../../../session/real-time/watch-rows';
import { AppRatingManagerService, AppRatingState } from '../../../support/services/app-rating-manager.service';
import { EmptyListCardComponent } from '../../../ui/components/empty-list-card.component';
import { EmptyListCardContentComponent } from '../../../ui/components/empty-list-card-content.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { OnOffToggleComponent } from '../../../ui/components/on-off-toggle.component';
import { ReorderHandleComponent } from '../../../ui/components/reorder-handle.component';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageLoad } from '../../../ui/pages/page-load';
import { LandingPageTabType } from '../../../ui/tabs/landing-page-tabs.service';
import { LandingTab } from '../../../ui/tabs/landing-tab';
import { LandingTabsAddButtonDirective } from '../../../ui/tabs/landing-tabs-add-button.directive';
import { scheduleTimeDetail } from '../../models/schedule-time';
import { describeWeekdays } from '../../models/weekdays';
import { ScheduleTimePipe } from '../../pipes/schedule-time.pipe';
import { AutomationDialogsService } from '../../services/automation-dialogs.service';
import { ScheduleService } from '../../services/schedule.service';
import { ScheduleCreationWizardUtilityService } from '../../services/schedule-creation-wizard-utility.service';

const logger = getLoggerForName('LandingTabSchedulesPage');

/** The schedules of the chosen residence, to switch off, to put in order and to open. */
@Component({
  selector: 'app-landing-tab-schedules',
  templateUrl: './landing-tab-schedules.page.html',
  styleUrl: './landing-tab-schedules.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EmptyListCardComponent,
    EmptyListCardContentComponent,
    FlexOverlayComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonReorderGroup,
    IonTitle,
    IonToolbar,
    LandingTabsAddButtonDirective,
    OnOffToggleComponent,
    ReorderHandleComponent,
    ScheduleTimePipe,
    TranslatePipe,
  ],
})
export class LandingTabSchedulesPage extends LandingTab {
  readonly landingPageTabType = LandingPageTabType.schedules;

  protected readonly manager = inject(ScheduleService);
  protected readonly wizard = inject(ScheduleCreationWizardUtilityService);
  private readonly rating = inject(AppRatingManagerService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly navigation = inject(NavController);
  protected readonly pageLoad = pageLoad();

  protected readonly translate = injectTranslate();
  protected readonly detail = scheduleTimeDetail;
  protected readonly weekdays = describeWeekdays;

  constructor() {
    super();
    // The list is passed as a function, so it is read when the watcher asks for it and not once at
    // construction, before anything is loaded.
    watchRows('ResidentialSchedule', () => this.manager.sortedSchedules);
  }

  /** The start, and the end unless there is none or it is switched off. */
  protected timesOf(schedule: ResidentialSchedule): ScheduleTime[] {
    const { endTime } = schedule;
    // The schedule itself serves as its start time, so the first entry is the schedule object.
    // With an active end the result has two entries; with an end that is missing or disabled it
    // has one.
    return endTime && !endTime.disabled ? [schedule, endTime] : [schedule];
  }

  protected countDevices({ residentialActions }: ResidentialSchedule): string {
    // Counts actions, and a missing list counts as none. No actions give NUMBER_OF_DEVICES with
    // count 0, one gives ONE_DEVICE, and three give NUMBER_OF_DEVICES with count 3.
    const count = residentialActions?.length ?? 0;
    return this.translate(count === 1 ? 'ONE_DEVICE' : 'NUMBER_OF_DEVICES', { count });
  }

  protected toggle(schedule: ResidentialSchedule, isOn: boolean): Promise<void> {
    // The change is already under way when watchSave() gets it, as it receives the running promise
    // and not a function to start.
    return this.notices.watchSave(this.manager.toggleScheduleStatus(schedule, isOn));
  }

  protected goToScheduleSettingsView(schedule: ResidentialSchedule): void {
    this.manager.startEditing(schedule);
    this.navigation.navigateForward(['/schedules/schedule-settings', schedule.id]);
  }

  protected async initialize(): Promise<void> {
    logger.debug('initialize()');
    this.tabs.selectTab(this.landingPageTabType);
    // The residence has to be settled before the schedules are asked for, so the two waits must
    // stay in this order. If the first one fails, the second is not started.
    await this.pageLoad.run(async () => {
      await this.session.ensureResidence();
      await this.session.lazyLoadResidentialComponents(() => this.manager.loadSchedules());
    });
    // A load that did not succeed ends here, so that neither the sorting nor the rating service
    // works with schedules that never came.
    if (!this.pageLoad.isLoaded) return;
    await this.manager.setSortedSchedules();
    // Comes after the sorting, so the state is reported once the list is in order, and not at all
    // if the sorting throws.
    this.rating.emitStateChange(AppRatingState.HOME_SCHEDULES);
  }
}
