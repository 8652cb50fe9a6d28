/*
 * Fetches what belongs to a residence and sorts it into the session's tables. Loads of the chosen
 * home go through `loadOfHome`, which also has `catchUp` repeat them after a lost connection,
 * while loads by an id go through `receive` or `receiveOne` and merge into what is there. The
 * `cache` methods move nested records to their own tables before they store the outer row. The
 * lock tables are about one home at a time, kept in `locksHome`, and a reply is stored only if
 * that home is still the same. While `loadResidentialComponentModels` runs, `isSweepActive` lets
 * others wait for it instead of sending requests of their own.
 */
import { inject, signal } from '@angular/core';
import { catchError, firstValueFrom, map, Observable, ObservableInput, of, throwError, timeout } from 'rxjs';
import { AugustIntegration } from '../../cloud/models/august';
import { IotBridge } from '../../cloud/models/iot-bridge';
import { IotButton } from '../../cloud/models/iot-button';
import { IotMma } from '../../cloud/models/iot-mma';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { RecordClass } from '../../cloud/models/record-class';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { ResidentialActivity } from '../../cloud/models/residential-activity';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { ResidentialRoom } from '../../cloud/models/residential-room';
import { ResidentialScene } from '../../cloud/models/residential-scene';
import { ResidentialSchedule } from '../../cloud/models/residential-schedule';
import { SchlageAction, SchlageIntegration, SchlageLock } from '../../cloud/models/schlage';
import { VexaNotifier } from '../../cloud/models/vexa-notifier';
import {
  AugustIntegrationApi,
  IotButtonApi,
  IotSwitchApi,
  ResidenceApi,
  ResidentialActivityApi,
  ResidentialBreakerPanelApi,
  ResidentialSceneApi,
  SchlageIntegrationApi,
} from '../../cloud/services';
import { statusOf } from '../../core/util/errors';
import { AnyTable, PivotMapBase } from '../../core/util/pivot-map';
import { AppSessionStateEventType, sessionLogger as logger, SessionTables, TableLoadOptions } from './session-tables';

/**
 * The message of the error with which a load fails when no residence is chosen.
 */
export const AppSessionService_ERR_NO_RESIDENCE = 'AppSessionService_ERR_NO_RESIDENCE';

/**
 * A further service needs its tables in `lockTables` and its own clearing in `receiveLinks`, which
 * names each service.
 */
export type LockService = 'august' | 'schlage';

/** A relation to at most one record answers that record or a list. */
type OneOrList<T> = T | T[];

/**
 * Null gives an empty list, a single record a list of one, and a list stays as it is, because
 * `flat` opens just one level.
 */
const toList = <T>(answer: OneOrList<T> | null): T[] => [answer ?? []].flat() as T[];

/** Fills the tables with what belongs to a residence: rooms, devices, scenes, activities, schedules, panels, locks. */
export abstract class ResidenceComponentLoads extends SessionTables {
  protected readonly residenceApi = inject(ResidenceApi);
  private readonly iotSwitchApi = inject(IotSwitchApi);
  private readonly iotButtonApi = inject(IotButtonApi);
  private readonly activityApi = inject(ResidentialActivityApi);
  private readonly sceneApi = inject(ResidentialSceneApi);
  private readonly panelApi = inject(ResidentialBreakerPanelApi);
  private readonly augustIntegrationApi = inject(AugustIntegrationApi);
  private readonly schlageIntegrationApi = inject(SchlageIntegrationApi);

  /**
   * True from the start of `loadResidentialComponentModels` until it ends, whether or not it
   * succeeds.
   */
  private isSweepActive = false;
  /**
   * The tables are fields of the base class, which are set before the initializers of this class
   * run.
   */
  private readonly lockTables: Record<LockService, Record<'links' | 'locks' | 'actions', AnyTable>> = {
    august: { links: this.augustIntegrations, locks: this.augustLocks, actions: this.augustActions },
    schlage: { links: this.schlageIntegrations, locks: this.schlageLocks, actions: this.schlageActions },
  };
  /** For whom and which home the cloud last told each service's link. */
  private readonly knownLinks = signal<Partial<Record<LockService, { personId: number | null; home: number }>>>({});
  /** The home that the lock tables are about. */
  private locksHome?: number;

