/*
 * Lets the person pick the activity for an empty home and the devices that take part in the random
 * switching, then saves it all in one go. Entering the page fills its signals from the session and
 * the setup service; the template changes those signals, and finishing hands their values to the
 * service together. Since entering fills them anew, choices that were not finished do not survive
 * a return to the page. Finishing and leaving early end at the same settings page.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import type { IotSwitch } from '../../../../cloud/models/iot-switch';
import type { ResidentialActivity } from '../../../../cloud/models/residential-activity';
import { liveRecord } from '../../../../core/util/live-record';
import { DeviceIconComponent } from '../../../../devices/components/device-icon.component';
import { isFourButtonControllerModel } from '../../../../devices/models/device-models';
import { AutomationDialogsService } from '../../../../scenes/services/automation-dialogs.service';
import { WizardEndService } from '../../../../ui/back/wizard-end.service';
import { FlexOverlayComponent } from '../../../../ui/components/flex-overlay.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { pageLoad } from '../../../../ui/pages/page-load';
import { ActivityChoiceComponent } from '../../../components/activity-choice.component';
import { ResidencePageBase } from '../../../components/residence-page-base';
import { ActivityChoice, presentChoice } from '../../../models/home-away';
import { HomeAwaySetupService } from '../../../services/home-away-setup.service';

/** Last step: what runs when everybody leaves, and which lights then vary. Nothing is saved before "Finish". */
@Component({
  selector: 'app-setup-wizard-select-away-activity',
  templateUrl: './home-away-setup-away-activity.page.html',
  styleUrl: './home-away-setup-away-activity.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ActivityChoiceComponent,
    DeviceIconComponent,
    FlexOverlayComponent,
    IonCheckbox,
    IonIcon,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class HomeAwaySetupAwayActivityPage extends ResidencePageBase {
  private readonly setup = inject(HomeAwaySetupService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly wizardEnd = inject(WizardEndService);
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  /** Nothing until they have loaded. */
  protected readonly activities = signal<ResidentialActivity[] | undefined>(undefined);
  /**
   * Undefined until loading is done, which on its own doesn't tell a missing choice from an
   * unloaded one; look at the activities for that.
   */
  protected readonly choice = signal<ActivityChoice>(undefined);
  protected readonly isRandomEnabled = signal(false);
  /** Copies: the devices themselves change on "Finish". */
  protected readonly devices = signal<IotSwitch[]>([]);
  /**
   * Concerns the display alone and is not part of what gets saved.
   */
  protected readonly isRandomizeSelectionCollapsed = signal(true);

  async ionViewWillEnter(): Promise<void> {
    // The two requests run one after the other, because the second await in the object starts when
    // the first has finished. The signals are set in the second function, from both results
    // together, so a failed request leaves none of them half filled.
    await this.pageLoad.run(
      async () => ({
        activities: await this.setup.loadActivities(this.home()!),
        devices: await this.session.loadAllIotSwitchesByResidenceId(this.home()!),
      }),
      ({ activities, devices }) => {
        // May be undefined if the session doesn't hold this residence; the lines below cope with
        // that.
        const residence = this.session.residences.get(this.home());
        // Four-button controllers are left out of the choice and so also out of what is passed on
        // when finishing. The spread makes a new object for each remaining device, which keeps
        // ticks on this page away from the session's own records.
        this.devices.set(
          devices.filter(({ model }) => !isFourButtonControllerModel(model)).map((device) => liveRecord({ ...device })),
        );
        // A missing residence or an unset flag counts as off.
        this.isRandomEnabled.set(!!residence?.isRandomEnabled);
        // The last argument names the field of the residence that holds the activity for leaving;
        // the page for coming home passes "onHomeId" to the same function.
        this.choice.set(presentChoice(residence, activities, 'onAwayId'));
        this.activities.set(activities);
      },
    );
  }

  protected async onFinish(): Promise<void> {
    // Until the activities have loaded, the other signals still hold their starting values. Going
    // on would save an empty choice and no devices over the real settings, so finishing does
    // nothing before then.
    const activities = this.activities();
    if (!activities) return;
    // The signals are read when this runs, not when it is defined. The activities are the
    // exception: they are the list checked above.
    const finish = () =>
      this.setup.finish(this.home()!, {
        activities,
        awayActivity: this.choice(),
        isRandomEnabled: this.isRandomEnabled(),
        devices: this.devices(),
      });
    // The wizard ends after a successful save. On failure the page stays as it is, with the
    // choices still in its signals, so finishing can be tried again.
    await this.action.runCovered(finish, {
      done: () => this.goToSettings(),
      failed: (error) => this.notices.tellSaveFailed(error, 'SAVE_ACTIVITY_ERROR_MESSAGE'),
    });
  }

  /**
   * Ends the wizard rather than going back a step, so the page for coming home is not shown again.
   */
  protected goToSettings(): Promise<boolean> {
    return this.wizardEnd.endAt(`/residence-settings/home-away/settings/${this.home()}`);
  }
}
