import type { Person } from './models/person';

/** A signed-in person's access to the cloud. The order of the members is the order of their storage keys. */
export class CloudAccessToken {
  id: string | null = null;
  /** seconds */
  ttl: number | null = null;
  scopes: string[] | null = null;
  created: string | null = null;
  userId: number | null = null;
  /** the person, or its JSON text */
  user: Person | string | null = null;
  rememberMe: boolean | null = null;

  constructor(fields?: Partial<CloudAccessToken>) {
    Object.assign(this, fields);
  }
}
