/*
 * On Enter, takes the focus off the element and, in the native app, hides the keyboard too.
 */
import { booleanAttribute, Directive, inject, input } from '@angular/core';
import { Keyboard } from '@capacitor/keyboard';
import { HardbPlatform } from '../../core/platform/hardb-platform';
import { regardless } from '../../core/util/async';

/** The Enter key leaves the field and puts the phone's keyboard away. */
@Directive({ selector: '[appBlurOnEnterKey]', host: { '(keyup.enter)': 'leave($event)' } })
export class BlurOnEnterKeyDirective {
  private readonly platform = inject(HardbPlatform);
  /**
   * Governs the keyboard only; the field loses focus either way. The bare attribute counts as
   * true, the text "false" as false.
   */
  readonly autoHideKeyboardOnEnter = input(true, { transform: booleanAttribute });

  protected async leave(event: Event): Promise<void> {
    (event.target as HTMLElement).blur();
    if (this.platform.isNativeShell && this.autoHideKeyboardOnEnter()) await regardless(Keyboard.hide());
  }
}
