/*
 * Drives the push service against a fake plugin whose answer to registering is chosen by each
 * test. Failures are compared by their error code, success by the token, and call counts show what
 * a second request repeats. The last test leaves the fake aside and calls the real plugin class
 * under changed build settings.
 */
import { TestBed } from '@angular/core/testing';
import { buildSettings } from '../../../environments/build';
import { makerSettings } from '../../../environments/build-settings';
import { HardbPlatform } from '../../core/platform/hardb-platform';
import { PushListeners, PushNotificationsPlugin } from '../../core/platform/plugins/push-notifications';
import { getErrorCode } from '../../core/util/errors';
import { fake } from '../../core/util/fake.testing';
import { englishTexts } from '../../ui/language/english.testing';
import { PushService } from './push.service';

/**
 * `answer` runs inside `register` with the listeners that `listen` stored, so the service has to
 * listen before it registers.
 */
function setUp(answer: (listeners: PushListeners) => void, { isNativeShell = true, isAllowed = true } = {}) {
  let listeners: PushListeners;
  const plugin = {
    requestPermission: vi.fn(async () => isAllowed),
    hasPermission: async () => isAllowed,
    listen: async (given: PushListeners) => void (listeners = given),
    register: vi.fn(async () => answer(listeners)),
  };
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: HardbPlatform, useValue: fake<HardbPlatform>({ isNativeShell }) },
      { provide: PushNotificationsPlugin, useValue: fake<PushNotificationsPlugin>(plugin) },
    ],
  });
  // A rejection becomes its error code, so a test can await success and failure in the same way.
  const request = () => TestBed.inject(PushService).getPushRegistrationToken().catch(getErrorCode);
  return { plugin, request };
}

describe('the push token', () => {
  const registers = (listeners: PushListeners) => listeners.registration('token');
  afterEach(() => vi.useRealTimers());

  it.each<[string, Parameters<typeof setUp>, string]>([
    ['in a browser', [registers, { isNativeShell: false }], 'INVALID_PLATFORM'],
    ['without the permission', [registers, { isAllowed: false }], 'PERMISSION_NOT_GRANTED'],
    ['after an error of the phone', [(listeners) => listeners.error('no services')], 'UNKNOWN'],
    ['after ten silent seconds', [() => undefined], 'UNKNOWN'],
  ])('fails %s', async (_, phone, code) => {
    // The clock must be faked before the request starts, or its timeout would run on real time.
    vi.useFakeTimers();
    const result = setUp(...phone).request();
    // Only the silent phone needs the full 10,000 ms; the other cases have failed before the clock
    // gets there.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await result).toBe(code);
  });

  it('is asked for once', async () => {
    const { plugin, request } = setUp(registers);
    expect([await request(), await request()]).toEqual(['token', 'token']);
    // The second request takes the stored token and only checks the permission, so both counts
    // stay at one.
    expect([plugin.requestPermission, plugin.register].map((call) => call.mock.calls.length)).toEqual([1, 1]);
  });

  it.each(['requestPermission', 'register'] as const)(
    'a published build refuses %s before the plugin',
    async (call) => {
      const { isPushConfigured } = buildSettings;
      buildSettings.isPushConfigured = makerSettings.isPushConfigured;
      // `buildSettings` is shared by the tests, so the old value is put back even when the
      // expectation fails.
      onTestFinished(() => void (buildSettings.isPushConfigured = isPushConfigured));
      await expect(new PushNotificationsPlugin()[call]()).rejects.toThrow('not configured in this build');
    },
  );
});
