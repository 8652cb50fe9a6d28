/*
 * Holds the address of the cloud in use and passes each change on to the domain manager and the
 * real-time socket. At start-up loadStoredCloudUrl() settles it: a web build's own target goes
 * first, then the stored choice, then that of the former generation, then the default. Changes
 * made here go through the currentBaseUrl setter, and only saveBaseUrl() also stores them. Cloud
 * type, host names and API address are worked out from the domain manager on each read, so they
 * follow the address without being updated. Two dialogs in a row let a person switch by hand.
 */
import { inject, Injectable } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { AlertController } from '@ionic/angular/alert-controller';
import { buildEnvironment, buildSettings } from '../../../environments/build';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { presentOnce, showAlertForResult } from '../../core/overlays/alerts';
import { CloudLocalStorage } from '../../core/storage/cloud-local-storage';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { AlertButtonRole } from '../../core/util/alert-button-role';
import { HarlundDomainType, HarlundDomainUtility } from '../../core/util/domains';
import { getLoggerForName } from '../../core/util/logging';
import { HardbRealTime } from '../real-time/hardb-real-time';
import { NgHarlundDomainManager } from './harlund-domain-manager';

const logger = getLoggerForName('BaseUrlManagerService');

/** How a device is told which cloud to join. */
export enum DirectJsonApiConnectionType {
  dev = 'dev',
  qa = 'qa',
  prod = 'prod',
}

/** Decides which of the maker's clouds the app talks to. A change leaves the person signed in. */
@Injectable({ providedIn: 'root' })
export class BaseUrlManagerService {
  static readonly legacyPelionCloudStorageKey = 'Pelion/Local/cloud_api';
  /**
   * The former choice is read through CloudLocalStorage, but this flag is kept through
   * NativeStorageService.
   */
  static readonly legacyPelionCloudMigrationStorageKey = 'didMigrateUserToV3CloudStorage';

  private readonly alertController = inject(AlertController);
  private readonly storage = inject(NativeStorageService);
  private readonly localStorage = inject(CloudLocalStorage);
  private readonly domainManager = inject(NgHarlundDomainManager);

  /** Whether this web build belongs to one cloud. */
  static isConfiguredForWebappDomain(): boolean {
    return buildEnvironment.webapp && !!buildEnvironment.web_target;
  }

  static getDefaultCloudDomain(): string {
    // An empty target gives PROD. A build that has a target but isn't a web app gets that target
    // here too, though there a stored choice goes first.
    const type = (buildEnvironment.web_target || HarlundDomainType.PROD) as HarlundDomainType;
    return HarlundDomainUtility.getDomainFromType(type);
  }

  get currentBaseUrl(): string {
    return this.domainManager.baseUrl;
  }

  /** Lasts until the next start, unless it is saved. */
  set currentBaseUrl(url: string) {
    logger.info('set currentBaseUrl = ', url);
    this.domainManager.baseUrl = url;
    // This must come second: getPath() takes no argument, so it can only give the new address once
    // the domain manager has it.
    HardbRealTime.setSocketURL(`${CloudApiSettings.getPath()}/socket`);
  }

  get currentBaseUrlApiServer(): string {
    // Only a port at the very end counts: an address ending in :8100 keeps it, one without a port
    // gets :443.
    return `${this.currentBaseUrl}${/:\d+$/.test(this.currentBaseUrl) ? '' : ':443'}/api`;
  }

  get selectedCloudType(): HarlundDomainType {
    return this.domainManager.baseUrlType;
  }

  get hasProdSelected(): boolean {
    return this.selectedCloudType === HarlundDomainType.PROD;
  }

  get hasDevSelected(): boolean {
    return this.selectedCloudType === HarlundDomainType.DEV;
  }

  get hcsHostName(): string {
    return buildSettings.cloudHostNames[this.selectedCloudType];
  }

  get deeplinkHostName(): string {
    return buildSettings.deeplinkHostNames[this.selectedCloudType];
  }

