/*
 * Exercises the local cloud through plain HTTP and sockets, without the app. The `cloud` fixture
 * starts a server for the test that asks for it, and the `stranger` and `owner` callers are bound
 * to that server, so fixed ids such as `IotSwitches/1` mean its starting records. Requests go
 * through `Caller`, while `cloud` reads and alters records behind the API and shows mails, sockets
 * and the request log. Steps within a test share one server, so later expectations count on
 * earlier writes. The restart test starts its servers itself, because its state file has to
 * outlive them.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { request as rawRequest } from 'node:http';
import { expect, test as base } from '@playwright/test';
import SockJS from 'sockjs-client';
import { startLocalCloud } from '../local-cloud/server.ts';
import {
  modelDefinition,
  ModelEntry,
  modelNames,
  modelTable,
  parseOperation,
  pathOf,
} from '../src/app/cloud/model-table.ts';
import { demo } from './support/app.ts';
import { CloudControls } from './support/cloud-controls.ts';

interface Answer {
  status: number;
  /**
   * Parsed JSON if the reply declares JSON, otherwise the plain text. An empty reply stays `''`,
   * which is what the 204 cases compare with.
   */
  body: any;
}

/** A person, or a stranger, who speaks to the cloud without the app. */
class Caller {
  /**
   * Without a token no authorization header is sent. The token is fixed for the life of a caller:
   * `signIn` returns a new caller, so the old one can go on as a stranger beside it.
   */
  constructor(
    readonly address: string,
    readonly token?: { id: string; userId: number },
  ) {}

  async call(method: string, path: string, body?: unknown, filter?: unknown): Promise<Answer> {
    // A string filter goes out as it stands, so that a test can send a malformed one such as
    // `{where`; other values are encoded as JSON. An undefined filter adds no header.
    const headers = {
      'content-type': 'application/json',
      ...(this.token && { authorization: this.token.id }),
      ...(filter !== undefined && { filter: typeof filter === 'string' ? filter : JSON.stringify(filter) }),
    };
    // A string counts as finished JSON text, which is how the broken `{"power":` reaches the
    // server. Without a body `JSON.stringify` gives undefined, and `fetch` then sends none.
    const sent = typeof body === 'string' ? body : JSON.stringify(body);
    // With `redirect: 'manual'` the 302 of a verification link stays visible; by default `fetch`
    // would follow it and report the status of the page behind it.
    const reply = await fetch(`${this.address}${path}`, { method, headers, body: sent, redirect: 'manual' });
    // The text is read first because `reply.json()` would throw on an empty body.
    const text = await reply.text();
    return {
      status: reply.status,
      body: text && reply.headers.get('content-type')?.includes('json') ? JSON.parse(text) : text,
    };
  }

  /** `request` is "GET IotSwitches/1"; what is sent along is a filter there and the body otherwise. */
  ask(request: string, sent?: unknown): Promise<Answer> {
    // The split is at spaces and keeps two parts, so a path must have its own spaces encoded.
    const [method, path] = request.split(' ');
    return method === 'GET'
      ? this.call(method, `/api/${path}`, undefined, sent)
      : this.call(method, `/api/${path}`, sent);
  }

  /**
   * These three drop the status and return the body alone. A refusal does not throw here: the
   * caller gets the error record instead, which is why some tests read `.error.message` from a
   * `post`.
   */
  get = async (path: string, filter?: unknown) => (await this.call('GET', `/api/${path}`, undefined, filter)).body;
  post = async (path: string, body: unknown = {}) => (await this.call('POST', `/api/${path}`, body)).body;
  put = async (path: string, body: unknown) => (await this.call('PUT', `/api/${path}`, body)).body;

  /**
   * Defaults to the demo person; for somebody else both email and password are passed. The reply
   * becomes the token of the new caller, so it has to carry `id` for the header and `userId` for
   * the paths. A refused login fails the test right here, so tests that expect a refusal post to
   * the login route themselves.
   */
  async signIn({ email, password } = demo): Promise<Caller> {
    const { status, body } = await this.call('POST', '/api/Person/login?include=user', { email, password });
    expect(status, `login of ${email}`).toBe(200);
    return new Caller(this.address, body);
  }

  /**
   * Makes the account and then logs in separately. The fixed password matters to the account test,
   * which logs in with it again.
   */
  async signUp(email: string): Promise<Caller> {
    expect(await this.call('POST', '/api/Person', { email, password: 'Abcdefg1!' })).toMatchObject({ status: 200 });
    return this.signIn({ email, password: 'Abcdefg1!' });
  }
}

const test = base.extend<{ cloud: CloudControls; stranger: Caller; owner: Caller }>({
  // eslint-disable-next-line no-empty-pattern -- the runner reads from this pattern what a fixture needs
  cloud: async ({}, use) => {
    // Port 0 lets the system pick a free port, so tests that run side by side do not collide; the
    // port in use is read from `server.port`.
    const server = await startLocalCloud({ port: 0, appFolder: 'e2e/support', testControls: true });
    // `use` returns when the test is over, so the server closes after the last step and not
    // before.
    await use(new CloudControls(`http://localhost:${server.port}`));
    await server.close();
  },
  stranger: async ({ cloud }, use) => use(new Caller(cloud.address)),
  // The fixtures form a chain: `owner` needs `stranger`, which needs `cloud`. Asking for `owner`
  // alone therefore starts the server and signs the demo person in.
  owner: async ({ stranger }, use) => use(await stranger.signIn()),
});

