import { statusOf } from '../util/errors';
import { PivotMap } from '../util/pivot-map';
import { replyOrFound } from '../util/timed-request';

interface NamedRecord {
  id: number;
  name: string | null;
  /** Made after the record, so one that has some is somebody else's. */
  residentialActions?: unknown[];
}

export interface CreationSteps<T> {
  create(): Promise<T>;
  /** Brings the record that an earlier try has made up to date. */
  update(id: number): Promise<T>;
  /** The records among which the new one would be, with their actions. */
  list(): Promise<T[]>;
}

/** Creates one record, however often its save is cut off and repeated. */
export class RepeatableCreation<T extends NamedRecord> {
  private createdId?: number;
  private idsBefore?: Set<number>;
  /** Names under which a try may have made the record although its answer never came. */
  private readonly unansweredNames = new Set<string | null>();

  constructor(private readonly table: PivotMap<T>) {}

  async save(name: string | null, { create, update, list }: CreationSteps<T>): Promise<T> {
    this.idsBefore ??= new Set(this.table.map(({ id }) => id));
    const findMine = async () => (await list()).find((record) => this.isMine(record));
    if (this.createdId === undefined && this.unansweredNames.size) this.createdId = (await findMine())?.id;
    if (this.createdId !== undefined) {
      try {
        return await update(this.createdId);
      } catch (error) {
        if (statusOf(error) !== 404) throw error;
        this.table.delete(this.createdId);
        this.createdId = undefined;
      }
    }
    const record = await replyOrFound(create(), () => {
      this.unansweredNames.add(name);
      return findMine();
    });
    this.createdId = record.id;
    return record;
  }

  private isMine({ id, name, residentialActions }: T): boolean {
    return this.unansweredNames.has(name) && !residentialActions?.length && !this.idsBefore!.has(id);
  }
}
