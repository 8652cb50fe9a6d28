import { inject, Injectable, signal } from '@angular/core';
import { tap } from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { ResidentialActivity } from '../../cloud/models/residential-activity';
import { ResidenceApi, ResidentialActivityApi } from '../../cloud/services';
import { ModelManagerBase } from '../../core/records/model-manager-base';
import { RepeatableCreation } from '../../core/records/repeatable-creation';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { mapAsync } from '../../core/util/async';
import { statusOf } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { SerializedEntry } from '../../core/util/serialization';
import { lookUp } from '../../core/util/timed-request';
import { parseIntSafe } from '../../core/util/values';
import { toggle } from '../../devices/models/on-off-state';
import { PendingDeviceSelection } from '../../devices/models/pending-device-selection';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { actionTarget, copyAction, deviceToAction, selectionToAction } from '../models/actions';
import { ActivityIconName } from '../models/activity-icon-name';
import { AutomationDialogsService } from './automation-dialogs.service';
import { AutomationRuns } from './automation-runs';
import { replaceActions } from './replace-actions';

const logger = getLoggerForName('ActivityManagerService');

/** An activity in the making. */
export type PendingActivity = Partial<Omit<ResidentialActivity, 'id'>>;

/** Creates, changes, runs and deletes activities, and holds what the pages that compose one have chosen so far. */
@Injectable({ providedIn: 'root' })
export class ActivityManagerService extends ModelManagerBase<ResidentialActivity> {
  protected readonly logger = logger;
  private readonly session = inject(AppSessionService);
  private readonly activityApi = inject(ResidentialActivityApi);
  private readonly residenceApi = inject(ResidenceApi);
  private readonly switches = inject(IotSwitchManagerService);
  private readonly notices = inject(AutomationDialogsService);

  readonly hasSeenHomeAwayIntroPrefixKey = 'hasSeenHomeAwayIntro$';
  private readonly homeAwayIntros = inject(NativeStorageService)
    .serializationContext.createSubContext(this.hasSeenHomeAwayIntroPrefixKey)
    .createTransformMap();

  /** Which devices are ticked in the page that composes something. */
  readonly iotSwitchSelectionMap = new Map<number, boolean>();
  private readonly chosenDevices = signal<IotSwitch[]>([]);
  /** The room for whose new scene they are chosen; none for a new activity. */
  sceneRoomId?: number;
  private readonly chosenForActions = signal<IotSwitch[]>([]);
  private readonly pendingRecord = signal<PendingActivity>(
    liveRecord<PendingActivity>({
      customIcon: '',
      isAlexaDiscoverable: false,
      isButtonActivity: false,
      nestActivityId: 0,
      onAwayId: 0,
      onHomeId: 0,
      position: 0,
      residenceId: 0,
      residentialActions: [],
      name: '',
    }),
  );

  private readonly runs = new AutomationRuns({
    execute: (id) =>
      this.activityApi.execute(id).pipe(tap((reply) => logger.debug('executeActivity Result : ', reply))),
    reload: (id) => this.session.loadResidentialActivityById(id),
    tell: (run, name) => this.notices.tellRun(run, name, 'YOUR_ACTIVITY'),
  });
  private creation = new RepeatableCreation(this.table);
  /** For activities that had gone from the cloud, by their former id. */
  private readonly recreations = new Map<number, RepeatableCreation<ResidentialActivity>>();

  constructor() {
    super(inject(AppSessionService).residentialActivities, inject(ResidentialActivityApi));
  }

  // The activity in focus

  get targetActivity(): ResidentialActivity | undefined {
    return this.target;
  }

  set targetActivity(activity: ResidentialActivity | undefined) {
    this.target = activity;
  }

  get targetActivityId(): number | undefined {
    return this.target?.id;
  }

  // Activities in the cloud

  /** For a page by its address. */
  openActivity(id: number): Promise<ResidentialActivity> {
    return this.session.chooseResidenceOf(() => this.session.loadResidentialActivityById(id, true));
  }

  executeActivity(activityId: number, name?: string): Promise<void> {
    return this.runs.run(activityId, name);
  }

  /** Creates the composed activity with the chosen devices. After a failure call it again: nothing is made twice. */
  async saveActivity(): Promise<void> {
    const actions = this.chosenDevices().map(deviceToAction);
    const activity = await this.saveOnce(this.creation, { ...this.pendingResidentialActivity });
    await this.replaceActivityActions(activity.id, actions);
  }

  /** What an earlier save has made no longer counts. */
  startNewActivity(): void {
    this.creation = new RepeatableCreation(this.table);
  }

  /** Unlike `patch` this shows the change once the cloud has it. */
  async patchResidentialActivity(id: number, attributes: Partial<ResidentialActivity>): Promise<ResidentialActivity> {
    logger.debug(`patchResidentialActivity ${id} attrs: `, attributes);
    const reply = await cloudCall(this.activityApi.patchAttributes(id, attributes));
    logger.debug('patch result: ', reply);
    return this.table.get(id) ?? this.table.upsert(reply);
  }

