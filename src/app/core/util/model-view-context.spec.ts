/*
 * Checks that a context reads and writes through its getter, copies inner records on a write and
 * reports each write made to a record.
 */
import { describe, expect, it } from 'vitest';
import { ModelViewContext } from './model-view-context';

describe('ModelViewContext', () => {
  // The stored null wins over the fallback 5, while the missing `a.b` takes it. Writing to that
  // path then creates the record `a`.
  it('reads and writes the record that the getter gives at that moment', () => {
    let record: Record<string, unknown> = { name: 'Lamp', room: null };
    const context = new ModelViewContext(() => record);
    record = { name: 'Fan', room: null };
    expect([context.get('name'), context.get('room', 5), context.get('a.b', 5)]).toEqual(['Fan', null, 5]);
    context.set(['a', 'b'], 1);
    expect(record['a']).toEqual({ b: 1 });
  });

  it('replaces an inner record instead of changing it', () => {
    const inner = { b: 1, c: 2 };
    const record = { a: inner };
    new ModelViewContext(() => record).set('a.b', 7);
    expect(record.a).toEqual({ b: 7, c: 2 });
    expect(inner.b).toBe(1);
  });

  // The old value is read before the write, so the second change carries 2 and 1. The first
  // carries 1 twice, which the distinct stream filters out.
  it('reports every write, and only real changes on the distinct stream', () => {
    const record = { level: 1 };
    const context = new ModelViewContext<{ level: number }>(() => record);
    const all: unknown[] = [];
    const distinct: unknown[] = [];
    context.propertyChanges.subscribe((change) => all.push([change.key, change.value, change.previousValue]));
    context.propertyChangesDistinct.subscribe((change) => distinct.push(change.value));
    context.set('level', 1);
    context.set('level', 2);
    expect(all).toEqual([
      ['level', 1, 1],
      ['level', 2, 1],
    ]);
    expect(distinct).toEqual([2]);
  });

  // `set` returns before it reaches the stream, so `told` stays empty.
  it('writes nothing without a record', () => {
    const context = new ModelViewContext<{ level: number }>(() => undefined);
    const told: unknown[] = [];
    context.propertyChanges.subscribe((change) => told.push(change));
    context.set('level', 2);
    expect([context.get('level', 3), told]).toEqual([3, []]);
  });
});
