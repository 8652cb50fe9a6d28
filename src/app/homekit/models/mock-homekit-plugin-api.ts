/*
 * Answers the plugin's operations from an in-memory database of made-up homes. The database stays
 * empty until initializeDatabase is called, which builds each home from the mockDbGenerate methods
 * in an order where a record exists before others refer to it. Operations look up a model, change
 * it where they have something to change, and reply with a copy of its state. They emit no events;
 * whoever wants one pushes it into stateChangeSubject. An unknown id mostly ends in a rejected
 * promise, through find.
 */
import { Observable, Subject } from 'rxjs';
import type { HMAccessory } from './hm-accessory';
import type { HomeKitPluginApiStateChangeEvent } from './hm-change-events';
import { HMDatabase, HMDatabaseModelTable } from './hm-database';
import * as states from './hm-states';
import type { HomeKitApiDriver } from './homekit-api-driver';
import { HomeKitEntity, idsOf } from './homekit-entity';
import type {
  AccessoryConfigurationReply,
  AccessoryPath,
  AccessoryReply,
  CharacteristicPath,
  CharacteristicReply,
  CharacteristicsReply,
  HomeConfigurationReply,
  HomeKitPluginApi,
  HomeReply,
  PermissionReply,
} from './homekit-plugin-api';

/**
 * Serves as both the count and the numbers in the ids. A home gets three rooms of three
 * accessories each, which makes 9 for a home and 27 in all.
 */
const three = [0, 1, 2];
/**
 * toJSON clones the state, so a caller that changes a reply doesn't change the mock's records.
 */
const serialize = <Model extends HomeKitEntity>(models: Model[]): Model['state'][] =>
  models.map((model) => model.toJSON());

/**
 * Throws at once, for example "no such accessory: hall". The operations that use it are async or
 * go through an async helper, so their callers see a rejected promise and not an exception.
 */
function find<Model extends HomeKitEntity>(table: HMDatabaseModelTable<Model>, id: string): Model {
  const model = table.get(id);
  if (!model) throw new Error(`no such ${table.ModelConstructor.serializedName}: ${id}`);
  return model;
}

/**
 * Stands in for the plugin where there is none, with made-up homes in a database of its own. It is a plain one: every
 * read gives 42, removals change nothing, and it never tells of a change.
 */
export class MockHomeKitPluginApi implements HomeKitPluginApi {
  /**
   * Separate from the database that the app keeps. The two agree only as far as replies and events
   * carry the changes over.
   */
  readonly database: HMDatabase;
  /**
   * Public so that a test can play the phone and send events through it.
   */
  readonly stateChangeSubject = new Subject<HomeKitPluginApiStateChangeEvent>();

  /**
   * Takes a function because the driver is itself built with this object and doesn't exist yet at
   * this point. It must not be called before the driver is there.
   */
  constructor(driverDelegate: () => HomeKitApiDriver) {
    this.database = new HMDatabase(driverDelegate);
  }

  // The made-up homes

  initializeDatabase(): void {
    // Starts from nothing, so records added earlier, by tests for instance, don't survive a second
    // call.
    this.database.reset();
    // One user for all the homes, made first because each home names it by id.
    const user = this.mockDbGenerateUser({ id: 'user-0', name: 'User 0' });
    for (const i of three) {
      // Only home-0 starts as the primary home.
      const home = { id: `home-${i}`, name: `Home ${i}`, currentUserId: user.id, isPrimary: i === 0 };
      this.furnishHome(this.mockDbGenerateHome(home).id);
    }
  }

  mockDbGenerateUser(state?: Partial<states.HMUserState>) {
    // As in the generators below, the factory fills in whatever the caller leaves out, and a state
    // with a known id goes to the existing model instead of adding a second one.
    return this.database.users.upsertState(states.createHMUserState(state));
  }

  mockDbGenerateHome(state?: Partial<states.HMHomeState>) {
    return this.database.homes.upsertState(states.createHMHomeState(state));
  }

  mockDbGenerateRoom(state?: Partial<states.HMRoomState>) {
    return this.database.rooms.upsertState(states.createHMRoomState(state));
  }

  mockDbGenerateZone(state?: Partial<states.HMZoneState>) {
    return this.database.zones.upsertState(states.createHMZoneState(state));
  }

