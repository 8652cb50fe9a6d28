/*
 * Draws the frame around the routed pages and sets off the app's bootstrap as soon as it is
 * constructed, without waiting for the result. Once the view exists, it hands the router outlet to
 * the route capture service, whose last known route then supplies the current URL. Getters work
 * out from the account, the dictionary and the HomeKit flow whether the menu and the deep link
 * banner may show. Handlers turn selections into navigation and log the failures of router calls.
 * The rest keeps keyboard focus inside an open menu and puts it back on the page afterwards.
 */
import { AfterViewInit, ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AppPlatform } from '../core/platform/app-platform';
import { DisplayRestrictionService } from '../core/platform/display-restriction.service';
import { openExternal } from '../core/platform/open-external';
import { getLoggerForName } from '../core/util/logging';
import { HomeKitFlowService } from '../homekit/services/homekit-flow.service';
import { ProService } from '../pro/services/pro.service';
import { AccountManagerService } from '../session/account/account-manager.service';
import { AppSessionService } from '../session/app-session.service';
import { BaseUrlManagerService } from '../session/connection/base-url-manager.service';
import { ProjectManagerService } from '../session/project-manager.service';
import { ActivatedRouteCaptureService } from '../ui/back/activated-route-capture.service';
import { WebappNativeDeeplinkUtilityService } from '../ui/deep-links/webapp-native-deeplink-utility.service';
import { WholeDictionary } from '../ui/language/whole-dictionary';
import { WebappViewStateService } from '../ui/web-view/webapp-view-state.service';
import { WebFooterComponent } from '../web/components/web-footer.component';
import { WebHeaderComponent } from '../web/components/web-header.component';
import { NativeDeeplinkBannerComponent } from './components/native-deeplink-banner.component';
import { SideMenuComponent } from './components/side-menu/side-menu.component';
import { AppBootstrapService } from './services/app-bootstrap.service';
import { PageHomeService } from './services/page-home.service';
import { UnreachablePagesService } from './services/unreachable-pages.service';

const logger = getLoggerForName('AppComponent');

/** The frame around every page. It starts the app. */
@Component({
  selector: 'app-root',
  templateUrl: './app.component.html',
  styleUrl: './app.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonApp,
    IonMenu,
    IonRouterOutlet,
    IonSplitPane,
    NativeDeeplinkBannerComponent,
    SideMenuComponent,
    TranslatePipe,
    WebFooterComponent,
    WebHeaderComponent,
  ],
  host: { '(window:resize)': 'onResize()' },
})
export class AppComponent implements AfterViewInit {
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly baseUrls = inject(BaseUrlManagerService);
  private readonly pro = inject(ProService);
  private readonly homekit = inject(HomeKitFlowService);
  private readonly nativeDeeplink = inject(WebappNativeDeeplinkUtilityService);
  private readonly routes = inject(ActivatedRouteCaptureService);
  private readonly dictionary = inject(WholeDictionary);
  private readonly primaryRouterOutlet = viewChild.required<IonRouterOutlet>('primaryRouterOutlet');
  /**
   * Held in memory alone, so the banner can come back after a reload.
   */
  private readonly didCloseDeeplinkBanner = signal(false);
  private lastFocused?: EventTarget;

  protected readonly hasPage = signal(false);
  protected readonly projects = inject(ProjectManagerService);
  protected readonly viewState = inject(WebappViewStateService);
  protected readonly display = inject(DisplayRestrictionService);

  constructor() {
    // Injecting is enough to create these two; their instances aren't needed here.
    inject(PageHomeService);
    inject(UnreachablePagesService);
    // Not awaited: the view can render before this settles, and a failure ends in the console
    // instead of stopping the component.
    inject(AppBootstrapService)
      .initialize()
      .catch((error) => console.error('appBootstrapService.initialize() FATAL ERROR: ', error));
  }

  ngAfterViewInit(): void {
    // A required view query throws when read before the view is created, so this can't move to the
    // constructor.
    this.routes.activeRouterOutlet = this.primaryRouterOutlet();
  }

  get canShowDeeplinkBanner(): boolean {
    return this.account.isLoggedIn && AppPlatform.isMobileWeb && !this.didCloseDeeplinkBanner();
  }

