import { recordClass } from './record-class';

/** One step of an activity, a scene or a schedule. */
export interface ResidentialAction {
  id?: number;
  /** "IotSwitch", "ResidentialRoom" or "ResidentialScene" */
  targetModelName: string;
  targetModelId: number;
  /** "properties" when the value is JSON text, "power" when it is the bare power */
  targetProperty: string;
  targetValue: string;
  order?: number;
  residentialActivityId?: number | null;
  residentialSceneId?: number | null;
  residentialScheduleId?: number | null;
}

export const ResidentialAction = recordClass<ResidentialAction>('ResidentialAction');