// The cases run in order on the same records, so moving one can break another: the emptied action
// list, for instance, is read right after the deletion. Several rows pin down rules of writing: an
// `id` of 9 and a `residenceId` of 2 sent to switch 1 are ignored, and "kitchen " clashes with
// "Kitchen" in spite of its case and trailing space, though home 2 may use the name.
test('records are read and written alike in every model', async ({ owner }) => {
  // The scope asks for the actions inside each included scene, which makes the second level.
  const scenesWithActions = { relation: 'residentialScenes', scope: { include: 'residentialActions' } };
  // Room 1 is the Living Room, so both rooms match. Sorted by name in descending order it comes
  // before Kitchen, and a limit of 1 leaves it alone; a limit applied before the sorting could
  // leave the other.
  const kitchenOrFirst = { or: [{ name: 'Kitchen' }, { id: 1 }] };
  // A name, the request, its body (for GET the filter), and the status and a part of the answer.
  // prettier-ignore
  const cases: [string, string, unknown, number, unknown][] = [
    ['a write merges single members', 'PUT IotSwitches/1', { power: 'OFF' }, 200, { name: 'Floor Lamp', power: 'OFF' }],
    ['a whole record may come back', 'PUT IotSwitches/1', { id: 9, residenceId: 2, iotButtons: [] }, 200, { id: 1, residenceId: 1 }],
    ['children are included, two levels deep', 'GET Residences/1/residentialRooms', { include: [scenesWithActions], where: { name: 'Kitchen' } }, 200,
      [{ residentialScenes: [{ name: 'Dinner', residentialActions: [{ targetModelId: 5 }, {}] }] }]],
    ['conditions, order and limit', 'GET Residences/1/residentialRooms', { where: kitchenOrFirst, order: 'name DESC', limit: 1 }, 200, [{ name: 'Living Room' }]],
    ['the record above', 'GET IotSwitches/1/residentialRoom', {}, 200, { name: 'Living Room' }],
    ['one record in, one out', 'POST ResidentialActivities/1/residentialActions', { residentialActivityId: null, order: 0 }, 200, { residentialActivityId: 1 }],
    ['a list in, a list out', 'POST ResidentialActivities/1/residentialActions', [{ order: 1 }, { order: 2 }], 200, [{ order: 1 }, { order: 2 }]],
    ['none of a kind that exists once', 'GET Residences/1/augustIntegrations?refresh=true', undefined, 200, []],
    ['an update by the id in the body', 'PUT ResidentialSchedules', { id: 1, disabled: true }, 200, { id: 1, disabled: true, name: 'Morning Lights' }],
    ['a new record without an id', 'PUT ResidentialActions', { residentialScheduleId: 1 }, 200, { residentialScheduleId: 1 }],
    ['a name that is taken', 'PUT ResidentialRooms/1', { name: 'kitchen ' }, 403, { error: { statusCode: 403, code: 'DUPLICATE_NAME' } }],
    ['its own name again', 'PUT ResidentialRooms/1', { name: 'Living Room' }, 200, { name: 'Living Room' }],
    ['the same name in another home', 'POST Residences/2/residentialRooms', { name: 'Kitchen' }, 200, { residenceId: 2 }],
    ['a child of another parent', 'GET Residences/2/iotSwitches/1', undefined, 404, {}],
    ['one child deleted', 'DELETE Residences/1/residentialActivities/2', undefined, 204, ''],
    ['a record deleted', 'DELETE ResidentialSchedules/1', undefined, 200, { count: 1 }],
    ['all children deleted', 'DELETE ResidentialActivities/1/residentialActions', undefined, 204, ''],
    ['which are gone then', 'GET ResidentialActivities/1/residentialActions', undefined, 200, []],
  ];
  // The name stands on both sides of the comparison so that a failure shows which case it was.
  // `toMatchObject` ignores extra members of a record but compares the length of lists, so `[]`
  // demands an empty list.
  for (const [name, request, sent, status, part] of cases) {
    expect({ name, ...(await owner.ask(request, sent)) }).toMatchObject({ name, status, body: part });
  }
});

test('a deleted record takes along what belongs to it, but devices outlive their room', async ({ owner, cloud }) => {
  // Room 2 loses its scenes but not its lights, whose `residentialRoomId` is set to null. That
  // leaves Wind Down as the one remaining scene.
  await owner.call('DELETE', '/api/ResidentialRooms/2');
  expect(await cloud.named('IotSwitch', 'Counter Lights')).toMatchObject({ residentialRoomId: null });
  expect((await cloud.records('ResidentialScene')).map(({ name }) => name)).toEqual(['Wind Down']);

  await owner.call('DELETE', '/api/ResidentialAccounts/1/residences/1');
  for (const model of ['Residence', 'IotSwitch', 'ResidentialSchedule', 'IotBridge']) {
    // A `Residence` has no `residenceId`, so the filter falls back to its own id; records of the
    // other models are found by the home that they name.
    expect(
      (await cloud.records(model)).filter(({ id, residenceId }) => (residenceId ?? id) === 1),
      model,
    ).toEqual([]);
  }
  // The deletion must stop at the one home and leave the other of the account alone.
  expect((await cloud.records('Residence')).map(({ name }) => name)).toEqual(['Lake Cabin']);
});

