import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { getLoggerForName } from '../../../core/util/logging';
import { EnrollmentStartupFlowRouterService } from '../../../enrollment/services/enrollment-startup-flow-router.service';
import { EnergyConsumptionStorageService } from '../../../load-center/services/energy-consumption-storage.service';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../load-center-setup/services/load-center-breaker-setup-wizard-utility.service';
import { ContentOverflowGradientComponent } from '../../../ui/components/content-overflow-gradient.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { SectionHeaderComponent } from '../../../ui/components/section-header.component';
import { DevPageLink, DevPageLinksComponent } from '../../components/dev-page-links.component';

const logger = getLoggerForName('DevelopmentDashboardPage');

/** The home of the developer pages. Their texts are English only. */
@Component({
  selector: 'app-development-dashboard',
  template: `
    <ion-header heading="Developer Dashboard" backRoute="/landing-tabs" backAsRoot />
    <ion-content>
      <div class="page">
        <app-dev-page-links [links]="links" />
        <app-section-header label="Extras" />
        <ion-button expand="block" color="app-devtool" (click)="startMockLoadCenterBreakerSetupWizard()">
          Load Center Breaker Setup Wizard (MOCKED)
        </ion-button>
        <ion-button expand="block" color="app-devtool" (click)="startBluetoothOtaWizard()">
          Vantra Smart BLE OTA (MOCKED)
        </ion-button>
        <ion-button expand="block" color="app-devtool" (click)="onClearEnergyConsumptionStorage()">
          Clear Energy Consumption Storage
        </ion-button>
      </div>
      <app-content-overflow-gradient />
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ContentOverflowGradientComponent,
    DevPageLinksComponent,
    IonButton,
    IonContent,
    PageHeaderComponent,
    SectionHeaderComponent,
  ],
})
export class DevelopmentDashboardPage {
  private readonly breakerWizard = inject(LoadCenterBreakerSetupWizardUtilityService);
  private readonly flows = inject(EnrollmentStartupFlowRouterService);
  private readonly energyStorage = inject(EnergyConsumptionStorageService);

  protected readonly links: DevPageLink[] = [
    { title: 'Debug Playground', routerLink: '/development/debug-playground' },
    { title: 'Component Roster', routerLink: '/development/component-roster' },
    { title: 'BLE Device List', routerLink: '/development/debug-ble-device-list' },
    { title: 'Dev Pages', routerLink: '/development/dev-pages' },
    { title: 'Permissions Testing', routerLink: '/development/permissions-testing' },
    { title: 'Panel View Tester', routerLink: '/development/panel-view-tester' },
    { title: 'Image Roster', routerLink: '/development/image-roster' },
    { title: 'HomeKit Testing', routerLink: '/development/homekit-testing' },
    { title: 'Global Error Handler Testing', routerLink: '/development/error-handler-testing' },
    { title: 'Load Center Panel Editor', routerLink: '/development/load-center-panel-editor' },
    { title: 'Load Center Graph Testing', routerLink: '/development/load-center-graph-testing' },
    { title: 'Local WiFi OTA Testing', routerLink: '/development/local-wifi-ota' },
    { title: 'Local WiFi OTA Testing (HomeKit)', routerLink: '/development/local-wifi-ota-homekit' },
    { title: 'Network API Discovery', routerLink: '/development/network-api-discovery' },
    { title: 'Biometrics Testing Ground', routerLink: '/development/biometrics-testing' },
    { title: 'IotSwitch Mock Models', routerLink: '/development/iot-switch-mock-list' },
    { title: 'RSSI Testing', routerLink: '/development/rssi-testing' },
    { title: 'Schlage Integration Dashboard Testing', routerLink: '/schlage/dashboard' },
  ];

  protected async startMockLoadCenterBreakerSetupWizard(): Promise<void> {
    logger.debug('startMockLoadCenterBreakerSetupWizard()');
    await this.breakerWizard.startMockEnrollmentBreakerSetupWizard();
  }

  protected async startBluetoothOtaWizard(): Promise<void> {
    logger.debug('startBluetoothOtaWizard()');
    await this.flows.startVantraSmartWifiGenWizardForBluetoothOTA();
  }

  protected async onClearEnergyConsumptionStorage(): Promise<void> {
    logger.debug('onClearEnergyConsumptionStorage()');
    await this.energyStorage.clearCache();
  }
}
