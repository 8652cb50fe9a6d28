import { signal } from '@angular/core';
import { AsyncQueue } from '../util/async';
import type { PivotMap } from '../util/pivot-map';
import type { SerializedArrayManager } from '../util/serialization';

export type ModelId = number | string;

/** Records of a table that never reach the cloud, and their stored list. */
export abstract class MockModels<T extends { id?: ModelId }> {
  private readonly mockIds = signal<ReadonlySet<ModelId>>(new Set());
  private readonly mockListAccess = new AsyncQueue();

  constructor(
    protected readonly table: PivotMap<T>,
    private readonly mockList?: SerializedArrayManager<T>,
  ) {}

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
}
