import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

/** What a device needs to get its own token from Amazon. Phones differ in how they spell the address. */
export interface AvsAuthorization {
  clientId: string;
  authorizationCode: string;
  redirectUri?: string;
  redirectURI?: string;
}

export interface AvsDevice {
  productID: string;
  deviceSerialNumber: string;
  codeChallenge: string;
}

interface LoginWithAmazonPlugin {
  authorize(options: object): Promise<unknown>;
  authorizeAVS(options: AvsDevice): Promise<AvsAuthorization>;
  getToken(options: object): Promise<unknown>;
  getUserProfile(): Promise<unknown>;
  signOut(): Promise<unknown>;
  isDeeplinkCaptureEnabled(): Promise<{ enabled: boolean }>;
  setDeeplinkCaptureEnabled(options: { enabled: boolean }): Promise<void>;
}

const plugin = registerPlugin<LoginWithAmazonPlugin>('LoginWithAmazon');

/** Amazon's sign-in on the phone. Every call fails where there is no such plugin. */
@Injectable({ providedIn: 'root' })
export class LoginWithAmazon {
  readonly authorize = (options: object) => plugin.authorize(options);
  /** Asks the person to let a device use the Alexa voice service. */
  readonly authorizeAVS = (device: AvsDevice) => plugin.authorizeAVS(device);
  readonly getToken = (options: object) => plugin.getToken(options);
  readonly getUserProfile = () => plugin.getUserProfile();
  readonly signOut = () => plugin.signOut();
  readonly isDeeplinkCaptureEnabled = async () => (await plugin.isDeeplinkCaptureEnabled()).enabled;
  /** While it is on, Amazon's library gets the links that open the app: an authorization comes back as one. */
  readonly setDeeplinkCaptureEnabled = (enabled: boolean) => plugin.setDeeplinkCaptureEnabled({ enabled });
}
