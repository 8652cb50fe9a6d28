/*
 * Checks which dialogs and system requests a person meets when a feature needs Bluetooth, location
 * or the camera, and what the feature is told at the end. `start` puts a scripted phone and a
 * scripted alert under the real services. Both write into the one `shown` list, so a test compares
 * the result together with the order of texts, requests and opened settings. The phone's fields
 * are its state, and a request for location or the camera changes them. The last group leaves the
 * dialogs out and moves a fake clock to see how long a Bluetooth check waits.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController, AlertOptions } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { answeredOverlay } from '../overlays/overlay.testing';
import { AppPlatform } from '../platform/app-platform';
import { NullDevicePlugin } from '../platform/plugins/device';
import { BluetoothState, PermissionStatus } from '../platform/plugins/diagnostics';
import { PhoneAccess } from '../platform/plugins/phone-access';
import { PHONE_ACCESS } from '../platform/plugins/phone-access.token';
import { fake } from '../util/fake.testing';
import { BluetoothDiagnosticsService } from './bluetooth-diagnostics.service';
import { PermissionsPrimingService } from './permissions-priming.service';

const { DENIED_ALWAYS, DENIED_ONCE, GRANTED, NOT_REQUESTED } = PermissionStatus;
const { POWERED_OFF, POWERED_ON, POWERING_ON, UNAUTHORIZED, UNKNOWN } = BluetoothState;

/**
 * Starts as a phone where everything is granted and switched on, so a test names only what
 * differs. The methods are arrow functions that read the fields when called, so values assigned
 * after construction, or in the middle of a test, take effect at the next call.
 */
class FakePhone extends PhoneAccess {
  bluetooth = POWERED_ON;
  location = GRANTED;
  preciseLocation = GRANTED;
  isLocationOn = true;
  camera = GRANTED;
  hasCamera = true;
  /** What the person answers when the phone asks. */
  answer = GRANTED;
  /**
   * Holds alert texts and phone requests in one sequence. `start` pushes into this same array,
   * which is what makes their relative order testable.
   */
  readonly shown: string[] = [];

  getBluetoothState = async () => this.bluetooth;
  hasBluetoothLESupport = async () => true;
  requestBluetoothAuthorization = async () => void this.shown.push('ask bluetooth');
  /**
   * Only records the request: `bluetooth` keeps its value, so a later state query still gives what
   * the test set.
   */
  setBluetoothState = async () => void this.shown.push('ask bluetooth power');
  isLocationEnabled = async () => this.isLocationOn;
  registerLocationStateChangeHandler = async () => undefined;
  /**
   * Gives a plain yes or no. Whether a refusal was final shows only in the answer to
   * `requestLocationAuthorization`.
   */
  isLocationAuthorized = async () => this.location === GRANTED;
  requestLocationAuthorization = async () => this.ask('location');
  getPreciseLocationStatus = async () => this.preciseLocation;
  requestPreciseLocation = async () => this.ask('preciseLocation');
  isCameraPresent = async () => this.hasCamera;
  getCameraAuthorizationStatus = async () => this.camera;
  requestCameraAuthorization = async () => this.ask('camera');
  openSettings = async (target: string) => void this.shown.push(`settings ${target}`);

  /**
   * The permission's name serves both as the word in the log and as the field to change, so the
   * two must stay spelled alike.
   */
  private ask(permission: 'location' | 'preciseLocation' | 'camera'): PermissionStatus {
    this.shown.push(`ask ${permission}`);
    // Stores and returns the answer in one step, so a status query after the request agrees with
    // what the request gave.
    return (this[permission] = this.answer);
  }
}

/** The buttons are tapped by their texts, which are the keys here. An alert without such a button is cancelled. */
function start(system: 'android' | 'ios' | 'browser', state: Partial<FakePhone>, taps: string[] = []) {
  // The getters are replaced rather than a platform bound, so the tests don't depend on how
  // `AppPlatform` works out its answers. For 'browser' all three give false.
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(system !== 'browser');
  vi.spyOn(AppPlatform, 'isAndroid', 'get').mockReturnValue(system === 'android');
  vi.spyOn(AppPlatform, 'isIOS', 'get').mockReturnValue(system === 'ios');
  const phone = Object.assign(new FakePhone(), state);
  // Takes a reference to the array, not a copy, so `create` and the phone write to the same log.
  const { shown } = phone;
  const create = async ({ subHeader, buttons }: AlertOptions) => {
    shown.push(subHeader!);
    // Takes the first button, in the alert's order, whose text is among the taps. One list can
    // therefore serve several alerts in a row: 'CONTINUE' answers the first and 'SETTINGS' a later
    // one that has no 'CONTINUE'.
    const tapped = (buttons as { text: string; role: string }[]).find(({ text }) => taps.includes(text));
    return answeredOverlay({ role: tapped?.role ?? 'backdrop' });
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AlertController, useValue: { create } },
      { provide: PHONE_ACCESS, useValue: phone },
      { provide: NullDevicePlugin, useValue: fake<NullDevicePlugin>({ version: '14,2' }) },
    ],
  });
  // Comes after the platform spies and the providers are in place, because injecting creates the
  // service and what it depends on.
  return { phone, shown, priming: TestBed.inject(PermissionsPrimingService) };
}

