/*
 * Checks how a claim retries, fails, recovers and stops, with the cloud's replies mocked and the
 * clock faked. A claim first identifies the device by serial, then registers it unless it is in
 * the residence already, then waits for its blinking to end, and stores the row last. The tests
 * replace the reply of one of these stages and compare the error code, the number of calls and the
 * time that passed.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, of, throwError } from 'rxjs';
import { DeviceRegistrationApiType as Kind } from '../models/enrollment-types';
import { CompositeIotDeviceRegistrationService, DeviceRegistrationOptions } from './device-registration.service';
import { deviceId, homeId, outcomeOf, restoreTimersAndMocks, serial, setUpEnrollment } from './enrollment.testing';

beforeEach(() => void vi.useFakeTimers());
afterEach(restoreTimersAndMocks);

function setUp() {
  const world = setUpEnrollment();
  const registration = TestBed.inject(CompositeIotDeviceRegistrationService);
  const register = (options: Partial<DeviceRegistrationOptions> = {}, stop?: AbortSignal) =>
    registration.register({ residenceId: homeId, deviceSerial: serial, apiType: Kind.IOT_SWITCH, ...options }, stop);
  return { ...world, registration, register };
}

const refusal = (message: string) => of({ error: { message } });
/**
 * Written in mixed case, since the service puts the message in lower case before it looks for the
 * phrase.
 */
const registered = refusal('This device is Already Registered.');

// The first row lacks both values and reports the serial, which is checked first.
it.each([
  ['MISSING_DEVICE_SERIAL', { deviceSerial: '', residenceId: -1 }],
  ['MISSING_RESIDENCE_ID', { residenceId: -1 }],
])('%s sends nothing', async (code, options) => {
  const { register, cloud } = setUp();
  await expect(register(options)).rejects.toMatchObject({ code });
  expect(cloud.identify).not.toHaveBeenCalled();
});

// The columns are the code, the replaced call, its reply, the tries and the time. Pauses of 2 s
// lie between tries, so 15 tries take 14 × 2 = 28 s and 10 take 9 × 2 = 18 s. With NEVER each of
// the 10 tries also waits 5 s for an answer: 18 + 50 = 68 s.
it.each([
  ['ALREADY_BELONGS_TO_RESIDENCE', 'identify', refusal('It Already Belongs to somebody'), 15, 28_000],
  ['INVALID_DEVICE_IDENTIFY_INSTANCE', 'identify', of({}), 15, 28_000],
  ['IDENTIFY_FAILURE', 'identify', of({ device: { id: 1, serial: 'other' } }), 15, 28_000],
  ['UNKNOWN', 'identify', throwError(() => ({ status: 404 })), 15, 28_000],
  ['REGISTRATION_FAILURE', 'register', NEVER, 10, 68_000],
  ['ALREADY_REGISTERED', 'register', registered, 10, 18_000],
  ['REGISTRATION_FAILURE', 'register', of({ messages: { id: 1 } }), 10, 18_000],
] as const)('%s of %s comes after all tries, and leaves no row', async (code, step, reply, tries, ms) => {
  const { register, cloud, session } = setUp();
  cloud[step].mockReturnValue(reply);
  const start = Date.now();
  expect(await outcomeOf(register())).toMatchObject({ code });
  expect([cloud[step].mock.calls.length, Date.now() - start]).toEqual([tries, ms]);
  // The row is stored only as the last act of a successful claim.
  expect(session.iotSwitches.isEmpty()).toBe(true);
});

it.each([
  ['this residence', homeId, registered, { residenceId: homeId }],
  ['this residence, as all later ones', homeId, NEVER, { residenceId: homeId }],
  ['another one', 6, registered, { code: 'ALREADY_REGISTERED' }],
])('a claim without an answer that went to %s', async (_, residenceId, laterReply, outcome) => {
  const { register, cloud, record } = setUp();
  // The first registration is carried out but never answered: from then on identify reports the
  // new residence. That failure makes the service ask for the device upon "already registered", or
  // after the last try, and accept it only if the residence matches.
  cloud.register.mockReturnValue(laterReply).mockImplementationOnce(() => {
    cloud.identify.mockReturnValue(of({ device: { ...record, residenceId } }));
    return NEVER;
  });
  expect(await outcomeOf(register())).toMatchObject(outcome);
});

it('claims a device of the residence only when forced', async () => {
  const { register, cloud, record, session } = setUp();
  cloud.identify.mockReturnValue(of({ device: { ...record, residenceId: homeId } }));
  expect(await register()).toBe(session.iotSwitches.focus);
  // The device is in the residence already, so identifying it is enough. With forceAddResidence
  // the same device is registered.
  expect(cloud.register).not.toHaveBeenCalled();
  await register({ forceAddResidence: true });
  expect(cloud.register).toHaveBeenCalledOnce();
});

it('sends the given key, else the one kept for the serial and kind, else an empty one', async () => {
  const { register, registration, cloud } = setUp();
  // Kept for the bridge kind only, so the switch with the same serial is claimed with an empty
  // key.
  const key = registration.keysOf(Kind.IOT_BRIDGE).regenerateKey(serial);
  await register({ apiType: Kind.IOT_BRIDGE, registrationKey: 'given' });
  await register();
  await register({ apiType: Kind.IOT_BRIDGE });
  expect(cloud.register.mock.calls).toEqual([
    ['registerBridge', homeId, deviceId, 'given'],
    ['registerDevice', homeId, deviceId, ''],
    ['registerBridge', homeId, deviceId, key],
  ]);
});

it.each([
  ['acknowledges', 300, 300],
  ['stays silent', 9000, 5000],
])('waits for a blinking device that %s', async (_, after, ms) => {
  const { register, cloud, record } = setUp();
  cloud.register.mockReturnValue(of({ messages: { ...record, identify: 1 } }));
  // A change without identify must not end the wait. The reset at 300 ms does; one at 9000 ms
  // comes after the limit of 5000 ms, and the claim succeeds without it.
  setTimeout(() => cloud.changes.next({ power: 'ON' }), 100);
  setTimeout(() => cloud.changes.next({ identify: 0 }), after);
  const start = Date.now();
  expect(await outcomeOf(register().then(() => Date.now() - start))).toBe(ms);
  // The subscription to the changes must be gone in both cases.
  expect(cloud.changes.observed).toBe(false);
});

it('sends nothing more once it is stopped', async () => {
  const { register, cloud } = setUp();
  const stop = new AbortController();
  cloud.identify.mockReturnValueOnce(of({}));
  // Falls into the 2 s pause after the first failed try. The next identification would succeed and
  // lead to a registration, so both counts show that the loop ended.
  setTimeout(() => stop.abort('stopped'), 1000);
  expect(await outcomeOf(register({}, stop.signal))).toBe('stopped');
  expect(cloud.identify).toHaveBeenCalledOnce();
  expect(cloud.register).not.toHaveBeenCalled();
});

// An identify value of 1 fails all 30 tries for the switch. The meter has no discover call, so
// nothing is asked and the identified record is returned.
it.each([
  [Kind.IOT_SWITCH, { code: 'DISCOVER_FAILURE' }, 30],
  [Kind.IOT_MMA, { id: deviceId }, 0],
])('the discovery of a %s that goes on blinking', async (kind, outcome, tries) => {
  const { registration, cloud, record } = setUp();
  cloud.discover.mockReturnValue(of({ device: { ...record, identify: 1 } }));
  expect(await outcomeOf(registration.identifyAndDiscoverDeviceWithRetry(kind, serial))).toMatchObject(outcome);
  expect(cloud.discover).toHaveBeenCalledTimes(tries);
});
