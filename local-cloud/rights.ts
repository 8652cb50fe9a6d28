import { ModelDefinition, modelDefinition, modelNames } from '../src/app/cloud/model-table.ts';
import { notFound } from './refusal.ts';
import { Id, Row, Store } from './store.ts';

export const definitions = new Map<string, ModelDefinition>(modelNames.map((name) => [name, modelDefinition(name)]));

/** Everybody may read these; nobody writes them. */
export const catalogue = new Set(['HcsApp', 'HcsRole', 'Firmware']);

/** Records that open another one to a person, with the member that names it. */
const grants: Record<string, { permission: string; key: string }> = {
  ResidentialAccount: { permission: 'ResidentialPermission', key: 'residentialAccountId' },
  Residence: { permission: 'ResidentialPermission', key: 'residenceId' },
  ResidentialOrganization: { permission: 'ResidentialOrganizationPermission', key: 'residentialOrganizationId' },
};

/** The records that a record belongs to. */
function parents(store: Store, model: string, record: Row): [string, Row][] {
  return Object.values(definitions.get(model)?.relations ?? {})
    .filter((relation) => relation.relationType === 'belongsTo')
    .map((relation): [string, Row | undefined] => [relation.model, store.get(relation.model, record[relation.keyFrom])])
    .filter((parent): parent is [string, Row] => !!parent[1]);
}

/**
 * A person sees what belongs to something they see, up to their own person record, account, organization or a home
 * shared with them. What belongs to nothing is seen by the person who made it.
 */
export function sees(store: Store, personId: Id | undefined, model: string, record: Row, depth = 0): boolean {
  if (catalogue.has(model)) return true;
  if (personId === undefined || depth > 8) return false;
  if (model === 'Person') return record.id === personId;
  const grant = grants[model];
  const permissions = grant ? store.where(grant.permission, { personId, [grant.key]: record.id }) : [];
  if (permissions.some(({ status }) => status !== 'pending')) return true;
  const above = parents(store, model, record);
  if (above.length) return above.some(([parentModel, parent]) => sees(store, personId, parentModel, parent, depth + 1));
  return store.get('Maker', `${model}/${record.id}`)?.personId === personId;
}

/** Others may use a shared home, but only its owner invites people, removes them or deletes it. */
export function owns(store: Store, personId: Id | undefined, residence: Row): boolean {
  return parents(store, 'Residence', residence).some(([model, parent]) => sees(store, personId, model, parent));
}

/** The record, if the person may see it. Other people's records look like missing ones. */
export function visibleRecord(store: Store, personId: Id | undefined, model: string, id: Id | undefined): Row {
  const record = store.get(model, id);
  if (!record || !sees(store, personId, model, record)) throw notFound(model, id);
  return record;
}