  /**
   * The home that the loads for the current residence and `isLinkedTo` go by. `loadOfHome` goes by
   * `residenceId` instead.
   */
  abstract get preferredResidenceId(): number | undefined;

  get isCommonResidentialComponentLoadActive(): boolean {
    return this.isSweepActive;
  }

  // Rooms

  loadResidentialRooms(): Promise<ResidentialRoom[]> {
    // The rooms are handed on as they came, since `loadOfHome` fills the table with them. Their
    // switches and scenes are stored on the way.
    return this.loadOfHome(ResidentialRoom, this.residentialRooms, (home) => this.receiveRooms(home, (rooms) => rooms));
  }

  /**
   * Merges the rooms into the table and leaves other rooms alone. The nested lists are cut off
   * because `receiveRooms` has already put them into their own tables.
   */
  loadResidentialRoomsByResidenceId(residenceId: number): Promise<ResidentialRoom[]> {
    return this.receiveRooms(residenceId, (rooms) =>
      this.residentialRooms.upsertMany(
        rooms.map(({ iotSwitches: _switches, residentialScenes: _scenes, ...room }) => room),
      ),
    );
  }

  /** The scenes that come with a room are all that it has. */
  takeScenes(rooms: readonly ResidentialRoom[]): void {
    for (const { id, residentialScenes: scenes } of rooms) {
      // A room that came without the list tells nothing about its scenes. An empty list does: all
      // scenes of the room go.
      if (!scenes) continue;
      const ids = new Set(scenes.map((scene) => scene.id));
      // If room 4 has the scenes 7 and 8 and the reply brings 8 and 9, then 7 is removed, 8
      // updated and 9 added. Scenes of other rooms aren't touched.
      const hasGone = (row: ResidentialScene) => row.residentialRoomId === id && !ids.has(row.id);
      this.residentialScenes.removeMany(this.residentialScenes.filter(hasGone));
      this.residentialScenes.upsertMany(scenes);
    }
  }

  // Devices

  loadIotSwitches(): Promise<IotSwitch[]> {
    // The buttons aren't sorted into their table here, as the devices don't pass through
    // `cacheResidentialIotSwitchInfo`. `loadResidentialIotSwitchesAndIotButtons` does that.
    return this.loadOfHome(IotSwitch, this.iotSwitches, (home) =>
      this.residenceApi.getIotSwitches(home, { include: ['iotButtons'] }),
    );
  }

  loadResidentialIotSwitchesAndIotButtons(): Promise<IotSwitch[]> {
    // The inner load caches each switch with its buttons and gives the rows, by which the outer
    // one then replaces the table.
    return this.loadOfHome(IotSwitch, this.iotSwitches, (home) => this.loadAllIotSwitchesByResidenceId(home), {
      focusFirst: true,
    });
  }

  loadAllIotSwitchesByResidenceId(residenceId: number): Promise<IotSwitch[]> {
    return this.receive(
      this.residenceApi.getIotSwitches(residenceId, { include: ['iotButtons'] }),
      (devices) => this.cacheAll(this.iotSwitches, devices, (device) => this.cacheResidentialIotSwitchInfo(device)),
      { home: residenceId, table: this.iotSwitches },
    );
  }

  loadIotSwitchInfoById(id: number, setFocus = false): Promise<IotSwitch> {
    return this.receiveOne(
      this.iotSwitchApi.findById(id, { include: ['iotButtons'] }),
      this.iotSwitches,
      (device) => this.cacheResidentialIotSwitchInfo(device),
      setFocus,
    );
  }

  loadIotButtonById(id: number, setFocus = false): Promise<IotButton> {
    return this.receiveOne(
      this.iotButtonApi.findById(id),
      this.iotButtons,
      (button) => this.iotButtons.upsert(button),
      setFocus,
    );
  }

  loadIotBridges(): Promise<IotBridge[]> {
    return this.loadOfHome(IotBridge, this.iotBridges, (home) => this.residenceApi.getIotBridges(home));
  }

  loadIotMmas(): Promise<IotMma[]> {
    return this.loadOfHome(IotMma, this.iotMmas, (home) => this.residenceApi.getIotMmas(home));
  }

