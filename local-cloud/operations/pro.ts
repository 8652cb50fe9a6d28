import { Refusal } from '../http.ts';
import { Fields, Store } from '../store.ts';
import { ok, Operations } from './operation.ts';
import { invite } from './residences.ts';

export const proOperations: Operations = {
  withSession: {
    'Residence.transferToOwner': (cloud, call, residence) => {
      const invitation = invite(cloud, call, residence);
      cloud.store.update('Residence', residence.id, { transferPending: true });
      return invitation;
    },

    'Residence.getRewardPointsTotal': ({ store }, _, residence) => points(store, { residenceId: residence.id }),

    'ResidentialOrganization.getAvailableRewardPointsTotal': ({ store }, _, organization) =>
      points(store, { residentialOrganizationId: organization.id }),

    'ResidentialOrganization.listPermissions': ({ store }, _, organization) => ({
      result: store
        .where('ResidentialOrganizationPermission', { residentialOrganizationId: organization.id })
        .map((permission) => {
          const { firstName, lastName, email } = store.get('Person', permission.personId)!;
          return { ...permission, person: { firstName, lastName, email } };
        }),
    }),

    'ResidentialOrganization.addPerson': ({ store, persons }, { query }, organization) => {
      const member = persons.byEmail(query['email']);
      if (!member) throw new Refusal(404, 'There is no account with this email address.');
      const permission = { personId: member.id, residentialOrganizationId: organization.id };
      const [existing] = store.where('ResidentialOrganizationPermission', permission);
      return (
        existing ??
        store.add('ResidentialOrganizationPermission', { ...permission, status: 'active', access: query['access'] })
      );
    },

    'ResidentialOrganization.removePerson': ({ store, persons }, { query }, organization) => {
      const personId = persons.byEmail(query['email'])?.id ?? null;
      const found = store.where('ResidentialOrganizationPermission', {
        personId,
        residentialOrganizationId: organization.id,
      });
      if (!found.length) throw new Refusal(404, 'This person is no member of the organization.');
      for (const { id } of found) store.remove('ResidentialOrganizationPermission', id);
      return ok;
    },
  },
};

function points(store: Store, owner: Fields) {
  const transactions = store.where('ProRewardsTransaction', owner);
  return { total: transactions.reduce((total, { points: earned }) => total + earned, 0) };
}
