/*
 * Models one HomeKit accessory as a view over the shared database, where getters resolve stored
 * ids at each access. Actions call the driver with the home's and the accessory's id, then store
 * the records of the reply, so callers and getters see the same state. `loadConfiguration` is the
 * widest refresh: it takes room, profiles, services and characteristics from one reply and
 * rebuilds the id lists. Removal goes through the home, which is reloaded afterwards.
 */
import { getLoggerForName } from '../../core/util/logging';
import type { HMAccessoryProfile, HMCharacteristic, HMService } from './hm-accessory-parts';
import { HMSerializedModelName } from './hm-change-events';
import type { HMHome } from './hm-home';
import type { HMRoom } from './hm-home-parts';
import { createHMAccessoryState } from './hm-states';
import { entityOfKind, idsOf } from './homekit-entity';
import type { AccessoryPath, AccessoryReply, CharacteristicsReply } from './homekit-plugin-api';

const logger = getLoggerForName('HMAccessory');

export class HMAccessory extends entityOfKind(HMSerializedModelName.accessory, createHMAccessoryState) {
  get home(): HMHome | undefined {
    return this.database.homes.get(this.homeId);
  }

  get room(): HMRoom | undefined {
    return this.database.rooms.get(this.roomId);
  }

  get profiles(): HMAccessoryProfile[] {
    return this.database.accessoryProfiles.listed(this.profileIds);
  }

  get services(): HMService[] {
    return this.database.services.listed(this.serviceIds);
  }

  get characteristics(): HMCharacteristic[] {
    return this.database.characteristics.listed(this.characteristicIds);
  }

  get profilesByOwnId(): HMAccessoryProfile[] {
    return this.database.accessoryProfiles.filter(this.owns);
  }

  get servicesByOwnId(): HMService[] {
    return this.database.services.filter(this.owns);
  }

  /**
   * A characteristic gets its `accessoryId` from its service, so one whose service is absent from
   * the database is left out.
   */
  get characteristicsByOwnId(): HMCharacteristic[] {
    return this.database.characteristics.filter(this.owns);
  }

  get bridgedAccessories(): HMAccessory[] {
    return this.database.accessories.listed(this.uniqueIdentifiersForBridgedAccessories);
  }

  get primaryService(): HMService | undefined {
    return this.services.find((service) => service.isPrimaryService);
  }

  /**
   * Falls back to the first listed service when none is marked as primary, and is undefined for an
   * accessory without services.
   */
  get primaryOrDefaultService(): HMService | undefined {
    return this.primaryService ?? this.services[0];
  }

  getCharacteristicById(id: string | undefined): HMCharacteristic | undefined {
    return this.database.characteristics.get(id);
  }

  /**
   * The link is stored on the bridge's side alone, as a list of ids. False without a bridge, or
   * for one that has no such list.
   */
  isBridgedPeripheralOf(bridge: HMAccessory | undefined): boolean {
    return !!bridge?.uniqueIdentifiersForBridgedAccessories?.includes(this.id);
  }

  /**
   * Has to search, since this accessory holds no id of its bridge. Only the same home is looked
   * through; without a home the result is undefined.
   */
  findParentBridgeAccessory(): HMAccessory | undefined {
    return this.home?.accessories.find((accessory) => this.isBridgedPeripheralOf(accessory));
  }

  /** Makes its lists of ids, and those of its services, agree with the models that name it. */
  normalizeLocalForeignIds(): void {
    this.updateState({
      profileIds: idsOf(this.profilesByOwnId),
      serviceIds: idsOf(this.servicesByOwnId),
      characteristicIds: idsOf(this.characteristicsByOwnId),
    });
    // Has to follow the update above, because `services` reads the `serviceIds` that it has just
    // set.
    for (const service of this.services) service.normalizeLocalForeignIds();
  }

  /** Accessories that are bridged through it stay. */
  override onRemoveFromDatabase(): void {
    // Characteristics are not named here, as `HMService` removes its own in its override.
    this.removeChildEntities([...this.services, ...this.profiles]);
    super.onRemoveFromDatabase();
  }

  identify(): Promise<HMAccessory> {
    return this.takeAccessory(this.driver.identifyAccessory(...this.path));
  }

  pingNotifications(): Promise<HMAccessory> {
    return this.takeAccessory(this.driver.pingAccessoryNotifications(...this.path));
  }

