import { inject, Injectable, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { ChangeQueue } from '../../cloud/change-queue';
import { cloudCall } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { ResidentialSchedule, ScheduleTime } from '../../cloud/models/residential-schedule';
import { ResidenceApi, ResidentialActionApi, ResidentialScheduleApi } from '../../cloud/services';
import { DialogService } from '../../core/overlays/dialog.service';
import { ModelManagerBase } from '../../core/records/model-manager-base';
import { RepeatableCreation } from '../../core/records/repeatable-creation';
import { AsyncQueue, mapAsync } from '../../core/util/async';
import { refusal } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { isSameValue } from '../../core/util/values';
import { PendingDeviceSelection } from '../../devices/models/pending-device-selection';
import { commitReorderEvent, ReorderEvent } from '../../residences/models/commit-reorder-event';
import { AppSessionService } from '../../session/app-session.service';
import { actionTargetsDevice, dressDevice, selectionToAction } from '../models/actions';
import { ScheduleTimeType } from '../models/schedule-time';
import { ScheduleTimeBoundary, ScheduleTimeContext } from '../models/schedule-time-context';
import { toWeekdays } from '../models/weekdays';
import { AutomationDialogsService } from './automation-dialogs.service';
import { replaceActions } from './replace-actions';

const logger = getLoggerForName('ScheduleService');

const SCHEDULES_TAB = '/landing-tabs/schedules';

/** The group of devices that are in no known room. */
export const AVAILABLE_DEVICES_GROUP = 'availableDevices';

type ClockTime = Pick<ScheduleTime, 'hour' | 'minute'>;

/** What the saves between two starts of the wizard have in common. */
interface WizardRun {
  creation: RepeatableCreation<ResidentialSchedule>;
  /** The edited schedule that was made last, with all its actions, and the name that it got. */
  made?: { edited: ResidentialSchedule; name: string | null };
}

const now = (): ClockTime => ({ hour: new Date().getHours(), minute: new Date().getMinutes() });

/** Holds the one schedule that is being made or changed, and writes schedules to the cloud, which runs them. */
@Injectable({ providedIn: 'root' })
export class ScheduleService extends ModelManagerBase<ResidentialSchedule> {
  protected readonly logger = logger;
  private readonly session = inject(AppSessionService);
  private readonly scheduleApi = inject(ResidentialScheduleApi);
  private readonly residenceApi = inject(ResidenceApi);
  private readonly actionApi = inject(ResidentialActionApi);
  private readonly navigation = inject(NavController);
  private readonly notices = inject(AutomationDialogsService);
  private readonly dialogs = inject(DialogService);
  private readonly changes = inject(ChangeQueue);

  private readonly edited = signal<ResidentialSchedule | undefined>(undefined);
  /** As it was when its editing began, or was last saved. */
  private opened: Partial<ResidentialSchedule> = {};
  private readonly start = signal<ScheduleTimeContext | undefined>(undefined);
  private readonly end = signal<ScheduleTimeContext | undefined>(undefined);
  private readonly groups = signal(new Map<string, PendingDeviceSelection[]>([[AVAILABLE_DEVICES_GROUP, []]]));

  /** Devices that have an action in the schedule already. */
  selectedIds: number[] = [];
  /** What the next save of a new schedule makes its actions of. */
  addingDeviceContexts: PendingDeviceSelection[] = [];
  /** The end time offered when it is switched on again. */
  private defaultSetDate?: ClockTime;

  private wizard: WizardRun = { creation: new RepeatableCreation(this.table) };
  private readonly saves = new AsyncQueue();
  private lastDrop?: ReorderEvent;

  constructor() {
    super(inject(AppSessionService).residentialSchedules, inject(ResidentialScheduleApi));
  }

  // The schedule being edited. It is a copy: its row shows only what is saved, and a reload leaves it alone.

  get editingSchedule(): ResidentialSchedule | undefined {
    return this.edited();
  }

  set editingSchedule(schedule: ResidentialSchedule | undefined) {
    this.edited.set(schedule && liveRecord({ ...schedule }));
  }

  get startTimeContext(): ScheduleTimeContext | undefined {
    return this.start();
  }

  get endTimeContext(): ScheduleTimeContext | undefined {
    return this.end();
  }

  /** Finds the schedule of a page's address, loading the schedules if need be. */
  async findSchedule(id: number | undefined): Promise<ResidentialSchedule | undefined> {
    // After the running saves, or an edit would undo them.
    await this.saves.add(async () => this.table.has(id) || this.session.loadResidentialSchedules());
    return this.table.get(id);
  }

  /** Without a schedule it goes back to the tab. */
  startEditing(schedule: ResidentialSchedule | undefined): void {
    this.editingSchedule = schedule;
    if (schedule) this.setTimeContexts();
    else void this.navigation.navigateBack(SCHEDULES_TAB);
  }

  /** Brings the schedules of the chosen residence, after the running saves: what was just saved must not look undone. */
  loadSchedules(): Promise<unknown> {
    return this.saves.add(() => this.session.loadResidentialSchedules());
  }

  /** When the cloud doesn't answer, what is known has to do. */
  async refreshSchedules(): Promise<void> {
    await this.loadSchedules().catch((error) => logger.warn('could not load the schedules: ', error));
  }

  returnTemplateSchedule(): ResidentialSchedule {
    return liveRecord(
      new ResidentialSchedule({
        name: null,
        disabled: false,
        timeType: ScheduleTimeType.absolute,
        month: 255,
        date: 255,
        ...now(),
        dayOfWeek: Array(7).fill(false),
        endTime: null,
        residenceId: this.session.residenceId ?? -1,
      }),
    );
  }

  async bootstrapNewSchedule(): Promise<void> {
    this.wizard = { creation: new RepeatableCreation(this.table) };
    this.editingSchedule = this.returnTemplateSchedule();
  }

  reset(): void {
    this.editingSchedule = undefined;
    this.addingDeviceContexts = [];
  }

  /** An end time that is switched off counts as none, and stays as it is until it is ticked anew. */
  get hasEndTime(): boolean {
    const endTime = this.editingSchedule?.endTime;
    return !!endTime && !endTime.disabled;
  }

  set hasEndTime(flag: boolean) {
    const schedule = this.editingSchedule;
    if (!schedule) return;
    const endTime = { timeType: ScheduleTimeType.absolute, ...(this.defaultSetDate ?? now()) };
    schedule.endTime = flag ? endTime : null;
    this.end.set(flag ? new ScheduleTimeContext(ScheduleTimeBoundary.end, endTime) : undefined);
  }

  /** Remembers a clock time at which the schedule ends, in case the end is switched off and on again. */
  syncDefaultSetDate(): void {
    const end = this.endTimeContext;
    this.defaultSetDate = end?.timeType === ScheduleTimeType.absolute ? (end.toScheduleTime() as ClockTime) : undefined;
  }

  clearDefaultSetDate(): void {
    this.defaultSetDate = undefined;
  }

  setTimeContexts(): void {
    this.editingSchedule ??= this.returnTemplateSchedule();
    const schedule = this.editingSchedule;
    this.start.set(new ScheduleTimeContext(ScheduleTimeBoundary.start, schedule));
    this.end.set(this.hasEndTime ? new ScheduleTimeContext(ScheduleTimeBoundary.end, schedule.endTime!) : undefined);
    this.opened = this.addTimeContexts({ ...schedule });
  }

  /** Writes the edited times into the record. */
  addTimeContexts(schedule: ResidentialSchedule): ResidentialSchedule {
    Object.assign(schedule, this.startTimeContext?.toScheduleTime());
    if (this.hasEndTime) schedule.endTime = (this.endTimeContext?.toScheduleTime() as ScheduleTime) ?? schedule.endTime;
    return schedule;
  }

  selectWeekday(index: number, isOn: boolean, event?: Event): void {
    event?.preventDefault();
    event?.stopImmediatePropagation();
    const schedule = this.editingSchedule;
    if (!schedule) return;
    schedule.dayOfWeek = toWeekdays(schedule.dayOfWeek).map((day, position) => (position === index ? !isOn : day));
  }

  // Choosing devices

  /** The choices by the name of their room. */
  get roomStructure(): ReadonlyMap<string, PendingDeviceSelection[]> {
    return this.groups();
  }

  clearScheduleRoomStructure(): void {
    this.groups.set(new Map());
  }

  createScheduleRoomStructure(devices: readonly IotSwitch[]): void {
    const groups = new Map<string, PendingDeviceSelection[]>();
    for (const device of devices) {
      const room = this.session.residentialRooms.get(device.residentialRoomId);
      const group = room?.name ?? AVAILABLE_DEVICES_GROUP;
      groups.set(group, [...(groups.get(group) ?? []), this.selectionOf(device)]);
    }
    this.groups.set(groups);
  }

  getFlattenedDeviceContexts(selectedOnly = false): PendingDeviceSelection[] {
    return [...this.groups().values()].flat().filter(({ isSelected }) => isSelected || !selectedOnly);
  }

  /** A copy of the action's device in the state that the action gives it. */
  getScheduledSwitchFromAction(action: ResidentialAction): IotSwitch | undefined {
    const device = this.session.iotSwitches.find(({ id }) => actionTargetsDevice(action, id));
    return device && dressDevice(device, action);
  }

  convertDeviceContextToSavableAction(selection: PendingDeviceSelection): ResidentialAction {
    return selectionToAction(selection, { residentialScheduleId: this.editingSchedule?.id });
  }

  // Saving

  /**
   * Saves the schedule as it is at this moment, whatever happens to the editing state meanwhile. A failure is shown to
   * the person and gives nothing; call it again then: nothing is made twice.
   */
  async updateSchedule(): Promise<ResidentialSchedule | undefined> {
    const { editingSchedule: edited, opened, wizard } = this;
    if (!edited) return undefined;
    const schedule = { ...this.addTimeContexts(edited) };
    const actions = this.addingDeviceContexts.map((selection) => this.convertDeviceContextToSavableAction(selection));
    const save = () =>
      schedule.id ? this.saveExisting(schedule, opened) : this.saveNew(schedule, actions, edited, wizard);
    let saved: ResidentialSchedule | undefined;
    await this.notices.watchSave(this.saves.add(save).then((reply) => (saved = reply)));
    return saved;
  }

  /** Whether the schedule and its actions are in the cloud. */
  async saveNewSchedule(): Promise<boolean> {
    if (!(await this.updateSchedule())) return false;
    const alert = await this.dialogs.tell({ header: 'SCHEDULE_CREATION_SUCCESSFUL', buttons: [] });
    setTimeout(() => void alert.dismiss(), 1500);
    return true;
  }

  /** Gives a schedule exactly the actions of these selections. */
  updateManyDevicesForSchedule(
    selections: readonly PendingDeviceSelection[],
    scheduleId: number,
  ): Promise<ResidentialAction[]> {
    const actions = selections.map((selection) => selectionToAction(selection, { residentialScheduleId: scheduleId }));
    return this.replaceActions(scheduleId, actions);
  }

  // The list of schedules

  /** Those of the chosen residence in the person's order; those that were never put in order come last. */
  get sortedSchedules(): ResidentialSchedule[] {
    const place = ({ position }: ResidentialSchedule) => position ?? Infinity;
    return this.table.values().sort((a, b) => (place(a) === place(b) ? 0 : place(a) - place(b)));
  }

  /** Starts bringing every schedule's actions up to date. */
  async setSortedSchedules(): Promise<void> {
    this.table.forEach(({ id }) => {
      const load = this.table.receive(
        () => cloudCall(this.scheduleApi.getResidentialActions(id), 30000),
        (residentialActions) => this.table.has(id) && this.table.upsertByKey(id, { residentialActions }),
      );
      load.catch((error) => logger.warn(`could not load the actions of schedule ${id}: `, error));
    });
  }

  /** Takes the order on screen. A newer drop ends the writing of an older one. After a failure the cloud's order shows. */
  async reorder(drop: ReorderEvent & Partial<Event>): Promise<void> {
    drop.stopPropagation?.();
    const shown = this.sortedSchedules;
    const store = async (order: ResidentialSchedule[]) => {
      if (order.every((schedule, place) => schedule === shown[place])) return;
      this.lastDrop = drop;
      // Their writes leave one after the other, and a load in between still brings the former places.
      const previews = order.map(({ id }, position) => this.changes.preview('ResidentialSchedule', id, { position }));
      let failure: Error | undefined;
      await mapAsync(order, async ({ id }, position) => {
        if (this.lastDrop !== drop) return;
        await cloudCall(this.scheduleApi.patchAttributes(id, { position }), 30000).catch((error: Error) => {
          logger.warn(`could not store the place of schedule ${id}: `, error);
          failure = error;
        });
      });
      previews.forEach((end) => end());
      if (!failure || this.lastDrop !== drop) return;
      await this.refreshSchedules();
      throw failure;
    };
    await commitReorderEvent(drop, shown, (order) => this.notices.watchSave(store(order)));
  }

  /** Resolves with whether it is switched off now. */
  async toggleScheduleStatus(schedule: ResidentialSchedule, isOn: boolean): Promise<boolean> {
    return (await this.patch(schedule.id, { disabled: !isOn })).disabled;
  }

  async deleteSchedule(): Promise<void> {
    const id = this.editingSchedule?.id;
    if (!id) return;
    if (!(await this.notices.confirmDeletion('DELETE_SCHEDULE', 'DELETE_SCHEDULE_WARNING'))) {
      logger.debug('User canceled deletion.');
      return;
    }
    await deleteAndMakeSure(this.scheduleApi.deleteById(id), () => this.scheduleApi.findById(id), 30000);
    this.table.removeWithFocusCheck(id);
    await this.navigation.navigateBack(SCHEDULES_TAB);
  }

  private selectionOf(device: IotSwitch): PendingDeviceSelection {
    const action = this.selectedIds.includes(device.id)
      ? this.editingSchedule?.residentialActions?.find((candidate) => actionTargetsDevice(candidate, device.id))
      : undefined;
    const selection = new PendingDeviceSelection(action ? dressDevice(device, action) : { ...device });
    if (action) {
      selection.isSelected = true;
    } else {
      selection.isOn = true;
      selection.brightness = 100;
    }
    return selection;
  }

  private async saveNew(
    schedule: ResidentialSchedule,
    actions: ResidentialAction[],
    edited: ResidentialSchedule,
    wizard: WizardRun,
  ): Promise<ResidentialSchedule> {
    // Whoever has gone back to the first step since one was made makes another one, or corrects it under its name.
    if (wizard.made && wizard.made.edited !== edited && wizard.made.name !== schedule.name) {
      wizard.creation = new RepeatableCreation(this.table);
      wizard.made = undefined;
    }
    const { residenceId: home } = schedule;
    const saved = await wizard.creation.save(schedule.name, {
      create: async () => accepted(await cloudCall(this.residenceApi.createResidentialSchedules(home, schedule))),
      update: async (id) => accepted(await cloudCall(this.scheduleApi.patchAttributes(id, schedule))),
      list: () => cloudCall(this.residenceApi.getResidentialSchedules(home, { include: ['residentialActions'] })),
    });
    if (home === this.session.residenceId) this.table.upsert(saved);
    const made = { edited, name: schedule.name };
    if (wizard.made) wizard.made = made; // corrected, whatever becomes of its actions
    await this.replaceActions(saved.id, actions);
    wizard.made = made;
    return saved;
  }

  private replaceActions(scheduleId: number, actions: ResidentialAction[]): Promise<ResidentialAction[]> {
    return replaceActions(this.session, { api: this.scheduleApi, table: this.table }, scheduleId, actions);
  }

  /** Sends what differs from the schedule as it was opened: the rest may be somebody else's newer choice. */
  private async saveExisting(
    schedule: ResidentialSchedule,
    opened: Partial<ResidentialSchedule>,
  ): Promise<ResidentialSchedule> {
    const edits = editsOf(schedule, opened);
    const saved = accepted(await cloudCall(this.scheduleApi.patchAttributes(schedule.id, edits), 30000));
    Object.assign(opened, edits);
    // By their ids: an action that somebody has removed meanwhile stays away.
    await mapAsync((this.table.get(schedule.id) ?? schedule).residentialActions, ({ id, ...action }) =>
      cloudCall(this.actionApi.patchAttributes(id!, action), 30000).catch((error) =>
        logger.warn('updateSchedule(): error: ', error),
      ),
    );
    return saved;
  }
}

/** The start is one choice: a new hour must not meet the minutes that somebody else has chosen. */
const startMembers: (keyof ResidentialSchedule)[] = ['timeType', 'hour', 'minute'];

function editsOf(schedule: ResidentialSchedule, opened: Partial<ResidentialSchedule>): Partial<ResidentialSchedule> {
  const isEdited = (name: keyof ResidentialSchedule) => !isSameValue(schedule[name], opened[name]);
  const names = Object.keys(schedule) as (keyof ResidentialSchedule)[];
  const edited = names.filter((name) => (startMembers.includes(name) ? startMembers.some(isEdited) : isEdited(name)));
  return Object.fromEntries(edited.map((name) => [name, schedule[name]]));
}

/** The cloud may answer a refusal as if it were a record. */
function accepted(reply: ResidentialSchedule & { message?: string }): ResidentialSchedule {
  if (reply.message) throw refusal(reply.message);
  return reply;
}
