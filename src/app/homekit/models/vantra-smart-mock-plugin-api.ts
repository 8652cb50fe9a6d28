/*
 * Fills the mock HomeKit database when the object is built, then ties two of its accessories to
 * two others as bridge and bridged device. Accessories generated here count as reachable unless
 * the caller says otherwise, and adding one takes at least three seconds.
 */
import { sleep } from '../../core/util/async';
import { IotBridgeModelType, IotSwitchModelType } from '../../devices/models/device-models';
import type { HMAccessory } from './hm-accessory';
import type { HMAccessoryState } from './hm-states';
import type { HomeKitApiDriver } from './homekit-api-driver';
import { MockHomeKitPluginApi } from './mock-homekit-plugin-api';

/** The HomeKit of developers' browsers: all is in reach, and the last home has two bridges with a device each. */
export class VantraSmartMockPluginApi extends MockHomeKitPluginApi {
  constructor(driverDelegate: () => HomeKitApiDriver) {
    super(driverDelegate);
    this.initializeDatabase();
  }

  override mockDbGenerateAccessory(state?: Partial<HMAccessoryState>): HMAccessory {
    // The spread comes last, so a caller that passes isReachable: false still gets an unreachable
    // accessory.
    return super.mockDbGenerateAccessory({ isReachable: true, ...state });
  }

  override initializeDatabase(): void {
    super.initializeDatabase();
    // Relies on the base class adding two bridges, a dimmer and a switch last, in that order;
    // another order would link the wrong ones.
    const [firstBridge, secondBridge, dimmer, lightSwitch] = this.database.accessories.values().slice(-4);
    this.createBridgeLink(firstBridge, dimmer, IotSwitchModelType.DIMMER_600W_2WIRE);
    this.createBridgeLink(secondBridge, lightSwitch, IotSwitchModelType.SWITCH_15A_2WIRE);
  }

  /** Long enough to see the page that waits for it. */
  override async addAndSetupAccessories(homeId: string): Promise<unknown> {
    await sleep(3000);
    return super.addAndSetupAccessories(homeId);
  }

  createBridgeLink(bridge: HMAccessory, peripheral: HMAccessory, model: string): void {
    // The old identifiers are kept and the new one is appended, so one bridge can take several
    // devices.
    bridge.updateState({
      model: IotBridgeModelType.STANDARD,
      uniqueIdentifiersForBridgedAccessories: [...bridge.uniqueIdentifiersForBridgedAccessories, peripheral.id],
    });
    peripheral.updateState({ model, isBridged: true, name: `[Bridged] ${peripheral.name}` });
  }
}
