/*
 * Answers the app's remote calls from a local store. When the module loads, the model table and
 * the handmade calls are turned into a map of routes, keyed by verb and path. For a call,
 * findOperation gives the route, needsSession tells whether it lies outside the open calls, and
 * runOperation picks the handler by its full name. Handlers sit in three tables; those in
 * withoutSession and bySerial get no record and do their own checks, those in withSession get the
 * record that the id names. A handler returns a plain value or a Reply, and refuses by throwing a
 * Refusal.
 */
import { ModelEntry, modelNames, modelTable, parseOperation, pathOf } from '../src/app/cloud/model-table.ts';
import { Devices } from './devices.ts';
import { removeWithChildren } from './engine.ts';
import { breakersBehind, energyPeriods, energyPoints } from './energy.ts';
import { Call, Refusal, Reply, notFound } from './http.ts';
import { Persons } from './persons.ts';
import { owns, sees, visibleRecord } from './rights.ts';
import { Fields, Id, Row, Store, parseId } from './store.ts';

export interface Cloud {
  store: Store;
  persons: Persons;
  devices: Devices;
}

/** `record` is the one that the call's id names, after the check that the caller may see it. */
type Operation = (cloud: Cloud, call: Call, record: Row) => unknown;

const ok = { result: 'OK' };
const resetPause = 60_000;

/** Calls that the app's services make by hand, in the notation of the model table. */
const handMade: Record<string, string> = {
  'Person.create': 'POST ',
  'Person.login': 'POST /login @credentials',
  'Person.logout': 'POST /logout access_token',
  'Person.changePassword': 'POST /change-password @passwords',
  'NexaraInvitation.accept': 'POST /:id/accept :id',
};

/**
 * Being in this table is what frees a call from the need of a session, because needsSession looks
 * names up here. A handler added here has to check its caller itself, for example by a token in
 * the query.
 */
