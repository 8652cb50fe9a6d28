import { inject, Injectable } from '@angular/core';
import { concatMap, filter, Observable, takeWhile, tap } from 'rxjs';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { injectLater } from '../../core/inject-later';
import { regardless } from '../../core/util/async';
import { assert, throwTaggedError } from '../../core/util/errors';
import { Semver } from '../../core/util/semver';
import { WiFiNetworkInfo } from '../../device-link/wifi/wifi-network-info';
import { WifiNetworkSelectionService } from '../../device-link/wifi/wifi-network-selection.service';
import {
  DeviceEnrollmentFlowType,
  EnrollmentApiTypeConfig,
  VantraSmartEnrollmentApiType,
} from '../models/enrollment-types';
import { CompositeIotDeviceEnrollmentUtilityService } from './device-enrollment-utility.service';
import { EnrolledDevice } from './device-kinds';
import { EnrollmentTargetApi } from './transports/enrollment-target-api';
import { VantraSmartEnrollmentContextService } from './vantra-smart-enrollment-context.service';

export const OTHER_DEVICE = 'OTHER_DEVICE';

export enum VantraVoiceFirmwareThreshold {
  OPEN_NETWORKS = '1.0.1.73',
}

/** Chooses the transport of a flow, and is the pages' way to the device. */
@Injectable({ providedIn: 'root' })
export class VantraSmartCompositeEnrollmentApiService {
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly selection = inject(WifiNetworkSelectionService);
  private readonly transports: Record<EnrollmentApiTypeConfig['transport'], () => Promise<EnrollmentTargetApi>> = {
    bluetooth: injectLater(
      async () => (await import('./transports/ble-enrollment-api.service')).VantraSmartBleEnrollmentApiBaseService,
    ),
    twoWire: injectLater(
      async () => (await import('./transports/two-wire-enrollment-api.service')).VantraSmartTwoWireEnrollmentApiService,
    ),
    accessPoint: injectLater(
      async () => (await import('./transports/wifi-enrollment-api.service')).VantraSmartWifiEnrollmentApiService,
    ),
  };

  private readonly mocks = injectLater(
    async () => (await import('../mocks/mock-enrollment.service')).MockEnrollmentService,
  );

  private transport?: EnrollmentTargetApi;

  /** The transport of the present flow, or of the last one. */
  get target(): EnrollmentTargetApi {
    assert(this.transport, 'no_enrollment_target');
    return this.transport;
  }

  /** Nothing of an earlier flow survives this. A device of the residence brings its record. */
  async initializeFlow(
    apiType: VantraSmartEnrollmentApiType,
    flowType: DeviceEnrollmentFlowType,
    cloudModel?: EnrolledDevice,
  ): Promise<void> {
    this.transport = undefined;
    await this.context.reset();
    const { flowEnded } = this.context;
    this.context.targetApiType = apiType;
    this.context.flowType = flowType;
    const { transport: way } = this.context.targetApiTypeConfig;
    const parts = this.context.isMocked ? (await this.mocks()).partsFor(way) : { target: await this.transports[way]() };
    flowEnded.throwIfAborted();
    this.utility.reset({ ...parts, cloudModel });
    this.transport = parts.target;
    await this.transport.vsEnrollmentInitializeForFlow();
  }

  /** Fills the context's list of devices anew, for as long as the stream is followed. */
  async vsEnrollmentLoadP2pConnections(): Promise<Observable<WiFiNetworkInfo>> {
    const { flowEnded } = this.context;
    this.context.enrollableDeviceList = [];
    return (await this.target.vsEnrollmentLoadP2pConnections()).pipe(
      takeWhile(() => !flowEnded.aborted),
      tap((device) => this.context.addCachedP2pDevice(device)),
    );
  }

  /** A device of the residence that is to move can't be replaced by another: lets go of that, and fails. */
  async expectDeviceOfFlow(): Promise<void> {
    if (!this.context.isReconfigureOnly || this.utility.isDeviceOfCloudModel()) return;
    await regardless(this.vsEnrollmentP2pDisconnect());
    throwTaggedError(this.context.deviceSerial, OTHER_DEVICE);
  }

  /** Fills the network selection anew, for as long as the stream is followed. */
  async vsEnrollmentLoadRemoteConnections(): Promise<Observable<WiFiNetworkInfo>> {
    const { flowEnded } = this.context;
    this.selection.beginNewList();
    return (await this.target.vsEnrollmentLoadRemoteConnections()).pipe(
      takeWhile(() => !flowEnded.aborted),
      filter((network) => network?.hasDisplayableSsid()),
      concatMap((network) => this.selection.upsertNetworkWithLoadedMetadata(network)),
    );
  }

  async vsEnrollmentP2pDisconnect(): Promise<unknown> {
    return this.transport?.vsEnrollmentP2pDisconnect();
  }

  /** Also tells a device that waits for it that its set-up is over. */
  async disconnectForEnrollmentFlowCompletion(): Promise<unknown> {
    return this.context.targetApiTypeConfig.finishesConfiguration
      ? this.transport?.completeConfiguration?.()
      : this.vsEnrollmentP2pDisconnect();
  }

  async canSkipRemoteConnectionConfiguration(): Promise<boolean> {
    return !!this.context.targetApiTypeConfig.canKeepNetwork && !!(await this.target.hasWifiConnectedStatus?.());
  }

  terminateActiveWifiNetworkScan(): void {
    if (this.context.targetApiTypeConfig.stopsNetworkScan) this.transport?.cancelActiveWifiNetworkStream?.();
  }

  /** The network that the device says it is on. */
  get targetConnectedSsid(): string | null {
    return (this.context.targetApiTypeConfig.finishesConfiguration && this.transport?.connectedSsid) || null;
  }

  get doesTargetAcceptOpenNetworks(): boolean {
    const { isTargetApiVantraVoice, deviceVersion } = this.context;
    return !isTargetApiVantraVoice || Semver.gte(deviceVersion, VantraVoiceFirmwareThreshold.OPEN_NETWORKS);
  }

  /** Claims all leftover devices of a new bridge at once. Fails with the first failure; a repetition does no harm. */
  async registerAllOrphanBridgePeripherals(): Promise<readonly IotSwitch[]> {
    const { flowEnded, bridgeOrphanPeripheralSerials: serials } = this.context;
    const records = await Promise.all(serials.map((serial) => this.utility.claimOrphanPeripheral(serial)));
    flowEnded.throwIfAborted();
    return (this.context.twoWireOrphanCloudModels = records);
  }
}
