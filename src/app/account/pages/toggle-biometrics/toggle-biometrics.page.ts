import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { regardless } from '../../../core/util/async';
import { getLoggerForName } from '../../../core/util/logging';
import { AppSessionService } from '../../../session/app-session.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { biometricTypeDisplayName } from '../../models/biometrics';
import { BiometricLoginService } from '../../services/biometric-login.service';

const logger = getLoggerForName('ToggleBiometricsPage');

@Component({
  selector: 'app-toggle-biometrics',
  template: `
    <ion-header backRoute="/global-settings" [heading]="name().biometricType" />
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
  imports: [IonContent, IonToggle, PageHeaderComponent, TranslatePipe],
})
export class ToggleBiometricsPage {
  private readonly session = inject(AppSessionService);
  private readonly translate = injectTranslate();
  private readonly taps = inject(TapFailureService);

  protected readonly biometrics = inject(BiometricLoginService);
  protected readonly name = computed(() => ({
    biometricType: biometricTypeDisplayName(this.biometrics.biometricType, this.translate),
  }));

  ionViewWillEnter(): void {
    this.initialize().catch((error) => logger.fatal('initialize() FATAL: ', error));
  }

  protected enable(isEnabled: boolean): void {
    // After a failure the switch shows what is stored.
    const takeBack = () => void regardless(this.biometrics.load());
    void this.taps.watch(this.biometrics.setBiometricsEnabled(isEnabled), takeBack);
  }

  private async initialize(): Promise<void> {
    await this.session.waitForBootstrap();
    await this.biometrics.load();
  }
}
