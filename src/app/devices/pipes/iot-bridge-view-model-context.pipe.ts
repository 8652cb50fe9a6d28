/*
 * Wraps a bridge in a view context for use in templates.
 */
import { Pipe, PipeTransform } from '@angular/core';
import type { IotBridge } from '../../cloud/models/iot-bridge';
import { IotBridgeViewModelContext } from '../models/accessory-view-model-contexts';

@Pipe({ name: 'iotBridgeViewModelContext' })
export class IotBridgeViewModelContextPipe implements PipeTransform {
  transform(bridge: IotBridge | null | undefined): IotBridgeViewModelContext {
    // Being pure, the pipe keeps one context until another bridge reference arrives.
    return new IotBridgeViewModelContext(() => bridge);
  }
}
