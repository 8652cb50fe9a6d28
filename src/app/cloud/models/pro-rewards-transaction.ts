/**
 * Points booked for one activity; a plain shape without a runtime class, so `new` cannot make one.
 */
export interface ProRewardsTransaction {
  id?: number;
  activityType: string;
  deviceModel?: string;
  created: string;
  points: number;
}
