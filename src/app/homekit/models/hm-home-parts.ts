/*
 * Gives the parts of a home their links to one another. No link is stored as an object: each
 * getter looks in the database tables anew, by the ids in its own state or, for a room's
 * accessories, by scanning for those that name the room. A link is therefore as current as the
 * tables are at that moment.
 */
import type { HMAccessory } from './hm-accessory';
import type { HMService } from './hm-accessory-parts';
import { HMSerializedModelName as Name } from './hm-change-events';
import type { HMHome } from './hm-home';
import {
  createHMActionSetState,
  createHMRoomState,
  createHMServiceGroupState,
  createHMTriggerState,
  createHMUserState,
  createHMZoneState,
} from './hm-states';
import { entityOfKind } from './homekit-entity';

export class HMRoom extends entityOfKind(Name.room, createHMRoomState) {
  get home(): HMHome | undefined {
    return this.database.homes.get(this.homeId);
  }

  get accessories(): HMAccessory[] {
    return this.database.accessories.filter(({ roomId }) => roomId === this.id);
  }

  addAccessory(accessory: HMAccessory): Promise<HMAccessory> {
    return this.addAccessoryById(accessory.id);
  }

  async addAccessoryById(accessoryId: string): Promise<HMAccessory> {
    // The room needs its homeId by now. The default state has none; the home's `loadConfiguration`
    // fills it in.
    const { accessory } = await this.driver.assignAccessoryToRoom(this.homeId!, accessoryId, this.id);
    // There is no list in the room to correct: the accessory changes rooms when its own roomId
    // does.
    return this.database.accessories.upsertState(accessory);
  }
}

export class HMZone extends entityOfKind(Name.zone, createHMZoneState) {
  get home(): HMHome | undefined {
    return this.database.homes.get(this.homeId);
  }

  get rooms(): HMRoom[] {
    return this.database.rooms.listed(this.roomIds);
  }
}

export class HMTrigger extends entityOfKind(Name.trigger, createHMTriggerState) {
  get home(): HMHome | undefined {
    return this.database.homes.get(this.homeId);
  }

  get actionSets(): HMActionSet[] {
    return this.database.actionSets.listed(this.actionSetIds);
  }
}

export class HMServiceGroup extends entityOfKind(Name.serviceGroup, createHMServiceGroupState) {
  get home(): HMHome | undefined {
    return this.database.homes.get(this.homeId);
  }

  get services(): HMService[] {
    return this.database.services.listed(this.serviceIds);
  }
}

export class HMActionSet extends entityOfKind(Name.actionSet, createHMActionSetState) {}

/**
 * Its state has no homeId, so a home finds its user by currentUserId and not by ownership.
 */
export class HMUser extends entityOfKind(Name.user, createHMUserState) {}
