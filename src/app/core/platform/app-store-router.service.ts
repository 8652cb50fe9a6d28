/*
 * Builds the link that opens an app's page in the phone's store and hands it to the system. The
 * target selects the ids, and the platform selects the id and the link scheme. The native shell
 * launches the link, while elsewhere the browser window follows it.
 */
import { Injectable } from '@angular/core';
import { buildEnvironment, buildSettings } from '../../../environments/build';
import { getLoggerForName } from '../util/logging';
import { AppPlatform } from './app-platform';
import { launchApp } from './plugins/app-launcher';

const logger = getLoggerForName('AppStoreRouterService');

export enum AppStoreTarget {
  MY_HARLUND = 'MY_HARLUND',
  AMAZON_ALEXA = 'AMAZON_ALEXA',
}

const storeIds: Record<AppStoreTarget, { android: string; ios: string }> = {
  [AppStoreTarget.MY_HARLUND]: { android: buildEnvironment.bundle_id, ios: buildSettings.appStore.appId },
  [AppStoreTarget.AMAZON_ALEXA]: { android: 'com.amazon.dee.app', ios: '944011620' },
};

/** The app's pages in the stores' web sites. */
export const MobileAppStoreLink = {
  ITUNES: `https://${buildSettings.appStore.host}/app/id${buildSettings.appStore.appId}`,
  GOOGLE_PLAY: `https://play.google.com/store/apps/details?id=${buildEnvironment.bundle_id}`,
};

/** Opens the page of an app in the phone's app store. */
@Injectable({ providedIn: 'root' })
export class AppStoreRouterService {
  static getDynamicStoreDeepLinkForTarget(target: AppStoreTarget): string {
    // A target that isn't in the table at run time falls back to this app's own entry.
    const { android, ios } = storeIds[target] ?? storeIds[AppStoreTarget.MY_HARLUND];
    // Whatever isn't Android gets the iOS form, a desktop browser included.
    return AppPlatform.isAndroid
      ? `market://details?id=${android}`
      : `itms-apps://${buildSettings.appStore.host}/app/${ios}`;
  }

  async openAppStoreDynamic(target: AppStoreTarget): Promise<void> {
    logger.info('openAppStoreDynamic(): ', target);
    return this.openAppStoreDeeplink(AppStoreRouterService.getDynamicStoreDeepLinkForTarget(target));
  }

  async openAppStoreDeeplink(link: string): Promise<void> {
    logger.info('openAppStoreDeeplink(): ', link);
    // '_self' loads the link in the current window instead of opening a new one.
    if (AppPlatform.isNativeShell) await launchApp(link);
    else window.open(link, '_self');
  }
}
