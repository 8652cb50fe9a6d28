import { filter, type Observable, Subject } from 'rxjs';

/** A dotted path, or its keys. */
export type ValuePath = string | readonly string[];

export interface ModelViewChange<T> {
  source: T;
  key: ValuePath;
  value: unknown;
  previousValue: unknown;
}

type Json = Record<string, unknown>;

const keysOf = (path: ValuePath) => (typeof path === 'string' ? path.split('.') : path);
const isContainer = (value: unknown): value is Json => typeof value === 'object' && value !== null;

/**
 * Base of the view models that pages bind to a record. It keeps no copy: every access asks the getter for the
 * current record, so a row that is replaced or changed elsewhere shows at the next read.
 */
export class ModelViewContext<T extends object = Json> {
  private readonly changes = new Subject<ModelViewChange<T>>();

  readonly propertyChanges: Observable<ModelViewChange<T>> = this.changes.asObservable();

  /** Without writes that left the value as it was. */
  readonly propertyChangesDistinct = this.propertyChanges.pipe(
    filter((change) => change.value !== change.previousValue),
  );

  constructor(private readonly getSource: () => T | null | undefined) {}

  get source(): T | null | undefined {
    return this.getSource();
  }

  /** The fallback stands in for an absent value only; a stored null is given as it is. */
  get<V>(path: ValuePath, fallback?: V): V {
    let value: unknown = this.source;
    for (const key of keysOf(path)) value = isContainer(value) ? value[key] : undefined;
    return (value === undefined ? fallback : value) as V;
  }

  /** Without a record nothing is written and nobody is told. */
  set(path: ValuePath, value: unknown): void {
    const source = this.source;
    if (!source) return;
    const previousValue = this.get<unknown>(path);
    const [member, ...inner] = keysOf(path);
    const record = source as Json;
    record[member] = replaceAt(record[member], inner, value);
    this.changes.next({ source, key: path, value, previousValue });
  }

  destroy(): void {
    this.changes.complete();
  }
}

/** How a view model shows one attribute of its record. */
export interface ViewProperty {
  /** The record's name for it, where that differs from the view model's. */
  attribute?: string;
  /** Stands in for an absent value. */
  fallback?: unknown;
  /** Turns a written value into what the record keeps. */
  store?: (value: unknown) => unknown;
}

/** Gives the view models of a class one accessor for each property. */
export function defineViewProperties(
  view: { prototype: ModelViewContext<any> },
  properties: Record<string, ViewProperty>,
): void {
  for (const [name, { attribute = name, fallback, store }] of Object.entries(properties)) {
    Object.defineProperty(view.prototype, name, {
      get(this: ModelViewContext) {
        return this.get(attribute, fallback);
      },
      set(this: ModelViewContext, value: unknown) {
        this.set(attribute, store ? store(value) : value);
      },
    });
  }
}

/** Copies each record on the way down: only a whole new member of a live record tells its readers. */
function replaceAt(target: unknown, keys: readonly string[], value: unknown): unknown {
  if (!keys.length) return value;
  const [key, ...inner] = keys;
  const copy: Json = Array.isArray(target)
    ? ([...target] as unknown as Json)
    : { ...(isContainer(target) ? target : {}) };
  copy[key] = replaceAt(copy[key], inner, value);
  return copy;
}
