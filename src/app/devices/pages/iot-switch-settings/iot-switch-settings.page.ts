/*
 * Shows one device's settings and leads on to the pages, modal and wizard that change them. The id
 * comes from the base class and is read again at each action, while the view context looks the
 * record up in the session's table for display. Only the icon is changed from here directly: it is
 * chosen in a modal and then saved through the device manager.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { micOutline, optionsOutline } from 'ionicons/icons';
import { AppSessionService } from '../../../session/app-session.service';
import { IconComponent } from '../../../ui/components/icon.component';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { DeviceSettingsComponent } from '../../components/device-settings.component';
import { DeviceSettingsPageBase } from '../../components/device-settings-page-base';
import { IconSelectorWidgetComponent } from '../../components/icon-selector-widget.component';
import { IotSwitchSettingsInfoCellComponent } from '../../components/iot-switch-settings-info-cell.component';
import { IotSwitchViewModelContext } from '../../models/iot-switch-view-model-context';
import { DeviceDynamicIconAssetPathPipe } from '../../pipes/device-dynamic-icon-asset-path.pipe';
import { FourButtonControllerSetupWizardUtilityService } from '../../services/four-button-controller-setup-wizard-utility.service';
import { IotSwitchManagerService } from '../../services/iot-switch-manager.service';

/** The settings of a switch, dimmer, fan, plug or controller. */
@Component({
  selector: 'app-iot-switch-settings',
  templateUrl: './iot-switch-settings.page.html',
  styles: `
    ion-icon {
      font-size: 24px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DeviceDynamicIconAssetPathPipe,
    DeviceSettingsComponent,
    IconComponent,
    IconSelectorWidgetComponent,
    IonIcon,
    IonItem,
    IonLabel,
    IotSwitchSettingsInfoCellComponent,
    TranslatePipe,
  ],
})
export class IotSwitchSettingsPage extends DeviceSettingsPageBase {
  private readonly session = inject(AppSessionService);
  private readonly modals = inject(ModalManagerService);
  private readonly taps = inject(TapFailureService);
  private readonly navigation = inject(NavController);
  private readonly controllerWizards = inject(FourButtonControllerSetupWizardUtilityService);
  protected readonly devices = inject(IotSwitchManagerService);

  /**
   * Kept as a field because a template reaches only members of its own class, not imported
   * constants.
   */
  protected readonly icons = { alexa: micOutline, advanced: optionsOutline };
  /**
   * Takes a function instead of a record, so that a lookup uses the id and the table as they are
   * at that time. The table may hold no such device, which the context has to cope with.
   */
  protected readonly view = new IotSwitchViewModelContext(() => this.session.iotSwitches.get(this.id()));

  async onChangeDeviceIcon(): Promise<void> {
    // The modal opens with the present icon, or with an empty name when the device has no custom
    // one.
    const { cancelled, result } = await this.modals.openDeviceIconSelectorModalForResult(this.view.customType ?? '');
    // The assertion relies on the modal giving a result whenever it was not cancelled. Cancelling
    // sends nothing, and a save is handed to the tap watcher as a promise.
    if (!cancelled) await this.taps.watch(this.devices.updateCustomIconById(this.id(), result!));
  }

  gotToAmazonAlexaSettings(): Promise<boolean> {
    // The id travels in the navigation state under deviceId, not in the path as for the advanced
    // settings, so the target has to read it from there.
    return this.navigation.navigateForward('/alexa-settings', { state: { deviceId: this.id() } });
  }

  goToAdvancedSettings(): Promise<boolean> {
    return this.navigation.navigateForward(`/iot-switch-advanced-settings/${this.id()}`);
  }

  startOrderEngravedButtonsWizardFlow(): Promise<boolean> {
    return this.controllerWizards.startOrderEngravedButtonsWizard(this.id());
  }
}