  override publishBy(
    activity: ResidentialActivity,
    names: readonly (keyof ResidentialActivity)[],
  ): Promise<ResidentialActivity> {
    return this.patchResidentialActivity(
      activity.id,
      Object.fromEntries(names.map((name) => [name, activity[name]])) as Partial<ResidentialActivity>,
    );
  }

  /** Makes a button's activity an ordinary one. When the cloud no longer has it, it is created anew with its actions. */
  async patchOrCreateResidentialActivity(activity: ResidentialActivity): Promise<ResidentialActivity> {
    const regular = { ...activity, isButtonActivity: false };
    try {
      return await this.patchResidentialActivity(activity.id, regular);
    } catch (error) {
      if (statusOf(error) !== 404) throw error;
      logger.debug('the activity has gone, creating it anew: ', error);
    }
    const { id: formerId, residentialActions, ...attributes } = regular;
    const creation = this.recreations.get(formerId) ?? new RepeatableCreation(this.table);
    this.recreations.set(formerId, creation);
    const created = await this.saveOnce(creation, attributes);
    await this.replaceActivityActions(created.id, (residentialActions ?? []).map(copyAction));
    this.recreations.delete(formerId);
    return created;
  }

  async promptDeleteActivityAlertDialog(activityId: number): Promise<boolean> {
    const isConfirmed = await this.notices.confirmDeletion('ACTIVITY_DELETE_PROMPT_TITLE', 'ACTIVITY_DELETE_PROMPT');
    if (isConfirmed) await this.deleteResidentialActivityById(activityId);
    return isConfirmed;
  }

  async deleteResidentialActivityById(activityId: number): Promise<void> {
    await deleteAndMakeSure(this.residenceApi.destroyByIdResidentialActivities(this.homeId, activityId), () =>
      this.activityApi.findById(activityId),
    );
    this.table.removeWithFocusCheck(activityId);
    this.table.setDefaultFocusToHead();
  }

  /** The table may then hold activities of several residences. */
  async getActivitiesByResidenceId(residenceId: number): Promise<ResidentialActivity[]> {
    return this.table.receive(
      () => cloudCall(this.residenceApi.getResidentialActivities(residenceId)),
      (activities) => this.table.upsertMany(activities),
    );
  }

  // Their actions

  /** Gives an activity exactly the actions of these selections. */
  updateManyDevicesForActivity(
    selections: readonly PendingDeviceSelection[],
    activityId: number | string,
  ): Promise<ResidentialAction[]> {
    const id = Number(activityId);
    return this.replaceActivityActions(
      id,
      selections.map((selection) => this.convertDeviceContextToSavableAction(selection, id)),
    );
  }

  replaceActivityActions(activityId: number, actions: ResidentialAction[]): Promise<ResidentialAction[]> {
    return replaceActions(this.session, { api: this.activityApi, table: this.table }, activityId, actions);
  }

  /** Adds the pending devices to an activity. Those that an interrupted save has added already are left out. */
  async saveAddDeviceActivity(activityId: number): Promise<void> {
    const present = await lookUp(() => cloudCall(this.activityApi.getResidentialActions(activityId)));
    const isPresent = (action: ResidentialAction) =>
      present.some(
        (other) =>
          other.targetModelName === action.targetModelName &&
          other.targetModelId === action.targetModelId &&
          other.targetValue === action.targetValue,
      );
    const missing = this.chosenForActions()
      .map(deviceToAction)
      .filter((action) => !isPresent(action));
    await mapAsync(missing, (action) =>
      cloudCall(this.activityApi.createResidentialActions(activityId, action), 30000),
    );
  }

  convertDeviceContextToSavableAction(
    selection: PendingDeviceSelection,
    activityId?: number | string | null,
    sceneId?: number | string | null,
  ): ResidentialAction {
    return selectionToAction(selection, {
      residentialActivityId: parseIntSafe(activityId) || null,
      residentialSceneId: parseIntSafe(sceneId) || null,
    });
  }

  /** What the actions target, in the state that each gives it. What the home no longer has is left out. */
  getActionTargets(actions: readonly ResidentialAction[] = []): Partial<IotSwitch>[] {
    const { iotSwitches, residentialRooms } = this.session;
    return actions.flatMap(
      (action) => actionTarget(action, iotSwitches, residentialRooms) ?? [],
    ) as Partial<IotSwitch>[];
  }

  // Look-ups

  /** Those of the chosen residence that people made. */
  get nonButtonActivities(): ResidentialActivity[] {
    return this.table.filter(({ isButtonActivity }) => !isButtonActivity);
  }

  get sortedNonButtonActivities(): ResidentialActivity[] {
    return this.nonButtonActivities.sort((a, b) => (a.position ?? 0) - (b.position ?? 0));
  }

  getActivityCustomIcon(activity?: Partial<ResidentialActivity> | null): string {
    return activity?.customIcon || ActivityIconName.ALL_ON;
  }

  // Whether the introduction to Home and Away was seen, residence by residence

