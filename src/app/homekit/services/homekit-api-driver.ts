import { Injectable } from '@angular/core';
import { PluginListenerHandle, registerPlugin } from '@capacitor/core';
import { buildEnvironment } from '../../../environments/build';
import { guardOperations } from '../../core/platform/plugins/plugin-operations';
import { AsyncGuard } from '../../core/util/async';
import type {
  HMAccessory,
  HMCharacteristic,
  HMDataPermissionStatus,
  HMHome,
  HomeKitModelStateChange,
} from '../models/homekit-records';

export interface AccessoryAddress {
  homeId: string;
  accessoryId: string;
}

export interface CharacteristicsReply {
  characteristics?: { characteristic: HMCharacteristic }[];
}

/** The maker's own plugin, which exists on iOS alone. */
export interface HomeKitPluginApi {
  /** The phone asks its user the first time, and answers "unauthorized" while the question is open. */
  requestHomeDataPermission(): Promise<{ hasPermission: boolean; status: HMDataPermissionStatus } | undefined>;
  getHomes(): Promise<{ homes?: HMHome[] }>;
  getHomeConfiguration(options: { homeId: string }): Promise<{ home?: HMHome; accessories?: HMAccessory[] }>;
  /** The values are those that the phone last heard of. */
  getAccessoryConfiguration(options: AccessoryAddress): Promise<{ characteristics?: HMCharacteristic[] }>;
  /** While enabled, the changes of the accessory and its characteristics come as "stateChange" events. */
  setAccessoryScopeNotificationsEnabled(
    options: AccessoryAddress & { enabled: boolean },
  ): Promise<CharacteristicsReply>;
  readAllAccessoryCharacteristics(options: AccessoryAddress): Promise<CharacteristicsReply>;
  writeCharacteristic(
    options: AccessoryAddress & { serviceId: string; characteristicId: string; value: unknown },
  ): Promise<{ characteristic: HMCharacteristic }>;
  addListener(
    event: 'stateChange',
    listener: (event: { changes?: HomeKitModelStateChange[] }) => void,
  ): Promise<PluginListenerHandle>;
}

const operations: (keyof HomeKitPluginApi)[] = [
  'requestHomeDataPermission',
  'getHomes',
  'getHomeConfiguration',
  'getAccessoryConfiguration',
  'setAccessoryScopeNotificationsEnabled',
  'readAllAccessoryCharacteristics',
  'writeCharacteristic',
  'addListener',
];

/** A call that never ends would hold up all later ones, and the overlay that waits for them. */
const CALL_TIMEOUT_MS = 30_000;

const HarlundHomeKit = registerPlugin<HomeKitPluginApi>('HarlundHomeKit', {
  web: async () => {
    if (buildEnvironment.production) throw 'unimplemented';
    const { SimulatedHomeKit } = await import('./simulated-homekit');
    return new SimulatedHomeKit();
  },
});

export interface HomeKitApiDriver extends HomeKitPluginApi {}

/** The one way to HomeKit: calls go one at a time. Browsers get simulated homes, but never in a production build. */
@Injectable({ providedIn: 'root' })
export class HomeKitApiDriver extends AsyncGuard {
  readonly source = HarlundHomeKit;

  constructor() {
    super();
  }

  override run<T>(job: () => PromiseLike<T> | T): Promise<T> {
    return super.run(job, { timeout: CALL_TIMEOUT_MS });
  }
}
guardOperations(HomeKitApiDriver.prototype, operations);
