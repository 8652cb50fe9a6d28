import { inject, Injectable } from '@angular/core';
import { mapAsync } from '../../core/util/async';
import { profileAsyncAction, unwrapProfileResult } from '../../core/util/async-action-profiler';
import { codedError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import {
  filterPeripheralScanResultsById,
  mergePeripheralScanResultsById,
} from '../../enrollment/models/peripheral-scan';
import type { NodeScanEntry } from '../models/accessory-property-bindings';
import type { PeripheralEnrollmentResult } from '../models/harlund-homekit-accessory';
import type { HMHome } from '../models/hm-home';
import { VantraHomeKitAccessoryManagerService } from './vantra-home-kit-accessory-manager.service';

const logger = getLoggerForName('HomekitEnrollmentApiService');

export enum HomekitEnrollmentApiErrorCode {
  INVALID_HOME_SELECTION = 'INVALID_HOME_SELECTION',
  ALREADY_IN_PROGRESS = 'ALREADY_IN_PROGRESS',
}

/** Adds devices to the current home: by the phone's own accessory setup, or two-wire ones through a bridge. */
@Injectable({ providedIn: 'root' })
export class HomekitEnrollmentApiService {
  private readonly manager = inject(VantraHomeKitAccessoryManagerService);
  private isAddingDevice = false;

  get home(): HMHome | undefined {
    return this.manager.currentHome;
  }

  get hasValidHomeSelection(): boolean {
    return !!this.home;
  }

  async runHomeKitAccessoryWizard(): Promise<void> {
    if (!this.hasValidHomeSelection) refuse(HomekitEnrollmentApiErrorCode.INVALID_HOME_SELECTION);
    if (this.isAddingDevice) refuse(HomekitEnrollmentApiErrorCode.ALREADY_IN_PROGRESS);
    this.isAddingDevice = true;
    const profile = await profileAsyncAction(() => this.addAndSetupAccessoriesWithReload());
    this.isAddingDevice = false;
    return unwrapProfileResult(profile);
  }

  async addAndSetupAccessoriesWithReload(): Promise<void> {
    const home = this.home ?? refuse(HomekitEnrollmentApiErrorCode.INVALID_HOME_SELECTION);
    await home.addAndSetupAccessories();
    await this.reload(home);
  }

  /** One after another; the first failure ends it. */
  async enrollManyBridgePeripherals(entries: readonly NodeScanEntry[]): Promise<PeripheralEnrollmentResult[]> {
    const results = await mapAsync(entries, (entry) => this.enrollBridgePeripheral(entry));
    await this.reload(this.home);
    return results;
  }

  /** One that another bridge has moves to this one. */
  async enrollBridgePeripheral({ id, bridgeId }: NodeScanEntry): Promise<PeripheralEnrollmentResult> {
    const bridge = this.manager.accessories.get(bridgeId);
    if (!bridge) throw new Error(`no such bridge: ${bridgeId}`);
    return bridge.addPeripheralForEnrollmentResult(id);
  }

  /** What each bridge hears. One that cannot be read hears nothing, but where none can be read this fails. */
  async loadEnrollableBridgePeripheralMatrix(): Promise<NodeScanEntry[][]> {
    const reads = this.manager.iotBridges.map((bridge) =>
      bridge.getNodeScanList().catch((error) => {
        logger.warn(`could not read the scan list of bridge ${bridge.id}: `, error);
        return undefined;
      }),
    );
    const lists = await Promise.all(reads);
    if (lists.length && lists.every((list) => !list)) throw new Error('no bridge could be read');
    return lists.map((list) => list ?? []);
  }

  /** Each device once, from the bridge that hears it best. */
  async loadEnrollableBridgePeripheralDevices(): Promise<NodeScanEntry[]> {
    return mergePeripheralScanResultsById(await this.loadEnrollableBridgePeripheralMatrix());
  }

  async loadBridgeEnrollmentListByPeripheralNodeId(nodeId: string): Promise<NodeScanEntry[]> {
    return filterPeripheralScanResultsById(await this.loadEnrollableBridgePeripheralMatrix(), nodeId);
  }

  /** The device has been added whatever becomes of this: another try would add it a second time. */
  private async reload(home: HMHome | undefined): Promise<void> {
    await this.manager
      .getHarlundAccessoriesForHome(home)
      .catch((error) => logger.warn('could not reload the home: ', error));
  }
}

function refuse(code: HomekitEnrollmentApiErrorCode): never {
  logger.warn('cannot start the accessory setup: ', code);
  throw codedError(code);
}
