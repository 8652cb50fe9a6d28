import { recordClass } from './record-class';

export interface SchlageLock {
  id: number;
  name: string;
  /** the lock's id at the Schlage service */
  schlageId: string;
}

/** Runs an activity, or only changes the residence's status, when a lock is unlocked or locked. */
export interface SchlageAction {
  id?: number;
  /** `schlageId` of the lock */
  lockId: string;
  schlageIntegrationId: number;
  /** "HOME" when the lock is unlocked, "AWAY" when it is locked */
  isHomeAway: string;
  residentialActivityId?: number | null;
}

/** Links a residence to the Schlage service. */
export interface SchlageIntegration {
  id: number;
}

export const SchlageLock = recordClass<SchlageLock>('SchlageLock');
export const SchlageAction = recordClass<SchlageAction>('SchlageAction');
export const SchlageIntegration = recordClass<SchlageIntegration>('SchlageIntegration');
