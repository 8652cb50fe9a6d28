import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { getLoggerForName } from '../util/logging';
import { PivotMap } from '../util/pivot-map';
import { SerializationTransportContext } from '../util/serialization';
import { ModelManagerBase } from './model-manager-base';

interface Lamp {
  id: number;
  power?: string;
  level?: number;
  name?: string;
}

class LampManager extends ModelManagerBase<Lamp> {
  protected readonly logger = getLoggerForName('LampManager');
}

/** Answers when the test says so. */
function fakeCloud() {
  const calls: { call: string; reply: Subject<Lamp> }[] = [];
  const open = (call: string) => {
    const reply = new Subject<Lamp>();
    calls.push({ call, reply });
    return reply;
  };
  return {
    calls,
    patchAttributes: (id: number | string, attributes: object) => open(`patch ${id} ${JSON.stringify(attributes)}`),
    findById: (id: number | string) => open(`find ${id}`),
    deleteById: (id: number | string) => open(`delete ${id}`),
  };
}

function mockList() {
  const stored = new Map<string, string>();
  return new SerializationTransportContext({
    getItem: async (key) => stored.get(key) ?? '',
    setItem: async (key, value) => stored.set(key, value),
    remove: async (key) => stored.delete(key),
  }).createSerializedArrayManager<Lamp>();
}

