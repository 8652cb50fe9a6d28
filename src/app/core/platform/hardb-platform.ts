/*
 * Answers questions about the device from the query map and shell flag of `AppPlatform`, read anew
 * at each access. `isBrowser` and `isMobile` build on `isNativeShell`, so a change there moves all
 * three.
 */
import { Injectable } from '@angular/core';
import { AppPlatform } from './app-platform';

/** The platform for those who inject it. Unlike `AppPlatform` it ignores which build runs. */
@Injectable({ providedIn: 'root' })
export class HardbPlatform {
  readonly resumeCycle = AppPlatform.resumeCycle;

  get isNativeShell(): boolean {
    return AppPlatform.queryMap.nativeShell || AppPlatform.hasGlobalNativeShellInterface;
  }

  get isBrowser(): boolean {
    return !this.isNativeShell;
  }

  get isMobile(): boolean {
    return this.isNativeShell || this.isTablet || AppPlatform.isRawMobile;
  }

  get isAndroid(): boolean {
    return AppPlatform.queryMap.android;
  }

  /**
   * An `ipad` or `iphone` answer is enough, even when `ios` is false.
   */
  get isIOS(): boolean {
    const { ios, ipad, iphone } = AppPlatform.queryMap;
    return ios || ipad || iphone;
  }

  get isTablet(): boolean {
    return AppPlatform.queryMap.tablet;
  }
}
