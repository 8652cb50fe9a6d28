/*
 * Merges the route tables of the outside services into one and finds the handler for a call. The
 * lookup key is the method, a space and the joined path; the first entry that fits is called with
 * the cloud and the call, and its result is passed on unchanged.
 */
import { readFileSync } from 'node:fs';
import { Call, Reply } from '../http.ts';
import { Cloud } from '../operations/operation.ts';
import { Refusal } from '../refusal.ts';
import { alexaRoutes } from './alexa.ts';
import { amazonRoutes } from './amazon.ts';
import { googleRoutes } from './google.ts';
import { lockRoutes } from './locks.ts';
import { mailRoutes } from './mail.ts';
import { markup, OutsideRoutes, page } from './page.ts';

/**
 * Read once as the module loads, so an edit to the script shows only after a restart.
 */
const phoneScript = readFileSync(new URL('./phone.js', import.meta.url));

/**
 * A later table replaces an equal key of an earlier one, so method and path have to be unique
 * across the tables.
 */
const routes: OutsideRoutes = {
  ...mailRoutes,
  ...lockRoutes,
  ...amazonRoutes,
  ...alexaRoutes,
  ...googleRoutes,
  'GET help/hc/*': (_, { path }) => page('Help centre', markup`<p>${path.slice(1).join('/')}</p>`),
  'GET phone.js': () => new Reply(200, { 'content-type': 'text/javascript; charset=utf-8' }, phoneScript),
  'GET phone': (_, { query }) =>
    page(
      'Hand the phone a link',
      markup`
        <form><label>Link <input name="link" size="40" value="${query['link']}"></label><button>Open</button></form>
        <p role="status"></p>
        <script type="module">
          import { openLink } from '/outside/phone.js';
          const link = document.querySelector('input').value;
          if (link && (await openLink(link))) document.querySelector('[role=status]').append('The app has the link. Go back to its tab.');
        </script>`,
    ),
  'GET ': () =>
    page(
      'Outside services',
      markup`<ul>
        <li><a href="/outside/mail">Mail</a>: what the cloud has sent, to whomever</li>
        <li>August and Schlage: "Integrate" on the phone app's Integrations page opens their sign-in.
          <a href="/outside/locks">Work the linked locks</a></li>
        <li>Login with Amazon: opens while a voice dimmer is signed in. <a href="/outside/alexa">Alexa's regions and skill</a></li>
        <li><a href="/outside/google/home-app/">Google Home</a></li>
        <li><a href="/outside/help/hc/en-us">Help centre</a></li>
        <li><a href="/outside/phone">Hand the phone a link</a></li>
      </ul>`,
    ),
};

/** The services that the app and the cloud work with. `call.path` is what follows "/outside/". */
export function answerOutside(cloud: Cloud, call: Call): unknown {
  const wanted = `${call.method} ${call.path.join('/')}`;
  // Keys are tried in the order of the table, so a wildcard placed before a more exact key would
  // hide it.
  const name = Object.keys(routes).find((each) =>
    each.endsWith('*') ? wanted.startsWith(each.slice(0, -1)) : each === wanted,
  );
  // A known path with another method is refused here too, since the method is part of the key.
  if (name === undefined) throw new Refusal(404, 'There is no such stand-in.');
  return routes[name](cloud, call);
}