  /** Also while the start hasn't tried it yet. */
  get hasSignIn(): boolean {
    return this.account.hasAccessTokenId;
  }

  /** The tables still hold a person's homes after the sign-out. */
  get focusedResidenceName(): string | undefined {
    return this.account.isLoggedIn ? this.session.residences.focus?.name : undefined;
  }

  get isContractorMode(): boolean {
    return this.account.isLoggedIn && this.pro.isCurrentResidenceAnInstall;
  }

  /**
   * Without the dictionary there is no menu, even for somebody signed in. An active HomeKit flow
   * gets one without a sign-in.
   */
  get hasMenu(): boolean {
    return this.dictionary.isThere && (this.account.isLoggedIn || this.homekit.isHomeKitFlowActive);
  }

  /**
   * Gives the address that redirects led to, or an empty string while no route has been captured.
   */
  get currentUrl(): string {
    return this.routes.lastKnownRoute?.urlAfterRedirects ?? '';
  }

  onNavBtnSelected(url: string): void {
    logger.debug('onNavBtnSelected() : routerLink ', url);
    // Outside contractor mode this entry leaves the app for the site under the current base URL;
    // within it, the same value is an ordinary route.
    if (url === 'pro-user' && !this.isContractorMode) {
      void openExternal(`${this.baseUrls.currentBaseUrl}/pro`);
      return;
    }
    // A navigation that a guard cancels resolves with false, so it isn't logged here; errors are.
    this.router.navigateByUrl(url).catch((error) => logger.warn('onNavBtnSelected() navigation failure: ', error));
  }

  onHomeSelected(): void {
    logger.debug('onHomeSelected()');
    // Counts only for somebody signed in: an unverified email leads to the verification page,
    // while a signed-out person gets '/login' either way.
    const home = this.account.personEmailVerified ? '/landing' : '/registration/verify-email';
    this.router
      .navigateByUrl(this.account.isLoggedIn ? home : '/login')
      .catch((error) => logger.warn('onHomeSelected() navigation failure: ', error));
  }

  goToLandingPage(): void {
    this.navController.navigateForward('/wa/landing-page');
  }

  onDeeplinkToNativeApp(): void {
    logger.debug('onDeeplinkToNativeApp()');
    void this.nativeDeeplink.triggerDeepLinkToNativeApp();
  }

  onCloseDeeplinkBanner(): void {
    this.didCloseDeeplinkBanner.set(true);
  }

  onResize(): void {
    this.viewState.setViewAsync();
  }

  /**
   * The first entry of the path is the innermost element, even within an open shadow root, where
   * `target` would name the host. The path is empty once dispatch is over, so it is read at once.
   */
  protected rememberFocus(event: Event): void {
    this.lastFocused = event.composedPath()[0];
  }

  /** While the menu covers the page, Tab goes round in it. */
  protected wrapFocus(event: KeyboardEvent): void {
    const menu = event.currentTarget as HTMLElement;
    if (event.key !== 'Tab' || !menu.classList.contains('show-menu')) return;
    // Ionic elements keep the real button or link in their shadow root, and that is what takes
    // focus. Those without one give null and drop out, as do elements that aren't rendered and so
    // have no rectangles.
    const stops = [...menu.querySelectorAll('button, a, ion-button, ion-item')]
      .map((element) => (element.shadowRoot ? element.shadowRoot.querySelector('button, a') : element))
      .filter((element) => element?.getClientRects().length) as HTMLElement[];
    // With stops A, B, C, Tab on C goes to A. Shift+Tab reverses them to C, B, A, so A is now the
    // last and leads to C.
    if (event.shiftKey) stops.reverse();
    // Between the ends the browser moves focus itself. An empty list also returns here, so
    // `stops[0]` exists below.
    if (event.composedPath()[0] !== stops.at(-1)) return;
    // Otherwise the browser would still make its own Tab move after the handler.
    event.preventDefault();
    stops[0].focus();
  }

  /** Opening the menu takes the keyboard's place away from the page; closing gives it back. */
  protected returnFocus(): void {
    // Focus on the body means that nothing else has taken it; an element focused in the meantime
    // keeps it.
    if (document.activeElement === document.body) (this.lastFocused as HTMLElement | undefined)?.focus();
  }
}
