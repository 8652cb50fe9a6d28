/*
 * Draws a card for each device of a list and passes power changes and modal requests on by id. The
 * host has no box of its own, so the cards become direct items of the surrounding grid.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { IotSwitch } from '../../../cloud/models/iot-switch';
import { IotDeviceCardComponent } from '../../components/iot-device-card.component';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { IotSwitchStatusPipe } from '../../pipes/iot-switch-status.pipe';
import { IotSwitchManagerService } from '../../services/iot-switch-manager.service';

/** The cards of some devices, each a cell of the grid around them. */
@Component({
  selector: 'app-home-devices',
  template: `
    @for (device of devices(); track device.id) {
      <app-iot-device-card
        [name]="device.name"
        [model]="device.model"
        [customType]="device.customType"
        [power]="device.power"
        [connected]="device.connected"
        [status]="device | iotSwitchStatus"
        (powerChange)="manager.setPowerState(device.id, $event)"
        (more)="modals.openIotSwitchModalById(device.id)"
      />
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IotDeviceCardComponent, IotSwitchStatusPipe],
})
export class HomeDevicesComponent {
  protected readonly manager = inject(IotSwitchManagerService);
  protected readonly modals = inject(ModalManagerService);

  /**
   * Cards are tracked by id, so a reordered list moves them instead of rebuilding them, and ids
   * must be unique. Pass a new array to add or remove devices: a change inside the same array does
   * not notify this input.
   */
  readonly devices = input.required<readonly IotSwitch[]>();
}
