/** A feature that the cloud opens to all users, or to testers only. */
export interface HcsApp {
  id: string;
  /** "BETA", "ALPHA" or "INTERNAL"; anything else opens it to everybody */
  releaseRestriction?: string | null;
}
