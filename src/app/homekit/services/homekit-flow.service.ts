import { inject, Injectable, signal } from '@angular/core';
import { ConnectionManagerService } from '../../session/connection/connection-manager.service';

/** Switches the app between the cloud's homes and the phone's own HomeKit homes. */
@Injectable({ providedIn: 'root' })
export class HomeKitFlowService {
  private readonly connection = inject(ConnectionManagerService);
  private readonly isActive = signal(false);

  get isHomeKitFlowActive(): boolean {
    return this.isActive();
  }

  /** HomeKit needs no cloud, so nobody watches whether it can be reached meanwhile. */
  async enableHomeKitFlow(): Promise<boolean> {
    this.isActive.set(true);
    await this.connection.disable();
    return true;
  }

  async disableHomeKitFlow(): Promise<boolean> {
    this.isActive.set(false);
    await this.connection.enable();
    return true;
  }
}
