/** One value that the cloud keeps for a person and an app. */
export interface Preference {
  id?: number;
  personId?: number;
  appId: string;
  /** the value's full key */
  name: string;
  value: string;
}
