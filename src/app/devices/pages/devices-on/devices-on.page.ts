/*
 * Lists the devices that are switched on by handing that state to a shared list component, which
 * is told to load on each entry.
 */
import { ChangeDetectionStrategy, Component, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { DevicesByPowerComponent } from '../../components/devices-by-power.component';
import { OnOffState } from '../../models/on-off-state';

@Component({
  selector: 'app-devices-on',
  template: `
    <ion-header backRoute="landing-tabs/devices" [heading]="'DEVICES_ON' | translate" />
    <ion-content><app-devices-by-power [power]="power" /></ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DevicesByPowerComponent, IonContent, PageHeaderComponent, TranslatePipe],
})
export class DevicesOnPage {
  protected readonly power = OnOffState.ON;
  /**
   * The list must stay outside conditions in the template, as a required query throws when it
   * finds nothing.
   */
  private readonly devices = viewChild.required(DevicesByPowerComponent);

  ionViewWillEnter(): Promise<void> {
    // Returning the promise lets a caller wait for the list.
    return this.devices().load();
  }
}
