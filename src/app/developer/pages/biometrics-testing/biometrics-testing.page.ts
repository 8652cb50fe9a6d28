/*
 * Shows what the biometric sign-in service holds and lets a developer exercise the sensor prompt
 * and the stored entries. Entering the page loads the entries and asks the sensor what it offers.
 * The two storage checks write sample entries, load them again and log them, all inside
 * restoreEntriesAfter(), which puts the person's own entries back. The screen reads from readBack
 * when a check has filled it and from the live service otherwise, so a check's result stays
 * visible after the restore. Entering the page again clears that result.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { BiometricLoginService } from '../../../account/services/biometric-login.service';
import { BIOMETRIC_SENSOR } from '../../../core/platform/plugins/biometric-sensor';
import { getLoggerForName } from '../../../core/util/logging';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';

const logger = getLoggerForName('BiometricsTestingPage');

/** Of nobody: they only travel through the storage and back. */
const firstSample = { email: 'first@example.com', password: 'firstTry1!', hasSeenInfo: false };
/**
 * Differs from the first sample in each field that is reported: another address, a password of 9
 * characters instead of 10, and the flag true instead of false. Since only the password's length
 * is logged, equal lengths would hide a password that was not replaced.
 */
const secondSample = { email: 'second@example.com', password: 'nextTry2?', hasSeenInfo: true };

interface CacheState {
  userEmail: string;
  /**
   * Only the length leaves the service for the screen and the log, never the password itself.
   */
  passwordLength: number;
  isRegistered: boolean;
  /**
   * Filled from userHasSeenInfoModal, so true means that the info modal was seen.
   */
  hasDeclined: boolean;
}

/** Tries the phone's biometric prompt and the storage behind the biometric sign-in, which it leaves as it was. */
@Component({
  selector: 'app-biometrics-testing',
  template: `
    <ion-header heading="biometrics-testing" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page centred">
        <ion-button expand="block" color="app-devtool" (click)="triggerBiometricVerification()">
          Trigger Biometrics Verification
        </ion-button>
        @let state = readBack() ?? cacheState;
        <p>User Email: {{ state.userEmail }}</p>
        <p>User password length: {{ state.passwordLength }}</p>
        <p>Are biometrics available: {{ biometricsAvailable() }}</p>
        <p>Has user registered? {{ state.isRegistered }}</p>
        <p>Has user declined biometrics? {{ state.hasDeclined }}</p>
        <ion-button expand="block" color="app-devtool" (click)="confirmBasicCacheStorageWorking()">
          Confirm basic cache storage is working (in console)
        </ion-button>
        <ion-button expand="block" color="app-devtool" (click)="confirmCacheStorageChangesWorking()">
          Confirm cache storage changes are working (in console)
        </ion-button>
      </div>
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonContent, PageHeaderComponent],
})
export class BiometricsTestingPage {
  private readonly biometrics = inject(BiometricLoginService);
  /**
   * Used directly for the prompt and the availability question, so a test prompt does not pass
   * through the sign-in service.
   */
  private readonly sensor = inject(BIOMETRIC_SENSOR);

  /**
   * False until the sensor has answered, and left at its last value when the question fails.
   */
  protected readonly biometricsAvailable = signal(false);
  /** What the last check found before the person's own entries were put back. */
  protected readonly readBack = signal<CacheState | undefined>(undefined);

  /**
   * Reads the service anew on each access, so the result is a picture of that moment. Code that
   * needs the values later must keep the returned object, as check() does. An empty password gives
   * a length of 0.
   */
  protected get cacheState(): CacheState {
    return {
      userEmail: this.biometrics.userEmail,
      passwordLength: this.biometrics.userPassword.length,
      isRegistered: this.biometrics.userHasRegisteredBiometrics,
      hasDeclined: this.biometrics.userHasSeenInfoModal,
    };
  }

  /**
   * Ionic calls this each time the page comes into view, also when it was kept in the navigation
   * stack and its constructor does not run again. An old check result is dropped first, so the
   * screen falls back to the live entries.
   */
  async ionViewWillEnter(): Promise<void> {
    this.readBack.set(undefined);
    try {
      await this.biometrics.load();
      const { type } = await this.sensor.availability();
      logger.debug('log: heres whats available', type);
      // A falsy type, such as undefined or 0, counts as not available.
      this.biometricsAvailable.set(!!type);
    } catch (error) {
      // Ends the failure here, whether it came from load() or from the sensor. When load() fails
      // the sensor is not asked at all.
      logger.fatal('initialize() FATAL: ', error);
    }
  }

  protected async triggerBiometricVerification(): Promise<void> {
    try {
      // The resolved value is not looked at: getting past this await is the success, and a
      // rejection is the failure, which is logged and goes no further.
      await this.sensor.prompt({
        title: 'MY HARLUND 3.0 Biometric Authentication',
        subtitle: 'Capacitor Biometric Auth',
        description: 'Please authenticate',
        allowPasscodeFallback: true,
        confirmationRequired: true,
      });
      logger.debug('result of verification:', 'verified');
    } catch (error) {
      logger.debug('biometric verification error:', error);
    }
  }

  protected confirmBasicCacheStorageWorking(): Promise<void> {
    return this.check(async () => {
      await this.setStorageInfo(firstSample);
      this.dumpState('log:======results before loading:');
      await this.biometrics.load();
      this.dumpState(':======results after loading:');
    });
  }

  /**
   * Writes the second sample over the first with nothing cleared in between, so it tests replacing
   * entries, not only creating them. Between the two logged results the length should go from 10
   * to 9 and the info modal flag from false to true.
   */
  protected confirmCacheStorageChangesWorking(): Promise<void> {
    return this.check(async () => {
      await this.setStorageInfo(firstSample);
      await this.biometrics.load();
      this.logResults('results after initial setting:');
      await this.setStorageInfo(secondSample);
      await this.biometrics.load();
      this.logResults('results after changing props:');
    });
  }

  /**
   * Runs the steps of a check and keeps what they left behind. The picture is taken inside the
   * callback because the person's entries return once it is over. When a step throws, readBack is
   * not set and the error passes on to restoreEntriesAfter().
   */
  private check(steps: () => Promise<void>): Promise<void> {
    return this.biometrics.restoreEntriesAfter(async () => {
      // Without this await the picture would be taken before the samples were written and loaded.
      await steps();
      this.readBack.set(this.cacheState);
    });
  }

  /**
   * The parameter's type comes from the first sample, whose fields widen to string and boolean, so
   * the second sample fits too. The flag is written last and so ends at the sample's value even if
   * registering touches it.
   */
  private async setStorageInfo(sample: typeof firstSample): Promise<void> {
    await this.biometrics.registerBiometrics(sample.email, sample.password);
    await this.biometrics.setUserHasSeenInfoModal(sample.hasSeenInfo);
  }

  private logResults(text: string): void {
    this.dumpState(`log: //====== ${text}=======//`);
  }

  private dumpState(header: string): void {
    // Read once, so the four logged values belong to the same moment.
    const { isRegistered, passwordLength, hasDeclined, userEmail } = this.cacheState;
    logger.debug(header);
    logger.debug('log: registered?', isRegistered);
    logger.debug('log: fake password?', passwordLength);
    logger.debug('log: has seen info modal?', hasDeclined);
    logger.debug('log: user email?', userEmail);
  }
}