const withoutSession: Record<string, Operation> = {
  'Person.create': ({ persons }, { body, origin }) => {
    // Only the members named here reach persons.create, so a body that also holds emailVerified
    // cannot set it.
    const { email, password, firstName, lastName, phone, registeredVia, clientId } = record(body);
    const person = persons.create({ email, password, firstName, lastName, phone, registeredVia, clientId });
    sendVerification(persons, person, origin);
    return person;
  },

  'Person.login': ({ persons }, { body, query }) => {
    const { email, password } = record(body);
    const person = persons.login(email, password);
    const token = persons.issue('session', { personId: person.id });
    // Spreading false adds nothing, so the person's record is part of the answer only with
    // include=user.
    return { ...token, userId: person.id, ...(query['include'] === 'user' && { user: person }) };
  },

  'Person.logout': ({ store, persons }, { query }) => {
    // Without a matching token nothing is removed and the call still succeeds.
    const token = persons.token(query['access_token']);
    if (token) store.remove('Token', token.id);
  },

  'Person.resetPassword': ({ store, persons }, { body, origin }) => {
    const person = persons.byEmail(record(body)['email']);
    if (!person) throw new Refusal(404, 'Email not found', 'EMAIL_NOT_FOUND');
    // The stored reset tokens are the memory of the pause: one made 59 seconds ago refuses the
    // call, one made 60 seconds ago does not. Applying a new password removes its token, and with
    // it that token's share in the pause.
    const justSent = store
      .where('Token', { personId: person.id, purpose: 'reset' })
      .some((token) => Date.now() - Date.parse(token.created) < resetPause);
    if (justSent) throw new Refusal(429, 'A reset email has already been sent. Please wait a minute.');
    const { id } = persons.issue('reset', { personId: person.id });
    persons.mail(person.email, 'Reset your password', `${origin}/reset-password?access_token=${id}`);
    return ok;
  },

  'Person.applyPassword': ({ store, persons }, { query }) => {
    const { password, confirmation, tokenId } = query;
    // The passwords are compared before the token is looked up, so a typing error does not use up
    // the link.
    if (!password || password !== confirmation) throw new Refusal(400, 'The passwords do not match.');
    const token = persons.token(tokenId, 'reset');
    if (!token) throw new Refusal(400, 'The link has expired or was used before.');
    // Removing the token is what makes the link work only once.
    store.remove('Token', token.id);
    persons.setPassword(token.personId, password);
    persons.endSessions(token.personId);
    return ok;
  },

  'Person.confirm': ({ store, persons }, { query }) => {
    const token = persons.token(query['token'], 'verify');
    // The uid in the query is text, so the stored id is turned into text before the two are
    // compared. A valid token with the uid of another person is refused.
    if (!token || String(token.personId) !== query['uid']) throw new Refusal(400, 'The link has expired.');
    store.update('Person', token.personId, { emailVerified: true });
    return new Reply(302, { location: '/registration-successful' });
  },

  ...Object.fromEntries(
    ['Invitation', 'QpxInvitation', 'NexaraInvitation'].map((model) => [`${model}.accept`, accept(model)]),
  ),

  'HcsApp._getFirmware': ({ store }, { query }) => {
    // The query's text never becomes a table name itself: a model type other than these three
    // falls back to IotSwitch. Without a serial, or with an unknown one, the version is 1.5.46.
    const model = ['IotSwitch', 'IotBridge', 'IotMma'].find((name) => name === query['modelType']) ?? 'IotSwitch';
    const [device] = query['serial'] ? store.where(model, { serial: query['serial'] }) : [];
    return { version: device?.version ?? '1.5.46', fileUrl: '', size: 0, signature: '' };
  },

  'AppLog.uploadLog': ({ store }, { query, body, origin }) => {
    const log = store.get('AppLog', parseId('AppLog', query['id'] ?? ''));
    // A log takes its text once. A second upload finds text set, even if the first file was empty,
    // and gets the same answer as an unknown id.
    if (!log || log.text !== undefined) throw notFound('AppLog', query['id']);
    const dataUrl = `${origin}/api/AppLogs/${log.id}`;
    store.update('AppLog', log.id, { ...uploadedFile(body), dataUrl });
    return { id: log.id, dataUrl };
  },

  'AugustIntegration.redirect': (cloud, { query }) => {
    // The state comes back as parts split by colons. The token is the second part here but the
    // first in the Schlage call; the residence is the third in both.
    const [, token, residenceId] = String(query['state']).split(':');
    return linkLocks(cloud, 'AugustIntegration', token, residenceId, '/august');
  },

  'SchlageIntegration.authorization': (cloud, { query }) => {
    const [token, , residenceId] = String(query['state']).split(':');
    return linkLocks(cloud, 'SchlageIntegration', token, residenceId, '/schlage');
  },
};

/**
 * Handlers that run for a signed-in caller, which is why they may use personId with an exclamation
 * mark. The third argument is loaded only if the route has an id, so a handler that reads it needs
 * such a route.
 */
