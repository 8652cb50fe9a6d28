import { Reply } from '../http.ts';
import { visibleRecord } from '../rights.ts';
import { parseId } from '../store.ts';
import { Cloud, Operations } from './operation.ts';

export const integrationsOperations: Operations = {
  withoutSession: {
    'AugustIntegration.redirect': (cloud, { query }) => {
      const [, token, residenceId] = String(query['state']).split(':');
      return linkLocks(cloud, 'AugustIntegration', token, residenceId, '/august');
    },

    'SchlageIntegration.authorization': (cloud, { query }) => {
      const [token, , residenceId] = String(query['state']).split(':');
      return linkLocks(cloud, 'SchlageIntegration', token, residenceId, '/schlage');
    },
  },
};

function linkLocks(
  { store, persons }: Cloud,
  model: string,
  token: string,
  residenceId: string,
  location: string,
): Reply {
  const residence = visibleRecord(
    store,
    persons.token(token)?.personId,
    'Residence',
    parseId('Residence', residenceId ?? ''),
  );
  if (!store.where(model, { residenceId: residence.id }).length) store.add(model, { residenceId: residence.id });
  return new Reply(302, { location });
}
