/*
 * Leads a person from the wish for a schedule to the first step of its wizard, or to enrollment
 * when the residence has no devices. The schedule being made lives in `ScheduleService`, so it is
 * set up there before the page opens, and later steps check it there.
 */
import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getLoggerForName } from '../../core/util/logging';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { ScheduleService } from './schedule.service';

const logger = getLoggerForName('ScheduleCreationWizardUtilityService');

const FIRST_STEP = '/schedule-wizard/add-devices';

/** Starts the wizard that creates a schedule. */
@Injectable({ providedIn: 'root' })
export class ScheduleCreationWizardUtilityService {
  private readonly switches = inject(IotSwitchManagerService);
  private readonly schedules = inject(ScheduleService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly navigation = inject(NavController);

  /** Resolves with whether it led anywhere. */
  async onAddSchedule(): Promise<boolean> {
    logger.debug('onAddSchedule()');
    this.schedules.selectedIds = [];
    if (await this.switches.hasResidenceDevices()) return this.startWizard();
    const wantsDevice = await this.alerts.showNoDevicesConfirmation('SCHEDULE');
    return wantsDevice && this.navigation.navigateForward('/enrollment');
  }

  async startWizard(): Promise<boolean> {
    // On the first step already, nothing is reset, so what was chosen there stays.
    if (location.pathname === FIRST_STEP) return true;
    this.schedules.clearScheduleRoomStructure();
    await this.schedules.bootstrapNewSchedule();
    return this.navigation.navigateForward(FIRST_STEP);
  }

  /** A later step that was opened by itself, or after another schedule was opened, has nothing to go on with. */
  returnToStartWithoutDevices(): void {
    const { editingSchedule } = this.schedules;
    // An `id` means a schedule that exists already, and no selected device means that the first
    // step was skipped. `replaceUrl` keeps the Back button from returning to this step.
    if (!editingSchedule || editingSchedule.id || !this.schedules.getFlattenedDeviceContexts(true).length)
      this.navigation.navigateBack(FIRST_STEP, { replaceUrl: true });
  }
}
