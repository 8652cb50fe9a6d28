/*
 * Draws one device as a card and keeps a real-time watcher for that device's id beside it. The
 * record comes in from the parent, its fields are handed to the card one by one, and the card's
 * events go back out as a power command or a request to open the device's modal. Both are made
 * with the id alone.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { IotSwitch } from '../../../cloud/models/iot-switch';
import { NgHardbRealTimeWatcherDirective } from '../../../session/real-time/ng-hardb-real-time-watcher.directive';
import { IotDeviceCardComponent } from '../../../ui/components/iot-device-card.component';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { IotSwitchStatusPipe } from '../../../ui/pipes/iot-switch-status.pipe';
import { IotSwitchManagerService } from '../../services/iot-switch-manager.service';

/** A device's card on the home screen. It reads the device by itself, so that a change redraws this card alone. */
@Component({
  selector: 'app-home-device',
  template: `
    <hardb-real-time-watcher modelName="IotSwitch" [modelId]="device().id" />
    <app-iot-device-card
      [name]="device().name"
      [model]="device().model"
      [customType]="device().customType"
      [power]="device().power"
      [connected]="device().connected"
      [status]="device() | iotSwitchStatus"
      (powerChange)="devices.setPowerState(device().id, $event)"
      (more)="modals.openIotSwitchModalById(device().id)"
    />
  `,
  styles: `
    :host {
      display: flex;
      min-width: 0;
    }
    app-iot-device-card {
      flex: 1;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IotDeviceCardComponent, IotSwitchStatusPipe, NgHardbRealTimeWatcherDirective],
})
export class HomeDeviceComponent {
  protected readonly devices = inject(IotSwitchManagerService);
  protected readonly modals = inject(ModalManagerService);

  /**
   * Required, so reading it before the parent has bound it throws. When another record is bound,
   * the watcher's id and the card change together.
   */
  readonly device = input.required<IotSwitch>();
}
