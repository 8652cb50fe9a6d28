import type { Observable } from 'rxjs';
import { liveRecord } from '../../core/util/live-record';
import { optObject } from '../../core/util/values';
import {
  filterModelStateChangeEventByAction,
  filterModelStateChangeEventById,
  HMModelChangeActionType,
  HMSerializedModelName,
  HomeKitModelStateChange,
} from './hm-change-events';
import type { HMDatabase, HMDatabaseModelTable } from './hm-database';
import type { HomeKitApiDriver } from './homekit-api-driver';

export interface HomeKitState {
  id: string;
}

export interface HomeKitEntityClass<Model extends HomeKitEntity> {
  new (database: HMDatabase, id: string, state: Model['state']): Model;
  readonly serializedName: HMSerializedModelName;
}

/**
 * One object of the phone's HomeKit. It names others by id and finds them anew at every access. Tables hand out proxies
 * of their models, so `this` need not be the object that a caller holds: compare ids.
 */
export class HomeKitEntity<State extends HomeKitState = HomeKitState> {
  declare static readonly serializedName: HMSerializedModelName;

  /** A live record: views follow its fields. Its lists are replaced whole. */
  readonly state: State;

  constructor(
    readonly database: HMDatabase,
    readonly id: string,
    state: State,
  ) {
    this.state = liveRecord(optObject(state));
  }

  get modelTable(): HMDatabaseModelTable {
    return this.database.mTableMap.get((this.constructor as typeof HomeKitEntity).serializedName)!;
  }

  get driver(): HomeKitApiDriver {
    return this.database.driver;
  }

  get isOrphanReference(): boolean {
    return !this.modelTable.has(this.id);
  }

  /** Of this model alone: an accessory's don't carry those of its characteristics. */
  get changes(): Observable<HomeKitModelStateChange> {
    return this.modelTable.homeKitEvents.pipe(filterModelStateChangeEventById(this.id));
  }

  get onSave(): Observable<HomeKitModelStateChange> {
    return this.changes.pipe(filterModelStateChangeEventByAction(HMModelChangeActionType.saved));
  }

  get onDelete(): Observable<HomeKitModelStateChange> {
    return this.changes.pipe(filterModelStateChangeEventByAction(HMModelChangeActionType.deleted));
  }

  onRemoveFromDatabase(): void {
    this.modelTable.delete(this.id);
  }

  removeChildEntities(children: readonly (HomeKitEntity | undefined)[]): void {
    for (const child of children) child?.onRemoveFromDatabase();
  }

  toJSON(): State {
    return structuredClone({ ...this.state });
  }

  /** A field that is named without a value is cleared; one that is not named stays. */
  updateState(changes: Partial<State> | undefined): this {
    for (const [field, value] of Object.entries(changes ?? {})) {
      if (field !== 'id') this.state[field as keyof State] = value;
    }
    return this;
  }
}

/** The base class of one kind of model: each field of the kind's default state is a read-only property. */
export function entityOfKind<State extends HomeKitState>(name: HMSerializedModelName, createState: () => State) {
  class Kind extends HomeKitEntity<State> {
    static override readonly serializedName = name;
  }
  for (const field of Object.keys(createState()).filter((field) => field !== 'id')) {
    Object.defineProperty(Kind.prototype, field, {
      get(this: Kind) {
        return this.state[field as keyof State];
      },
    });
  }
  return Kind as unknown as HomeKitEntityClass<HomeKitEntity<State> & Readonly<State>>;
}

export const idsOf = (models: readonly HomeKitEntity[]): string[] => models.map(({ id }) => id);
