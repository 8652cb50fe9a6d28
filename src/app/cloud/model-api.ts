/*
 * Builds the Angular service class behind a cloud model from that model's entry in the table. At
 * run time `operationsOf` turns the entry into operation texts, and `addOperations` makes each a
 * prototype method that hands its text and its arguments to the inherited `call`. The types walk
 * the same table at compile time and give those methods their signatures. Nothing compares the
 * two, so a changed template needs the matching change in `Signatures` or in the types that pick
 * from it. The methods reach the prototype with the first instance, not when the class is made.
 */
import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { CloudRelationApi, HeaderHook, RecordId } from './cloud-model-api';
import { CloudModelRecords, CloudOperations } from './cloud-records';
import { ModelEntry, ModelName, modelTable, RelationKind } from './model-table';

/** What each kind of relation adds to a service, in the notation of the model table. `*` stands for the relation. */
const toOne = { 'get*': 'GET /:id/* :id refresh={}' };
/**
 * The words behind the path stand in the order of the method's parameters, which `Signatures`
 * repeats: `updateById*` takes id, fk and data, just as `updateChild` does.
 */
const toMany = {
  'findById*': 'GET /:id/*/:fk :id :fk',
  'destroyById*': 'DELETE /:id/*/:fk :id :fk',
  'updateById*': 'PUT /:id/*/:fk :id :fk @data',
  'get*': 'GET /:id/* :id filter={}',
  'create*': 'POST /:id/* :id @data',
  'delete*': 'DELETE /:id/* :id',
  'count*': 'GET /:id/*/count :id where={}',
  'createMany*': 'POST /:id/* :id @list=[]',
};
const relationOperations: Record<RelationKind, Record<string, string>> = {
  belongsTo: toOne,
  hasOne: {
    ...toOne,
    'create*': 'POST /:id/* :id @data',
    'update*': 'PUT /:id/* :id @data',
    'destroy*': 'DELETE /:id/* :id',
    'createMany*': 'POST /:id/* :id @list=[]',
  },
  hasMany: toMany,
  hasManyThrough: {
    ...toMany,
    'link*': 'PUT /:id/*/rel/:fk :id :fk @data',
    'unlink*': 'DELETE /:id/*/rel/:fk :id :fk',
    'exists*': 'HEAD /:id/*/rel/:fk :id :fk',
  },
};

type Table = typeof modelTable;
/**
 * An entry without the kind gives `never`, and `Named` over `never` has no members, so the
 * intersection in `ModelApi` gains nothing from it.
 */
type Relations<M extends ModelName, K extends RelationKind> =
  Table[M] extends Record<K, readonly (infer R)[]> ? R & string : never;
/**
 * The order of the cases matters: "iotSwitches" has to meet "ches" before the plain "s", which
 * would leave "iotSwitche". A word such as "people" passes unchanged.
 */
type Singular<R extends string> = R extends `${infer Word}ies`
  ? `${Word}y`
  : R extends `${infer Word}ches`
    ? `${Word}ch`
    : R extends `${infer Word}s`
      ? Word
      : R;
type Related<R extends string> = ModelRecord<Capitalize<Singular<R>>>;

/** Operations of the relations `R`, under the names that `Prefix` and the relation make. */
type Named<R extends string, Prefix extends string, Kind extends keyof Signatures<unknown>> = {
  [Name in R as `${Prefix}${Capitalize<Name>}`]: Signatures<Related<Name>>[Kind];
};
interface Signatures<T> {
  getOne: (id: RecordId, refresh?: unknown, hook?: HeaderHook) => Observable<T>;
  getOneOrList: (id: RecordId, refresh?: unknown, hook?: HeaderHook) => Observable<T | T[]>;
  getMany: (id: RecordId, filter?: object | null, hook?: HeaderHook) => Observable<T[]>;
  count: (id: RecordId, where?: object | null, hook?: HeaderHook) => Observable<{ count: number }>;
  create: <Data extends Partial<T> | Partial<T>[]>(
    id: RecordId,
    data?: Data,
    hook?: HeaderHook,
  ) => Observable<Data extends unknown[] ? T[] : T>;
  createMany: (id: RecordId, list?: Partial<T>[], hook?: HeaderHook) => Observable<T[]>;
  update: (id: RecordId, data?: Partial<T>, hook?: HeaderHook) => Observable<T>;
  drop: (id: RecordId, hook?: HeaderHook) => Observable<unknown>;
  findChild: (id: RecordId, fk: RecordId, hook?: HeaderHook) => Observable<T>;
  updateChild: (id: RecordId, fk: RecordId, data?: Partial<T>, hook?: HeaderHook) => Observable<T>;
  dropChild: (id: RecordId, fk: RecordId, hook?: HeaderHook) => Observable<unknown>;
  linkChild: (id: RecordId, fk: RecordId, data?: object, hook?: HeaderHook) => Observable<unknown>;
}
type ToOne<R extends string> = Named<R, 'get', 'getOne'>;
type HasOne<R extends string> = Named<R, 'get', 'getOneOrList'> &
  Named<R, 'create', 'create'> &
  Named<R, 'update', 'update'> &
  Named<R, 'destroy', 'drop'> &
  Named<R, 'createMany', 'createMany'>;
