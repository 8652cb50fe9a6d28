import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Observable } from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import { ResidenceApi } from '../../cloud/services';
import { getLoggerForName } from '../../core/util/logging';
import { IotBridgeManagerService } from '../../devices/services/iot-bridge-manager.service';
import { IotMmaManagerService } from '../../devices/services/iot-mma-manager.service';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { FirmwareUpdateContext, FirmwareUpdateModelSchema } from '../models/firmware-update';

const logger = getLoggerForName('SystemFirmwareUpdateService');

interface DeviceSource {
  manager: FirmwareUpdateModelSchema;
  fetch(home: number): Observable<unknown[]>;
}

/** Knows which devices of the chosen residence have newer firmware waiting. */
@Injectable({ providedIn: 'root' })
export class SystemFirmwareUpdateService {
  private readonly session = inject(AppSessionService);
  private readonly residenceApi = inject(ResidenceApi);
  private readonly sources: DeviceSource[] = [
    { manager: inject(IotSwitchManagerService), fetch: (home) => this.residenceApi.getIotSwitches(home) },
    { manager: inject(IotBridgeManagerService), fetch: (home) => this.residenceApi.getIotBridges(home) },
    { manager: inject(IotMmaManagerService), fetch: (home) => this.residenceApi.getIotMmas(home) },
  ];
  private readonly contexts = signal<FirmwareUpdateContext[]>([]);
  /** The residence that the list is about, or is being fetched for. */
  private listedHome?: number;

  constructor() {
    this.session.onResidenceComponents.pipe(takeUntilDestroyed()).subscribe(() => {
      this.loadUpdatableDevices().catch((error) => logger.fatal('loadUpdatableDevices()', error));
    });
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
    if (reloadFromCloud) await Promise.all(this.sources.map(({ manager }) => manager.loadAllHardbModels()));
    await this.makeList(this.session.residenceId, async ({ manager }) => manager.getAllHardbModels());
  }

  /** Makes the list of a residence whose devices no page has loaded. The session's tables stay as the pages need them. */
  async lookUpUpdatableDevices(home: number): Promise<void> {
    if (home === this.listedHome) return;
    this.contexts.set([]);
    try {
      await this.makeList(home, ({ fetch }) => cloudCall(fetch(home)));
    } catch (error) {
      logger.warn('could not look up the updates', error);
      if (home === this.listedHome) this.listedHome = undefined;
    }
  }

  private async makeList(
    home: number | undefined,
    getDevices: (source: DeviceSource) => Promise<Iterable<unknown>>,
  ): Promise<void> {
    this.listedHome = home;
    const lists = await Promise.all(
      this.sources.map(async (source) => {
        const devices = [...(await getDevices(source))];
        return Promise.all(devices.map((device) => source.manager.parseHardbModelUpdateContext(device)));
      }),
    );
    if (home === this.listedHome) this.contexts.set(lists.flat());
  }
}