const withSession: Record<string, Operation> = {
  'Person.changePassword': ({ persons }, { body, personId }) => {
    const { oldPassword, newPassword } = record(body);
    // The current password is checked first: if both are wrong, the caller hears about the old
    // one.
    if (!persons.hasPassword(personId!, oldPassword))
      throw new Refusal(400, 'Invalid current password', 'INVALID_PASSWORD');
    if (typeof newPassword !== 'string' || !newPassword) throw new Refusal(422, 'A new password is needed.');
    persons.setPassword(personId!, newPassword);
    return ok;
  },

  'Person.verifyEmail': ({ persons }, { origin }, person) => {
    sendVerification(persons, person, origin);
    return ok;
  },

  'Residence.addPerson': (cloud, call, residence) => invite(cloud, call, residence),
  'Residence.transferToOwner': (cloud, call, residence) => {
    // invite throws if the caller is no owner or the email address is malformed, so it has to come
    // before the flag: transferPending is then set only when an invitation has been made.
    const invitation = invite(cloud, call, residence);
    cloud.store.update('Residence', residence.id, { transferPending: true });
    return invitation;
  },

  'Residence.removePerson': ({ store, persons }, { query, personId }, residence) => {
    ownerOnly(store, personId, residence);
    const invitations = openInvitations(store, residence, query['email']);
    const member = persons.byEmail(query['email']);
    // This looks for permissions on the residence itself, the kind that accept adds. Those that
    // hang on the account, which listPermissions shows as owners, are not searched for.
    const permissions = member
      ? store.where('ResidentialPermission', { personId: member.id, residenceId: residence.id })
      : [];
    // An invitation or a permission alone is enough to go on; only when both are missing is there
    // nobody to remove.
    if (!invitations.length && !permissions.length)
      throw new Refusal(404, 'This person has no access to the residence.');
    for (const { id } of invitations) store.remove('Invitation', id);
    for (const { id } of permissions) store.remove('ResidentialPermission', id);
    if (residence.transferPending) store.update('Residence', residence.id, { transferPending: false });
    return ok;
  },

  'Residence.listPermissions': ({ store, persons }, { personId }, residence) => {
    ownerOnly(store, personId, residence);
    // The access comes from the search that found the permission, not from the permission, so
    // entry takes it first and returns the function for map.
    const entry = (access: string) => (permission: Row) => {
      // The person has to exist, since destructuring undefined throws. Picking three members keeps
      // the rest of the person's row out of the answer.
      const { email, firstName, lastName } = store.get('Person', permission.personId)!;
      return { access, status: 'active', invitationId: null, person: { email, firstName, lastName } };
    };
    const { residentialAccountId } = residence;
    // Owners are found by the account of the residence, users by the residence itself. Without an
    // account the search is skipped, because accept stores permissions with a null account, and a
    // search for null could take those for owners.
    const owners = residentialAccountId ? store.where('ResidentialPermission', { residentialAccountId }) : [];
    const pending = openInvitations(store, residence).map(({ id, email }) => {
      const invited = persons.byEmail(email);
      // Somebody who already has an account is shown by name while the invitation is pending; for
      // others the entry holds only the invited email address.
      const person = invited && { email: invited.email, firstName: invited.firstName, lastName: invited.lastName };
      return { access: 'user', status: 'pending', invitationId: id, invitation: { email }, ...(person && { person }) };
    });
    const members = store.where('ResidentialPermission', { residenceId: residence.id });
    return { result: [...owners.map(entry('owner')), ...members.map(entry('user')), ...pending] };
  },

  'Residence.registerDevice': register('IotSwitch'),
  'Residence.registerBridge': register('IotBridge'),
  'Residence.registerHsmma': register('IotMma'),
  'Residence.registerResidentialBreakerPanel': ({ store }, { query }, residence) => {
    // A panel that has a home ends in a 422, whereas the three device calls above answer the same
    // case with an error record in a normal reply.
    const panel = claim(store, 'ResidentialBreakerPanel', query['residentialBreakerPanelId'], residence);
    if (!panel) throw new Refusal(422, 'This panel is already registered.');
    return panel;
  },
  'Residence.getRewardPointsTotal': ({ store }, _, residence) => points(store, { residenceId: residence.id }),
  'Residence.generateBreakerPanelPdfWithParams': (_, { query }) =>
    new Reply(200, { 'content-type': 'application/pdf' }, pdf(query['panelName'] ?? '')),

  'ResidentialRoom.turnOn': ({ devices }, _, room) => (devices.switchRoom(room, 'ON'), ok),
  'ResidentialRoom.turnOff': ({ devices }, _, room) => (devices.switchRoom(room, 'OFF'), ok),
  'ResidentialScene.execute': ({ devices }, _, scene) => (devices.run('ResidentialScene', scene), ok),
  'ResidentialActivity.execute': ({ devices }, _, activity) => (devices.run('ResidentialActivity', activity), ok),

  'IotSwitch.removeIotSwitch': ({ store }, _, device) => (removeWithChildren(store, 'IotSwitch', device.id), {}),
  'IotBridge.removeIotBridge': ({ store }, _, bridge) => {
    // The nodes point at the bridge by iotBridgeId, so they go first and none is left with a
    // bridge that is gone.
    for (const node of store.where('BridgeNode', { iotBridgeId: bridge.id })) store.remove('BridgeNode', node.id);
    removeWithChildren(store, 'IotBridge', bridge.id);
    return {};
  },
  'IotBridge.getNodeScanList': ({ store }, { query }, bridge) => {
    // Only the text "true" asks for enrolled nodes; a call without the argument lists the others,
    // whose serial is left out of the answer.
    const nodes = store.where('BridgeNode', { iotBridgeId: bridge.id, enrolled: query['enrolled'] === 'true' });
    return {
      nodeScanList: nodes.map(({ nodeId, serial, rssi, enrolled }) => ({
        id: nodeId,
        ...(enrolled && { serial }),
        rssi,
      })),
    };
  },

  'ResidentialBreakerPanel.discoverBreakersStart': ({ store }, { body }, panel) => {
    store.update('ResidentialBreakerPanel', panel.id, {
      discoverBreakers: true,
      discoverBreakersTimeout: body?.timeout ?? 0,
    });
    return {};
  },
  'ResidentialBreakerPanel.discoverBreakersStop': ({ store }, _, panel) => {
    store.update('ResidentialBreakerPanel', panel.id, { discoverBreakers: false });
    return {};
  },
  'ResidentialBreakerPanel.removePanel': ({ store }, _, panel) => (
    removeWithChildren(store, 'ResidentialBreakerPanel', panel.id),
    {}
  ),
  'ResidentialBreaker.removeBreaker': ({ store }, _, breaker) => (
    removeWithChildren(store, 'ResidentialBreaker', breaker.id),
    {}
  ),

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
    // Adding a member again returns the permission as it stands, so there is one for each pair of
    // person and organization.
    const [existing] = store.where('ResidentialOrganizationPermission', permission);
    return (
      existing ??
      store.add('ResidentialOrganizationPermission', { ...permission, status: 'active', access: query['access'] })
    );
  },
  'ResidentialOrganization.removePerson': ({ store, persons }, { query }, organization) => {
    // An unknown email address becomes null. The permissions that addPerson makes hold a member's
    // id, so null matches none of them and the call ends in the 404 below.
    const personId = persons.byEmail(query['email'])?.id ?? null;
    const found = store.where('ResidentialOrganizationPermission', {
      personId,
      residentialOrganizationId: organization.id,
    });
    if (!found.length) throw new Refusal(404, 'This person is no member of the organization.');
    for (const { id } of found) store.remove('ResidentialOrganizationPermission', id);
    return ok;
  },

  'Geocoder.geocode': () => [{ lat: 40.3916, lng: -111.8508 }],
  'Geocoder.reverse': (_, { query }) => ({
    lat: Number(query['lat']),
    lng: Number(query['lng']),
    normalized: { street: '12 Maple Street', locality: 'Lehi', region: 'UT', postcode: '84043', country: 'US' },
  }),
};

