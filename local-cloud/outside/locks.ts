/*
 * Plays the sign-in of two lock makers and the events of the locks linked through it. authorize
 * runs twice for one sign-in: first it shows the accounts, then, with the chosen one in the query,
 * it files a code and redirects back. redeemLockCode turns that code into the account's locks, and
 * the LockCode rows are all that the two share. lockEvents lists the locks that the store holds by
 * then, with buttons that post events to the cloud.
 */
import { randomBytes } from 'node:crypto';
import { Call } from '../http.ts';
import { Cloud } from '../operations/operation.ts';
import { Fields, Store } from '../store.ts';
import { markup, OutsideRoutes, page, redirect } from './page.ts';

export type LockMaker = 'August' | 'Schlage';

interface LockService {
  /** Where the cloud takes the answer. */
  endpoint: string;
  /** What an authorization's address must carry. */
  expected: Record<string, string>;
  /**
   * Builds a lock in the maker's own field names.
   */
  describe(id: string, name: string): Fields;
}

/**
 * A new LockMaker does not compile until it has an entry here.
 */
const services: Record<LockMaker, LockService> = {
  August: {
    endpoint: '/api/AugustIntegrations/redirect',
    expected: { client_id: '00000000-0000-4000-8000-000000000000' },
    describe: (augustId, name) => ({ augustId, name, houseName: 'Maple Street' }),
  },
  Schlage: {
    endpoint: '/api/SchlageIntegrations/authorization',
    expected: { client_id: '0000000000000000000000000', response_type: 'code', scope: 'openid email' },
    describe: (schlageId, name) => ({ schlageId, name }),
  },
};

/**
 * Each key is at once a button's text, the value that the form sends back and what a code's row
 * stores. An empty list is a valid account, unlike a name that is absent.
 */
const accounts = new Map([
  ['Account with two locks', ['Front Door', 'Back Door']],
  ['Account with one lock', ['Cabin Door']],
  ['Account without locks', []],
]);

/** The locks of the account that a code was given for, and where that happened. A code works once. */
export function redeemLockCode(
  store: Store,
  maker: LockMaker,
  code?: string,
): { locks: Fields[]; origin: string } | undefined {
  const grant = store.get('LockCode', code);
  // Tested before the removal, so a code shown to the wrong maker still works with the right one.
  // An unknown code fails here as well.
  if (grant?.['maker'] !== maker) return undefined;
  store.remove('LockCode', grant.id);
  // Ids follow from maker and name alone, so linking again gives the same ones: "Front Door" of
  // August becomes "august-front-door".
  const idOf = (name: string) => `${maker}-${name.replace(' ', '-')}`.toLowerCase();
  // The account is sure to be found, as authorize files a code only for a name in the map.
  return {
    locks: accounts.get(grant['account'])!.map((name) => services[maker].describe(idOf(name), name)),
    origin: grant['origin'],
  };
}

function authorize(maker: LockMaker, { store }: Cloud, { query, origin }: Call) {
  const { endpoint, expected } = services[maker];
  const { account, redirect_uri: redirectUri, state = '' } = query;
  const ownEndpoints = ['', 'dev.', 'qa.'].map(
    (cloud) => `http://${cloud}localhost:${new URL(origin).port}${endpoint}`,
  );
  const wrong = Object.keys(expected).find((name) => query[name] !== expected[name]);
  // Answers with a page and not a redirect, because the return address may be the very part that
  // is wrong.
  if (wrong || !ownEndpoints.includes(redirectUri)) {
    return page(`${maker} refuses`, markup`<p>The request has a wrong ${wrong ?? 'redirect_uri'}.</p>`, 400);
  }
  if (account === undefined) {
    // Submitting the form replaces the address's whole query, so the first one has to travel in
    // hidden fields, or the second pass would fail the checks above.
    const kept = Object.entries(query).map(
      ([name, value]) => markup`<input type="hidden" name="${name}" value="${value}">`,
    );
    const choices = [...accounts.keys(), 'Deny'].map(
      (name) => markup`<button name="account" value="${name}">${name}</button>`,
    );
    return page(`Sign in to ${maker}`, markup`<p>Which account may My Harlund use?</p><form>${kept}${choices}</form>`);
  }
  // "Deny" is no key of the map, so that button ends here, as does any unknown name.
  if (!accounts.has(account)) return redirect(redirectUri, { error: 'access_denied', state });
  const code = randomBytes(16).toString('hex');
  store.add('LockCode', { maker, account, origin }, code);
  return redirect(redirectUri, { code, state });
}

function lockEvents({ store }: Cloud) {
  const button = (text: string, address: string, body: object = {}) =>
    markup`<button data-address="${address}" data-body="${JSON.stringify(body)}">${text}</button>`;
  const group = (name: string, buttons: unknown) => markup`<fieldset><legend>${name}</legend>${buttons}</fieldset>`;
  // An August event travels in the query with "{}" as its body, a Schlage event in the JSON body.
  const groups = [
    ...store.all('AugustLock').map(({ name, augustId }) => {
      const event = new URLSearchParams({ LockID: augustId, EventType: 'operation', Event: 'unlocked' });
      return group(`August ${name}`, button('Auto-unlock', `/api/AugustIntegrations/operation?${event}`));
    }),
    ...store
      .all('SchlageLock')
      .map(({ name, schlageId: lockId }) =>
        group(`Schlage ${name}`, [
          button('Unlock', '/api/SchlageIntegrations/handleEvent', { lockId, event: 'unlocked' }),
          button('Lock', '/api/SchlageIntegrations/handleEvent', { lockId, event: 'locked' }),
        ]),
      ),
  ];
  return page(
    'Linked locks',
    markup`${groups.length ? groups : 'No lock is linked.'}
      <p role="status"></p>
      <script>
        const outcome = document.querySelector('[role=status]');
        addEventListener('click', async ({ target: { dataset } }) => {
          if (!dataset.address) return;
          outcome.textContent = '';
          const reply = await fetch(dataset.address, { method: 'POST', body: dataset.body });
          outcome.textContent = reply.ok ? 'The cloud was told.' : 'The cloud answered ' + reply.status + '.';
        });
      </script>`,
  );
}

export const lockRoutes: OutsideRoutes = {
  'GET august/authorization': (cloud, call) => authorize('August', cloud, call),
  'GET schlage/oauth2/authorize': (cloud, call) => authorize('Schlage', cloud, call),
  'GET locks': lockEvents,
};
