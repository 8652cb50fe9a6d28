import { TestBed } from '@angular/core/testing';
import { AppPlatform } from '../../core/platform/app-platform';
import { BIOMETRIC_SENSOR } from '../../core/platform/plugins/biometric-sensor';
import { SecureStorageService } from '../../core/storage/secure-storage.service';
import { fake } from '../../core/util/fake.testing';
import { SerializationTransportContext } from '../../core/util/serialization';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { BiometricLoginService } from './biometric-login.service';

const kim = { email: 'kim@harlund.test', password: 'Abcdefg1!' };

/** A phone with a fingerprint sensor and what earlier runs stored there. */
async function start(stored = new Map<string, string>(), typed = kim, isAtLogin = true) {
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
  const storage = {
    getItem: async (key: string) => stored.get(key) ?? '',
    setItem: async (key: string, value: string) => void stored.set(key, value),
    remove: async (key: string) => void stored.delete(key),
  };
  const account = {
    loginCredentials: { ...typed },
    storedUserEmail: '',
    get hasEmailAndPassword() {
      return !!this.loginCredentials.email && !!this.loginCredentials.password;
    },
    loginWithCredentials: vi.fn(async (_email: string, _password: string) => ({})),
  };
  const sensor = { availability: vi.fn(async () => ({ type: 'finger' })), prompt: vi.fn(async () => {}) };
  TestBed.resetTestingModule();
  TestBed.configureTestingModule({
    providers: [
      { provide: BIOMETRIC_SENSOR, useValue: sensor },
      { provide: AccountManagerService, useValue: account },
      {
        provide: SecureStorageService,
        useValue: fake<SecureStorageService>({ serializationContext: new SerializationTransportContext(storage) }),
      },
    ],
  });
  const biometrics = TestBed.inject(BiometricLoginService);
  if (isAtLogin) await biometrics.load();
  return { account, biometrics, sensor, stored };
}

afterEach(() => vi.restoreAllMocks());

it('registers the pair that signed in, and signs in with it in the next run without a password', async () => {
  const first = await start();
  first.sensor.prompt.mockImplementation(async () => {
    first.account.loginCredentials.password = 'typed during the prompt';
  });
  await first.biometrics.attemptLoginWithBiometrics();
  expect(first.account.loginWithCredentials).toHaveBeenCalledWith(kim.email, kim.password);

  const next = await start(first.stored, { ...kim, password: '' });
  expect(next.biometrics.shouldInitializeWithBiometrics).toBe(true);
  await next.biometrics.attemptLoginWithBiometrics();
  expect(next.account.loginWithCredentials).toHaveBeenCalledWith(kim.email, kim.password);

  next.account.loginCredentials.email = 'Kim@harlund.test';
  expect(next.biometrics.userHasRegisteredBiometrics).toBe(false);
});

it.each([
  ['no password typed', { ...kim, password: '' }, false, 'CREDENTIALS_ERROR', 0],
  ['the prompt is cancelled', kim, true, 'FAIO_ERROR', 1],
])('stores nothing when %s', async (_, typed, isCancelled, code, prompts) => {
  const { account, biometrics, sensor, stored } = await start(undefined, typed);
  if (isCancelled) sensor.prompt.mockRejectedValue({ code: -108 });
  await expect(biometrics.attemptLoginWithBiometrics()).rejects.toMatchObject({ code });
  expect(sensor.prompt).toHaveBeenCalledTimes(prompts);
  expect(account.loginWithCredentials).not.toHaveBeenCalled();
  expect([...stored]).toEqual([]);
});

it('keeps up with a changed password, but stores none of somebody who typed another address', async () => {
  const { account, biometrics } = await start();
  await biometrics.renewPassword('not registered');
  expect(biometrics.userPassword).toBe('');
  await biometrics.attemptLoginWithBiometrics();
  await biometrics.renewPassword('Changed1!');
  expect(biometrics.userPassword).toBe('Changed1!');
  account.loginCredentials.email = 'other@harlund.test';
  await biometrics.renewPassword('Others1!');
  expect(biometrics.userPassword).toBe('Changed1!');
});

it('learns of a password that is changed in a run without a login', async () => {
  const first = await start();
  await first.biometrics.attemptLoginWithBiometrics();
  const { biometrics } = await start(first.stored, kim, false);
  await biometrics.renewPassword('Changed1!');
  expect(biometrics.userPassword).toBe('Changed1!');
});

it('is switched off on a phone that lost its sensor', async () => {
  const { biometrics, sensor } = await start();
  await biometrics.attemptLoginWithBiometrics();
  sensor.availability.mockRejectedValue('none enrolled');
  await biometrics.load();
  expect([biometrics.deviceCanDoBiometrics, biometrics.biometricsEnabled]).toEqual([false, false]);
});

it.each([
  ["the person's entries", true],
  ['no entries where there were none', false],
])('a trial that fails leaves %s', async (_, isRegistered) => {
  const { biometrics, stored } = await start();
  if (isRegistered) await biometrics.attemptLoginWithBiometrics();
  const before = [new Map(stored), biometrics.userPassword];
  const trial = biometrics.restoreEntriesAfter(async () => {
    await biometrics.registerBiometrics('other@harlund.test', 'other');
    throw new Error('stopped');
  });
  await expect(trial).rejects.toThrow('stopped');
  expect([stored, biometrics.userPassword]).toEqual(before);
});