// Adds one handler for each pair of model and period. The models differ only in breakersOf, which
// finds the breakers behind the target; the points are then computed the same way for all of them.
// A target without a timezone passes undefined.
for (const [model, breakersOf] of Object.entries(breakersBehind)) {
  for (const period of energyPeriods) {
    withSession[`${model}.energyConsumptionFor${period}`] = ({ store }, { query }, target) =>
      energyPoints(breakersOf(store, target), period, query, target['timezone']?.id);
  }
}

/** Devices that are being added are named by their serial, before they belong to anybody. */
const bySerial: Record<string, Operation> = {
  ...Object.fromEntries(
    ['IotSwitch', 'IotBridge', 'IotMma'].flatMap((model) => [
      [`${model}.identify`, findBySerial(model, true)],
      [`${model}.discover`, findBySerial(model, false)],
    ]),
  ),
  'ResidentialBreakerPanel.discover': ({ store }, call) => {
    // The second part of the path is used as the panel's id here, while findBySerial compares it
    // with the serial.
    const panel = unclaimed(store, call, 'ResidentialBreakerPanel', store.get('ResidentialBreakerPanel', call.path[1]));
    return { connected: !!panel.online, residentialBreakerPanel: panel };
  },
  'ResidentialBreakerPanel.replaceQHB': ({ store }, call) => {
    const model = 'ResidentialBreakerPanel';
    const next = unclaimed(store, call, model, store.get(model, call.path[1]));
    const old = visibleRecord(store, call.personId, model, call.query['oldId']);
    // Replacing a panel by itself has to stop here, because the steps below would remove the very
    // panel that they then update.
    if (old.id === next.id) return next;
    // The breakers move before the old panel is removed, so that they are no longer its children
    // when removeWithChildren runs.
    for (const breaker of store.where('ResidentialBreaker', { residentialBreakerPanelId: old.id })) {
      store.update('ResidentialBreaker', breaker.id, { residentialBreakerPanelId: next.id });
    }
    removeWithChildren(store, model, old.id);
    // The row that was read before the removal supplies the name, the home and the layout, so the
    // new panel takes the place of the old one.
    const { name, residenceId, panelSize, orientation } = old;
    return store.update(model, next.id, { name, residenceId, panelSize, orientation });
  },
};

