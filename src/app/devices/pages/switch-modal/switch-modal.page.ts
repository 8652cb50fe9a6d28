/*
 * Shows one large power button and the state in words for a device looked up by its id. The lookup
 * feeds both the view context, which decides picture, text and whether the button is enabled, and
 * the toggle command, which takes the record itself. While the device is not connected, the button
 * is disabled and the text says so instead of giving the power state.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AppSessionService } from '../../../session/app-session.service';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { DeviceControlComponent } from '../../components/device-control.component';
import { IotSwitchViewModelContext } from '../../models/iot-switch-view-model-context';
import { IotSwitchManagerService } from '../../services/iot-switch-manager.service';

/** Controls a device that can only be on or off. */
@Component({
  selector: 'app-device-detail-modal',
  template: `
    <app-device-control [modelId]="modelId()">
      <button
        type="button"
        [disabled]="!view.connected"
        [attr.aria-label]="'SPOKEN.POWER' | translate"
        [attr.aria-pressed]="view.isOn"
        (click)="taps.watch(devices.toggleState(device()!))"
      >
        <app-flex-image [src]="'icon-md-power-' + (view.isOn ? 'on' : 'off') + '.svg' | assetPath: 'icon'" />
      </button>
      <p [class.offline]="!view.connected">{{ (view.connected ? view.power : 'OFFLINE') | translate }}</p>
    </app-device-control>
  `,
  styles: `
    button {
      width: 132px;
      height: 132px;
      margin-top: var(--app-space-6);
      padding: 0;
      background: none;
      border: 0;
      border-radius: 50%;
      cursor: pointer;
    }
    button:disabled {
      opacity: 0.5;
      cursor: default;
    }
    p {
      margin: 0 0 var(--app-space-6);
      font: var(--app-type-readout-sm);
    }
    .offline {
      opacity: 0.5;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, DeviceControlComponent, FlexImageComponent, TranslatePipe],
})
export class SwitchModalPage {
  private readonly session = inject(AppSessionService);
  protected readonly taps = inject(TapFailureService);
  protected readonly devices = inject(IotSwitchManagerService);

  /**
   * The default 0 stands until the opener passes an id; the lookup runs again when the id changes.
   */
  readonly modelId = input(0);

  /**
   * Undefined when the table has no such id. The click handler asserts that a device exists, which
   * holds only as long as view.connected is falsy without one, since that disables the button.
   */
  protected readonly device = computed(() => this.session.iotSwitches.get(this.modelId()));
  /**
   * Shares the computed above, so the view and the toggle work on the same record.
   */
  protected readonly view = new IotSwitchViewModelContext(() => this.device());
}
