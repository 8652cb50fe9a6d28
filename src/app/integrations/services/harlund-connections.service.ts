/*
 * Builds the cards for the connections page and carries out their actions: help pages, linking,
 * opening a dashboard and removing a link. card() joins the fixed texts and icon of a type with
 * its actions, and for August and Schlage lockActions() ties the visibility of these to the
 * session's link state. Linking builds an authorization address from the signed-in person and the
 * preferred residence, then opens it outside the app. Removal asks first, leaves the cloud work to
 * the integration services and reloads the session's link data where its state may be in doubt.
 */
import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { buildEnvironment, buildSettings } from '../../../environments/build';
import { CloudAuth } from '../../cloud/cloud-auth';
import { cancelButton, confirmButton, DialogService } from '../../core/overlays/dialog.service';
import { AppPlatform } from '../../core/platform/app-platform';
import { openExternal } from '../../core/platform/open-external';
import { assert } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { AppSessionService } from '../../session/app-session.service';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { HcsAppManagerService } from '../../session/hcs-app-manager.service';
import { LockService } from '../../session/tables/residence-component-loads';
import { AppDeeplinksManagerService } from '../../ui/deep-links/app-deeplinks-manager.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { errorSummary } from '../../ui/dialogs/error-text';
import { AssetPathService } from '../../ui/icons/asset-path.service';
import { AppLanguage } from '../../ui/language/app-language';
import { injectTranslate } from '../../ui/language/inject-translate';
import { helpCenterPaths } from '../../ui/language/zen-desk-links';
import { waitingOverlay } from '../../ui/pages/waiting-overlay';
import { Connection, ConnectionAction, ConnectionActionMap, ConnectionType } from '../models/connection';
import { AugustIntegrationService } from './august-integration.service';
import {
  SCHLAGE_AUTHORIZE_URL,
  SCHLAGE_CLIENT_ID,
  SCHLAGE_REDIRECT_PATH,
  SchlageIntegrationService,
} from './schlage-integration.service';

const logger = getLoggerForName('HarlundConnectionsService');

/** The type is also the key of the name. */
const cards: Record<ConnectionType, [descriptionKey: string, icon: string, helpPath: string]> = {
  AMAZON_ALEXA: ['AMAZON_ALEXA_CONNECTIONS_DESCRIPTION', 'alexa-solid.png', helpCenterPaths.alexa],
  GOOGLE_ASSISTANT: ['GOOGLE_ASSISTANT_CONNECTIONS_DESCRIPTION', 'icon_ga.svg', helpCenterPaths.google],
  APPLE_HOMEKIT: ['APPLE_HOMEKIT_CONNECTION_DESCRIPTIONS', 'homekit.png', helpCenterPaths.homekit],
  IFTTT: ['IFTTT_CONNECTIONS_DESCRIPTION', 'icon_ifttt.png', helpCenterPaths.ifttt],
  AUGUST: ['AUGUST_CONN_CARD_INFO', 'icon_august.png', helpCenterPaths.main],
  SCHLAGE: ['SCHLAGE_CONN_CARD_INFO', 'schlage.png', helpCenterPaths.schlage],
};

/** The cards of the outside services that a home can work with, and what their links do. */
@Injectable({ providedIn: 'root' })
export class HarlundConnectionsService {
  static readonly myHarlundAugustClientId = buildSettings.august.clientId;

