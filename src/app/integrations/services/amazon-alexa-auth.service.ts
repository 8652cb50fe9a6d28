import { inject, Injectable } from '@angular/core';
import { buildSettings } from '../../../environments/build';
import { CloudAuth } from '../../cloud/cloud-auth';
import { AppPlatform } from '../../core/platform/app-platform';
import { AvsAuthorization, LoginWithAmazon } from '../../core/platform/plugins/login-with-amazon';
import { regardless, untilAborted } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { errorSummary } from '../../ui/dialogs/error-text';
import { AlexaSkillStage, createAlexaDiscoveryEndpoint, getAlexaCapability } from '../models/alexa';
import { VoiceServiceAuthorization, VoiceServiceAuthorizationRequest } from '../models/login-with-amazon';
import { AmazonAlexaApiService } from './amazon-alexa-api.service';

const logger = getLoggerForName('AmazonAlexaAuthService');

/** Lets a voice dimmer use the person's Amazon account, and enables the maker's skill there. */
@Injectable({ providedIn: 'root' })
export class AmazonAlexaAuthService {
  static readonly mockAuthResult: VoiceServiceAuthorization = {
    clientId: 'mock-client-id',
    authorizationCode: 'mock-authorization-code',
    redirectUri: 'mock-redirect-uri',
    redirectURI: 'mock-redirect-uri',
  };

  private readonly api = inject(AmazonAlexaApiService);
  private readonly amazon = inject(LoginWithAmazon);
  private readonly auth = inject(CloudAuth);
  private readonly baseUrls = inject(BaseUrlManagerService);

  get activeSkillID(): string {
    const { skillIds } = buildSettings.alexa;
    return skillIds[this.baseUrls.selectedCloudType] ?? skillIds.DEV;
  }

  get activeSkillStage(): AlexaSkillStage {
    return this.baseUrls.hasProdSelected ? AlexaSkillStage.live : AlexaSkillStage.development;
  }

  /** The skill's account linking takes the cloud's own token as its code. */
  enableMyHarlundSkill(redirectUri: string): Promise<unknown[]> {
    return this.api.requestSkillEnablement({
      skillId: this.activeSkillID,
      skillStage: this.activeSkillStage,
      authCode: this.auth.getAccessTokenId() ?? '',
      redirectUri,
    });
  }

  startAlexaDeviceDiscovery(light: {
    modelId: string | number;
    modelName: string;
    friendlyName: string;
  }): Promise<unknown> {
    const capabilities = (['PowerController', 'BrightnessController', 'EndpointHealth'] as const).map(
      getAlexaCapability,
    );
    const { modelId: endpointId, modelName, friendlyName } = light;
    return this.api.startDeviceDiscovery([
      createAlexaDiscoveryEndpoint({ endpointId, modelName, friendlyName, capabilities }),
    ]);
  }

  /** The person may never come back from Amazon: `stop` ends the wait. */
  async authorizeVoiceService(
    request?: Partial<VoiceServiceAuthorizationRequest>,
    stop = new AbortController().signal,
  ): Promise<VoiceServiceAuthorization> {
    if (!AppPlatform.isNativeShell) {
      logger.warn('authorizeVoiceService() outside the phone app, using the mock result');
      return AmazonAlexaAuthService.mockAuthResult;
    }
    const { productId: productID, deviceSerialNumber, codeChallenge } = request ?? {};
    if (typeof productID !== 'string' || typeof deviceSerialNumber !== 'string' || typeof codeChallenge !== 'string') {
      throw new Error('invalid_options');
    }

    let result: AvsAuthorization;
    try {
      await this.amazon.setDeeplinkCaptureEnabled(true);
      result = await untilAborted(this.amazon.authorizeAVS({ productID, deviceSerialNumber, codeChallenge }), stop);
      await this.amazon.setDeeplinkCaptureEnabled(false);
    } catch (error) {
      logger.warn('failed to authorize for AVS: ', errorSummary(error));
      // Left on, it would swallow every later link.
      await regardless(this.amazon.setDeeplinkCaptureEnabled(false));
      throw error;
    }
    const redirectUri = result.redirectUri || result.redirectURI || '';
    return { ...result, redirectUri, redirectURI: result.redirectURI || redirectUri };
  }
}
