/*
 * Places the level control inside the common device frame and gives both the same id, so that they
 * deal with one device.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { DeviceControlComponent } from '../../components/device-control.component';
import { LevelControlComponent } from '../../components/level-control.component';

@Component({
  selector: 'app-dimmer-modal',
  template: `
    <app-device-control [modelId]="modelId()"><app-level-control [modelId]="modelId()" /></app-device-control>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceControlComponent, LevelControlComponent],
})
export class DimmerModalPage {
  /**
   * Stays 0 until the opener passes an id.
   */
  readonly modelId = input(0);
}