  private readonly auth = inject(CloudAuth);
  private readonly session = inject(AppSessionService);
  private readonly baseUrls = inject(BaseUrlManagerService);
  private readonly hcsApps = inject(HcsAppManagerService);
  private readonly august = inject(AugustIntegrationService);
  private readonly schlage = inject(SchlageIntegrationService);
  private readonly deepLinks = inject(AppDeeplinksManagerService);
  private readonly assets = inject(AssetPathService);
  private readonly translate = injectTranslate();
  private readonly translations = inject(TranslateService);
  private readonly dialogs = inject(DialogService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly behindOverlay = waitingOverlay();
  private readonly navigation = inject(NavController);

  // The cards

  getAll(): Connection[] {
    // The Schlage card depends on the person's access, except in a browser with a non-production
    // build, where it is included regardless. The list is put together per call, so a later change
    // of access shows only after another getAll().
    const isDeveloperBrowser = !AppPlatform.isNativeShell && !buildEnvironment.production;
    return [
      this.getAmazonAlexaConnection(),
      this.getGoogleAssistantConnection(),
      this.getAppleHomeKitConnection(),
      this.getIftttConnection(),
      this.getAugustConnection(),
      ...(this.hcsApps.doesUserHaveSchlageAccess || isDeveloperBrowser ? [this.getSchlageConnection()] : []),
    ];
  }

  /**
   * Without actions of its own a card offers support alone; the HomeKit and IFTTT cards work the
   * same way.
   */
  getAmazonAlexaConnection(): Connection {
    return this.card(ConnectionType.AMAZON_ALEXA);
  }

  getGoogleAssistantConnection(): Connection {
    const { baseUrl, agentId } = buildSettings.googleHome;
    // The deeplink value has a query of its own, so it is encoded as a whole:
    // setup/ha_linking?agent_id=x becomes setup%2Fha_linking%3Fagent_id%3Dx and stays one
    // parameter of the outer address.
    const url = `${baseUrl}/home-app/?deeplink=${encodeURIComponent(`setup/ha_linking?agent_id=${agentId}`)}`;
    return this.card(ConnectionType.GOOGLE_ASSISTANT, { integrate: this.action('INTEGRATE', () => openExternal(url)) });
  }

  getAppleHomeKitConnection(): Connection {
    return this.card(ConnectionType.APPLE_HOMEKIT);
  }

  getIftttConnection(): Connection {
    return this.card(ConnectionType.IFTTT);
  }

  getAugustConnection(): Connection {
    const link = () => this.openAugustIntegrationUrl();
    const remove = () => this.removeCurrentAugustIntegrationWithConfirmation();
    return this.card(ConnectionType.AUGUST, this.lockActions('august', link, remove));
  }

  getSchlageConnection(): Connection {
    const link = () => this.openSchlageIntegrationUrl();
    const remove = () => this.removeCurrentSchlageIntegrationWithConfirmation();
    return this.card(ConnectionType.SCHLAGE, this.lockActions('schlage', link, remove));
  }

  getSupportUrl(path: string): string {
    // An empty or unset current language falls back to EN_US, so the language segment of the path
    // is not left blank.
    return `${buildSettings.helpCenterBaseUrl}/hc/${this.translations.getCurrentLang() || AppLanguage.EN_US}/${path}`;
  }

  openSupportUrl(path: string, target?: string): Promise<void> {
    return openExternal(this.getSupportUrl(path), target);
  }

  // Linking. The addresses carry the person's token: they are never logged.

  async openAugustIntegrationUrl(): Promise<void> {
    await this.openAuthorization(this.generateAugustAuthorizationUrl());
  }

  async openSchlageIntegrationUrl(): Promise<void> {
    // Built before the overlay begins, so a missing token, user or residence rejects without
    // starting it.
    const url = this.generateSchlageAuthorizationUrl();
    await this.behindOverlay(() => this.openAuthorization(url));
  }

  generateAugustAuthorizationUrl(): string {
    const { token, userId, home } = this.linkOwner();
    const clientId = encodeURIComponent(HarlundConnectionsService.myHarlundAugustClientId);
    // User 7 with token abc and home 42 gives 7:abc:42, which goes into the address as
    // 7%3Aabc%3A42. For Schlage the same values give abc:7:42.
    const state = encodeURIComponent(`${userId}:${token}:${home}`);
    const redirect = encodeURIComponent(`${this.baseUrls.currentBaseUrl}/api/AugustIntegrations/redirect`);
    return `${buildSettings.august.baseUrl}/authorization?client_id=${clientId}&state=${state}&redirect_uri=${redirect}`;
  }

  /** Nothing is encoded, and the state has another order than August's: so the cloud reads it. */
  generateSchlageAuthorizationUrl(): string {
    const { token, userId, home } = this.linkOwner();
    // The path's tail brings &scope= along, which ends redirect_uri and starts a parameter of its
    // own. Encoding the joined text would make the scope part of the redirect address and leave
    // the request without one.
    const redirect = this.baseUrls.currentBaseUrl + SCHLAGE_REDIRECT_PATH;
    return `${SCHLAGE_AUTHORIZE_URL}&client_id=${SCHLAGE_CLIENT_ID}&redirect_uri=${redirect}&state=${token}:${userId}:${home}`;
  }

  // Removing a link

  async removeCurrentAugustIntegrationWithConfirmation(): Promise<void> {
    if (!(await this.showRemoveAugustIntegrationConfirmationDialog())) return;
    await this.behindOverlay(() => this.removeCurrentAugustIntegration());
  }

  async removeCurrentSchlageIntegrationWithConfirmation(): Promise<void> {
    if (!(await this.alerts.showConfirmDeleteSchlageIntegrationConfirmation())) return;
    await this.behindOverlay(() => this.removeCurrentSchlageIntegration());
    // Reached only if the removal did not throw; a failure passes to the caller without this
    // message.
    await this.alerts.showSchlageIntegrationRemovedSuccessAlert();
  }

  showRemoveAugustIntegrationConfirmationDialog(): Promise<boolean> {
    return this.dialogs.ask({
      header: 'AUGUST_DEAUTH_TITLE',
      subHeader: 'AUGUST_DEAUTH_MESSAGE',
      buttons: [cancelButton(), confirmButton('DEAUTHORIZE')],
    });
  }

  async removeCurrentAugustIntegration(): Promise<void> {
    // With no focused integration there is nothing to remove, and the return comes before the try,
    // so no reload starts either.
    const id = this.session.augustIntegrations.focusKey;
    if (id === undefined) return;
    try {
      await this.august.removeIntegrationById(id);
    } finally {
      // Runs after success and failure alike, since a failed call does not tell what the cloud
      // still holds. It is not awaited, so the overlay does not wait for it, and its own catch
      // keeps a failed reload from replacing the removal's result.
      this.session.loadAugustIntegrationsAndExtrasForCurrentResidence().catch(logFailedReload);
    }
  }

  async removeCurrentSchlageIntegration(): Promise<void> {
    try {
      await this.schlage.removeIntegrationFromResidence();
    } catch (error) {
      // A removal without an answer may have happened.
      this.session.loadSchlageIntegrationsForCurrentResidence().catch(logFailedReload);
      // Thrown on so that the confirmation flow skips its success message. After a success no
      // reload is needed, because the Schlage service has already made the session forget the
      // link.
      throw error;
    }
  }

  private card(type: ConnectionType, ownActions: ConnectionActionMap = {}): Connection {
    const [descriptionKey, icon, helpPath] = cards[type];
    // Key order becomes the order of the actions array: support comes first, then for a lock
    // service integrate, configure and remove. An own action under the key support would replace
    // the standard one but keep its place.
    const actionMap = { support: this.action('SUPPORT', () => this.openSupportUrl(helpPath)), ...ownActions };
    return {
      type,
      name: this.translate(type),
      description: this.translate(descriptionKey),
      imageAssetPath: this.assets.getAbsoluteIconPath(icon),
      actionMap,
      actions: Object.values(actionMap),
    };
  }

  /** None of them shows while it is unknown whether the home is linked. */
  private lockActions(
    service: LockService,
    link: () => Promise<void>,
    remove: () => Promise<void>,
  ): ConnectionActionMap {
    // Has three outcomes: true shows configure and remove, false shows integrate in the phone app,
    // and undefined shows none. That is why integrate compares with false; a plain negation would
    // offer linking before the state is known.
    const isLinked = () => this.session.isLinkedTo(service);
    return {
      // The way back from the service's pages leads into the phone app.
      integrate: this.action('INTEGRATE', link, () => AppPlatform.isNativeShell && isLinked() === false),
      configure: this.action('CONFIGURE', () => this.navigation.navigateForward(`/${service}/dashboard`), isLinked),
      remove: this.action('DEAUTHORIZE', remove, isLinked),
    };
  }

  private action(
    textKey: string,
    execute: () => Promise<unknown>,
    isShown: () => boolean | undefined = () => true,
  ): ConnectionAction {
    return {
      text: this.translate(textKey),
      execute,
      // A getter, so each read asks isShown() again and an existing card follows a link made or
      // removed later. Copying the action with a spread would freeze the value of that moment.
      get hidden() {
        return !isShown();
      },
    };
  }

  private linkOwner(): { token: string; userId: number; home: number } {
    const token = this.auth.getAccessTokenId();
    const userId = this.auth.getCurrentUserId();
    const home = this.session.preferredResidenceId;
    // Zero counts as missing too. Throwing here stops both address builders before they can write
    // undefined into the state.
    assert(token && userId && home, 'A link needs somebody who is signed in, and a residence.');
    return { token, userId, home };
  }

  private openAuthorization(url: string): Promise<void> {
    // Has to come before the opening, so that the setting is already in place when the outside
    // page leads back into the app.
    this.deepLinks.disableBaseUrlChangeForNextInteraction();
    return openExternal(url);
  }
}

/**
 * Both removals start their reload without awaiting it, so this is where such a failure ends: as a
 * warning, with the removal's own outcome untouched.
 */
function logFailedReload(error: unknown): void {
  logger.warn('could not load the link after its removal: ', errorSummary(error));
}
