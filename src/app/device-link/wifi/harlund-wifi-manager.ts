import { inject, Injectable } from '@angular/core';
import { NativeSettingsTarget } from '../../core/platform/plugins/phone-access';
import { PHONE_ACCESS } from '../../core/platform/plugins/phone-access.token';
import { WifiControl } from '../../core/platform/plugins/wifi-control';

/** The operations of the maker's Wi-Fi plugin, whichever plugin serves them. */
@Injectable({ providedIn: 'root' })
export class HarlundWifiManager {
  private readonly wifi = inject(WifiControl);
  private readonly phone = inject(PHONE_ACCESS);

  getConnectedSSID(): Promise<string> {
    return this.wifi.getConnectedSSID();
  }

  /** Android only. */
  enforceWiFiUsage(isEnforced: boolean): Promise<void> {
    return this.wifi.enforceWiFiUsage(isEnforced);
  }

  openSettings(target: NativeSettingsTarget): Promise<void> {
    return this.phone.openSettings(target);
  }
}