  cacheResidentialIotSwitchInfo(device: IotSwitch): IotSwitch {
    // A missing record is logged and handed back instead of throwing, so that one gap in a list
    // doesn't stop `cacheAll` from storing the rest.
    if (!device) return skipMissing(device, 'switch');
    // The buttons come first, so they are in their table by the time the row of the switch
    // changes.
    this.iotButtons.upsertMany(device.iotButtons);
    return this.iotSwitches.upsert(device);
  }

  // Schedules, activities, scenes

  loadResidentialSchedules(): Promise<ResidentialSchedule[]> {
    return this.loadOfHome(ResidentialSchedule, this.residentialSchedules, (home) =>
      this.residenceApi.getResidentialSchedules(home, { include: ['residentialActions'] }),
    );
  }

  loadResidentialActivities(): Promise<ResidentialActivity[]> {
    return this.loadOfHome(ResidentialActivity, this.residentialActivities, (home) =>
      this.residenceApi.getResidentialActivities(home, { include: ['residentialActions'] }),
    );
  }

  loadActivitiesByResidenceId(residenceId: number): Promise<ResidentialActivity[]> {
    return this.receive(
      this.residenceApi.getResidentialActivities(residenceId, { include: ['residentialActions'] }),
      (activities) =>
        this.cacheAll(this.residentialActivities, activities, (activity) =>
          this.cacheResidentialActivityInfo(activity),
        ),
      { home: residenceId, table: this.residentialActivities },
    );
  }

  loadResidentialActivityById(id: number, setFocus = false): Promise<ResidentialActivity> {
    // Goes through `receiveAutomation`, so a 404 removes the row and still reaches the caller.
    return this.receiveAutomation(
      id,
      this.activityApi.findById(id, { include: ['residentialActions'] }),
      this.residentialActivities,
      (activity) => this.cacheResidentialActivityInfo(activity),
      setFocus,
    );
  }

  loadResidentialScenes(): Promise<ResidentialScene[]> {
    return this.loadOfHome(
      ResidentialScene,
      this.residentialScenes,
      (home) => this.loadAllResidentialScenesByResidenceId(home),
      { focusFirst: true },
    );
  }

  loadAllResidentialScenesByResidenceId(residenceId: number): Promise<ResidentialScene[]> {
    // The scenes are asked for by way of the rooms and joined into one list. Rooms with two
    // scenes, no list and one scene give three scenes.
    return this.receive(
      this.residenceApi
        .getResidentialRooms(residenceId, { include: ['residentialScenes'] })
        .pipe(map((rooms) => rooms.flatMap((room) => room.residentialScenes ?? []))),
      (scenes) => this.cacheAll(this.residentialScenes, scenes, (scene) => this.cacheResidentialSceneInfo(scene)),
      { home: residenceId, table: this.residentialScenes },
    );
  }

  loadResidentialSceneById(id: number, setFocus = false): Promise<ResidentialScene> {
    return this.receiveAutomation(
      id,
      this.sceneApi.findById(id, { include: ['residentialActions'] }),
      this.residentialScenes,
      (scene) => this.cacheResidentialSceneInfo(scene),
      setFocus,
    );
  }

  cacheResidentialActivityInfo(activity: ResidentialActivity): ResidentialActivity {
    if (!activity) return skipMissing(activity, 'activity');
    this.holdActions(activity.residentialActions);
    return this.residentialActivities.upsert(activity);
  }

  cacheResidentialSceneInfo(scene: ResidentialScene): ResidentialScene {
    if (!scene) return skipMissing(scene, 'scene');
    this.holdActions(scene.residentialActions);
    return this.residentialScenes.upsert(scene);
  }

  // Panels and breakers

  /** The old breakers stay until the new panels are there. */
  loadResidentialBreakerPanelsAndBreakers(): Promise<ResidentialBreakerPanel[]> {
    // `true` says that the reply names every panel of the home, so breakers of panels that it
    // lacks are removed too.
    return this.loadOfHome(
      ResidentialBreakerPanel,
      this.residentialBreakerPanels,
      (home) => this.receivePanels(home, true),
      { focusFirst: true },
    );
  }

  loadAllBreakerPanelsByResidenceId(residenceId: number): Promise<ResidentialBreakerPanel[]> {
    return this.receivePanels(residenceId);
  }

  /**
   * Being async, it turns the error of `required` into a rejection. The other loads for the
   * current residence do the same.
   */
  async loadAllBreakerPanelsForCurrentResidence(): Promise<ResidentialBreakerPanel[]> {
    return this.loadAllBreakerPanelsByResidenceId(required(this.preferredResidenceId));
  }

