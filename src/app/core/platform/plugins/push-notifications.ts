import { Injectable } from '@angular/core';
import { PushNotifications } from '@capacitor/push-notifications';
import { buildSettings } from '../../../../environments/build';

export interface PushListeners {
  registration(token: string): void;
  error(error: unknown): void;
  notification(message: unknown): void;
}

/** The phone's push service. In a build without the maker's push configuration, asking and registering fail. */
@Injectable({ providedIn: 'root' })
export class PushNotificationsPlugin {
  async requestPermission(): Promise<boolean> {
    assertConfigured();
    return (await PushNotifications.requestPermissions()).receive === 'granted';
  }

  async hasPermission(): Promise<boolean> {
    return (await PushNotifications.checkPermissions()).receive === 'granted';
  }

  /** Before `register`, whose answer comes as an event. */
  async listen(listeners: PushListeners): Promise<void> {
    await PushNotifications.addListener('registration', ({ value }) => listeners.registration(value));
    await PushNotifications.addListener('registrationError', ({ error }) => listeners.error(error));
    await PushNotifications.addListener('pushNotificationReceived', (message) => listeners.notification(message));
  }

  async register(): Promise<void> {
    assertConfigured();
    await PushNotifications.register();
  }
}

/** On Android, registering without google-services.json ends the app. */
function assertConfigured(): void {
  if (!buildSettings.isPushConfigured) throw new Error('Push notifications are not configured in this build.');
}
