import { WebPlugin } from '@capacitor/core';
import {
  IotBridgeModelType,
  isDimmableModel,
  isIotBridgeModelType,
  IotSwitchModelType as Model,
} from '../../devices/models/device-models';
import {
  HMAccessory,
  HMCharacteristic,
  HMCharacteristicType,
  HMDataPermissionStatus,
  HMHome,
  HomeKitModelStateChange,
} from '../models/homekit-records';
import type { AccessoryAddress, HomeKitPluginApi } from './homekit-api-driver';

declare global {
  interface Window {
    simulatedPhone?: object;
  }
}

/** Tests and the console steer the simulated homes through `window.simulatedPhone.homeKit`, at any time. */
export interface SimulatedHomeKitControls {
  permission?: HMDataPermissionStatus;
  /** The operations that fail. */
  failing?: (keyof HomeKitPluginApi)[];
  /** Changes a record as its device or the Home app would, and tells the app. There once the app has used HomeKit. */
  report?(change: HomeKitModelStateChange): void;
}

type Device = [name: string, model: string];

const commonDevices: Device[] = [
  ['Dining Room', Model.DIMMER_600W_GEN2],
  ['Bedroom', Model.DIMMER_600W_GEN2],
  ['Porch Light', Model.SWITCH_15A_GEN2],
  ['Coffee Maker', Model.PLUG_MINI_GEN2],
  ['Table Lamp', Model.PLUG_DIMMER_GEN2],
];
const otherDevices: Device[] = [
  ['Hallway', Model.DIMMER_600W_HOMEKIT],
  ['Chandelier', Model.DIMMER_1000W_HOMEKIT],
  ['Garage', Model.SWITCH_15A_HOMEKIT],
  ['Pantry', Model.SWITCH_15A_GEN2],
];
const bridgedDevices: Device[] = [
  ['Upstairs Bridge', IotBridgeModelType.STANDARD],
  ['Downstairs Bridge', IotBridgeModelType.STANDARD],
  ['[Bridged] Stairs', Model.DIMMER_600W_2WIRE],
  ['[Bridged] Attic', Model.SWITCH_15A_2WIRE],
];

/** Plays the phone's HomeKit in a browser: three homes of nine accessories, the last one with two bridges. */
export class SimulatedHomeKit extends WebPlugin implements HomeKitPluginApi {
  private readonly records = {
    home: new Map<string, HMHome>(),
    accessory: new Map<string, HMAccessory>(),
    characteristic: new Map<string, HMCharacteristic>(),
  };
  /** The services whose characteristics tell of their changes. */
  private readonly notifying = new Set<string>();
  private readonly controls: SimulatedHomeKitControls;

  constructor() {
    super();
    const phone = (window.simulatedPhone ??= {}) as { homeKit?: SimulatedHomeKitControls };
    this.controls = phone.homeKit ??= {};
    this.controls.report = (change) => this.report(change);
    [otherDevices, otherDevices, bridgedDevices].forEach((devices, number) => {
      const id = `home-${number}`;
      this.records.home.set(id, { id, name: `Home ${number}`, isPrimary: number === 0 });
      [...commonDevices, ...devices].forEach((device, place) => this.addAccessory(id, place, device));
    });
  }

  requestHomeDataPermission() {
    const status = this.controls.permission ?? 'authorized';
    return this.answer('requestHomeDataPermission', () => ({ hasPermission: status === 'authorized', status }));
  }

  getHomes() {
    return this.answer('getHomes', () => ({ homes: [...this.records.home.values()] }));
  }

  getHomeConfiguration({ homeId }: { homeId: string }) {
    return this.answer('getHomeConfiguration', () => ({
      home: this.records.home.get(homeId),
      accessories: [...this.records.accessory.values()].filter((accessory) => accessory.homeId === homeId),
    }));
  }

  getAccessoryConfiguration({ accessoryId }: AccessoryAddress) {
    return this.answer('getAccessoryConfiguration', () => ({ characteristics: this.characteristicsOf(accessoryId) }));
  }

  setAccessoryScopeNotificationsEnabled({ accessoryId, enabled }: AccessoryAddress & { enabled: boolean }) {
    return this.answer('setAccessoryScopeNotificationsEnabled', () => {
      this.notifying[enabled ? 'add' : 'delete'](serviceOf(accessoryId));
      return this.read(accessoryId);
    });
  }

  readAllAccessoryCharacteristics({ accessoryId }: AccessoryAddress) {
    return this.answer('readAllAccessoryCharacteristics', () => this.read(accessoryId));
  }

  writeCharacteristic({ characteristicId, value }: { characteristicId: string; value: unknown }) {
    return this.answer<{ characteristic: HMCharacteristic }>('writeCharacteristic', () => ({
      characteristic: Object.assign(this.records.characteristic.get(characteristicId)!, { value }),
    }));
  }

  /** Replies are copies, like all that crosses the bridge to a phone. */
  private async answer<T>(operation: keyof HomeKitPluginApi, reply: () => T): Promise<T> {
    if (this.controls.failing?.includes(operation)) throw new Error(`${operation} failed`);
    return structuredClone(reply());
  }

  private read(accessoryId: string) {
    return { characteristics: this.characteristicsOf(accessoryId).map((characteristic) => ({ characteristic })) };
  }

  private characteristicsOf(accessoryId: string): HMCharacteristic[] {
    return [...this.records.characteristic.values()].filter(({ serviceId }) => serviceId === serviceOf(accessoryId));
  }

  private report(change: HomeKitModelStateChange): void {
    const { modelName, action, value } = change;
    const table: Map<string, HomeKitModelStateChange['value']> = this.records[modelName];
    const record = { ...table.get(value.id), ...value };
    if (action === 'deleted') table.delete(value.id);
    else table.set(value.id, record);
    if (modelName === 'characteristic' && !this.notifying.has(record.serviceId!)) return;
    this.notifyListeners('stateChange', { changes: [structuredClone(change)] });
  }

  private addAccessory(homeId: string, place: number, [name, model]: Device): void {
    const id = `${homeId}-accessory-${place}`;
    const addCharacteristic = (kind: keyof typeof HMCharacteristicType, value: number) => {
      const characteristicType = HMCharacteristicType[kind];
      const record = { id: `${id}-${kind}`, serviceId: serviceOf(id), characteristicType, value };
      this.records.characteristic.set(record.id, record);
    };
    this.records.accessory.set(id, { id, homeId, name, model, isReachable: true });
    if (!isIotBridgeModelType(model)) addCharacteristic('PowerState', place % 2 ? 0 : 1);
    if (isDimmableModel(model)) addCharacteristic('Brightness', 40 + place * 5);
  }
}

function serviceOf(accessoryId: string): string {
  return `${accessoryId}-srv-1`;
}