  mockDbGenerateTrigger(state?: Partial<states.HMTriggerState>) {
    return this.database.triggers.upsertState(states.createHMTriggerState(state));
  }

  mockDbGenerateActionSet(state?: Partial<states.HMActionSetState>) {
    return this.database.actionSets.upsertState(states.createHMActionSetState(state));
  }

  mockDbGenerateServiceGroup(state?: Partial<states.HMServiceGroupState>) {
    return this.database.serviceGroups.upsertState(states.createHMServiceGroupState(state));
  }

  mockDbGenerateAccessory(state?: Partial<states.HMAccessoryState>): HMAccessory {
    const accessory = this.database.accessories.upsertState(states.createHMAccessoryState(state));
    // Comes after the upsert because it works on the stored model. Adding a service or a
    // characteristic calls it again for the accessory concerned.
    accessory.normalizeLocalForeignIds();
    return accessory;
  }

  mockDbGenerateService(state?: Partial<states.HMServiceState>) {
    const service = this.database.services.upsertState(states.createHMServiceState(state));
    // The accessory is looked up by id, so it has to be stored before its services. A service
    // without a stored accessory is kept all the same.
    service.accessory?.normalizeLocalForeignIds();
    return service;
  }

  mockDbGenerateCharacteristic(state?: Partial<states.HMCharacteristicState>) {
    const characteristic = this.database.characteristics.upsertState(states.createHMCharacteristicState(state));
    // A characteristic is given only its serviceId here, so its accessory is found by way of the
    // service, and both must be stored first.
    characteristic.accessory?.normalizeLocalForeignIds();
    return characteristic;
  }

  mockDbGenerateAccessoryProfile(state?: Partial<states.HMAccessoryProfileState>) {
    const profile = this.database.accessoryProfiles.upsertState(states.createHMAccessoryProfileState(state));
    // The profile is added by hand, with a new list in place of the old one: views follow the
    // fields of a live record, and a push into the existing list would go unnoticed.
    profile.accessory?.updateState({ profileIds: [...profile.accessory.profileIds, profile.id] });
    return profile;
  }

  // Replies. For an unknown id the first two are empty, so that the caller stores nothing.

  mockDbSerializeAccessory(accessoryId: string): AccessoryReply {
    // The cast hides that the accessory may be undefined here, so the compiler won't remind anyone
    // who uses the reply.
    return { accessory: this.database.accessories.get(accessoryId)?.toJSON() } as AccessoryReply;
  }

  mockDbSerializeCharacteristic(characteristicId: string): CharacteristicReply {
    return { characteristic: this.database.characteristics.get(characteristicId)?.toJSON() } as CharacteristicReply;
  }

  /**
   * Unlike the two methods above, this one throws for an unknown accessory. An accessory without
   * characteristics gives an empty list.
   */
  mockDbSerializeAccessoryCharacteristics(accessoryId: string): CharacteristicsReply {
    const { characteristics } = find(this.database.accessories, accessoryId);
    return { characteristics: serialize(characteristics).map((characteristic) => ({ characteristic })) };
  }

  /**
   * Serves reads and writes alike, and both store the value. After a write of 9 the record holds
   * 9, and the next read puts 42 in its place and returns that.
   */
  async mockDbCreateCharacteristicValueResponse(
    characteristicId: string,
    value: unknown,
  ): Promise<CharacteristicReply> {
    return { characteristic: find(this.database.characteristics, characteristicId).updateState({ value }).toJSON() };
  }

  // The plugin's operations

  async hasHomeDataPermission(): Promise<PermissionReply> {
    return { hasPermission: true, status: states.HMDataPermissionStatus.authorized };
  }

  /**
   * There is nobody to ask, so permission is there from the start and the "unauthorized" answer of
   * an open question never occurs.
   */
  requestHomeDataPermission(): Promise<PermissionReply> {
    return this.hasHomeDataPermission();
  }

  onStateChange(): Observable<HomeKitPluginApiStateChangeEvent> {
    // Hands out the stream without next, so that a listener can't send events.
    return this.stateChangeSubject.asObservable();
  }

