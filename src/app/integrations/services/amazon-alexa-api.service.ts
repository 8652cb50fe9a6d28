import { inject, Injectable } from '@angular/core';
import { firstValueFrom, timeout } from 'rxjs';
import { buildSettings } from '../../../environments/build';
import { statusOf } from '../../core/util/errors';
import { HttpLikeRequest, NgHttpClientLikeMethod as Method } from '../../core/util/http-like';
import { getLoggerForName } from '../../core/util/logging';
import { HttpClientMaskService, HttpMaskReply } from '../../session/connection/http-client-mask.service';
import { AlexaDiscoveryEndpoint, AlexaSkillStage, isSkillEnabled, SkillEnablement } from '../models/alexa';

const logger = getLoggerForName('AmazonAlexaApiService');

/** North America, Europe, Far East. */
export const AlexaApiRegion = buildSettings.alexa.regions;

const replyTimeout = 5000;
const noStatus = -2;

const enablementPath = (skillId: string) => `/v0/skills/${encodeURIComponent(skillId)}/enablement`;

/** Speaks to Alexa for the person whose Amazon token it was given. Replies may repeat secrets: none is logged. */
@Injectable({ providedIn: 'root' })
export class AmazonAlexaApiService {
  static readonly defaultBaseUrl = AlexaApiRegion.en;
  static readonly defaultBurstList: readonly string[] = [AlexaApiRegion.en, AlexaApiRegion.eu, AlexaApiRegion.fe];

  private readonly http = inject(HttpClientMaskService);
  private region = AmazonAlexaApiService.defaultBaseUrl;
  private token: string | null = null;

  get baseUrl(): string {
    return this.region;
  }

  /** Anything but a known region becomes North America, so the token goes to no other host. */
  set baseUrl(url: unknown) {
    this.region = this.isValidBaseUrl(url) ? url : AmazonAlexaApiService.defaultBaseUrl;
  }

  initializeWithToken(token: string): void {
    this.token = token;
    this.http.useJsonNativeSerializer();
  }

  clearToken(): void {
    this.token = null;
  }

  resetBaseUrl(): void {
    this.region = AmazonAlexaApiService.defaultBaseUrl;
  }

  isValidBaseUrl(url: unknown): url is string {
    return AmazonAlexaApiService.defaultBurstList.some((known) => known === url);
  }

  getDefaultRequestHeaders(): Record<string, string> {
    return { Authorization: `Bearer ${this.token}`, 'Content-Type': 'application/json' };
  }

  // Requests, each for the base URL of the moment

  createApiEndpointRequest(): HttpLikeRequest {
    return this.createRequest(Method.GET, '/v1/AlexaApiEndpoint');
  }

  createSkillStatusRequest(skillId: string): HttpLikeRequest {
    return this.createRequest(Method.GET, enablementPath(skillId));
  }

  createRemoveSkillRequest(skillId: string): HttpLikeRequest {
    return this.createRequest(Method.DELETE, enablementPath(skillId));
  }

  createSkillEnablementRequest(
    id: string,
    stage: AlexaSkillStage,
    authCode: string,
    redirectUri: string,
  ): HttpLikeRequest {
    return this.createRequest(Method.POST, enablementPath(id), {
      skill: { id, stage },
      accountLinkRequest: { type: 'AUTH_CODE', authCode, redirectUri },
    });
  }

  createAlexaDiscoveryRequest(endpoints: AlexaDiscoveryEndpoint[] = []): HttpLikeRequest {
    return this.createRequest(Method.POST, '/v3/events', {
      event: {
        header: {
          namespace: 'Alexa.Discovery',
          name: 'AddOrUpdateReport',
          payloadVersion: '3',
          messageId: crypto.randomUUID(),
        },
        payload: { scope: { type: 'BearerToken', token: this.token }, endpoints },
      },
    });
  }

  // Calls

  /** Resolves with the reply's body. */
  async request(request: HttpLikeRequest): Promise<unknown> {
    logger.debug(`request(): ${request.method} ${request.url}`);
    return (await firstValueFrom(this.http.request(request).pipe(timeout(replyTimeout)))).body;
  }

  /** Sends to all base URLs at once. `send` has to build its request before it waits for anything. */
  burst<T>(baseUrls: readonly unknown[], send: () => Promise<T>): Promise<T[]> {
    return Promise.all(
      baseUrls.map((url) => {
        this.baseUrl = url;
        return send();
      }),
    );
  }

  getSkillStatus(skillId: string): Promise<unknown> {
    return this.request(this.createSkillStatusRequest(skillId));
  }

  removeSkill(skillId: string): Promise<unknown> {
    return this.request(this.createRemoveSkillRequest(skillId));
  }

  enableSkill({ skillId, skillStage, authCode, redirectUri }: SkillEnablement): Promise<unknown> {
    return this.request(this.createSkillEnablementRequest(skillId, skillStage, authCode, redirectUri));
  }

  startDeviceDiscovery(endpoints?: AlexaDiscoveryEndpoint[]): Promise<unknown> {
    return this.request(this.createAlexaDiscoveryRequest(endpoints));
  }

  /** Where the person's account may live, as Alexa names it. Never rejects. */
  async getAlexaApiEndpoints(): Promise<unknown[]> {
    this.resetBaseUrl();
    try {
      const reply = await this.request(this.createApiEndpointRequest());
      const { endpoints, endpoint } = (reply ?? {}) as Record<string, unknown>;
      return [endpoints ?? endpoint].flat();
    } catch (failure) {
      const status = statusOf(failure) || noStatus;
      logger.warn(`no list of endpoints, status ${status}`);
      const { defaultBurstList, defaultBaseUrl } = AmazonAlexaApiService;
      return status >= 500 || status === 404 ? [...defaultBurstList] : [defaultBaseUrl];
    }
  }

  /** Enables the skill unless a region has it already. Resolves, or rejects, with the reply of each region. */
  async requestSkillEnablement(enablement: SkillEnablement): Promise<unknown[]> {
    const baseUrls = await this.getAlexaApiEndpoints();
    const askAll = async (send: () => Promise<unknown>) => {
      const answers = await this.burst(baseUrls, () =>
        send().then(
          (body) => ({ body, isEnabled: isSkillEnabled(body) }),
          (failure?: Partial<HttpMaskReply>) => ({ body: failure?.body ?? '', isEnabled: false }),
        ),
      );
      return { replies: answers.map(({ body }) => body), isEnabled: answers.some(({ isEnabled }) => isEnabled) };
    };

    const status = await askAll(() => this.getSkillStatus(enablement.skillId));
    if (status.isEnabled) return status.replies;
    const result = await askAll(() => this.enableSkill(enablement));
    this.resetBaseUrl();
    if (result.isEnabled) return result.replies;
    logger.warn('no enablement results are enabled!');
    throw result.replies;
  }

  private createRequest(method: Method, path: string, body?: object): HttpLikeRequest {
    return {
      method,
      url: this.baseUrl + path,
      options: { headers: this.getDefaultRequestHeaders() },
      ...(body && { body }),
    };
  }
}