// `constructor` and `toString` are used as unknown names on purpose: plain objects inherit both,
// so a bare lookup in a table would find something and miss the 400 or 404. The large body is 5 *
// 1024 * 1024 letters plus the 11 characters of `{"name":""}`, so it is just above that size.
test('bad input is refused, and the cloud goes on', async ({ owner, stranger, cloud }) => {
  // prettier-ignore
  const requests: [string, string, unknown, number][] = [
    ['malformed JSON', 'PUT IotSwitches/1', '{"power":', 400],
    ['a body that is no record', 'PUT IotSwitches/1', '"ON"', 400],
    ['a body over 5 MB', 'POST ResidentialActions', { name: 'x'.repeat(5 * 1024 * 1024) }, 413],
    ['a malformed filter', 'GET IotSwitches', '{where', 400],
    ['an unknown relation in a filter', 'GET IotSwitches', { include: 'constructor' }, 400],
    ['an operator it does not know', 'GET IotSwitches', { where: { id: { gt: 1 } } }, 400],
    ['an unknown model', 'GET constructor/1', undefined, 404],
    ['an unknown relation', 'GET IotSwitches/1/toString', undefined, 404],
    ['an id of the wrong type', 'GET IotSwitches/lamp', undefined, 400],
    ['a remote method that it lacks', 'POST ResidentialActivities/convertRoomAction?id=1', undefined, 501],
  ];
  // A refusal has to state its status twice, in the HTTP reply and in `error.statusCode`.
  for (const [name, request, sent, status] of requests) {
    expect({ name, ...(await owner.ask(request, sent)) }).toMatchObject({
      name,
      status,
      body: { error: { statusCode: status } },
    });
  }
  // `%E0%A4%A` ends in the middle of an escape and cannot be decoded. The two `..` addresses are
  // the same climb out of the folder, once plain and once with the slash escaped, and both must
  // give 400 and not the 404 of a missing file.
  const addresses: [string, number][] = [
    ['/api/IotSwitches/1', 401],
    ['/api/%E0%A4%A', 400],
    ['/../../package.json', 400],
    ['/..%2f..%2fpackage.json', 400],
    ['/missing.js', 404],
  ];
  for (const [path, status] of addresses) expect(await getUnchanged(cloud, path), path).toMatchObject({ status });
  // `app.ts` lies in the folder that the fixture serves. Reading it shows that files are served at
  // all, so the 404 for `/missing.js` above means something.
  expect((await stranger.call('GET', '/app.ts')).status).toBe(200);
});

/** `fetch` would tidy the address up before it is sent. */
const getUnchanged = ({ address }: CloudControls, path: string, headers = {}) =>
  new Promise<Answer>((resolve, reject) => {
    const { hostname, port } = new URL(address);
    // `path` goes onto the request line as it is given, and a `host` among the headers replaces
    // the one that Node would set.
    const request = rawRequest({ hostname, port, path, headers }, async (reply) => {
      const text = Buffer.concat(await reply.toArray()).toString();
      // The body is parsed without a look at its type, so this helper suits only addresses that
      // answer in JSON, errors included.
      resolve({ status: reply.statusCode!, body: JSON.parse(text) });
    });
    // A failed connection rejects the promise, so the test ends with that error instead of waiting
    // for its timeout.
    request.on('error', reject).end();
  });

test('another web site that is open in the browser gets nothing', async ({ cloud }) => {
  // Three signs of a foreign page: a host name that is not local, the origin of another site, and
  // the text `null`, which browsers send for pages without an origin of their own, such as
  // sandboxed frames.
  const strangers = [{ host: 'site.example' }, { origin: 'https://site.example' }, { origin: 'null' }];
  for (const headers of strangers) {
    for (const path of ['/', '/apiversion', '/socket/info', '/outside/mail', '/hardware', '/test/mails'])
      expect(await getUnchanged(cloud, path, headers), path).toMatchObject({ status: 403 });
  }
  // A page on the local machine is let in, although its port is not the one that the system picked
  // for this server.
  expect(await getUnchanged(cloud, '/test/mails', { origin: 'http://127.0.0.1:8100' })).toMatchObject({ status: 200 });
});

// For each model that is not public, the owner gets one record, and a second person then tries the
// ways to reach it: the record itself, its relations and its remote methods. The answer must be
// 404 and not 403, since a 403 would tell that the record exists. The models come from the model
// table, so a new one is covered without a change here, unless its records are public and it has
// to join `isPublic`.
test("other people's records look like missing ones, in every model", async ({ owner, stranger, cloud }) => {
  const other = await stranger.signUp('other@harlund.test');
  const isPublic = ['Geocoder', 'Ifttt', 'ApiGateway', 'HcsApp', 'HcsRole', 'Firmware'];
  for (const model of modelNames.filter((name) => !isPublic.includes(name))) {
    const path = `/api/${pathOf(model)}`;
    const { relations } = modelDefinition(model);
    // The new record is hung under home 1 or project 1 where the model has such a relation, which
    // ties it to the owner.
    const parent = {
      ...('residence' in relations && { residenceId: 1 }),
      ...('qpxProject' in relations && { qpxProjectId: 1 }),
    };
    // Person 1 is the owner, so no record is made for that model. Elsewhere a refused POST leaves
    // `id` undefined, and the record is then planted behind the API as number 900 with `personId:
    // 1`.
    let id = model === 'Person' ? 1 : (await owner.call('POST', path, parent)).body.id;
    if (id === undefined) {
      id = 900;
      await cloud.change(model, id, { personId: 1, ...parent });
    }
    const own = `${path}/${id}`;
    // Without this check the test could pass for nothing: a record that even its owner cannot read
    // would give the expected 404 to the other person too.
    expect((await owner.call('GET', own)).status, `GET ${own} by its owner`).toBe(200);

    const tries = ['GET', 'PUT', 'PATCH', 'DELETE'].map((method) => [method, own]);
    for (const relation of Object.keys(relations)) {
      for (const method of ['GET', 'POST', 'DELETE']) tries.push([method, `${own}/${relation}`]);
      // The child need not exist; 404 is expected either way, because the parent is not the
      // caller's.
      tries.push(['GET', `${own}/${relation}/1`]);
    }
    for (const text of Object.values((modelTable[model] as ModelEntry).operations ?? {})) {
      const operation = parseOperation(text);
      const takesId = operation.arguments.some(({ place }) => place === 'route');
      // Only operations that take an id point at a record. `uploadLog` is left out because a log
      // can be sent without signing in, as a later test shows.
      if (takesId && !operation.path.includes('uploadLog')) {
        // With id 900, `:id` in the path becomes `900`; a path without it gets `?id=900` at its
        // end.
        const address = operation.path.includes(':id')
          ? operation.path.replace(':id', id)
          : `${operation.path}?id=${id}`;
        tries.push([operation.verb, path + address]);
      }
    }
    for (const [method, address] of tries) {
      // GET goes without a body, since `fetch` throws if it is given one.
      const { status, body } = await other.call(method, address, method === 'GET' ? undefined : {});
      // Whoever sets up a hub is told whether it has arrived, and nothing else.
      const asksForHub = model === 'ResidentialBreakerPanel' && address.endsWith('/discover');
      if (asksForHub) expect(body).toEqual({ connected: false, residentialBreakerPanel: { status: 'NOT_READY' } });
      else expect(status, `${method} ${address} by another person`).toBe(404);
    }
    // The list itself is answered, but without the owner's record. For `Person` it must hold
    // exactly one entry, the caller, who is number 2 as the second account on this server.
    expect(await other.call('GET', path), `all of ${model}`).toMatchObject({
      body: model === 'Person' ? [{ id: 2 }] : expect.not.arrayContaining([expect.objectContaining({ id })]),
    });
  }
});