  /** A panel that the cloud no longer has leaves the tables as well. */
  async loadBreakerPanelInfoById(id: string, setFocus = false): Promise<ResidentialBreakerPanel> {
    // Runs only when the reply is there, so a panel that couldn't be loaded is never registered
    // for catching up.
    const cache = (panel: ResidentialBreakerPanel) => {
      // A panel's page may have been opened by its address, without a load of the home's panels.
      const reload = async () => this.residentialBreakerPanels.has(id) && this.loadBreakerPanelInfoById(id);
      // `catchUp` keeps one load for each table, so the panel opened last is the one whose
      // breakers are loaded again. The reload leaves out `setFocus`, and a panel that has left the
      // table meanwhile costs no request.
      this.catchUp.add(this.residentialBreakers, reload);
      return this.cacheResidentialBreakerPanelInfo(panel);
    };
    const request = this.panelApi.findById(id, { include: ['residentialBreakers'] });
    try {
      return await this.receiveOne(request, this.residentialBreakerPanels, cache, setFocus);
    } catch (error) {
      // Only a 404 proves that the panel has gone. After other failures the rows stay, and the
      // caller hears of the error in either case.
      if (statusOf(error) === 404) this.forgetPanel(id);
      throw error;
    }
  }

  loadBreakerPanelBaseModelById(id: string, setFocus = false): Promise<ResidentialBreakerPanel> {
    // Asks for the panel without its breakers and stores it directly, so the breakers in the table
    // stay as they are.
    return this.receiveOne(
      this.panelApi.findById(id),
      this.residentialBreakerPanels,
      (panel) => this.residentialBreakerPanels.upsert(panel),
      setFocus,
    );
  }

  /** The breakers that come with a panel replace those it had; only a panel that came without the list leaves them. */
  cacheResidentialBreakerPanelInfo(panel: ResidentialBreakerPanel): ResidentialBreakerPanel {
    if (!panel) return skipMissing(panel, 'panel');
    // The breakers go first: `takeBreakers` empties the list on the panel, and the row is stored
    // without a second copy of them.
    this.takeBreakers(panel);
    return this.residentialBreakerPanels.upsert(panel);
  }

  protected takeBreakers(panel: ResidentialBreakerPanel): void {
    // An empty list gets past this and removes all breakers of the panel.
    if (!panel.residentialBreakers) return;
    // Each breaker gets the id of its panel, by which the filter below and `receivePanels` tell
    // whose it is.
    const breakers = this.sanitizeLoadCenterBreakerUpdates(panel.residentialBreakers).map((breaker) => ({
      ...breaker,
      residentialBreakerPanelId: panel.id,
    }));
    logger.debug('caching breakers: ', breakers);
    const others = this.residentialBreakers.filter((breaker) => breaker.residentialBreakerPanelId !== panel.id);
    // One replacement, so the table is never seen without the panel's breakers. If p has b1 and b2
    // and q has c1, a reply for p with b2 and b3 leaves c1, b2 and b3.
    this.residentialBreakers.replaceRows([...others, ...breakers]);
    // Changes the object that was passed in. Give each panel object here only once: a second time
    // its list would count as empty and remove the breakers just stored.
    panel.residentialBreakers = [];
  }

  // Notifiers and locks

  loadResidenceVexaNotifiers(): Promise<VexaNotifier[]> {
    return this.loadOfHome(VexaNotifier, this.vexaNotifiers, (home) => this.loadVexaNotifiersByResidenceId(home), {
      focusFirst: true,
    });
  }

  loadVexaNotifiersByResidenceId(residenceId: number): Promise<VexaNotifier[]> {
    return this.receive(
      this.residenceApi.getVexaNotifiers(residenceId),
      (notifiers) =>
        this.cacheAll(this.vexaNotifiers, notifiers, (notifier) => this.cacheResidenceVexaNotifierInfo(notifier)),
      { home: residenceId, table: this.vexaNotifiers },
    );
  }

  cacheResidenceVexaNotifierInfo(notifier: VexaNotifier): VexaNotifier {
    return notifier ? this.vexaNotifiers.upsert(notifier) : skipMissing(notifier, 'notifier');
  }

