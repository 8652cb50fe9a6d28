/*
 * Lists the devices that are switched off by handing that state to a shared list component. The
 * page keeps no devices of its own: each entry tells the child list to load. Back and close in the
 * header lead to the same route.
 */
import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { DevicesByPowerComponent } from '../../components/devices-by-power.component';
import { OnOffState } from '../../models/on-off-state';

@Component({
  selector: 'app-devices-off',
  template: `
    <ion-header [backRoute]="home" [heading]="'DEVICES_OFF' | translate">
      <ion-buttons slot="end">
        <ion-button [attr.aria-label]="'SPOKEN.CLOSE' | translate" (click)="backAction.execute(home)">
          <app-close-icon />
        </ion-button>
      </ion-buttons>
    </ion-header>
    <ion-content><app-devices-by-power [power]="power" /></ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CloseIconComponent,
    DevicesByPowerComponent,
    IonButton,
    IonButtons,
    IonContent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class DevicesOffPage {
  protected readonly backAction = inject(CustomBackActionService);
  protected readonly power = OnOffState.OFF;
  protected readonly home = 'landing-tabs/devices';
  /**
   * Reading a required query before the view exists throws. The list stands outside any condition
   * in the template, so it is there by the time the page is entered.
   */
  private readonly devices = viewChild.required(DevicesByPowerComponent);

  ionViewWillEnter(): Promise<void> {
    // Called on entry, not on creation, because Ionic keeps pages of its stack alive and does not
    // build them again on the way back.
    return this.devices().load();
  }
}
