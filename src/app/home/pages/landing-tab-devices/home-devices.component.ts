import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { IotSwitch } from '../../../cloud/models/iot-switch';
import { IotDeviceCardComponent } from '../../../devices/components/iot-device-card.component';
import { OnOffState } from '../../../devices/models/on-off-state';
import { IotSwitchStatusPipe } from '../../../devices/pipes/iot-switch-status.pipe';
import { IotSwitchManagerService } from '../../../devices/services/iot-switch-manager.service';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';

/** The cards of some devices, each a cell of the grid around them. */
@Component({
  selector: 'app-home-devices',
  template: `
    @for (device of devices(); track device.id) {
      <app-iot-device-card
        #card
        [name]="device.name"
        [model]="device.model"
        [customType]="device.customType"
        [power]="device.power"
        [connected]="device.connected"
        [status]="device | iotSwitchStatus"
        (powerChange)="setPower(device, $event, card)"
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
  private readonly manager = inject(IotSwitchManagerService);
  private readonly taps = inject(TapFailureService);
  protected readonly modals = inject(ModalManagerService);

  readonly devices = input.required<readonly IotSwitch[]>();

  protected setPower({ id }: IotSwitch, power: OnOffState, card: IotDeviceCardComponent): Promise<void> {
    return this.taps.watch(this.manager.setPowerState(id, power), () => card.forgetTap());
  }
}
