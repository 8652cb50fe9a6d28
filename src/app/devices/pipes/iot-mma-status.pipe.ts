/*
 * Gives the bridge status wording a second pipe name, with unchanged behaviour.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { IotBridgeStatusPipe } from './iot-bridge-status.pipe';

@Pipe({ name: 'iotMmaStatus', pure: false })
export class IotMmaStatusPipe extends IotBridgeStatusPipe implements PipeTransform {}
