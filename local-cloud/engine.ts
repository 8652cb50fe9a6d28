/*
 * Handles a request in three levels: on all records of a model, on one record, and on what is
 * related to one record, as far as the path reaches. Reads end in one selection step that filters,
 * sorts, cuts and then attaches related records. Creates and updates pass through one gate that
 * drops or refuses members before the store is touched, and deletes pass through another before a
 * recursive removal takes the children along. Problems are thrown as refusals with a status. The
 * store holds all the data, so the order of checking first and writing second is what keeps a
 * refused body from being stored.
 */
import { RelationDefinition } from '../src/app/cloud/model-table.ts';
import { Call } from './http.ts';
import { Persons } from './persons.ts';
import { notFound, Refusal } from './refusal.ts';
import { catalogue, definitions, owns, sees, visibleRecord } from './rights.ts';
import { Fields, Id, parseId, Row, Store } from './store.ts';

/** Records that give a person access or a role: the cloud writes them, never a request. */
const writtenByTheCloud = /Permission$|RoleMapping$|^AccessToken$|^TokenHistory$|^ProRewardsTransaction$/;
/** Whose a record is, is settled when it is made. */
const settledKeys = ['id', 'personId', 'residenceId', 'residentialAccountId', 'residentialOrganizationId'];
const personSecrets = ['password', 'emailVerified', 'created'];

/** Models whose names are taken only once, with the member that says among which others. */
const nameScopes: Record<string, string> = {
  ResidentialRoom: 'residenceId',
  ResidentialActivity: 'residenceId',
  ResidentialSchedule: 'residenceId',
  ResidentialScene: 'residentialRoomId',
  IotSwitch: 'residenceId',
  IotBridge: 'residenceId',
  IotMma: 'residenceId',
};

interface Filter {
  include?: unknown;
  where?: Fields;
  order?: string;
  limit?: number;
}

/** Removes a record with everything that belongs to it. The devices of a removed room stay, without a room. */
export function removeWithChildren(store: Store, model: string, id: Id): void {
  // A model without a definition has no relations here, so just the record itself goes. Children
  // are removed first and the record last, at every depth.
  const relations = Object.values(definitions.get(model)?.relations ?? {});
  for (const { relationType, model: child, keyTo } of relations) {
    if (relationType !== 'hasMany' && relationType !== 'hasOne') continue;
    for (const record of store.where(child, { [keyTo]: id })) {
      // A switch outlives its room: its key is set to null instead of the switch being removed, so
      // it stays in the home.
      if (model === 'ResidentialRoom' && child === 'IotSwitch') store.update(child, record.id, { [keyTo]: null });
      else removeWithChildren(store, child, record.id);
    }
  }
  // Permissions are looked up by the home's id here, so they go with the home whether or not its
  // relations list them.
  if (model === 'Residence') {
    for (const permission of store.where('ResidentialPermission', { residenceId: id })) {
      store.remove('ResidentialPermission', permission.id);
    }
  }
  store.remove(model, id);
}

/** Answers the reads and writes that all models have in common. */
export class Engine {
  constructor(
    private readonly store: Store,
    private readonly persons: Persons,
  ) {}

  handle(call: Call, model: string): unknown {
    // The first path part is skipped because the model is already given. A path of id 5, a
    // relation and child 7 fills all three names; one part more lands in "rest" and is answered
    // with 404.
    const [, idText, relationName, childText, ...rest] = call.path;
    const filter = this.parseFilter(call.filter);
    if (rest.length) throw this.noSuchMethod(call);
    if (idText === undefined) return this.onAll(call, model, filter);

    const id = parseId(model, idText);
    if (id === undefined) throw new Refusal(400, `"${idText}" can't be the id of a ${model}.`);
    const record = visibleRecord(this.store, call.personId, model, id);
    if (relationName === undefined) return this.onOne(call, model, record, filter);

    const relations = definitions.get(model)!.relations;
    // The own-property check keeps a name such as "constructor" from finding something inherited
    // from the object prototype.
    if (!Object.hasOwn(relations, relationName)) throw this.noSuchMethod(call);
    return this.onRelation(call, record, relations[relationName], childText, filter);
  }

