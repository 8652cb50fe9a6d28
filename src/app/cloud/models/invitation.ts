/** An invitation to a residence that nobody has accepted yet. */
export interface Invitation {
  id: number;
  residenceId: number;
  email: string;
  expiration?: string;
}
