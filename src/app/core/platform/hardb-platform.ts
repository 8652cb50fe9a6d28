import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Platform } from '@ionic/angular/platform';
import type { Observable } from 'rxjs';
import { PlatformName, PlatformQueryMap, queryPlatform } from './platform-name';
import { ScreenPlatform, streamResumeCycle } from './screen-platform';

/** The library's own view of the platform: it asks the screen framework afresh each time and ignores the build. */
@Injectable({
  providedIn: 'root',
  useFactory: () => {
    HardbPlatform.main.setSource(inject(Platform));
    return HardbPlatform.main;
  },
})
export class HardbPlatform {
  static readonly main = new HardbPlatform();

  private source?: Partial<ScreenPlatform> | null;

  setSource(platform?: Partial<ScreenPlatform> | null): void {
    this.source = platform;
  }

  is(name: PlatformName): boolean {
    return !!this.source?.is?.(name);
  }

  get affinityContext(): PlatformQueryMap {
    return queryPlatform((name) => this.is(name));
  }

  get hasGlobalNativeShellInterface(): boolean {
    return Capacitor.isNativePlatform();
  }

  get isNativeShell(): boolean {
    return this.is(PlatformName.nativeShell) || this.hasGlobalNativeShellInterface;
  }

  get isBrowser(): boolean {
    return !this.isNativeShell;
  }

  get isMobile(): boolean {
    return this.isNativeShell || this.isTablet || this.isRawMobile;
  }

  get isAndroid(): boolean {
    return this.is('android');
  }

  get isIOS(): boolean {
    return this.is('ios') || this.is('ipad') || this.is('iphone');
  }

  get isTablet(): boolean {
    return this.is('tablet');
  }

  get isRawMobile(): boolean {
    return this.is('mobile') || this.is('mobileweb');
  }

  get resumeCycle(): Observable<void> {
    return this.streamResumeCycle();
  }

  streamResumeCycle(delay = 300): Observable<void> {
    return streamResumeCycle(this.source, delay);
  }

  getAffinityMap(): PlatformQueryMap {
    return this.affinityContext;
  }

  dumpState(): string {
    return JSON.stringify(this.affinityContext, null, '\t');
  }
}