test('nobody takes a home, a right or a role by writing a record', async ({ owner, stranger }) => {
  const thief = await stranger.signUp('thief@harlund.test');
  const personId = thief.token!.userId;
  // The statuses differ by reason: permissions, role mappings and app settings cannot be written
  // this way and give 405, while a device for a home that is not the caller's gives 404, as if
  // that home did not exist.
  const tries: [string, string, unknown, number][] = [
    ['POST', 'ResidentialPermissions', { personId, residenceId: 1 }, 405],
    ['POST', `Person/${personId}/residentialPermissions`, { residenceId: 1 }, 405],
    ['POST', 'HcsRoleMappings', { personId, hcsRoleId: 1 }, 405],
    ['POST', 'IotSwitches', { residenceId: 1 }, 404],
    ['PUT', 'HcsApps/SMART_BRIDGE', { releaseRestriction: 'BETA' }, 405],
  ];
  for (const [method, path, body, status] of tries) {
    expect((await thief.call(method, `/api/${path}`, body)).status, path).toBe(status);
  }
  // The write succeeds, but `id` and `emailVerified` in it have no effect; of the three members
  // only `firstName` is taken over.
  expect(await thief.put('Person/2', { emailVerified: true, id: 1, firstName: 'T' })).toMatchObject({
    id: 2,
    emailVerified: false,
    firstName: 'T',
  });

  // A new person already has a permission for an account of their own, and homes can be made under
  // it.
  const [{ residentialAccountId }] = await thief.get('Person/2/residentialPermissions');
  const den = await thief.post(`ResidentialAccounts/${residentialAccountId}/residences`, { name: 'Den' });
  const activity = await thief.post(`Residences/${den.id}/residentialActivities`, { name: 'Dark' });
  // The activity belongs to the thief and may be run, but its action aims at switch 1 in the
  // owner's home. The check is therefore on the lamp, which must still be on afterwards.
  const action = { targetModelName: 'IotSwitch', targetModelId: 1, targetProperty: 'power', targetValue: 'OFF' };
  await thief.post(`ResidentialActivities/${activity.id}/residentialActions`, action);
  await thief.post(`ResidentialActivities/execute?id=${activity.id}`);
  expect(await owner.get('IotSwitches/1')).toMatchObject({ power: 'ON' });
});

test('an account is made, verified, locked, opened again and deleted', async ({ stranger, cloud }) => {
  const email = 'ann@harlund.test';
  const ann = await stranger.signUp(email);
  expect(await stranger.call('POST', '/api/Person', { email: 'ANN@harlund.test', password: 'x' })).toMatchObject({
    status: 422,
  });
  expect(await ann.get(`Person/${ann.token!.userId}`)).toMatchObject({ email, emailVerified: false });
  // Leaving out the first letter catches both `password` and a name that has `Password` inside.
  expect(JSON.stringify(await ann.get('Person'))).not.toContain('assword');

  const [{ links }] = await cloud.mails();
  // The link in the mail is absolute, and `call` puts the address in front again, so it is cut off
  // first. A stranger opens it, because the link has to work without signing in.
  expect(await stranger.call('GET', links[0].replace(cloud.address, ''))).toMatchObject({ status: 302 });
  expect(await ann.get(`Person/${ann.token!.userId}`)).toMatchObject({ emailVerified: true });

  const login = (password: string) => stranger.call('POST', '/api/Person/login', { email, password });
  // Five wrong passwords lock the account. After that even the right one gives 403 instead of the
  // 401 of a wrong password.
  for (let failure = 0; failure < 5; failure++) expect((await login('wrong')).status).toBe(401);
  expect((await login('Abcdefg1!')).status).toBe(403);

  expect((await stranger.call('POST', '/api/Person/reset', { email: 'nobody@harlund.test' })).status).toBe(404);
  expect((await stranger.call('POST', '/api/Person/reset', { email })).status).toBe(200);
  // The first mail is still valid, so a second request is refused. `post` returns that refusal as
  // a body, and its message is checked.
  expect((await stranger.post('Person/reset', { email })).error.message).toContain('already been sent');
  const tokenId = new URL((await cloud.mails()).at(-1)!.links[0]).searchParams.get('access_token');
  // `URLSearchParams` turns the `+` of the password into `%2B`; written bare into a query it would
  // be read as a space.
  const apply = (confirmation: string) =>
    stranger.call(
      'POST',
      `/api/Person/applyPassword?${new URLSearchParams({ password: 'New+1!aa', confirmation, tokenId: tokenId! })}`,
    );
  // The order shows when the token is used up: a confirmation that differs gives 400 and leaves it
  // valid, the next attempt succeeds, and repeating that one gives 400 because the token is spent.
  expect((await apply('other')).status).toBe(400);
  expect((await apply('New+1!aa')).status).toBe(200);
  expect((await apply('New+1!aa')).status).toBe(400);
  // The new password also ends sessions that were open before, so the token from the sign-up no
  // longer works.
  expect((await ann.call('GET', '/api/Person')).status).toBe(401);
  // The old password gives 401 and no longer 403, so the reset has lifted the lock as well.
  expect((await login('Abcdefg1!')).status).toBe(401);

  const again = await stranger.signIn({ email, password: 'New+1!aa' });
  const change = (oldPassword: string) =>
    again.call('POST', '/api/Person/change-password', { oldPassword, newPassword: 'Abcdefg2!' });
  // A wrong old password must leave the current one in force, or the change right after it would
  // fail.
  expect((await change('wrong')).status).toBe(400);
  expect((await change('New+1!aa')).status).toBe(200);
  expect((await again.call('DELETE', `/api/Person/${again.token!.userId}`)).status).toBe(200);
  expect((await again.call('GET', '/api/Person')).status).toBe(401);
  expect((await login('Abcdefg2!')).status).toBe(401);
  // The request log is searched for the passwords used above; `Abcdefg` covers both the first and
  // the last of them.
  expect(JSON.stringify(await cloud.requests())).not.toMatch(/Abcdefg|New\+1/);
});

