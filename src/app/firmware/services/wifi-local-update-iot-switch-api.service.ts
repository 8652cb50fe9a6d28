import { inject, Injectable } from '@angular/core';
import { assertPromise } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { retryLoop } from '../../core/util/retry';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { errorSummary } from '../../ui/dialogs/error-text';
import { DeviceFirmwareMetadataService } from './device-firmware-metadata.service';
import { WifiLocalUpdateTarget } from './wifi-local-update-target';

const logger = getLoggerForName('WifiLocalUpdateIotSwitchApiService');

const IDENTIFY_ATTEMPTS = { max: 10, delay: 1000 };

/** Reaches a switch through its record in the cloud. */
@Injectable({ providedIn: 'root' })
export class WifiLocalUpdateIotSwitchApiService {
  private readonly session = inject(AppSessionService);
  private readonly switches = inject(IotSwitchManagerService);
  private readonly firmware = inject(DeviceFirmwareMetadataService);

  targetFor(id: number): WifiLocalUpdateTarget {
    const device = () => this.session.iotSwitches.get(id);
    return {
      kind: 'IotSwitch',
      wifiLocalOtaGetDeviceName: () => device()?.name || 'Vantra Smart Device',
      wifiLocalOtaGetDeviceIPAddress: () => device()?.localIP || '0.0.0.0',
      wifiLocalOtaGetDeviceVersion: () => device()?.version ?? '',
      wifiLocalOtaCanStartTransfer: () => !!device(),
      wifiLocalOtaGetDeviceFirmwareMetadata: () => this.firmware.getFirmwareMetadataForIotSwitch(device()!),
      wifiLocalOtaOnPrepareDeviceForTransfer: () => this.prepare(id),
      wifiLocalOtaOnTransferGivenUp: () => this.lowerFlag(id),
      wifiLocalOtaIsDeviceOnline: (stop) => this.isOnline(id, stop),
    };
  }

  private async prepare(id: number): Promise<void> {
    const device = await this.switches.raiseSwitchOtaFlagById(id);
    logger.debug('switch state after setting OTA flag: ', device);
    if (device?.ota) return;
    logger.warn('OTA flag is not raised!');
    throw device;
  }

  /** A switch lowers the flag only when it restarts with the new firmware. */
  private async lowerFlag(id: number): Promise<void> {
    if (!this.session.iotSwitches.get(id)?.ota) return;
    await this.switches
      .patch(id, { ota: false })
      .catch((error) => logger.warn(`switch ${id} still waits for an image: `, errorSummary(error)));
  }

  /** `connected` lags behind. A switch that is there carries out an identify request and sets it back to 0. */
  private async isOnline(id: number, stop: AbortSignal): Promise<boolean> {
    const expectIdentified = async () => {
      const device = await this.switches.loadDeviceById(id);
      await assertPromise(device.identify === 0, device);
    };
    try {
      await this.switches.identifyDevice(this.session.iotSwitches.get(id)!, 1);
      await retryLoop(expectIdentified, IDENTIFY_ATTEMPTS, stop);
      logger.debug('switch is online!');
      return true;
    } catch (error) {
      logger.info('did not observe device coming back online: ', error);
      return false;
    }
  }
}
