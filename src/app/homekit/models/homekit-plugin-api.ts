/*
 * Sets out the contract between the app and the phone's HomeKit plugin: the operations, the shape
 * of their replies and the names of their arguments. Callers pass arguments by position, while a
 * native method takes one record, and argumentNames joins the two. The list of operations is taken
 * from that table, so code that treats them all alike follows it. Events are the exception: they
 * come as a stream and are kept out of both the table and the list.
 */
import type { Observable } from 'rxjs';
import type { HomeKitPluginApiStateChangeEvent } from './hm-change-events';
import type {
  HMAccessoryProfileState,
  HMAccessoryState,
  HMActionSetState,
  HMCharacteristicState,
  HMDataPermissionStatus,
  HMHomeState,
  HMRoomState,
  HMServiceGroupState,
  HMServiceState,
  HMTriggerState,
  HMUserState,
  HMZoneState,
} from './hm-states';

/**
 * The order matters beyond the types. All ids are strings, so the compiler doesn't notice when two
 * of them change places.
 */
export type AccessoryPath = [homeId: string, accessoryId: string];
/**
 * Begins with the accessory's path, so code can take the home and the accessory from the same
 * places in either path.
 */
export type CharacteristicPath = [...AccessoryPath, serviceId: string, characteristicId: string];

export interface PermissionReply {
  hasPermission: boolean;
  status: HMDataPermissionStatus;
}

export interface HomeReply {
  home: HMHomeState;
}

export interface AccessoryReply {
  accessory: HMAccessoryState;
}

export interface CharacteristicReply {
  characteristic: HMCharacteristicState;
}

/**
 * Each entry is wrapped like the reply for a single characteristic, unlike the bare states in an
 * accessory's configuration. The two lists can't be used in place of each other.
 */
export interface CharacteristicsReply {
  characteristics?: CharacteristicReply[];
}

/**
 * Lists the home's parts side by side; they refer to each other by id. Services and
 * characteristics are not among them and take a call for each accessory. Every member is optional,
 * so a reader must allow for a missing list.
 */
export interface HomeConfigurationReply {
  home?: HMHomeState;
  currentUser?: HMUserState;
  accessories?: HMAccessoryState[];
  rooms?: HMRoomState[];
  zones?: HMZoneState[];
  triggers?: HMTriggerState[];
  actionSets?: HMActionSetState[];
  serviceGroups?: HMServiceGroupState[];
}

/**
 * The characteristics of all the services come in one flat list, and each belongs to its service
 * by id.
 */
export interface AccessoryConfigurationReply {
  accessory?: HMAccessoryState;
  room?: HMRoomState;
  profiles?: HMAccessoryProfileState[];
  services?: HMServiceState[];
  characteristics?: HMCharacteristicState[];
}

/** What the maker's iOS plugin, its mock and the driver all offer. */
export interface HomeKitPluginApi {
  hasHomeDataPermission(): Promise<PermissionReply | undefined>;
  /** The phone asks its user the first time, and answers "unauthorized" while the question is open. */
  requestHomeDataPermission(): Promise<PermissionReply | undefined>;
  /**
   * The one member that gives a stream instead of a promise, which is why HomeKitOperation leaves
   * it out.
   */
  onStateChange(): Observable<HomeKitPluginApiStateChangeEvent>;
  removeStateChangeListener(): Promise<void>;

  getHomes(): Promise<{ homes?: HMHomeState[] }>;
  addHome(name: string): Promise<HomeReply>;
  /**
   * Like the other removals, it answers without a record. The caller has to drop its own copy once
   * the promise resolves, and keep it if the promise is rejected.
   */
  removeHome(homeId: string): Promise<void>;
  updatePrimaryHome(homeId: string): Promise<HomeReply>;
  updateHomeName(homeId: string, name: string): Promise<HomeReply>;
  addRoomToHome(homeId: string, name: string): Promise<{ room: HMRoomState }>;
  removeRoomFromHome(homeId: string, roomId: string): Promise<void>;
  addZoneToHome(homeId: string, name: string): Promise<{ zone: HMZoneState }>;
  removeZoneFromHome(homeId: string, zoneId: string): Promise<void>;
  /** Settles when the phone's own accessory setup ends. */
  addAndSetupAccessories(homeId: string): Promise<unknown>;
  getHomeConfiguration(homeId: string): Promise<HomeConfigurationReply>;
  setHomeNotificationsEnabled(homeId: string, enabled: boolean): Promise<HomeReply>;