/**
 * What the map of routes holds for a call. The name has the form Model.method and is the key in
 * the tables of handlers.
 */
interface Route {
  model: string;
  name: string;
  /** Where the id of the record stands that the call is about. */
  idIn?: 'path' | 'query';
}

const routes = new Map<string, Route>();
for (const model of modelNames) {
  // The dot belongs to the test: without it, a model would also take the calls of another one
  // whose name starts with its own.
  const ofModel = Object.entries(handMade).filter(([name]) => name.startsWith(`${model}.`));
  const entry: ModelEntry = modelTable[model];
  // Handmade calls come after those of the table, so if both give the same verb and path, the
  // handmade one replaces the other in the map.
  const operations = [
    ...Object.entries(entry.operations ?? {}),
    ...ofModel.map(([name, text]) => [name.split('.')[1], text]),
  ];
  for (const [name, text] of operations) {
    const { verb, path, arguments: given } = parseOperation(text);
    const idInQuery = given.some((argument) => argument.place === 'route') ? 'query' : undefined;
    // An id in the path wins over one in the query. "POST /:id/accept :id" starts with /:id, so
    // its id is read from the path whatever its arguments say.
    const idIn = path.startsWith('/:id') ? 'path' : idInQuery;
    routes.set(`${verb} ${pathOf(model)}${path}`, { model, name: `${model}.${name}`, idIn });
  }
}

/** The remote method that a call names, if any. */
export function findOperation({ method, path: [model, ...rest] }: Call): Route | undefined {
  // The exact path is tried first, so a fixed name such as /login is not taken for an id.
  // Otherwise the part after the model counts as the id: ["7", "accept"] looks for "/:id/accept".
  // A single part is never tried as an id, because nothing would follow it.
  const below = rest.length ? `/${rest.join('/')}` : '';
  return (
    routes.get(`${method} ${model}${below}`) ??
    (rest.length > 1 ? routes.get(`${method} ${model}/:id/${rest.slice(1).join('/')}`) : undefined)
  );
}

/**
 * Calls by serial need a session too, although they skip the loading of a record. Object.hasOwn
 * leaves out inherited names such as toString.
 */
export const needsSession = (route: Route) => !Object.hasOwn(withoutSession, route.name);

/**
 * Runs the handler of a route. Those that get no record are tried first and return early; for the
 * others, visibleRecord checks the caller's access before the handler is looked up. A name without
 * a handler therefore gives 501 only after that check has passed.
 */
