import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PivotMap } from '../util/pivot-map';
import { HardbModelTableContext, NgHardbSessionService } from './model-table-cache';

interface Lamp {
  id: number;
  name?: string;
}
const lampClass = { getModelName: () => 'Lamp' };
const stored = () => localStorage.getItem('hardbSessionCache$Lamp$values');

let table: PivotMap<Lamp>;
let lamps: HardbModelTableContext<Lamp>;

beforeEach(() => {
  vi.useFakeTimers({ now: 1000 });
  localStorage.clear();
  table = new PivotMap<Lamp>();
  lamps = TestBed.inject(NgHardbSessionService).registerModelContext(lampClass, table);
});
afterEach(() => void vi.useRealTimers());

it('saves a table once it has been quiet for 5 s', async () => {
  table.upsert({ id: 1 });
  await vi.advanceTimersByTimeAsync(4000);
  table.upsert({ id: 2 });
  await vi.advanceTimersByTimeAsync(4000);
  expect(stored()).toBeNull();
  await vi.advanceTimersByTimeAsync(1000);
  expect([stored(), lamps.lastModified.getTime()]).toEqual(['[{"id":1},{"id":2}]', 10000]);
});

it('answers from the copy first, then waits for the cloud', async () => {
  localStorage.setItem('hardbSessionCache$Lamp$values', '[{"id":1,"name":"old"}]');
  let answer!: (records: Lamp[]) => void;
  const fetch = () => new Promise<Lamp[]>((resolve) => (answer = resolve));
  expect(await lamps.lazyLoad(fetch)).toEqual([{ id: 1, name: 'old' }]);
  await vi.advanceTimersByTimeAsync(6000);
  expect(lamps.lastModified.getTime()).toBe(0);
  answer([{ id: 1, name: 'new' }]);
  await vi.advanceTimersByTimeAsync(0);
  expect(table.get(1)?.name).toBe('new');
  const second = lamps.lazyLoad(fetch);
  answer([{ id: 2 }]);
  expect(await second).toEqual([{ id: 2 }]);
});

it('keeps rows that arrive while the copy is read', async () => {
  localStorage.setItem('hardbSessionCache$Lamp$values', '[{"id":1,"name":"old"},{"id":2}]');
  const restore = lamps.deserializeMapState();
  const row = table.upsert({ id: 1, name: 'new' });
  await restore;
  expect(table.get(1)).toBe(row);
  expect(table.values()).toEqual([{ id: 1, name: 'new' }, { id: 2 }]);
  await expect(lamps.deserializeMapState()).rejects.toThrow(HardbModelTableContext.ERR_INVALID_DESERIALIZE_STATE);
});

it('takes one table a model', () => {
  const session = TestBed.inject(NgHardbSessionService);
  expect(() => session.registerModelContext(lampClass, table)).toThrow(
    NgHardbSessionService.ERR_MODEL_CONTEXT_ALREADY_REGISTERED,
  );
  expect(session.forModel(lampClass)).toBe(lamps);
});
