import { Directive, inject, input } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { CustomBackActionService } from './custom-back-action.service';

const logger = getLoggerForName('CustomBackTriggerDirective');

/** A tap on the element asks to go back. */
@Directive({ selector: '[appCustomBackTrigger]', host: { '(click)': 'onClick($event)' } })
export class CustomBackTriggerDirective {
  private readonly backAction = inject(CustomBackActionService);

  /** Names the trigger in the log. */
  readonly appCustomBackTrigger = input<unknown>('');
  readonly backTriggerDisabled = input(false);

  async onClick($event: Event): Promise<void> {
    if (this.backTriggerDisabled()) {
      logger.trace('emitBackEvent() trigger is disabled, skipping emission');
      return;
    }
    try {
      const buttonId = String(this.appCustomBackTrigger());
      await this.backAction.emitBackEvent({ $event, buttonId, isHardwareSource: false });
    } catch (error) {
      logger.error('performOperation() error: ', error);
    }
  }
}
