/*
 * Links the locks of an August or Schlage account to a residence and turns the lock services'
 * events into activity runs or a new residence status. Both redirect handlers unpack person, token
 * and home from `state` and meet in linkLocks, which checks all of them before it writes the link.
 * The event handlers later search the stored actions by lock and event, the same actions that
 * linkLocks prunes when a lock is gone.
 */
import { Call, Reply } from '../http.ts';
import { LockMaker, redeemLockCode } from '../outside/locks.ts';
import { markup, page, redirect } from '../outside/page.ts';
import { sees } from '../rights.ts';
import { Fields, parseId, Row } from '../store.ts';
import { Cloud, ok, Operations, record } from './operation.ts';

const schlageTriggers = new Map([
  ['unlocked', 'HOME'],
  ['locked', 'AWAY'],
]);

export const integrationsOperations: Operations = {
  withoutSession: {
    'AugustIntegration.redirect': (cloud, call) => {
      const [userId, token, home] = String(call.query['state']).split(':');
      return linkLocks(cloud, call, 'August', { userId, token, home });
    },
    'SchlageIntegration.authorization': (cloud, call) => {
      // Here the token comes before the user id, the reverse of August's order.
      const [token, userId, home] = String(call.query['state']).split(':');
      return linkLocks(cloud, call, 'Schlage', { userId, token, home });
    },
    'AugustIntegration.operation': (cloud, { query }) => {
      const event = { lockId: query['LockID'], eventType: query['EventType'], event: query['Event'] };
      for (const action of cloud.store.where('AugustAction', event)) runActivity(cloud, action);
      return ok;
    },
    'SchlageIntegration.handleEvent': (cloud, { body }) => {
      const { store } = cloud;
      const { lockId, event } = record(body);
      // The event 'locked' becomes AWAY, which both selects the matching actions and serves as the
      // new residence status.
      const isHomeAway = schlageTriggers.get(event);
      for (const action of store.where('SchlageAction', { lockId, isHomeAway })) {
        const integration = store.get('SchlageIntegration', action['schlageIntegrationId']);
        // An action with an activity only runs it; the residence status changes just for one
        // without, and only if its integration is found.
        if (action['residentialActivityId']) runActivity(cloud, action);
        else if (integration) store.update('Residence', integration['residenceId'], { status: isHomeAway });
      }
      return ok;
    },
  },
};

function runActivity({ store, devices }: Cloud, action: Row): void {
  const activity = store.get('ResidentialActivity', action['residentialActivityId']);
  if (activity) devices.run('ResidentialActivity', activity);
}

/** Takes a lock service's answer: stores the home's one link with the account's locks, and sends the phone back to the app. */
function linkLocks(
  { store, persons }: Cloud,
  { query }: Call,
  maker: LockMaker,
  state: Record<string, string | undefined>,
): Reply {
  const refuse = (reason: string, status = 400) => page('Nothing was linked', markup`<p>${reason}</p>`, status);
  if (query['error']) return refuse(`${maker} was not allowed to share the locks.`, 200);
  const grant = redeemLockCode(store, maker, query['code']);
  if (!grant) return refuse('The code is unknown or was used before.');
  const personId = persons.token(state['token'])?.personId;
  // The token has to belong to the person whom the state names. Ids are compared as text because
  // the state is text.
  if (personId === undefined || String(personId) !== state['userId']) return refuse('This person is not signed in.');
  const home = store.get('Residence', parseId('Residence', state['home'] ?? ''));
  if (!home || !sees(store, personId, 'Residence', home)) return refuse('This person has no such residence.');

  const name = maker.toLowerCase();
  // An existing link is reused, so its id stays the same and the actions that refer to it survive
  // linking again.
  const [linked] = store.where(`${maker}Integration`, { residenceId: home.id });
  const owner: Fields = {
    [`${name}IntegrationId`]: (linked ?? store.add(`${maker}Integration`, { residenceId: home.id })).id,
  };
  // The old locks go before the new ones come, so linking again replaces the list instead of
  // doubling it.
  for (const lock of store.where(`${maker}Lock`, owner)) store.remove(`${maker}Lock`, lock.id);
  for (const lock of grant.locks) store.add(`${maker}Lock`, { ...lock, ...owner });
  for (const action of store.where(`${maker}Action`, owner)) {
    // Actions name a lock by the maker's own id, not by the row just replaced, so those of locks
    // still granted stay valid.
    if (!grant.locks.some((lock) => lock[`${name}Id`] === action['lockId'])) store.remove(`${maker}Action`, action.id);
  }
  return redirect(`${grant.origin}/outside/phone`, { link: `vudodezerorode://${name}_integration/o_auth` });
}
