import { inject, Injectable } from '@angular/core';
import { from, Observable } from 'rxjs';
import { IotBridge } from '../../../cloud/models/iot-bridge';
import { assert, throwTaggedError } from '../../../core/util/errors';
import { sortWiFiNetworks, WiFiNetworkInfo } from '../../../device-link/wifi/wifi-network-info';
import { IotBridgeManagerService } from '../../../devices/services/iot-bridge-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { BridgePeripheral } from '../../models/peripheral-scan';
import { getSerialSuffix, hasSerialSuffix } from '../../models/serial-suffix';
import { CompositeIotDeviceEnrollmentUtilityService } from '../device-enrollment-utility.service';
import { VantraSmartEnrollmentContextService } from '../vantra-smart-enrollment-context.service';
import { EnrollmentTargetApi } from './enrollment-target-api';

export const PERIPHERAL_JOIN_FAILED = 'peripheral_join_failed';

const serialPattern = /[A-F0-9]{4}_[A-F0-9]{4}_[A-F0-9]{4}/;

interface PeripheralExtras {
  node: BridgePeripheral & { bridgeId: number };
  partialSerial: string;
}

/** A node that was offered to a bridge. */
interface Adoption {
  /** What the bridge held without it. */
  serialsBefore: string[];
  isTaken?: boolean;
  serial?: string;
}

export const extrasOf = (peripheral: WiFiNetworkInfo) => peripheral.extras as unknown as PeripheralExtras;

/**
 * The way to a two-wire device, which leads through the cloud and a bridge of the residence. The phone opens no link:
 * the "p2p connections" are the bridges, the "remote connections" the devices that they hear.
 */
@Injectable({ providedIn: 'root' })
export class VantraSmartTwoWireEnrollmentApiService implements EnrollmentTargetApi {
  private readonly session = inject(AppSessionService);
  protected readonly context = inject(VantraSmartEnrollmentContextService);
  protected readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly manager = inject(IotBridgeManagerService);

  /** By entry of a scan. A bridge refuses a node that it holds, so another try must not offer it again. */
  private readonly adoptions = new WeakMap<WiFiNetworkInfo, Adoption>();

  static maskIotBridgeEnrollableNodeAsWifiNetwork(node: BridgePeripheral, index: number): WiFiNetworkInfo {
    const extras = { node, partialSerial: getSerialSuffix(node.id) };
    return new WiFiNetworkInfo({ id: index, ssid: node.id, signalStrength: node.rssi, extras });
  }

  static maskIotBridgeAsWifiNetwork(iotBridge: IotBridge): WiFiNetworkInfo {
    const { id, name, rssi } = iotBridge;
    return new WiFiNetworkInfo({ id, ssid: name, signalStrength: rssi, extras: { iotBridge } });
  }

  // The bridges

  /** Online or not. */
  get bridges(): IotBridge[] {
    return this.session.iotBridges.values();
  }

  /** Those that gave the entries of the last scan. */
  get reportingBridges(): IotBridge[] {
    const ids = this.context.remoteConnectionList.map((peripheral) => extrasOf(peripheral).node.bridgeId);
    return this.bridges.filter(({ id }) => ids.includes(id));
  }

  get targetBridge(): IotBridge | undefined {
    return this.bridges.find(({ id }) => id === this.targetBridgeId);
  }

  get targetBridgeId(): number | undefined {
    return this.session.iotBridges.focus?.id;
  }

  set targetBridgeId(id: number | undefined) {
    this.session.iotBridges.focusKey = id;
  }

  autoSelectBridge(): IotBridge | undefined {
    this.targetBridgeId = this.bridges.at(0)?.id;
    return this.targetBridge;
  }

  async reloadAvailableBridges(): Promise<IotBridge[]> {
    await this.session.loadIotBridges();
    return this.bridges;
  }

  // The devices that they hear

  /** Has all bridges scan. Each device is listed once, as the bridge that hears it best reports it. */
  async loadAllEnrollableIotBridgePeripherals(): Promise<WiFiNetworkInfo[]> {
    const { flowEnded } = this.context;
    const ids = this.bridges.map(({ id }) => id);
    const nodes = await this.loadNodesHeardBy(ids);
    flowEnded.throwIfAborted();
    const list = sortWiFiNetworks(
      nodes.map((node, index) =>
        VantraSmartTwoWireEnrollmentApiService.maskIotBridgeEnrollableNodeAsWifiNetwork(node, index),
      ),
    );
    this.context.remoteConnectionList = list;
    return list;
  }

