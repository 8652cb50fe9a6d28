/*
 * Manages who may use a residence, and also switches rooms and gives fixed geocoding answers.
 * sendInvitation stores an invitation and mails a link with a token; accept checks that token or a
 * session, deletes the invitation and grants what its fields ask for. A hand-over moves the
 * residence to the person's account, a residence id alone shares it, and an invitation without a
 * residence activates a pending organization membership. Inviting, listing and removing people are
 * left to the owner.
 */
import { Call } from '../http.ts';
import { Refusal } from '../refusal.ts';
import { owns } from '../rights.ts';
import { Fields, Id, parseId, Row, Store } from '../store.ts';
import { Cloud, ok, Operation, Operations } from './operation.ts';

export const residencesOperations: Operations = {
  withoutSession: {
    ...Object.fromEntries(
      ['Invitation', 'QpxInvitation', 'NexaraInvitation'].map((model) => [`${model}.accept`, accept(model)]),
    ),
  },

  withSession: {
    'Residence.addPerson': (cloud, call, residence) => invite(cloud, call, residence),

    'Residence.removePerson': ({ store, persons }, { query, personId }, residence) => {
      ownerOnly(store, personId, residence);
      const invitations = openInvitations(store, residence, query['email']);
      const member = persons.byEmail(query['email']);
      const permissions = member
        ? store.where('ResidentialPermission', { personId: member.id, residenceId: residence.id })
        : [];
      // A person may have an open invitation, a permission or both. One is enough to go on, and
      // whatever is found is removed.
      if (!invitations.length && !permissions.length)
        throw new Refusal(404, 'This person has no access to the residence.');
      for (const { id } of invitations) store.remove('Invitation', id);
      for (const { id } of permissions) store.remove('ResidentialPermission', id);
      // Without this the residence would stay marked as in transfer although nobody can accept it
      // any more.
      if (invitations.some(({ isHandOver }) => isHandOver))
        store.update('Residence', residence.id, { transferPending: false });
      return ok;
    },

    'Residence.listPermissions': ({ store, persons }, { personId }, residence) => {
      ownerOnly(store, personId, residence);
      // Takes the access label first, so that one mapping serves both the owners and the members.
      // It relies on the permission's person existing.
      const entry = (access: string) => (permission: Row) => {
        const { email, firstName, lastName } = store.get('Person', permission.personId)!;
        return { access, status: 'active', invitationId: null, person: { email, firstName, lastName } };
      };
      const { residentialAccountId } = residence;
      // Shared permissions are stored with a null account, so a search for a null account would
      // list members as owners. Hence the check first.
      const owners = residentialAccountId ? store.where('ResidentialPermission', { residentialAccountId }) : [];
      const pending = openInvitations(store, residence).map(({ id, email }) => {
        const invited = persons.byEmail(email);
        // The person is given only if the invited address already has an account; otherwise the
        // entry has just the email.
        const person = invited && { email: invited.email, firstName: invited.firstName, lastName: invited.lastName };
        return {
          access: 'user',
          status: 'pending',
          invitationId: id,
          invitation: { email },
          ...(person && { person }),
        };
      });
      const members = store.where('ResidentialPermission', { residenceId: residence.id });
      return { result: [...owners.map(entry('owner')), ...members.map(entry('user')), ...pending] };
    },

    'ResidentialRoom.turnOn': ({ devices }, _, room) => (devices.switchRoom(room, 'ON'), ok),

    'ResidentialRoom.turnOff': ({ devices }, _, room) => (devices.switchRoom(room, 'OFF'), ok),

    'Geocoder.geocode': () => [{ lat: 40.3916, lng: -111.8508 }],

    'Geocoder.reverse': (_, { query }) => ({
      lat: Number(query['lat']),
      lng: Number(query['lng']),
      normalized: { street: '12 Maple Street', locality: 'Lehi', region: 'UT', postcode: '84043', country: 'US' },
    }),
  },
};

function ownerOnly(store: Store, personId: Id | undefined, residence: Row): void {
  if (!owns(store, personId, residence)) throw new Refusal(404, 'Only the owner of a residence manages its users.');
}

function openInvitations(store: Store, residence: Row, email?: string): Row[] {
  // Without an email each open invitation of the residence matches; with one, case and surrounding
  // blanks do not count.
  const same = (invitation: Row) =>
    email === undefined || invitation.email.toLowerCase() === email.trim().toLowerCase();
  return store.where('Invitation', { residenceId: residence.id }).filter(same);
}