  /**
   * Answers with the accessory's record, whereas `setLiveUpdatesEnabled` answers with
   * characteristics.
   */
  setNotificationsEnabled(enabled: boolean): Promise<HMAccessory> {
    return this.takeAccessory(this.driver.setAccessoryNotificationsEnabled(...this.path, enabled));
  }

  unblock(): Promise<HMAccessory> {
    return this.takeAccessory(this.driver.unblockAccessory(...this.path));
  }

  updateName(name: string): Promise<HMAccessory> {
    return this.takeAccessory(this.driver.updateAccessoryName(...this.path, name));
  }

  updateRoom(room: HMRoom): Promise<HMAccessory> {
    return this.updateRoomById(room.id);
  }

  updateRoomById(roomId: string): Promise<HMAccessory> {
    return this.takeAccessory(this.driver.assignAccessoryToRoom(...this.path, roomId));
  }

  readAllCharacteristics(): Promise<HMCharacteristic[]> {
    return this.takeCharacteristics(this.driver.readAllAccessoryCharacteristics(...this.path));
  }

  /** Switches the events of all its characteristics at once. */
  setLiveUpdatesEnabled(enabled: boolean): Promise<HMCharacteristic[]> {
    return this.takeCharacteristics(this.driver.setAccessoryScopeNotificationsEnabled(...this.path, enabled));
  }

  async removeFromHome(): Promise<HMHome> {
    // Kept before the removal, after which `this.home` may no longer find it. The method rejects
    // when there is no home or when the removal itself fails.
    const { home } = this;
    if (!home) throw new Error(`no home for accessory ${this.id}`);
    await home.removeAccessory(this);
    // It is gone, whether or not the home can be read again.
    await home.loadConfiguration().catch((error) => logger.warn('could not reload the home after a removal: ', error));
    return home;
  }

  /** Asks the phone alone, so it also works for an accessory out of reach. The values are those last heard of. */
  async loadConfiguration(): Promise<this> {
    const { database, owns } = this;
    const reply = await this.driver.getAccessoryConfiguration(...this.path);
    // Stores the accessory's own fields first; the id lists are set again at the end, from the
    // entities that were really stored.
    this.updateState(reply.accessory);
    const room = database.rooms.upsertState(reply.room);
    const profiles = database.normalizeRelationships(database.accessoryProfiles, reply.profiles, owns);
    const services = database.normalizeRelationships(database.services, reply.services, owns);
    // Must come before the characteristics are handled. They know their accessory only through
    // their service, so `owns` would answer false for one whose service does not carry this id
    // yet.
    for (const part of [...profiles, ...services]) part.updateState({ accessoryId: this.id });
    const characteristics = database.normalizeRelationships(database.characteristics, reply.characteristics, owns);
    // Uses the ids of the entities returned above, so the lists match the database. `roomId`
    // becomes undefined when no room was stored.
    return this.updateState({
      roomId: room?.id,
      profileIds: idsOf(profiles),
      serviceIds: idsOf(services),
      characteristicIds: idsOf(characteristics),
    });
  }

  /**
   * An arrow function, so that `this` stays bound when it is passed as a callback. A part without
   * an `accessoryId` does not match.
   */
  private readonly owns = (part: { accessoryId: string | undefined }): boolean => part.accessoryId === this.id;

  /**
   * The leading arguments of the accessory calls to the driver. `homeId` has to be set by then, as
   * the `!` checks nothing at run time.
   */
  private get path(): AccessoryPath {
    return [this.homeId!, this.id];
  }

  /**
   * Takes the call already started, waits for it and stores the accessory's record. The result is
   * the database's entity; a rejected call stores nothing and reaches the caller.
   */
  private async takeAccessory(reply: Promise<AccessoryReply>): Promise<HMAccessory> {
    return this.database.accessories.upsertState((await reply).accessory);
  }

  private async takeCharacteristics(reply: Promise<CharacteristicsReply>): Promise<HMCharacteristic[]> {
    // A reply without the list counts as an empty one.
    const { characteristics = [] } = await reply;
    // Each item wraps its record in a `characteristic` field, which is unpacked here and stored on
    // its own.
    return characteristics.map(({ characteristic }) => this.database.characteristics.upsertState(characteristic));
  }
}