  /** Whether the chosen home is linked to the service; nothing until the cloud has told. */
  isLinkedTo(service: LockService): boolean | undefined {
    const known = this.knownLinks()[service];
    // Both the home and the person must match. An answer for home 1 says nothing once home 2 is
    // chosen or somebody else has signed in.
    const isKnown = known && known.home === this.preferredResidenceId && known.personId === this.personId;
    return isKnown ? !this.lockTables[service].links.isEmpty() : undefined;
  }

  /** Drops a link with its locks and actions. */
  forgetLink(service: LockService, integrationId: number): void {
    // An id that isn't in the table changes nothing, so a late call for an older link can't clear
    // a newer one. `knownLinks` stays, so `isLinkedTo` then tells false and not undefined.
    if (this.lockTables[service].links.has(integrationId)) this.clearLockTables(service);
  }

  loadAugustIntegrationsByResidenceId(residenceId: number): Promise<AugustIntegration[]> {
    return this.receiveLinks('august', residenceId, this.residenceApi.getAugustIntegrations(residenceId, true));
  }

  async loadAugustIntegrationsForCurrentResidence(): Promise<AugustIntegration[]> {
    return this.loadAugustIntegrationsByResidenceId(required(this.preferredResidenceId));
  }

  loadAugustLocksAndActionsByIntegrationId(id: number): Promise<AugustIntegration> {
    // One reply brings the link, its locks and its actions. A list that is missing from it empties
    // its table.
    return this.receiveLocks(
      this.augustIntegrationApi.findById(id, { include: ['augustActions', 'augustLocks'] }),
      (integration) => {
        this.augustLocks.replaceRows(integration.augustLocks ?? []);
        this.augustActions.replaceRows(integration.augustActions ?? []);
        return this.augustIntegrations.upsert(integration);
      },
    );
  }

  async loadAugustIntegrationsAndExtrasByResidenceId(residenceId: number): Promise<AugustIntegration[]> {
    const integrations = await this.loadAugustIntegrationsByResidenceId(residenceId);
    // The tables may have turned to another home during the wait. `receiveLocks` notes the home
    // when it is called, so going on would store the locks of this residence as if they were the
    // other's.
    if (this.locksHome !== residenceId) return integrations;
    return Promise.all(integrations.map(({ id }) => this.loadAugustLocksAndActionsByIntegrationId(id)));
  }

  async loadAugustIntegrationsAndExtrasForCurrentResidence(): Promise<AugustIntegration[]> {
    return this.loadAugustIntegrationsAndExtrasByResidenceId(required(this.preferredResidenceId));
  }

  loadSchlageIntegrationsByResidenceId(residenceId: number): Promise<SchlageIntegration[]> {
    return this.receiveLinks('schlage', residenceId, this.residenceApi.getSchlageIntegrations(residenceId, true));
  }

  async loadSchlageIntegrationsForCurrentResidence(): Promise<SchlageIntegration[]> {
    return this.loadSchlageIntegrationsByResidenceId(required(this.preferredResidenceId));
  }

  /**
   * Replaces the whole table of locks, provided that the tables are still about the home they were
   * about when the request left.
   */
  loadSchlageLocksByIntegrationId(id: number): Promise<SchlageLock[]> {
    return this.receiveLocks(this.schlageIntegrationApi.getSchlageLocks(id), (locks) =>
      this.schlageLocks.replaceRows(locks),
    );
  }

  loadSchlageActionsByIntegrationId(id: number): Promise<SchlageAction[]> {
    return this.receiveLocks(this.schlageIntegrationApi.getSchlageActions(id), (actions) =>
      this.schlageActions.replaceRows(actions),
    );
  }

  // Everything at once

  async loadResidentialComponentModels(): Promise<void> {
    // Set before the first wait, so whoever calls `lazyLoadResidentialComponents` from now on
    // waits too.
    this.isSweepActive = true;
    try {
      // Each load waits for the one before. The first failure ends the sweep, skips the rest and
      // goes to the caller. Notifiers, locks and `loadIotMmas` aren't part of it.
      await this.loadResidentialRooms();
      await this.loadIotBridges();
      await this.loadResidentialIotSwitchesAndIotButtons();
      await this.loadResidentialSchedules();
      await this.loadResidentialActivities();
      await this.loadResidentialBreakerPanelsAndBreakers();
      await this.loadResidentialScenes();
    } finally {
      this.isSweepActive = false;
    }
    // Sent only after success, and after the flag is down: a listener that calls
    // `lazyLoadResidentialComponents` then runs its loader and doesn't wait for an event that has
    // already passed.
    this.emitStateEvent(AppSessionStateEventType.RESIDENCE_COMPONENTS_LOADED);
  }

