import { WebPlugin } from '@capacitor/core';
import {
  createHomeKitModelStateChange,
  createHomeKitPluginApiStateChangeEvent,
  HMModelChangeActionType,
  HMSerializedModelName as Kind,
  HMStateChangeEventType,
  HomeKitModelStateChange,
} from '../models/hm-change-events';
import { HMAccessoryState, HMCharacteristicState, HMDataPermissionStatus, HMHomeState } from '../models/hm-states';
import {
  AccessoryPath,
  argumentNames,
  CharacteristicPath,
  HomeKitOperation,
  HomeKitOperations,
  homeKitOperations,
} from '../models/homekit-plugin-api';
import { MockHomeKitPluginApi } from '../models/mock-homekit-plugin-api';

/** The page's side of a played phone: its way to the simulated hardware. */
interface PhoneBridge {
  /** Tests and the console steer HomeKit through `window.simulatedPhone.homeKit`, at any time. */
  phone: { homeKit?: { permission?: HMDataPermissionStatus; failing?: HomeKitOperation[] } };
  relay<T>(plugin: string, method: string, options: object): Promise<T>;
  on<T>(plugin: string, event: string, listener: (data: T) => void): void;
}

interface AccessoryDescription {
  accessory: HMAccessoryState;
  characteristics: HMCharacteristicState[];
}

/** By the id of their characteristic. */
type Values = Record<string, unknown>;

const homes = 'HomeKitHomes';

/** Plays an iPhone's HomeKit: what it has heard of the simulated hardware's homes, whom it tells, and the permission. */
class SimulatedHomeKit extends MockHomeKitPluginApi {
  /** The accessories whose characteristics all tell of their changes. */
  private readonly notifyingScopes = new Set<string | undefined>();

  constructor(private readonly bridge: PhoneBridge) {
    super(() => {
      throw new Error('the pretend HomeKit has no driver');
    });
  }

  open(): Promise<void> {
    const { bridge } = this;
    bridge.on(homes, 'home', (home: HMHomeState) => this.tell(Kind.home, this.mockDbGenerateHome(home).toJSON()));
    bridge.on(homes, 'accessory', (description: AccessoryDescription) => this.takeAccessory(description));
    bridge.on(homes, 'values', (values: Values) => this.hear(values));
    bridge.on(homes, 'gone', ({ kind, id }: { kind: Kind; id: string }) => {
      this.database.mTableMap.get(kind)?.get(id)?.onRemoveFromDatabase();
      this.tell(kind, { id }, HMModelChangeActionType.deleted);
    });
    return bridge.relay(homes, 'open', {});
  }

  override async hasHomeDataPermission() {
    const status = this.bridge.phone.homeKit?.permission ?? HMDataPermissionStatus.authorized;
    return { hasPermission: status === HMDataPermissionStatus.authorized, status };
  }

  override async getHomes() {
    const { hasPermission } = await this.hasHomeDataPermission();
    return hasPermission ? super.getHomes() : { homes: [] };
  }

  override setAccessoryNotificationsEnabled(_homeId: string, accessoryId: string, enabled: boolean) {
    return this.changeAccessory(accessoryId, { isNotificationEnabled: enabled });
  }

  override setAccessoryScopeNotificationsEnabled(homeId: string, accessoryId: string, enabled: boolean) {
    this.notifyingScopes[enabled ? 'add' : 'delete'](accessoryId);
    return super.setAccessoryScopeNotificationsEnabled(homeId, accessoryId, enabled);
  }

  override async setCharacteristicNotificationsEnabled(...[, , , id, enabled]: [...CharacteristicPath, boolean]) {
    this.database.characteristics.get(id)?.updateState({ isNotificationEnabled: enabled });
    return this.mockDbSerializeCharacteristic(id);
  }

  // What these change in a home comes as an event, before their reply.

  override addAndSetupAccessories(homeId: string): Promise<unknown> {
    return this.bridge.relay(homes, 'setUp', { homeId });
  }

  override removeAccessoryFromHome(...[, accessoryId]: AccessoryPath): Promise<void> {
    return this.bridge.relay(homes, 'remove', { accessoryId });
  }

