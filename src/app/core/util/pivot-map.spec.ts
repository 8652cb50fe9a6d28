/*
 * Puts the tables through merges, resets, removals, change events and focus moves, mostly on one
 * small table that is built anew before each test. Rows are compared by identity or by the order
 * of their ids, since callers hold on to live rows and lists follow arrival. The limited table and
 * the one with text keys are built in their own tests.
 */
import { PivotMap, StringBasePivotMap, StringPivotMap } from './pivot-map';

interface Row {
  id: number;
  name?: string | null;
  buttons?: number[];
}

describe('PivotMap', () => {
  let table: PivotMap<Row>;
  beforeEach(() => {
    table = new PivotMap<Row>();
    // Arrival order differs from numeric order, so the expected lists show that nothing is sorted
    // and that the head is row 3.
    table.upsertMany([{ id: 3, name: 'c' }, { id: 1, name: 'a' }, { id: 2 }]);
  });

  it('takes a number and its text for the same key', () => {
    // A merge skips the key member, so the stored id stays the number 3.
    table.upsert({ id: '3' as unknown as number, name: 'changed' });
    expect(table.get('3')).toBe(table.get(3));
    expect(table.get(3)).toEqual({ id: 3, name: 'changed' });
    // Empty text has to be turned down before conversion, as Number('') is 0 and would pass for a
    // key.
    expect([table.get(''), table.get(null), table.get(undefined), table.get('x')]).toEqual(Array(4).fill(undefined));
  });

  it('merges member by member: null is a value, nothing is none, lists are replaced', () => {
    const row = table.upsert({ id: 3, buttons: [1, 2] });
    table.upsert({ id: 3, name: undefined, buttons: [9] });
    // The first upsert returned the live row itself, so the later merge shows in it.
    expect(row).toEqual({ id: 3, name: 'c', buttons: [9] });
    table.upsertByKey(3, { name: null });
    expect(row.name).toBeNull();
    expect(table.upsertByKey('8', { name: 'new' })).toEqual({ id: 8, name: 'new' });
  });

  it('replaces the whole content, in order, without records that have no key', () => {
    // The second record with id 5 merges into the first and keeps its place in front.
    const rows = table.resetMany([{ id: 5 }, { name: 'lost' } as Row, ...table.values(), { id: 5, name: 'again' }]);
    expect(rows.map((row) => row.id)).toEqual([5, 3, 1, 2]);
    expect(rows[0].name).toBe('again');
    expect(table.resetMany(undefined)).toEqual([]);
  });

  it('removes what it has and ignores the rest', () => {
    table.delete(0);
    table.removeMany([{ id: 3 }, { id: 77 }]);
    table.deleteEntry(undefined);
    expect(table.map((row) => row.id)).toEqual([1, 2]);
    // Follows the order of the keys asked for, not that of the table; 9 has no row and is skipped.
    expect(table.getMany([2, 9, 1]).map((row) => row.id)).toEqual([2, 1]);
  });

  it('tells of changes after they happened', () => {
    const told: unknown[] = [];
    // The size is read inside the subscriber: 4 for the new row proves that it was stored before
    // the event.
    table.changes.subscribe((change) => told.push([change.action, change.keys, table.size()]));
    table.upsert({ id: 4 });
    table.delete('4');
    // Removes nothing, so no event follows; nor does one for the focus set next.
    table.delete(4);
    table.focus = table.head();
    table.clear();
    expect(told).toEqual([
      ['saved', [4], 4],
      ['deleted', [4], 3],
      ['reset', [], 0],
    ]);
  });

  describe('focus', () => {
    it.each<[string, (table: PivotMap<Row>) => void, number | undefined]>([
      ['outlives a reset that brings its row back', (t) => t.resetMany([{ id: 9 }, { id: 1 }]), 1],
      ['is reported only while its row exists', (t) => t.delete(1), undefined],
      ['comes back with its row', (t) => (t.delete(1), t.upsert({ id: 1 })), 1],
      ['stays when a default is set', (t) => t.setDefaultFocusToHead(), 1],
      ['is replaced by a default once its row is gone', (t) => (t.delete(1), t.setDefaultFocusToHead()), 3],
      ['goes with its row when asked', (t) => (t.removeWithFocusCheck('1'), t.upsert({ id: 1 })), undefined],
      ['stays when another row goes', (t) => t.removeWithFocusCheck(2), 1],
      ['goes when the table is cleared', (t) => (t.clear(), t.upsert({ id: 1 })), undefined],
      ['goes when nothing is focused', (t) => (t.focus = undefined), undefined],
      ['waits for a row yet to come', (t) => (t.setFocusByKey('12'), t.upsert({ id: 12 })), 12],
    ])('%s', (_, change, expected) => {
      // Every case starts with the focus on row 1 and names the key expected after its change.
      table.setFocusByKey(1);
      change(table);
      // A held key whose row is missing reads as undefined here, yet counts again once the row
      // returns.
      expect(table.focusKey).toBe(expected);
      expect(table.focus?.id).toBe(expected);
      expect(table.hasFocus()).toBe(expected !== undefined);
    });

    it('falls to the first row of a reset only when that is asked for', () => {
      table.resetMany([{ id: 6 }, { id: 7 }]);
      expect(table.focusKey).toBeUndefined();
      table.resetMany([{ id: 6 }, { id: 7 }], true);
      expect(table.focusKey).toBe(6);
    });
  });

  it('keeps a limited table small: the row longest unread goes, never the focused one', () => {
    const devices = new StringPivotMap<{ id: string }>(3);
    devices.upsertFocus({ id: 'focused' });
    devices.upsertMany([{ id: 'a' }, { id: 'b' }]);
    devices.get('a');
    // The fourth row exceeds the limit of 3. Last uses are then focused 1, b 3, a 4 and c 5: the
    // focused row is exempt, so b goes.
    devices.upsert({ id: 'c' });
    expect(devices.map((device) => device.id)).toEqual(['focused', 'a', 'c']);
  });

  it('keys text tables by the member named', () => {
    const roles = new StringBasePivotMap<{ id: number; name: string }>('name');
    roles.upsertMany([
      { id: 1, name: '7' },
      { id: 2, name: '07' },
    ]);
    // As text, "7" and "07" stay two rows; numeric keys would merge them.
    expect(roles.get('07')?.id).toBe(2);
  });
});
