/*
 * Checks the one-line summary of a user's access: a bare word for a single residence, otherwise
 * counts with pending first and zeros left out.
 */
import { expect, it } from 'vitest';
import { describeAccess, ResidenceUser } from './residence-users';

it.each([
  [['pending'], 'Pending'],
  [['pending', 'active', 'pending'], '2 Pending , 1 Confirmed'],
  [['active', 'active', 'active'], '3 Confirmed'],
])('sums up access by %j', (statuses, text) => {
  const residences = statuses.map((invitationStatus, id) => ({ id, invitationStatus }));
  const user = { email: 'a@b.c', status: statuses[0], residences } as ResidenceUser;
  expect(describeAccess(user, { pending: 'Pending', active: 'Confirmed' })).toBe(text);
});
