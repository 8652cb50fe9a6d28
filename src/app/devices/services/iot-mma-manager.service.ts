/*
 * Sends commands to metering accessories, removes them and describes their firmware to the shared
 * update code. Commands go by record id through the inherited patch and installUpdate, while
 * removal asks the cloud first and touches the local table last.
 */
import { inject, Injectable } from '@angular/core';
import { defer } from 'rxjs';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { IotMma } from '../../cloud/models/iot-mma';
import { IotMmaApi } from '../../cloud/services';
import { getLoggerForName } from '../../core/util/logging';
import { parseSemanticVersion } from '../../core/util/semver';
import { FirmwareUpdateContext, FirmwareVersionContext } from '../../firmware/models/firmware-update';
import { AppSessionService } from '../../session/app-session.service';
import { DeviceManagerBase } from './device-manager-base';

const logger = getLoggerForName('IotMmaManagerService');

/** Manages the metering accessories of the Load Center. */
@Injectable({ providedIn: 'root' })
export class IotMmaManagerService extends DeviceManagerBase<IotMma> {
  protected readonly logger = logger;
  private readonly session = inject(AppSessionService);

  constructor() {
    // The session is injected a second time because fields such as this.session are not set until
    // super() has returned.
    super(inject(AppSessionService).iotMmas, inject(IotMmaApi));
  }

  identifyById(id: number, seconds = 3): Promise<IotMma> {
    return this.patch(id, { identify: seconds });
  }

  triggerBridgeUpdateById(id: number): Promise<IotMma> {
    return this.installUpdate(id);
  }

  async removeDeviceById(id: number): Promise<void> {
    // defer holds the removal back until something subscribes, instead of starting it while the
    // arguments are being built.
    await deleteAndMakeSure(
      defer(() => this.removeById(id)),
      () => this.api.findById(id),
    );
    // Reached only when the line above didn't fail, so an accessory whose removal failed stays in
    // the table.
    this.table.delete(id);
  }

  getHardbModelName(): string {
    return 'IotMma';
  }

  loadAllHardbModels(): Promise<unknown> {
    return this.session.loadIotMmas();
  }

  async parseHardbModelUpdateContext(device: IotMma): Promise<FirmwareUpdateContext> {
    return this.parseIotMmaUpdateInfo(device);
  }

  /** The record names no firmware on offer, so an accessory never has an update, only one that is running. */
  parseIotMmaUpdateInfo(device: IotMma): FirmwareUpdateContext {
    // Passed on both as a function, which parses device.version anew at each call, and as its
    // result at this moment.
    const version = () => parseSemanticVersion(device.version);
    return new FirmwareUpdateContext({
      device,
      modelId: device.id,
      modelName: this.getHardbModelName(),
      isCloudOtaEnabled: true,
      // A function, so that the connection is read when asked for and not frozen when the context
      // is built.
      isConnectedDelegate: () => device.connected,
      versionContext: new FirmwareVersionContext(device, version, version()),
    });
  }
}
