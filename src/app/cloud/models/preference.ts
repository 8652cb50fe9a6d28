/** One setting that the cloud keeps for a person. The preference manager decides about its further members. */
export interface Preference {
  id?: number;
  personId?: number;
  appId?: string;
  [member: string]: unknown;
}
