/*
 * Exercises stored entries first over a plain in-memory object, then over a simulated preferences
 * service that keeps its records per person. Each test takes a fresh store from one of the two
 * helpers, acts through the context, and compares what the entries return with what the store
 * really holds. The simulated service answers reads and writes 10 ms late, so those tests start
 * their promises, advance the fake clock and await only then; awaiting first would hang.
 */
import { defer, delay, NEVER, of, throwError } from 'rxjs';
import { PreferenceManager, PreferenceRecord } from './preference-manager';
import { SerializationTransportContext } from './serialization';

function memory(store: Record<string, string> = {}) {
  const transport = {
    store,
    // An absent key reads as empty text, which a text entry returns unchanged and a JSON entry
    // decodes to undefined.
    getItem: async (key: string) => store[key] ?? '',
    setItem: async (key: string, value: string) => void (store[key] = value),
    remove: async (key: string) => delete store[key],
  };
  return { store, transport, context: new SerializationTransportContext(transport) };
}

describe('stored entries', () => {
  it('keep texts as texts and everything else as JSON', async () => {
    const { store, context } = memory();
    await context.createEntry('plain').save('42');
    await context.createEntry('json').createTransform().save('42');
    // The quotes in the JSON form keep the text "42" from coming back as the number 42.
    expect(store).toEqual({ plain: '42', json: '"42"' });
    expect(await context.createEntry('plain').load()).toBe('42');
    expect(await context.createEntry('json').createTransform().load()).toBe('42');
    expect(await context.createEntry('absent').load()).toBe('');
    expect(await context.createEntry('absent').createTransform().load()).toBeUndefined();
  });

  it('are found under the prefix that holds at the time', async () => {
    const { store, context } = memory();
    const sorting = context.createSubContext('sorting$');
    const rooms = sorting.createTransformMap().findOrCreate('rooms');
    // The prefix is joined to the key at each load and save, so the entry made before this change
    // still writes under the new prefix.
    sorting.config.keyPrefix = 'sorting$residence:42$';
    await rooms.save([2, 1]);
    // A sub-context copies its parent's prefix when it is created; made before the change above,
    // this one would have stayed under 'sorting$'.
    await sorting.createSubContext('a$').createEntry('b').save('c');
    expect(store).toEqual({ 'sorting$residence:42$rooms': '[2,1]', 'sorting$residence:42$a$b': 'c' });
  });

  it('keep a value saved while a read was under way', async () => {
    const { context } = memory({ home: '1' });
    const entry = context.createEntry('home');
    // The read already picks up '1' here, but the save raises the entry's save count before the
    // answer is taken in, so load drops '1' and returns '2'.
    const read = entry.load();
    const write = entry.save('2');
    expect(entry.value).toBe('2');
    expect(await read).toBe('2');
    await write;
  });

  it('read lazily once, and lists only where a list is stored', async () => {
    const { store, context } = memory({ a$values: '{"no":"list"}', b: '1' });
    const entry = context.createEntry('b');
    await entry.lazyLoad();
    // Changed behind the entry's back: a second real read would give '2'.
    store['b'] = '2';
    expect(await entry.lazyLoad()).toBe('1');
    const list = context.createSubContext('a$').createSerializedArrayManager<number>();
    // The stored JSON is an object and no array, so the manager gives an empty list instead of
    // failing.
    expect(await list.load()).toEqual([]);
    await list.save([1]);
    expect([list.values(), store['a$values']]).toEqual([[1], '[1]']);
  });
});

