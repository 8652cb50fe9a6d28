/*
 * Lets the person pick another icon for one device and stores it. The picked name lives in a
 * signal on this page until save sends it to the device manager; selectedIcon merges that pick
 * with the stored record, and both the choice component and save read the merged value. Entering
 * the page loads the device, and a retry after a failed load goes through the same method.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { ignoreGone } from '../../../core/util/errors';
import { idFromAddress } from '../../../core/util/values';
import { AppSessionService } from '../../../session/app-session.service';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { DeviceIconChoiceComponent } from '../../components/device-icon-choice.component';
import { IotSwitchManagerService } from '../../services/iot-switch-manager.service';

/** Changes the icon of a device. */
@Component({
  selector: 'app-iot-switch-select-icon',
  template: `
    <app-device-icon-choice
      [selectedIcon]="selectedIcon()"
      (selectedIconChange)="pickedIcon.set($event)"
      (save)="save()"
      (cancel)="goBack()"
    >
      @if (pageLoad.didFail) {
        <app-load-failure compact (retry)="ionViewWillEnter()" />
      }
    </app-device-icon-choice>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceIconChoiceComponent, LoadFailureComponent],
})
export class IotSwitchSelectIconPage {
  private readonly session = inject(AppSessionService);
  private readonly devices = inject(IotSwitchManagerService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();

  readonly id = input(0, { transform: idFromAddress });

  protected readonly pageLoad = pageLoad();
  protected readonly pickedIcon = signal('');
  /** None without a device, so that nothing can be saved. */
  protected readonly selectedIcon = computed(() => {
    // A pick wins over the stored icon: with customType "lamp" and a pick of "fan" the result is
    // "fan", and without a pick it stays "lamp".
    const device = this.session.iotSwitches.get(this.id());
    return (device && (this.pickedIcon() || device.customType)) || '';
  });

  ionViewWillEnter(): Promise<void> {
    // The catch sits inside run, so an error that ignoreGone swallows does not count as a failed
    // load.
    return this.pageLoad.run(() =>
      this.session.chooseResidenceOf(() => this.devices.loadById(this.id())).catch(ignoreGone),
    );
  }

  save(): Promise<void> {
    // Both arguments are read when the action runs, and the page is left only through done.
    return this.action.run(() => this.devices.updateCustomIconById(this.id(), this.selectedIcon()), {
      done: () => this.goBack(),
    });
  }

  goBack(): Promise<boolean> {
    return this.navigation.navigateBack(`/iot-switch-settings/${this.id()}`);
  }
}