  async saveBaseUrl(url: string): Promise<void> {
    // save() takes no address, so the domain manager must hold the new one before it is called.
    this.currentBaseUrl = url;
    await this.domainManager.save();
  }

  selectProd(): Promise<void> {
    return this.saveBaseUrl(HarlundDomainUtility.getDomainFromType(HarlundDomainType.PROD));
  }

  async loadStoredCloudUrl(): Promise<string> {
    const stored = await this.storage.getItemOrDefault(NgHarlundDomainManager.storageKey, '');
    // The former choice is looked up only when nothing is stored; otherwise the old key and the
    // flag stay untouched.
    return this.setCurrentBaseUrlByEnvironmentConfig(stored || (await this.attemptLegacyCloudUrlStorageMigration()));
  }

  setCurrentBaseUrlByEnvironmentConfig(storedUrl: string): string {
    const isStoredUrlUsed = storedUrl && !BaseUrlManagerService.isConfiguredForWebappDomain();
    this.currentBaseUrl = isStoredUrlUsed ? storedUrl : BaseUrlManagerService.getDefaultCloudDomain();
    return this.currentBaseUrl;
  }

  /** The choice of the app's former generation; given once, at the first start. */
  async attemptLegacyCloudUrlStorageMigration(): Promise<string> {
    const { legacyPelionCloudStorageKey: key, legacyPelionCloudMigrationStorageKey: flagKey } = BaseUrlManagerService;
    if (await this.storage.getItemOrDefault(flagKey, false)) {
      logger.info('user already migrated from v2 cloud url storage, skipping');
      return '';
    }
    const url = this.localStorage.getText(key);
    // Set even when no former choice was found, so one that turns up later is ignored.
    this.storage.set(flagKey, true);
    if (url !== null) this.localStorage.remove(key);
    return url ?? '';
  }

  /** Lets testers who know the access code choose another cloud. */
  async changeCloudWithAuthentication(): Promise<'skipped' | void> {
    const code = await this.prompt<{ authCode?: string }>('Switch Cloud', 'Confirm Code', [
      { name: 'authCode', type: 'password', placeholder: 'Enter Auth Code' },
    ]);
    if (!code) return 'skipped';
    // Only the entry is lower-cased, so the configured code has to be in lower case to match.
    // Blanks are not trimmed, and a missing entry counts as an empty one.
    if (String(code.values?.authCode ?? '').toLowerCase() !== buildSettings.cloudSwitchAccessCode) {
      const header = 'Cloud Change Failed';
      await presentOnce(this.alertController, { header, subHeader: 'invalid passphrase', buttons: ['OK'] });
      // Gives undefined and not 'skipped', which tells the caller that a dialog was cancelled.
      return;
    }

    const clouds = HarlundDomainUtility.getOptionList(!buildEnvironment.production);
    const choice = await this.prompt<string>(
      'Select Cloud',
      'Switch Cloud',
      clouds.map(({ type, domain }) => ({
        type: 'radio',
        label: type,
        value: domain,
        checked: this.currentBaseUrl.includes(domain),
      })),
    );
    // The value of a radio button is its domain, which is saved as it is and so outlasts the next
    // start.
    return choice ? this.saveBaseUrl(choice.values ?? '') : 'skipped';
  }

  /** The dialog's values when it was confirmed. */
  private async prompt<Values>(
    header: string,
    confirmText: string,
    inputs: AlertOptions['inputs'],
  ): Promise<{ values?: Values } | undefined> {
    const { cancelled, result } = await showAlertForResult<object | undefined>(this.alertController, {
      header,
      inputs,
      buttons: [
        { text: 'Cancel', role: AlertButtonRole.CANCEL },
        { text: confirmText, role: AlertButtonRole.CONFIRM },
      ],
      keyboardClose: true,
      backdropDismiss: false,
    });
    // A confirmation without data becomes an empty object, so that undefined can only mean
    // cancelled.
    if (!cancelled) return result ?? {};
    logger.info('prompt cancelled');
    return undefined;
  }
}
