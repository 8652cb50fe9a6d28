import type { IotButton } from './iot-button';
import { recordClass } from './record-class';

/** A wall device: switch, dimmer, fan, plug, receptacle or four-button controller. */
export interface IotSwitch {
  id: number;
  name: string;
  /** model code */
  model: string;
  serial: string;
  mac?: string;
  localIP?: string;
  /** installed firmware */
  version?: string;
  /** firmware that the device holds ready; empty when none */
  downloaded?: string;
  connected?: boolean;
  residenceId?: number | null;
  residentialRoomId?: number | null;
  /** serial of the bridge behind which a two-wire device stands */
  iotBridgeSerial?: string | null;
  /** "ON" or "OFF" */
  power?: string;
  /** percent; a fan's speed on fan controllers */
  brightness?: number;
  canSetLevel?: boolean;
  minLevel?: number;
  maxLevel?: number;
  presetLevel?: number;
  /** name of the icon that the user chose */
  customType?: string | null;
  /** for display only, never sent */
  customName?: string;
  /** seconds; 0 is off */
  autoOffTime?: number;
  statusLED?: number;
  /** seconds that the level bar stays lit; 255 is always */
  dimLED?: number;
  loadType?: number;
  /** tenths of a second */
  fadeOnTime?: number;
  fadeOffTime?: number;
  /** seconds left of blinking; the device counts it back to 0 */
  identify?: number;
  ota?: boolean;
  apply_ota?: string | number;
  otaStatus?: string | number | null;
  isRandomEnabled?: boolean;
  lang?: string;
  audio_cue?: boolean;
  configuredAmazon?: boolean;
  /** 0 occupancy, 1 vacancy */
  motionMode?: number;
  /** minutes */
  motionTimeout?: number;
  motionDisable?: boolean;
  /** minutes; 0 is for good */
  motionDisableTime?: number;
  motionSensitivity?: number;
  motionAmbientThr?: number;
  motionAmbient?: number;
  motionGuidelight?: boolean;
  motionOccupied?: boolean;
  motionNightMode?: number;
  motionNightLevel?: number;
  /** hour and minute as two bytes */
  motionNightBegin?: number;
  motionNightEnd?: number;
  motionTest?: boolean;
  iotButtons?: IotButton[];
}

export const IotSwitch = recordClass<IotSwitch>('IotSwitch');
