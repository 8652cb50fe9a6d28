import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Observable } from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import { ResidenceApi } from '../../cloud/services';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { regardless } from '../../core/util/async';
import { isRefusal } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { Semver } from '../../core/util/semver';
import { isGen2Model, isTwoWireModel } from '../../devices/models/device-models';
import { IotBridgeManagerService } from '../../devices/services/iot-bridge-manager.service';
import { IotMmaManagerService } from '../../devices/services/iot-mma-manager.service';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { FirmwareUpdateContext, FirmwareUpdateModelSchema, updateContextId } from '../models/firmware-update';

const logger = getLoggerForName('SystemFirmwareUpdateService');

/** The time that people are told to allow. */
const UPDATE_LIMIT_MS = 10 * 60_000;
const PARALLEL_REQUESTS = 6;

interface DeviceRecord {
  id: number | string;
}

interface DeviceSource {
  schema: FirmwareUpdateModelSchema<DeviceRecord>;
  fetch(home: number): Observable<DeviceRecord[]>;
}

interface FirmwareForceCheckRecord {
  valid: boolean;
  timestamp: number;
}

interface StartedUpdate {
  version: string;
  /** The device has said that it is updating, so its silence means that it has stopped. */
  wasReported: boolean;
  limit: ReturnType<typeof setTimeout>;
}

/** Makes every request, a few at a time and whatever becomes of the others. Gives the failures. */
async function requestAll(requests: (() => Promise<unknown>)[]): Promise<unknown[]> {
  const failures: unknown[] = [];
  const waiting = requests.values();
  const work = async () => {
    for (const request of waiting) await request().catch((error) => failures.push(error));
  };
  await Promise.all(Array.from({ length: PARALLEL_REQUESTS }, work));
  return failures;
}

/** Knows which devices of the chosen residence have newer firmware waiting, and has the cloud install it. */
@Injectable({ providedIn: 'root' })
export class SystemFirmwareUpdateService {
  private readonly session = inject(AppSessionService);
  private readonly residenceApi = inject(ResidenceApi);
  private readonly sources: DeviceSource[] = [
    { schema: inject(IotSwitchManagerService), fetch: (home) => this.residenceApi.getIotSwitches(home) },
    { schema: inject(IotBridgeManagerService), fetch: (home) => this.residenceApi.getIotBridges(home) },
    { schema: inject(IotMmaManagerService), fetch: (home) => this.residenceApi.getIotMmas(home) },
    { schema: inject(LoadCenterManagerService), fetch: (home) => this.residenceApi.getResidentialBreakerPanels(home) },
  ];
  private readonly checkRecords = inject(NativeStorageService)
    .serializationContext.createSubContext('firmwareUpdateLastCheck$')
    .createTransformMap();

  /** Whose devices are meant now. */
  private readonly owner = computed(() => `${this.session.personId}/${this.session.residenceId}`);
  private readonly list = signal({ owner: '', contexts: [] as FirmwareUpdateContext[] });
  private readonly contexts = computed(() => (this.list().owner === this.owner() ? this.list().contexts : []));
  private readonly updatable = computed(() =>
    this.contexts().filter((context) => context.isConnected && context.updateAvailable),
  );
  /** By the id of the context. */
  private readonly started = signal<ReadonlyMap<string, StartedUpdate>>(new Map());
  /** Whose devices a page has loaded into the session's tables. */
  private loadedOwner?: string;
  private readonly loadedIds = computed(() =>
    this.sources.flatMap(({ schema }) => schema.getAllHardbModels().map(({ id }) => id)).join(),
  );
  /** Whose list stands, or is being made. */
  private requestedOwner?: string;
  /** Of which devices it was made last. */
  private listedIds?: string;
  private newestList: Promise<FirmwareUpdateContext[]> = Promise.resolve([]);

  constructor() {
    const reload = () =>
      void this.loadUpdatableDevices().catch((error) => logger.fatal('loadUpdatableDevices()', error));
    this.session.onResidenceComponents.pipe(takeUntilDestroyed()).subscribe(reload);
    // Devices come and go while the app runs.
    effect(() => {
      const isNew = this.loadedIds() !== this.listedIds;
      untracked(() => isNew && this.loadedOwner === this.owner() && reload());
    });
    effect(() => this.followUpdates());
  }

  // The lists

  get updatableDeviceList(): FirmwareUpdateContext[] {
    return this.updatable();
  }