test('who has not signed in still reads features and firmware, and sends logs', async ({ stranger, cloud }) => {
  expect(await stranger.get('HcsApps')).toContainEqual(expect.objectContaining({ id: 'SMART_BRIDGE' }));
  // `%7B%7D` is an escaped `{}`, so the model is sent as an empty JSON object.
  const firmware = await stranger.get('HcsApps/getFirmware?appId=VANTRA_SMART&model=%7B%7D&modelType=IotSwitch');
  expect(firmware).toMatchObject([{ version: expect.any(String) }]);

  const { id } = await stranger.post('AppLogs', { appId: 'VANTRA_SMART', personId: null });
  const form = new FormData();
  form.append('file', new Blob(['FILE_BREAK_ a line']), 'debug.log');
  // This goes past `Caller`, which would label the body as JSON. Given a form, `fetch` writes the
  // multipart type and its boundary itself, so no header may be set here.
  const upload = (body = form) => fetch(`${cloud.address}/api/AppLogs/uploadLog?id=${id}`, { method: 'POST', body });
  // The form without a file must not use up the record: the upload after it still succeeds, and
  // only the one after that gives 404.
  expect((await upload(new FormData())).status, 'a form without the file').toBe(400);
  expect(await (await upload()).json()).toMatchObject({ id, dataUrl: expect.stringContaining('http') });
  expect((await upload()).status, 'a log is sent once').toBe(404);
  expect(await cloud.records('AppLog')).toMatchObject([{ fileName: 'debug.log', text: 'FILE_BREAK_ a line' }]);
});

test('a home is shared by invitation, and only its owner decides about it', async ({ owner, stranger, cloud }) => {
  const guest = await stranger.signUp('guest@harlund.test');
  // Reads the list afresh on each call and reduces it to pairs of access and status, so the two
  // comparisons show the guest going from pending to active.
  const users = async () =>
    (await owner.get('Residences/1/listPermissions')).result.map((entry: any) => [entry.access, entry.status]);
  await owner.post('Residences/1/addPerson?email=guest%40harlund.test');
  expect(await users()).toEqual([
    ['owner', 'active'],
    ['user', 'pending'],
  ]);

  const link = new URL((await cloud.mails()).at(-1)!.links[0]).searchParams;
  // A stranger accepts, without signing in: the token from the mailed link is the proof. A guessed
  // one gives 404 and leaves the invitation open, and the right one works once.
  const accept = (token: string | null) =>
    stranger.call('POST', `/api/Invitations/${link.get('invitationId')}/accept?access_token=${token}`);
  expect((await accept('guessed')).status).toBe(404);
  expect((await accept(link.get('accessTokenId'))).status).toBe(200);
  expect((await accept(link.get('accessTokenId'))).status).toBe(404);
  expect(await users()).toEqual([
    ['owner', 'active'],
    ['user', 'active'],
  ]);

  const permissions = await guest.get(`Person/${guest.token!.userId}/residentialPermissions`);
  // The guest also has a permission for an account of their own, so the entry that names a home is
  // picked.
  const shared = permissions.find(({ residenceId }: any) => residenceId);
  expect(await guest.get(`ResidentialPermissions/${shared.id}/residence?refresh=true`)).toMatchObject({
    name: 'Maple Street',
  });
  // Sharing lets the guest switch the devices of home 1, and no more than that: the owner's other
  // home looks missing, deleting the shared one gives 405, and inviting somebody else gives 404.
  expect((await guest.call('PUT', '/api/IotSwitches/1', { power: 'OFF' })).status).toBe(200);
  expect((await guest.call('GET', '/api/Residences/2')).status).toBe(404);
  expect((await guest.call('DELETE', '/api/Residences/1')).status).toBe(405);
  expect((await guest.call('POST', '/api/Residences/1/addPerson?email=x@y.z')).status).toBe(404);

  expect(await owner.post('Residences/1/removePerson?email=guest%40harlund.test')).toBeTruthy();
  // Removal takes effect at once, on the token that the guest already holds.
  expect((await guest.call('GET', '/api/IotSwitches/1')).status).toBe(404);
});

