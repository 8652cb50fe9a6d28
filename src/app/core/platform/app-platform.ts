import { signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Subject, Subscription } from 'rxjs';
import { buildEnvironment } from '../../../environments/build';
import { PlatformQueryMap, queryPlatform } from './platform-name';
import { ScreenPlatform, streamResumeCycle } from './screen-platform';

/** Where the app runs. Start-up binds it to the screen framework; until then every test answers no. */
class PlatformDetection {
  private readonly answers = signal<PlatformQueryMap>(queryPlatform(() => false));
  private readonly paused = signal(false);
  private readonly cycles = new Subject<void>();
  private source: ScreenPlatform | null | undefined;
  private subscriptions = new Subscription();

  /** Emits when the app comes back from a pause of 300 ms or more. Outlives a new binding. */
  readonly resumeCycle = this.cycles.asObservable();

  get queryMap(): PlatformQueryMap {
    return this.answers();
  }

  get hasGlobalNativeShellInterface(): boolean {
    return Capacitor.isNativePlatform();
  }

  get isNativeShell(): boolean {
    return this.queryMap.nativeShell && !buildEnvironment.webapp && this.hasGlobalNativeShellInterface;
  }

  /** A phone build is never a browser, even when one loads it. */
  get isBrowser(): boolean {
    return buildEnvironment.webapp && !this.isNativeShell;
  }

  get isRawMobile(): boolean {
    return this.queryMap.mobile || this.queryMap.mobileweb;
  }

  get isAndroid(): boolean {
    return this.isRawMobile && this.queryMap.android;
  }

  get isIOS(): boolean {
    const { ios, ipad, iphone } = this.queryMap;
    return this.isRawMobile && (ios || ipad || iphone);
  }

  get isIPad(): boolean {
    return this.isRawMobile && this.queryMap.ipad;
  }

  get isTablet(): boolean {
    return this.isRawMobile && this.queryMap.tablet;
  }

  get isMobile(): boolean {
    return this.isAndroid || this.isIOS;
  }

  get isMobileWeb(): boolean {
    return this.isBrowser && this.isMobile;
  }

  get isDesktop(): boolean {
    return this.queryMap.desktop && this.isBrowser && !this.isRawMobile;
  }

  get isPaused(): boolean {
    return this.paused();
  }

  forceResumeState(): void {
    this.paused.set(false);
  }

  dumpState(): string {
    return JSON.stringify(this.queryMap, null, '\t');
  }

  /** Follows this platform object in place of an earlier one; without one, follows none. */
  async setSource(platform?: ScreenPlatform | null): Promise<void> {
    this.source = platform;
    if (platform) await platform.ready();
    if (this.source !== platform) return;
    this.subscriptions.unsubscribe();
    this.subscriptions = new Subscription();
    if (!platform) return;
    this.answers.set(queryPlatform((name) => platform.is(name)));
    this.subscriptions.add(streamResumeCycle(platform).subscribe(() => this.cycles.next()));
    this.subscriptions.add(platform.pause.subscribe(() => this.paused.set(true)));
    this.subscriptions.add(platform.resume.subscribe(() => this.paused.set(false)));
  }
}

export const AppPlatform = new PlatformDetection();
