import { signal } from '@angular/core';
import { firstValueFrom, type Observable, timeout } from 'rxjs';
import { AsyncQueue, regardless } from '../util/async';
import { isRefusal } from '../util/errors';
import type { Logger } from '../util/logging';
import type { PivotMap } from '../util/pivot-map';
import type { SerializedArrayManager } from '../util/serialization';
import { PendingWrites } from './pending-writes';

export type ModelId = number | string;

/** The part of a cloud model service that a manager needs. */
export interface ModelService<T> {
  patchAttributes(id: ModelId, attributes: Partial<T>): Observable<T>;
  findById(id: ModelId): Observable<T>;
  deleteById(id: ModelId): Observable<unknown>;
}

/**
 * Base of the services that manage one kind of cloud model. It keeps no records of its own: it works on a table of the
 * session. A change shows at once and goes to the cloud after that. Mock models never reach the cloud.
 */
export abstract class ModelManagerBase<T extends { id?: ModelId }> {
  protected abstract readonly logger: Logger;

  /** ms */
  protected readonly defaultApiCallTimeout = 5000;
  private readonly mockIds = signal<ReadonlySet<ModelId>>(new Set());
  private readonly mockListAccess = new AsyncQueue();
  /** By the text of the record's id. */
  private readonly pendingWrites = new Map<string, PendingWrites>();
  /** What enters the table meanwhile is no news from the cloud. */
  private isShowingWrite = false;

  constructor(
    protected readonly table: PivotMap<T>,
    protected readonly api: ModelService<T>,
    private readonly mockList?: SerializedArrayManager<T>,
  ) {
    table.merges.subscribe((record) => {
      const writes = this.pendingWrites.get(String(record.id));
      if (writes && !this.isShowingWrite) Object.assign(table.getEntry(record) ?? {}, writes.hear(record));
    });
  }

  get targetId(): ModelId | undefined {
    return this.table.focusKey;
  }

  get target(): T | undefined {
    return this.table.focus;
  }

  set target(record: T | undefined) {
    this.table.focus = record;
  }

  publish(record: T, ...names: (keyof T)[]): Promise<T> {
    return this.publishBy(record, names);
  }

  /** Sends only the named members of the record. */
  publishBy(record: T, names: readonly (keyof T)[]): Promise<T> {
    const attributes = Object.fromEntries(names.map((name) => [name, record[name]])) as Partial<T>;
    return this.patch(record.id as ModelId, attributes);
  }

  /** For callers that don't wait. A failure is logged. */
  patchSafe<K extends keyof T>(id: ModelId, name: K, value: T[K]): void {
    this.logger.debug('patchSafe()', name, value);
    this.patch(id, { [name]: value } as unknown as Partial<T>).catch((error) =>
      this.logger.fatal(`patchAttributeSafe() caught error: ${error}`, error),
    );
  }

  /**
   * Gives the stored row. When the cloud refuses, or says nothing for 5 s, members that still hold the new values get
   * their old ones back, unless the cloud has confirmed them live, and the failure is passed on. After anything but a
   * refusal the record is loaded: the cloud may have changed it.
   */
  async patch(id: ModelId, changes: Partial<T>): Promise<T> {
    const { id: _, ...rest } = changes;
    const attributes = rest as Partial<T>;
    this.logger.debug(`patch ${id} attrs: `, attributes);
    if (this.isMockModelId(id)) return this.saveMockModelChanges(id, attributes);

    const writes = this.writesOf(id);
    const write = writes.begin(this.table.get(id), attributes);
    this.isShowingWrite = true;
    this.table.upsertByKey(id, attributes);
    this.isShowingWrite = false;
    try {
      const reply = await this.call(this.api.patchAttributes(id, attributes));
      this.logger.debug('patch result: ', reply);
      const news = writes.succeed(write, reply) as T;
      // A row that went meanwhile stays away.
      return this.table.has(id) ? this.table.upsertByKey(id, news) : reply;
    } catch (error) {
      const row = this.table.get(id) ?? {};
      Object.assign(row, writes.fail(write, row));
      if (!isRefusal(error) && this.table.has(id)) void regardless(this.loadById(id));
      throw error;
    } finally {
      this.forgetSettledWrites(id);
    }
  }

  async loadById(id: ModelId, setFocus = false): Promise<T | undefined> {
    this.logger.debug(`loadById(): ${id}, set focus = ${setFocus}`);
    if (this.isMockModelId(id)) {
      const mock = this.table.get(id);
      return mock && this.table.upsertWithFocusOption(mock, setFocus);
    }
    const writes = this.writesOf(id);
    const load = writes.begin({});
    try {
      const model = await this.call(this.api.findById(id));
      this.logger.debug('loaded model: ', model);
      return this.table.upsertWithFocusOption(writes.succeed(load, model) as T, setFocus);
    } catch (error) {
      writes.fail(load, {});
      throw error;
    } finally {
      this.forgetSettledWrites(id);
    }
  }

