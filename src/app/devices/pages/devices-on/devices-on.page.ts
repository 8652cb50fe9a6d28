import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { CustomBackButtonComponent } from '../../../ui/navigation/custom-back-button.component';
import { DevicesByPowerComponent } from '../../components/devices-by-power.component';
import { OnOffState } from '../../models/on-off-state';

@Component({
  selector: 'app-devices-on',
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <app-custom-back-button id="devices-on-back" fallbackRouterLink="landing-tabs/devices" />
        </ion-buttons>
        <ion-title>{{ 'DEVICES_ON' | translate }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content><app-devices-by-power [power]="power" /></ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomBackButtonComponent,
    DevicesByPowerComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
})
export class DevicesOnPage {
  protected readonly power = OnOffState.ON;
}
