/** The step of a voice dimmer's login at Amazon that failed. */
export enum LoginWithAmazonErrorCode {
  DEVICE_ATTRIBUTE_LOAD = 'DV_LWA_ERR_DEVICE_ATTRIBUTE_LOAD',
  LWA_AUTH = 'DV_LWA_ERR_LWA_AUTH',
  DEVICE_TOKEN_SET = 'DV_LWA_ERR_DEVICE_TOKEN_SET',
  DEVICE_TOKEN_LOAD = 'DV_LWA_ERR_DEVICE_TOKEN_LOAD',
  DEEPLINKS_ENABLE_FAILURE = 'DEEPLINKS_ENABLE_FAILURE',
  DEEPLINKS_DISABLE_FAILURE = 'DEEPLINKS_DISABLE_FAILURE',
}

/** A voice dimmer's Amazon attributes, as it reports them. */
export interface VoiceServiceAuthorizationRequest {
  productId: string;
  deviceSerialNumber: string;
  codeChallenge: string;
}

export interface VoiceServiceAuthorization {
  clientId: string;
  authorizationCode: string;
  redirectUri: string;
  /** The same as `redirectUri`. */
  redirectURI: string;
}