  get devicesWithAutoUpdates(): FirmwareUpdateContext[] {
    return this.updatableDeviceList.filter((context) => context.isCloudOtaEnabled);
  }

  get devicesWithManualUpdates(): FirmwareUpdateContext[] {
    return this.updatableDeviceList.filter((context) => !context.isCloudOtaEnabled);
  }

  /** The updatable devices and those in the middle of an update, which may be offline or have no offer meanwhile. */
  get unfinishedDeviceList(): FirmwareUpdateContext[] {
    return this.contexts().filter(
      (context) =>
        this.isCurrentlyUpdating(context.id) ||
        (context.isConnected && (context.updateAvailable || this.isDeviceUpdateActiveForContext(context))),
    );
  }

  get areUpdatesKnown(): boolean {
    return this.list().owner === this.owner();
  }

  get updatableDeviceCount(): number {
    return this.updatableDeviceList.length;
  }

  get autoDeviceUpdateCount(): number {
    return this.devicesWithAutoUpdates.length;
  }

  get manualDeviceUpdateCount(): number {
    return this.devicesWithManualUpdates.length;
  }

  get hasUpdatableDevices(): boolean {
    return this.updatableDeviceCount > 0;
  }

  get hasAutoDeviceUpdates(): boolean {
    return this.autoDeviceUpdateCount > 0;
  }

  get hasManualDeviceUpdates(): boolean {
    return this.manualDeviceUpdateCount > 0;
  }

  /** Asks every manager again. A failure leaves the former list in place. */
  async loadUpdatableDevices(reloadFromCloud = false): Promise<void> {
    const owner = (this.loadedOwner = this.requestedOwner = this.owner());
    if (reloadFromCloud) await Promise.all(this.sources.map(({ schema }) => schema.loadAllHardbModels()));
    if (owner !== this.owner()) return;
    this.listedIds = this.loadedIds();
    await this.makeList(async ({ schema }) => schema.getAllHardbModels());
  }

  /** Makes the list of a residence whose devices no page has loaded. The session's tables stay as the pages need them. */
  async lookUpUpdatableDevices(home: number): Promise<void> {
    const owner = this.owner();
    if (owner === this.requestedOwner) return;
    this.requestedOwner = owner;
    try {
      await this.makeList((source) => cloudCall(source.fetch(home)));
    } catch (error) {
      logger.warn('could not look up the updates', error);
      if (owner === this.requestedOwner) this.requestedOwner = undefined;
    }
  }

  // Looking for new firmware

  get hasRunForceCheckForAllDevices(): boolean {
    return this.checkRecord.value?.valid === true;
  }

  get lastTimeAllDevicesForceChecked(): Date {
    return new Date(this.checkRecord.value?.timestamp ?? 0);
  }

  get timeElapsedSinceLastForceCheck(): number {
    return Date.now() - this.lastTimeAllDevicesForceChecked.getTime();
  }

  async loadStorageValues(): Promise<void> {
    await this.checkRecord.load();
  }

  /** Leaves out devices that are updating: the command would replace the one to install. Answers come later. */
  async forceCheckAllDevicesForUpdates(): Promise<void> {
    const { checkRecord } = this;
    const timestamp = Date.now();
    const checks = this.sources.flatMap(({ schema }) =>
      schema.getAllHardbModels().map((device) => async () => {
        const isStarted = this.isCurrentlyUpdating(updateContextId(schema.getHardbModelName(), device.id));
        if (!isStarted && !schema.hardbModelHasActiveUpdate(device)) await schema.forceHardbModelFirmwareCheck(device);
      }),
    );
    const failures = await requestAll(checks);
    if (failures.length) throw failures[0];
    await checkRecord.save({ valid: true, timestamp });
  }

  // Installing

  /** The device counts as updating from the call on, unless the start fails. */
  async triggerDeviceUpdateForContext(context: FirmwareUpdateContext): Promise<boolean> {
    const schema = this.schemaOf(context);
    if (!schema) {
      logger.warn('triggerDeviceUpdateForContext() no schema found for target context!');
      return false;
    }
    this.addToActivelyUpdatingDeviceSet(context);
    try {
      await schema.triggerHardbModelUpdate(context.device as DeviceRecord);
    } catch (error) {
      if (isRefusal(error) || !(await regardless(this.askWhetherUpdating(context, schema)))) {
        this.removeFromCurrentUpdatingList(context.id);
        throw error;
      }
    }
    return true;
  }

