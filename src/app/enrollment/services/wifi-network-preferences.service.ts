import { inject, Injectable } from '@angular/core';
import { AppPreferencesManagerService } from '../../session/account/app-preferences-manager.service';

export interface WifiNetworkMetadataRecord {
  id: number;
  ssid: string;
  /** The encrypted password; empty when there is none. */
  passwordHash: string;
}

/** The Wi-Fi networks that are remembered in the person's preferences. */
@Injectable({ providedIn: 'root' })
export class WifiNetworkPreferencesService {
  private readonly networks = inject(AppPreferencesManagerService)
    .manager.serializationContext.createSubContext('wifiNetworks$')
    .createSerializedArrayManager<WifiNetworkMetadataRecord>();

  /** Comes before a set-up, during which the phone may be off the internet. */
  async loadCloudPreferences(): Promise<void> {
    await this.networks.load();
  }
}
