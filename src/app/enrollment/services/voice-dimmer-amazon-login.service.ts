import { inject, Injectable } from '@angular/core';
import { assert, rejectWith, throwTaggedError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { retryLoop } from '../../core/util/retry';
import {
  LoginWithAmazonErrorCode as Code,
  VoiceServiceAuthorization,
  VoiceServiceAuthorizationRequest,
} from '../../integrations/models/login-with-amazon';
import { AmazonAlexaApiService } from '../../integrations/services/amazon-alexa-api.service';
import { AmazonAlexaAuthService } from '../../integrations/services/amazon-alexa-auth.service';
import { AppDeeplinksManagerService } from '../../ui/deep-links/app-deeplinks-manager.service';
import { errorSummary } from '../../ui/dialogs/error-text';
import { VantraSmartBleEnrollmentApiBaseService } from './transports/ble-enrollment-api.service';
import { VantraSmartEnrollmentContextService } from './vantra-smart-enrollment-context.service';

const logger = getLoggerForName('VoiceDimmerAmazonLoginService');

const ATTRIBUTE_RETRIES = { max: 3, delay: 3000 };
const TOKEN_RETRIES = { max: 10, delay: 2000 };

/** Links the voice dimmer whose Bluetooth link is open to the person's Amazon account. */
@Injectable({ providedIn: 'root' })
export class VoiceDimmerAmazonLoginService {
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly link = inject(VantraSmartBleEnrollmentApiBaseService);
  private readonly device = this.link.api;
  private readonly amazon = inject(AmazonAlexaAuthService);
  private readonly alexa = inject(AmazonAlexaApiService);
  private readonly deepLinks = inject(AppDeeplinksManagerService);

  /** Without its link the dimmer can't be reached again in this set-up. */
  get isDimmerLinked(): boolean {
    return this.link.hasConnectedDeviceTransport;
  }

  /** Fails with the `LoginWithAmazonErrorCode` of the step that failed. After `stop` no further step begins. */
  async launchLoginWithAmazonFlow(stop: AbortSignal): Promise<void> {
    if (!this.context.isTargetApiVantraVoice) throwTaggedError(this.context.targetApiType, 'unsupported_type');
    const attributes = await rejectWith(
      retryLoop(() => this.device.getAmazonAttributes(), ATTRIBUTE_RETRIES, stop),
      Code.DEVICE_ATTRIBUTE_LOAD,
    );
    const { clientId, authorizationCode, redirectUri } = await this.authorize(attributes, stop);
    stop.throwIfAborted();
    await rejectWith(this.device.setAmazonToken(clientId, authorizationCode, redirectUri), Code.DEVICE_TOKEN_SET);
    const token = await rejectWith(
      retryLoop(() => this.loadAmazonAccessToken(), TOKEN_RETRIES, stop),
      Code.DEVICE_TOKEN_LOAD,
    );
    this.alexa.initializeWithToken(token);
    await this.amazon
      .enableMyHarlundSkill(redirectUri)
      .catch((error) => logger.warn('skill enable call failed... resolving anyway', errorSummary(error)));
  }

  /** Amazon's sign-in returns to the app by a link, which has to reach its plugin and not the app's own handling. */
  private async authorize(
    attributes: VoiceServiceAuthorizationRequest,
    stop: AbortSignal,
  ): Promise<VoiceServiceAuthorization> {
    await rejectWith(this.deepLinks.disable(), Code.DEEPLINKS_DISABLE_FAILURE);
    let authorization: VoiceServiceAuthorization;
    try {
      authorization = await this.amazon.authorizeVoiceService(attributes, stop);
    } catch (error) {
      await this.deepLinks.enable().catch((failure) => logger.error('could not switch the links back on: ', failure));
      throwTaggedError(error, Code.LWA_AUTH);
    }
    await rejectWith(this.deepLinks.enable(), Code.DEEPLINKS_ENABLE_FAILURE);
    return authorization;
  }

  /** The dimmer has it once it has traded the authorization in at Amazon. */
  private async loadAmazonAccessToken(): Promise<string> {
    const { accessToken } = await this.device.getAmazonStatus();
    assert(accessToken, 'no_access_token');
    return accessToken;
  }
}