  /** Starts the automatic updates that aren't running yet, and goes on past a failure. */
  async triggerAllAutoUpdates(): Promise<{ startedCount: number; failures: unknown[] }> {
    const contexts = this.devicesWithAutoUpdates.filter((context) => !this.isUpdating(context));
    for (const context of contexts) this.addToActivelyUpdatingDeviceSet(context);
    const failures = await requestAll(contexts.map((context) => () => this.triggerDeviceUpdateForContext(context)));
    return { startedCount: contexts.length - failures.length, failures };
  }

  isUpdating(context: FirmwareUpdateContext): boolean {
    return this.isCurrentlyUpdating(context.id) || this.isDeviceUpdateActiveForContext(context);
  }

  /** This app has started its update, or has seen it begin. */
  isCurrentlyUpdating(contextId: string): boolean {
    return this.started().has(contextId);
  }

  /** The device itself says so. */
  isDeviceUpdateActiveForContext(context: FirmwareUpdateContext): boolean {
    return !!this.schemaOf(context)?.hardbModelHasActiveUpdate(context.device as DeviceRecord);
  }

  addToActivelyUpdatingDeviceSet({ id, updateVersion }: FirmwareUpdateContext): void {
    if (this.isCurrentlyUpdating(id)) return;
    const limit = setTimeout(() => this.removeFromCurrentUpdatingList(id), UPDATE_LIMIT_MS);
    this.started.update((all) => new Map(all).set(id, { version: updateVersion, wasReported: false, limit }));
  }

  removeFromCurrentUpdatingList(contextId: string): void {
    clearTimeout(this.started().get(contextId)?.limit);
    this.started.update((all) => new Map([...all].filter(([id]) => id !== contextId)));
  }

  doesContextRequireUpdateInProgressAlert(context: FirmwareUpdateContext): boolean {
    return this.doesModelRequireUpdateInProgressAlert(context.getValue('device.model'));
  }

  doesModelRequireUpdateInProgressAlert(model: unknown): boolean {
    return isGen2Model(model) || isTwoWireModel(model);
  }

  /** A start without an answer may have happened. */
  private async askWhetherUpdating({ id }: FirmwareUpdateContext, schema: DeviceSource['schema']): Promise<boolean> {
    await schema.loadAllHardbModels();
    const device = schema
      .getAllHardbModels()
      .find((each) => updateContextId(schema.getHardbModelName(), each.id) === id);
    return !!device && schema.hardbModelHasActiveUpdate(device);
  }

  private get checkRecord() {
    return this.checkRecords.findOrCreate<FirmwareForceCheckRecord>(String(this.session.residenceId));
  }

  private schemaOf({ modelName }: FirmwareUpdateContext): DeviceSource['schema'] | undefined {
    return this.sources.find(({ schema }) => schema.getHardbModelName() === modelName)?.schema;
  }

  /** The list that was begun last wins, and those that it overtook end with it. */
  private async makeList(getDevices: (source: DeviceSource) => Promise<DeviceRecord[]>): Promise<void> {
    const owner = this.owner();
    const contextsOf = async (source: DeviceSource) =>
      Promise.all((await getDevices(source)).map((device) => source.schema.parseHardbModelUpdateContext(device)));
    const make = async (): Promise<FirmwareUpdateContext[]> => {
      const byId = new Map<string, FirmwareUpdateContext>();
      for (const context of (await Promise.all(this.sources.map(contextsOf))).flat()) {
        if (!byId.has(context.id)) byId.set(context.id, context);
      }
      if (this.newestList !== mine) return this.newestList;
      const contexts = [...byId.values()];
      logger.debug(`${contexts.length} devices listed: `, [...byId.keys()]);
      this.list.set({ owner, contexts });
      return contexts;
    };
    const mine = (this.newestList = make());
    await mine;
  }

  /** An update that was begun elsewhere, or whose start got no answer, also lasts through the device's restart. */
  private followUpdates(): void {
    for (const context of this.contexts()) {
      const isReported = this.isDeviceUpdateActiveForContext(context);
      if (isReported && context.isConnected && context.updateAvailable) {
        untracked(() => this.addToActivelyUpdatingDeviceSet(context));
      }
      const update = this.started().get(context.id);
      if (!update) continue;
      const hasGivenUp = update.wasReported && !isReported && context.isConnected;
      update.wasReported ||= isReported;
      if (hasGivenUp || Semver.gte(context.currentVersion, update.version)) {
        untracked(() => this.removeFromCurrentUpdatingList(context.id));
      }
    }
  }
}
