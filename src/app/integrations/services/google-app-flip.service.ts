import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { LoginRoutingService, LoginSourceContext } from '../../account/services/login-routing.service';
import type { LaunchIntent } from '../../core/platform/plugins/launch-intent';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AppIntentManagerService } from '../../ui/deep-links/app-intent-manager.service';

const logger = getLoggerForName('GoogleAppFlipService');

const googleIntentString = 'com.harlund.home.APPFLIP';
const bootstrapTimeout = 30000;

/** Google Home hands the linking of an account to this app: by a launch intent on Android, by a link on iOS. */
@Injectable({ providedIn: 'root' })
export class GoogleAppFlipService {
  private readonly intents = inject(AppIntentManagerService);
  private readonly account = inject(AccountManagerService);
  private readonly loginRouting = inject(LoginRoutingService);
  private readonly session = inject(AppSessionService);
  private readonly navController = inject(NavController);

  private request = { clientId: null as string | null, redirectUri: '' };

  get clientId(): string | null {
    return this.request.clientId;
  }

  get redirectUri(): string {
    return this.request.redirectUri;
  }

  async initialize(): Promise<void> {
    this.intents.onIntent.subscribe((intent) => {
      this.handleAppFlipIntent(intent).catch((error) => logger.error('handleAppFlipIntent() ERROR: ', error));
    });
  }

  async handleAppFlipIntent({ action, extras }: LaunchIntent): Promise<void> {
    await this.session.waitForBootstrap(bootstrapTimeout);
    if (action !== googleIntentString) {
      logger.info('not an app-flip intent');
      return;
    }
    this.request = { clientId: (extras?.['CLIENT_ID'] as string) ?? null, redirectUri: '' };
    await this.presentAppFlip();
  }

  async handleAppFlipLink(query: Record<string, string | undefined>): Promise<void> {
    await this.session.waitForBootstrap(bootstrapTimeout);
    this.request = { clientId: query['client_id'] ?? null, redirectUri: query['redirect_uri'] ?? '' };
    await this.presentAppFlip();
  }

  /** People who are not signed in do that from the page; the sign-in then leads back to it. */
  async presentAppFlip(): Promise<void> {
    if (!this.account.isLoggedIn) await this.loginRouting.setLoginRoute(LoginSourceContext.OAUTH, false);
    await this.navController.navigateRoot('/google-app-flip');
  }
}