  /** Runs the loader, or waits for the load of everything when one is under way. */
  async lazyLoadResidentialComponents<T>(loader: () => Promise<T>): Promise<unknown> {
    // The result is the loader's only when it ran. After waiting it is whatever the wait gave, so
    // read the tables instead.
    return this.isSweepActive ? this.waitForCommonResidentialComponents() : loader();
  }

  async waitForCommonResidentialComponents(ms = 60000): Promise<unknown> {
    // Nothing to wait for, and no event would come.
    if (!this.isSweepActive) return true;
    // Rejects when the event doesn't come within `ms`, which is also how the wait for a failed
    // sweep ends.
    return firstValueFrom(this.onStateChanges(AppSessionStateEventType.RESIDENCE_COMPONENTS_LOADED).pipe(timeout(ms)));
  }

  /** For a home that has gone and has no successor whose loads would replace its rows. */
  protected clearHome(): void {
    const { residentialRooms, residentialScenes, residentialActivities, residentialSchedules } = this;
    const { iotSwitches, iotButtons, iotBridges, iotMmas, residentialBreakerPanels, residentialBreakers } = this;
    const automations = [residentialScenes, residentialActivities, residentialSchedules];
    const devices = [iotSwitches, iotButtons, iotBridges, iotMmas, residentialBreakerPanels, residentialBreakers];
    for (const table of [residentialRooms, ...automations, ...devices]) table.clear();
    // Otherwise the next connection would load the tables again for a home that has gone.
    this.catchUp.clear();
  }

  // Steps that the loads share

  /** Replaces a table by what the chosen residence has. */
  private loadOfHome<T extends object>(
    model: RecordClass<T>,
    table: PivotMapBase<T, any>,
    fetch: (home: number) => ObservableInput<T[]>,
    options?: TableLoadOptions,
  ): Promise<T[]> {
    // The home is read inside the callback, so a repeat by `catchUp` asks for the home chosen by
    // then and not for the one of the first load. With no home chosen the load rejects, and the
    // table no longer counts as up to date.
    return this.catchUp.run(table, async () => {
      const home = required(this.residenceId);
      // `home` comes last, so the options can't replace it.
      return this.loadTableValues(model, table, () => fetch(home), { ...options, home });
    });
  }

  private cacheAll<T extends object>(table: PivotMapBase<T, any>, records: T[], cache: (record: T) => T): T[] {
    // The rows keep the order of the records. What `cache` hands back for a missing record stays
    // in the list.
    const rows = records.map(cache);
    // Waits until all rows are stored, so that there is a first one to focus.
    table.setDefaultFocusToHead();
    return rows;
  }

  private receiveOne<T extends object>(
    request: Observable<T>,
    table: PivotMapBase<T, any>,
    cache: (record: T) => T,
    setFocus: boolean,
  ): Promise<T> {
    return this.receive(request, (record) => {
      const row = cache(record);
      // The focus goes to what `cache` returned, the row of the table, and not to the record of
      // the reply.
      if (setFocus) table.focus = row;
      return row;
    });
  }

  /** An activity or scene that the cloud no longer has leaves its table as well. */
  private async receiveAutomation<T extends object>(
    id: number,
    request: Observable<T>,
    table: PivotMapBase<T, number>,
    cache: (record: T) => T,
    setFocus: boolean,
  ): Promise<T> {
    try {
      return await this.receiveOne(request, table, cache, setFocus);
    } catch (error) {
      // Other failures, such as a lost connection, say nothing about the record, so its row stays.
      if (statusOf(error) === 404) table.delete(id);
      throw error;
    }
  }

