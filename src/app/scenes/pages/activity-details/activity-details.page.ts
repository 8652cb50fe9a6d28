/*
 * Shows one activity, looked up in the session by the id from the address, and lets the user
 * rename it, change its icon, manage its devices or delete it. Entering the page opens the
 * activity through the manager and then ensures its devices, but the template reads the `activity`
 * signal and not the result of that load. An effect returns to the activities tab when nothing is
 * loading and the session has no such activity, whether it was never found or has gone since.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { NameEdit } from '../../../core/util/name-edit';
import { idFromAddress } from '../../../core/util/values';
import { FourButtonControllerManagerService } from '../../../devices/services/four-button-controller-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { NgHardbRealTimeWatcherDirective } from '../../../session/real-time/ng-hardb-real-time-watcher.directive';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { AutomationDetailsComponent } from '../../components/automation-details.component';
import { ActivityManagerService } from '../../services/activity-manager.service';
import { AutomationDialogsService } from '../../services/automation-dialogs.service';
import { DeviceChoiceService } from '../../services/device-choice.service';

/** One activity: its picture, its name, and what it does with which device. Without the activity it closes. */
@Component({
  selector: 'app-activity-details',
  template: `
    <hardb-real-time-watcher modelName="ResidentialActivity" [modelId]="activityId()" />
    <ion-header backRoute="/landing-tabs/activities" [heading]="'ACTIVITY_DETAILS' | translate" />
    <ion-content>
      @if (activity(); as activity) {
        <div class="app-web">
          @if (pageLoad.didFail) {
            <app-load-failure compact (retry)="ionViewWillEnter()" />
          }
          <app-automation-details
            [icon]="manager.getActivityCustomIcon(activity)"
            [nameLabel]="'ACTIVITY_NAME' | translate"
            [name]="name"
            [actions]="activity.residentialActions"
            [deleteText]="'DELETE_ACTIVITY' | translate"
            (nameBlur)="saveName()"
            (editIcon)="navigation.navigateForward(['/activity-select-icon', activity.id])"
            (manageDevices)="navigation.navigateForward(['/activities/edit-activity-wizard', activity.id])"
            (delete)="remove()"
          />
        </div>
      } @else {
        <app-flex-overlay isLoading />
      }
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AutomationDetailsComponent,
    FlexOverlayComponent,
    IonContent,
    LoadFailureComponent,
    NgHardbRealTimeWatcherDirective,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class ActivityDetailsPage {
  protected readonly manager = inject(ActivityManagerService);
  protected readonly navigation = inject(NavController);
  private readonly session = inject(AppSessionService);
  private readonly choice = inject(DeviceChoiceService);
  private readonly controllers = inject(FourButtonControllerManagerService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly translate = injectTranslate();
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  /**
   * Set from outside by way of `idFromAddress`; until then it is 0.
   */
  readonly activityId = input(0, { transform: idFromAddress });

  /**
   * Undefined when the session holds nothing under this id. The template then shows the loading
   * overlay, and the effect in the constructor decides whether to leave.
   */
  protected readonly activity = computed(() => this.session.residentialActivities.get(this.activityId()));
  /**
   * Starts from the name of `activity` and is handed the function that stores a new one. The id is
   * read when that function runs, not when the field is created.
   */
  protected readonly name = new NameEdit(this.activity, async (name) => {
    // Its buttons follow once the cloud has taken the name: it may refuse one.
    await this.manager.patchResidentialActivity(this.activityId(), { name });
    await this.controllers.updateIotButtonActivityName(this.activityId(), name);
  });

  constructor() {
    effect(() => {
      // During a load a missing activity only means that it has not arrived yet, so `isLoading` is
      // tested first. After a failed load the page closes if the session has nothing to show; if
      // it has the activity, the page stays and shows the failure above the details.
      if (!this.pageLoad.isLoading && !this.activity()) this.navigation.navigateBack('/landing-tabs/activities');
    });
  }

  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(async () => {
      const activity = await this.manager.openActivity(this.activityId());
      // Needs the actions of the activity just opened, so the two calls cannot run side by side.
      // Both belong to one run, which makes a failure of either a failed load with the same retry.
      await this.choice.ensureDevices(activity.residentialActions);
    });
  }

  protected saveName(): Promise<void> {
    // Handed over as a callback, so it is the name edit that decides when there is a saved name to
    // report. `watchSave` receives the promise of the whole save.
    const tellSaved = () => this.notices.tellSaved(this.translate('ACTIVITY_NAME'));
    return this.notices.watchSave(this.name.save(tellSaved));
  }

  protected remove(): Promise<void> {
    // No navigation is needed here: once the activity is gone from the session, the effect in the
    // constructor closes the page. If it is still there, the page simply stays.
    return this.action.run(() => this.manager.promptDeleteActivityAlertDialog(this.activityId()));
  }
}
