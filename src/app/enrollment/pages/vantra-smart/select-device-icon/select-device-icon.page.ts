/*
 * Lets the person choose an icon for the cloud record held by the enrollment utility. Entering the
 * page works out a starting icon and keeps it twice, untouched in initialIcon and editable in the
 * signal. Confirming and skipping both patch the record through save and then go on in the wizard,
 * but with a different one of the two icons.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { regardless } from '../../../../core/util/async';
import { DeviceIconChoiceComponent } from '../../../../devices/components/device-icon-choice.component';
import { getDeviceIconNameForModel, sanitizeDeviceIconName } from '../../../../devices/models/device-icons';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { CompositeIotDeviceEnrollmentUtilityService } from '../../../services/device-enrollment-utility.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';

/** The icon of the new device. Skipping saves the one that it came with. */
@Component({
  selector: 'app-vantra-smart-enrollment-select-device-icon',
  template: `<app-device-icon-choice
    isStep
    [(selectedIcon)]="selectedIcon"
    (save)="onIconSelectionConfirmed()"
    (cancel)="onSkipSelected()"
  />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceIconChoiceComponent],
})
export class VantraSmartEnrollmentSelectDeviceIconPage {
  private readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly action = pageAction();
  private initialIcon = '';

  protected readonly selectedIcon = signal('');

  /**
   * Runs at each entry, so a return to the page starts from the record again. A customType wins
   * over the model; without a record both are undefined, and the icon is the one for an undefined
   * model.
   */
  ionViewWillEnter(): void {
    const { customType, model } = this.utility.cloudModel ?? {};
    this.initialIcon = customType ? sanitizeDeviceIconName(customType) : getDeviceIconNameForModel(model);
    this.selectedIcon.set(this.initialIcon);
  }

  protected onIconSelectionConfirmed(): Promise<void> {
    return this.action.run(() => this.save(this.selectedIcon()), {
      done: () => this.onContinue(),
      failed: (error) => this.alerts.showGenericIotSwitchEnrollmentPropertyUpdateErrorDialog(error),
    });
  }

  /**
   * Saves the starting icon, not the signal's, so a choice made and then skipped is dropped.
   */
  protected onSkipSelected(): Promise<void> {
    return this.action.run(() => regardless(this.save(this.initialIcon)), { done: () => this.onContinue() });
  }

  /**
   * The signal is set before the patch, so after a skip the view shows the icon being saved.
   */
  private save(icon: string): Promise<void> {
    this.selectedIcon.set(icon);
    return this.utility.patchCloudModel({ customType: sanitizeDeviceIconName(icon) });
  }

  private onContinue(): Promise<boolean> {
    return this.wizard.onDeviceIconUpdateCompleteOrSkip();
  }
}
