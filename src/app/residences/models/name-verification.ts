import type { ResidentialRoom } from '../../cloud/models/residential-room';

/** What became of a name that somebody typed for a residence or a room. */
export enum NameVerificationResultType {
  SUCCESS = 'SUCCESS',
  ERR_DUPLICATE_NAME = 'ERR_DUPLICATE_NAME',
  ERR_BLANK_NAME = 'ERR_BLANK_NAME',
  ERR_API_FAILURE = 'ERR_API_FAILURE',
  ERR_UNKNOWN_FAILURE = 'ERR_UNKNOWN_FAILURE',
}

export interface NameVerificationResult {
  type: NameVerificationResultType;
  success?: true;
  /** The room that was made under the name. */
  room?: ResidentialRoom;
  error?: unknown;
}

/** Names differ by more than upper and lower case. Records without a name take none. */
export function isNameTaken(name: string, records: readonly { name?: string | null }[]): boolean {
  return records.some((record) => record.name?.toLowerCase() === name.toLowerCase());
}
