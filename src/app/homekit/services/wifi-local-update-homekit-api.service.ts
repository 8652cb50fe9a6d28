/*
 * Builds an update target for one accessory id. Its callbacks look the accessory up in the manager
 * at each call, so a replaced or removed entry shows at once. Preparation loads the configuration,
 * turns notifications on, finds the local address and starts the server; the address then stays in
 * the target's closure for the address getter. The online check answers false on a failure instead
 * of throwing.
 */
import { inject, Injectable } from '@angular/core';
import { sleep, untilAborted } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { DeviceFirmwareMetadataService } from '../../firmware/services/device-firmware-metadata.service';
import { WifiLocalUpdateTarget } from '../../firmware/services/wifi-local-update-target';
import { VantraHomeKitAccessoryManagerService } from './vantra-home-kit-accessory-manager.service';

const logger = getLoggerForName('WifiLocalUpdateHomekitApiService');

const UNREACHABLE_PAUSE_MS = 5000;

/** Reaches an accessory through HomeKit for an update from the phone. */
@Injectable({ providedIn: 'root' })
export class WifiLocalUpdateHomekitApiService {
  private readonly manager = inject(VantraHomeKitAccessoryManagerService);
  private readonly firmware = inject(DeviceFirmwareMetadataService);

  targetFor(id: string): WifiLocalUpdateTarget {
    const accessory = () => this.manager.accessories.get(id);
    // Empty until preparation succeeds; a failed preparation leaves the earlier value, because the
    // assignment comes after the await.
    let address = '';
    return {
      kind: 'HomeKit',
      wifiLocalOtaGetDeviceName: () => accessory()?.name ?? '',
      wifiLocalOtaGetDeviceIPAddress: () => address,
      wifiLocalOtaGetDeviceVersion: () => accessory()?.firmwareVersion ?? '',
      wifiLocalOtaCanStartTransfer: () => !!accessory(),
      wifiLocalOtaGetDeviceFirmwareMetadata: () => this.firmware.getFirmwareMetadataForHomeKit(),
      wifiLocalOtaOnPrepareDeviceForTransfer: async (stop) => void (address = await this.prepare(id, stop)),
      wifiLocalOtaIsDeviceOnline: (stop) => this.isOnline(id, stop),
    };
  }

  /** Gives the address of the server that it has started. */
  private async prepare(id: string, stop: AbortSignal): Promise<string> {
    const accessory = this.manager.accessories.get(id)!;
    await untilAborted(accessory.loadConfiguration(true), stop);
    await untilAborted(accessory.source.setNotificationsEnabled(true), stop);
    const { localIP } = await untilAborted(this.manager.loadLocalNetworkInfoForAccessoryById(id), stop);
    // Checked before the server is started, so an accessory without an address is never told to
    // start one.
    if (!localIP) throw new Error('invalid_ip');
    await accessory.startLocalOtaServer();
    return localIP;
  }

  /** Its update server ends with the restart. The configuration tells the version that it came back with. */
  private async isOnline(id: string, stop: AbortSignal): Promise<boolean> {
    try {
      const accessory = this.manager.accessories.get(id)!;
      // The pause only delays the read below, which is tried even if the accessory is still
      // unreachable.
      if (!accessory.isReachable) await untilAborted(sleep(UNREACHABLE_PAUSE_MS), stop);
      // Any value but 0 counts as not online yet, and the configuration is then not loaded.
      if ((await accessory.otaProperty.read()) !== 0) return false;
      await accessory.loadConfiguration(true);
      return true;
    } catch (error) {
      logger.warn('the accessory does not answer: ', error);
      return false;
    }
  }
}
