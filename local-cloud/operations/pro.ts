/*
 * Serves organizations: handing a job over to its owner, reward points and memberships. No total
 * of points is stored; enrollments add positive transactions, redemptions negative ones, and
 * points() sums those of a residence or an organization. A membership is a permission row that
 * starts as pending and is tied to an invitation, whose acceptance makes it active. Adding and
 * removing a person both find such rows by email.
 */
import { Refusal } from '../refusal.ts';
import { visibleRecord } from '../rights.ts';
import { Fields, Row, Store } from '../store.ts';
import { ok, Operations } from './operation.ts';
import { invitedAddress, sendInvitation } from './residences.ts';

const pointsPerDevice = 50;
const smallestGiftCard = 250;

export const proOperations: Operations = {
  withSession: {
    'Residence.transferToOwner': (cloud, call, job) => {
      const { store } = cloud;
      if (!job.residentialOrganizationId) throw new Refusal(422, 'Only the job of an organization can be handed over.');
      // Seeing the job is not enough: the caller has to see the organization that holds it too.
      visibleRecord(store, call.personId, 'ResidentialOrganization', job.residentialOrganizationId);
      // The address is checked before anything is removed, so a bad one leaves the earlier
      // invitation in force.
      const email = invitedAddress(call);
      const handOver = { residenceId: job.id, isHandOver: true };
      // Earlier hand-over invitations go first, so only the newest link can complete the transfer.
      for (const { id } of store.where('Invitation', handOver)) store.remove('Invitation', id);
      const invitation = sendInvitation(cloud, call, job.name, { ...handOver, email });
      // The flag stays until the customer accepts or the invitation is withdrawn through
      // Residence.removePerson.
      store.update('Residence', job.id, { transferPending: true });
      return invitation;
    },

    'Residence.getRewardPointsTotal': ({ store }, _, residence) => points(store, { residenceId: residence.id }),

    'ResidentialOrganization.getAvailableRewardPointsTotal': ({ store }, _, organization) =>
      points(store, { residentialOrganizationId: organization.id }),

    'ResidentialOrganization.redeemPoints': ({ store, persons }, { query, personId }, organization) => {
      const owner = { residentialOrganizationId: organization.id };
      const wanted = Number(query['points']);
      // The negated comparison also refuses NaN, which a missing or non-numeric value gives. 500
      // passes, while 300 fails because it leaves a remainder of 50.
      if (!(wanted > 0) || wanted % smallestGiftCard)
        throw new Refusal(422, `Points are redeemed in steps of ${smallestGiftCard}.`);
      if (wanted > points(store, owner).total) throw new Refusal(422, 'There are not enough points.');
      persons.mail(store.get('Person', personId)!.email, `You have redeemed ${wanted} points`);
      // The negative row is what lowers the balance: 600 points less 500 leave 100. It names no
      // residence, so the totals of the residences stay as they were.
      return store.add('ProRewardsTransaction', { ...owner, activityType: 'redemption', points: -wanted });
    },

    'ResidentialOrganization.listPermissions': ({ store }, _, organization) => ({
      result: permissionsOf(store, organization).map((permission) => {
        const member = store.get('Person', permission.personId);
        // A permission whose person is not found is still listed, just without personal data.
        const person = member && { firstName: member.firstName, lastName: member.lastName, email: member.email };
        return { ...permission, person };
      }),
    }),

    'ResidentialOrganization.addPerson': (cloud, call, organization) => {
      const { store, persons } = cloud;
      const email = invitedAddress(call);
      const earlier = permissionsFor(store, organization, email);
      if (earlier.some(({ status }) => status === 'active')) throw new Refusal(422, 'This person is a member already.');
      // Only permissions that are not active get this far. They go with their invitations, so that
      // inviting again does not pile up pending rows.
      for (const permission of earlier) withdraw(store, permission);
      // The invitation id is how acceptance finds this row again; it then fills in the person, who
      // is null here if the address has no account yet.
      return store.add('ResidentialOrganizationPermission', {
        residentialOrganizationId: organization.id,
        personId: persons.byEmail(email)?.id ?? null,
        invitationId: sendInvitation(cloud, call, organization.name, { email }).id,
        access: call.query['access'],
        status: 'pending',
      });
    },

    'ResidentialOrganization.removePerson': ({ store }, { query }, organization) => {
      const found = permissionsFor(store, organization, query['email'] ?? '');
      if (!found.length) throw new Refusal(404, 'This person is no member of the organization.');
      for (const permission of found) withdraw(store, permission);
      return ok;
    },
  },
};

/** A device that comes into a job earns points, once in its life. */
export function creditEnrollment(store: Store, device: Row, { id, residentialOrganizationId }: Row): void {
  // A device without a serial is remembered by its id instead.
  const serial = device.serial ?? device.id;
  // The search is by serial alone, so a device credited to one organization earns nothing when it
  // later comes to another.
  if (!residentialOrganizationId || store.where('ProRewardsTransaction', { serial }).length) return;
  store.add('ProRewardsTransaction', {
    residentialOrganizationId,
    residenceId: id,
    activityType: 'enrollment',
    deviceModel: device.model,
    serial,
    points: pointsPerDevice,
  });
}

function points(store: Store, owner: Fields) {
  const transactions = store.where('ProRewardsTransaction', owner);
  return { total: transactions.reduce((total, { points: earned }) => total + earned, 0) };
}

const permissionsOf = (store: Store, { id }: Row) =>
  store.where('ResidentialOrganizationPermission', { residentialOrganizationId: id });

/** Of the member with this address, or of whoever was invited under it. */
function permissionsFor(store: Store, organization: Row, email: string): Row[] {
  return permissionsOf(store, organization).filter(({ personId, invitationId }) => {
    // The account's present address counts before the invited one, which matters only when no
    // person is found.
    const holder = store.get('Person', personId) ?? store.get('Invitation', invitationId);
    return holder?.email.toLowerCase() === email.trim().toLowerCase();
  });
}

/** The homes that the person made stay with their account as well as with the organization. */
function withdraw(store: Store, { id, invitationId }: Row): void {
  // With the invitation gone, the mailed link finds nothing to accept.
  store.remove('Invitation', invitationId);
  store.remove('ResidentialOrganizationPermission', id);
}
