import { ChangeDetectionStrategy, Component } from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-buttons.js';
import { EnrollmentCloseButtonComponent } from '../../ui/components/enrollment-close-button.component';
import { EjectActiveEnrollmentFlowDirective } from './eject-active-enrollment-flow.directive';

/** The close button in the header of a step of a set-up. It is the `ion-buttons` that headers look for. */
@Component({
  selector: 'ion-buttons[appLeaveSetup]',
  template: `<app-enrollment-close-button appEjectActiveEnrollmentFlow />`,
  host: { slot: 'end' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EjectActiveEnrollmentFlowDirective, EnrollmentCloseButtonComponent],
})
export class LeaveSetupButtonComponent {
  constructor() {
    defineCustomElement();
  }
}
