import { afterNextRender, Directive, ElementRef, inject, output } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import type { Address } from '../models/places';
import { GoogleApiService } from '../services/google-api.service';

const logger = getLoggerForName('AddressSuggestionsDirective');

/** Offers places while somebody types into the text field of its host. Without the maps service it stays a plain field. */
@Directive({ selector: '[appAddressSuggestions]' })
export class AddressSuggestionsDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly places = inject(GoogleApiService);

  readonly addressPick = output<Address>();

  constructor() {
    afterNextRender(
      () => void this.attach().catch((error) => logger.warn('the address field has no suggestions: ', error)),
    );
  }

  private async attach(): Promise<void> {
    await this.places.initialize();
    const input = await this.host.querySelector('ion-input')!.getInputElement();
    this.places.attachAutocomplete(input, (address) => this.addressPick.emit(address));
  }
}