export function invitedAddress({ query }: Call): string {
  const email = (query['email'] ?? '').trim();
  // A loose check after trimming: 'a@b' passes, 'a b@c' and an empty value do not.
  if (!/^\S+@\S+$/.test(email)) throw new Refusal(422, 'A valid email address is needed.');
  return email;
}

function invite(cloud: Cloud, call: Call, residence: Row): Row {
  ownerOnly(cloud.store, call.personId, residence);
  const email = invitedAddress(call);
  for (const { id, isHandOver } of openInvitations(cloud.store, residence, email)) {
    // A new invitation replaces the earlier one to the same address, but a hand-over stays, as
    // removing it here would leave the transfer marked as pending.
    if (!isHandOver) cloud.store.remove('Invitation', id);
  }
  return sendInvitation(cloud, call, residence.name, { email, residenceId: residence.id });
}

/** Stores an invitation and mails the link that accepts it. */
export function sendInvitation({ store, persons }: Cloud, { origin }: Call, place: string, fields: Fields): Row {
  const expiration = new Date(Date.now() + 7 * 24 * 3600_000).toISOString();
  const invitation = store.add('Invitation', { ...fields, expiration });
  // The token carries model and id as one text, such as 'Invitation/5'. accept builds the same
  // text to compare, so the two forms have to change together.
  const { id: token } = persons.issue('invitation', { invitation: `Invitation/${invitation.id}` });
  persons.mail(
    invitation.email,
    `You are invited to ${place}`,
    `${origin}/accept-invitation?invitationId=${invitation.id}&accessTokenId=${token}`,
  );
  return invitation;
}

/** The token is the invitation's own, or that of the invited person's session. */
function accept(model: string): Operation {
  return ({ store, persons }, { path, query }) => {
    const invitation = store.get(model, parseId(model, path[1]));
    const person = invitation && persons.byEmail(invitation.email);
    const token = query['access_token'];
    // The model is part of the compared text, so a token for 'Invitation/5' does not open
    // 'QpxInvitation/5'. If there is no invitation, the next check refuses whatever comes out
    // here.
    const isMeant =
      persons.token(token, 'invitation')?.invitation === `${model}/${invitation?.id}` ||
      (person && persons.token(token)?.personId === person.id);
    if (!invitation || !isMeant) throw new Refusal(404, 'Invitation not found');
    // Thrown before the invitation is removed, so the same link still works once the account
    // exists.
    if (!person) throw new Refusal(422, `Create an account for ${invitation.email} first, then follow the link again.`);
    store.remove(model, invitation.id);
    // A hand-over has a residence id as well, so it has to be tested before the plain share.
    if (invitation.isHandOver) handOver(store, invitation.residenceId, person);
    else if (invitation.residenceId) share(store, invitation.residenceId, person);
    else if (model === 'Invitation') {
      // Memberships refer to rows of Invitation, so an equal id from another model must not
      // activate one.
      for (const { id } of store.where('ResidentialOrganizationPermission', { invitationId: invitation.id })) {
        store.update('ResidentialOrganizationPermission', id, {
          personId: person.id,
          status: 'active',
          invitationId: null,
        });
      }
    }
    return ok;
  };
}

function share(store: Store, residenceId: Id, person: Row): void {
  const permission = { personId: person.id, residenceId };
  // Accepting a second invitation to the same residence adds no duplicate.
  if (store.where('ResidentialPermission', permission).length) return;
  // The null account is what tells a share from an owner's permission.
  store.add('ResidentialPermission', { ...permission, residentialAccountId: null });
}

/** A job becomes the customer's own home, also one that was shared with them before. */
function handOver(store: Store, residenceId: Id, customer: Row): void {
  // The permission without a residence is the one that carries the customer's own account. The
  // customer has to have one, since its account becomes the owner of the residence.
  const [{ residentialAccountId }] = store.where('ResidentialPermission', { personId: customer.id, residenceId: null });
  store.update('Residence', residenceId, {
    residentialAccountId,
    residentialOrganizationId: null,
    transferPending: false,
  });
  // The customer now has the residence through the account; a share left behind would list them
  // twice, as owner and as user.
  for (const { id } of store.where('ResidentialPermission', { personId: customer.id, residenceId })) {
    store.remove('ResidentialPermission', id);
  }
}
