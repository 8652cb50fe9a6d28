import type { IotSwitch } from './iot-switch';
import { recordClass } from './record-class';
import type { ResidentialScene } from './residential-scene';

export interface ResidentialRoom {
  id: number;
  name: string;
  residenceId?: number;
  /** "ON" or "OFF", worked out in the app from the room's devices */
  power?: string;
  iotSwitches?: IotSwitch[];
  residentialScenes?: ResidentialScene[];
}

export const ResidentialRoom = recordClass<ResidentialRoom>('ResidentialRoom');
