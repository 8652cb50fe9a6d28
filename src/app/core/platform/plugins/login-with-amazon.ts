import { registerPlugin } from '@capacitor/core';

/** What a device needs to get its own token from Amazon. Phones differ in how they spell the address. */
export interface AvsAuthorization {
  clientId: string;
  authorizationCode: string;
  redirectUri?: string;
  redirectURI?: string;
}

export interface LoginWithAmazonPlugin {
  authorize(options: object): Promise<unknown>;
  /** Asks the person to let a device use the Alexa voice service. */
  authorizeAVS(options: {
    productID: string;
    deviceSerialNumber: string;
    codeChallenge: string;
  }): Promise<AvsAuthorization>;
  getToken(options: object): Promise<unknown>;
  getUserProfile(): Promise<unknown>;
  signOut(): Promise<unknown>;
  isDeeplinkCaptureEnabled(): Promise<{ enabled: boolean }>;
  /** While it is on, Amazon's library gets the links that open the app: an authorization comes back as one. */
  setDeeplinkCaptureEnabled(options: { enabled: boolean }): Promise<void>;
}

/** Every call fails where there is no such plugin. */
export const LoginWithAmazon = registerPlugin<LoginWithAmazonPlugin>('LoginWithAmazon');
