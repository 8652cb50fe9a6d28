/*
 * Makes any element an exit from the active enrollment flow, which the router service carries out
 * with or without asking.
 */
import { booleanAttribute, Directive, inject, input } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { EnrollmentStartupFlowRouterService } from '../services/enrollment-startup-flow-router.service';

const logger = getLoggerForName('EjectActiveEnrollmentFlowDirective');

/** A click on the element leaves the set-up, once the person has confirmed that. */
@Directive({ selector: '[appEjectActiveEnrollmentFlow]', host: { '(click)': 'eject()' } })
export class EjectActiveEnrollmentFlowDirective {
  private readonly flows = inject(EnrollmentStartupFlowRouterService);

  /**
   * The bare attribute is enough to switch it on, since booleanAttribute reads its empty value as
   * true.
   */
  readonly skipEjectConfirmationDialog = input(false, { transform: booleanAttribute });

  protected eject(): void {
    const left = this.skipEjectConfirmationDialog()
      ? this.flows.ejectActiveFlow()
      : this.flows.ejectActiveFlowWithConfirmation();
    // Nobody awaits a click handler, so a failure is logged here rather than left as an unhandled
    // rejection.
    left.catch((error) => logger.warn('performEjectOperation() error: ', error));
  }
}
