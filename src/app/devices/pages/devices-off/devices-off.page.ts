import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { CustomBackActionService } from '../../../ui/navigation/custom-back-action.service';
import { CustomBackButtonComponent } from '../../../ui/navigation/custom-back-button.component';
import { DevicesByPowerComponent } from '../../components/devices-by-power.component';
import { OnOffState } from '../../models/on-off-state';

@Component({
  selector: 'app-devices-off',
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <app-custom-back-button id="devices-off-back" [fallbackRouterLink]="home" />
        </ion-buttons>
        <ion-title>{{ 'DEVICES_OFF' | translate }}</ion-title>
        <ion-buttons slot="end">
          <ion-button [attr.aria-label]="'SPOKEN.CLOSE' | translate" (click)="backAction.execute(home)">
            <app-close-icon />
          </ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content><app-devices-by-power [power]="power" /></ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CloseIconComponent,
    CustomBackButtonComponent,
    DevicesByPowerComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
})
export class DevicesOffPage {
  protected readonly backAction = inject(CustomBackActionService);
  protected readonly power = OnOffState.OFF;
  protected readonly home = 'landing-tabs/devices';
}
