import { inject, Injectable, signal } from '@angular/core';
import { AppPlatform } from '../../core/platform/app-platform';
import { BIOMETRIC_SENSOR } from '../../core/platform/plugins/biometric-sensor';
import { SecureStorageService } from '../../core/storage/secure-storage.service';
import { AsyncQueue } from '../../core/util/async';
import { rejectWith, tagError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { emailPattern } from '../../core/util/text';
import { isPopulatedString, optString } from '../../core/util/values';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { BiometricType, isBiometricTypeSupported } from '../models/biometrics';

const logger = getLoggerForName('BiometricLoginService');

export enum BiometricLoginError {
  /** The prompt failed or was cancelled; its own failure is the inner `error`. */
  FAIO_ERROR = 'FAIO_ERROR',
  CREDENTIALS_ERROR = 'CREDENTIALS_ERROR',
}

/**
 * Signs a person in by fingerprint or face: keeps the credentials of one password login encrypted on this device and
 * repeats them to the cloud after each successful prompt.
 */
@Injectable({ providedIn: 'root' })
export class BiometricLoginService {
  private readonly account = inject(AccountManagerService);
  private readonly sensor = inject(BIOMETRIC_SENSOR);

  private readonly storage = inject(SecureStorageService).serializationContext.createSubContext('biometrics$');
  private readonly emailEntry = this.storage.createEntry('userEmail$').createTransform<string>();
  private readonly passwordEntry = this.storage.createEntry('userPassword$').createTransform<string>();
  private readonly enabledEntry = this.storage.createEntry('hasRegisteredBiometrics$').createTransform<boolean>();
  private readonly hasSeenInfoEntry = this.storage.createEntry('hasSeenInfoModal$').createTransform<boolean>();
  private readonly entries = [this.emailEntry, this.passwordEntry, this.enabledEntry, this.hasSeenInfoEntry];
  /** A second trial would take the first one's entries for the person's own. */
  private readonly trials = new AsyncQueue();

  private readonly type = signal(BiometricType.NONE);
  private readonly isActive = signal(false);
  private readonly isWanted = signal(false);
  private readonly isVerified = signal(false);
  private readonly isLoaded = signal(false);
  private readonly wasAutoPrompted = signal(false);

  // What the phone can do

  get biometricType(): BiometricType {
    return this.type();
  }

  get deviceCanDoBiometrics(): boolean {
    return isBiometricTypeSupported(this.biometricType);
  }

  get isBiometricTypeFaceId(): boolean {
    return this.biometricType === BiometricType.FACE;
  }

  // What is stored

  get cachedValuesLoaded(): boolean {
    return this.isLoaded();
  }

  get userEmail(): string {
    return optString(this.emailEntry.value) || this.account.storedUserEmail;
  }

  get userPassword(): string {
    return optString(this.passwordEntry.value);
  }

  get userHasSeenInfoModal(): boolean {
    return !!this.hasSeenInfoEntry.value;
  }

  get biometricsEnabled(): boolean {
    return !!this.enabledEntry.value;
  }

  /** For the person who is typing their address right now. */
  get hasStoredCredentials(): boolean {
    const email = this.userEmail;
    return (
      emailPattern().test(email) &&
      email === this.account.loginCredentials.email &&
      isPopulatedString(this.userPassword)
    );
  }

  get userHasRegisteredBiometrics(): boolean {
    return this.biometricsEnabled && this.hasStoredCredentials;
  }

  // The present attempt to sign in

  /** The next login goes by fingerprint or face. */
  get isBiometricsActive(): boolean {
    return this.isActive();
  }

  set isBiometricsActive(isActive: boolean) {
    this.isActive.set(isActive);
  }

  get userWantsBiometrics(): boolean {
    return this.isWanted();
  }

  set userWantsBiometrics(isWanted: boolean) {
    this.isWanted.set(isWanted);
    this.isActive.set(isWanted);
  }

  /** The login page asks by itself only once a run. */
  get userHasAlreadyBeenAutoPrompted(): boolean {
    return this.wasAutoPrompted();
  }

  set userHasAlreadyBeenAutoPrompted(wasPrompted: boolean) {
    this.wasAutoPrompted.set(wasPrompted);
  }

  get shouldInitializeWithBiometrics(): boolean {
    return this.deviceCanDoBiometrics && this.userHasRegisteredBiometrics && !this.userHasAlreadyBeenAutoPrompted;
  }

  get shouldShowFirstTimeSetupModal(): boolean {
    return this.deviceCanDoBiometrics && !this.isBiometricsActive && !this.userHasSeenInfoModal;
  }

  resetSetupState(): void {
    logger.warn('resetSetupState()');
    this.isVerified.set(false);
    this.userWantsBiometrics = false;
  }

  async load(): Promise<void> {
    for (const entry of this.entries) await entry.load();
    this.type.set(await this.loadPrimaryBiometricType());
    this.isVerified.set(false);
    this.isActive.set(false);
    this.isLoaded.set(true);
    if (this.deviceCanDoBiometrics || !this.enabledEntry.value) return;
    logger.warn('device cannot do biometrics - forcing enabled state to false');
    await this.setBiometricsEnabled(false);
  }

  async attemptLoginWithBiometrics(): Promise<void> {
    if (!this.deviceCanDoBiometrics) {
      logger.warn('device cannot do biometrics, skipping');
      return;
    }
    await (this.userHasRegisteredBiometrics ? this.loginWithStoredCredentials() : this.loginForFirstTime());
  }

  async verifyWithBiometrics(): Promise<true> {
    logger.info('verifyWithBiometrics()');
    try {
      await this.sensor.prompt({
        title: 'My Harlund 3.0 Biometric Sign In',
        allowPasscodeFallback: false,
        confirmationRequired: false,
      });
      this.isVerified.set(true);
      return true;
    } catch (error) {
      logger.warn('verifyWithBiometrics() caught error: ', error);
      this.isVerified.set(false);
      throw error;
    }
  }

  async registerBiometrics(email: string, password: string): Promise<void> {
    await this.emailEntry.save(email);
    await this.passwordEntry.save(password);
    await this.setBiometricsEnabled(true);
    await this.setUserHasSeenInfoModal(true);
  }

  /** After a change of the password, here or elsewhere. Otherwise the finger would send the former one for good. */
  async renewPassword(password: string): Promise<void> {
    // Whoever was still signed in at the start has seen no login page, which loads what is stored.
    if (!this.cachedValuesLoaded) await this.load();
    if (this.userHasRegisteredBiometrics && password !== this.userPassword) await this.passwordEntry.save(password);
  }

  setBiometricsEnabled(isEnabled: boolean): Promise<void> {
    return this.saveFlag(this.enabledEntry, isEnabled);
  }

  setUserHasSeenInfoModal(hasSeen: boolean): Promise<void> {
    return this.saveFlag(this.hasSeenInfoEntry, hasSeen);
  }

  /** For trying out the storage: whatever the trial writes, and however it ends, the entries are as before. */
  restoreEntriesAfter(trial: () => Promise<void>): Promise<void> {
    return this.trials.add(async () => {
      const texts: string[] = await Promise.all(this.entries.map(({ key }) => this.storage.getItem(key)));
      try {
        await trial();
      } finally {
        await Promise.all(
          this.entries.map(async (entry, index) => {
            await (texts[index] ? this.storage.setItem(entry.key, texts[index]) : this.storage.remove(entry.key));
            await entry.load();
          }),
        );
      }
    });
  }

  private async saveFlag(entry: typeof this.enabledEntry, value: boolean): Promise<void> {
    if (this.cachedValuesLoaded) await entry.save(!!value);
    else logger.warn('cache values not loaded, skipping save call');
  }

  private async loginWithStoredCredentials(): Promise<void> {
    await rejectWith(this.verifyWithBiometrics(), BiometricLoginError.FAIO_ERROR);
    if (!this.hasStoredCredentials) throw this.credentialsError();
    await this.account.loginWithCredentials(this.userEmail, this.userPassword);
  }

  private async loginForFirstTime(): Promise<void> {
    if (!this.account.hasEmailAndPassword) throw this.credentialsError();
    // The fields can change while the prompt is open.
    const { email, password } = this.account.loginCredentials;
    await rejectWith(this.verifyWithBiometrics(), BiometricLoginError.FAIO_ERROR);
    await this.account.loginWithCredentials(email, password);
    await this.registerBiometrics(email, password);
  }

  private credentialsError(): Error {
    return tagError('credentials are missing or belong to another address', BiometricLoginError.CREDENTIALS_ERROR);
  }

  private async loadPrimaryBiometricType(): Promise<BiometricType> {
    let type = BiometricType.NONE;
    if (AppPlatform.isNativeShell) {
      try {
        type = (await this.sensor.availability()).type as BiometricType;
      } catch (error) {
        logger.warn('caught error while trying to load biometric type! -> ', error);
      }
    } else {
      logger.warn('no biometrics outside the phone app');
    }
    logger.info('loadPrimaryBiometricType() result = ', type);
    return type;
  }
}
