import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { filter, merge } from 'rxjs';
import { buildEnvironment } from '../../../environments/build';
import { AppPlatform } from '../../core/platform/app-platform';
import { ScreenWidthBreakpoint } from '../../core/platform/display-restriction.service';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { ProjectManagerService } from '../../session/project-manager.service';

const logger = getLoggerForName('WebappViewStateService');

/** The marketing pages, which bring a footer of their own. */
const customFooterPages = ['/products', '/partners', '/landing-page', '/marketing-support'];
/** Pages of the web site: they have its header everywhere and no menu beside them. */
const webAppExceptions = [
  ...customFooterPages,
  '/wwmh',
  '/terms',
  '/privacy',
  '/reset-password',
  '/registration-successful',
];
const DESKTOP_WIDTH = 1024;

/** Decides which parts of the frame are shown around the pages: web header, web footer, menu at the side. */
@Injectable({ providedIn: 'root' })
export class WebappViewStateService {
  /** Lets a narrow window of a development build behave like the phone app. */
  static canPerformMobileBrowserMocks = false;

  private readonly platform = inject(Platform);
  private readonly router = inject(Router);
  private readonly projects = inject(ProjectManagerService);
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly view = signal({
    isWebappActive: false,
    hasDesktopDimensions: false,
    isDesktop: false,
    showGlobalHeader: false,
    showGlobalFooter: false,
    showSplitPane: false,
    showTabBar: true,
  });

  constructor() {
    this.projects.defaultProject();
    this.setViewAsync();
    merge(this.projects.appIdChanged, this.router.events.pipe(filter((event) => event instanceof NavigationEnd)))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.setViewAsync());
  }

  get isWebappActive(): boolean {
    return this.view().isWebappActive;
  }

  get hasDesktopDimensions(): boolean {
    return this.view().hasDesktopDimensions;
  }

  get isDesktop(): boolean {
    return this.view().isDesktop;
  }

  get showGlobalHeader(): boolean {
    return this.view().showGlobalHeader;
  }

  get showGlobalFooter(): boolean {
    return this.view().showGlobalFooter;
  }

  /** All that the menu leads to is about a home. */
  get showSplitPane(): boolean {
    return this.view().showSplitPane && !this.session.isWithoutResidence;
  }

  /** Without the menu beside the pages the bar is the only way to the other tabs and to the menu. */
  get showTabBar(): boolean {
    return this.view().showTabBar;
  }

  get isTablet(): boolean {
    return AppPlatform.isTablet;
  }

  get isMobile(): boolean {
    return AppPlatform.isRawMobile;
  }

  get mockMobileInBrowser(): boolean {
    return this.canMockMobile(this.hasDesktopDimensions);
  }

  async setView(): Promise<void> {
    await this.platform.ready();
    const width = this.platform.width();
    const hasDesktopDimensions = width >= ScreenWidthBreakpoint.lg;
    const isWebappActive = !AppPlatform.hasGlobalNativeShellInterface && !this.canMockMobile(hasDesktopDimensions);
    // Until the first page has opened, the frame is already its own.
    const url = isWebappActive && this.router.url === '/' ? this.addressOfFirstPage : this.router.url;
    const isException = webAppExceptions.some((page) => url.includes(page));
    const hasWebFrame = hasDesktopDimensions && isWebappActive;
    const showGlobalHeader = hasWebFrame || isException;
    const canSplit = hasDesktopDimensions && !AppPlatform.isTablet && !isException && this.projects.isMyHarlund;
    this.view.set({
      isWebappActive,
      hasDesktopDimensions,
      isDesktop: width > DESKTOP_WIDTH,
      showGlobalHeader,
      showGlobalFooter: hasWebFrame && !customFooterPages.some((page) => url.includes(page)),
      showSplitPane: canSplit && this.account.isLoggedIn,
      showTabBar: !(showGlobalHeader && canSplit),
    });
    // A query may carry the right to reset a password.
    logger.debug(`webAppViewState [${url.split(/[?#]/)[0]}]: ${width}`);
    logger.trace('webAppViewState: ', this.view());
  }

  setViewAsync(): void {
    this.setView().catch((error) => logger.fatal('setViewAsync() FATAL: ', error));
  }

  private get addressOfFirstPage(): string {
    const isSiteNext = location.pathname === '/' && !this.account.hasAccessTokenId;
    return isSiteNext ? '/wa/landing-page' : location.pathname;
  }

  private canMockMobile(hasDesktopDimensions: boolean): boolean {
    const { canPerformMobileBrowserMocks } = WebappViewStateService;
    return !buildEnvironment.production && canPerformMobileBrowserMocks && !hasDesktopDimensions;
  }
}
