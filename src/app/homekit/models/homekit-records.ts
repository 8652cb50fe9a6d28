// What the app reads of the records that the phone's HomeKit plugin sends.

export interface HMHome {
  id: string;
  name: string;
  isPrimary?: boolean;
}

export interface HMAccessory {
  id: string;
  /** A home's list of accessories may leave it out. */
  homeId?: string;
  name?: string;
  model?: string;
  isReachable?: boolean;
}

export interface HMCharacteristic {
  id: string;
  serviceId: string;
  characteristicType: string;
  /** Missing until the phone has read it from the accessory. */
  value?: unknown;
}

/** Compared as exact text: the plugin reports them in upper case. */
export enum HMCharacteristicType {
  Brightness = '00000008-0000-1000-8000-0026BB765291',
  PowerState = '00000025-0000-1000-8000-0026BB765291',
}

export type HMDataPermissionStatus = 'authorized' | 'restricted' | 'determined' | 'unauthorized';

/** The plugin tells of other kinds of records too, which the app doesn't keep. */
export interface HomeKitModelStateChange {
  modelName: 'home' | 'accessory' | 'characteristic';
  action: 'saved' | 'deleted';
  /** The id and the members that changed. */
  value: { id: string } & Partial<HMHome & HMAccessory & HMCharacteristic>;
}
