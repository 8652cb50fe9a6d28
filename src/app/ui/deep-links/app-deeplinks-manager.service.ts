import { effect, inject, Injectable, Injector, untracked } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { map, share, Subscription, takeUntil, tap, timer } from 'rxjs';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { CloudAuth } from '../../cloud/cloud-auth';
import { HeaderHook } from '../../cloud/cloud-model-api';
import { leaveOverlays } from '../../core/overlays/leave-overlays';
import { openExternal } from '../../core/platform/open-external';
import { DeepLink, DeepLinkPlugin } from '../../core/platform/plugins/deep-links';
import { regardless, sleep } from '../../core/util/async';
import { HarlundDomainUtility } from '../../core/util/domains';
import { getLoggerForName } from '../../core/util/logging';
import { PivotObservable } from '../../core/util/streams';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import type { NavigationOptions } from '../back/custom-back-action.service';
import { appLinkPaths, DeepLinkMetadata, parseDeepLink } from './deep-link-metadata';

const logger = getLoggerForName('AppDeeplinksManagerService');

/** A link that launched the app arrives within this time. */
const LAUNCH_LINK_MS = 200;

/**
 * Takes the links that open the phone app: may switch the cloud to the link's, and leads to the page that it is for.
 * While the app starts, links are only remembered; the start-up routes the last one at its end.
 */
@Injectable({ providedIn: 'root' })
export class AppDeeplinksManagerService {
  private readonly plugin = inject(DeepLinkPlugin);
  private readonly baseUrls = inject(BaseUrlManagerService);
  private readonly auth = inject(CloudAuth);
  private readonly navController = inject(NavController);
  private readonly injector = inject(Injector);

  private readonly links = new PivotObservable<DeepLink>();
  private startupWindow?: Subscription;
  private didInitialize = false;
  private isPluginEnabled = true;
  private didReceiveOnStartup = false;
  private isBaseUrlIgnoredOnce = false;
  /** The cloud that the last link named. */
  private linkedCloud?: string;
  private didSwitchCloud = false;
  private lastCaptured: DeepLinkMetadata | null = null;

  readonly onDeepLinkMetadata = this.links.onNext.pipe(
    map(parseDeepLink),
    tap((metadata) => {
      this.lastCaptured = metadata;
      this.switchCloud(metadata);
    }),
    share(),
  );

  constructor() {
    // Or the next start would take the new token to the stored cloud.
    effect(() => {
      if (this.isSignInHeld) untracked(() => this.storeCloudOfSignIn());
    });
    this.onDeepLinkMetadata.subscribe((metadata) => {
      this.handleDeepLinkMetadata(metadata).catch((error) => logger.fatal('handleDeepLinkMetadata() ERROR: ', error));
    });
  }

  get isEnabled(): boolean {
    return this.isPluginEnabled;
  }

  get didReceiveDeeplinkOnStartup(): boolean {
    return this.didReceiveOnStartup;
  }

  get lastCapturedDeeplink(): DeepLinkMetadata | null {
    return this.lastCaptured;
  }

  /** Ends when a link that launched the app has arrived. */
  async initialize(): Promise<void> {
    if (this.didInitialize) {
      logger.info('already initialized, skipping');
      return;
    }
    this.didInitialize = true;
    this.onDeepLinkMetadata
      .pipe(takeUntil(timer(LAUNCH_LINK_MS)))
      .subscribe(({ url }) => logger.info(`launched by the link ${withoutQuery(url.href)}`));
    this.links.setSource(this.plugin.onDeepLink());
    await sleep(LAUNCH_LINK_MS);
  }

  enableStartupWindow(): void {
    this.startupWindow = this.onDeepLinkMetadata.subscribe(() => (this.didReceiveOnStartup = true));
  }

  disableStartupWindow(): void {
    this.startupWindow?.unsubscribe();
    this.startupWindow = undefined;
  }

  async handleStartupDeepLink(): Promise<boolean> {
    if (!this.lastCaptured) {
      logger.warn('no captured deeplink to be processed...');
      return false;
    }
    this.useLinkedCloud();
    try {
      return await this.handleDeepLinkMetadata(this.lastCaptured);
    } catch (error) {
      logger.error('handleStartupDeepLink() ERROR: ', error);
      return false;
    }
  }

  /** For a link that comes back from another service's page and names that service's host. */
  disableBaseUrlChangeForNextInteraction(): void {
    this.isBaseUrlIgnoredOnce = true;
  }

