/*
 * Offers a name for the new device, saves what the person makes of it, and moves the wizard on.
 * The name lives in the enrollment context, where the input field edits it directly and the saving
 * service is expected to find it. Errors that the person can correct keep them on the page, while
 * others let the setup continue without the new name. Before going on after a dialog, the code
 * asks the wizard whether it still may, because the person can have left in the meantime.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { isDuplicateNameError } from '../../../../cloud/errors';
import { getErrorCode } from '../../../../core/util/errors';
import { isDeviceAccessPointSsid } from '../../../../device-link/wifi/device-access-point-names';
import { getSuggestedDeviceName } from '../../../../devices/models/device-icons';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../../../ui/language/inject-translate';
import { pageAction } from '../../../../ui/pages/page-action';
import { DeviceNameFieldComponent } from '../../../components/device-name-field.component';
import { stepRoute } from '../../../models/enrollment-steps';
import { NameLengthLimit } from '../../../models/name-length';
import {
  CompositeIotDeviceEnrollmentUtilityService,
  DeviceNameInputError,
} from '../../../services/device-enrollment-utility.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

/** The name of the new device. One that is still called like its access point is offered that of its icon or kind. */
@Component({
  selector: 'app-vantra-smart-enrollment-enter-device-name',
  template: `
    <app-wizard-page
      withoutCancel
      [heading]="'NAME_YOUR_DEVICE' | translate"
      [backRoute]="backRoute"
      [instruction]="'GIVE_YOUR_DEVICE_UNIQUE_NAME' | translate"
      [confirmText]="'NEXT' | translate"
      (confirm)="onSaveNameAndContinue()"
    >
      <app-device-name-field [label]="'EDIT_DEVICE_NAME' | translate" [(name)]="context.editableDeviceName" />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceNameFieldComponent, TranslatePipe, WizardPageComponent],
})
export class VantraSmartEnrollmentEnterDeviceNamePage {
  protected readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly translate = injectTranslate();
  private readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly action = pageAction();

  protected readonly backRoute = stepRoute('preflight-check');

  /**
   * Runs on every entry, so text that was typed but not saved is replaced when the person comes
   * back.
   */
  ionViewWillEnter(): void {
    this.offerName();
  }

  protected onSaveNameAndContinue(): Promise<void> {
    // Saving and going on are separate steps: goOn handles its own errors, so a failure of the
    // next step is not treated as a name that was refused.
    return this.action.run(() => this.utility.saveCloudModelEditableNameChange(), {
      done: () => this.goOn(),
      failed: (error) => this.handleSaveNameError(error),
    });
  }

  /** What a new bridge still holds may stay unknown. The bridge itself is set up. */
  private async goOn(): Promise<void> {
    try {
      await this.wizard.onDeviceNameUpdateCompleteOrSkip();
    } catch (error) {
      const triesAgain = await this.alerts.showGenericErrorTryAgainConfirmation('SKIP_FOR_NOW', error);
      // The dialog can stay open for a long time. Both choices depend on this check, the
      // repetition as much as the skip.
      if (!this.wizard.canGoOn) return;
      // The name is saved by now, so a repetition covers the next step alone and does not save
      // again.
      if (triesAgain) await this.goOn();
      else await this.wizard.navigateTo('setup-complete');
    }
  }

  private offerName(): void {
    // Has to come first, because the test below judges the name that was just reloaded. A name
    // that does not look like an access point's is left as it is.
    this.utility.reloadEditableDeviceName();
    if (!isDeviceAccessPointSsid(this.context.editableDeviceName)) return;
    // A suggestion from the custom type wins. If there is none, the translated name of the model
    // type is used.
    this.context.editableDeviceName =
      getSuggestedDeviceName(this.utility.cloudModel?.customType, this.translate) ||
      this.translate(this.context.targetModelTypeFriendlyName);
  }

  private async handleSaveNameError(error: unknown): Promise<unknown> {
    // Tested before the codes, as it is recognised by a function of its own. The typed name stays
    // in the field, to be altered.
    if (isDuplicateNameError(error)) return this.alerts.showDuplicateNameErrorAlert();
    switch (getErrorCode(error)) {
      case DeviceNameInputError.MIN_INPUT_LENGTH:
        // A name that is too short is replaced by an offered one before the alert appears. One
        // that is too long stays, so that it can be shortened.
        this.offerName();
        return this.alerts.showModelNameMinLengthErrorDialog(NameLengthLimit.MIN);
      case DeviceNameInputError.MAX_INPUT_LENGTH:
        return this.alerts.showModelNameMaxLengthErrorDialog(NameLengthLimit.MAX);
      default:
        // The device is in the residence already, and can be named later.
        await (await this.alerts.showGenericIotSwitchEnrollmentPropertyUpdateErrorDialog(error)).onDidDismiss();
        // Continues as if the name had been saved, once the dialog is closed. If the wizard may no
        // longer go on, this yields false and nothing else happens.
        return this.wizard.canGoOn && this.goOn();
    }
  }
}