export function runOperation(cloud: Cloud, call: Call, { model, name, idIn }: Route): unknown {
  // An argument that the app leaves out arrives as an empty record.
  const query = Object.fromEntries(Object.entries(call.query).filter(([, value]) => value !== '{}'));
  const plain = withoutSession[name] ?? bySerial[name];
  if (plain) return plain(cloud, { ...call, query }, undefined!);
  // If the route has no id, idIn is undefined: the value parsed here is not used and no record is
  // loaded.
  const id = parseId(model, (idIn === 'path' ? call.path[1] : query['id']) ?? '');
  const record = idIn && visibleRecord(cloud.store, call.personId, model, id);
  const operation = withSession[name];
  if (!operation) throw new Refusal(501, `The local cloud has no ${name}.`);
  return operation(cloud, { ...call, query }, record!);
}

/**
 * Returns the body for destructuring. For typeof, null and arrays are objects as well, so both
 * need a test of their own.
 */
function record(body: unknown): Fields {
  if (typeof body !== 'object' || body === null || Array.isArray(body))
    throw new Refusal(400, 'The body has to be a record.');
  return body;
}

/** The one part of a multipart body, whose first line is the boundary. */
function uploadedFile(body: unknown): { fileName: string; text: string } {
  // The first group holds the boundary line, and \1 asks for it again after the text, so other
  // lines that start with dashes stay part of the file. The header lines end at the first blank
  // line, and [^] also matches line breaks. A part with filename="a.log" and the content "hi"
  // gives fileName "a.log" and text "hi".
  const part = /^(--.+)\r\n.* name="file"; filename="(.*)"\r\n(?:.+\r\n)*\r\n([^]*)\r\n\1--/.exec(String(body));
  if (!part) throw new Refusal(400, 'The body has to be a form with the part "file".');
  return { fileName: part[2], text: part[3] };
}

/**
 * The link carries both the person's id and the token, because Person.confirm refuses it unless
 * the two belong together.
 */
function sendVerification(persons: Persons, person: Row, origin: string): void {
  const { id } = persons.issue('verify', { personId: person.id });
  persons.mail(person.email, 'Verify your email', `${origin}/api/Person/confirm?uid=${person.id}&token=${id}`);
}

/**
 * Throws instead of returning a result, so it has to be called before a handler changes anything.
 */
function ownerOnly(store: Store, personId: Id | undefined, residence: Row): void {
  if (!owns(store, personId, residence)) throw new Refusal(404, 'Only the owner of a residence manages its users.');
}

function openInvitations(store: Store, residence: Row, email?: string): Row[] {
  // Case never matters, and blanks around the given email address are dropped. Without one, all
  // invitations of the residence match, which is how listPermissions gets its pending entries.
  const same = (invitation: Row) =>
    email === undefined || invitation.email.toLowerCase() === email.trim().toLowerCase();
  return store.where('Invitation', { residenceId: residence.id }).filter(same);
}

/**
 * Makes an invitation, a token for it and the mail that carries both. The checks come first, so a
 * refused call leaves older invitations as they are.
 */
function invite({ store, persons }: Cloud, { query, personId, origin }: Call, residence: Row): Row {
  ownerOnly(store, personId, residence);
  const email = (query['email'] ?? '').trim();
  if (!/^\S+@\S+$/.test(email)) throw new Refusal(422, 'A valid email address is needed.');
  // A new invitation replaces earlier ones to the same email address, so there is at most one for
  // each residence.
  for (const { id } of openInvitations(store, residence, email)) store.remove('Invitation', id);
  // Seven days ahead: 7 * 24 * 3,600,000 is 604,800,000 milliseconds.
  const expiration = new Date(Date.now() + 7 * 24 * 3600_000).toISOString();
  const invitation = store.add('Invitation', { email, residenceId: residence.id, expiration });
  // The token names its invitation as text, such as "Invitation/5". accept builds the same text to
  // compare, so the two forms have to change together.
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
    // Either the token was issued for this very invitation, or it is the session of the person who
    // was invited. The model is part of the text, so a token for Invitation/5 does not open
    // QpxInvitation/5.
    const isMeant =
      persons.token(token, 'invitation')?.invitation === `${model}/${invitation?.id}` ||
      (person && persons.token(token)?.personId === person.id);
    // A missing invitation and a token that does not fit get the same answer.
    if (!invitation || !isMeant) throw new Refusal(404, 'Invitation not found');
    // This comes before the removal, so the invitation is still there when the person returns with
    // an account.
    if (!person) throw new Refusal(422, `Create an account for ${invitation.email} first, then follow the link again.`);
    store.remove(model, invitation.id);
    const permission = { personId: person.id, residenceId: invitation.residenceId };
    // Somebody who already has access gets no second permission, and an invitation without a
    // residence adds none. The null account makes the new member a user, not an owner, in
    // listPermissions.
    if (invitation.residenceId && !store.where('ResidentialPermission', permission).length) {
      store.add('ResidentialPermission', { ...permission, residentialAccountId: null });
    }
    return ok;
  };
}