test('rooms, scenes, activities and leaving home move the devices', async ({ owner, cloud }) => {
  const device = (name: string) => cloud.named('IotSwitch', name);
  await owner.post('ResidentialRooms/turnOn?id=2');
  expect(await device('Coffee Maker')).toMatchObject({ power: 'ON' });
  expect(await device('Door Controller')).toMatchObject({ power: 'OFF' });
  expect(await owner.post('ResidentialScenes/execute?id=1')).toEqual({ result: 'OK' });
  expect(await device('Coffee Maker')).toMatchObject({ power: 'OFF' });
  expect(await device('Counter Lights')).toMatchObject({ power: 'ON', brightness: 50 });

  const toggle = await cloud.named('ResidentialActivity', 'Hall Light');
  // The same activity is run twice and must turn the light on and then off. That also leaves it
  // off, which the part about leaving home relies on.
  for (const power of ['ON', 'OFF']) {
    await owner.post(`ResidentialActivities/execute?id=${toggle.id}`);
    expect(await device('Hall Light')).toMatchObject({ power });
  }

  await owner.put(`ResidentialActivities/${toggle.id}`, { onAwayId: 1 });
  // The first departure changes nothing, because the activity is linked by `onAwayId` but not yet
  // enabled for the home. The home then returns to HOME as the flag is set, so that the next write
  // is again a change to AWAY, and this time the light goes on.
  await owner.put('Residences/1', { status: 'AWAY' });
  expect(await device('Hall Light')).toMatchObject({ power: 'OFF' });
  await owner.put('Residences/1', { status: 'HOME', isOnAwayActivityEnabled: true });
  await owner.put('Residences/1', { status: 'AWAY' });
  expect(await device('Hall Light')).toMatchObject({ power: 'ON' });
});

test('devices answer what is written to them', async ({ owner }) => {
  // A node is shown by its serial if it has one, otherwise by its id, as with the switch that is
  // not enrolled yet.
  const serials = async (enrolled: boolean) =>
    (await owner.get(`IotBridges/1/getNodeScanList?enrolled=${enrolled}`)).nodeScanList.map(
      (node: any) => node.serial ?? node.id,
    );
  expect([await serials(true), await serials(false)]).toEqual([
    [expect.any(String), 'D40E_33B7_0002'],
    ['HARDN-Switch-0003'],
  ]);

  // The three orders are written before the first wait, so the simulated devices work side by
  // side. Switch 1 gets `apply_ota: 1` and ends with 2.1.40 downloaded but not installed; switch 2
  // gets 2 and ends with it as its `version` and `downloaded` emptied. The members that gave the
  // order to switch 1 fall back to 0 when it is done.
  await owner.put('IotSwitches/1', { identify: 1, apply_ota: 1 });
  await owner.put('IotSwitches/2', { apply_ota: 2 });
  await owner.put('IotBridges/1', { nodeEnrollState: 1, nodeEnrollId: 'HARDN-Switch-0003' });
  await expect
    .poll(() => owner.get('IotSwitches/1'))
    .toMatchObject({ identify: 0, apply_ota: 0, downloaded: '2.1.40' });
  await expect
    .poll(() => owner.get('IotBridges/1'))
    .toMatchObject({ nodeEnrollState: 4, nodeEnrollId: 'D40E_33B7_0003' });
  await expect
    .poll(() => owner.get('IotSwitches/2'))
    .toMatchObject({ version: '2.1.40', downloaded: '', otaStatus: 0 });

  // The new device belongs to nobody until it is registered.
  const { device } = await owner.post('IotSwitches/D40E_33B7_0003/identify?seconds=1');
  expect(device).toMatchObject({ residenceId: null, iotBridgeSerial: expect.any(String) });
  // The calls build on each other: a wrong key leaves the device free, the next call puts it into
  // home 1, and the last is refused because it has a home by then.
  const register = (key = '') => owner.post(`Residences/1/registerDevice?deviceId=${device.id}&regKey=${key}`);
  expect((await register('another')).error.message).toBe('Invalid registration key.');
  expect(await register()).toMatchObject({ messages: { id: device.id, residenceId: 1 } });
  expect((await register()).error.message).toContain('already registered');
});

/** A socket with everything that it received. */
async function openSocket(address: string, hello?: unknown) {
  // Naming one transport keeps SockJS from falling back to another if the WebSocket fails.
  const socket = new SockJS(`${address}/socket`, null, { transports: 'websocket', timeout: 5000 });
  // The array handed out is the one that keeps growing, so a poll on `frames` sees what arrives
  // later.
  const frames: any[] = [];
  // The listener is added before the connection opens, so an early close is not missed, and
  // `closed` can be awaited at a later time.
  const closed = new Promise((resolve) => socket.addEventListener('close', resolve as never));
  socket.onmessage = ({ data }) => frames.push(JSON.parse(data));
  // SockJS throws on a `send` before the connection is open, so the hello below has to wait for
  // this.
  await new Promise<void>((resolve) => (socket.onopen = () => resolve()));
  const send = (frame: unknown) => socket.send(JSON.stringify(frame));
  const subscribe = (modelName: string, modelId: unknown, type = 'subscribe') =>
    send({ type, subscription: { modelName, modelId } });
  if (hello) send(hello);
  return { frames, closed, send, subscribe, close: () => socket.close() };
}

const ready = { type: 'status', status: 'ready' };
const notices = (frames: any[]) =>
  frames.filter(({ type }) => type === 'notification').map(({ notification }) => notification);

