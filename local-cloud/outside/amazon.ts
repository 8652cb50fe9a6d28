/*
 * Plays the consent step of the account login and both ends of its one-time code. The consent page
 * posts its own query string to the codes route, which files the serial and the challenge under a
 * fresh code. The page then passes that code to its parent window as a message. exchangeAmazonCode
 * later trades it for a token, and the two halves share nothing but the AmazonCode rows in the
 * store.
 */
import { randomBytes } from 'node:crypto';
import { record } from '../operations/operation.ts';
import { Fields, Store } from '../store.ts';
import { markup, OutsideRoutes, page } from './page.ts';

const client = { clientId: 'amzn1.application-oa2-client.local', redirectURI: 'amzn://com.harlund.home' };

/** A device's trade of the code that the phone gave it for its access token. A code works once, and for one device. */
export function exchangeAmazonCode(
  store: Store,
  given: Fields,
  device: { serial: string; codeChallenge: string },
): string | undefined {
  const code = store.get('AmazonCode', given['authorizationCode']);
  if (!code) return undefined;
  // Removed before the checks, so a trade with a wrong serial, challenge, client or address uses
  // the code up too.
  store.remove('AmazonCode', code.id);
  const isOwn = code['serial'] === device.serial && code['codeChallenge'] === device.codeChallenge;
  if (!isOwn || given['clientId'] !== client.clientId || given['redirectUri'] !== client.redirectURI) return undefined;
  const token = `Atza-${randomBytes(24).toString('hex')}`;
  // The token itself is the row's id, so the token alone is enough to find the serial it was given
  // to.
  store.add('AmazonToken', { serial: device.serial }, token);
  return token;
}

export const amazonRoutes: OutsideRoutes = {
  // The simulated phone shows this page in a frame, and gets the person's answer as a message.
  'GET amazon/consent': (_, { query }) =>
    page(
      'Login with Amazon',
      markup`
        <p>May the device ${query['serial']} use Alexa with your account?</p>
        <button id="allow">Allow</button><button id="cancel">Cancel</button>
        <script>
          const answer = (authorization) => parent.postMessage({ authorization }, '*');
          const body = JSON.stringify(Object.fromEntries(new URLSearchParams(location.search)));
          document.querySelector('#cancel').onclick = () => answer();
          document.querySelector('#allow').onclick = async () => {
            const reply = await fetch('/outside/amazon/codes', { method: 'POST', body });
            answer(reply.ok ? await reply.json() : undefined);
          };
        </script>`,
    ),
  'POST amazon/codes': ({ store }, { body }) => {
    const { serial, codeChallenge } = record(body);
    const authorizationCode = randomBytes(16).toString('hex');
    store.add('AmazonCode', { serial, codeChallenge }, authorizationCode);
    // The client id and address go along because the exchange compares both with these same
    // values.
    return { ...client, authorizationCode };
  },
};