  /** Gives the cloud's reply. When the cloud refuses, the row stays. */
  async removeById(id: ModelId): Promise<unknown> {
    this.logger.debug(`removeById(): ${id}`);
    if (this.isMockModelId(id)) return this.deleteMockModelById(id);
    const result = await this.call(this.api.deleteById(id));
    this.logger.debug('delete result: ', result);
    this.table.delete(id);
    return result;
  }

  /** The table's key of the record, as a number where it reads as one. */
  extractModelKey(record: T): ModelId {
    const key = this.table.keyOf(record) as ModelId;
    return key !== '' && Number.isFinite(Number(key)) ? Math.trunc(Number(key)) : key;
  }

  get mockedModels(): T[] {
    return this.table.getMany([...this.mockIds()]);
  }

  set mockedModels(records: readonly T[]) {
    this.mockIds.set(new Set());
    for (const record of records) this.upsertMockModel(record);
  }

  isMockModelId(id: ModelId): boolean {
    return this.mockIds().has(id);
  }

  /** Without saving. */
  upsertMockModel(record: T): T {
    this.addMockId(this.extractModelKey(record));
    return this.table.upsert(record);
  }

  async saveMockModel(record: T): Promise<T> {
    const row = this.upsertMockModel(record);
    await this.storeMocks([row]);
    return row;
  }

  /** A load from the cloud takes the mocks' rows away; such a mock is changed from its stored record. */
  async saveMockModelChanges(id: ModelId, changes: Partial<T>): Promise<T> {
    const { id: _, ...attributes } = changes;
    if (!this.table.has(id) && !(await this.loadMockModelById(id))) throw new Error(`no mock model ${id}`);
    return this.saveMockModel(this.table.upsertByKey(id, attributes as Partial<T>));
  }

  saveMockModels(): Promise<void> {
    return this.storeMocks(this.mockedModels);
  }

  async loadMockModels(): Promise<T[]> {
    const records = await this.readStoredMocks();
    this.mockedModels = records;
    return records;
  }

  /** The mock's row, which is made from the stored list where it is missing. Nothing when the id is no mock's. */
  async loadMockModelById(id: ModelId): Promise<T | undefined> {
    if (this.isMockModelId(id) && this.table.has(id)) return this.table.get(id);
    const stored = (await this.readStoredMocks()).find((record) => this.extractModelKey(record) === id);
    return stored && this.upsertMockModel(stored);
  }

  deleteMockModel(record: T): Promise<void> {
    return this.deleteMockModelById(this.extractModelKey(record));
  }

  async deleteMockModelById(id: ModelId): Promise<void> {
    this.table.delete(id);
    this.mockIds.update((ids) => new Set([...ids].filter((mockId) => mockId !== id)));
    await this.changeStoredMocks((stored) => stored.delete(id));
  }

  private storeMocks(rows: readonly T[]): Promise<void> {
    return this.changeStoredMocks((stored) => rows.forEach((row) => stored.set(this.extractModelKey(row), { ...row })));
  }

  /** Starts from what is stored, never from the table, which may hold only some of the mocks. */
  private changeStoredMocks(change: (stored: Map<ModelId, T>) => void): Promise<void> {
    return this.mockListAccess.add(async () => {
      const records = (await this.mockList?.load()) ?? [];
      const stored = new Map(records.map((record) => [this.extractModelKey(record), record]));
      change(stored);
      await this.mockList?.save([...stored.values()]);
    });
  }

  private readStoredMocks(): Promise<T[]> {
    return this.mockListAccess.add(() => this.mockList?.load() ?? []);
  }

  private addMockId(id: ModelId): void {
    this.mockIds.update((ids) => new Set(ids).add(id));
  }

  private call<R>(request: Observable<R>): Promise<R> {
    return firstValueFrom(request.pipe(timeout(this.defaultApiCallTimeout)));
  }

  private writesOf(id: ModelId): PendingWrites {
    const writes = this.pendingWrites.get(String(id)) ?? new PendingWrites();
    this.pendingWrites.set(String(id), writes);
    return writes;
  }

  private forgetSettledWrites(id: ModelId): void {
    if (this.pendingWrites.get(String(id))?.isEmpty) this.pendingWrites.delete(String(id));
  }
}
