import { Directive, inject } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { EnrollmentStartupFlowRouterService } from '../services/enrollment-startup-flow-router.service';

const logger = getLoggerForName('EjectActiveEnrollmentFlowDirective');

/** A click on the element leaves the set-up, once the person has confirmed that. */
@Directive({ selector: '[appEjectActiveEnrollmentFlow]', host: { '(click)': 'eject()' } })
export class EjectActiveEnrollmentFlowDirective {
  private readonly flows = inject(EnrollmentStartupFlowRouterService);

  protected eject(): void {
    this.flows.ejectActiveFlowWithConfirmation().catch((error) => logger.warn('could not leave the set-up: ', error));
  }
}
