import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { PermissionsPrimingService } from '../../../core/permissions/permissions-priming.service';
import { getLoggerForName } from '../../../core/util/logging';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { presentAlert } from '../../../core/overlays/alerts';

const logger = getLoggerForName('PermissionsTestingPage');

const checks = [
  { name: 'location', require: 'requireLocationServices', explain: 'showDynamicLocationStatusErrorDialog' },
  { name: 'bluetooth', require: 'requireBluetoothServices', explain: 'showDynamicBluetoothStatusErrorDialog' },
  { name: 'camera', require: 'requireCameraServices', explain: 'showDynamicCameraStatusErrorDialog' },
  // The local network has no dialog of its own.
  { name: 'localNetwork', require: 'requireLocalNetworkServices', explain: 'showDynamicLocationStatusErrorDialog' },
] as const;

/** Asks for each permission the way a feature does. */
@Component({
  selector: 'app-permissions-testing',
  template: `
    <ion-header heading="Permissions Testing" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        @for (check of checks; track check.name) {
          <ion-button expand="block" color="app-devtool" (click)="performPermissionsOperations(check)">
            {{ check.require }}
          </ion-button>
        }
      </div>
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonContent, PageHeaderComponent],
})
export class PermissionsTestingPage {
  private readonly permissions = inject(PermissionsPrimingService);
  private readonly alerts = inject(AlertController);

  protected readonly checks = checks;

  protected async performPermissionsOperations({ name, require, explain }: (typeof checks)[number]): Promise<void> {
    if (await this.permissions[require]()) {
      logger.debug(`${name} request granted!`);
      const subHeader = `App has access to ${name} services!`;
      await presentAlert(this.alerts, { header: 'Success!', subHeader, buttons: ['OK'] });
    } else {
      logger.debug(`${name} request denied`);
      await this.permissions[explain]();
    }
  }
}
