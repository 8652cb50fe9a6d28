import { Injectable, signal } from '@angular/core';
import { IotBridge } from '../../cloud/models/iot-bridge';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { assert } from '../../core/util/errors';
import { WiFiNetworkInfo } from '../../device-link/wifi/wifi-network-info';
import { createFakeDeviceSerial, toHex4 } from '../models/fake-serial';
import { BridgePeripheral, mergePeripheralScanResultsById } from '../models/peripheral-scan';
import {
  extrasOf,
  VantraSmartTwoWireEnrollmentApiService,
} from '../services/transports/two-wire-enrollment-api.service';

/** Made-up bridges, and the devices that they hear. They stay out of the residence's table, whose ids they share. */
@Injectable({ providedIn: 'root' })
export class MockTwoWireEnrollmentApiService extends VantraSmartTwoWireEnrollmentApiService {
  /** For developers: three bridges instead of one. */
  static simulateMultiBridgeEnrollment = true;

  private readonly madeUp = signal<IotBridge[]>([]);
  private readonly targetId = signal<number | undefined>(undefined);

  override get bridges(): IotBridge[] {
    return this.madeUp();
  }

  override get targetBridgeId(): number | undefined {
    return this.targetId();
  }

  override set targetBridgeId(id: number | undefined) {
    this.targetId.set(id);
  }

  override async reloadAvailableBridges(): Promise<IotBridge[]> {
    const length = MockTwoWireEnrollmentApiService.simulateMultiBridgeEnrollment ? 3 : 1;
    const makeUp = (_: unknown, id: number) =>
      new IotBridge({ id, name: `Mock Bridge ${id + 1}`, serial: createFakeDeviceSerial(id) });
    this.madeUp.set(Array.from({ length }, makeUp));
    return this.bridges;
  }

  override async vsEnrollmentAssignRemoteConnection(peripheral: WiFiNetworkInfo | undefined): Promise<void> {
    assert(peripheral, 'no_peripheral_chosen');
    const { node, partialSerial } = extrasOf(peripheral);
    this.targetBridgeId = node.bridgeId;
    this.utility.setCloudModel(new IotSwitch({ id: -1, name: node.id, serial: `1000_0000_${partialSerial}` }));
  }

  /** Five devices, which each bridge hears a little better than the one before. */
  protected override async loadNodesHeardBy(bridgeIds: number[]): Promise<BridgePeripheral[]> {
    const heardBy = (bridgeId: number, place: number) =>
      Array.from({ length: 5 }, (_, node) => ({
        bridgeId,
        id: `HARDN-FakeDimmer-${toHex4(node)}`,
        rssi: 4 * place - 10 * node,
      }));
    return mergePeripheralScanResultsById<BridgePeripheral>(bridgeIds.map(heardBy));
  }
}
