/*
 * Carries a sign-in from the web app to the phone app inside a link. On the web side the current
 * user, token and cloud become a query, and the link made of it is opened, followed by the store
 * page. On the phone side that query is read back, the token is checked with the cloud it names,
 * and the person is asked if it would replace a different sign-in. Only then are the cloud and,
 * after it, the token stored; a refusal at any step leaves the held sign-in as it was.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { SplashScreen } from '@capacitor/splash-screen';
import { LoadingController } from '@ionic/angular/loading-controller';
import { buildEnvironment } from '../../../environments/build';
import { CloudAccessToken } from '../../cloud/cloud-access-token';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { CloudAuth } from '../../cloud/cloud-auth';
import { cloudCall } from '../../cloud/cloud-call';
import type { Person } from '../../cloud/models/person';
import { cancelButton, confirmButton, DialogService } from '../../core/overlays/dialog.service';
import { runWithLoadingOverlay } from '../../core/overlays/loading-overlay';
import { AppPlatform } from '../../core/platform/app-platform';
import { AppStoreRouterService, AppStoreTarget } from '../../core/platform/app-store-router.service';
import { regardless, sleep } from '../../core/util/async';
import { HarlundDomainType, HarlundDomainUtility } from '../../core/util/domains';
import { getLoggerForName } from '../../core/util/logging';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { parseQuery } from './deep-link-metadata';

const logger = getLoggerForName('WebappNativeDeeplinkUtilityService');

const STORE_DELAY_MS = 2000;

/** Takes a person who is signed in to the web app over to the phone app, by a link that carries the sign-in. */
@Injectable({ providedIn: 'root' })
export class WebappNativeDeeplinkUtilityService {
  static readonly webappNativeDeeplinkRoute = 'webapp-native-deeplink';

  private readonly auth = inject(CloudAuth);
  private readonly baseUrls = inject(BaseUrlManagerService);
  private readonly store = inject(AppStoreRouterService);
  private readonly loadings = inject(LoadingController);
  private readonly http = inject(HttpClient);
  private readonly dialogs = inject(DialogService);

  /**
   * Without a sign-in the user and token are empty texts rather than "null", and the receiving
   * side then takes nothing over. User 7 with token abc on QA gives
   * `isNativeDeeplinkRequest=true&userId=7&accessToken=abc&cloudType=QA`.
   */
  generateDeepLinkQueryParams(): string {
    return new URLSearchParams({
      isNativeDeeplinkRequest: 'true',
      userId: String(this.auth.getCurrentUserId() ?? ''),
      accessToken: this.auth.getAccessTokenId() ?? '',
      cloudType: this.baseUrls.selectedCloudType,
    }).toString();
  }

  getWebappToNativeDeepLinkUrl(): string {
    const route = WebappNativeDeeplinkUtilityService.webappNativeDeeplinkRoute;
    return `https://${this.baseUrls.deeplinkHostName}/${route}?${this.generateDeepLinkQueryParams()}`;
  }

  /**
   * With the custom scheme the route stands where a host would, so a parsed link has it in `host`
   * and not in `pathname`.
   */
  getWebappToNativeDeepLinkUrlWithCustomScheme(): string {
    const route = WebappNativeDeeplinkUtilityService.webappNativeDeeplinkRoute;
    return `${buildEnvironment.deeplink_scheme}://${route}?${this.generateDeepLinkQueryParams()}`;
  }

  /** Opens the phone app and, since a browser can't tell whether that worked, its store page after it. */
  triggerDeepLinkToNativeApp(): Promise<boolean> {
    return runWithLoadingOverlay(this.loadings, async () => {
      window.open(this.getWebappToNativeDeepLinkUrlWithCustomScheme(), '_self');
      await sleep(STORE_DELAY_MS);
      await this.openStore();
      return true;
    });
  }

