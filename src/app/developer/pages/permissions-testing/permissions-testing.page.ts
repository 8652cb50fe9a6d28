import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { DialogService, plainButton } from '../../../core/overlays/dialog.service';
import { PermissionsPrimingService } from '../../../core/permissions/permissions-priming.service';
import { getLoggerForName } from '../../../core/util/logging';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';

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
  private readonly dialogs = inject(DialogService);

  protected readonly checks = checks;

  protected async performPermissionsOperations({ name, require, explain }: (typeof checks)[number]): Promise<void> {
    if (await this.permissions[require]()) {
      logger.debug(`${name} request granted!`);
      const subHeader = { literal: `App has access to ${name} services!` };
      await this.dialogs.tell({
        header: { literal: 'Success!' },
        subHeader,
        buttons: [plainButton({ literal: 'OK' })],
      });
    } else {
      logger.debug(`${name} request denied`);
      await this.permissions[explain]();
    }
  }
}
