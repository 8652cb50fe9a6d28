import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackButtonComponent } from '../../../ui/navigation/custom-back-button.component';
import { BiometricLoginService } from '../../services/biometric-login.service';

const logger = getLoggerForName('DashboardPage');

/** The settings of the signed-in person. */
@Component({
  selector: 'app-dashboard',
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <app-custom-back-button fallbackRouterLink="/landing-tabs/devices" />
        </ion-buttons>
        <ion-title>{{ 'SETTINGS' | translate }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <ion-list class="app-web">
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
  styles: `
    ion-label {
      font: var(--app-type-row);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomBackButtonComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    IonTitle,
    IonToolbar,
    RouterLink,
    TranslatePipe,
  ],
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

  ionViewWillEnter(): void {
    this.initialize().catch((error) => logger.fatal('initialize() FATAL: ', error));
  }

  private async initialize(): Promise<void> {
    await this.session.waitForBootstrap();
    await this.biometrics.load();
  }
}
