import type { Observable } from 'rxjs';
import type { Logger } from '../util/logging';
import type { PivotMap } from '../util/pivot-map';
import type { SerializedArrayManager } from '../util/serialization';
import { type OrderCheck, replyTo } from '../util/timed-request';
import { MockModels, type ModelId } from './mock-models';

export type { ModelId };

/** The part of a cloud model service that a manager needs. */
export interface ModelService<T> {
  patchAttributes(id: ModelId, attributes: Partial<T>): Observable<T>;
  findById(id: ModelId): Observable<T>;
  deleteById(id: ModelId): Observable<unknown>;
}

/**
 * Base of the services that manage one kind of cloud model. It keeps no records of its own: it works on a table of the
 * session, whose rows follow what becomes of a change. Mock models never reach the cloud.
 */
export abstract class ModelManagerBase<T extends { id?: ModelId }> extends MockModels<T> {
  protected abstract readonly logger: Logger;

  /** ms */
  protected readonly defaultApiCallTimeout = 5000;

  constructor(
    table: PivotMap<T>,
    protected readonly api: ModelService<T>,
    mockList?: SerializedArrayManager<T>,
  ) {
    super(table, mockList);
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

  /** Shows the changes at once and gives the row once the cloud has them. When it refuses, the row goes back. */
  async patch(id: ModelId, changes: Partial<T>, isCarriedOut?: OrderCheck<T>): Promise<T> {
    const { id: _, ...rest } = changes;
    const attributes = rest as Partial<T>;
    this.logger.debug(`patch ${id} attrs: `, attributes);
    if (this.isMockModelId(id)) return this.saveMockModelChanges(id, attributes);
    const answer = replyTo(this.api.patchAttributes(id, attributes), this.defaultApiCallTimeout, isCarriedOut);
    // Somebody else may have deleted the record while its page is open.
    if (this.table.has(id)) this.table.upsertByKey(id, attributes);
    const reply = await answer;
    this.logger.debug('patch result: ', reply);
    return this.table.get(id) ?? reply;
  }

  async loadById(id: ModelId, setFocus = false): Promise<T | undefined> {
    this.logger.debug(`loadById(): ${id}, set focus = ${setFocus}`);
    if (this.isMockModelId(id)) {
      const mock = this.table.get(id);
      return mock && this.table.upsertWithFocusOption(mock, setFocus);
    }
    return this.table.receive(
      () => this.call(this.api.findById(id)),
      (model) => {
        this.logger.debug('loaded model: ', model);
        return this.table.upsertWithFocusOption(model, setFocus);
      },
    );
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

  private call<R>(request: Observable<R>): Promise<R> {
    return replyTo(request, this.defaultApiCallTimeout);
  }
}