  private receiveRooms(
    home: number,
    store: (rooms: ResidentialRoom[]) => ResidentialRoom[],
  ): Promise<ResidentialRoom[]> {
    return this.receive(
      this.residenceApi.getResidentialRooms(home, { include: ['iotSwitches', 'residentialScenes'] }),
      (rooms) => {
        // Switches and scenes are stored before the rooms. Switches are only added or updated
        // here, while `takeScenes` also removes.
        for (const { iotSwitches } of rooms) this.iotSwitches.upsertMany(iotSwitches);
        this.takeScenes(rooms);
        // What `store` returns is the result of the load. It decides whether the rooms are merged
        // here or left to the caller.
        return store(rooms);
      },
      { ms: 10000, home, table: this.residentialRooms },
    );
  }

  /** These may be all the panels that the tables should have. */
  private receivePanels(home: number, areAll = false): Promise<ResidentialBreakerPanel[]> {
    return this.receive(
      this.residenceApi.getResidentialBreakerPanels(home, { include: ['residentialBreakers'] }),
      (panels) => {
        // True for a breaker whose panel isn't in the reply.
        const hasGone = ({ residentialBreakerPanelId: id }: ResidentialBreaker) =>
          !panels.some((panel) => panel.id === id);
        // If the table has breakers of p and q and the reply names only p, those of q go here.
        // Those of p are replaced below, with their panel. Without `areAll` the breakers of q
        // stay.
        if (areAll) this.residentialBreakers.removeMany(this.residentialBreakers.filter(hasGone));
        return this.cacheAll(this.residentialBreakerPanels, panels, (panel) =>
          this.cacheResidentialBreakerPanelInfo(panel),
        );
      },
      { ms: 10000, home, table: this.residentialBreakerPanels },
    );
  }

  /** The answer is all that the home is linked to. Links, locks and actions of another home go at once. */
  private receiveLinks<T extends { id: number }>(
    service: LockService,
    home: number,
    request: Observable<OneOrList<T>>,
  ): Promise<T[]> {
    // Also true for the first call, when no home is set yet. The links of both services go,
    // whichever was asked for, and `isLinkedTo` tells undefined until each has answered for the
    // new home.
    if (this.locksHome !== home) {
      this.clearLockTables('august');
      this.clearLockTables('schlage');
      this.knownLinks.set({});
    }
    // Must be set before `receiveLocks` is called, which takes it as the home of this request.
    this.locksHome = home;
    // Taken on sending, so a reply that arrives after another person has signed in is filed under
    // the one who asked.
    const { personId } = this;
    const answer = request.pipe(
      map(toList<T>),
      catchError((error) => (statusOf(error) === 404 ? of([]) : throwError(() => error))),
    );
    return this.receiveLocks<T[]>(answer, (links) => {
      const table = this.lockTables[service].links;
      // None of the links was known, so the locks and actions in the tables belong to a former
      // one. With link 5 in the table, a reply of 5 keeps them, while 6 or an empty list clears
      // them.
      if (!links.some(({ id }) => table.has(id))) this.clearLockTables(service);
      this.knownLinks.update((known) => ({ ...known, [service]: { personId, home } }));
      return table.resetMany(table.upsertMany(links), true);
    });
  }

  private receiveLocks<T>(request: Observable<T>, store: (reply: T) => T): Promise<T> {
    // The home at the time of sending. If home 2 is asked for before the reply for home 1 arrives,
    // the caller still gets that reply, but it isn't stored.
    const home = this.locksHome;
    return this.receive(request, (reply) => (this.locksHome === home ? store(reply) : reply), { home: null });
  }

  private clearLockTables(service: LockService): void {
    // Links, locks and actions go together, since locks and actions mean nothing without their
    // link.
    Object.values(this.lockTables[service]).forEach((table) => table.clear());
  }

  /** The table of actions works for one activity or scene at a time. */
  private holdActions(actions?: ResidentialAction[]): void {
    // Without actions the table is left alone. When a list is cached, the last record that has
    // actions decides: with actions 1 and 2, then 3, then none, it ends up holding 3.
    if (actions?.length) this.residentialActions.resetMany(actions);
  }
}

function required(residenceId: number | undefined): number {
  // Only undefined counts as no residence.
  if (residenceId === undefined) throw new Error(AppSessionService_ERR_NO_RESIDENCE);
  return residenceId;
}

/**
 * Hands the missing record back, so the callers can return the result directly.
 */
function skipMissing<T>(record: T, kind: string): T {
  logger.warn(`invalid ${kind} instance received, skipping`);
  return record;
}
