/*
 * Runs the settings that switches, bridges and metering accessories have in common, on whichever
 * manager, id and view the surrounding page passes in. The page has to call `enter()`, which loads
 * the device and then takes away the loading state. Name and identify changes go through the
 * manager's `patch`, with just the changed field. Saving a name is watched for failures by `taps`,
 * while reconfiguring and removing run through the shared page action.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { downloadOutline, searchOutline, wifiOutline } from 'ionicons/icons';
import { isDuplicateNameError } from '../../cloud/errors';
import { ignoreGone } from '../../core/util/errors';
import { NameEdit } from '../../core/util/name-edit';
import { EnrollmentStartupFlowRouterService } from '../../enrollment/services/enrollment-startup-flow-router.service';
import { AutomationDialogsService } from '../../scenes/services/automation-dialogs.service';
import { AppSessionService } from '../../session/app-session.service';
import { NgHardbRealTimeWatcherDirective } from '../../session/real-time/ng-hardb-real-time-watcher.directive';
import { CustomBackActionService } from '../../ui/back/custom-back-action.service';
import { CustomBackTriggerDirective } from '../../ui/back/custom-back-trigger.directive';
import { CloseIconComponent } from '../../ui/components/close-icon.component';
import { FlexOverlayComponent } from '../../ui/components/flex-overlay.component';
import { InputStackedLabelComponent } from '../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { TapFailureService } from '../../ui/dialogs/tap-failure.service';
import { BlurOnEnterKeyDirective } from '../../ui/directives/blur-on-enter-key.directive';
import { injectTranslate } from '../../ui/language/inject-translate';
import { pageAction } from '../../ui/pages/page-action';
import { pageLoad } from '../../ui/pages/page-load';
import { IotBridgeViewModelContext, IotMmaViewModelContext } from '../models/accessory-view-model-contexts';
import { IotSwitchViewModelContext } from '../models/iot-switch-view-model-context';
import { Identification } from './identification';
import { IotSwitchSettingsInfoCellComponent } from './iot-switch-settings-info-cell.component';

/** What the managers of switches, bridges and metering accessories do alike. */
interface DeviceManager {
  getHardbModelName(): string;
  /**
   * The result may be undefined or lack a residence. It goes to the session's `chooseResidenceOf`,
   * which is why `residenceId` is the one field asked for.
   */
  loadById(id: number, setFocus: boolean): Promise<{ residenceId?: number | null } | undefined>;
  patch(id: number, changes: { name?: string; identify?: number }): Promise<unknown>;
  removeDeviceById(id: number): Promise<unknown>;
}

/**
 * The settings page that all kinds of devices share. What only one kind has is placed inside: a `header` above the name,
 * `firstRows` and `lastRows` around the common rows, and further facts.
 */
@Component({
  selector: 'app-device-settings',
  templateUrl: './device-settings.component.html',
  styleUrl: './device-settings.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BlurOnEnterKeyDirective,
    CloseIconComponent,
    CustomBackTriggerDirective,
    FlexOverlayComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IotSwitchSettingsInfoCellComponent,
    NgHardbRealTimeWatcherDirective,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class DeviceSettingsComponent {
  private readonly session = inject(AppSessionService);
  private readonly enrollment = inject(EnrollmentStartupFlowRouterService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly taps = inject(TapFailureService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly translate = injectTranslate();
  protected readonly navigation = inject(NavController);
  private readonly backAction = inject(CustomBackActionService);
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  readonly manager = input.required<DeviceManager>();
  readonly modelId = input.required<number>();
  /**
   * Has to belong to the same device as `modelId`: the name shown and confirmed comes from here,
   * whereas loading, patching and removing go by the id.
   */
  readonly view = input.required<IotSwitchViewModelContext | IotBridgeViewModelContext | IotMmaViewModelContext>();
  readonly canCheckFirmware = input(true);
  readonly identifySeconds = input(3);
  /** How long (ms) the page tells that a name was saved. */
  readonly toastDuration = input(25000);

  protected readonly icons = { reconfigure: wifiOutline, identify: searchOutline, firmware: downloadOutline };
  /**
   * Starts raised for the first load. `enter()` lowers it but does not raise it, so coming back to
   * the page does not set it again.
   */
  protected readonly isLoading = signal(true);
  /**
   * The manager and the id are read inside the function, when a patch is sent. Both are required
   * inputs and have no value yet while this field is created.
   */
  protected readonly identification = new Identification((identify) =>
    this.manager().patch(this.modelId(), { identify }),
  );
  protected readonly name = new NameEdit(
    () => this.view().source,
    (name) => this.manager().patch(this.modelId(), { name }),
  );

  /** For the page to call when it is entered, each time. */
  async enter(): Promise<void> {
    await this.pageLoad.run(async () => {
      // Ids of 0 or below are not requested. The page base class starts with 0, so a page without
      // a usable id ends its load here.
      if (this.modelId() <= 0) return;
      // Another try won't bring a deleted device back.
      await this.session.chooseResidenceOf(() => this.manager().loadById(this.modelId(), true)).catch(ignoreGone);
    });
    // Also reached when there was no id to load, since the early return above ends the load
    // without an error.
    this.isLoading.set(false);
  }

  /**
   * Saves the edited name and confirms it with a notice. A name that is already taken gets an
   * alert of its own, and any other error the general one.
   */
  protected async saveName(): Promise<void> {
    const saved = this.name.save(() => this.notices.tellSaved(this.translate('DEVICE_NAME'), this.toastDuration()));
    await this.taps.watch(saved, undefined, (error) =>
      isDuplicateNameError(error)
        ? this.alerts.showDuplicateNameErrorAlert()
        : this.alerts.showGenericErrorAlert(error),
    );
  }

  protected reconfigure(): Promise<void> {
    // The `!` makes a loaded device a precondition: `source` must be there by the time a person
    // can tap this.
    return this.action.run(() => this.enrollment.startReconfigurationWizardForDevice(this.view().source!));
  }

  /**
   * Asks by name, deletes, and leaves for the device list. The steps are handed to the page action
   * as functions, so what happens in each case is settled here and when it happens is settled
   * there.
   */
  protected remove(): Promise<void> {
    const remove = async () => {
      // Raised inside the function that deletes and not before `run`, so a deletion that is never
      // started leaves the page as it was.
      this.isLoading.set(true);
      await this.manager().removeDeviceById(this.modelId());
    };
    return this.action.run(remove, {
      confirm: () => this.alerts.showDeleteDeviceConfirmation(this.view().name),
      // The loading state is not lowered on success, so the settings of a deleted device do not
      // reappear while the page is being left.
      done: () => this.backAction.execute('/landing-tabs/devices'),
      failed: (error) => {
        // After a failure the person stays on this page, which would otherwise go on showing that
        // it is loading.
        this.isLoading.set(false);
        return this.alerts.showGenericErrorAlert(error);
      },
    });
  }
}