  override async updateAccessoryName(_homeId: string, accessoryId: string, name: string) {
    await this.bridge.relay(homes, 'rename', { accessoryId, name });
    return this.mockDbSerializeAccessory(accessoryId);
  }

  override async identifyAccessory(_homeId: string, accessoryId: string) {
    await this.bridge.relay(homes, 'identify', { accessoryId });
    return this.mockDbSerializeAccessory(accessoryId);
  }

  override async readAllAccessoryCharacteristics(_homeId: string, accessoryId: string) {
    await this.askDevice('read', { accessoryId });
    return this.mockDbSerializeAccessoryCharacteristics(accessoryId);
  }

  override async readCharacteristic(...[, accessoryId, , characteristicId]: CharacteristicPath) {
    await this.askDevice('read', { accessoryId, characteristicId });
    return this.mockDbSerializeCharacteristic(characteristicId);
  }

  override async writeCharacteristic(...[, accessoryId, , characteristicId, value]: [...CharacteristicPath, unknown]) {
    await this.askDevice('write', { accessoryId, characteristicId, value });
    return this.mockDbSerializeCharacteristic(characteristicId);
  }

  private async askDevice(method: string, options: object): Promise<void> {
    for (const [id, value] of Object.entries(await this.bridge.relay<Values>(homes, method, options))) {
      this.database.characteristics.get(id)?.updateState({ value });
    }
  }

  private hear(values: Values): void {
    for (const [id, value] of Object.entries(values)) {
      const characteristic = this.database.characteristics.get(id);
      if (!characteristic?.isNotificationEnabled && !this.notifyingScopes.has(characteristic?.accessoryId)) continue;
      this.tell(Kind.characteristic, characteristic?.updateState({ value }).toJSON());
    }
  }

  private takeAccessory({ accessory, characteristics }: AccessoryDescription): void {
    const known = this.database.accessories.get(accessory.id)?.updateState(accessory);
    if (!known) {
      // The parts come first, so that the accessory gathers them once.
      for (const characteristic of characteristics) this.mockDbGenerateCharacteristic(characteristic);
      for (const id of new Set(characteristics.map(({ serviceId }) => serviceId))) {
        const name = id.slice(accessory.id.length + 1);
        this.mockDbGenerateService({ id, name, accessoryId: accessory.id, isPrimaryService: name === 'load' });
      }
    }
    this.tell(Kind.accessory, (known ?? this.mockDbGenerateAccessory(accessory)).toJSON());
  }

  private tell(kind: Kind, value: HomeKitModelStateChange['value'], action?: HMModelChangeActionType): void {
    const type = kind === Kind.home ? HMStateChangeEventType.homeManager : HMStateChangeEventType.accessory;
    const change = createHomeKitModelStateChange(kind, value, action);
    this.stateChangeSubject.next(createHomeKitPluginApiStateChangeEvent(type, [change]));
  }
}

/** Takes each call's one record apart, as the native plugin would. */
class SimulatedHomeKitPlugin extends WebPlugin {
  constructor(homeKit: SimulatedHomeKit, bridge: PhoneBridge) {
    super();
    homeKit.onStateChange().subscribe((event) => this.notifyListeners('stateChange', event));
    for (const name of homeKitOperations) {
      (this as unknown as HomeKitOperations)[name] = async (options) => {
        if (bridge.phone.homeKit?.failing?.includes(name)) throw new Error(`${name} failed`);
        const args = argumentNames[name].map((argument) => (options as Values)[argument]);
        return (homeKit as unknown as HomeKitOperations)[name](...args);
      };
    }
  }
}

let playing: Promise<WebPlugin> | undefined;

/** The first calls may all ask for the plugin at once, and have to get the same one. */
export function playHomeKit(): Promise<WebPlugin> {
  return (playing ??= (async () => {
    const bridge = (window as { phoneBridge?: PhoneBridge }).phoneBridge;
    if (!bridge) throw new Error('unimplemented');
    const homeKit = new SimulatedHomeKit(bridge);
    await homeKit.open();
    return new SimulatedHomeKitPlugin(homeKit, bridge);
  })());
}
