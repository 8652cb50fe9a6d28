import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { HarlundDomainType, HarlundDomainUtility } from '../../core/util/domains';
import { getLoggerForName } from '../../core/util/logging';

const logger = getLoggerForName('HarlundDomainManagerBase');

/** Which cloud the app talks to: the base URL of the cloud client, and its stored copy. */
@Injectable({ providedIn: 'root' })
export class NgHarlundDomainManager {
  static readonly debug = logger.toReadOnly();
  static readonly storageKey = 'cloudBaseUrl';

  private readonly storage = inject(NativeStorageService);
  private readonly baseUrlChanges = new Subject<string>();

  readonly onBaseUrlChange = this.baseUrlChanges.asObservable();

  get baseUrl(): string {
    return CloudApiSettings.getPath();
  }

  set baseUrl(url: string) {
    const sanitized = HarlundDomainUtility.sanitizeBaseUrl(url);
    logger.trace(`base url: "${url}" -> "${sanitized}"`);
    CloudApiSettings.setBaseURL(sanitized);
    this.baseUrlChanges.next(sanitized);
  }

  get baseUrlType(): HarlundDomainType {
    return HarlundDomainUtility.getTypeFromDomain(HarlundDomainUtility.toDomain(this.baseUrl));
  }

  isSelected(type: HarlundDomainType): boolean {
    return this.baseUrlType === type;
  }

  async save(): Promise<void> {
    this.storage.set(NgHarlundDomainManager.storageKey, this.baseUrl);
  }

  async load(fallback: string): Promise<string> {
    this.baseUrl = await this.storage.getItemOrDefault(NgHarlundDomainManager.storageKey, fallback);
    return this.baseUrl;
  }
}
