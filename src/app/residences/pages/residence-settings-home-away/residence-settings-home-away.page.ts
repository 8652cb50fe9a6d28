/*
 * Shows the activities linked to a residence's coming home and leaving, and leads to the wizard
 * that sets them. Entering the page runs one load, which reads first whether the introduction was
 * seen and then the activities, and stores both in signals. The sections are computed from the
 * activities signal and the session's residence, so they need no step of their own after a load.
 * Starting the setup records the introduction as seen and then navigates.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonNote } from '@ionic/angular/ion-note';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResidentialActivity } from '../../../cloud/models/residential-activity';
import { ActivityManagerService } from '../../../scenes/services/activity-manager.service';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TransparentOutlineButtonComponent } from '../../../ui/components/transparent-outline-button.component';
import { pageLoad } from '../../../ui/pages/page-load';
import { ActivityLabelComponent } from '../../components/activity-label.component';
import { IllustratedTaskComponent } from '../../components/illustrated-task.component';
import { ResidencePageBase } from '../../components/residence-page-base';
import { linkedActivity } from '../../models/home-away';
import { HomeAwaySetupService } from '../../services/home-away-setup.service';

/** What a residence does when its people leave and come home; the first time an introduction to that. */
@Component({
  selector: 'app-home-away-settings',
  templateUrl: './residence-settings-home-away.page.html',
  styleUrl: './residence-settings-home-away.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ActivityLabelComponent,
    CommonSquareButtonComponent,
    FlexOverlayComponent,
    IllustratedTaskComponent,
    IonContent,
    IonItem,
    IonLabel,
    IonNote,
    PageHeaderComponent,
    TranslatePipe,
    TransparentOutlineButtonComponent,
  ],
})
export class ResidenceSettingsHomeAwayPage extends ResidencePageBase {
  private readonly setup = inject(HomeAwaySetupService);
  private readonly activityManager = inject(ActivityManagerService);
  private readonly navigation = inject(NavController);
  protected readonly pageLoad = pageLoad();

  protected readonly residence = computed(() => this.session.residences.get(this.home()));
  protected readonly hasSeenIntro = signal(false);
  /** Nothing until they have loaded. */
  protected readonly activities = signal<ResidentialActivity[] | undefined>(undefined);
  /**
   * A list that hasn't loaded counts as empty here, so the result has two entries from the start,
   * home before away. To tell the two states apart, look at activities, which stays undefined
   * until then.
   */
  protected readonly sections = computed(() => {
    const activities = this.activities() ?? [];
    return [
      { title: 'HOME_SETTINGS', activity: linkedActivity(this.residence(), activities, 'onHomeId') },
      { title: 'AWAY_SETTINGS', activity: linkedActivity(this.residence(), activities, 'onAwayId') },
    ];
  });

  /**
   * Ionic keeps a page alive while others lie on top of it. Loading on entry rather than on
   * creation picks up what the wizard changed when the person comes back.
   */
  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(async () => {
      // A missing answer becomes false, which counts as not seen. The flag is set before the
      // activities, so it is already up to date once they are defined.
      this.hasSeenIntro.set(!!(await this.activityManager.getHasSeenHomeAwayIntroTransformById(this.home()!).load()));
      this.activities.set(await this.setup.loadActivities(this.home()!));
    });
  }

  protected async onSetupHomeAndAway(): Promise<void> {
    // Awaited before the navigation: if the write rejects, the wizard doesn't open.
    await this.activityManager.upsertHasSeenHomeAwayIntroBoolean(this.home()!, true);
    await this.navigation.navigateForward(
      `/residence-settings/home-away/setup-wizard/select-home-activity/${this.home()}`,
    );
  }
}
