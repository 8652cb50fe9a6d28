/** An event of a residence that a person wants to be told about. */
export interface NotificationTrigger {
  id?: number;
  personId: number;
  residenceId: number;
  event: string;
  appId: string;
}
