import { recordClass } from './record-class';

export interface AugustLock {
  id: number;
  /** the lock's id at the August service */
  augustId: string;
  name: string;
  houseName: string;
}

/** Runs an activity when the August service unlocks a lock by itself. */
export interface AugustAction {
  id?: number;
  /** `augustId` of the lock */
  lockId: string;
  residentialActivityId: number;
  augustIntegrationId: number;
  eventType: string;
  event: string;
}

/** Links a residence to the August service. */
export interface AugustIntegration {
  id: number;
  augustLocks?: AugustLock[];
  augustActions?: AugustAction[];
}

export const AugustLock = recordClass<AugustLock>('AugustLock');
export const AugustAction = recordClass<AugustAction>('AugustAction');
export const AugustIntegration = recordClass<AugustIntegration>('AugustIntegration');