type HasMany<R extends string> = Named<R, 'get', 'getMany'> &
  Named<R, 'findById', 'findChild'> &
  Named<R, 'destroyById', 'dropChild'> &
  Named<R, 'updateById', 'updateChild'> &
  Named<R, 'create', 'create'> &
  Named<R, 'createMany', 'createMany'> &
  Named<R, 'delete', 'drop'> &
  Named<R, 'count', 'count'>;
type HasManyThrough<R extends string> = HasMany<R> &
  Named<R, 'link', 'linkChild'> &
  Named<R, 'unlink' | 'exists', 'dropChild'>;

type ModelRecord<M extends string> = M extends keyof CloudModelRecords ? CloudModelRecords[M] : any;
interface PatchAttributes<T> {
  patchAttributes(id: RecordId, data?: Partial<T>, hook?: HeaderHook): Observable<T>;
}
interface PatchOrCreate<T> {
  patchOrCreate(data?: Partial<T>, hook?: HeaderHook): Observable<T>;
}
/**
 * `unknown` is the neutral part of an intersection, so a model without a patch verb gets no
 * members here. These conditions mirror the two checks on `entry.patch` in `operationsOf`.
 */
type Patch<M extends ModelName> = Table[M] extends { patch: string }
  ? PatchAttributes<ModelRecord<M>> &
      (Table[M] extends { patchOrCreate: false } ? unknown : PatchOrCreate<ModelRecord<M>>)
  : unknown;

type OperationNames<M extends ModelName> = Table[M] extends { operations: infer O } ? keyof O : never;
type TypedOperations<M extends ModelName> = M extends keyof CloudOperations ? CloudOperations[M] : unknown;
/**
 * Hand-written signatures win. Every other operation of the table gets a loose one, because `keyof
 * unknown` is `never` and `Exclude` then leaves all names in.
 */
type Operations<M extends ModelName> = TypedOperations<M> & {
  [Name in Exclude<OperationNames<M>, keyof TypedOperations<M>>]: (...values: unknown[]) => Observable<any>;
};

export type ModelApi<M extends ModelName> = CloudRelationApi<ModelRecord<M>> &
  ToOne<Relations<M, 'belongsTo'>> &
  HasOne<Relations<M, 'hasOne'>> &
  HasMany<Relations<M, 'hasMany'>> &
  HasManyThrough<Relations<M, 'hasManyThrough'>> &
  Patch<M> &
  Operations<M>;

function operationsOf(model: ModelName): Record<string, string> {
  const entry: ModelEntry = modelTable[model];
  const operations: Record<string, string> = { ...entry.operations };
  if (entry.patch) operations['patchAttributes'] = `${entry.patch} /:id :id @data`;
  if (entry.patch && entry.patchOrCreate !== false) operations['patchOrCreate'] = `${entry.patch} / @data`;
  for (const [kind, templates] of Object.entries(relationOperations)) {
    for (const relation of entry[kind as RelationKind] ?? []) {
      const capitalized = relation.charAt(0).toUpperCase() + relation.slice(1);
      for (const [name, operation] of Object.entries(templates)) {
        // "areas" of Installation turns `findById*` into `findByIdAreas` with "GET /:id/areas/:fk
        // :id :fk". An equal name already in `operations` is replaced. `replace` with a string
        // changes the first `*` alone, so a template may hold just one.
        operations[name.replace('*', capitalized)] = operation.replace('*', relation);
      }
    }
  }
  return operations;
}

function addOperations(prototype: object, model: ModelName): void {
  for (const [name, operation] of Object.entries(operationsOf(model))) {
    Object.defineProperty(prototype, name, {
      value(this: { call(operation: string, ...values: unknown[]): unknown }, ...values: unknown[]) {
        return this.call(operation, ...values);
      },
    });
  }
}

/** The class behind a model's service: the base operations and everything that the model table says of the model. */
export function modelApi<M extends ModelName>(model: M): (new () => ModelApi<M>) & { prototype: ModelApi<M> } {
  // One flag for each call of `modelApi`. `defineProperty` makes properties that can't be
  // redefined, so a second instance running `addOperations` again would throw a TypeError.
  let isComplete = false;
  @Injectable({ providedIn: 'root' })
  class Api extends CloudRelationApi {
    constructor() {
      super();
      // Of a hundred services an app start needs ten.
      if (!isComplete) addOperations(Api.prototype, model);
      isComplete = true;
    }
  }
  // On the prototype from the start, so the name can be read while `super()` still runs. It can't
  // be overwritten by assignment.
  Object.defineProperty(Api.prototype, 'modelName', { value: model });
  return Api as unknown as ReturnType<typeof modelApi<M>>;
}
