import type { Observable } from 'rxjs';
import { StringPivotMap } from '../../core/util/pivot-map';
import { PivotObservable } from '../../core/util/streams';
import { RxSubscriptionContext } from '../../core/util/subscriptions';
import { HMAccessory } from './hm-accessory';
import { HMAccessoryProfile, HMCharacteristic, HMService } from './hm-accessory-parts';
import {
  changesOf,
  filterModelStateChangeEventByName,
  HMModelChangeActionType,
  HMSerializedModelName,
  HomeKitModelStateChange,
  HomeKitPluginApiStateChangeEvent,
  mapToHomeKitModelChanges,
} from './hm-change-events';
import { HMHome } from './hm-home';
import { HMActionSet, HMRoom, HMServiceGroup, HMTrigger, HMUser, HMZone } from './hm-home-parts';
import type { HomeKitApiDriver } from './homekit-api-driver';
import type { HomeKitEntity, HomeKitEntityClass } from './homekit-entity';

/** The models of one kind. */
export class HMDatabaseModelTable<Model extends HomeKitEntity = HomeKitEntity> extends StringPivotMap<Model> {
  constructor(
    readonly database: HMDatabase,
    readonly ModelConstructor: HomeKitEntityClass<Model>,
  ) {
    super();
  }

  get homeKitEvents(): Observable<HomeKitModelStateChange> {
    return this.database.modelChanges.pipe(filterModelStateChangeEventByName(this.ModelConstructor.serializedName));
  }

  /** The same id gives the same model every time. A state without an id is ignored. */
  upsertState(state: Model['state']): Model;
  upsertState(state: Partial<Model['state']> | undefined): Model | undefined;
  upsertState(state: Partial<Model['state']> | undefined): Model | undefined {
    if (!state?.id) return undefined;
    // Inserting redraws every reader of the table, so a known model is only updated.
    const known = this.get(state.id)?.updateState(state);
    return known ?? this.insert(new this.ModelConstructor(this.database, state.id, state as Model['state']));
  }

  /** The models of a model's list of ids, which a state from an event may lack. */
  listed(ids: readonly string[] | undefined): Model[] {
    return this.getMany(ids ?? []);
  }
}

/** A copy of the phone's HomeKit data: filled by the driver's replies, and kept current by the plugin's events. */
export class HMDatabase {
  private readonly mHookSubs = new RxSubscriptionContext();

  readonly stateChangeEvents = new PivotObservable<HomeKitPluginApiStateChangeEvent>();
  readonly mTableMap = new Map<HMSerializedModelName, HMDatabaseModelTable>();

  readonly accessories: HMDatabaseModelTable<HMAccessory> = this.registerMap(HMAccessory);
  readonly accessoryProfiles: HMDatabaseModelTable<HMAccessoryProfile> = this.registerMap(HMAccessoryProfile);
  readonly actionSets: HMDatabaseModelTable<HMActionSet> = this.registerMap(HMActionSet);
  readonly characteristics: HMDatabaseModelTable<HMCharacteristic> = this.registerMap(HMCharacteristic);
  readonly homes: HMDatabaseModelTable<HMHome> = this.registerMap(HMHome);
  readonly rooms: HMDatabaseModelTable<HMRoom> = this.registerMap(HMRoom);
  readonly services: HMDatabaseModelTable<HMService> = this.registerMap(HMService);
  readonly serviceGroups: HMDatabaseModelTable<HMServiceGroup> = this.registerMap(HMServiceGroup);
  readonly triggers: HMDatabaseModelTable<HMTrigger> = this.registerMap(HMTrigger);
  readonly users: HMDatabaseModelTable<HMUser> = this.registerMap(HMUser);
  readonly zones: HMDatabaseModelTable<HMZone> = this.registerMap(HMZone);

  constructor(private readonly driverDelegate: () => HomeKitApiDriver) {
    this.registerInternalHooks();
  }

  get driver(): HomeKitApiDriver {
    return this.driverDelegate();
  }

  /** Its listeners find each event applied already: the database is the first of them. */
  get changes(): Observable<HomeKitPluginApiStateChangeEvent> {
    return this.stateChangeEvents.onNext;
  }

  get modelChanges(): Observable<HomeKitModelStateChange> {
    return this.changes.pipe(mapToHomeKitModelChanges());
  }

  getAllMaps(): HMDatabaseModelTable[] {
    return [...this.mTableMap.values()];
  }

  reset(): void {
    for (const table of this.getAllMaps()) table.clear();
  }

  destroy(): void {
    this.mHookSubs.clear();
    this.stateChangeEvents.destroy();
    for (const table of this.getAllMaps()) table.destroy();
  }

  /** Its children go with it. */
  removeTableEntry<Model extends HomeKitEntity>(table: HMDatabaseModelTable<Model>, model: Model | undefined): void {
    model?.onRemoveFromDatabase();
    table.deleteEntry(model);
  }

  /** Makes a table agree with the list that the driver gave for one owner: what else is that owner's goes. */
  normalizeRelationships<Model extends HomeKitEntity>(
    table: HMDatabaseModelTable<Model>,
    states: readonly Partial<Model['state']>[] | undefined,
    isOwned: (model: Model) => boolean,
  ): Model[] {
    const models = (states ?? []).map((state) => table.upsertState(state)).filter((model) => model !== undefined);
    const listed = new Set(models);
    for (const stale of table.filter((model) => !listed.has(model) && isOwned(model))) {
      this.removeTableEntry(table, stale);
    }
    return models;
  }

  private registerMap<Model extends HomeKitEntity>(kind: HomeKitEntityClass<Model>): HMDatabaseModelTable<Model> {
    const table = new HMDatabaseModelTable(this, kind);
    this.mTableMap.set(kind.serializedName, table as unknown as HMDatabaseModelTable);
    return table;
  }

  private registerInternalHooks(): void {
    this.mHookSubs.set(this.changes.subscribe((event) => this.processChangeEvent(event)));
  }

  private processChangeEvent(event: HomeKitPluginApiStateChangeEvent): void {
    for (const change of changesOf(event)) {
      const table = this.mTableMap.get(change?.modelName);
      if (!table) continue;
      if (change.action === HMModelChangeActionType.saved) table.upsertState(change.value);
      if (change.action === HMModelChangeActionType.deleted) this.removeTableEntry(table, table.get(change.value?.id));
    }
  }
}
