/*
 * Shows the settings of one bridge through the shared settings component. The page supplies what
 * that component needs for this kind of device: the manager, the id and a view model that reads
 * the bridge from the session. Builds other than production also get a diagnostics button and a
 * way to the node removal page.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { buildEnvironment } from '../../../../environments/build';
import { AppSessionService } from '../../../session/app-session.service';
import { DeviceSettingsComponent } from '../../components/device-settings.component';
import { DeviceSettingsPageBase } from '../../components/device-settings-page-base';
import { DiagnosticsButtonComponent } from '../../components/diagnostics-button.component';
import { IotBridgeViewModelContext } from '../../models/accessory-view-model-contexts';
import { IotBridgeManagerService } from '../../services/iot-bridge-manager.service';

@Component({
  selector: 'app-iot-bridge-settings',
  template: `
    <app-device-settings [manager]="bridges" [modelId]="id()" [view]="view">
      @if (showDeveloperOptions) {
        <div header>
          <app-diagnostics-button modelName="IotBridge" [modelId]="id()" [getRecord]="getBridge" />
          <ion-button expand="block" color="app-devtool" (click)="showNodeRemovalOptions()">
            Delete Enrolled Nodes
          </ion-button>
        </div>
      }
    </app-device-settings>
  `,
  styles: `
    ion-button {
      min-height: 48px;
      margin: var(--app-space-3) var(--app-gutter);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceSettingsComponent, DiagnosticsButtonComponent, IonButton],
})
export class IotBridgeSettingsPage extends DeviceSettingsPageBase {
  private readonly session = inject(AppSessionService);
  private readonly navigation = inject(NavController);
  protected readonly bridges = inject(IotBridgeManagerService);
  protected readonly showDeveloperOptions = !buildEnvironment.production;

  /**
   * An arrow function keeps its this when the template and the view model receive it as a value.
   * It looks the bridge up at each call, so a changed id or a replaced session entry is noticed.
   * It must stay above view, because fields are initialised in order and view would otherwise be
   * given undefined.
   */
  protected readonly getBridge = () => this.session.iotBridges.get(this.id());
  protected readonly view = new IotBridgeViewModelContext(this.getBridge);

  showNodeRemovalOptions(): Promise<boolean> {
    return this.navigation.navigateForward(`/development/iot-bridge-node-removal/${this.id()}`);
  }
}
