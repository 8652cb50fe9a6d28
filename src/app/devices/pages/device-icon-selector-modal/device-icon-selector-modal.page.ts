/*
 * Lets the user pick an icon in a modal: the choice component writes to the model through a
 * two-way binding, and closing returns either that icon or nothing.
 */
import { ChangeDetectionStrategy, Component, inject, model } from '@angular/core';
import { AlertButtonRole } from '../../../core/util/alert-button-role';
import { ModalController } from '../../../ui/modals/modal-controller';
import { DeviceIconChoiceComponent } from '../../components/device-icon-choice.component';

/** Hands the chosen icon to whoever opened it. */
@Component({
  selector: 'app-device-icon-selector-modal',
  template: `<app-device-icon-choice [(selectedIcon)]="selectedIcon" (save)="save()" (cancel)="cancel()" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceIconChoiceComponent],
})
export class DeviceIconSelectorModalPage {
  private readonly modals = inject(ModalController);
  readonly selectedIcon = model('');

  save(): Promise<boolean> {
    // The role travels beside the data, so the opener can tell a confirmed choice from a cancelled
    // one.
    return this.modals.dismiss({ selectedIcon: this.selectedIcon() }, AlertButtonRole.CONFIRM);
  }

  cancel(): Promise<boolean> {
    // Passes no data, so an icon picked before cancelling stays behind.
    return this.modals.dismiss(undefined, AlertButtonRole.CANCEL);
  }
}
