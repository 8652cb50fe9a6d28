import { Directive, inject, input } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { ModalManagerService } from '../../ui/modals/modal-manager.service';

const logger = getLoggerForName('IotSwitchModalTriggerDirective');

/** A tap opens the control of a device, given by its id or its view model. */
@Directive({ selector: '[appIotSwitchModalTrigger]', host: { '(click)': 'open()' } })
export class IotSwitchModalTriggerDirective {
  private readonly modals = inject(ModalManagerService);
  readonly appIotSwitchModalTrigger = input.required<number | { id: number }>();

  protected async open(): Promise<void> {
    const device = this.appIotSwitchModalTrigger();
    try {
      await this.modals.openIotSwitchModalById(typeof device === 'object' ? device.id : device);
    } catch (error) {
      logger.error('open(): ', error);
    }
  }
}
