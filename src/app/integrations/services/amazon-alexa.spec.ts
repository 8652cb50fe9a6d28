import { TestBed } from '@angular/core/testing';
import { NEVER, Observable, of, throwError } from 'rxjs';
import { CloudAuth } from '../../cloud/cloud-auth';
import { AppPlatform } from '../../core/platform/app-platform';
import { LoginWithAmazon } from '../../core/platform/plugins/login-with-amazon';
import { fake } from '../../core/util/fake.testing';
import { HttpLikeRequest } from '../../core/util/http-like';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { HttpClientMaskService } from '../../session/connection/http-client-mask.service';
import { AlexaApiRegion, AmazonAlexaApiService } from './amazon-alexa-api.service';
import { AmazonAlexaAuthService } from './amazon-alexa-auth.service';

const { en, eu, fe } = AlexaApiRegion;
const enabled = { status: 'ENABLED', accountLink: { status: 'LINKED' } };
const reply = (body: unknown) => of({ body });
const failure = (status: number, body?: unknown) => throwError(() => ({ status, body }));

type Answer = (request: HttpLikeRequest) => Observable<unknown>;

function start(endpoints: Observable<unknown> = reply({}), answer: Answer = () => reply(enabled), cloud = 'PROD') {
  const sent: HttpLikeRequest[] = [];
  const request: Answer = (each) =>
    each.url === `${en}/v1/AlexaApiEndpoint` ? endpoints : (sent.push(each), answer(each));
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpClientMaskService, useValue: { request, useJsonNativeSerializer: () => undefined } },
      { provide: CloudAuth, useValue: fake<CloudAuth>({ getAccessTokenId: () => 'cloud-token' }) },
      { provide: BaseUrlManagerService, useValue: { selectedCloudType: cloud, hasProdSelected: cloud === 'PROD' } },
    ],
  });
  const api = TestBed.inject(AmazonAlexaApiService);
  api.initializeWithToken('amazon-token');
  return { api, auth: TestBed.inject(AmazonAlexaAuthService), sent };
}

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe('enabling the skill', () => {
  it.each([
    ['a list of regions', reply({ endpoints: [fe, eu] }), [fe, eu]],
    ['a single region', reply({ endpoint: eu }), [eu]],
    ['hosts that are no regions', reply({ endpoints: ['api.eu.example', `${eu}.stranger.example`] }), [en, en]],
    ['nothing', reply(null), [en]],
    ['404', failure(404), [en, eu, fe]],
    ['503', failure(503), [en, eu, fe]],
    ['401', failure(401), [en]],
    ['silence', NEVER, [en]],
  ])(
    'asks the right regions when the endpoint list answers with %s, and posts nothing where it is enabled',
    async (_, endpoints, regions) => {
      vi.useFakeTimers();
      const { auth, sent } = start(endpoints);
      await Promise.all([auth.enableMyHarlundSkill('amzn://app'), vi.advanceTimersByTimeAsync(5000)]);
      expect(sent.map(({ method, url }) => `${method} ${url}`)).toEqual(
        regions.map((region) => `GET ${region}/v0/skills/amzn1.ask.skill.prod/enablement`),
      );
    },
  );

  it.each([
    ['PROD', 'amzn1.ask.skill.prod', 'live'],
    ['QA', 'amzn1.ask.skill.qa', 'development'],
    ['another', 'amzn1.ask.skill.dev', 'development'],
  ])('on the cloud %s succeeds when one region takes it', async (cloud, id, stage) => {
    const answer: Answer = ({ method, url }) =>
      method === 'POST' && url.startsWith(eu) ? reply(enabled) : failure(404);
    const { auth, sent } = start(failure(404), answer, cloud);
    expect(await auth.enableMyHarlundSkill('amzn://app')).toEqual(['', enabled, '']);
    expect(sent.at(-1)).toMatchObject({
      options: { headers: { Authorization: 'Bearer amazon-token' } },
      body: {
        skill: { id, stage },
        accountLinkRequest: { type: 'AUTH_CODE', authCode: 'cloud-token', redirectUri: 'amzn://app' },
      },
    });
  });

  it('fails with the replies when no region linked the account, whatever a refusal says', async () => {
    const { api, auth } = start(reply({ endpoints: [eu, fe] }), ({ url }) =>
      url.startsWith(eu) ? reply({ status: 'ENABLED' }) : failure(400, enabled),
    );
    await expect(auth.enableMyHarlundSkill('')).rejects.toEqual([{ status: 'ENABLED' }, enabled]);
    expect(api.baseUrl).toBe(en);
  });
});

it('announces a light with its three capabilities', async () => {
  const { auth, sent } = start();
  await auth.startAlexaDeviceDiscovery({ modelId: 7, modelName: 'QVD01', friendlyName: 'Hall' });
  expect(sent[0].url).toBe(`${en}/v3/events`);
  expect((sent[0].body as { event: { payload: object } }).event.payload).toMatchObject({
    scope: { type: 'BearerToken', token: 'amazon-token' },
    endpoints: [
      {
        endpointId: 7,
        description: 'Harlund Manufacturing Co., Inc. QVD01',
        cookie: { modelName: 'IotSwitch', isReachable: true },
        capabilities: ['Alexa.PowerController', 'Alexa.BrightnessController', 'Alexa.EndpointHealth'].map((name) => ({
          interface: name,
        })),
      },
    ],
  });
});

describe('authorizing a voice dimmer', () => {
  const attributes = { productId: 'QVD01', deviceSerialNumber: '', codeChallenge: 'challenge' };

  function onPhone() {
    const native = { authorizeAVS: vi.fn(), setDeeplinkCaptureEnabled: vi.fn(async (_: unknown) => undefined) };
    vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
    TestBed.overrideProvider(LoginWithAmazon, { useValue: native });
    return { ...native, auth: start().auth };
  }

  it.each(['redirectUri', 'redirectURI'])('gives %s under both spellings', async (name) => {
    const { auth, authorizeAVS } = onPhone();
    authorizeAVS.mockResolvedValue({ [name]: 'amzn://app' });
    expect(await auth.authorizeVoiceService(attributes)).toEqual({
      redirectUri: 'amzn://app',
      redirectURI: 'amzn://app',
    });
  });

  it("switches link capture off after a failure, and passes on the authorization's own error", async () => {
    const { auth, authorizeAVS, setDeeplinkCaptureEnabled: capture } = onPhone();
    authorizeAVS.mockRejectedValue('cancelled');
    capture.mockResolvedValueOnce(undefined).mockRejectedValueOnce('stuck');
    await expect(auth.authorizeVoiceService(attributes)).rejects.toBe('cancelled');
    expect(capture.mock.calls).toEqual([[true], [false]]);
  });

  it('switches link capture off when the person leaves while Amazon is silent', async () => {
    const { auth, authorizeAVS, setDeeplinkCaptureEnabled: capture } = onPhone();
    authorizeAVS.mockReturnValue(new Promise(() => undefined));
    await expect(auth.authorizeVoiceService(attributes, AbortSignal.timeout(10))).rejects.toBeDefined();
    expect(capture.mock.calls).toEqual([[true], [false]]);
  });

  it('leaves the plugin alone without a code challenge', async () => {
    const { auth, setDeeplinkCaptureEnabled } = onPhone();
    await expect(auth.authorizeVoiceService({ ...attributes, codeChallenge: undefined })).rejects.toThrow(
      'invalid_options',
    );
    expect(setDeeplinkCaptureEnabled).not.toHaveBeenCalled();
  });
});
