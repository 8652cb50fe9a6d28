/*
 * Checks how room, switch and scene orders are keyed, sorted, read and rolled back, with the real
 * service running against an in-memory store. The serialization context is real too, so
 * expectations are made on raw key and JSON text. Each test starts from an empty store that is
 * online; a test changes `stored` or `isOnline` directly to set up its case.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, it } from 'vitest';
import type { ResidentialRoom } from '../../cloud/models/residential-room';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { SerializationTransportContext } from '../../core/util/serialization';
import { AppPreferencesManagerService } from '../../session/account/app-preferences-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { SortOrderPreferencesService } from './sort-order-preferences.service';

/**
 * The cast leaves out the other fields of a room, so code under test that reads one gets
 * undefined.
 */
const room = (id: number, residenceId: number) => ({ id, residenceId }) as ResidentialRoom;
const ids = (records: { id: number }[]) => records.map(({ id }) => id);

describe('SortOrderPreferencesService', () => {
  let orders: SortOrderPreferencesService;
  let stored: Record<string, string>;
  let isOnline: boolean;
  let reads: number;
  const rooms = [room(9, 42), room(3, 42), room(5, 42)];

  beforeEach(() => {
    [stored, isOnline, reads] = [{}, true, 0];
    const serializationContext = new SerializationTransportContext({
      // Counts the read before answering, so reads of absent keys count too.
      getItem: async (key) => (reads++, stored[key] ?? ''),
      setItem: async (key, value) => {
        // Only writing fails while offline. The thrown value is a plain string, which lets a test
        // match it with `toBe`.
        if (!isOnline) throw 'offline';
        stored[key] = value;
      },
      remove: async () => undefined,
    });
    const residentialRooms = new PivotMap<ResidentialRoom>();
    // Room 7 belongs to the chosen residence 1, the others to 42, so a key built from the wrong
    // source shows up in the stored names.
    residentialRooms.upsertMany([...rooms, room(7, 1)]);
    TestBed.configureTestingModule({
      providers: [
        { provide: AppSessionService, useValue: fake<AppSessionService>({ residenceId: 1, residentialRooms }) },
        {
          provide: AppPreferencesManagerService,
          useValue: fake<AppPreferencesManagerService>({ manager: { serializationContext } }),
        },
      ],
    });
    // Injected last, because the service takes its context from the preferences manager while it
    // is being constructed.
    orders = TestBed.inject(SortOrderPreferencesService);
  });

  it('keeps each order under its residence, whichever one is chosen', async () => {
    await orders.saveRoomSortOrder(rooms);
    // An empty list carries no residence, so 42 comes from looking up room 5. The order is still
    // written, as `[]`.
    await orders.saveRoomIotSwitchSortOrder(5, []);
    await orders.saveRoomSceneSortOrder(7, [{ id: 2, name: '' }]);
    expect(stored).toEqual({
      'sorting$residence:42$rooms': '[9,3,5]',
      'sorting$residence:42$room:5$iotSwitches$': '[]',
      'sorting$residence:1$room:7$scenes$': '[2]',
    });
  });

  // In the second case 8 matches no room and drops out, 9 and 5 keep their stored places, and the
  // unlisted 3 follows. The third is valid JSON but no array, so it counts as an empty order.
  it.each([
    ['nothing', undefined, [3, 5, 9]],
    ['an order with an unknown id and without a new room', '[8,9,5]', [9, 5, 3]],
    ['something unreadable', '{"a":1}', [3, 5, 9]],
  ])('sorts by %s', async (_, order, sorted) => {
    if (order) stored['sorting$residence:42$rooms'] = order;
    expect(ids(await orders.loadRoomSortOrder(rooms, true))).toEqual(sorted);
    // Uses the value the load above left in memory.
    expect(ids(orders.localSortRooms(rooms))).toEqual(sorted);
  });

  it('reads every order of the chosen residence once', async () => {
    await orders.initialize();
    // Two orders for the residence and two for each of the four rooms: 2 + 4 × 2 = 10.
    expect(reads).toBe(10);
    await orders.initialize();
    expect(reads).toBe(10);
    await orders.initialize(true);
    expect(reads).toBe(20);
  });

  it('goes back to the former order when the new one could not be saved', async () => {
    await orders.saveRoomSortOrder([rooms[2], rooms[1], rooms[0]]);
    isOnline = false;
    await expect(orders.saveRoomSortOrder(rooms)).rejects.toBe('offline');
    // Writing still fails during the rollback, so this is about the order in memory: 5, 3, 9 from
    // the first save.
    expect(ids(orders.localSortRooms(rooms))).toEqual([5, 3, 9]);
  });
});