  /** Builds a request of the page that a link has opened. It goes to the link's cloud, and a sign-in of another stays here. */
  requestOfLinkedCloud<T>(build: (hook?: HeaderHook) => T): T {
    const ownCloud = CloudApiSettings.getPath();
    if (!this.linkedCloud || this.linkedCloud === ownCloud) return build();
    CloudApiSettings.setBaseURL(this.linkedCloud);
    try {
      return build((headers) => headers.delete('Authorization'));
    } finally {
      CloudApiSettings.setBaseURL(ownCloud);
    }
  }

  enable(): Promise<void> {
    return this.setPluginEnabled(true);
  }

  disable(): Promise<void> {
    return this.setPluginEnabled(false);
  }

  /** Whether the link led anywhere. */
  async handleDeepLinkMetadata({ url, query }: DeepLinkMetadata): Promise<boolean> {
    const has = (...texts: string[]) => texts.some((text) => url.href.includes(text));
    if (has('after_password_reset')) return this.navigate('Root', '/login');
    if (has('reset?access_token')) {
      const queryParams = { access_token: query['access_token'] };
      return this.navigate('Root', '/reset-password', { queryParams, skipLocationChange: true });
    }
    if (has('registration-successful')) return this.navigate('Root', this.isSignInHeld ? '/landing-tabs' : '/login');
    if (has('/api/AugustIntegrations/redirect', 'august_integration/o_auth')) return this.openLockPage('/august');
    if (has('/api/SchlageIntegrations/authorization', 'schlage_integration/o_auth')) {
      return this.openLockPage('/schlage');
    }
    if (has('appflip')) {
      const { GoogleAppFlipService } = await import('../../integrations/services/google-app-flip.service');
      await this.injector.get(GoogleAppFlipService).handleAppFlipLink(query);
      return true;
    }
    logger.warn('handleDeepLinkMetadata() deeplink metadata not handled!', withoutQuery(url.href));
    // Other pages of a cloud belong to the browser. The system's own would give the link back to the app.
    const isOfCloud = HarlundDomainUtility.toDomain(url.host, null) === url.origin;
    if (isOfCloud && !appLinkPaths.includes(url.pathname) && !this.startupWindow)
      await openExternal(url.href, '_blank');
    return false;
  }

  /** Locks belong to a home, which nobody has who isn't signed in. */
  private openLockPage(page: string): Promise<boolean> {
    return this.isSignInHeld ? this.navigate('Forward', page) : this.navigate('Root', '/login');
  }

  private async navigate(direction: 'Root' | 'Forward', page: string, options?: NavigationOptions): Promise<boolean> {
    if (this.startupWindow) {
      logger.info('skipping navigation action (auto-navigation is disabled)');
      return false;
    }
    return !!(await leaveOverlays(() => this.navController[`navigate${direction}`](page, options)));
  }

  private async setPluginEnabled(isEnabled: boolean): Promise<void> {
    this.isPluginEnabled = isEnabled;
    await this.plugin.setEnabled(isEnabled);
  }

  /** For this run only. The sign-in goes to the cloud chosen here, so it must be one of the known ones. */
  private switchCloud({ url }: DeepLinkMetadata): void {
    this.linkedCloud = undefined;
    if (this.isBaseUrlIgnoredOnce) {
      this.isBaseUrlIgnoredOnce = false;
      return;
    }
    const domain = HarlundDomainUtility.toDomain(url.host, null);
    if (!domain) {
      logger.warn(`skipping invalid base url change -> ${url.host}`);
      return;
    }
    this.linkedCloud = domain;
    // Whether a sign-in is stored is known only at the end of the start.
    if (!this.startupWindow) this.useLinkedCloud();
  }

  /** A token goes only to the cloud that gave it. */
  private useLinkedCloud(): void {
    const { linkedCloud, baseUrls } = this;
    if (!linkedCloud || linkedCloud === baseUrls.currentBaseUrl || this.isSignInHeld) return;
    baseUrls.currentBaseUrl = linkedCloud;
    this.didSwitchCloud = true;
  }

  private storeCloudOfSignIn(): void {
    if (this.didSwitchCloud) void regardless(this.baseUrls.saveBaseUrl(this.baseUrls.currentBaseUrl));
    this.didSwitchCloud = false;
  }

  private get isSignInHeld(): boolean {
    return !!this.auth.getAccessTokenId();
  }
}

/** Queries carry access tokens. */
function withoutQuery(address: string): string {
  return address.split(/[?#]/)[0];
}
