/*
 * Checks that a sign-in and the chosen cloud outlast a restart of the app on a phone. A restart is
 * played by throwing the injector away and building a new one over the same localStorage, so
 * whatever a test finds afterwards has come from storage and not from memory.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, it } from 'vitest';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { CloudAuth } from '../../cloud/cloud-auth';
import { PreferencesStoragePlugin } from '../../core/platform/plugins/storage.capacitor';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { HarlundDomain, HarlundDomainType } from '../../core/util/domains';
import { CorePlatformModule } from '../../shell/core-platform.module';
import { NgHarlundDomainManager } from '../connection/harlund-domain-manager';
import { NativeCloudAuth } from './native-cloud-auth';

/** The app as it is after a start; what the phone has stored is kept. */
async function restart(): Promise<void> {
  await TestBed.inject(NativeStorageService).driver.keys();
  TestBed.resetTestingModule();
  start();
}

function start(): void {
  TestBed.configureTestingModule({ providers: CorePlatformModule.forRoot({ storageClass: PreferencesStoragePlugin }) });
  TestBed.inject(NativeStorageService).setUseNativeProxy(true);
}

/**
 * Looks at localStorage directly, past all services, to see whether anything of a token is left on
 * the phone.
 */
const tokenKeys = () => Object.keys(localStorage).filter((key) => key.includes('$HarlundCloud$'));
const signIn = (rememberMe: boolean) =>
  TestBed.inject(CloudAuth).setToken({ id: '123', userId: 5, ttl: 60, rememberMe, user: { id: 5 } as never });

beforeEach(() => {
  localStorage.clear();
  start();
});

describe('sign-in on a phone', () => {
  it('comes back after a restart', async () => {
    signIn(false);
    await restart();
    const auth = TestBed.inject(NativeCloudAuth);
    // A new injector has no token in memory; the stored one gets there only through loadToken().
    expect(auth.hasToken()).toBe(false);
    await auth.loadToken();
    expect(auth.hasToken()).toBe(true);
    expect(TestBed.inject(CloudAuth).getToken()).toMatchObject({ id: '123', userId: 5, ttl: 60, user: { id: 5 } });
  });

  it('stays ended, in memory and on the phone', async () => {
    signIn(true);
    await restart();
    const auth = TestBed.inject(NativeCloudAuth);
    await auth.loadToken();
    TestBed.inject(CloudAuth).clear();
    // A second load after clear() must not bring the token back from storage.
    await auth.loadToken();
    expect(auth.hasToken()).toBe(false);
    await restart();
    expect(tokenKeys()).toEqual([]);
  });

  // Only the middle case drops the sign-in: remembering is required, the token has rememberMe
  // false, so isTokenValid() fails and setRestrictedToken() clears it, on the phone too.
  it.each([
    [true, true, true],
    [false, true, false],
    [false, false, true],
  ])('remembered %s, remembering required %s: kept %s', async (isRemembered, isRequired, isKept) => {
    signIn(isRemembered);
    await restart();
    const auth = TestBed.inject(NativeCloudAuth);
    auth.setRememberMeRequired(isRequired);
    expect([await auth.loadAndValidateToken(), auth.hasToken()]).toEqual([isKept, isKept]);
    await restart();
    expect(tokenKeys().length > 0).toBe(isKept);
  });
});

describe('NgHarlundDomainManager', () => {
  it('keeps the chosen cloud over a restart and uses the default without a choice', async () => {
    const domains = TestBed.inject(NgHarlundDomainManager);
    expect(await domains.load(HarlundDomain.DEV)).toBe(HarlundDomain.DEV);
    // Only the domain counts: with the path added here, the restarted manager still reports plain
    // QA.
    domains.baseUrl = `${HarlundDomain.QA}/some/path`;
    await domains.save();
    await restart();
    // Sets the current address to PROD, so that QA can only come from what save() has stored.
    CloudApiSettings.setBaseURL(HarlundDomain.PROD);
    const restarted = TestBed.inject(NgHarlundDomainManager);
    await restarted.load(HarlundDomain.PROD);
    expect([restarted.baseUrl, restarted.isSelected(HarlundDomainType.QA)]).toEqual([HarlundDomain.QA, true]);
  });
});