  /**
   * The subject stays open and keeps its subscribers. Whoever listens has to unsubscribe for
   * events to stop.
   */
  async removeStateChangeListener(): Promise<void> {}
  /**
   * Since the record stays, the next getHomes lists the home again, and the same goes for the
   * parts below. Tests use this to see a removal undone by a load.
   */
  async removeHome(_homeId: string): Promise<void> {}
  async removeRoomFromHome(_homeId: string, _roomId: string): Promise<void> {}
  async removeZoneFromHome(_homeId: string, _zoneId: string): Promise<void> {}
  async removeAccessoryFromHome(..._path: AccessoryPath): Promise<void> {}

  async getHomes() {
    return { homes: serialize(this.database.homes.values()) };
  }

  /**
   * The new home gets a name and the factory's defaults, but no rooms or accessories: only
   * initializeDatabase furnishes homes.
   */
  async addHome(name: string): Promise<HomeReply> {
    return { home: this.mockDbGenerateHome({ name }).toJSON() };
  }

  updatePrimaryHome(homeId: string): Promise<HomeReply> {
    return this.changeHome(homeId, { isPrimary: true });
  }

  updateHomeName(homeId: string, name: string): Promise<HomeReply> {
    return this.changeHome(homeId, { name });
  }

  setHomeNotificationsEnabled(homeId: string, enabled: boolean): Promise<HomeReply> {
    return this.changeHome(homeId, { isNotificationEnabled: enabled });
  }

  /**
   * The home isn't looked up, so an unknown homeId is stored as it is and not rejected.
   */
  async addRoomToHome(homeId: string, name: string) {
    return { room: this.mockDbGenerateRoom({ homeId, name }).toJSON() };
  }

  async addZoneToHome(homeId: string, name: string) {
    return { zone: this.mockDbGenerateZone({ homeId, name }).toJSON() };
  }

  async addAndSetupAccessories(homeId: string): Promise<unknown> {
    return homeId;
  }

  /**
   * Leaves out services and characteristics, which come with each accessory's own configuration. A
   * home without a stored user replies with currentUser undefined.
   */
  async getHomeConfiguration(homeId: string): Promise<HomeConfigurationReply> {
    const home = find(this.database.homes, homeId);
    return {
      home: home.toJSON(),
      currentUser: home.currentUser?.toJSON(),
      accessories: serialize(home.accessories),
      rooms: serialize(home.rooms),
      zones: serialize(home.zones),
      triggers: serialize(home.triggers),
      actionSets: serialize(home.actionSets),
      serviceGroups: serialize(home.serviceGroups),
    };
  }

  /**
   * The homeId plays no part, here or in the accessory operations below: an accessory is found by
   * its own id, even if the path names another home.
   */
  async getAccessoryConfiguration(_homeId: string, accessoryId: string): Promise<AccessoryConfigurationReply> {
    const accessory = find(this.database.accessories, accessoryId);
    return {
      accessory: accessory.toJSON(),
      room: accessory.room?.toJSON(),
      profiles: serialize(accessory.profiles),
      services: serialize(accessory.services),
      characteristics: serialize(accessory.characteristics),
    };
  }

  /**
   * Only the accessory's record changes. The room is not looked up, so an unknown roomId is stored
   * too.
   */
  assignAccessoryToRoom(_homeId: string, accessoryId: string, roomId: string): Promise<AccessoryReply> {
    return this.changeAccessory(accessoryId, { roomId });
  }

  updateAccessoryName(_homeId: string, accessoryId: string, name: string): Promise<AccessoryReply> {
    return this.changeAccessory(accessoryId, { name });
  }

  /**
   * Replies with the accessory unchanged, as do the operations after it up to the notification
   * switches. None of them goes through find, so an unknown id gives an empty reply.
   */
  async unblockAccessory(_homeId: string, accessoryId: string): Promise<AccessoryReply> {
    return this.mockDbSerializeAccessory(accessoryId);
  }

  async identifyAccessory(_homeId: string, accessoryId: string): Promise<AccessoryReply> {
    return this.mockDbSerializeAccessory(accessoryId);
  }

  async pingAccessoryNotifications(_homeId: string, accessoryId: string): Promise<AccessoryReply> {
    return this.mockDbSerializeAccessory(accessoryId);
  }

  async setAccessoryNotificationsEnabled(_homeId: string, accessoryId: string, _enabled: boolean) {
    return this.mockDbSerializeAccessory(accessoryId);
  }

