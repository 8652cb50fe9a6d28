/*
 * Puts the icon grid into a wizard page and keeps the chosen icon in a two-way model. A choice in
 * the grid updates `selectedIcon`, which marks it in the grid and enables the confirm button. The
 * component stores nothing itself: `save` carries no value, so the parent takes the icon from its
 * binding to the model.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CustomBackListenerDirective } from '../../ui/back/custom-back-listener.directive';
import { IconPickerGridComponent } from '../../ui/components/icon-picker-grid.component';
import { WizardPageComponent } from '../../ui/components/wizard-page.component';

/** A whole screen to choose a device's icon on. Going back cancels. */
@Component({
  selector: 'app-device-icon-choice',
  template: `
    <app-wizard-page
      appCustomBackListener
      [heading]="'CHOOSE_AN_ICON' | translate"
      [confirmText]="'SAVE' | translate"
      [cancelText]="isStep() ? ('SKIP_FOR_NOW' | translate) : ''"
      [backListenerDisabled]="isStep()"
      [isConfirmDisabled]="!selectedIcon()"
      (confirm)="save.emit()"
      (cancel)="cancel.emit()"
      (back)="cancel.emit()"
    >
      <ng-content />
      <app-icon-picker-grid
        iconSet="deviceEnrollment"
        normalColor="app-ocean-darken-20"
        highlightColor="app-ocean-darken-40"
        iconNormalColor="app-white-base"
        iconHighlightColor="app-green-base"
        [selectedIcon]="selectedIcon()"
        (selectedIconChange)="selectedIcon.set($event)"
      />
    </app-wizard-page>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CustomBackListenerDirective, IconPickerGridComponent, TranslatePipe, WizardPageComponent],
})
export class DeviceIconChoiceComponent {
  /**
   * The parent can preset it to show the present icon, and confirming is then possible at once.
   */
  readonly selectedIcon = model('');
  /** As a step of a set-up it offers to skip, and there is no going back. */
  readonly isStep = input(false, { transform: booleanAttribute });
  readonly save = output<void>();
  /**
   * Tells of both the wizard's cancel button and going back. With `isStep` set, the back listener
   * is off and the same output means that the step was skipped.
   */
  readonly cancel = output<void>();
}
