/*
 * Lists the settings pages as rows that lead to routes under /global-settings. The rows come from
 * a fixed array, and the template leaves out those that need biometrics while the service reports
 * none on the device. Each time the page is entered, the biometric state is loaded again, after
 * the session's start has finished.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { AppSessionService } from '../../../session/app-session.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { BiometricLoginService } from '../../services/biometric-login.service';

const logger = getLoggerForName('DashboardPage');

/** The settings of the signed-in person. */
@Component({
  selector: 'app-dashboard',
  template: `
    <ion-header backRoute="/landing-tabs/devices" [heading]="'SETTINGS' | translate" />
    <ion-content>
      <ion-list class="app-rows">
        @for (entry of entries; track entry.route) {
          @if (!entry.needsBiometrics || biometrics.deviceCanDoBiometrics) {
            <ion-item button detail [routerLink]="['/global-settings', entry.route]">
              <ion-icon slot="start" aria-hidden="true" [name]="entry.icon" />
              <ion-label>{{ entry.title | translate }}</ion-label>
            </ion-item>
          }
        }
      </ion-list>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, IonItem, IonLabel, IonList, PageHeaderComponent, RouterLink, TranslatePipe],
})
export class DashboardPage {
  private readonly session = inject(AppSessionService);

  protected readonly biometrics = inject(BiometricLoginService);
  protected readonly entries = [
    { route: 'edit-my-account', title: 'MY_ACCOUNT', icon: 'contact' },
    { route: 'change-my-password', title: 'PASSWORD', icon: 'lock-closed' },
    {
      route: 'toggle-biometrics',
      title: 'BIOMETRICS_DESCRIPTION_CONTENT.SELF_TITLE',
      icon: 'fingerprint',
      needsBiometrics: true,
    },
  ];

  /**
   * Ionic can keep a page alive while others lie over it, so this hook, unlike a constructor, also
   * runs on the way back.
   */
  ionViewWillEnter(): void {
    // The hook is not awaited, so a failure has to be caught here or it would end as an unhandled
    // rejection.
    this.initialize().catch((error) => logger.fatal('initialize() FATAL: ', error));
  }

  private async initialize(): Promise<void> {
    await this.session.waitForBootstrap();
    await this.biometrics.load();
  }
}
