/*
 * Starts the app's account linking with a choice of right and wrong inputs, and shows how it ends.
 * The form carries the values as JSON, and the page's script looks up the chosen label there. On
 * iOS the launch is a link with a redirect address; on Android it is an intent, whose result the
 * script moves into the query of the return route. With the listed address both platforms
 * therefore end on the same page, while the foreign address only records that it was visited.
 */
import { markup, OutsideRoutes, page, select } from './page.ts';

/**
 * Joins 32 copies of a pair with colons, which makes 32 * 2 + 31 = 95 characters.
 */
const fingerprint = (pair: string) => Array(32).fill(pair).join(':');
const genuine = { packageName: 'example.google.home', signatureSha256: fingerprint('00') };

/** What each choice of the form stands for. The first of each is what the real app would send. */
const choices = {
  client: { production: '0'.repeat(32), development: 'google-dev', QA: 'google-qa', unknown: 'somebody-else' },
  caller: {
    genuine,
    'other package': { ...genuine, packageName: 'example.stranger' },
    'other certificate': { ...genuine, signatureSha256: fingerprint('AB') },
    none: {},
  },
  address: { listed: '/outside/google/return?', foreign: '/outside/google/foreign?' },
};

export const googleRoutes: OutsideRoutes = {
  'GET google/home-app': ({ store }, { query }) =>
    page(
      'Google Home',
      markup`
        ${query['deeplink'] && markup`<p>Opened for ${query['deeplink']}</p>`}
        <form data-choices="${JSON.stringify(choices)}">
          ${select('Client id', 'client', Object.keys(choices.client))}
          ${select('Caller (Android)', 'caller', Object.keys(choices.caller))}
          ${select('Return address (iOS)', 'address', Object.keys(choices.address))}
          <button value="android">Link on Android</button><button value="ios">Link on iOS</button>
        </form>
        <p>Visits to the foreign address: ${store.all('ForeignVisit').length}</p>
        <script type="module">
          import { onResult, prepareLaunch } from '/outside/phone.js';
          const form = document.querySelector('form');
          const chosen = (name) => JSON.parse(form.dataset.choices)[name][form.elements[name].value];
          form.onsubmit = (event) => {
            event.preventDefault();
            const platform = event.submitter.value;
            const query = new URLSearchParams({ client_id: chosen('client'), redirect_uri: location.origin + chosen('address') });
            const intent = { action: 'com.harlund.home.APPFLIP', extras: { CLIENT_ID: chosen('client') } };
            const launch = platform === 'ios' ? { url: 'vudodezerorode://appflip?' + query } : { intent, caller: chosen('caller') };
            open(prepareLaunch(launch, platform));
          };
          onResult((extras) => location.assign('/outside/google/return?' + new URLSearchParams(extras)));
        </script>`,
    ),
  'GET google/return': ({ store, persons }, { query: { AUTHORIZATION_CODE: code, ...error } }) => {
    // A code counts only if it is an unexpired token of the default purpose, session; a reset or
    // invitation token gives no person id.
    const email = store.get('Person', persons.token(code)?.personId)?.['email'];
    // Whatever else the query holds, so "ERROR=x&HINT=y" reads "ERROR x, HINT y".
    const fields = Object.entries(error).map(([name, value]) => `${name} ${value}`);
    // Only an absent code means that nothing was linked. An empty one is still reported as a code,
    // one that opens no account.
    const answer =
      code === undefined
        ? `Not linked: ${fields.join(', ')}`
        : `The code opens ${email ? `the account of ${email}` : 'no account'}`;
    return page("The app's answer", markup`<p role="status">${answer}</p>`);
  },
  'GET google/foreign': ({ store }, { query }) => {
    // Keeps the names of the parameters without their values; the form's page counts these rows.
    store.add('ForeignVisit', { names: Object.keys(query) });
    return page("A stranger's address", markup`<p>The app must never open this address.</p>`);
  },
};
