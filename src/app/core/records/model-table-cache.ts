import { inject, Injectable, OnDestroy } from '@angular/core';
import { debounceTime, filter, Subscription } from 'rxjs';
import { NativeStorageService } from '../storage/native-storage.service';
import { codedError } from '../util/errors';
import { getLoggerForName } from '../util/logging';
import type { PivotMap } from '../util/pivot-map';
import type { SerializedArrayManager } from '../util/serialization';

const logger = getLoggerForName('NgHardbSessionService');

interface ModelClass {
  getModelName(): string;
}

export interface ModelTableOptions {
  /** ms without a change before the table is saved */
  serializerDebounce: number;
  /** The stored copy may replace a table that has rows. */
  allowMapStateOverwrite: boolean;
  /** `lazyLoad` reads the stored copy also when the table has rows. */
  alwaysForceDeserialization: boolean;
  /** What `lazyLoad` fetches goes into the table. */
  autoUpdateFetchedModels: boolean;
  /** Once the stored copy was read, `lazyLoad` waits for the cloud. */
  onlyUseSerializedValuesOnce: boolean;
}

const defaults: ModelTableOptions = {
  serializerDebounce: 5000,
  allowMapStateOverwrite: false,
  alwaysForceDeserialization: false,
  autoUpdateFetchedModels: true,
  onlyUseSerializedValuesOnce: true,
};

/** Keeps a copy of a table on the phone, so that a page shows what was there last while the cloud is asked. */
export class HardbModelTableContext<T extends object = any> {
  static readonly ERR_INVALID_DESERIALIZE_STATE = 'HardbModelTableContext_ERR_INVALID_DESERIALIZE_STATE';

  private readonly logger;
  private readonly timestamp;
  private readonly subscription: Subscription;
  private isRestoring = false;
  private didLoad = false;

  constructor(
    modelClass: ModelClass,
    private readonly table: PivotMap<T>,
    private readonly serializer: SerializedArrayManager<T>,
    private readonly options: ModelTableOptions,
  ) {
    this.logger = getLoggerForName(`HardbModelTableContext<${modelClass.getModelName()}>`);
    this.timestamp = serializer.transformMap.context.createEntry('lastModifiedTimestamp');
    // Rows that come from the copy don't make it any newer.
    const changes = table.changes.pipe(
      filter(() => !this.isRestoring),
      debounceTime(options.serializerDebounce),
    );
    this.subscription = changes.subscribe(
      () => void this.serializeMapState().catch((error) => this.logger.fatal('could not save the table', error)),
    );
  }

  get didLoadSerializedValues(): boolean {
    return this.didLoad;
  }

  /** When the copy was saved. */
  get lastModified(): Date {
    return new Date(Number(this.timestamp.value));
  }

  destroy(): void {
    this.subscription.unsubscribe();
  }

  resetCacheUsageState(): void {
    this.didLoad = false;
  }

  async clearAllEntries(): Promise<void> {
    this.table.clear();
    await this.serializeMapState();
  }

  async serializeMapState(): Promise<void> {
    await this.serializer.save(this.table.values());
    await this.timestamp.save(String(Date.now()));
  }

  /** Fills the table from the copy. Rows that arrive while it is read are newer and stay. */
  async deserializeMapState(): Promise<T[]> {
    const { allowMapStateOverwrite } = this.options;
    if (!allowMapStateOverwrite && !this.table.isEmpty())
      throw codedError(HardbModelTableContext.ERR_INVALID_DESERIALIZE_STATE);
    await this.timestamp.load();
    const stored = await this.serializer.load();
    this.isRestoring = true;
    if (allowMapStateOverwrite) this.table.resetMany(stored);
    else this.table.upsertMany(stored.filter((record) => !this.table.getEntry(record)));
    this.isRestoring = false;
    this.didLoad = true;
    return this.table.values();
  }

  async deserializeMapStateWithOptionsCheck(): Promise<T[]> {
    const isCopyWanted = this.table.isEmpty() || this.options.alwaysForceDeserialization;
    return isCopyWanted ? this.deserializeMapState() : this.table.values();
  }

  async populateEntryMap(fetch: () => Promise<T[]>): Promise<T[]> {
    const records = await fetch();
    if (this.options.autoUpdateFetchedModels) this.table.upsertMany(records);
    return records;
  }

  /** The rows at hand, refreshed from the cloud behind the caller's back; the cloud's when there are none. */
  async lazyLoad(fetch: () => Promise<T[]>): Promise<T[]> {
    if (this.didLoad && this.options.onlyUseSerializedValuesOnce) return this.populateEntryMap(fetch);
    const records = await this.deserializeMapStateWithOptionsCheck();
    if (!records.length) return this.populateEntryMap(fetch);
    this.populateEntryMap(fetch).catch((error) => this.logger.fatal('could not refresh the table', error));
    return records;
  }
}

/** The tables of which copies are kept, one a model. */
@Injectable({ providedIn: 'root' })
export class NgHardbSessionService implements OnDestroy {
  static readonly ERR_MODEL_CONTEXT_ALREADY_REGISTERED = 'NgHardbSessionService_ERR_MODEL_CONTEXT_ALREADY_REGISTERED';
  static readonly ERR_INVALID_MAP_INSTANCE = 'NgHardbSessionService_ERR_INVALID_MAP_INSTANCE';

  private readonly storage = inject(NativeStorageService).serializationContext.createSubContext('hardbSessionCache$');
  private readonly contexts = new Map<ModelClass, HardbModelTableContext>();

  registerModelContext<T extends object>(
    modelClass: ModelClass,
    table: PivotMap<T>,
    options: Partial<ModelTableOptions> = {},
  ): HardbModelTableContext<T> {
    if (this.contexts.has(modelClass)) throw codedError(NgHardbSessionService.ERR_MODEL_CONTEXT_ALREADY_REGISTERED);
    if (!table) throw codedError(NgHardbSessionService.ERR_INVALID_MAP_INSTANCE);
    const serializer = this.storage.createSubContext(`${modelClass.getModelName()}$`).createSerializedArrayManager<T>();
    const context = new HardbModelTableContext(modelClass, table, serializer, { ...defaults, ...options });
    this.contexts.set(modelClass, context);
    return context;
  }

  forModel(modelClass: ModelClass): HardbModelTableContext | undefined {
    return this.contexts.get(modelClass);
  }

  getAllContexts(): HardbModelTableContext[] {
    return [...this.contexts.values()];
  }

  /** A table that can't be cleared does not keep the others from it. */
  async clearAllContextCache(): Promise<void> {
    await Promise.allSettled(this.getAllContexts().map((context) => context.clearAllEntries()));
  }

  ngOnDestroy(): void {
    logger.warn('the copies of the tables are given up');
    this.getAllContexts().forEach((context) => context.destroy());
    this.contexts.clear();
  }
}
