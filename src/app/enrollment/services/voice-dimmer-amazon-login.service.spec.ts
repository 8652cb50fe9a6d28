import { TestBed } from '@angular/core/testing';
import { AmazonAlexaApiService } from '../../integrations/services/amazon-alexa-api.service';
import { AmazonAlexaAuthService } from '../../integrations/services/amazon-alexa-auth.service';
import { AppDeeplinksManagerService } from '../../ui/deep-links/app-deeplinks-manager.service';
import { VantraSmartEnrollmentApiType } from '../models/enrollment-types';
import { outcomeOf, restoreTimersAndMocks, setUpEnrollment } from './enrollment.testing';
import { VantraSmartBleEnrollmentApiBaseService } from './transports/ble-enrollment-api.service';
import { VoiceDimmerAmazonLoginService } from './voice-dimmer-amazon-login.service';

beforeEach(() => void vi.useFakeTimers());
afterEach(restoreTimersAndMocks);

function setUp(targetApiType = VantraSmartEnrollmentApiType.VANTRA_VOICE) {
  const steps = {
    getAmazonAttributes: vi.fn().mockResolvedValue({}),
    disable: vi.fn().mockResolvedValue(undefined),
    authorizeVoiceService: vi.fn().mockResolvedValue({}),
    enable: vi.fn().mockResolvedValue(undefined),
    setAmazonToken: vi.fn().mockResolvedValue({}),
    getAmazonStatus: vi.fn().mockResolvedValue({ accessToken: 'token' }),
    initializeWithToken: vi.fn(),
    enableMyHarlundSkill: vi.fn().mockResolvedValue({}),
  };
  const { context } = setUpEnrollment([
    {
      provide: VantraSmartBleEnrollmentApiBaseService,
      useValue: { api: steps },
    },
    ...[AmazonAlexaAuthService, AmazonAlexaApiService, AppDeeplinksManagerService].map((provide) => ({
      provide,
      useValue: steps,
    })),
  ]);
  context.targetApiType = targetApiType;
  const service = TestBed.inject(VoiceDimmerAmazonLoginService);
  return { steps, logIn: () => outcomeOf(service.launchLoginWithAmazonFlow(new AbortController().signal)) };
}

it.each([
  ['getAmazonAttributes', 3, 'DV_LWA_ERR_DEVICE_ATTRIBUTE_LOAD', 0],
  ['disable', 1, 'DEEPLINKS_DISABLE_FAILURE', 0],
  ['authorizeVoiceService', 1, 'DV_LWA_ERR_LWA_AUTH', 1],
  ['enable', 1, 'DEEPLINKS_ENABLE_FAILURE', 1],
  ['setAmazonToken', 1, 'DV_LWA_ERR_DEVICE_TOKEN_SET', 1],
  ['getAmazonStatus', 10, 'DV_LWA_ERR_DEVICE_TOKEN_LOAD', 1],
  ['enableMyHarlundSkill', 1, undefined, 1],
] as const)('%s failing %i times gives %s', async (step, tries, code, linksSwitchedOn) => {
  const { steps, logIn } = setUp();
  steps[step].mockRejectedValue('failed');
  expect(await logIn()).toEqual(code && expect.objectContaining({ code }));
  expect([steps[step].mock.calls.length, steps.enable.mock.calls.length]).toEqual([tries, linksSwitchedOn]);
});

it("hands Alexa the token that comes with the dimmer's tenth answer", async () => {
  const { steps, logIn } = setUp();
  for (let answer = 1; answer < 10; answer++) steps.getAmazonStatus.mockResolvedValueOnce({ accessToken: '' });
  await logIn();
  expect(steps.initializeWithToken.mock.calls).toEqual([['token']]);
});

it('is for voice dimmers only', async () => {
  const { logIn } = setUp(VantraSmartEnrollmentApiType.VANTRA_SMART_BRIDGE);
  expect(await logIn()).toMatchObject({ code: 'unsupported_type' });
});