test('the socket tells subscribers what changed, and nobody else', async ({ owner, stranger, cloud }) => {
  const other = await stranger.signUp('other@harlund.test');
  const mine = await openSocket(cloud.address, { token: owner.token });
  const theirs = await openSocket(cloud.address, { token: other.token });
  // Both sockets must be ready before they subscribe, since the server has to know who is asking.
  await expect
    .poll(() => [mine.frames, theirs.frames].map((frames) => frames.filter(({ type }) => type === 'status')))
    .toEqual([[ready], [ready]]);
  // The same token is sent again on purpose; the check further down expects that it brings no
  // second `ready`.
  mine.send({ token: owner.token });

  const panel = await cloud.named('ResidentialBreakerPanel', 'Cabin Panel');
  const [breaker] = await cloud.records('ResidentialBreaker');
  // Both sockets send the same five subscriptions. Mine keeps four, as `NoModel` is dropped;
  // theirs keeps none, as the records belong to somebody else.
  for (const socket of [mine, theirs]) {
    for (const [model, id] of [
      ['IotSwitch', 1],
      ['IotSwitch', '2'],
      ['ResidentialScene', 1],
      ['ResidentialBreakerPanel', panel.id],
      ['NoModel', 1],
    ]) {
      socket.subscribe(model as string, id);
    }
  }
  await expect
    .poll(async () => (await cloud.sockets()).map((socket: any) => socket.subscriptions.length))
    .toEqual([4, 0]);

  // Subscribed as `'2'` and given up as `2`: the id must count as the same whether it comes as
  // text or as a number.
  mine.subscribe('IotSwitch', 2, 'unsubscribe');
  await expect.poll(async () => (await cloud.sockets())[0].subscriptions.length).toBe(3);
  // This change comes first and must bring no notice, so a leftover subscription would show as an
  // extra entry in the exact list below.
  await cloud.change('IotSwitch', 2, { power: 'OFF' });
  await owner.put('IotSwitches/1', { power: 'OFF' });
  await owner.call('DELETE', '/api/ResidentialScenes/1');
  // Nobody subscribed to the breaker itself. Its change arrives as news of its panel, with the
  // breaker nested in `data`.
  await cloud.change('ResidentialBreaker', breaker.id, { power: 12 });
  await expect
    .poll(() => notices(mine.frames))
    .toEqual([
      { event: 'saved', modelName: 'IotSwitch', modelId: 1, data: { power: 'OFF' } },
      { event: 'deleted', modelName: 'ResidentialScene', modelId: 1, data: {} },
      {
        event: 'saved',
        modelName: 'ResidentialBreakerPanel',
        modelId: panel.id,
        data: { ResidentialBreaker: [{ id: breaker.id, power: 12 }] },
      },
    ]);
  expect(
    mine.frames.filter(({ type }) => type === 'status'),
    'one "ready" a token',
  ).toEqual([ready]);

  await cloud.revokeTokens(demo.email);
  // With the token revoked, the next change brings a challenge in place of the notice.
  await cloud.change('IotSwitch', 1, { power: 'ON' });
  await expect.poll(() => mine.frames.at(-1)).toEqual({ type: 'challenge' });
  expect(notices(theirs.frames)).toEqual([]);

  await cloud.reachable(false);
  // Going out of reach has to close the open sockets as well; if one stayed open, this line would
  // wait until the test times out.
  await Promise.all([mine.closed, theirs.closed]);
  await expect(stranger.call('GET', '/apiversion')).rejects.toThrow();
  await cloud.reachable(true);
  expect((await stranger.call('GET', '/apiversion')).body).toBeTruthy();
});

test('a socket with a wrong token is turned away', async ({ owner, cloud }) => {
  // The token id is valid, but it is paired with another person's `userId`, so both parts have to
  // agree. Waiting for the close first makes the list of frames complete.
  const socket = await openSocket(cloud.address, { token: { ...owner.token, userId: 2 } });
  await socket.closed;
  expect(socket.frames).toEqual([
    { type: 'challenge' },
    { type: 'status', status: 'not ready' },
    { type: 'challenge' },
  ]);
});

test('tests can make requests fail, wait or hang', async ({ owner, cloud }) => {
  const write = () => owner.call('PUT', '/api/IotSwitches/1', { power: 'OFF' });
  // The rule covers PUT alone, so the read that follows gets through and shows that the failed
  // write changed nothing.
  await cloud.fail({ method: 'PUT', path: '/api/IotSwitches', status: 500 });
  expect((await write()).status).toBe(500);
  expect(await owner.get('IotSwitches/1')).toMatchObject({ power: 'ON' });

  await cloud.fail({ path: '/api/IotSwitches', delayMs: 300, times: 1 });
  const start = Date.now();
  const waiting = write();
  // A delay holds back the reply and not the work: the lamp is already off while the caller is
  // still waiting.
  await expect.poll(() => cloud.named('IotSwitch', 'Floor Lamp')).toMatchObject({ power: 'OFF' });
  expect((await waiting).status).toBe(200);
  // One millisecond less than the delay leaves room for rounding between timer and clock.
  expect(Date.now() - start).toBeGreaterThanOrEqual(299);

  await cloud.fail({ path: '/api/Residences', status: 'hang' });
  // Both outcomes become plain words, so the connection that is cut when the server closes does
  // not end as an unhandled rejection.
  const hanging = owner.call('GET', '/api/Residences').then(
    () => 'answered',
    () => 'cut off',
  );
  // The third argument of `setTimeout` is handed to `resolve`, so the race gives `hangs` if no
  // answer has come after 200 ms.
  expect(await Promise.race([hanging, new Promise((resolve) => setTimeout(resolve, 200, 'hangs'))])).toBe('hangs');
  // A request that was not answered stands in the log with status 0.
  expect((await cloud.requests()).at(-1)).toMatchObject({ path: '/api/Residences', status: 0 });

  // The reset comes last because it replaces the records and ends the sessions, so `owner` is of
  // no use after it.
  await cloud.reset('large');
  expect([(await cloud.records('ResidentialRoom')).length, (await cloud.records('IotSwitch')).length]).toEqual([
    40, 500,
  ]);
  expect((await owner.call('GET', '/api/Residences')).status, 'a token from before the reset').toBe(401);
});

