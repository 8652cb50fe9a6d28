/*
 * Wraps an accessory in a view context for templates.
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { IotMma } from '../../cloud/models/iot-mma';
import { IotMmaViewModelContext } from '../models/accessory-view-model-contexts';

@Pipe({ name: 'iotMmaViewModelContext' })
export class IotMmaViewModelContextPipe implements PipeTransform {
  transform(accessory: IotMma | null | undefined): IotMmaViewModelContext {
    // The function returns this same record, so changes made in place remain visible.
    return new IotMmaViewModelContext(() => accessory);
  }
}
