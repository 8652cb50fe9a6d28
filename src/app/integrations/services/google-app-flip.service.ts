import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom, from, timeout } from 'rxjs';
import { buildSettings } from '../../../environments/build';
import { LoginRoutingService, LoginSourceContext } from '../../account/services/login-routing.service';
import { leaveOverlays } from '../../core/overlays/leave-overlays';
import { AppPlatform } from '../../core/platform/app-platform';
import { AppLauncherPlugin } from '../../core/platform/plugins/app-launcher';
import { LaunchIntent } from '../../core/platform/plugins/launch-intent';
import { regardless } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { AppIntentManagerService } from '../../ui/deep-links/app-intent-manager.service';
import {
  AppFlipErrorCode,
  AppFlipErrorType,
  AppFlipRequest,
  isExpectedCaller,
  isListedReturnAddress,
} from '../models/app-flip';

const logger = getLoggerForName('GoogleAppFlipService');

const googleIntentString = 'com.harlund.home.APPFLIP';
const page = '/google-app-flip';
const bootstrapTimeout = 30000;
const callerTimeout = 5000;

type Fields = Record<string, string | number>;

/** Google Home hands the linking of an account to this app: by a launch intent on Android, by a link on iOS. */
@Injectable({ providedIn: 'root' })
export class GoogleAppFlipService {
  private readonly intents = inject(AppIntentManagerService);
  private readonly launcher = inject(AppLauncherPlugin);
  private readonly account = inject(AccountManagerService);
  private readonly loginRouting = inject(LoginRoutingService);
  private readonly session = inject(AppSessionService);
  private readonly baseUrls = inject(BaseUrlManagerService);
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);

  private readonly held = signal<AppFlipRequest | undefined>(undefined);
  private arrivals = 0;
  private launch = Promise.resolve(false);
  private opening?: Promise<unknown>;

  /** The request that waits for its answer. */
  get request(): AppFlipRequest | undefined {
    return this.held();
  }

  /** Whether the person's token may be the answer. */
  get clientConfirmed(): boolean {
    const { request } = this;
    if (!request?.clientId || request.clientId !== buildSettings.googleClientIds[this.baseUrls.selectedCloudType])
      return false;
    return AppPlatform.isAndroid ? request.callerVerified : this.hasListedReturnAddress;
  }

  private get hasListedReturnAddress(): boolean {
    return isListedReturnAddress(this.request?.redirectUri ?? '', buildSettings.googleHome.returnAddresses);
  }

  initialize(): void {
    this.intents.onIntent.subscribe((intent) => {
      this.launch = this.handleAppFlipIntent(intent).catch((error) => {
        logger.error('handleAppFlipIntent() ERROR: ', error);
        return false;
      });
    });
  }

  /** For the end of the start-up, which opens no page of its own after a yes. */
  didIntentOpenPage(): Promise<boolean> {
    return this.launch;
  }

  confirmIntent(intent: LaunchIntent): boolean {
    return intent.action === googleIntentString;
  }

  /** Resolves with whether the intent was a linking request. */
  async handleAppFlipIntent(intent: LaunchIntent): Promise<boolean> {
    if (!this.confirmIntent(intent)) {
      logger.info('not an app-flip intent');
      return false;
    }
    const clientId = intent.extras?.['CLIENT_ID'];
    await this.receive(async () => {
      const caller = await regardless(firstValueFrom(from(this.intents.getCaller()).pipe(timeout(callerTimeout))));
      const callerVerified = isExpectedCaller(caller, buildSettings.googleHome.caller);
      return { clientId: typeof clientId === 'string' ? clientId : null, redirectUri: '', callerVerified };
    });
    return true;
  }

  handleAppFlipLink(query: Record<string, string | undefined>): Promise<void> {
    const { client_id: clientId = null, redirect_uri: redirectUri = '' } = query;
    return this.receive(async () => ({ clientId, redirectUri, callerVerified: false }));
  }

  async presentAppFlip(): Promise<void> {
    // A launch link comes twice. Going where one is would leave the next way forward counting as a root.
    if (this.router.url === page) return;
    this.opening ??= leaveOverlays(() => this.navController.navigateRoot(page)).finally(
      () => (this.opening = undefined),
    );
    await this.opening;
  }

  /** People who are not signed in do that from the page; the sign-in then leads back to it. */
  async setLoginRoute(): Promise<void> {
    await this.loginRouting.setLoginRoute(LoginSourceContext.OAUTH, false);
    await this.presentAppFlip();
  }

  returnResults(fields: Fields): Promise<void> {
    return this.answer(fields, fields);
  }

  returnError(errorType: AppFlipErrorType, errorCode: AppFlipErrorCode): Promise<void> {
    return this.answer({ ERROR_TYPE: errorType, ERROR_CODE: errorCode }, { errorType, errorCode });
  }

  /** Opens nothing but Google's own addresses, whatever the link named. */
  async returnDeeplink(fields: Fields): Promise<void> {
    if (!this.hasListedReturnAddress) {
      logger.warn("the return address is not one of Google's, nothing is opened");
      return;
    }
    const query = new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)]));
    await this.launcher.open(this.request!.redirectUri + query.toString());
  }

  /** The request that arrived last counts, however long an earlier one takes to be read. */
  private async receive(read: () => Promise<AppFlipRequest>): Promise<void> {
    const arrival = ++this.arrivals;
    await this.session.waitForBootstrap(bootstrapTimeout);
    const request = await read();
    if (arrival !== this.arrivals) return;
    this.held.set(request);
    await (this.account.isLoggedIn ? this.presentAppFlip() : this.setLoginRoute());
  }

  /** Spends the request, unless the answer could not be delivered. */
  private async answer(extras: Fields, query: Fields): Promise<void> {
    const { request } = this;
    if (request && AppPlatform.isAndroid) await this.intents.returnIntent(extras);
    else if (request && AppPlatform.isIOS) await this.returnDeeplink(query);
    if (this.request !== request) return;
    this.held.set(undefined);
    await this.loginRouting.setLoginRoute(LoginSourceContext.STANDARD, false);
  }
}