/**
 * Makes the handler for both calls that name a device by its serial: discover only reads it,
 * identify also stores a number of seconds. Missing, zero or unreadable seconds count as 1. An
 * unknown serial throws, but a device in a home that the caller cannot see gives an error record
 * in a normal reply.
 */
function findBySerial(model: string, identify: boolean): Operation {
  return ({ store }, { path, query, personId }) => {
    const [device] = store.where(model, { serial: path[1] });
    if (!device) throw notFound(model, path[1]);
    if (device.residenceId && !sees(store, personId, model, device)) {
      return { error: { message: 'This device already belongs to another residence.' } };
    }
    return { device: identify ? store.update(model, device.id, { identify: Number(query['seconds']) || 1 }) : device };
  };
}

/**
 * Lets through a record without a home, or one that the caller may see. Any other gets the same
 * answer as an unknown id.
 */
function unclaimed(store: Store, { personId, path }: Call, model: string, found?: Row): Row {
  if (!found || (found.residenceId && !sees(store, personId, model, found))) throw notFound(model, path[1]);
  return found;
}

function register(model: string): Operation {
  return ({ store }, { query }, residence) => {
    const device = claim(store, model, query['deviceId'], residence);
    return device ? { messages: device } : { error: { message: 'This device is already registered.' } };
  };
}

/** Gives a device to a home, unless it belongs to one. */
function claim(store: Store, model: string, idText = '', residence: Row): Row | undefined {
  const device = store.get(model, parseId(model, idText));
  if (!device) throw notFound(model, idText);
  // Returning undefined for a taken device, instead of throwing, leaves the form of the answer to
  // the caller.
  return device.residenceId ? undefined : store.update(model, device.id, { residenceId: residence.id });
}

/**
 * Links a lock service to a residence. These calls run without a session, so the person comes from
 * the token in the state, and visibleRecord decides with it about the residence. One row is kept
 * for each residence, so a repeated redirect only sends the browser on.
 */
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

/**
 * Adds up the transactions that match the owner, which is either a residence or an organization;
 * without any, the total is 0.
 */
function points(store: Store, owner: Fields) {
  const transactions = store.where('ProRewardsTransaction', owner);
  return { total: transactions.reduce((total, { points: earned }) => total + earned, 0) };
}

/** The smallest document that a reader opens: one page with the panel's name. */
function pdf(title: string): Buffer {
  // Characters outside printable ASCII become question marks; then backslashes and parentheses are
  // escaped, because parentheses delimit the text in a PDF. "Main (A)" turns into "Main \(A\)".
  // The text starts 72 points, one inch, from the left edge and from the top of a page 792 points
  // high.
  const text = `BT /F1 24 Tf 72 720 Td (${title.replace(/[^ -~]/g, '?').replace(/[\\()]/g, '\\$&')}) Tj ET`;
  // An object's number is its place in this list plus one, and references such as "4 0 R" count on
  // it, so a new object belongs at the end. The stream's length may be counted in characters
  // because the text is plain ASCII.
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 612 792]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${text.length}>>stream\n${text}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
  ];
  return Buffer.from(
    `%PDF-1.4\n${objects.map((each, index) => `${index + 1} 0 obj${each}endobj\n`).join('')}trailer<</Root 1 0 R>>`,
  );
}