  private onAll(call: Call, model: string, filter: Filter): unknown {
    switch (call.method) {
      case 'GET':
        // Visibility is applied before the filter, so a limit of 10 counts ten records that this
        // person may see.
        return this.select(
          call,
          model,
          this.store.all(model).filter((record) => sees(this.store, call.personId, model, record)),
          filter,
        );
      case 'POST':
        return this.create(call, model);
      case 'PUT':
      case 'PATCH': {
        // Without an id in the path, the id in the body decides between update and create. The
        // body has to be a single record here, since a list is refused with 400.
        const record = this.store.get(model, parseId(model, String(this.fields(call.body)['id'] ?? '')));
        return record
          ? this.onOne(call, model, visibleRecord(this.store, call.personId, model, record.id), filter)
          : this.create(call, model);
      }
      default:
        throw this.noSuchMethod(call);
    }
  }

  private onOne(call: Call, model: string, record: Row, filter: Filter): unknown {
    switch (call.method) {
      case 'GET':
        // Only the include is passed on, so a "where" or "limit" in the filter can't empty the
        // one-element list.
        return this.select(call, model, [record], { include: filter.include })[0];
      case 'PUT':
      case 'PATCH':
        return this.store.update(model, record.id, this.writable(call, model, call.body, record));
      case 'DELETE':
        this.remove(call, model, record);
        return { count: 1 };
      default:
        throw this.noSuchMethod(call);
    }
  }

  private onRelation(
    call: Call,
    owner: Row,
    relation: RelationDefinition,
    childText: string | undefined,
    filter: Filter,
  ): unknown {
    const { model, relationType, keyFrom, keyTo } = relation;
    if (relationType === 'hasManyThrough')
      throw new Refusal(501, `The local cloud does not follow "${relation.name}".`);
    if (relationType === 'belongsTo') {
      if (call.method !== 'GET') throw this.noSuchMethod(call);
      return visibleRecord(this.store, call.personId, model, owner[keyFrom]);
    }
    const children = this.store.where(model, { [keyTo]: owner.id });
    if (childText !== undefined) {
      // The search runs among the owner's children only, so an id that exists under another owner
      // is answered as not found.
      const child = children.find((candidate) => candidate.id === parseId(model, childText));
      if (!child) throw notFound(model, childText);
      const result = this.onOne(call, model, child, filter);
      // Deleting through a relation has an empty answer, whereas deleting the record directly
      // answers with a count.
      return call.method === 'DELETE' ? undefined : result;
    }
    switch (call.method) {
      case 'GET': {
        const found = this.select(call, model, children, filter);
        return relationType === 'hasOne' && found.length ? found[0] : found;
      }
      case 'POST':
        // The owner's id is passed as a parent field, which wins over the same key in the body and
        // needs no second visibility check.
        return this.create(call, model, { [keyTo]: owner.id });
      case 'DELETE':
        for (const child of children) this.remove(call, model, child);
        return undefined;
      default:
        throw this.noSuchMethod(call);
    }
  }

  /** One record from a record, a list from a list. All of them are checked before the first is stored. */
  private create(call: Call, model: string, parent: Fields = {}): unknown {
    if (model === 'Person') throw new Refusal(422, 'People are created by signing up.');
    const bodies = Array.isArray(call.body) ? call.body : [call.body ?? {}];
    // This pass covers the whole list before the store is written, so a refused member in the
    // third record leaves the first two unstored too.
    const fields = bodies.map((body) => ({ ...this.writable(call, model, body, undefined, parent), ...parent }));
    const created = fields.map((each, index) => {
      // Only a breaker may bring its own id. Reading it from the body can't fail on null, because
      // the pass above has refused bodies that are no records.
      const ownId = model === 'ResidentialBreaker' ? parseId(model, String(bodies[index].id ?? '')) : undefined;
      if (ownId !== undefined && this.store.get(model, ownId)) throw new Refusal(422, `The id "${ownId}" is taken.`);
      const record = this.store.add(model, each, ownId);
      this.store.add('Maker', { personId: call.personId }, `${model}/${record.id}`);
      return record;
    });
    return Array.isArray(call.body) ? created : created[0];
  }

