/*
 * Starts a small Angular application that holds the session services and one line of text for each
 * device. The page puts itself on the window object, from where a test calls signIn() and then
 * reads devices() or the drawn lines. Signing in has to come first, since it loads the switches
 * and opens their live records.
 */
import '@angular/compiler'; // this page is built without the application's compiler
import { provideHttpClient } from '@angular/common/http';
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  provideBrowserGlobalErrorListeners,
  provideZonelessChangeDetection,
} from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { AccountManagerService } from '../app/session/account-manager.service';
import { AppSessionService } from '../app/session/app-session.service';
import { BaseUrlManagerService } from '../app/session/base-url-manager.service';
import { ConnectionManagerService } from '../app/session/connection-manager.service';
import { HardbRealTime } from '../app/session/real-time/hardb-real-time';

/** The session alone, with a plain line for each device. Journeys of the live connection run in it. */
@Component({
  selector: 'session-page',
  template: `@for (device of session.iotSwitches.values(); track device.id) {
    <p [id]="'device-' + device.id">{{ device.name }}: {{ device.power }} {{ device.brightness }}</p>
  }`,
  styles: 'p { contain: strict; height: 1.2em; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class SessionPage {
  /**
   * Not private, because the template reads it.
   */
  readonly session = inject(AppSessionService);
  private readonly account = inject(AccountManagerService);
  private readonly baseUrl = inject(BaseUrlManagerService);
  private readonly connection = inject(ConnectionManagerService);
  private readonly realTime = inject(HardbRealTime);

  constructor() {
    // The handle for scripts outside Angular: window.sessionPage.
    Object.assign(window, { sessionPage: this });
  }

  /** Starts as the app does, and watches every device as its cards do. */
  async signIn(email: string, password: string): Promise<void> {
    // Set before the connection is initialized, so that the later steps find the address of the
    // server that served this page.
    this.baseUrl.currentBaseUrl = location.origin;
    await this.connection.initialize();
    // Each step is awaited and none is caught: a refused login rejects signIn(), and no session or
    // switches are loaded.
    await this.account.loginWithCredentials(email, password);
    await this.session.initialize();
    await this.session.loadIotSwitches();
    const devices = this.realTime.forModelName('IotSwitch');
    // Runs after loading, as the ids come from the loaded switches. A switch that is added later
    // is not opened here.
    this.session.iotSwitches.forEach(({ id }) => devices.forId(id).open(this));
  }

  devices(): object[] {
    // Copies the fields into new objects, so a list taken earlier can be compared with a later
    // one.
    return this.session.iotSwitches.map((device) => ({ ...device }));
  }
}

// Without zones, a change has to be announced to Angular, by a signal for instance, before the
// lines are redrawn.
bootstrapApplication(SessionPage, {
  providers: [
    provideZonelessChangeDetection(),
    provideBrowserGlobalErrorListeners(),
    provideHttpClient(),
    provideIonicAngular(),
    provideTranslateService(),
  ],
});
