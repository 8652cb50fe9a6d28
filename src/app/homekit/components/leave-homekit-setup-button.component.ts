import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-buttons.js';
import { EnrollmentCloseButtonComponent } from '../../ui/components/enrollment-close-button.component';
import { EjectActiveHomekitEnrollmentFlowDirective } from './eject-active-homekit-enrollment-flow.directive';

/** The close button in the header of a step of adding an accessory. It is the `ion-buttons` that headers look for. */
@Component({
  selector: 'ion-buttons[appLeaveHomekitSetup]',
  template: `<app-enrollment-close-button
    appEjectActiveHomekitEnrollmentFlow
    [skipEjectConfirmationDialog]="withoutAsking()"
  />`,
  host: { slot: 'end' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EjectActiveHomekitEnrollmentFlowDirective, EnrollmentCloseButtonComponent],
})
export class LeaveHomekitSetupButtonComponent {
  readonly withoutAsking = input(false, { transform: booleanAttribute });

  constructor() {
    defineCustomElement();
  }
}