test('points are earned once for a device and spent in whole cards; only a hand-over makes a job pending', async ({
  stranger,
  cloud,
}) => {
  // The sign-in has to follow the reset, which would make an earlier token invalid.
  await cloud.reset('pro');
  const pro = await stranger.signIn({ ...demo, email: 'pro@harlund.test' });
  const total = async () => (await pro.get('ResidentialOrganizations/1/getAvailableRewardPointsTotal')).total;
  const { id } = await cloud.named('Residence', 'Pine Court');
  const light = await cloud.named('IotSwitch', 'Floor Lamp');
  // A device that a bridge of the job holds needs no key.
  await cloud.change('BridgeNode', 900, { serial: 'CLAIMED-TWICE', enrolled: true, iotBridgeId: 900 });
  await cloud.change('IotBridge', 900, { residenceId: id });

  // Before each claim the light is taken out of the home and given the same serial. The total is
  // 1350 after the first claim and still 1350 after the second, so a repeated claim of that serial
  // earns nothing.
  for (let claim = 1; claim <= 2; claim++) {
    await cloud.change('IotSwitch', light.id, { residenceId: null, serial: 'CLAIMED-TWICE' });
    expect(await pro.post(`Residences/${id}/registerDevice?deviceId=${light.id}`)).toHaveProperty('messages');
    expect(await total(), `claim ${claim}`).toBe(1350);
  }

  // With 1350 points at hand these amounts are refused: nothing, a negative number, 100, which
  // makes no whole card, 1500, which is more than there is, and a word. The total afterwards shows
  // that no attempt cost points.
  for (const points of [0, -250, 100, 1500, 'all']) {
    const { status } = await pro.ask(`POST ResidentialOrganizations/1/redeemPoints?points=${points}`);
    expect({ points, status }).toEqual({ points, status: 422 });
  }
  expect(await total()).toBe(1350);

  const renamed = await pro.put(`Residences/${id}`, { name: 'Pine Close', transferPending: true });
  // The name is taken over and the pending mark is not; `!!` treats a missing member and a false
  // one alike.
  expect([renamed.name, !!renamed.transferPending]).toEqual(['Pine Close', false]);
});

test('an installer who leaves the company keeps the home that they made', async ({ stranger, cloud }) => {
  await cloud.reset('pro');
  // The accounts of this data set share the demo password, so only the address is replaced.
  const signIn = (name: string) => stranger.signIn({ ...demo, email: `${name}@harlund.test` });
  const [admin, installer] = [await signIn('pro'), await signIn('installer')];
  const own = await cloud.named('Residence', 'Ortiz Home');
  // Whatever a member of a company makes in the app names the company.
  await cloud.change('Residence', own.id, { residentialOrganizationId: 1 });
  await admin.post('ResidentialOrganizations/1/removePerson?email=installer%40harlund.test');
  // `own` was read before the home named the company. The home must be listed for the installer
  // again with the values it had then, and as the only one.
  expect(await installer.get(`ResidentialAccounts/${own.residentialAccountId}/residences`)).toMatchObject([own]);
});

test('a home survives a restart, without a readable secret in its file', async () => {
  // The test has an output folder of its own, so no state of another test gets in; `home` is a
  // folder inside it.
  const stateFile = test.info().outputPath('home', 'state.json');
  // Runs `work` against a server that lives just for that call, and hands its result on, so that a
  // token can be carried from one run to the next.
  const run = async <T>(work: (caller: Caller) => Promise<T>, fresh = false): Promise<T> => {
    const server = await startLocalCloud({ port: 0, stateFile, fresh });
    try {
      // The `await` is needed: with a bare `return` the `finally` block would close the server
      // while `work` is still under way.
      return await work(new Caller(`http://localhost:${server.port}`));
    } finally {
      await server.close();
    }
  };
  // Reads with a token from an earlier run and without a new login, so it works only if sessions
  // outlive the restart too.
  const lamp = (token: Caller['token'], address: string) => new Caller(address, token).get('IotSwitches/1');

  const token = await run(async (caller) => {
    const owner = await caller.signIn();
    await owner.put('IotSwitches/1', { name: 'Old Lamp' });
    return owner.token!;
  });
  // The file is read as plain text, and neither the password nor the id of the session may appear
  // in it.
  expect(readFileSync(stateFile, 'utf8')).not.toMatch(new RegExp(`${demo.password}|${token.id}`));
  expect(await run(({ address }) => lamp(token, address))).toMatchObject({ name: 'Old Lamp' });
  // With `fresh` set the saved home is passed over, so the lamp has its first name again in spite
  // of the existing file.
  expect(await run(async (caller) => (await caller.signIn()).get('IotSwitches/1'), true)).toMatchObject({
    name: 'Floor Lamp',
  });

  // JSON that breaks off in the middle, like a file that was not written to its end. The server
  // must start with its first records and keep the broken file beside it under another name.
  writeFileSync(stateFile, '{"records":');
  expect(await run(async (caller) => (await caller.signIn()).get('IotSwitches/1'))).toMatchObject({
    name: 'Floor Lamp',
  });
  expect(existsSync(`${stateFile}.unreadable`)).toBe(true);
});