  getHasSeenHomeAwayIntroTransformById(residenceId: number): SerializedEntry<boolean | undefined> {
    return this.homeAwayIntros.findOrCreate<boolean>(String(residenceId));
  }

  upsertHasSeenHomeAwayIntroBoolean(residenceId: number, hasSeen: boolean): Promise<void> {
    return this.getHasSeenHomeAwayIntroTransformById(residenceId).save(hasSeen);
  }

  // Composing a new activity or scene. The devices are copies in the state that the action shall give them.

  get pendingResidentialActivity(): PendingActivity {
    return this.pendingRecord();
  }

  get pendingResidentialActivityIcon(): string {
    return this.pendingResidentialActivity.customIcon ?? '';
  }

  set pendingResidentialActivityIcon(icon: string) {
    this.pendingResidentialActivity.customIcon = icon;
  }

  set pendingResidentialActivityName(name: string) {
    this.pendingResidentialActivity.name = name;
  }

  get mPendingResidentialActivityDevices(): IotSwitch[] {
    return this.chosenDevices();
  }

  set mPendingResidentialActivityDevices(devices: IotSwitch[]) {
    this.chosenDevices.set(devices);
  }

  /** Whether devices are chosen for a new scene of this room; without a room, for a new activity. */
  hasDevicesFor(roomId?: number): boolean {
    return this.sceneRoomId === roomId && this.chosenDevices().length > 0;
  }

  /** Follows the device's entry in the selection map; gives the number of chosen devices. */
  async onPendingActivitySelectionChange(deviceId: number, device = this.switches.target): Promise<number> {
    this.chosenDevices.update((devices) => this.follow(deviceId, device, devices));
    return this.chosenDevices().length;
  }

  // Adding devices to an activity, or choosing a button's lights

  get pendingActivityActions(): IotSwitch[] {
    return this.chosenForActions();
  }

  setUpdatedActivityActions(devices: IotSwitch[]): void {
    this.chosenForActions.set(devices);
  }

  async iotSwitchActionSelection(device: IotSwitch): Promise<IotSwitch[]> {
    this.chosenForActions.update((devices) => this.follow(device.id, device, devices));
    return this.chosenForActions();
  }

  async iotSwitchActionToggle(device: IotSwitch): Promise<IotSwitch> {
    logger.debug('iotSwitchActionToggle Passed iotSwitch : ', device);
    device.power = toggle(device.power);
    if (this.switches.isDimmer(device.canSetLevel, device.model) && (device.brightness ?? 0) <= 0) {
      device.brightness = device.maxLevel;
    }
    await this.iotSwitchActionSelection(device);
    return device;
  }

  async iotSwitchActionUpdateBrightness(device: IotSwitch, level: number): Promise<void> {
    const isChosen = !!level && level !== device.brightness;
    device.brightness = level;
    if (!isChosen) return;
    this.iotSwitchSelectionMap.set(device.id, true);
    await this.iotSwitchActionSelection(device);
  }

  // Forgetting what was composed

  clearIotSwitchSelectionMap(): void {
    this.iotSwitchSelectionMap.clear();
  }

  clearPendingResidentialActivityDevices(): void {
    this.sceneRoomId = undefined;
    this.chosenDevices.set([]);
  }

  clearPendingActivityIotSwitchActions(): void {
    this.chosenForActions.set([]);
  }

  clearPendingActivityActions(): void {
    this.clearIotSwitchSelectionMap();
    this.clearPendingActivityIotSwitchActions();
    this.session.residentialActions.clear();
  }

  clearResidentialActivitySetupData(): void {
    this.clearPendingActivityActions();
    this.clearPendingResidentialActivityDevices();
    this.pendingRecord.set(liveRecord({}));
  }

  private get homeId(): number {
    return (this.session.preferredResidenceId ?? this.session.residenceId)!;
  }

  private async create(attributes: PendingActivity): Promise<ResidentialActivity> {
    const reply = await cloudCall(this.residenceApi.createResidentialActivities(this.homeId, { ...attributes }));
    logger.debug('createResidentialActivities result: ', reply);
    return this.table.upsertFocus(reply);
  }

  private saveOnce(
    creation: RepeatableCreation<ResidentialActivity>,
    attributes: PendingActivity,
  ): Promise<ResidentialActivity> {
    return creation.save(attributes.name ?? null, {
      create: () => this.create(attributes),
      update: async (id) => (this.target = await this.patchResidentialActivity(id, { ...attributes })),
      list: () =>
        cloudCall(this.residenceApi.getResidentialActivities(this.homeId, { include: ['residentialActions'] })),
    });
  }

  /** The devices with or without this one, as its tick says. */
  private follow(deviceId: number, device: IotSwitch | undefined, devices: IotSwitch[]): IotSwitch[] {
    const isListed = devices.some(({ id }) => id === deviceId);
    if (!this.iotSwitchSelectionMap.get(deviceId)) return devices.filter(({ id }) => id !== deviceId);
    return isListed || !device ? devices : [...devices, device];
  }
}
