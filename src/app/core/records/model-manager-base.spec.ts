/*
 * Drives a model manager with a real change queue and table, while a hand-played cloud stands at
 * the far end. Each request to that cloud lands in a list with its own Subject, and a test settles
 * it by index, so the order of requests decides which index an answer needs. News that no request
 * asked for goes through the queue's timeline instead. Fake timers carry the waits, and the row in
 * the table is the main thing compared.
 */
import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ChangeQueue } from '../../cloud/change-queue';
import { getLoggerForName } from '../util/logging';
import { PivotMap } from '../util/pivot-map';
import { SerializationTransportContext } from '../util/serialization';
import { ModelManagerBase } from './model-manager-base';

type Lamp = { id: number; power?: string; level?: number; name?: string };

class LampManager extends ModelManagerBase<Lamp> {
  protected readonly logger = getLoggerForName('LampManager');
}

/** Answers when the test says so. */
function fakeCloud(queue: ChangeQueue) {
  const calls: { call: string; reply: Subject<Lamp> }[] = [];
  const open = (call: string) => {
    const reply = new Subject<Lamp>();
    calls.push({ call, reply });
    return reply;
  };
  // Shared by the manager's own loads and the queue's look-ups after a lost reply, so both show up
  // in the list of calls.
  const findById = (id: number | string) => open(`find ${id}`);
  return {
    calls,
    findById,
    patchAttributes: (id: number | string, attributes: object) =>
      queue.add<Lamp>('Lamp', id, attributes, {
        // Runs when the queue sends, not when the change is asked for, so a waiting change has no
        // entry in the list yet.
        send: (members) => open(`patch ${id} ${JSON.stringify(members)}`),
        find: () => findById(id),
      }),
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
  let queue: ChangeQueue;
  let cloud: ReturnType<typeof fakeCloud>;
  let lamps: LampManager;
  const answer = (index: number, record: Lamp) => cloud.calls[index].reply.next(record);
  // The default is a plain refusal. Errors that leave the outcome open have to be passed in.
  const fail = (index: number, error: unknown = { statusCode: 422 }) => cloud.calls[index].reply.error(error);
  // Goes through the timeline, so the row changes as news from the cloud and not as a local write.
  const tell = (news: Partial<Lamp>) => queue.timeline.hear(() => table.upsertByKey(1, news));
  // The async variant also lets promise callbacks run, so wait(0) is enough to flush them.
  const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  const calls = () => cloud.calls.map(({ call }) => call);

  beforeEach(() => {
    // Comes before the queue is made, so that whatever it schedules falls under the test's clock.
    vi.useFakeTimers();
    table = new PivotMap<Lamp>();
    queue = new ChangeQueue();
    queue.guard('Lamp', table);
    table.upsert({ id: 1, power: 'OFF', level: 10 });
    cloud = fakeCloud(queue);
    lamps = new LampManager(table, cloud);
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('shows a change at once and then what the cloud made of it', async () => {
    const patch = lamps.patch(1, { id: 1, power: 'ON', level: 200 });
    // No await is needed before this: patch runs up to its first await within the call, and by
    // then the row is changed and the request open.
    expect(table.get(1)).toEqual({ id: 1, power: 'ON', level: 200 });
    expect(calls()).toEqual(['patch 1 {"power":"ON","level":200}']);
    answer(0, { id: 1, power: 'ON', level: 100, name: 'Hall' });
    // The same object, not an equal one: patch gives back the table's row and falls back to the
    // reply only when there is no row.
    expect(await patch).toBe(table.get(1));
    expect(table.get(1)).toEqual({ id: 1, power: 'ON', level: 100, name: 'Hall' });
  });

  it('has one change under way, and sends what was asked for meanwhile together', async () => {
    const patches = [{ power: 'ON' }, { power: 'OFF' }, { level: 20 }, { level: 30 }].map((each) =>
      lamps.patch(1, each),
    );
    expect(calls()).toEqual(['patch 1 {"power":"ON"}']);
    answer(0, { id: 1, power: 'ON', level: 10 });
    await patches[0];
    // The reply said ON and 10, but the waiting changes lie on top of it: OFF, and 30 in place of
    // 20.
    expect(table.get(1)).toEqual({ id: 1, power: 'OFF', level: 30 });
    expect(calls().slice(1)).toEqual(['patch 1 {"power":"OFF","level":30}']);
    answer(1, { id: 1, power: 'OFF', level: 30 });
    await Promise.all(patches);
    expect(table.get(1)).toEqual({ id: 1, power: 'OFF', level: 30 });
  });

  it.each([
    ['is taken over by its change', true, 50],
    ['goes back to what the cloud told meanwhile', false, 30],
  ])('what a person is still choosing shows, and then %s', (_, isChosen, level) => {
    const takeBack = queue.preview('Lamp', 1, { level: 50 });
    tell({ level: 30 });
    // The preview of 50 covers the 30 that was just told. Taking it back uncovers 30, unless a
    // patch to 50 has been made by then.
    expect(table.get(1)?.level).toBe(50);
    if (isChosen) void lamps.patch(1, { level: 50 });
    takeBack();
    expect(table.get(1)?.level).toBe(level);
  });

  it('sends what waits as soon as the app is put away', () => {
    for (const power of ['ON', 'OFF']) void lamps.patch(1, { power });
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
    document.dispatchEvent(new Event('visibilitychange'));
    // The second request leaves although the first is still unanswered.
    expect(calls()).toEqual(['patch 1 {"power":"ON"}', 'patch 1 {"power":"OFF"}']);
  });

  it.each([
    ['in order', [0, 1]],
    ['late', [1, 0]],
  ])('waits a second at most, and keeps the newer of two changes when the older is answered %s', async (_, order) => {
    const patches = [lamps.patch(1, { level: 20, power: 'ON' }), lamps.patch(1, { level: 30 })];
    await wait(1000);
    for (const index of order) {
      // The second reply carries power OFF, which its change never named, so the row must keep ON
      // from the first change in both orders.
      answer(index, { id: 1, power: ['ON', 'OFF'][index], level: [20, 30][index] });
      await patches[index];
      expect(table.get(1)).toEqual({ id: 1, power: 'ON', level: 30 });
    }
  });

  it.each<[string, number[], number]>([
    ['the newer one stands when the older fails', [0], 30],
    ['the value before both comes back when both fail', [0, 1], 10],
    ['in either order', [1, 0], 10],
  ])('two changes: %s', async (_, failing, level) => {
    const patches = [lamps.patch(1, { level: 20 }), lamps.patch(1, { level: 30 })];
    await wait(1000);
    for (const index of failing) {
      fail(index);
      await expect(patches[index]).rejects.toEqual({ statusCode: 422 });
    }
    expect(table.get(1)?.level).toBe(level);
  });

  // The columns are the title, the error of the patch, the record a look-up then finds, whether
  // the patch succeeds, and the final row. A found record with power ON proves the change was
  // carried out, and its other members, such as level 60, are taken over too.
  it.each<[string, unknown, Lamp | undefined, boolean, Lamp]>([
    [
      'a cut connection that hid a success',
      'Server error',
      { id: 1, power: 'ON', level: 60 },
      true,
      { id: 1, power: 'ON', level: 60 },
    ],
    [
      'a gateway time-out that hid one',
      { statusCode: 504 },
      { id: 1, power: 'ON', level: 50 },
      true,
      { id: 1, power: 'ON', level: 50 },
    ],
    [
      'a request that never arrived',
      'Server error',
      { id: 1, power: 'OFF', level: 70 },
      false,
      { id: 1, power: 'OFF', level: 70 },
    ],
    ['a cloud that is away', 'Server error', undefined, false, { id: 1, power: 'OFF', level: 10 }],
  ])('after %s the cloud is asked what has become of a change', async (_, error, record, isDone, row) => {
    const patch = lamps.patch(1, { power: 'ON' });
    // Attached before the failure, so that the rejection already has a handler when it comes.
    const outcome = Promise.allSettled([patch]);
    fail(0, error);
    expect(table.get(1)?.power).toBe('ON');
    expect(calls()[1]).toBe('find 1');
    if (record) answer(1, record);
    // Call 0 is the patch, so the look-ups are calls 1 to 4. Each fails, and a second later the
    // next one must be open. After the fourth the patch gives up and the row returns to OFF and
    // 10.
    for (let look = 1; !record && look <= 4; look++) {
      fail(look, error);
      await wait(1000);
    }
    const [{ status }] = await outcome;
    expect([status, table.get(1)]).toEqual([isDone ? 'fulfilled' : 'rejected', row]);
  });

  it('asks also after 5 s of silence, but not after a refusal', async () => {
    const outcomes = Promise.allSettled([lamps.patch(1, { power: 'ON' })]);
    // As long as the manager's default time-out for a call.
    await wait(5000);
    expect(calls()[1]).toBe('find 1');
    answer(1, { id: 1, power: 'OFF' });
    expect((await outcomes)[0].status).toBe('rejected');
    const refused = lamps.patch(1, { level: 20 });
    // Calls 0 and 1 were the first patch and its look-up. The count of 3 below shows that the
    // refusal led to no fourth call.
    fail(2);
    await expect(refused).rejects.toEqual({ statusCode: 422 });
    expect([calls().length, table.get(1)]).toEqual([3, { id: 1, power: 'OFF', level: 10 }]);
  });

  it('keeps the newest of quick taps while the cloud still tells of the older ones, and then listens again', async () => {
    lamps.patchSafe(1, 'power', 'ON');
    lamps.patchSafe(1, 'power', 'OFF');
    await wait(1000);
    lamps.patchSafe(1, 'power', 'ON');
    await wait(1000);
    // Tells one piece of news and then reads the row, four times over. The first three match the
    // three taps and leave ON standing. The fourth matches none, so its OFF shows.
    const shown = ['ON', 'OFF', 'ON', 'OFF'].map((power) => (tell({ power }), table.get(1)?.power));
    expect(shown).toEqual(['ON', 'ON', 'ON', 'OFF']);
  });

  it('keeps what somebody changed after the change and before its answer', async () => {
    const patch = lamps.patch(1, { power: 'ON' });
    // ON is the news of the change itself. The OFF after it is newer than the change, so the late
    // reply with ON must not cover it.
    for (const power of ['ON', 'OFF']) tell({ power });
    answer(0, { id: 1, power: 'ON' });
    await patch;
    expect(table.get(1)?.power).toBe('OFF');
  });

  it('reads the record when other news came, but never that of the change', async () => {
    void lamps.patch(1, { power: 'ON', level: 20 });
    tell({ level: 50 });
    answer(0, { id: 1, power: 'ON', level: 20 });
    await wait(2999);
    // The news of 50 and the reply of 20 disagree. The row shows 20 until 3000 ms have passed,
    // when a look-up settles it at 50.
    expect([calls().length, table.get(1)?.level]).toEqual([1, 20]);
    await wait(1);
    answer(1, { id: 1, power: 'ON', level: 50 });
    await wait(0);
    expect(table.get(1)).toEqual({ id: 1, power: 'ON', level: 50 });
  });

  it('makes no row of a change that meets none', async () => {
    table.delete(1);
    const patch = lamps.patch(1, { power: 'ON' });
    expect(table.has(1)).toBe(false);
    fail(0, { statusCode: 404 });
    await expect(patch).rejects.toEqual({ statusCode: 404 });
    expect(table.has(1)).toBe(false);
  });

  it('does not bring a removed row back', async () => {
    // The patch is call 0 and the load call 1. Both are open when the row goes, and both replies
    // bring a full record that must not be put back.
    const [patch, load] = [lamps.patch(1, { power: 'ON' }), lamps.loadById(1)];
    queue.timeline.hear(() => table.delete(1));
    answer(0, { id: 1, power: 'ON' });
    answer(1, { id: 1, power: 'OFF' });
    await Promise.all([patch, load]);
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
    // An empty table with the same list stands for a new start of the app, so what it loads can
    // only come from storage.
    const restarted = new LampManager(new PivotMap<Lamp>(), cloud, list);
    await restarted.loadMockModels();
    expect(restarted.mockedModels).toEqual([{ id: 7, name: 'Mock', power: 'ON' }]);
    await lamps.removeById(7);
    // The empty list of calls covers the save, the patch, the load and the removal together.
    expect([table.has(7), await list.load(), cloud.calls]).toEqual([false, [], []]);
  });

  it('changes only their own mocks in the stored list when writes meet a table that has lost them', async () => {
    const list = mockList();
    await list.save([7, 8, 9].map((id) => ({ id, name: `Mock ${id}` })));
    lamps = new LampManager(table, cloud, list);
    await lamps.loadMockModels();
    // Empties the table but not the manager's set of mock ids, so 7 and 9 still count as mocks
    // without having rows.
    table.resetMany([]);
    // The three writes overlap, and each must start from the list the one before it left. Mock 8
    // is in no write and no longer in the table, yet it has to survive.
    await Promise.all([lamps.patch(7, { power: 'ON' }), lamps.removeById(9), lamps.saveMockModel({ id: 10 })]);
    expect(await list.load()).toEqual([{ id: 7, name: 'Mock 7', power: 'ON' }, { id: 8, name: 'Mock 8' }, { id: 10 }]);
  });
});