  private remove(call: Call, model: string, record: Row): void {
    // A record that only the cloud writes can still be deleted by the person it names, for
    // instance to give up their own permission.
    const refused =
      catalogue.has(model) ||
      (model === 'Residence' && !owns(this.store, call.personId, record)) ||
      (writtenByTheCloud.test(model) && record.personId !== call.personId);
    if (refused) throw new Refusal(405, `This ${model} can't be deleted by this person.`);
    // Read before the removal, which may take these permissions along; afterwards the accounts
    // could no longer be found.
    const accounts = model === 'Person' ? this.store.where('ResidentialPermission', { personId: record.id }) : [];
    removeWithChildren(this.store, model, record.id);
    if (model !== 'Person') return;
    this.persons.forget(record.id);
    for (const { residentialAccountId } of accounts) {
      // An account goes with its last permission: if two people share it, it survives the first
      // removal and not the second. Permissions without an account are skipped.
      const isLeft = !this.store.where('ResidentialPermission', { residentialAccountId }).length;
      if (residentialAccountId && isLeft) removeWithChildren(this.store, 'ResidentialAccount', residentialAccountId);
    }
  }

  private fields(body: unknown): Fields {
    if (typeof body !== 'object' || body === null || Array.isArray(body))
      throw new Refusal(400, 'The body has to be a record.');
    return body;
  }

  /** What of a body may be stored. Relation lists in it, which the app sends along, are not the record's own. */
  private writable(call: Call, model: string, body: unknown, stored?: Row, parent: Fields = {}): Fields {
    if (catalogue.has(model) || writtenByTheCloud.test(model))
      throw new Refusal(405, `A ${model} is written by the cloud only.`);
    const relations = definitions.get(model)?.relations ?? {};
    // Dropped members are ignored silently, not refused. A new record may name its home, but an
    // update can't move it to another one.
    const dropped = new Set([...Object.keys(relations), ...(stored ? settledKeys : ['id'])]);
    if (model === 'Person') for (const name of personSecrets) dropped.add(name);
    if (model === 'Residence') dropped.add('transferPending');
    const fields = Object.fromEntries(Object.entries(this.fields(body)).filter(([name]) => !dropped.has(name)));

    for (const { relationType, model: above, keyFrom } of Object.values(relations)) {
      if (relationType !== 'belongsTo' || fields[keyFrom] === undefined || keyFrom in parent) continue;
      const target = this.store.get(above, fields[keyFrom]);
      // Pointing at a record that the person can't see gets the same answer as a missing one.
      if (target && !sees(this.store, call.personId, above, target)) throw notFound(above, target.id);
    }
    if (model === 'Person' && 'email' in fields) fields['email'] = this.persons.freeEmail(fields['email'], stored?.id);
    // The merge supplies the scope for a partial update: a body with just a name still gets its
    // home from the stored record, and a parent key comes last.
    this.refuseTakenName(model, { ...stored, ...fields, ...parent }, stored);
    return fields;
  }

