import { inject, Injectable } from '@angular/core';
import {
  catchError,
  defer,
  EMPTY,
  exhaustMap,
  filter,
  firstValueFrom,
  merge,
  Observable,
  tap,
  timeout,
  timer,
} from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { IotBridge } from '../../cloud/models/iot-bridge';
import { IotBridgeApi } from '../../cloud/services';
import { mapAsync } from '../../core/util/async';
import { codedError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { parseSemanticVersion } from '../../core/util/semver';
import type { OrderCheck } from '../../core/util/timed-request';
import { jsonStringifySafe } from '../../core/util/values';
import {
  annotatePeripheralScanResult,
  BridgePeripheral,
  mergePeripheralScanResultsById,
} from '../../enrollment/models/peripheral-scan';
import { getSerialSuffix, hasSerialSuffix } from '../../enrollment/models/serial-suffix';
import { FirmwareUpdateContext, FirmwareVersionContext } from '../../firmware/models/firmware-update';
import { AppSessionService } from '../../session/app-session.service';
import { NgHardbRealTime } from '../../session/real-time/hardb-real-time';
import { BridgeNodeEnrollState } from '../models/bridge-node';
import { DeviceManagerBase } from './device-manager-base';

const logger = getLoggerForName('IotBridgeManagerService');

/** How long a bridge may take to report that it is done. */
const REPORT_TIMEOUT_MS = 180000;
/** Its report is missed while the live connection is down. */
const LOOK_AGAIN_MS = 10_000;

export const BRIDGE_DISCONNECTED = 'bridge_disconnected';

export interface PeripheralRemoval {
  serial: string;
  removed: boolean;
}

/**
 * Manages bridges and the two-wire devices behind them, the peripherals. The app never talks to a bridge: it writes a
 * command into the bridge's record and waits until the bridge has written the outcome. A bridge takes one command at a
 * time, so wait for the end of one before the next.
 */
@Injectable({ providedIn: 'root' })
export class IotBridgeManagerService extends DeviceManagerBase<IotBridge> {
  protected readonly logger = logger;
  private readonly session = inject(AppSessionService);
  private readonly bridgeApi = inject(IotBridgeApi);
  private readonly realTime = inject(NgHardbRealTime);

  constructor() {
    super(inject(AppSessionService).iotBridges, inject(IotBridgeApi));
  }

  identifyById(id: number, seconds = 3): Promise<IotBridge> {
    return this.patch(id, { identify: seconds });
  }

  triggerBridgeUpdateById(id: number): Promise<IotBridge> {
    return this.installUpdate(id);
  }

  /** The devices behind the bridge go with it. */
  async removeDeviceById(id: number): Promise<void> {
    const serial = this.table.get(id)?.serial;
    await deleteAndMakeSure(this.bridgeApi.removeIotBridge(id), () => this.bridgeApi.findById(id));
    const peripherals = serial ? this.session.iotSwitches.filter((device) => device.iotBridgeSerial === serial) : [];
    for (const device of peripherals) {
      logger.info('removing bridge peripheral from local database: ', device.name, device.id, device.serial);
    }
    this.session.iotSwitches.removeMany(peripherals);
    this.table.delete(id);
  }

  // One bridge

  /** True when the bridge took the device in. */
  addPeripheralToBridgeById(id: number, nodeId: string): Promise<boolean> {
    return this.performBridgePeripheralActionForResult(id, nodeId, BridgeNodeEnrollState.ENROLL);
  }

  removePeripheralFromBridgeById(id: number, serial: string): Promise<boolean> {
    return this.performBridgePeripheralActionForResult(id, serial, BridgeNodeEnrollState.REMOVE);
  }

  /** A refusal of the bridge is part of the result; any other failure ends the removals. */
  removeManyPeripheralsFromBridgeById(id: number, serials: readonly string[]): Promise<PeripheralRemoval[]> {
    return mapAsync(serials, async (serial) => ({
      serial,
      removed: await this.removePeripheralFromBridgeById(id, serial),
    }));
  }

  removeManyPeripheralsFromTargetBridge(serials: readonly string[]): Promise<PeripheralRemoval[]> {
    return this.removeManyPeripheralsFromBridgeById(this.targetId as number, serials);
  }

  /** Scans first. */
  async loadEnrollableBridgePeripheralsById(id: number): Promise<BridgePeripheral[]> {
    await this.performIotBridgeNodeScanById(id);
    return this.loadBridgePeripheralsById(id, false);
  }

  loadEnrolledBridgePeripheralsById(id: number): Promise<BridgePeripheral[]> {
    return this.loadBridgePeripheralsById(id, true);
  }

  /** Serials that the bridge holds, while the residence has no such device. */
  async getOrphanBridgePeripheralsById(id: number): Promise<string[]> {
    const enrolled = await this.loadEnrolledBridgePeripheralsById(id);
    await this.session.loadIotSwitches();
    const known = new Set(this.session.iotSwitches.map((device) => device.serial));
    const orphans = enrolled.flatMap(({ serial }) => (serial && !known.has(serial) ? [serial] : []));
    logger.info(`orphaned serials result: ${jsonStringifySafe(orphans)}`);
    return orphans;
  }

  getOrphanBridgePeripheralsForTargetBridge(): Promise<string[]> {
    return this.getOrphanBridgePeripheralsById(this.targetId as number);
  }

  // Many bridges at once

  async loadManyEnrollableBridgePeripheralsById(ids: readonly number[]): Promise<BridgePeripheral[]> {
    const load = (id: number) => this.loadEnrollableBridgePeripheralsById(id);
    return mergePeripheralScanResultsById(await this.loadFromMany(ids, 'enrollable', load));
  }

  // The way a bridge is asked

  watchIotBridgeChangesById(id: number): Observable<IotBridge> {
    return this.realTime
      .forModel(IotBridge)
      .forId(id)
      .watch()
      .pipe(
        tap((bridge) => logger.debug(`bridge ${id} changed: `, bridge)),
        filter((bridge) => !!bridge),
      ) as Observable<IotBridge>;
  }

  async loadBridgePeripheralsById(id: number, enrolled: boolean): Promise<BridgePeripheral[]> {
    const reply = await cloudCall(this.bridgeApi.getNodeScanList(id, enrolled));
    const entries = Object.values(reply?.nodeScanList ?? []) as BridgePeripheral[];
    entries.forEach((entry) => annotatePeripheralScanResult(entry, id));
    return entries;
  }

  /** Fails unless the bridge is online. The attributes are written all the same. */
  async patchConnectedModel(
    id: number,
    attributes: Partial<IotBridge>,
    isCarriedOut?: OrderCheck<IotBridge>,
  ): Promise<IotBridge> {
    const bridge = await this.patch(id, attributes, isCarriedOut);
    if (bridge?.connected !== true) throw codedError(BRIDGE_DISCONNECTED);
    return bridge;
  }

  async performIotBridgeNodeScanById(id: number): Promise<void> {
    await this.patchConnectedModel(id, { nodeScan: true, nodeEnrollState: BridgeNodeEnrollState.IDLE });
    await this.waitForReport(id, (bridge) => bridge.nodeScan === false);
  }

  async performBridgePeripheralActionForResult(
    id: number,
    nodeEnrollId: string,
    command: BridgeNodeEnrollState.ENROLL | BridgeNodeEnrollState.REMOVE,
  ): Promise<boolean> {
    const outcomes: unknown[] = [BridgeNodeEnrollState.SUCCEEDED, BridgeNodeEnrollState.FAILED];
    // The bridge writes over the order, and may name the device by its serial then.
    const isCarriedOut = (bridge: IotBridge) =>
      [BridgeNodeEnrollState.STARTED, ...outcomes].includes(bridge.nodeEnrollState) &&
      hasSerialSuffix(String(bridge.nodeEnrollId), getSerialSuffix(nodeEnrollId));
    await this.patchConnectedModel(id, { nodeEnrollState: command, nodeEnrollId }, isCarriedOut);
    const report = await this.waitForReport(id, (bridge) => outcomes.includes(bridge.nodeEnrollState));
    return report.nodeEnrollState === BridgeNodeEnrollState.SUCCEEDED;
  }

  // Firmware

  getHardbModelName(): string {
    return 'IotBridge';
  }

  loadAllHardbModels(): Promise<unknown> {
    return this.session.loadIotBridges();
  }

  async parseHardbModelUpdateContext(bridge: IotBridge): Promise<FirmwareUpdateContext> {
    return this.parseIotBridgeUpdateInfo(bridge);
  }

  parseIotBridgeUpdateInfo(bridge: IotBridge): FirmwareUpdateContext {
    return new FirmwareUpdateContext({
      device: bridge,
      modelId: bridge.id,
      modelName: this.getHardbModelName(),
      isCloudOtaEnabled: true,
      isConnectedDelegate: () => bridge.connected,
      versionContext: FirmwareVersionContext.fromIotBridge(bridge, parseSemanticVersion(bridge.downloaded)),
    });
  }

  /** A report that came before the watch began, or while nobody could hear it, is read from the record itself. */
  private waitForReport(id: number, isReport: (bridge: IotBridge) => boolean): Promise<IotBridge> {
    const read = defer(() => cloudCall(this.bridgeApi.findById(id))).pipe(
      catchError((error) => {
        logger.warn(`could not read bridge ${id} while waiting for it: `, error);
        return EMPTY;
      }),
    );
    const reads = timer(0, LOOK_AGAIN_MS).pipe(exhaustMap(() => read));
    return firstValueFrom(
      merge(this.watchIotBridgeChangesById(id), reads).pipe(filter(isReport), timeout({ first: REPORT_TIMEOUT_MS })),
    );
  }

  /** A bridge that fails adds nothing. Where all do, nobody knows what they would have heard, and it fails. */
  private async loadFromMany(
    ids: readonly number[],
    kind: string,
    load: (id: number) => Promise<BridgePeripheral[]>,
  ): Promise<BridgePeripheral[][]> {
    const failures: unknown[] = [];
    const loads = ids.map((id) =>
      load(id).catch((error) => {
        logger.warn(`-> caught error loading ${kind} nodes for bridge ${id} : ${error}`);
        failures.push(error);
        return [];
      }),
    );
    const lists = await Promise.all(loads);
    if (ids.length && failures.length === ids.length) throw failures[0];
    return lists;
  }
}
