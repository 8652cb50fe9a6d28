/*
 * Plays the Amazon side of linking an Alexa skill, for a single account whose region and behaviour
 * are set on a small page. The routes of the regions all lead to api(), which checks the bearer
 * token and then picks skill enablement, the endpoint list or the event intake by path. Page and
 * API share the AlexaAccount row, so a choice saved on the page changes the API's next answers. An
 * enabled skill is a row under its skill id, which the page lists too.
 */
import { Call, Reply } from '../http.ts';
import { Cloud, record } from '../operations/operation.ts';
import { Refusal } from '../refusal.ts';
import { Store } from '../store.ts';
import { markup, OutsideRoutes, page, redirect, select } from './page.ts';

const regions = ['en', 'eu', 'fe'];
/**
 * Apart from the two phrases, an entry is used as an HTTP status, so a new one has to be a status
 * number or get its own branch in endpoints().
 */
const endpointAnswers = ['addresses', 'host names', '404', '503', '401'];
/**
 * A skill can be enabled only in the stage given here for its id.
 */
const stages = new Map([
  ['amzn1.ask.skill.dev', 'development'],
  ['amzn1.ask.skill.qa', 'development'],
  ['amzn1.ask.skill.prod', 'live'],
]);

/** There is one Amazon account: where it lives, and how Alexa answers the question for that. */
const accountOf = (store: Store) =>
  store.get('AlexaAccount', 1) ?? store.add('AlexaAccount', { region: 'en', endpointAnswer: 'addresses' }, 1);

function endpoints(store: Store, origin: string) {
  const { region, endpointAnswer } = accountOf(store);
  if (endpointAnswer === 'addresses') return { endpoints: [`${origin}/outside/alexa/${region}`] };
  // This answer lists the regions without telling which one has the account; the others then
  // refuse the enablement.
  if (endpointAnswer === 'host names') return { endpoints: regions.map((name) => `api.${name}.alexa.example`) };
  throw new Refusal(Number(endpointAnswer), 'Alexa was set to answer so.');
}

function enablement({ store, persons }: Cloud, { method, body }: Call, region: string, skillId: string) {
  // The region is checked before body and skill, so a wrong one gives 403 to a POST and 404 to the
  // other methods, whatever else they carry.
  if (region !== accountOf(store)['region'])
    throw new Refusal(method === 'POST' ? 403 : 404, 'The account lives in another region.');
  if (method === 'POST') {
    const { skill, accountLinkRequest: link } = record(body);
    // Address and body have to name the same skill: the dev id with the stage 'live' is refused.
    if (!stages.has(skillId) || skill?.id !== skillId || skill.stage !== stages.get(skillId))
      throw new Refusal(404, 'There is no such skill in this stage.');
    // The authorization code is looked up as a token of this cloud, and its person becomes the one
    // who has the skill.
    const personId = link?.type === 'AUTH_CODE' ? persons.token(link.authCode)?.personId : undefined;
    if (personId === undefined) throw new Refusal(400, 'The code opens no account.');
    store.add('AlexaSkill', { region, personId }, skillId);
  }
  // A POST passes because it has just stored this region; GET and DELETE need an earlier one.
  // After the account moves, a skill enabled in the old region counts as not enabled.
  if (store.get('AlexaSkill', skillId)?.['region'] !== region) throw new Refusal(404, 'The skill is not enabled.');
  if (method === 'DELETE') return store.remove('AlexaSkill', skillId);
  return { skill: { id: skillId, stage: stages.get(skillId) }, status: 'ENABLED', accountLink: { status: 'LINKED' } };
}

function api(cloud: Cloud, call: Call): unknown {
  const [, region, ...rest] = call.path;
  const path = rest.join('/');
  if (!cloud.store.get('AmazonToken', /^Bearer (.+)/.exec(call.authorization ?? '')?.[1]))
    throw new Refusal(401, 'The token is unknown.');
  const skillId = /^v0\/skills\/([^/]+)\/enablement$/.exec(path)?.[1];
  if (skillId) return enablement(cloud, call, region, skillId);
  if (call.method === 'GET' && path === 'v1/AlexaApiEndpoint') return endpoints(cloud.store, call.origin);
  if (call.method !== 'POST' || path !== 'v3/events') throw new Refusal(404, 'Alexa has no such address.');
  // An event carries a token in its payload besides the one in the header, and both have to be
  // known.
  if (!cloud.store.get('AmazonToken', call.body?.event?.payload?.scope?.token))
    throw new Refusal(401, "The event's token is unknown.");
  return new Reply(202);
}

/**
 * Three methods in three regions give nine routes to one handler, which reads the region back from
 * the path.
 */
export const alexaRoutes: OutsideRoutes = {
  ...Object.fromEntries(
    regions.flatMap((region) => ['GET', 'POST', 'DELETE'].map((method) => [`${method} alexa/${region}/*`, api])),
  ),
  'GET alexa': ({ store }) => {
    const { region, endpointAnswer } = accountOf(store);
    const skills = store
      .all('AlexaSkill')
      .map(
        (skill) =>
          markup`<li>${store.get('Person', skill['personId'])?.['email']} has ${skill.id} in ${skill['region']}</li>`,
      );
    return page(
      'Alexa',
      markup`
        ${skills.length ? markup`<ul>${skills}</ul>` : markup`<p>Nobody has the skill.</p>`}
        <form action="/outside/alexa/account">
          ${select('Region of the account', 'region', regions, region)}
          ${select('The endpoint list answers with', 'endpointAnswer', endpointAnswers, endpointAnswer)}
          <button>Save</button>
        </form>`,
    );
  },
  'GET alexa/account': ({ store }, { query: { region, endpointAnswer } }) => {
    // Checked before storing, because endpoints() would turn an unlisted answer into a status
    // number.
    if (!regions.includes(region) || !endpointAnswers.includes(endpointAnswer))
      throw new Refusal(400, 'There is no such choice.');
    store.update('AlexaAccount', accountOf(store).id, { region, endpointAnswer });
    return redirect('/outside/alexa');
  },
};
