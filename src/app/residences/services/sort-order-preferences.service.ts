import { inject, Injectable } from '@angular/core';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import type { ResidentialRoom } from '../../cloud/models/residential-room';
import type { ResidentialScene } from '../../cloud/models/residential-scene';
import { mapAsync, regardless } from '../../core/util/async';
import { sortItemsById } from '../../core/util/lists';
import { getLoggerForName } from '../../core/util/logging';
import type { SerializedEntry } from '../../core/util/serialization';
import { AppPreferencesManagerService } from '../../session/account/app-preferences-manager.service';
import { AppSessionService } from '../../session/app-session.service';

const logger = getLoggerForName('SortOrderPreferencesService');

export enum RoomSortOrderKind {
  iotSwitches = 'iotSwitches',
  scenes = 'scenes',
}

type Order = SerializedEntry<number[] | undefined>;

/**
 * The orders into which people drag rooms, devices and scenes: lists of ids in the person's cloud-kept preferences.
 * What an order doesn't list comes after it by rising id.
 */
@Injectable({ providedIn: 'root' })
export class SortOrderPreferencesService {
  static readonly baseKeyPrefix = 'sorting$';

  private readonly session = inject(AppSessionService);
  private readonly orders = inject(AppPreferencesManagerService)
    .manager.serializationContext.createSubContext(SortOrderPreferencesService.baseKeyPrefix)
    .createTransformMap();

  /** Reads every order of the chosen residence that isn't known yet, or with `force` all of them. */
  async initialize(force = false): Promise<void> {
    const read = (order: Order) => (force ? order.load() : order.lazyLoad());
    await mapAsync([this.roomOrder(), this.unassignedRoomIotSwitchOrder()], read);
    await mapAsync(this.session.residentialRooms, ({ id }) => mapAsync(this.ordersInRoom(id), read));
  }

  async loadSortPreferencesForRoomById(roomId: number): Promise<void> {
    await mapAsync(this.ordersInRoom(roomId), (order) => order.load());
  }

  // By the order in memory

  localSortRooms(rooms: ResidentialRoom[]): ResidentialRoom[] {
    return sort(rooms, this.roomOrder(rooms));
  }

  localSortUnassignedRoomIotSwitches(devices: IotSwitch[]): IotSwitch[] {
    return sort(devices, this.unassignedRoomIotSwitchOrder(devices));
  }

  localSortRoomIotSwitches(roomId: number, devices: IotSwitch[]): IotSwitch[] {
    return sort(devices, this.orderInRoom(roomId, RoomSortOrderKind.iotSwitches));
  }

  localSortRoomScenes(roomId: number, scenes: ResidentialScene[]): ResidentialScene[] {
    return sort(scenes, this.orderInRoom(roomId, RoomSortOrderKind.scenes));
  }

  // By the stored order; without `reload` it is read the first time only

  loadRoomSortOrder(rooms: ResidentialRoom[], reload = false): Promise<ResidentialRoom[]> {
    return loadAndSort(rooms, this.roomOrder(rooms), reload);
  }

  loadUnassignedRoomIotSwitchSortOrder(devices: IotSwitch[], reload = false): Promise<IotSwitch[]> {
    return loadAndSort(devices, this.unassignedRoomIotSwitchOrder(devices), reload);
  }

  // Keeping the order of a list as it is shown

  saveRoomSortOrder(rooms: ResidentialRoom[]): Promise<ResidentialRoom[]> {
    return save(rooms, this.roomOrder(rooms));
  }

  saveUnassignedRoomIotSwitchSortOrder(devices: IotSwitch[]): Promise<IotSwitch[]> {
    return save(devices, this.unassignedRoomIotSwitchOrder(devices));
  }

  saveRoomIotSwitchSortOrder(roomId: number, devices: IotSwitch[]): Promise<IotSwitch[]> {
    return save(devices, this.orderInRoom(roomId, RoomSortOrderKind.iotSwitches));
  }

  saveRoomSceneSortOrder(roomId: number, scenes: ResidentialScene[]): Promise<ResidentialScene[]> {
    return save(scenes, this.orderInRoom(roomId, RoomSortOrderKind.scenes));
  }

  private roomOrder(rooms?: ResidentialRoom[]): Order {
    return this.orderInResidence(rooms?.[0]?.residenceId, 'rooms');
  }

  private unassignedRoomIotSwitchOrder(devices?: IotSwitch[]): Order {
    return this.orderInResidence(devices?.[0]?.residenceId, 'unassignedRoomIotSwitches');
  }

  private ordersInRoom(roomId: number): Order[] {
    return [RoomSortOrderKind.iotSwitches, RoomSortOrderKind.scenes].map((kind) => this.orderInRoom(roomId, kind));
  }

  private orderInRoom(roomId: number, kind: RoomSortOrderKind): Order {
    return this.orderInResidence(this.session.residentialRooms.get(roomId)?.residenceId, `room:${roomId}$${kind}$`);
  }

  /** Records know their residence; those that don't belong to the chosen one. */
  private orderInResidence(residenceId: number | null | undefined, key: string): Order {
    return this.orders.findOrCreate<number[]>(`residence:${residenceId ?? this.session.residenceId}$${key}`);
  }
}

function sort<T extends { id: number }>(records: T[], { value }: Order): T[] {
  return sortItemsById(records, Array.isArray(value) ? value : []);
}

async function loadAndSort<T extends { id: number }>(records: T[], order: Order, reload: boolean): Promise<T[]> {
  if (!records.length) return records;
  await (reload ? order.load() : order.lazyLoad());
  return sort(records, order);
}

/** A failure brings the former order back, unless a newer one has taken its place. */
async function save<T extends { id: number }>(records: T[], order: Order): Promise<T[]> {
  const former = order.value;
  const ids = records.map(({ id }) => id);
  try {
    await order.save(ids);
  } catch (error) {
    logger.warn('could not save the order: ', error);
    if (order.value === ids) void regardless(order.save(former));
    throw error;
  }
  return records;
}
