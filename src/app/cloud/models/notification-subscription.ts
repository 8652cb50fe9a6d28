/** One phone that gets a person's push messages. */
export interface NotificationSubscription {
  id?: number;
  protocol: string;
  appId: string;
  deviceId: string;
  appBundleId: string;
  deviceType: string;
  deviceToken: string | null;
}