describe('ModelManagerBase', () => {
  let table: PivotMap<Lamp>;
  let cloud: ReturnType<typeof fakeCloud>;
  let lamps: LampManager;
  const answer = (index: number, record: Lamp) => cloud.calls[index].reply.next(record);

  beforeEach(() => {
    table = new PivotMap<Lamp>();
    table.upsert({ id: 1, power: 'OFF', level: 10 });
    cloud = fakeCloud();
    lamps = new LampManager(table, cloud);
  });
  afterEach(() => {
    // A call without an answer would fail seconds later, during another test.
    for (const { reply } of cloud.calls) reply.next({ id: 1 });
    vi.useRealTimers();
  });

  it('shows a change at once and then what the cloud made of it', async () => {
    const patch = lamps.patch(1, { id: 1, power: 'ON' });
    expect(table.get(1)?.power).toBe('ON');
    expect(cloud.calls[0].call).toBe('patch 1 {"power":"ON"}');
    answer(0, { id: 1, power: 'ON', level: 80 });
    expect(await patch).toBe(table.get(1));
    expect(table.get(1)?.level).toBe(80);
  });

  it.each([
    ['in order', [0, 1]],
    ['late', [1, 0]],
  ])('keeps the newer of two writes when the older is answered %s', async (_, order) => {
    const patches = [lamps.patch(1, { level: 20 }), lamps.patch(1, { level: 30 })];
    for (const index of order) {
      answer(index, { id: 1, power: 'OFF', level: [20, 30][index] });
      await patches[index];
      expect(table.get(1)?.level).toBe(30);
    }
  });

  it('keeps an unanswered write of another member', async () => {
    void lamps.patch(1, { power: 'ON' });
    const level = lamps.patch(1, { level: 30 });
    answer(1, { id: 1, power: 'OFF', level: 30 });
    await level;
    expect(table.get(1)).toEqual({ id: 1, power: 'ON', level: 30 });
  });

  it.each<[string, number[], number]>([
    ['the newer one stands when the older fails', [0], 30],
    ['the value before both comes back when both fail', [0, 1], 10],
    ['in either order', [1, 0], 10],
  ])('two writes: %s', async (_, failing, level) => {
    const patches = [lamps.patch(1, { level: 20 }), lamps.patch(1, { level: 30 })];
    for (const index of failing) {
      cloud.calls[index].reply.error('Server error');
      await expect(patches[index]).rejects.toBe('Server error');
    }
    expect(table.get(1)?.level).toBe(level);
  });

  it('puts the old value back after 5 s without an answer, unless somebody changed it again', async () => {
    vi.useFakeTimers();
    const patch = lamps.patch(1, { power: 'ON', level: 50 });
    table.upsertByKey(1, { level: 60 });
    const failure = expect(patch).rejects.toThrow(/timeout/i);
    await vi.advanceTimersByTimeAsync(5000);
    await failure;
    expect(table.get(1)).toEqual({ id: 1, power: 'OFF', level: 60 });
    // The change was made all the same, only its answer got lost.
    answer(1, { id: 1, power: 'ON', level: 60 });
    await vi.waitFor(() => expect(table.get(1)?.power).toBe('ON'));
  });

  it.each([
    ['a cut connection', 'Server error', false, 'OFF', true],
    ['a cut connection after the live confirmation', 'Server error', true, 'ON', true],
    ['a gateway time-out after the live confirmation', { statusCode: 504 }, true, 'ON', true],
    ['a refusal', { statusCode: 422 }, false, 'OFF', false],
  ])('after %s the row shows what is known, and doubt asks the cloud', async (_, error, isConfirmed, power, asks) => {
    const patch = lamps.patch(1, { power: 'ON' });
    if (isConfirmed) table.upsertByKey(1, { power: 'ON' });
    cloud.calls[0].reply.error(error);
    await expect(patch).rejects.toBe(error);
    expect([table.get(1)?.power, cloud.calls[1]?.call === 'find 1']).toEqual([power, asks]);
  });

  it('keeps the newest of quick taps while the cloud still tells of the older ones, and then listens again', async () => {
    const patches = ['ON', 'OFF', 'ON'].map((power) => lamps.patch(1, { power }));
    const shown = ['ON', 'OFF', 'ON', 'OFF'].map((power) => table.upsertByKey(1, { power }).power);
    expect(shown).toEqual(['ON', 'ON', 'ON', 'OFF']);
    for (const { reply } of cloud.calls) reply.error({ statusCode: 422 });
    await Promise.allSettled(patches);
    expect(table.get(1)?.power).toBe('OFF');
  });

  it('keeps what somebody changed after the write and before its answer', async () => {
    const patch = lamps.patch(1, { power: 'ON' });
    for (const power of ['ON', 'OFF']) table.upsertByKey(1, { power });
    answer(0, { id: 1, power: 'ON' });
    await patch;
    expect(table.get(1)?.power).toBe('OFF');
  });

  it('takes a second write of the same value for no confirmation', async () => {
    const patches = [lamps.patch(1, { power: 'ON' }), lamps.patch(1, { power: 'ON' })];
    for (const index of [0, 1]) cloud.calls[index].reply.error({ statusCode: 422 });
    await Promise.allSettled(patches);
    expect(table.get(1)?.power).toBe('OFF');
  });

  it('does not bring a removed row back', async () => {
    const patch = lamps.patch(1, { power: 'ON' });
    table.delete(1);
    answer(0, { id: 1, power: 'ON' });
    await patch;
    expect(table.has(1)).toBe(false);
  });

  it('keeps the row when the cloud does not delete it', async () => {
    const removal = lamps.removeById(1);
    cloud.calls[0].reply.error('Server error');
    await expect(removal).rejects.toBe('Server error');
    expect(table.has(1)).toBe(true);
  });

  it('keeps mock models to itself and to its list', async () => {
    const list = mockList();
    lamps = new LampManager(table, cloud, list);
    await lamps.saveMockModel({ id: 7, name: 'Mock' });
    await lamps.patch(7, { power: 'ON' });
    expect(await lamps.loadById(7, true)).toBe(table.focus);
    const restarted = new LampManager(new PivotMap<Lamp>(), cloud, list);
    await restarted.loadMockModels();
    expect(restarted.mockedModels).toEqual([{ id: 7, name: 'Mock', power: 'ON' }]);
    await lamps.removeById(7);
    expect([table.has(7), await list.load(), cloud.calls]).toEqual([false, [], []]);
  });

  it('changes only their own mocks in the stored list when writes meet a table that has lost them', async () => {
    const list = mockList();
    await list.save([7, 8, 9].map((id) => ({ id, name: `Mock ${id}` })));
    lamps = new LampManager(table, cloud, list);
    await lamps.loadMockModels();
    table.resetMany([]);
    await Promise.all([lamps.patch(7, { power: 'ON' }), lamps.removeById(9), lamps.saveMockModel({ id: 10 })]);
    expect(await list.load()).toEqual([{ id: 7, name: 'Mock 7', power: 'ON' }, { id: 8, name: 'Mock 8' }, { id: 10 }]);
  });
});
