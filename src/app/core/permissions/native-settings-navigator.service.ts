/*
 * Leads the user to a page of the phone's settings. The public shortcuts each choose a target and
 * hand it to openSettingsDynamic, which checks the platform before it calls the plugin.
 */
import { inject, Injectable } from '@angular/core';
import { AppPlatform } from '../platform/app-platform';
import { NativeSettingsTarget } from '../platform/plugins/phone-access';
import { PHONE_ACCESS } from '../platform/plugins/phone-access.token';
import { getLoggerForName } from '../util/logging';

const logger = getLoggerForName('NativeSettingsNavigatorService');

/** Opens pages of the phone's settings. False where there are none. */
@Injectable({ providedIn: 'root' })
export class NativeSettingsNavigatorService {
  private readonly phone = inject(PHONE_ACCESS);

  openWifiSettingsDynamic(): Promise<boolean> {
    return this.openSettingsDynamic(NativeSettingsTarget.WIFI);
  }

  openLocationSettingsDynamic(): Promise<boolean> {
    return this.openSettingsDynamic(NativeSettingsTarget.LOCATION);
  }

  openBluetoothSettingsDynamic(): Promise<boolean> {
    return this.openSettingsDynamic(NativeSettingsTarget.BLUETOOTH);
  }

  openAppSettingsDynamic(): Promise<boolean> {
    return this.openSettingsDynamic(NativeSettingsTarget.APPLICATION);
  }

  /**
   * True means that the page was opened, not that the user changed anything there. If the plugin
   * fails, the promise rejects instead of giving false.
   */
  async openSettingsDynamic(target: NativeSettingsTarget): Promise<boolean> {
    if (!AppPlatform.isNativeShell) return false;
    // A native shell that isn't mobile gets a warning in the log, whereas outside the shell the
    // answer is false without one.
    if (!AppPlatform.isMobile) {
      logger.warn('failed to open settings for unsupported platform!');
      return false;
    }
    await this.phone.openSettings(target);
    return true;
  }
}
