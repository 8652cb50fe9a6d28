import type { PermissionEntry, Residence } from '../../cloud/models/residence';

/** A residence with what one person's entry on it says. */
export type SharedResidence = Residence & { invitationId: number | null; invitationStatus?: string };

/** Somebody with whom the person shares at least one residence, as the first of their entries tells. */
export interface ResidenceUser extends PermissionEntry {
  email: string;
  residences: SharedResidence[];
  fullName?: string;
  residencesByAccess?: { pending: SharedResidence[]; accepted: SharedResidence[]; uninvited: Residence[] };
}

/** The people and open invitations of one residence. */
export interface ResidencePermissions {
  residence: Residence;
  result: PermissionEntry[];
}

export const emailOf = ({ invitation, person }: PermissionEntry) => invitation?.email ?? person?.email;

/** One user an address, in the order in which the addresses come up. Owners are left out. */
export function collectResidenceUsers(lists: readonly ResidencePermissions[]): ResidenceUser[] {
  const users = new Map<string, ResidenceUser>();
  for (const { residence, result } of lists) {
    for (const entry of result) {
      const email = emailOf(entry);
      if (!email || entry.access === 'owner') continue;
      const user = users.get(email) ?? { ...entry, email, residences: [] };
      users.set(email, user);
      if (user.residences.some(({ id }) => id === residence.id)) continue;
      const { invitationId = null, status: invitationStatus } = entry;
      user.residences.push({ ...residence, invitationId, invitationStatus });
    }
  }
  return [...users.values()];
}

/** What a user may see of the person's own residences, and which of these they have nothing to do with. */
export function residencesByAccess({ residences }: ResidenceUser, owned: readonly Residence[]) {
  return {
    accepted: residences.filter(({ invitationStatus }) => invitationStatus === 'active'),
    pending: residences.filter(({ invitationStatus }) => invitationStatus === 'pending'),
    uninvited: owned.filter(({ id }) => !residences.some((shared) => shared.id === id)),
  };
}

export const fullNameOf = ({ person }: ResidenceUser): string =>
  [person?.firstName, person?.lastName].filter(Boolean).join(' ');

/** One word for a single residence, else the numbers: "2 Pending , 1 Confirmed". */
export function describeAccess(user: ResidenceUser, words: Partial<Record<string, string>>): string {
  if (user.residences.length === 1) return words[user.status ?? ''] ?? '';
  const { accepted, pending } = residencesByAccess(user, []);
  const counts = [
    pending.length && `${pending.length} ${words['pending']} `,
    accepted.length && `${accepted.length} ${words['active']}`,
  ];
  return counts.filter(Boolean).join(', ');
}
