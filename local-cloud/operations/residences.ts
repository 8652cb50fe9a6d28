import { Call, Refusal } from '../http.ts';
import { owns } from '../rights.ts';
import { Id, parseId, Row, Store } from '../store.ts';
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
      if (!invitations.length && !permissions.length)
        throw new Refusal(404, 'This person has no access to the residence.');
      for (const { id } of invitations) store.remove('Invitation', id);
      for (const { id } of permissions) store.remove('ResidentialPermission', id);
      if (residence.transferPending) store.update('Residence', residence.id, { transferPending: false });
      return ok;
    },

    'Residence.listPermissions': ({ store, persons }, { personId }, residence) => {
      ownerOnly(store, personId, residence);
      const entry = (access: string) => (permission: Row) => {
        const { email, firstName, lastName } = store.get('Person', permission.personId)!;
        return { access, status: 'active', invitationId: null, person: { email, firstName, lastName } };
      };
      const { residentialAccountId } = residence;
      const owners = residentialAccountId ? store.where('ResidentialPermission', { residentialAccountId }) : [];
      const pending = openInvitations(store, residence).map(({ id, email }) => {
        const invited = persons.byEmail(email);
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
  const same = (invitation: Row) =>
    email === undefined || invitation.email.toLowerCase() === email.trim().toLowerCase();
  return store.where('Invitation', { residenceId: residence.id }).filter(same);
}

export function invite({ store, persons }: Cloud, { query, personId, origin }: Call, residence: Row): Row {
  ownerOnly(store, personId, residence);
  const email = (query['email'] ?? '').trim();
  if (!/^\S+@\S+$/.test(email)) throw new Refusal(422, 'A valid email address is needed.');
  for (const { id } of openInvitations(store, residence, email)) store.remove('Invitation', id);
  const expiration = new Date(Date.now() + 7 * 24 * 3600_000).toISOString();
  const invitation = store.add('Invitation', { email, residenceId: residence.id, expiration });
  const { id: token } = persons.issue('invitation', { invitation: `Invitation/${invitation.id}` });
  persons.mail(
    email,
    `You are invited to ${residence.name}`,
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
    const isMeant =
      persons.token(token, 'invitation')?.invitation === `${model}/${invitation?.id}` ||
      (person && persons.token(token)?.personId === person.id);
    if (!invitation || !isMeant) throw new Refusal(404, 'Invitation not found');
    if (!person) throw new Refusal(422, `Create an account for ${invitation.email} first, then follow the link again.`);
    store.remove(model, invitation.id);
    const permission = { personId: person.id, residenceId: invitation.residenceId };
    if (invitation.residenceId && !store.where('ResidentialPermission', permission).length) {
      store.add('ResidentialPermission', { ...permission, residentialAccountId: null });
    }
    return ok;
  };
}
