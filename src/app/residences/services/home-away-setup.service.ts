import { inject, Injectable } from '@angular/core';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import type { ResidentialActivity } from '../../cloud/models/residential-activity';
import { AsyncQueue } from '../../core/util/async';
import { ignoreGone } from '../../core/util/errors';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { ActivityManagerService } from '../../scenes/services/activity-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { ActivityChoice, linkFor } from '../models/home-away';
import { ResidenceManagerService } from './residence-manager.service';

/** What the last step of the set-up has to save. */
export interface AwaySettings {
  activities: readonly ResidentialActivity[];
  awayActivity: ActivityChoice;
  /** Whether lights vary while nobody is at home, and copies of the devices that may do so. */
  isRandomEnabled: boolean;
  devices: readonly IotSwitch[];
}

/** Saves what a residence does when its people leave and come home. */
@Injectable({ providedIn: 'root' })
export class HomeAwaySetupService {
  private readonly session = inject(AppSessionService);
  private readonly residences = inject(ResidenceManagerService);
  private readonly activityManager = inject(ActivityManagerService);
  private readonly deviceManager = inject(IotSwitchManagerService);
  private readonly writes = new AsyncQueue();
  /** The last choice for Home while the cloud hasn't taken it. */
  private unsavedHome?: { residenceId: number; choice: ActivityChoice };

  /** As the cloud has them once it knows every choice made so far. */
  async loadActivities(residenceId: number): Promise<ResidentialActivity[]> {
    await this.writes.add(() => undefined);
    return this.session.loadActivitiesByResidenceId(residenceId);
  }

  /** For the step that shows what the cloud has: from then on that is the choice. */
  forgetUnsavedHome(): void {
    this.unsavedHome = undefined;
  }

  /** One choice is sent after another, so that the last one holds. */
  async saveHomeActivity(
    residenceId: number,
    activities: readonly ResidentialActivity[],
    choice: ActivityChoice,
  ): Promise<void> {
    const mine = (this.unsavedHome = { residenceId, choice });
    await this.writes.add(() => this.saveLinks(activities, { onHomeId: choice }));
    if (this.unsavedHome === mine) this.unsavedHome = undefined;
  }

  /** From now on the residence follows its links. After a failure call it again: everything is sent anew. */
  async finish(residenceId: number, settings: AwaySettings): Promise<void> {
    const { activities, awayActivity, isRandomEnabled, devices } = settings;
    const onHomeId = this.unsavedHome?.residenceId === residenceId ? this.unsavedHome.choice : undefined;
    await this.residences.patch(residenceId, { isRandomEnabled });
    await Promise.all(
      devices.map(({ id, isRandomEnabled }) =>
        this.deviceManager.patch(id, { isRandomEnabled: !!isRandomEnabled }).catch(ignoreGone),
      ),
    );
    await this.residences.patch(residenceId, { isOnHomeActivityEnabled: true, isOnAwayActivityEnabled: true });
    await this.saveLinks(activities, { onHomeId, onAwayId: awayActivity });
    this.unsavedHome = undefined;
  }

  private async saveLinks(
    activities: readonly ResidentialActivity[],
    choices: { onHomeId: ActivityChoice; onAwayId?: ActivityChoice },
  ): Promise<void> {
    await Promise.all(
      activities.map((activity) => {
        const saved = this.activityManager.patchResidentialActivity(activity.id, {
          onHomeId: linkFor(activity, 'onHomeId', choices.onHomeId),
          ...('onAwayId' in choices && { onAwayId: linkFor(activity, 'onAwayId', choices.onAwayId) }),
        });
        return Object.values(choices).includes(activity.id) ? saved : saved.catch(ignoreGone);
      }),
    );
  }
}
