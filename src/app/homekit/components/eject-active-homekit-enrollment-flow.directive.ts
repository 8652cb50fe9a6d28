/*
 * Makes a click on its host element end the active enrollment flow, with or without a confirmation
 * as the input says.
 */
import { booleanAttribute, Directive, inject, input } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { HomekitEnrollmentStartupFlowRouterService } from '../services/homekit-enrollment-startup-flow-router.service';

const logger = getLoggerForName('EjectActiveHomekitEnrollmentFlowDirective');

/** A tap on the element leaves the wizard, once the person has confirmed that. */
@Directive({ selector: '[appEjectActiveHomekitEnrollmentFlow]', host: { '(click)': 'eject()' } })
export class EjectActiveHomekitEnrollmentFlowDirective {
  private readonly flows = inject(HomekitEnrollmentStartupFlowRouterService);

  /**
   * Through booleanAttribute the bare attribute counts as true and the text "false" as false.
   */
  readonly skipEjectConfirmationDialog = input(false, { transform: booleanAttribute });

  protected eject(): void {
    const { flows } = this;
    const leaving = this.skipEjectConfirmationDialog()
      ? flows.ejectActiveFlow()
      : flows.ejectActiveFlowWithConfirmation();
    // Covers both ways of leaving; nobody waits for the promise, so a rejection would otherwise go
    // unhandled.
    leaving.catch((error) => logger.warn('performEjectOperation() error: ', error));
  }
}
