import { Directive, ElementRef, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { getLoggerForName } from '../../core/util/logging';
import { CustomBackActionService, CustomBackEvent } from './custom-back-action.service';

const logger = getLoggerForName('CustomBackListenerDirective');

/** Hears when the user wants to go back. Inside a modal it keeps the pages behind the modal from hearing it. */
@Directive({ selector: '[appCustomBackListener]' })
export class CustomBackListenerDirective {
  readonly backListenerDisabled = input(false);
  readonly back = output<CustomBackEvent>();

  constructor() {
    inject(CustomBackActionService)
      .onBackFor(inject<ElementRef<Element>>(ElementRef).nativeElement)
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.consumeBackEvent(event));
  }

  private consumeBackEvent(event: CustomBackEvent): void {
    if (this.backListenerDisabled()) logger.trace('consumeBackEvent() listener is disabled, skipping event');
    else this.back.emit(event);
  }
}
