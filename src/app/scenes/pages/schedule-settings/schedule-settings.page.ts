/*
 * Shows a single schedule with its name, times and devices, and lets somebody rename or delete it.
 * Entering the page refreshes the schedules, finds the one from the address and makes it the one
 * being edited in ScheduleService, all behind an overlay. What is shown depends on two sources:
 * the service says which schedule is being edited, and the session supplies its data. Renaming and
 * deleting pass no id, so they rely on the schedule that was set on entering.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../core/util/values';
import { DeviceIconComponent } from '../../../devices/components/device-icon.component';
import { isOn } from '../../../devices/models/on-off-state';
import { DeviceDynamicIconStatePipe } from '../../../devices/pipes/device-dynamic-icon-state.pipe';
import { IotSwitchStatusPipe } from '../../../devices/pipes/iot-switch-status.pipe';
import { AppSessionService } from '../../../session/app-session.service';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TransparentOutlineButtonComponent } from '../../../ui/components/transparent-outline-button.component';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { ScheduleNameComponent } from '../../components/schedule-name.component';
import { SetTimeWidgetComponent } from '../../components/set-time-widget.component';
import { describeWeekdays } from '../../models/weekdays';
import { AutomationDialogsService } from '../../services/automation-dialogs.service';
import { DeviceChoiceService } from '../../services/device-choice.service';
import { ScheduleService } from '../../services/schedule.service';

/** One schedule: its name, when it runs, and what it does with which device. */
@Component({
  selector: 'app-schedule',
  templateUrl: './schedule-settings.page.html',
  styleUrl: './schedule-settings.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    DeviceDynamicIconStatePipe,
    DeviceIconComponent,
    IonContent,
    IotSwitchStatusPipe,
    LoadFailureComponent,
    PageHeaderComponent,
    ScheduleNameComponent,
    SetTimeWidgetComponent,
    TranslatePipe,
    TransparentOutlineButtonComponent,
  ],
})
export class SchedulePage {
  protected readonly manager = inject(ScheduleService);
  private readonly session = inject(AppSessionService);
  private readonly choice = inject(DeviceChoiceService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly behindOverlay = waitingOverlay();
  protected readonly navigation = inject(NavController);
  protected readonly translate = injectTranslate();
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  readonly scheduleId = input(0, { transform: idFromAddress });

  protected readonly schedule = computed(() => {
    const id = this.scheduleId();
    // Both have to agree before anything is shown. With id 7 in the address and schedule 5 still
    // being edited, the result is undefined, so the page never mixes the data of one schedule with
    // the edits of another. The data comes from the session and not from the schedule being
    // edited.
    return this.manager.editingSchedule?.id === id ? this.session.residentialSchedules.get(id) : undefined;
  });
  /** The devices in the state that each gets. What the home no longer has is left out. */
  protected readonly devices = computed(() =>
    (this.schedule()?.residentialActions ?? []).flatMap(
      (action) => this.manager.getScheduledSwitchFromAction(action) ?? [],
    ),
  );
  /**
   * The name as last loaded or saved. It is not touched while somebody types, so it can be
   * compared with the name being edited. Null is allowed because a saved schedule may have no
   * name.
   */
  protected readonly savedName = signal<string | null>('');
  protected readonly isOn = isOn;
  protected readonly weekdays = describeWeekdays;

  ionViewWillEnter(): Promise<void> {
    return this.behindOverlay(() =>
      this.pageLoad.run(async () => {
        // Comes before the search, so that findSchedule() runs after the refresh. If the refresh
        // fails, the schedule being edited and the saved name stay as they were.
        await this.manager.refreshSchedules();
        const schedule = await this.manager.findSchedule(this.scheduleId());
        // Here already, as nobody leaves a covered page.
        this.manager.startEditing(schedule);
        // Falls back to an empty text when the schedule was not found or has no name.
        this.savedName.set(schedule?.name ?? '');
        // Without a schedule there are no actions to fetch devices for, and the load ends here.
        if (schedule) await this.choice.ensureDevices(schedule.residentialActions);
      }),
    );
  }

  protected async saveName(): Promise<void> {
    const saved = await this.manager.updateSchedule();
    // Nothing came back, so savedName keeps the old name and no success is announced.
    if (!saved) return;
    // Taken from the answer and not from the input, so it holds the name as the save returned it.
    this.savedName.set(saved.name);
    await this.notices.tellSaved(this.translate('SCHEDULE_NAME'));
  }

  protected remove(): Promise<void> {
    // Which schedule goes is decided by the service's editing state, set in ionViewWillEnter().
    return this.action.run(() => this.manager.deleteSchedule());
  }
}