  applyDeepLinkQueryParametersFromUrl(url: string): Promise<boolean> {
    // `parseQuery` would take an address without "?" for a query itself. The empty record makes
    // the call end with false instead.
    return this.applyDeepLinkQueryParameters(url.includes('?') ? parseQuery(url) : {});
  }

  /** In the phone app: signs in as the link says, for the start-up to find. False when the link is no hand-over. */
  async applyDeepLinkQueryParameters(query: Record<string, string | undefined>): Promise<boolean> {
    // A missing value and the texts "null" and "undefined", which a sender may have made from an
    // absent value, all read as empty.
    const read = (name: string) => {
      const value = query?.[name] ?? '';
      return value === 'null' || value === 'undefined' ? '' : value;
    };
    if (!read('isNativeDeeplinkRequest')) {
      logger.warn('skipping processing for non-native-deeplink request...');
      return false;
    }
    if (AppPlatform.isMobileWeb) {
      logger.info('the link came to the browser, so the app is not installed');
      await this.openStore();
    }
    if (!AppPlatform.isNativeShell) return true;
    const [id, userId, cloudType] = [read('accessToken'), Number(read('userId')), read('cloudType')];
    // An empty user id becomes 0 and a malformed one NaN; `!(userId > 0)` refuses both, while
    // `userId <= 0` would let NaN pass. `hasOwn` keeps out inherited names such as `toString`. The
    // result is still true, because the link was a hand-over even if nothing is taken from it.
    if (!id || !(userId > 0) || !Object.hasOwn(HarlundDomainType, cloudType)) return true;
    const cloud = HarlundDomainUtility.getDomainFromType(cloudType);
    // Checked before the person is asked, so a token that the cloud rejects never brings up the
    // dialog.
    const person = await this.findOwner(cloud, id, userId);
    if (!person || !(await this.mayReplaceSignIn(cloud, person))) return true;
    // The cloud comes first: if saving it fails, the token is not set and can't end up beside the
    // wrong cloud.
    await this.baseUrls.saveBaseUrl(cloud);
    // Whole, so that nothing of a former person's sign-in stays.
    this.auth.setToken(new CloudAccessToken({ id, userId }));
    return true;
  }

  /** The person whose token it is, by the word of that cloud. Nothing of the app's own sign-in goes along. */
  private async findOwner(cloud: string, tokenId: string, userId: number): Promise<Person | undefined> {
    // A full address, since the link's cloud need not be the one the app is using now.
    const url = `${cloud}/${CloudApiSettings.getApiVersion()}/Person/${userId}`;
    const headers = { Authorization: CloudApiSettings.getAuthPrefix() + tokenId };
    const person = await regardless(cloudCall(this.http.get<Person>(url, { headers }), 10000));
    // A failed call leaves no person, and one with another id is refused as well, so the id stored
    // later is one the cloud confirmed for this token.
    if (person?.id === userId) return person;
    logger.warn("the cloud did not accept the link's sign-in");
    return undefined;
  }

  private async mayReplaceSignIn(cloud: string, { id, email }: Person): Promise<boolean> {
    // Both must match: the same user id on another cloud counts as a different sign-in. Renewing
    // one's own, or signing in when no token is held, needs no question.
    const isSame = id === this.auth.getCurrentUserId() && cloud === this.baseUrls.currentBaseUrl;
    if (isSame || !this.auth.getAccessTokenId()) return true;
    // During the start the splash screen may still cover the page, and the dialog would wait
    // unseen behind it.
    await regardless(SplashScreen.hide());
    return this.dialogs.ask({
      header: 'SWITCH_ACCOUNT.TITLE',
      message: { key: 'SWITCH_ACCOUNT.MESSAGE', params: { email, host: new URL(cloud).host } },
      buttons: [cancelButton(), confirmButton('CONTINUE')],
    });
  }

  private openStore(): Promise<unknown> {
    return this.store.openAppStoreDynamic(AppStoreTarget.MY_HARLUND);
  }
}
