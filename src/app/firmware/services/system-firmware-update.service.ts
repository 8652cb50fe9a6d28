import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { getLoggerForName } from '../../core/util/logging';
import { IotBridgeManagerService } from '../../devices/services/iot-bridge-manager.service';
import { IotMmaManagerService } from '../../devices/services/iot-mma-manager.service';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { FirmwareUpdateContext, FirmwareUpdateModelSchema } from '../models/firmware-update';

const logger = getLoggerForName('SystemFirmwareUpdateService');

/** Knows which devices of the chosen residence have newer firmware waiting. */
@Injectable({ providedIn: 'root' })
export class SystemFirmwareUpdateService {
  private readonly session = inject(AppSessionService);
  private readonly managers: FirmwareUpdateModelSchema[] = [
    inject(IotSwitchManagerService),
    inject(IotBridgeManagerService),
    inject(IotMmaManagerService),
  ];
  private readonly contexts = signal<FirmwareUpdateContext[]>([]);

  constructor() {
    this.session.onResidenceComponents.pipe(takeUntilDestroyed()).subscribe(() => this.tryToLoad());
    this.session.waitForBootstrap().then(
      () => this.tryToLoad(),
      (error) => logger.warn('no start of the session to load the updates after', error),
    );
  }

  get updatableDeviceList(): FirmwareUpdateContext[] {
    return this.contexts().filter((context) => context.isConnected && context.updateAvailable);
  }

  get updatableDeviceCount(): number {
    return this.updatableDeviceList.length;
  }

  get hasUpdatableDevices(): boolean {
    return this.updatableDeviceCount > 0;
  }

  /** Asks every manager again. A failure leaves the former list in place. */
  async loadUpdatableDevices(reloadFromCloud = false): Promise<void> {
    if (reloadFromCloud) await Promise.all(this.managers.map((manager) => manager.loadAllHardbModels()));
    const contexts = await Promise.all(
      this.managers.flatMap((manager) =>
        [...manager.getAllHardbModels()].map((record) => manager.parseHardbModelUpdateContext(record)),
      ),
    );
    this.contexts.set(contexts);
  }

  private async tryToLoad(): Promise<void> {
    await this.loadUpdatableDevices().catch((error) => logger.fatal('loadUpdatableDevices()', error));
  }
}