  // As a transport

  /** A bridge that some other page left in focus was not chosen for this device. */
  async vsEnrollmentInitializeForFlow(): Promise<void> {
    await this.reloadAvailableBridges();
    this.targetBridgeId = undefined;
  }

  async vsEnrollmentSupportsP2pConnections(): Promise<boolean> {
    return true;
  }

  async vsEnrollmentLoadP2pConnections(): Promise<Observable<WiFiNetworkInfo>> {
    return from(
      this.bridges.map((bridge) => VantraSmartTwoWireEnrollmentApiService.maskIotBridgeAsWifiNetwork(bridge)),
    );
  }

  async vsEnrollmentP2pConnect(): Promise<void> {
    // There is no link to open.
  }

  async vsEnrollmentP2pDisconnect(): Promise<void> {
    // Nor one to close.
  }

  async vsEnrollmentLoadRemoteConnections(): Promise<Observable<WiFiNetworkInfo>> {
    return from(await this.loadAllEnrollableIotBridgePeripherals());
  }

  /** Has the bridge that reported the device take it in, and claims it. Another try repeats only what has failed. */
  async vsEnrollmentAssignRemoteConnection(peripheral: WiFiNetworkInfo | undefined, stop: AbortSignal): Promise<void> {
    assert(peripheral, 'no_peripheral_chosen');
    const { node, partialSerial } = extrasOf(peripheral);
    this.targetBridgeId = node.bridgeId;
    const earlier = this.adoptions.get(peripheral);
    const adoption = earlier ?? { serialsBefore: await this.loadEnrolledDeviceSerialsForBridge(node.bridgeId) };
    this.adoptions.set(peripheral, adoption);
    if (earlier && !earlier.isTaken) {
      // The bridge may have carried out an order whose answer was lost.
      adoption.serial = await this.findNewcomer(node.bridgeId, partialSerial, adoption.serialsBefore);
    }
    if (!adoption.isTaken && !adoption.serial) await this.adopt(node, stop);
    adoption.isTaken = true;
    adoption.serial ??= await this.findSerial(node.bridgeId, partialSerial, adoption.serialsBefore);
    stop.throwIfAborted();
    this.context.deviceSerial = adoption.serial ?? '';
    await this.utility.claimDevice({}, stop);
  }

  protected loadNodesHeardBy(bridgeIds: number[]): Promise<BridgePeripheral[]> {
    return this.manager.loadManyEnrollableBridgePeripheralsById(bridgeIds);
  }

  private async adopt({ bridgeId, id }: PeripheralExtras['node'], stop: AbortSignal): Promise<void> {
    stop.throwIfAborted();
    const wasTaken = await this.manager.addPeripheralToBridgeById(bridgeId, id);
    if (!wasTaken) throwTaggedError(PERIPHERAL_JOIN_FAILED, PERIPHERAL_JOIN_FAILED);
  }

  /** Most bridges write it into their record. With the others it is the newcomer in their list. */
  private async findSerial(bridgeId: number, suffix: string, serialsBefore: string[]): Promise<string | undefined> {
    const reported = String((await this.manager.loadById(bridgeId))?.nodeEnrollId ?? '');
    return serialPattern.test(reported) ? reported : this.findNewcomer(bridgeId, suffix, serialsBefore);
  }

  private async findNewcomer(bridgeId: number, suffix: string, serialsBefore: string[]): Promise<string | undefined> {
    const serials = await this.loadEnrolledDeviceSerialsForBridge(bridgeId);
    return serials.find((serial) => !serialsBefore.includes(serial) && hasSerialSuffix(serial, suffix));
  }

  private async loadEnrolledDeviceSerialsForBridge(bridgeId: number): Promise<string[]> {
    const nodes = await this.manager.loadEnrolledBridgePeripheralsById(bridgeId);
    return nodes.flatMap((node) => node?.serial || []);
  }
}
