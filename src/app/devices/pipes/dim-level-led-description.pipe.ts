import { Pipe, PipeTransform } from '@angular/core';
import { dimLedChoices } from '../models/device-settings';
import { StatusLedDescriptionPipe } from './status-led-description.pipe';

/** How long the LED bar of a dimmer stays lit with this setting. */
@Pipe({ name: 'dimLevelLedDescription' })
export class DimLevelLedDescriptionPipe implements PipeTransform {
  private readonly descriptions = new StatusLedDescriptionPipe();

  transform(value: unknown): string {
    return this.descriptions.transform(dimLedChoices, value);
  }
}
