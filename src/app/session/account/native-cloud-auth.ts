import { inject, Injectable } from '@angular/core';
import { CloudAccessToken } from '../../cloud/cloud-access-token';
import { CloudAuth, CloudTokenKeyPrefix } from '../../cloud/cloud-auth';
import { NativeStorageService, useNullDefaultMarker } from '../../core/storage/native-storage.service';
import { getLoggerForName } from '../../core/util/logging';
import { isPopulatedString } from '../../core/util/values';

const logger = getLoggerForName('NativeCloudAuth');

/**
 * Brings the stored sign-in back when the app starts: a phone's storage answers too slowly for the cloud client, which
 * starts without a token there.
 */
@Injectable({ providedIn: 'root' })
export class NativeCloudAuth extends CloudAuth {
  /** The holder that every cloud request reads. */
  private readonly origin = inject(CloudAuth);
  private requireRememberMe = true;

  constructor() {
    super(inject(NativeStorageService));
  }

  getStoragePrefix(): string {
    return CloudTokenKeyPrefix;
  }

  setRememberMeRequired(isRequired: boolean): void {
    this.requireRememberMe = isRequired === true;
  }

  hasToken(): boolean {
    return isPopulatedString(this.origin.getAccessTokenId());
  }

  getSDKTokenStorageKeys(): string[] {
    return Object.keys(new CloudAccessToken()).map((field) => CloudTokenKeyPrefix + field);
  }

  isTokenValid(token?: CloudAccessToken | null): boolean {
    return isPopulatedString(token?.id) && (!this.requireRememberMe || token.rememberMe === true);
  }

  validateTokenCache(): boolean {
    return this.setRestrictedToken(this.origin.getToken());
  }

  async loadAndValidateToken(): Promise<boolean> {
    await this.loadToken();
    return this.validateTokenCache();
  }

  /** What the storage holds in memory now, and nothing that was held before. */
  getNativeToken(): CloudAccessToken {
    this.reload();
    return this.getToken();
  }

  /** Restores the stored token, if there is one, whether or not it was meant to be remembered. */
  async loadToken(): Promise<CloudAccessToken> {
    logger.debug('loadToken()');
    await (this.storage as NativeStorageService).load(this.getSDKTokenStorageKeys(), useNullDefaultMarker);
    const token = this.getNativeToken();
    if (token.id) this.origin.setToken(token);
    else if (this.hasToken()) this.origin.clear();
    return token;
  }

  /** Takes a token that may be kept over restarts. Any other one ends the stored sign-in. */
  setRestrictedToken(token?: CloudAccessToken | null): boolean {
    if (token && this.isTokenValid(token)) {
      logger.info('access token present');
      this.origin.setToken(token);
      return true;
    }
    logger.warn('access token lacks "rememberMe", resetting');
    this.origin.clear();
    return false;
  }
}