// With the clock stopped, a check that waits on a timer stays pending until a test advances it.
// Tests that simply await a result thus also show that no waiting was needed.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

type Requirement = 'requireLocationServices' | 'requireBluetoothServices' | 'requireCameraServices';
/**
 * In order: title, method, system, changes to the phone, buttons to tap, expected result and
 * expected log.
 */
type Case = [string, Requirement, 'android' | 'ios' | 'browser', Partial<FakePhone>, string[], boolean, string[]];

describe('a requirement', () => {
  // An empty log matters as much as a full one: it shows that nobody was disturbed. With location
  // not yet requested and Bluetooth off, 'CANCEL' leaves just the location text in the log, so the
  // radio was never asked for.
  it.each<Case>([
    ['is met without a word', 'requireBluetoothServices', 'android', {}, [], true, []],
    ['is not met in a browser', 'requireLocationServices', 'browser', {}, [], false, []],
    [
      'is explained and then asked for',
      'requireLocationServices',
      'android',
      { location: NOT_REQUESTED },
      ['CONTINUE'],
      true,
      ['LOCATION_AUTHORIZATION_REQUIRED_MESSAGE', 'ask location'],
    ],
    [
      'is not asked for after a refusal',
      'requireCameraServices',
      'ios',
      { camera: NOT_REQUESTED },
      ['CANCEL'],
      false,
      ['CAMERA_AUTHORIZATION_REQUIRED_MESSAGE'],
    ],
    [
      'is not met when the phone is told no',
      'requireCameraServices',
      'ios',
      { camera: NOT_REQUESTED, answer: DENIED_ALWAYS },
      ['CONTINUE'],
      false,
      ['CAMERA_AUTHORIZATION_REQUIRED_MESSAGE', 'ask camera'],
    ],
    [
      'is not asked for when it was refused for good',
      'requireCameraServices',
      'ios',
      { camera: DENIED_ALWAYS },
      [],
      false,
      [],
    ],
    [
      'Bluetooth on Android: location comes first',
      'requireBluetoothServices',
      'android',
      { location: NOT_REQUESTED, bluetooth: POWERED_OFF },
      ['CANCEL'],
      false,
      ['BLUETOOTH_LOCATION_AUTHORIZATION_REQUIRED_MESSAGE'],
    ],
    [
      'Bluetooth on Android: an approximate location is asked for again',
      'requireBluetoothServices',
      'android',
      { preciseLocation: DENIED_ONCE },
      ['CONTINUE'],
      true,
      ['PRECISE_LOCATION_REQUIRED_MESSAGE', 'ask preciseLocation'],
    ],
    [
      'Bluetooth on Android: the radio is switched on',
      'requireBluetoothServices',
      'android',
      { bluetooth: POWERED_OFF },
      [],
      true,
      ['ask bluetooth power'],
    ],
    [
      'Bluetooth on iOS: the phone explains itself',
      'requireBluetoothServices',
      'ios',
      { bluetooth: UNAUTHORIZED },
      [],
      false,
      [],
    ],
  ])('%s', async (_, requirement, system, phone, taps, isMet, expected) => {
    const { priming, shown } = start(system, phone, taps);
    // The method is awaited first, and `shown` is the live array, so the comparison sees what was
    // logged during the call.
    expect([await priming[requirement](), shown]).toEqual([isMet, expected]);
  });
});

type Dialog =
  | 'showDynamicLocationStatusErrorDialog'
  | 'showDynamicBluetoothStatusErrorDialog'
  | 'showDynamicCameraStatusErrorDialog';

