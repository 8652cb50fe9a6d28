/*
 * Shows the settings of one accessory through the shared settings component, giving it the
 * manager, the id and a view model that reads the accessory from the session. Builds other than
 * production add a diagnostics button, which uses the same lookup.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { buildEnvironment } from '../../../../environments/build';
import { AppSessionService } from '../../../session/app-session.service';
import { DeviceSettingsComponent } from '../../components/device-settings.component';
import { DeviceSettingsPageBase } from '../../components/device-settings-page-base';
import { DiagnosticsButtonComponent } from '../../components/diagnostics-button.component';
import { IotMmaViewModelContext } from '../../models/accessory-view-model-contexts';
import { IotMmaManagerService } from '../../services/iot-mma-manager.service';

@Component({
  selector: 'app-iot-mma-settings',
  template: `
    <app-device-settings [manager]="accessories" [modelId]="id()" [view]="view">
      @if (showDeveloperOptions) {
        <app-diagnostics-button header modelName="IotMma" [modelId]="id()" [getRecord]="getAccessory" />
      }
    </app-device-settings>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceSettingsComponent, DiagnosticsButtonComponent],
})
export class IotMmaSettingsPage extends DeviceSettingsPageBase {
  private readonly session = inject(AppSessionService);
  protected readonly accessories = inject(IotMmaManagerService);

  protected readonly showDeveloperOptions = !buildEnvironment.production;
  /**
   * Looks the accessory up at each call instead of holding on to one. It has to stand above view,
   * whose initialiser takes it, and the arrow function keeps this bound when it is passed on.
   */
  protected readonly getAccessory = () => this.session.iotMmas.get(this.id());
  protected readonly view = new IotMmaViewModelContext(this.getAccessory);
}
