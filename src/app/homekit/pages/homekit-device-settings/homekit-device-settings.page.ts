/*
 * Lets a person rename, identify, wake or remove one HomeKit accessory, and look for its address
 * in the local network. The accessory, its id, the manager and the alerts come from the base
 * class, and the methods here wrap calls on them in page actions. Looking up and waking share one
 * action, while removal has its own and renaming goes through the inherited writing action. On
 * entry the page also clears a name left in the field that was never saved.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { downloadOutline, gitNetworkOutline, optionsOutline, searchOutline, wifiOutline } from 'ionicons/icons';
import { sleep } from '../../../core/util/async';
import { NameEdit } from '../../../core/util/name-edit';
import { Identification } from '../../../devices/components/identification';
import { IotSwitchSettingsInfoCellComponent } from '../../../devices/components/iot-switch-settings-info-cell.component';
import { ConflictResolutionCardComponent } from '../../../load-center/components/conflict-resolution-card.component';
import { CustomBackTriggerDirective } from '../../../ui/back/custom-back-trigger.directive';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { BlurOnEnterKeyDirective } from '../../../ui/directives/blur-on-enter-key.directive';
import { pageAction } from '../../../ui/pages/page-action';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { HomekitAccessoryPageBase } from '../../components/homekit-accessory-page-base';
import { HomekitEnrollmentStartupFlowRouterService } from '../../services/homekit-enrollment-startup-flow-router.service';

/**
 * How long the page waits after the identify call before the wake-up action counts as finished.
 */
const WAKING_MS = 3000;
const ADDRESS_SEARCH_MS = 10_000;

/** An accessory's name and facts, and what can be done with it. */
@Component({
  selector: 'app-homekit-device-settings',
  templateUrl: './homekit-device-settings.page.html',
  styleUrl: './homekit-device-settings.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BlurOnEnterKeyDirective,
    CloseIconComponent,
    ConflictResolutionCardComponent,
    CustomBackTriggerDirective,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IotSwitchSettingsInfoCellComponent,
    ListSpinnerComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class HomekitDeviceSettingsPage extends HomekitAccessoryPageBase {
  /**
   * Shows an overlay while a slow call runs. The search for the address and the removal both go
   * through it, each with its own message key.
   */
  private readonly behindOverlay = waitingOverlay();
  /**
   * Shared by waking the accessory and searching for its address. Both merely look something up,
   * so they are tied to the page, unlike the removal below.
   */
  private readonly look = pageAction({ endsWithPage: true });
  private readonly removal = pageAction();
  protected readonly navigation = inject(NavController);
  protected readonly enrollment = inject(HomekitEnrollmentStartupFlowRouterService);

  protected readonly icons = {
    advanced: optionsOutline,
    bridge: gitNetworkOutline,
    firmware: downloadOutline,
    identify: searchOutline,
    address: wifiOutline,
  };
  protected readonly identification = new Identification(() => this.identify());
  /**
   * Reads the accessory through a function, so the edit works with whatever accessory is current
   * at that moment. An unchanged name counts as saved at once, without a call to the accessory:
   * with "Lamp" stored, saving "Lamp" gives true. With no accessory the result is undefined and
   * nothing is sent.
   */
  protected readonly name = new NameEdit(
    () => this.accessory(),
    async (name) => name === this.accessory()?.name || this.accessory()?.updateName(name),
  );

  override ionViewWillEnter(): Promise<void> {
    // Not awaited, so the check of the old name does not hold up the loading that the base class
    // starts.
    void this.forgetRefusedName();
    return super.ionViewWillEnter();
  }

  protected onFinishEditingName(): Promise<void> {
    return this.writing.run(() => this.name.save());
  }

  /** Being identified wakes an accessory, and the reply tells whether it is in reach now. */
  protected onResolveUnreachableAccessory(): Promise<void> {
    // The pause comes after identify has resolved, so a rejected identify ends the action at once
    // instead of after another 3 seconds.
    return this.look.runCovered(async () => {
      await this.identify();
      await sleep(WAKING_MS);
    });
  }

  protected findIpAddress(): Promise<void> {
    // The id is read when the search starts. The limit of 10 seconds goes to the manager, which
    // does the searching.
    const search = () => this.manager.loadLocalNetworkInfoForAccessoryById(this.accessoryId(), ADDRESS_SEARCH_MS);
    return this.look.run(() => this.behindOverlay(search, 'SEARCHING_FOR_IP'));
  }

  protected removeDeviceWithConfirmationDialog(): Promise<void> {
    const remove = async () => {
      // Despite its name this performs the removal, and its result tells whether it worked.
      const isRemoved = () => this.manager.removeAccessoryById(this.accessoryId());
      // A false result is turned into an error, because the action would otherwise take the
      // finished call for a success and go on to leave the page.
      if (!(await this.behindOverlay(isRemoved, 'REMOVING_DEVICE'))) throw new Error('remove_failed');
    };
    return this.removal.run(remove, {
      // An accessory that is not loaded has no name, so the dialog gets an empty text instead of
      // undefined.
      confirm: () => this.alerts.showDeleteDeviceConfirmation(this.accessory()?.name ?? ''),
      done: () => this.navigation.navigateBack('/homekit/landing'),
    });
  }

  /** The page may still stand from an earlier visit. */
  private async forgetRefusedName(): Promise<void> {
    // The text is remembered before the wait and compared after it. If "Lamp 2" was refused but
    // the person has typed "Lamp 3" while isSaved was pending, the values differ and the new text
    // stays.
    const { value } = this.name;
    if (!(await this.name.isSaved()) && this.name.value === value) this.name.revert();
  }

  /**
   * Without an accessory this resolves and does nothing, so callers need no check of their own.
   */
  private async identify(): Promise<void> {
    await this.accessory()?.source.identify();
  }
}
