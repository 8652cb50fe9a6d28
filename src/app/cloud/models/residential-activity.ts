import { recordClass } from './record-class';
import type { ResidentialAction } from './residential-action';

/** A scene of the whole residence. */
export interface ResidentialActivity {
  id: number;
  name: string;
  customIcon?: string | null;
  position?: number;
  /** Made for a button of a four-button controller; the lists leave it out. */
  isButtonActivity?: boolean;
  isAlexaDiscoverable?: boolean;
  /** Id of the residence whose home (or away) activity this is. */
  onHomeId?: number | null;
  onAwayId?: number | null;
  nestActivityId?: number | null;
  residenceId?: number;
  residentialActions?: ResidentialAction[];
}

export const ResidentialActivity = recordClass<ResidentialActivity>('ResidentialActivity');
