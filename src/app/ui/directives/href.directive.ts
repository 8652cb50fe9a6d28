/*
 * Hands the bound address to `openExternal` on a click; without an address the click does nothing,
 * and a blank target is passed on as undefined.
 */
import { Directive, input } from '@angular/core';
import { openExternal } from '../../core/platform/open-external';

/** A tap opens the address outside the app. */
@Directive({ selector: '[appHref]', host: { '(click)': 'open()' } })
export class HrefDirective {
  readonly appHref = input<string | null | undefined>('');
  readonly appHrefTarget = input('_system');

  protected async open(): Promise<void> {
    const address = this.appHref();
    if (address) await openExternal(address, this.appHrefTarget() || undefined);
  }
}