describe('preferences kept in the cloud', () => {
  function cloud() {
    const records: PreferenceRecord[] = [];
    const api = {
      personId: 1,
      getCurrentUserId: () => api.personId,
      getPreferences: vi.fn(() => {
        // Fixed when the request is made, so a later change of person doesn't alter whose records
        // it returns.
        const personId = api.personId;
        return defer(() => of(records.filter((record) => record.personId === personId)).pipe(delay(10)));
      }),
      createPreferences: vi.fn((record: PreferenceRecord) =>
        defer(() => {
          // The id is the place in the list plus one, which is how updates and removals find the
          // record again.
          const stored = { ...record, id: records.length + 1, personId: api.personId };
          records.push(stored);
          return of(stored).pipe(delay(10));
        }),
      ),
      updateByIdPreferences: vi.fn((id: number, record: PreferenceRecord) =>
        defer(() => of(Object.assign(records[id - 1], record)).pipe(delay(10))),
      ),
      destroyByIdPreferences: vi.fn((id: number) => defer(() => of(records.splice(id - 1, 1)))),
    };
    return { api, records, context: new PreferenceManager(api, 'APP').serializationContext };
  }
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('make one record a key, however quickly it is saved, and the last value stays', async () => {
    const { records, context } = cloud();
    const order = context.createEntry('rooms');
    // All three saves start before any answer arrives, and two entry objects share the key, so the
    // saves have to be put in order below the entries.
    const saves = Promise.all([order.save('a'), order.save('b'), context.createEntry('rooms').save('c')]);
    await vi.advanceTimersByTimeAsync(100);
    await saves;
    expect(records).toEqual([{ id: 1, personId: 1, appId: 'APP', name: 'rooms', value: 'c' }]);
  });

  it('answer many reads by one request, own saves included', async () => {
    const { api, context } = cloud();
    const reads = Promise.all(['a', 'b'].map((key) => context.createEntry(key).load()));
    await vi.advanceTimersByTimeAsync(20);
    const save = context.createEntry('a').save('1');
    await vi.advanceTimersByTimeAsync(20);
    await save;
    expect([await reads, await context.createEntry('a').load()]).toEqual([['', ''], '1']);
    expect(api.getPreferences).toHaveBeenCalledTimes(1);
    // Just over two seconds later the earlier answer no longer serves. The load isn't awaited,
    // because the request must go out as soon as it is called.
    await vi.advanceTimersByTimeAsync(2001);
    void context.createEntry('a').load();
    expect(api.getPreferences).toHaveBeenCalledTimes(2);
  });

  it('read as saved while the save is still under way', async () => {
    const { records, context } = cloud();
    records.push({ id: 1, personId: 1, appId: 'APP', name: 'home', value: 'old' });
    const home = context.createEntry('home');
    // The save count rises before the load begins, so the entry's own guard doesn't apply here;
    // the transport itself has to answer 'new' while the record still says 'old'.
    const both = Promise.all([home.save('new'), home.load()]);
    await vi.advanceTimersByTimeAsync(50);
    await both;
    expect(home.value).toBe('new');
  });

  it('are asked for again after a request that got no answer', async () => {
    const { api, context } = cloud();
    // Only the first request stays silent; it has to be given up within the ten seconds below, or
    // the second read would wait on it too.
    api.getPreferences.mockReturnValueOnce(NEVER);
    const first = context.getItem('home').catch(() => 'failed');
    await vi.advanceTimersByTimeAsync(10_000);
    const second = context.getItem('home');
    await vi.advanceTimersByTimeAsync(10);
    expect([await first, await second]).toEqual(['failed', '']);
  });

  it('make no second record when the answer to the first got lost', async () => {
    const { api, records, context } = cloud();
    // The record is stored although the caller sees a failure, so the next save has to find and
    // update it rather than create another.
    api.createPreferences.mockImplementationOnce((record) => {
      records.push({ ...record, id: 1, personId: 1 });
      return throwError(() => 'Server error');
    });
    // Either save may be rejected here; what counts is the record left at the end.
    const saves = Promise.allSettled([context.setItem('home', 'a'), context.setItem('home', 'b')]);
    await vi.advanceTimersByTimeAsync(100);
    await saves;
    expect(records.map(({ value }) => value)).toEqual(['b']);
  });

  it('belong to one person: the next one sees and changes nothing of them', async () => {
    const { api, records, context } = cloud();
    const home = context.createEntry('home');
    const first = home.save('mine');
    await vi.advanceTimersByTimeAsync(50);
    await first;
    // The handler is attached at once, so the rejection that comes while the clock advances is
    // never unhandled.
    const late = home.save('too late').catch((error) => error.message);
    api.personId = 2;
    // A held value counts only for the owner it was taken for, so it reads as empty as soon as the
    // person changes.
    expect(home.value).toBe('');
    const second = home.save('yours');
    await vi.advanceTimersByTimeAsync(50);
    await second;
    expect(await late).toContain('former_person');
    expect(records.map((record) => [record.personId, record.value])).toEqual([
      [1, 'mine'],
      [2, 'yours'],
    ]);
  });
});