  assignAccessoryToRoom(...path: [...AccessoryPath, roomId: string]): Promise<AccessoryReply>;
  removeAccessoryFromHome(...path: AccessoryPath): Promise<void>;
  unblockAccessory(...path: AccessoryPath): Promise<AccessoryReply>;
  updateAccessoryName(...path: [...AccessoryPath, name: string]): Promise<AccessoryReply>;
  identifyAccessory(...path: AccessoryPath): Promise<AccessoryReply>;
  getAccessoryConfiguration(...path: AccessoryPath): Promise<AccessoryConfigurationReply>;
  setAccessoryNotificationsEnabled(...path: [...AccessoryPath, enabled: boolean]): Promise<AccessoryReply>;
  pingAccessoryNotifications(...path: AccessoryPath): Promise<AccessoryReply>;
  /** While enabled, the changes of all the accessory's characteristics come as events. */
  setAccessoryScopeNotificationsEnabled(...path: [...AccessoryPath, enabled: boolean]): Promise<CharacteristicsReply>;
  readAllAccessoryCharacteristics(...path: AccessoryPath): Promise<CharacteristicsReply>;

  readCharacteristic(...path: CharacteristicPath): Promise<CharacteristicReply>;
  writeCharacteristic(...path: [...CharacteristicPath, value: unknown]): Promise<CharacteristicReply>;
  setCharacteristicNotificationsEnabled(
    ...path: [...CharacteristicPath, enabled: boolean]
  ): Promise<CharacteristicReply>;
}

/**
 * What remains after the exclusion returns a promise in every case, and HomeKitOperations relies
 * on that.
 */
export type HomeKitOperation = Exclude<keyof HomeKitPluginApi, 'onStateChange'>;
/** The operations for code that treats them all alike. */
export type HomeKitOperations = Record<HomeKitOperation, (...args: unknown[]) => Promise<unknown>>;

/**
 * The names must stand in the order of the method's parameters, since values are matched to them
 * by place: writeCharacteristic('home-0', 'hall', 'load', 'power', 1) gives homeId 'home-0',
 * accessoryId 'hall', serviceId 'load', characteristicId 'power' and value 1. The compiler reports
 * an operation that is missing from the table, but not names in the wrong order.
 */
const accessory = ['homeId', 'accessoryId'];
const characteristic = [...accessory, 'serviceId', 'characteristicId'];

/** A native method gets one record: these are the names of each operation's arguments in it. */
export const argumentNames: Record<HomeKitOperation, readonly string[]> = {
  hasHomeDataPermission: [],
  requestHomeDataPermission: [],
  removeStateChangeListener: [],
  getHomes: [],
  addHome: ['name'],
  removeHome: ['homeId'],
  updatePrimaryHome: ['homeId'],
  updateHomeName: ['homeId', 'name'],
  addRoomToHome: ['homeId', 'name'],
  removeRoomFromHome: ['homeId', 'roomId'],
  addZoneToHome: ['homeId', 'name'],
  removeZoneFromHome: ['homeId', 'zoneId'],
  addAndSetupAccessories: ['homeId'],
  getHomeConfiguration: ['homeId'],
  setHomeNotificationsEnabled: ['homeId', 'enabled'],
  assignAccessoryToRoom: [...accessory, 'roomId'],
  removeAccessoryFromHome: accessory,
  unblockAccessory: accessory,
  updateAccessoryName: [...accessory, 'name'],
  identifyAccessory: accessory,
  getAccessoryConfiguration: accessory,
  setAccessoryNotificationsEnabled: [...accessory, 'enabled'],
  pingAccessoryNotifications: accessory,
  setAccessoryScopeNotificationsEnabled: [...accessory, 'enabled'],
  readAllAccessoryCharacteristics: accessory,
  readCharacteristic: characteristic,
  writeCharacteristic: [...characteristic, 'value'],
  setCharacteristicNotificationsEnabled: [...characteristic, 'enabled'],
};

/**
 * Object.keys is typed as plain strings. The cast holds because the table's type demands every
 * operation and its literal admits no other key.
 */
export const homeKitOperations = Object.keys(argumentNames) as HomeKitOperation[];