  /**
   * The switch isn't stored. The reply still holds the current state of all the characteristics,
   * and an unknown accessory is rejected here, unlike in the method above.
   */
  async setAccessoryScopeNotificationsEnabled(_homeId: string, accessoryId: string, _enabled: boolean) {
    return this.mockDbSerializeAccessoryCharacteristics(accessoryId);
  }

  async readAllAccessoryCharacteristics(_homeId: string, accessoryId: string): Promise<CharacteristicsReply> {
    return this.mockDbSerializeAccessoryCharacteristics(accessoryId);
  }

  /**
   * Skips the ids of the home, the accessory and the service, because the fourth alone finds the
   * characteristic.
   */
  readCharacteristic(...[, , , id]: CharacteristicPath): Promise<CharacteristicReply> {
    return this.mockDbCreateCharacteristicValueResponse(id, 42);
  }

  /**
   * The value follows the four ids of the path as the fifth argument and is stored as given,
   * without a check of its type.
   */
  writeCharacteristic(...[, , , id, value]: [...CharacteristicPath, unknown]): Promise<CharacteristicReply> {
    return this.mockDbCreateCharacteristicValueResponse(id, value);
  }

  async setCharacteristicNotificationsEnabled(...[, , , id]: [...CharacteristicPath, boolean]) {
    return this.mockDbSerializeCharacteristic(id);
  }

  /**
   * Being async turns the error that find throws for an unknown id into a rejection, which the
   * methods that return this promise directly depend on. Fields not named in the changes stay.
   */
  protected async changeAccessory(id: string, changes: Partial<states.HMAccessoryState>): Promise<AccessoryReply> {
    return { accessory: find(this.database.accessories, id).updateState(changes).toJSON() };
  }

  private async changeHome(id: string, changes: Partial<states.HMHomeState>): Promise<HomeReply> {
    return { home: find(this.database.homes, id).updateState(changes).toJSON() };
  }

  /**
   * The order follows the references: the trigger lists the ids of the action sets and the zone
   * those of the rooms, so both need the finished lists. Accessories come after the rooms for the
   * same reason.
   */
  private furnishHome(homeId: string): void {
    const actionSets = three.map((j) =>
      this.mockDbGenerateActionSet({
        id: `${homeId}-action-set-${j}`,
        homeId,
        name: `Action Set ${j}`,
        actionSetType: 'Default',
      }),
    );
    this.mockDbGenerateTrigger({
      id: `${homeId}-trigger-0`,
      homeId,
      name: 'Trigger 0',
      actionSetIds: idsOf(actionSets),
    });
    const rooms = three.map((k) => this.mockDbGenerateRoom({ id: `${homeId}-room-${k}`, homeId }));
    // The place starts again at 0 in each room, so the room's id is what keeps accessory ids
    // apart.
    for (const room of rooms) for (const m of three) this.addPlainAccessory(homeId, room.id, m);
    this.mockDbGenerateZone({ id: `${homeId}-zone-0`, homeId, name: 'Zone 0', roomIds: idsOf(rooms) });
  }

  /**
   * The accessory goes first, then its service, then the characteristic, because each step looks
   * up its owner among the stored records.
   */
  private addPlainAccessory(homeId: string, roomId: string, place: number): void {
    const accessoryId = `${roomId}-accessory-${place}`;
    const serviceId = `${accessoryId}-srv-1`;
    this.mockDbGenerateAccessory({ id: accessoryId, homeId, roomId });
    this.mockDbGenerateService({ id: serviceId, accessoryId, isPrimaryService: true });
    // There is no hyphen before "chr", as in home-0-room-0-accessory-0-srv-1chr-1. The tests put
    // the same id together, so the two must stay alike.
    this.mockDbGenerateCharacteristic({ id: `${serviceId}chr-1`, serviceId });
    // The id holds the home and the place but not the room, so the three rooms write to the same
    // groups. A home ends up with 3 of them, not 9, which the tests count on.
    this.mockDbGenerateServiceGroup({
      id: `${homeId}-service-group-${place}`,
      homeId,
      name: 'Main Service Group',
      serviceIds: [serviceId],
    });
    this.mockDbGenerateAccessoryProfile({ id: `${accessoryId}-profile-0`, accessoryId, serviceIds: [serviceId] });
  }
}