describe('a status dialog', () => {
  // In order: title, dialog, system, changes to the phone, expected result and expected log. The
  // result is true only in the row where no dialog appears.
  it.each<[string, Dialog, 'android' | 'ios', Partial<FakePhone>, boolean, string[]]>([
    ['has nothing to say when all is well', 'showDynamicBluetoothStatusErrorDialog', 'android', {}, true, []],
    [
      'leads to the location settings',
      'showDynamicBluetoothStatusErrorDialog',
      'android',
      { isLocationOn: false },
      false,
      ['LOCATION_SERVICE_REQUIRED_MESSAGE', 'settings location'],
    ],
    [
      'names the precise location, not Bluetooth, when that is what lacks',
      'showDynamicBluetoothStatusErrorDialog',
      'android',
      { preciseLocation: DENIED_ALWAYS },
      false,
      ['PRECISE_LOCATION_DENIED_MESSAGE', 'settings application'],
    ],
    [
      'leads to the settings of the app',
      'showDynamicBluetoothStatusErrorDialog',
      'ios',
      { bluetooth: UNAUTHORIZED },
      false,
      ['BLUETOOTH_AUTHORIZATION_PERMANENTLY_DENIED_MESSAGE', 'settings application'],
    ],
    [
      'only explains a permission that may still be asked for',
      'showDynamicLocationStatusErrorDialog',
      'android',
      { location: DENIED_ALWAYS },
      false,
      ['LOCATION_SERVICE_ACCESS_FAILURE_MESSAGE'],
    ],
    [
      'says that there is no camera',
      'showDynamicCameraStatusErrorDialog',
      'android',
      { hasCamera: false },
      false,
      ['CAMERA_SUPPORT_NOT_AVAILABLE_FOR_DEVICE'],
    ],
  ])('%s', async (_, dialog, system, phone, result, expected) => {
    // 'SETTINGS' is tapped wherever it is offered. A log without a 'settings' entry therefore
    // means that the dialog had no such button, as with the missing camera.
    const { priming, shown } = start(system, phone, ['SETTINGS']);
    expect([await priming[dialog](), shown]).toEqual([result, expected]);
  });

  it('leads to the settings once a request was refused for good', async () => {
    // The request has to come first, since its answer is how the final refusal becomes known.
    // 'CONTINUE' accepts the explanation, the phone answers `DENIED_ALWAYS`, and 'SETTINGS' then
    // confirms the follow-up dialog.
    const { priming, shown } = start('android', { location: NOT_REQUESTED, answer: DENIED_ALWAYS }, [
      'CONTINUE',
      'SETTINGS',
    ]);
    expect(await priming.requireLocationServicesWithErrorHandler()).toBe(false);
    // Skips the first two entries, the explanation and 'ask location', which an earlier case
    // covers.
    expect(shown.slice(2)).toEqual(['LOCATION_AUTHORIZATION_DENIED_MESSAGE_ANDROID', 'settings application']);
  });
});

// The version '14,2' has a comma and must still count as 14.2, which is at least 14. On Android
// the answer is no, whatever the version.
it.each([
  ['ios', '14,2', true],
  ['ios', '13.7', false],
  ['ios', '', false],
  ['android', '14', false],
] as const)('the local network needs a permission: %s %s -> %s', async (system, version, isNeeded) => {
  const { priming } = start(system, { answer: GRANTED });
  // Replaces the version that `start` provided. This works after the service exists because the
  // version is read at each call.
  Object.assign(TestBed.inject(NullDevicePlugin), { version });
  expect(await priming.needsLocalNetworkServicesPermission()).toBe(isNeeded);
});

describe('Bluetooth on an iPhone', () => {
  // In order: title, the first and last Bluetooth state, the expected error, and the milliseconds
  // that pass. The time is an upper limit: a check that needs longer never settles.
  it.each<[string, BluetoothState[], string, number]>([
    ['gets a moment to power on', [POWERING_ON, POWERED_ON], 'NONE', 500],
    ['is given up on after two more looks', [POWERING_ON], 'NOT_POWERED_ON', 500],
    ['is off at once when it is off', [POWERED_OFF], 'NOT_POWERED_ON', 0],
    ['is not authorized while its state stays unknown', [UNKNOWN], 'NOT_AUTHORIZED', 4000],
  ])('%s', async (_, states, expected, ms) => {
    const { phone } = start('ios', { bluetooth: states[0] });
    // Not awaited here, because the promise may settle only once the clock below has moved.
    const check = TestBed.inject(BluetoothDiagnosticsService).getNextAuthorizationError();
    await vi.advanceTimersByTimeAsync(ms / 2);
    // The state changes halfway, at 250 of 500 ms in the first case. With a single state in the
    // list, `at(-1)` gives the same one again and nothing changes.
    phone.bluetooth = states.at(-1)!;
    await vi.advanceTimersByTimeAsync(ms / 2);
    expect(await check).toBe(expected);
  });
});