  private refuseTakenName(model: string, record: Fields, stored?: Row): void {
    const scope = nameScopes[model];
    const name = typeof record['name'] === 'string' ? record['name'].trim().toLowerCase() : '';
    // An unchanged name passes, so sending back a whole record works. Button activities neither
    // claim a name nor are blocked by one.
    if (!scope || !name || record['name'] === stored?.name || record['isButtonActivity']) return;
    // Names are compared trimmed and in lower case, so " Kitchen" clashes with "kitchen" in the
    // same scope. The record being updated doesn't clash with itself.
    const taken = this.store.where(model, { [scope]: record[scope] }).some(
      (other) =>
        other.id !== stored?.id &&
        !other.isButtonActivity &&
        String(other.name ?? '')
          .trim()
          .toLowerCase() === name,
    );
    if (taken) throw new Refusal(403, `The name "${record['name']}" is taken.`, 'DUPLICATE_NAME');
  }

  private parseFilter(text: string | undefined): Filter {
    if (!text) return {};
    try {
      // The text "null" is valid JSON, and the fallback turns it into an empty filter.
      return JSON.parse(text) ?? {};
    } catch {
      throw new Refusal(400, 'The filter is not JSON.');
    }
  }

  private select(call: Call, model: string, records: Row[], { where, order, limit, include }: Filter): Fields[] {
    let found = where ? records.filter((record) => matches(record, where)) : records;
    if (typeof order === 'string') {
      const [member, direction] = order.split(' ');
      const sign = direction === 'DESC' ? -1 : 1;
      // Sorting works in place, hence the copy, which leaves the caller's list in its order. "name
      // DESC" flips the sign; any other direction sorts upwards.
      found = [...found].sort((a, b) => sign * (a[member] < b[member] ? -1 : a[member] > b[member] ? 1 : 0));
    }
    // Cutting comes before including, so related records are fetched only for what is returned.
    // Without a limit, the slice runs to the end.
    return found.slice(0, limit).map((record) => this.withIncluded(call, model, record, include));
  }

  private withIncluded(call: Call, model: string, record: Row, include: unknown): Fields {
    // Related records are attached to a copy, so they never become members of the stored record.
    const result: Fields = { ...record };
    const relations = definitions.get(model)?.relations;
    // Flattening lets a single include and a list of them take the same path.
    for (const wanted of include === undefined || !relations ? [] : [include].flat()) {
      const { relation: name, scope } =
        typeof wanted === 'string' ? { relation: wanted, scope: undefined } : ((wanted ?? {}) as Fields);
      if (!Object.hasOwn(relations!, name)) throw new Refusal(400, `${model} has no relation "${name}".`);
      const { relationType, model: target, keyFrom, keyTo } = relations![name];
      // The key pair serves both directions: a parent is found by the key this record holds,
      // children by the key that they hold.
      const found = this.store.where(target, { [keyTo]: record[keyFrom] });
      if (relationType === 'belongsTo') {
        // A parent that the person can't see is left out without an error.
        if (found[0] && sees(this.store, call.personId, target, found[0]))
          result[name] = this.select(call, target, found, scope ?? {})[0];
      } else {
        // The scope is a filter of its own and may hold another include, so this recursion goes as
        // deep as the request nests.
        const children = this.select(call, target, found, scope ?? {});
        // An empty "hasMany" still gives an empty list, while an empty "hasOne" leaves the member
        // out.
        if (relationType === 'hasMany') result[name] = children;
        else if (children.length) result[name] = children[0];
      }
    }
    return result;
  }

  private noSuchMethod({ method, path }: Call): Refusal {
    return new Refusal(404, `There is no method to handle ${method} /${path.join('/')}.`);
  }
}

function matches(record: Row, where: Fields): boolean {
  // All entries have to hold, so an empty condition matches every record. An "or" entry needs just
  // one of its clauses and can stand beside other members.
  return Object.entries(where).every(([name, wanted]) => {
    if (name === 'or' && Array.isArray(wanted)) return wanted.some((clause) => matches(record, clause));
    if (typeof wanted === 'object' && wanted !== null)
      throw new Refusal(400, `The local cloud can't filter by ${JSON.stringify(where)}.`);
    // A missing member counts as null, so asking for null also finds records that never had it.
    // The comparison is strict: the text "5" doesn't match the number 5.
    return (record[name] ?? null) === wanted;
  });
}
