import { Observable } from 'rxjs';
import { regardless } from './async';
import { assert } from './errors';
import { SerializationTransport, SerializationTransportContext } from './serialization';
import { replyOrFound, replyTo } from './timed-request';

/** One preference as the cloud keeps it with a person. */
export interface PreferenceRecord {
  id?: number;
  personId?: number;
  appId: string;
  name: string;
  value: string;
}

/** The signed-in person's preference records. */
export interface PreferenceApi {
  getCurrentUserId(): unknown;
  getPreferences(filter: object): Observable<PreferenceRecord[]>;
  createPreferences(record: PreferenceRecord): Observable<Partial<PreferenceRecord>>;
  updateByIdPreferences(id: number, record: PreferenceRecord): Observable<Partial<PreferenceRecord>>;
  destroyByIdPreferences(id: number): Observable<unknown>;
}

/** Keeps the app's preferences with the signed-in person, one cloud record a key. */
export class PreferenceManager {
  readonly serializationContext: SerializationTransportContext;

  constructor(api: PreferenceApi, appId: string) {
    this.serializationContext = new SerializationTransportContext(new PreferenceTransport(api, appId));
  }
}

/** One answer of the cloud serves every read that follows within this time: a page reads many keys at once. */
const REUSE_MS = 2000;

/** Later reads and writes wait for the one before, so none may stay open for good. */
const LIMIT_MS = 10000;

type Records = Map<string, PreferenceRecord>;

/** What is known of one person's preferences. */
class PersonRecords {
  records?: Promise<Records>;
  answeredAt = Infinity;
  /** The last write of each key. The next one waits for it, or two would create two records. */
  readonly writes = new Map<string, Promise<unknown>>();
  /** The last value of each key whose write is under way; the cloud would still answer with the former one. */
  readonly unsaved = new Map<string, string>();

  constructor(readonly personId: unknown) {}

  /** What the last request brought, if it brought anything. */
  async settledRecords(): Promise<Records | undefined> {
    return this.records && regardless(this.records);
  }

  /** Folds an own write in, also into an answer that is still on its way. */
  async update(change: (records: Records) => void): Promise<void> {
    const records = await this.settledRecords();
    if (records) change(records);
  }
}

class PreferenceTransport implements SerializationTransport {
  private known?: PersonRecords;

  constructor(
    private readonly api: PreferenceApi,
    private readonly appId: string,
  ) {}

  getOwner(): unknown {
    return this.api.getCurrentUserId();
  }

  async getItem(name: string): Promise<string> {
    const person = this.person;
    return person.unsaved.get(name) ?? (await this.load(person)).get(name)?.value ?? '';
  }

  setItem(name: string, value: string): Promise<void> {
    return this.write(name, value, async (person, known) => {
      const record = { ...known, appId: this.appId, name, value };
      const find = async () => {
        const found = (await this.request(person)).get(name);
        return found?.value === value ? found : undefined;
      };
      const reply = known?.id
        ? replyTo(this.api.updateByIdPreferences(known.id, record))
        : replyOrFound(replyTo(this.api.createPreferences(record), LIMIT_MS), find);
      const stored = { ...record, ...(await reply) };
      await person.update((records) => records.set(name, stored));
    });
  }

  remove(name: string): Promise<void> {
    return this.write(name, '', async (person, known) => {
      if (!known?.id) return;
      await replyTo(this.api.destroyByIdPreferences(known.id), LIMIT_MS);
      await person.update((records) => records.delete(name));
    });
  }

  private get person(): PersonRecords {
    const personId = this.getOwner();
    if (this.known?.personId !== personId) this.known = new PersonRecords(personId);
    return this.known!;
  }

  private load(person: PersonRecords): Promise<Records> {
    if (!person.records || Date.now() - person.answeredAt > REUSE_MS) {
      person.answeredAt = Infinity;
      person.records = this.request(person);
    }
    return person.records;
  }

  private async request(person: PersonRecords): Promise<Records> {
    const filter = { where: { appId: this.appId } };
    try {
      const records: PreferenceRecord[] = await replyTo(this.api.getPreferences(filter), LIMIT_MS);
      return new Map(records.map((record) => [record.name, record]));
    } catch (error) {
      person.records = undefined;
      throw error;
    } finally {
      person.answeredAt = Date.now();
    }
  }

  /** Runs one write of a key at a time. The API addresses whoever is signed in, so a change of person stops it. */
  private write(
    name: string,
    value: string,
    send: (person: PersonRecords, known?: PreferenceRecord) => Promise<void>,
  ): Promise<void> {
    const person = this.person;
    const former = person.writes.get(name) ?? Promise.resolve();
    const write = regardless(former).then(async () => {
      const known = (await person.settledRecords())?.get(name) ?? (await this.load(person)).get(name);
      assert(this.getOwner() === person.personId, 'preference_of_former_person');
      await send(person, known).catch((error) => {
        // The cloud may have made the record all the same, so the next write looks first.
        person.records = undefined;
        throw error;
      });
    });
    person.writes.set(name, write);
    person.unsaved.set(name, value);
    return write.finally(() => {
      if (person.writes.get(name) === write) person.unsaved.delete(name);
    });
  }
}
