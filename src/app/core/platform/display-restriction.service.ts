/*
 * Answers whether part of a page should be visible, from a platform restriction and a lower and
 * upper width bound. The window width is kept in a signal that is filled at creation and refreshed
 * on each resize, and the width tests read that signal rather than the window. `isVisibleConfig`
 * joins the three tests and applies the inversion last.
 */
import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { AppPlatform } from './app-platform';
import { PlatformName } from './platform-name';

/** Least width in pixels, widest first. */
export const ScreenWidthBreakpoint = { xl: 1200, lg: 992, md: 768, sm: 576, xs: 0 } as const;
export type ScreenWidthRestriction = keyof typeof ScreenWidthBreakpoint | 'all';

export const DisplayPlatformRestriction = {
  nativeShell: PlatformName.nativeShell,
  ios: 'ios',
  android: 'android',
  browser: 'browser',
  all: 'all',
} as const;
export type DisplayPlatformRestriction = (typeof DisplayPlatformRestriction)[keyof typeof DisplayPlatformRestriction];

export interface DisplayConfiguration {
  platform?: DisplayPlatformRestriction;
  minWidth?: ScreenWidthRestriction;
  maxWidth?: ScreenWidthRestriction;
  /** A width equal to the bound passes. */
  inclusive?: boolean;
  /** Shows exactly where the rest would hide. */
  inverted?: boolean;
}

/** Decides whether a part of a page is shown on this platform and screen width. */
@Injectable({ providedIn: 'root' })
export class DisplayRestrictionService {
  private readonly platform = inject(Platform);
  /** As of the window's last change, so that all readers of one redraw see the same. */
  private readonly lastWidth = signal(this.platform.width());

  constructor() {
    // `takeUntilDestroyed` without an argument needs an injection context, so this has to stay in
    // the constructor or a field initializer.
    this.platform.resize.pipe(takeUntilDestroyed()).subscribe(() => this.refreshDisplayAttributes());
  }

  static isVisible(condition: boolean, inverted?: boolean): boolean {
    // `!!` turns an omitted flag into false, which leaves the condition as it is. With the flag
    // set the result flips: false becomes true.
    return condition !== !!inverted;
  }

  static getActivePlatformRestriction(): 'android' | 'ios' | 'browser' {
    if (AppPlatform.isAndroid) return 'android';
    return AppPlatform.isIOS ? 'ios' : 'browser';
  }

  static getTargetWidthByType(width?: ScreenWidthRestriction): number {
    // Neither undefined nor 'all' is in the table, so both become 0. The width tests handle 'all'
    // before they call this.
    return ScreenWidthBreakpoint[width as keyof typeof ScreenWidthBreakpoint] ?? 0;
  }

  static isPlatformTypeVisible(platform?: DisplayPlatformRestriction): boolean {
    switch (platform) {
      case DisplayPlatformRestriction.all:
        return true;
      case DisplayPlatformRestriction.browser:
        return AppPlatform.isBrowser;
      case DisplayPlatformRestriction.nativeShell:
        return AppPlatform.isNativeShell;
      case DisplayPlatformRestriction.ios:
        return AppPlatform.isIOS;
      case DisplayPlatformRestriction.android:
        return AppPlatform.isAndroid;
      // A missing platform hides the part, so a configuration has to name one, if only 'all'.
      default:
        return false;
    }
  }

  get isLargeScreen(): boolean {
    return this.lastWidth() >= ScreenWidthBreakpoint.lg;
  }

  get activePlatformName(): 'android' | 'ios' | 'browser' {
    return DisplayRestrictionService.getActivePlatformRestriction();
  }

  get activeScreenWidthThreshold(): ScreenWidthRestriction {
    // Relies on the table running from widest to narrowest, since the first match wins: at 1199
    // `xl` (1200) fails and `lg` (992) is taken. In another order `xs` could match too early.
    const fitting = Object.entries(ScreenWidthBreakpoint).find(([, least]) => least <= this.lastWidth());
    return (fitting?.[0] ?? 'all') as ScreenWidthRestriction;
  }

  isVisibleMinWidth(width?: ScreenWidthRestriction, inclusive?: boolean): boolean {
    if (width === 'all') return true;
    const bound = DisplayRestrictionService.getTargetWidthByType(width);
    // At a width of 992, `lg` passes only when inclusive. An omitted bound counts as 0, which any
    // positive width exceeds.
    return inclusive ? bound <= this.lastWidth() : bound < this.lastWidth();
  }

  isVisibleMaxWidth(width?: ScreenWidthRestriction, inclusive?: boolean): boolean {
    // For no upper limit, pass 'all'. An omitted width becomes a bound of 0 instead, which no
    // positive width passes.
    if (width === 'all') return true;
    const bound = DisplayRestrictionService.getTargetWidthByType(width);
    return inclusive ? bound >= this.lastWidth() : bound > this.lastWidth();
  }

  isVisibleConfig({ platform, minWidth, maxWidth, inclusive, inverted }: DisplayConfiguration): boolean {
    const condition =
      DisplayRestrictionService.isPlatformTypeVisible(platform) &&
      this.isVisibleMinWidth(minWidth, inclusive) &&
      this.isVisibleMaxWidth(maxWidth, inclusive);
    // Inverts the joined result, not the single tests: an inverted part appears as soon as one of
    // the three fails.
    return DisplayRestrictionService.isVisible(condition, inverted);
  }

  refreshDisplayAttributes(): void {
    this.lastWidth.set(this.platform.width());
  }
}
