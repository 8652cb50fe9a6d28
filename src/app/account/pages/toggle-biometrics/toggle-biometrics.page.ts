import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackButtonComponent } from '../../../ui/navigation/custom-back-button.component';
import { biometricTypeDisplayName } from '../../models/biometrics';
import { BiometricLoginService } from '../../services/biometric-login.service';

const logger = getLoggerForName('ToggleBiometricsPage');

@Component({
  selector: 'app-toggle-biometrics',
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <app-custom-back-button fallbackRouterLink="/global-settings" />
        </ion-buttons>
        <ion-title>{{ name().biometricType }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <main>
        <ion-toggle
          justify="space-between"
          [checked]="biometrics.biometricsEnabled"
          (ionChange)="enable($event.detail.checked)"
        >
          {{ 'USE' | translate }} {{ name().biometricType }}
        </ion-toggle>
        <p>{{ 'BIOMETRICS_DESCRIPTION_CONTENT.DESCRIPTION_1' | translate: name() }}</p>
        <p>{{ 'BIOMETRICS_DESCRIPTION_CONTENT.DESCRIPTION_2' | translate: name() }}</p>
        <p>{{ 'BIOMETRICS_DESCRIPTION_CONTENT.TURN_OFF_FROM_HERE' | translate: name() }}</p>
        @if (biometrics.isBiometricTypeFaceId) {
          <p>{{ 'BIOMETRICS_DESCRIPTION_CONTENT.FACE_ID_TRADEMARK' | translate }}</p>
        }
      </main>
    </ion-content>
  `,
  styleUrl: '../../account-form.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomBackButtonComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToggle,
    IonToolbar,
    TranslatePipe,
  ],
})
export class ToggleBiometricsPage {
  private readonly session = inject(AppSessionService);

  protected readonly biometrics = inject(BiometricLoginService);
  protected readonly name = computed(() => ({
    biometricType: biometricTypeDisplayName(this.biometrics.biometricType),
  }));

  ionViewWillEnter(): void {
    this.initialize().catch((error) => logger.fatal('initialize() FATAL: ', error));
  }

  protected enable(isEnabled: boolean): void {
    this.biometrics
      .setBiometricsEnabled(isEnabled)
      .catch((error) => logger.error('setBiometricsEnabled() error: ', error));
  }

  private async initialize(): Promise<void> {
    await this.session.waitForBootstrap();
    await this.biometrics.load();
  }
}
