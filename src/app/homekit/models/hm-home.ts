/*
 * Joins a home to its parts and passes changes to the phone. Ownership is a homeId in each part's
 * state, and both the getters and the cleaning up of tables go by it through one test.
 * `loadConfiguration` is what fills the tables with a home's parts and marks them as its own.
 * Later changes go to the driver first, and its reply is then stored under the id that it carries.
 */
import type { HMAccessory } from './hm-accessory';
import { HMSerializedModelName } from './hm-change-events';
import type { HMDatabaseModelTable } from './hm-database';
import type { HMActionSet, HMRoom, HMServiceGroup, HMTrigger, HMUser, HMZone } from './hm-home-parts';
import { createHMHomeState } from './hm-states';
import { entityOfKind, HomeKitEntity } from './homekit-entity';

/**
 * The least that the ownership test needs, so that one function serves the tables of all part
 * kinds.
 */
type HomePart = HomeKitEntity<{ id: string; homeId: string | undefined }>;

/** What belongs to a home, named alike as table, relation and list of the home's configuration. */
const partKinds = ['accessories', 'rooms', 'zones', 'triggers', 'actionSets', 'serviceGroups'] as const;

/** A removal asks the phone first: what it refuses to remove stays. */
export class HMHome extends entityOfKind(HMSerializedModelName.home, createHMHomeState) {
  get currentUser(): HMUser | undefined {
    return this.database.users.get(this.currentUserId);
  }

  get accessories(): HMAccessory[] {
    return this.database.accessories.filter(this.owns);
  }

  get rooms(): HMRoom[] {
    return this.database.rooms.filter(this.owns);
  }

  get zones(): HMZone[] {
    return this.database.zones.filter(this.owns);
  }

  get triggers(): HMTrigger[] {
    return this.database.triggers.filter(this.owns);
  }

  get actionSets(): HMActionSet[] {
    return this.database.actionSets.filter(this.owns);
  }

  get serviceGroups(): HMServiceGroup[] {
    return this.database.serviceGroups.filter(this.owns);
  }

  override onRemoveFromDatabase(): void {
    // Also reached through the database's `removeTableEntry`, so a deletion event for a home takes
    // its parts along. Users are not among the part kinds.
    for (const kind of partKinds) this.removeChildEntities(this[kind]);
    super.onRemoveFromDatabase();
  }

  /** Shows the phone's own accessory setup, and settles when that ends. */
  addAndSetupAccessories(timeout?: number): Promise<unknown> {
    return this.driver.addAndSetupAccessories(this.id, timeout);
  }

  async addRoom(name: string): Promise<HMRoom> {
    // The result is the table's own model for that id, which later events update too.
    return this.database.rooms.upsertState((await this.driver.addRoomToHome(this.id, name)).room);
  }

  removeRoom(room: HMRoom): Promise<void> {
    return this.removeRoomById(room.id);
  }

  async removeRoomById(roomId: string): Promise<void> {
    await this.driver.removeRoomFromHome(this.id, roomId);
    // An event may have removed the room during the wait, so finding none is fine.
    this.database.rooms.get(roomId)?.onRemoveFromDatabase();
  }

  async addZone(name: string): Promise<HMZone> {
    return this.database.zones.upsertState((await this.driver.addZoneToHome(this.id, name)).zone);
  }

  removeZone(zone: HMZone): Promise<void> {
    return this.removeZoneById(zone.id);
  }

  async removeZoneById(zoneId: string): Promise<void> {
    await this.driver.removeZoneFromHome(this.id, zoneId);
    this.database.zones.get(zoneId)?.onRemoveFromDatabase();
  }

  removeAccessory(accessory: HMAccessory): Promise<void> {
    return this.removeAccessoryById(accessory.id);
  }

  async removeAccessoryById(accessoryId: string): Promise<void> {
    await this.driver.removeAccessoryFromHome(this.id, accessoryId);
    this.database.accessories.get(accessoryId)?.onRemoveFromDatabase();
  }

  async setNotificationsEnabled(enabled: boolean): Promise<HMHome> {
    return this.database.homes.upsertState((await this.driver.setHomeNotificationsEnabled(this.id, enabled)).home);
  }

  async updateName(name: string): Promise<HMHome> {
    return this.database.homes.upsertState((await this.driver.updateHomeName(this.id, name)).home);
  }

  /** What the reply no longer lists leaves the database. */
  async loadConfiguration(): Promise<this> {
    const { database } = this;
    const reply = await this.driver.getHomeConfiguration(this.id);
    this.updateState(reply.home);
    // The user comes as a record of its own: it goes into the users table, and the home keeps the
    // id alone. Without a user in the reply that id is undefined.
    this.updateState({ currentUserId: database.users.upsertState(reply.currentUser)?.id });
    for (const kind of partKinds) {
      const table = database[kind] as unknown as HMDatabaseModelTable<HomePart>;
      // With rooms A and B of this home and C of another in the table, a reply that lists A and D
      // removes B, leaves C and adds D.
      for (const part of database.normalizeRelationships(table, reply[kind], this.owns)) {
        // Without this mark a part whose record names no home would be absent from the getters,
        // and a later load could not recognise it as stale.
        part.updateState({ homeId: this.id });
      }
    }
    return this;
  }

  /**
   * An arrow function, because it is handed over bare as a callback and still needs this home. A
   * part whose homeId is undefined belongs to no home.
   */
  private readonly owns = (part: HomePart): boolean => part.state.homeId === this.id;
}
