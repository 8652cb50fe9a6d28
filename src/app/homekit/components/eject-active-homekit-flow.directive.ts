/*
 * Makes a click on its host element end the HomeKit experience through the startup router, without
 * asking first.
 */
import { Directive, inject } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { HomekitExperienceStartupRouterService } from '../services/homekit-experience-startup-router.service';

const logger = getLoggerForName('EjectActiveHomekitFlowDirective');

/** A tap on the element ends HomeKit mode. */
@Directive({ selector: '[appEjectActiveHomekitFlow]', host: { '(click)': 'eject()' } })
export class EjectActiveHomekitFlowDirective {
  private readonly router = inject(HomekitExperienceStartupRouterService);

  protected eject(): void {
    // The click handler returns nothing to wait for, so a failure is caught here and only logged.
    this.router.ejectHomeKitExperienceFlow().catch((error) => logger.warn('performEjectOperation() error: ', error));
  }
}
