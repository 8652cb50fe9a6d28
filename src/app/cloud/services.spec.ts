/*
 * Pins down what the services send to the cloud and what they make of its replies, against
 * Angular's fake HTTP backend. A test takes a service from `api`, and `sent` subscribes to its
 * stream, catches the one request and renders it as a line of text. The `requests` table compares
 * such lines; the later tests answer the caught exchange and look at the outcome, the held token,
 * the time limit or the change stream. Base address, place of the filter and token outlast a
 * single call, so hooks prepare them before a test or put them back after it.
 */
import { HttpErrorResponse, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Observable } from 'rxjs';
import { CloudApiSettings } from './cloud-api-settings';
import { CloudAuth } from './cloud-auth';
import { cloudCall } from './cloud-call';
import { CloudApiErrorHandler } from './errors';
import { modelNames } from './model-table';
import * as services from './services';

/**
 * Maps each exported class name to the type of its instance, so that `api.PersonApi` is typed as a
 * PersonApi and a name that services.ts does not export fails to compile.
 */
type Services = { [Name in keyof typeof services]: InstanceType<(typeof services)[Name]> };

/**
 * Looks a service up in the injector at the moment its name is read. That lets the tables below be
 * built when the module loads, before `beforeEach` has set up the TestBed. Only `get` is trapped,
 * so `Object.keys(api)` would be empty; walk over `services` instead.
 */
const api = new Proxy({} as Services, {
  get: (_, name) => TestBed.inject<any>(services[name as keyof typeof services]),
});
/**
 * Belongs to the TestBed of the running test and is fetched anew for each one, so nothing may use
 * it at module level.
 */
let cloud: HttpTestingController;

beforeEach(() => {
  // The testing provider has to follow `provideHttpClient()`, whose real backend it replaces; the
  // other way round, requests would go out to the network.
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  cloud = TestBed.inject(HttpTestingController);
  // The expected addresses begin with this host; the `/api` after it is not part of the setting.
  CloudApiSettings.setBaseURL('http://cloud');
});

afterEach(() => {
  // Fails the test when a request was sent that no `expectOne` has taken. Tests that expect
  // silence on the wire, such as the logout without a subscriber, rely on this for their proof.
  cloud.verify();
  // Undoes `filterOnUrl`. The setting is made on the class itself and not on an injected instance,
  // so a new TestBed would not reset it.
  CloudApiSettings.filterOnHeaders();
  TestBed.inject(CloudAuth).clear();
});

/** The one request that starting the stream sends, with nothing but its filter or where header. */
function sent(stream: Observable<unknown>) {
  // The subscription fills this object later: nothing has been answered when `sent` returns, so a
  // test flushes `exchange` first and then reads `outcome`. Pass on the object itself, since a
  // `failure` copied here would stay undefined.
  const outcome = { replies: [] as unknown[], failure: undefined as unknown };
  stream.subscribe({ next: (reply) => outcome.replies.push(reply), error: (error) => (outcome.failure = error) });
  // Throws unless exactly one request is waiting, so the stream must send while `subscribe` runs.
  // The request is then taken off the waiting list, which lets one test call `sent` several times.
  const exchange = cloud.expectOne(() => true);
  const { method, urlWithParams, body, headers } = exchange.request;
  const header = (name: string) => headers.get(name);
  // A missing header reads as null and stays null through `&&`, so it is dropped below; a filter
  // of `{}` is still shown, as `filter {}`.
  const filters = [header('filter') && `filter ${header('filter')}`, header('where') && `where ${header('where')}`];
  return {
    exchange,
    outcome,
    line: [method, urlWithParams, ...filters, body].filter((part) => part !== null).join(' '),
  };
}

// Each line tells what goes over the wire: verb, address, filter or where header, body.
const requests: [string, (api: Services) => Observable<unknown>][] = [
  // records
  ['GET http://cloud/api/Person/5 filter {}', (api) => api.PersonApi.findById(5)],
  ['GET http://cloud/api/Person/5', (api) => api.PersonApi.findById(5, null)],
  [
    'GET http://cloud/api/AugustIntegrations/3 filter {"include":["augustActions","augustLocks"]}',
    (api) => api.AugustIntegrationApi.findById(3, { include: ['augustActions', 'augustLocks'] }),
  ],
  ['GET http://cloud/api/HcsApps filter {}', (api) => api.HcsAppApi.find()],
  ['GET http://cloud/api/HcsApps?filter=null', (api) => api.HcsAppApi.find(null)],
  ['GET http://cloud/api/HcsApps/count where {}', (api) => api.HcsAppApi.count()],
  ['GET http://cloud/api/HcsApps/7/exists', (api) => api.HcsAppApi.exists(7)],
  ['GET http://cloud/api/HcsApps/findOne filter {"order":"id"}', (api) => api.HcsAppApi.findOne({ order: 'id' })],
  [
    'POST http://cloud/api/PartnerRequests {"email":"a@b.c"}',
    (api) => api.PartnerRequestApi.create({ email: 'a@b.c' }),
  ],
  ['POST http://cloud/api/AppLogs [{"id":1},{"id":2}]', (api) => api.AppLogApi.createMany([{ id: 1 }, { id: 2 }])],
  ['POST http://cloud/api/Apps/update where {"a":1} {"b":null}', (api) => api.AppApi.updateAll({ a: 1 }, { b: null })],
  ['PUT http://cloud/api/Person {"id":7}', (api) => api.PersonApi.upsert({ id: 7 })],
  ['PATCH http://cloud/api/Person {"id":7}', (api) => api.PersonApi.upsertPatch({ id: 7 })],
  [
    'PUT http://cloud/api/ResidentialRooms/4 {"name":"Hall"}',
    (api) => api.ResidentialRoomApi.updateAttributes(4, { name: 'Hall' }),
  ],
  ['POST http://cloud/api/Apps/upsertWithWhere where {} {}', (api) => api.AppApi.upsertWithWhere()],
  ['POST http://cloud/api/Apps/replaceOrCreate {}', (api) => api.AppApi.replaceOrCreate()],
  ['POST http://cloud/api/Apps/9/replace {}', (api) => api.AppApi.replaceById(9)],
  ['DELETE http://cloud/api/ResidentialScenes/9', (api) => api.ResidentialSceneApi.deleteById(9)],

  // the patch verb and the path are a matter of the model
  ['PUT http://cloud/api/IotBridges/2 {"name":"B"}', (api) => api.IotBridgeApi.patchAttributes(2, { name: 'B' })],
  ['PUT http://cloud/api/IotMmas/2 {}', (api) => api.IotMmaApi.patchAttributes(2)],
  ['PATCH http://cloud/api/IotButtons/2 {"text":"Go"}', (api) => api.IotButtonApi.patchAttributes(2, { text: 'Go' })],
  ['PUT http://cloud/api/HcsApps/2 {}', (api) => api.HcsAppApi.patchAttributes(2)],
  ['PATCH http://cloud/api/Firmware/2 {}', (api) => api.FirmwareApi.patchAttributes(2)],
  ['PATCH http://cloud/api/NestActivities {}', (api) => api.NestActivityApi.patchOrCreate()],
  ['PUT http://cloud/api/MscFixtures {}', (api) => api.MscFixtureApi.patchOrCreate()],
  ['PUT http://cloud/api/Whitelist/2 {}', (api) => api.WhitelistApi.patchAttributes(2)],
  ['PUT http://cloud/api/ResidentialFeedItems/2 {}', (api) => api.ResidentialFeedItemApi.patchAttributes(2)],
  ['PUT http://cloud/api/QpxInvitations/2 {"a":1}', (api) => api.QpxInvitationApi.patchAttributes(2, { a: 1 })],
  ['PUT http://cloud/api/ResidentialSchedules {"id":3}', (api) => api.ResidentialScheduleApi.patchOrCreate({ id: 3 })],

  // relations
  ['GET http://cloud/api/Person/7/preferences filter {}', (api) => api.PersonApi.getPreferences(7)],
  ['GET http://cloud/api/Person/7/preferences', (api) => api.PersonApi.getPreferences(7, null)],
  ['GET http://cloud/api/Person/7/preferences/count where {}', (api) => api.PersonApi.countPreferences(7)],
  [
    'POST http://cloud/api/Person/7/preferences [{"id":1}]',
    (api) => api.PersonApi.createManyPreferences(7, [{ id: 1 }]),
  ],
  ['POST http://cloud/api/Person/7/preferences []', (api) => api.PersonApi.createManyPreferences(7)],
  ['GET http://cloud/api/Person/5/accessTokens/9', (api) => api.PersonApi.findByIdAccessTokens(5, 9)],
  ['HEAD http://cloud/api/Person/7/organizations/rel/3', (api) => api.PersonApi.existsOrganizations(7, 3)],
  ['PUT http://cloud/api/Person/7/organizations/rel/3 {}', (api) => api.PersonApi.linkOrganizations(7, 3)],
  ['DELETE http://cloud/api/ManagementTiers/7/people/rel/3', (api) => api.ManagementTierApi.unlinkPeople(7, 3)],
  ['GET http://cloud/api/Locations/5/organization?refresh=%7B%7D', (api) => api.LocationApi.getOrganization(5)],
  ['GET http://cloud/api/IotButtons/5/iotSwitch', (api) => api.IotButtonApi.getIotSwitch(5, null)],
  [
    'GET http://cloud/api/Residences/5/augustIntegrations?refresh=true',
    (api) => api.ResidenceApi.getAugustIntegrations(5, true),
  ],
  ['GET http://cloud/api/QpxAreas/5/qpxControllers?refresh=%7B%7D', (api) => api.QpxAreaApi.getQpxControllers(5)],
  ['GET http://cloud/api/QpxProjects/5/qpxControllers filter {}', (api) => api.QpxProjectApi.getQpxControllers(5)],
  [
    'POST http://cloud/api/Controllers/5/accessTokens [1]',
    (api) => api.ControllerApi.createManyAccessTokens(5, [1 as any]),
  ],
  ['PUT http://cloud/api/MscDevices/5/mscFixture {}', (api) => api.MscDeviceApi.updateMscFixture(5)],
  ['DELETE http://cloud/api/MscDevices/5/mscFixture', (api) => api.MscDeviceApi.destroyMscFixture(5)],
  [
    'DELETE http://cloud/api/AugustIntegrations/3/augustActions',
    (api) => api.AugustIntegrationApi.deleteAugustActions(3),
  ],
  [
    'PUT http://cloud/api/IotSwitches/1/iotButtons/2 {"text":"x"}',
    (api) => api.IotSwitchApi.updateByIdIotButtons(1, 2, { text: 'x' }),
  ],
  [
    'GET http://cloud/api/ResidentialBreakerPanels/HDATA-1/residentialBreakerEnergy filter {}',
    (api) => api.ResidentialBreakerPanelApi.getResidentialBreakerEnergy('HDATA-1'),
  ],

  // remote methods
  ['POST http://cloud/api/ResidentialScenes/execute?id=42 {}', (api) => api.ResidentialSceneApi.execute(42)],
  ['POST http://cloud/api/ResidentialScenes/execute {}', (api) => api.ResidentialSceneApi.execute(0)],
  ['POST http://cloud/api/ResidentialRooms/turnOn?id=42 {}', (api) => api.ResidentialRoomApi.turnOn(42)],
  ['POST http://cloud/api/IotSwitches/A1/identify?seconds=1 {}', (api) => api.IotSwitchApi.identify('A1', 1)],
  ['POST http://cloud/api/IotSwitches/A1/identify {}', (api) => api.IotSwitchApi.identify('A1')],
  [
    'GET http://cloud/api/IotBridges/3/getNodeScanList?enrolled=true',
    (api) => api.IotBridgeApi.getNodeScanList(3, true),
  ],
  [
    'POST http://cloud/api/Residences/5/registerDevice?deviceId=9&regKey=%7B%7D {}',
    (api) => (api.ResidenceApi as any).registerDevice(5, 9),
  ],
  [
    'GET http://cloud/api/Residences/energyConsumptionForMonth?theMonth=now&localTimezone=UTC&options=%7B%22theDay%22%3A15%7D&id=5',
    (api) => api.ResidenceApi.energyConsumptionForMonth(5, 'now', 'UTC', { theDay: 15 }),
  ],
  [
    'GET http://cloud/api/ResidentialBreakers/energyConsumptionForDay?residentialBreakerPanelId=P&theDay=now&localTimezone=UTC&position=7&id=B',
    (api) => api.ResidentialBreakerApi.energyConsumptionForDay('P', 'B', 'now', 'UTC', 7),
  ],
  [
    'POST http://cloud/api/ResidentialBreakerPanels/A/replaceQHB?oldId=B {}',
    (api) => api.ResidentialBreakerPanelApi.replaceQHB('A', 'B'),
  ],
  [
    'POST http://cloud/api/ResidentialBreakerPanels/A/discoverBreakersStart {"timeout":120}',
    (api) => api.ResidentialBreakerPanelApi.discoverBreakersStart('A', { timeout: 120 }),
  ],
  [
    'GET http://cloud/api/HcsApps/getFirmware?appId=VANTRA_SMART&serial=S&modelType=IotSwitch',
    (api) => api.HcsAppApi._getFirmware('VANTRA_SMART', null, 'S', 'IotSwitch', null),
  ],
  [
    'GET http://cloud/api/HcsApps/getFirmware?appId=A&model=%7B%7D&serial=%7B%7D&modelType=%7B%7D&data=%7B%7D',
    (api) => api.HcsAppApi._getFirmware('A'),
  ],
  ['GET http://cloud/api/Geocoder/reverse?lat=47.5&lng=-8', (api) => api.GeocoderApi.reverse(47.5, -8)],
  ['POST http://cloud/api/Controllers/5/postMessage ["a"]', (api) => api.ControllerApi.postMessage(5, ['a'])],
  [
    'POST http://cloud/api/Organizations/generateSubscriptionReport {}',
    (api) => api.OrganizationApi.generateSubscriptionReport(),
  ],
  [
    'POST http://cloud/api/Organizations/5/addPerson?email=a%2Bb%40c.d&tiers=%5B1%5D {}',
    (api) => api.OrganizationApi.addPerson(5, 'a+b@c.d', null, [1]),
  ],
  ['GET http://cloud/api/Updates/getIotFirmware', (api) => api.UpdateApi.getIotFirmware()],
  ['POST http://cloud/api/VsWiFiLogs/ingestLogs {"a":1}', (api) => api.VsWiFiLogApi.ingestLogs({ a: 1 })],
  ['POST http://cloud/api/AppLogs/uploadLog?id=8 {}', (api) => api.AppLogApi.uploadLog(8, 'ignored')],
  [
    'POST http://cloud/api/KKBLEDevices/uploadFirmware?filename=f&version=1&id=8 {}',
    (api) => api.KKBLEDeviceApi.uploadFirmware(8, 'f', '1'),
  ],
  [
    'POST http://cloud/api/OauthTokens/controlDevice?accessToken=t&modelName=m&modelId=1&data=%7B%22on%22%3Atrue%7D {}',
    (api) => api.OauthTokenApi.controlDevice('ignored', 't', 'm', 1, { on: true }),
  ],
  [
    'POST http://cloud/api/AugustIntegrations/operation?LockID=%7B%7D&EventType=%7B%7D&Event=%7B%7D&User=%7B%7D {}',
    (api) => api.AugustIntegrationApi.operation(),
  ],
  ['GET http://cloud/api/AugustIntegrations/getLocks?id=7', (api) => api.AugustIntegrationApi.getLocks(7)],
  [
    'GET http://cloud/api/SchlageIntegrations/authorization',
    (api) => api.SchlageIntegrationApi.authorization('a', 'b'),
  ],
  ['GET http://cloud/api/ifttt/v1/status', (api) => api.IftttApi.getStatus()],
  ['POST http://cloud/api/ifttt/v1/actions/toggle_switch {}', (api) => api.IftttApi.toggleSwitch()],
  [
    'POST http://cloud/api/ResidentialOrganizations/:id/requestMoreInfo?email=a {}',
    (api) => api.ResidentialOrganizationApi.requestMoreInfo('a'),
  ],
  [
    'POST http://cloud/api/NexaraInvitations/k%2F1/accept?invitationKey=k%2F1 {}',
    (api) => api.NexaraInvitationApi.accept('k/1'),
  ],
  [
    'POST http://cloud/api/OfficeEntryLogs/addEntry?firstName=A&lastName=B&tested=false {}',
    (api) => api.OfficeEntryLogApi.addEntry('A', 'B', false),
  ],

  // the person
  [
    'POST http://cloud/api/Person/login?include=user {"email":"a@b.c","password":"p"}',
    (api) => api.PersonApi.login({ email: 'a@b.c', password: 'p' }),
  ],
  ['POST http://cloud/api/Person/logout?access_token=null {}', (api) => api.PersonApi.logout()],
  [
    'POST http://cloud/api/Person/change-password {"oldPassword":"a","newPassword":"b"}',
    (api) => api.PersonApi.changePassword('a', 'b'),
  ],
  [
    'POST http://cloud/api/Person/applyPassword?password=a&confirmation=a&tokenId=t {}',
    (api) => api.PersonApi.applyPassword('a', 'a', 't'),
  ],
  ['GET http://cloud/api/Person/confirm?uid=1&token=t&redirect=%7B%7D', (api) => api.PersonApi.confirm(1, 't')],
  ['GET http://cloud/api/Person/__anonymous__ filter {}', (api) => api.PersonApi.getCurrent()],

  // values that people or devices supply stay one path segment, and one header
  ['GET http://cloud/api/IotSwitches/..%2FPerson%2F7/discover', (api) => api.IotSwitchApi.discover('../Person/7')],
  ['GET http://cloud/api/Person/%24%26 filter {}', (api) => api.PersonApi.findById('$&')],
  ['GET http://cloud/api/Apps filter {"name":"K\\u00fcche"}', (api) => api.AppApi.find({ name: 'Küche' })],
];

// The line is both the test's title and the expected text, so a failing row names its request.
// `call(api)` runs inside the test, when the injector is ready. The requests stay unanswered,
// which `verify` accepts because `expectOne` has taken them.
it.each(requests)('%s', (line, call) => expect(sent(call(api)).line).toBe(line));

// `encodeURIComponent` leaves dots as they are, so `.` and `..` would be resolved as steps in the
// path and reach another address: deleting `7/residentialActions/..` would be aimed at schedule 7
// itself.
it.each([undefined, null, '', '.', '..'])('sends nothing when a path needs an id and gets %j', async (id) => {
  // The refusal has to come through the stream. An exception thrown by the method itself would
  // escape before `rejects` could look at it.
  await expect(cloudCall(api.ResidentialScheduleApi.destroyByIdResidentialActions(7, id as any))).rejects.toThrow('fk');
});

it('puts the filter into the address when asked to', () => {
  CloudApiSettings.filterOnUrl();
  // `%7B%7D` is the encoded `{}`, the filter used when none is given, which otherwise travels in
  // the `filter` header.
  expect(sent(api.ResidenceApi.getInvitations(3)).line).toBe(
    'GET http://cloud/api/Residences/3/invitations?filter=%7B%7D',
  );
});

it('has a service for every model, which knows its model by name', () => {
  // Reading `api[name]` injects the service, so a runtime export of services.ts that is not an
  // injectable class breaks this test.
  const names = Object.keys(services).map((name) => (api as any)[name].getModelName());
  // Comparing both ways catches a model without a service as well as a service whose model is not
  // in the table. The order of the exports does not matter.
  expect(new Set(names)).toEqual(new Set(modelNames));
  // The name is the model's own, in the singular, although its address is `/api/HcsApps`.
  expect(api.HcsAppApi.getModelName()).toBe('HcsApp');
});

// `as const` keeps the names as literal types, without which `api[name]` would not compile.
it.each(['FeedItemApi', 'ResidentialFeedItemApi', 'InvitationApi', 'QpxInvitationApi', 'VsWiFiLogApi'] as const)(
  '%s patches by id alone',
  (name) => expect([typeof api[name].patchAttributes, 'patchOrCreate' in api[name]]).toEqual(['function', false]),
);

// `in` also searches the prototype chain, so a patch method that one of the three merely inherits
// is enough to fail.
it('has no patch where the cloud has none', () => {
  expect([api.GeocoderApi, api.IftttApi, api.ApiGatewayApi].some((service) => 'patchAttributes' in service)).toBe(
    false,
  );
});

describe('the access token', () => {
  it('is held after a login and goes along with every request, as it was when the request was made', () => {
    // `rememberMe` is false here to tell the passed value from the default of true in the reply
    // below.
    const { exchange, outcome } = sent(api.PersonApi.login({ email: 'a@b.c', password: 'p' }, 'user', false));
    expect(exchange.request.headers.has('Authorization')).toBe(false);
    // `ttl` comes as text and leaves `login` as the number 1209600, together with `rememberMe`,
    // which the cloud did not send.
    exchange.flush({ id: 't0ken', ttl: '1209600', userId: 7, user: { id: 7 } });
    expect(outcome.replies).toEqual([{ id: 't0ken', ttl: 1209600, userId: 7, user: { id: 7 }, rememberMe: false }]);
    // Holds already at this point because `login` stores the token in a `tap`, before the
    // subscriber gets the reply.
    expect([api.PersonApi.isAuthenticated(), api.PersonApi.getCurrentId()]).toEqual([true, 7]);

    // Made while the token is held, but not subscribed to yet. The logout comes in between, so the
    // check further down shows that the header is fixed when the method is called and not when the
    // request leaves.
    const early = api.ResidenceApi.find();
    const logout = sent(api.PersonApi.logout());
    // `logout` reads the token id, clears it and only then builds the request: the id stands in
    // the query, while the Authorization header is gone.
    expect(logout.line).toBe('POST http://cloud/api/Person/logout?access_token=t0ken {}');
    expect(logout.exchange.request.headers.has('Authorization')).toBe(false);
    expect(sent(early).exchange.request.headers.get('Authorization')).toBe('t0ken');
    expect(api.PersonApi.isAuthenticated()).toBe(false);
  });

  it('is dropped by a logout that is never sent', () => {
    TestBed.inject(CloudAuth).setToken({ id: 't0ken', userId: 7 });
    // Nobody subscribes, so no request leaves. The token goes all the same, because it is cleared
    // in the method's body and not in the stream.
    api.PersonApi.logout();
    expect(TestBed.inject(CloudAuth).getAccessTokenId()).toBeNull();
  });
});

describe('replies', () => {
  // The calls are wrapped in functions because `api` needs a TestBed, which is not set up while
  // the table is built. The same null reply becomes null for one record and `[]` for a list,
  // whereas null elements inside a list are kept.
  it.each([
    ['an empty one', () => api.IotSwitchApi.findById(1), null, null],
    ['an empty list', () => api.HcsAppApi.find(), null, []],
    ['empty elements', () => api.HcsAppApi.find(), [null, { id: 'A' }], [null, { id: 'A' }]],
  ])('%s', (_, call, reply, result) => {
    const { exchange, outcome } = sent(call() as Observable<unknown>);
    exchange.flush(reply);
    expect(outcome.replies).toEqual([result]);
  });

  // The status is 403 in each row, so only the body decides: the content of `error` is handed on
  // as it is, while HTML or a null body becomes the text `Server error`.
  it.each([
    ['the error of the cloud', { error: { statusCode: 403, name: 'Error' } }, { statusCode: 403, name: 'Error' }],
    ['an answer that is not the cloud’s', '<html>', 'Server error'],
    ['no body', null, 'Server error'],
  ])('fail with %s', (_, body, failure) => {
    const { exchange, outcome } = sent(api.ResidentialRoomApi.findById(1));
    exchange.flush(body, { status: 403, statusText: 'Forbidden' });
    expect(outcome.failure).toEqual(failure);
  });

  it('fail without a word of the parser when they are garbled', async () => {
    // Built by hand because the fake backend hands bodies over without parsing them. Angular
    // reports unreadable JSON in this shape, with the parser's error beside the raw text; neither
    // may reach the caller.
    const failure = new HttpErrorResponse({
      status: 200,
      error: { error: new SyntaxError('Unexpected <'), text: '<' },
    });
    await expect(cloudCall(new CloudApiErrorHandler().handleError(failure))).rejects.toBe('Server error');
  });

  it('fail without connection', () => {
    const { exchange, outcome } = sent(api.ResidenceApi.find());
    // Angular reports a broken connection with status 0, and there is no error object of the cloud
    // to unwrap.
    exchange.error(new ProgressEvent('error'));
    expect(outcome.failure).toBe('Server error');
  });

  it('are given up after the time limit, and the request with them', async () => {
    // Comes before the call, since the time limit has to start on the faked clock.
    vi.useFakeTimers();
    const call = cloudCall(api.ResidenceApi.find(), 5000);
    const exchange = cloud.expectOne(() => true);
    // The expectation is attached before the clock moves. If it came afterwards, the promise would
    // reject with no handler, which Vitest reports as an unhandled rejection.
    const failure = expect(call).rejects.toMatchObject({ name: 'TimeoutError' });
    await vi.advanceTimersByTimeAsync(5000);
    await failure;
    // Giving up also unsubscribes from the request, and that cancels it.
    expect(exchange.cancelled).toBe(true);
    vi.useRealTimers();
  });
});

it('listens to the changes of a model as long as anybody does', () => {
  // A real EventTarget, so that listeners and `dispatchEvent` work as in a browser; only `close`
  // is faked.
  const source = Object.assign(new EventTarget(), { close: vi.fn() });
  const open = vi.fn();
  // A plain function, as `new` does not work on an arrow function. It returns an object, so `new
  // EventSource(url)` yields `source`.
  vi.stubGlobal('EventSource', function (url: string) {
    open(url);
    return source;
  });
  const received: unknown[] = [];
  const changes = api.IotSwitchApi.createChangeStream();
  // The first listener collects the changes; the second has no callbacks and only keeps the stream
  // in use after the first has left.
  const listeners = [changes.subscribe((change) => received.push(change)), changes.subscribe()];
  // The event carries the name `data` and JSON text, which the listener receives parsed.
  source.dispatchEvent(new MessageEvent('data', { data: '{"type":"update"}' }));
  // A connection error must not end the stream: the source is still open after it, and nothing is
  // added to `received`.
  source.dispatchEvent(new Event('error'));
  listeners[0].unsubscribe();
  expect(source.close).not.toHaveBeenCalled();
  listeners[1].unsubscribe();
  // The single entry in `calls` shows that both listeners share one connection.
  expect([open.mock.calls, received]).toEqual([[['http://cloud/api/IotSwitches/change-stream']], [{ type: 'update' }]]);
  expect(source.close).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
});

it('only a request without an answer counts as silence', async () => {
  // Runs on through the whole test, so `ask` returns a total and not the silences of one request:
  // 0, 0, 1, 2.
  let silences = 0;
  // Taken from the injector, because the services report to that shared instance; one made with
  // `new` would hear nothing.
  TestBed.inject(CloudApiErrorHandler).onSilence.subscribe(() => silences++);
  const ask = async (finish: (exchange: TestRequest) => void) => {
    // The limit of 20 ms runs on the real clock, so the case without any answer ends by itself.
    // The failure is swallowed, since only the count matters.
    const reply = cloudCall(api.PersonApi.findById(5), 20).catch(() => undefined);
    finish(cloud.expectOne(() => true));
    await reply;
    return silences;
  };
  expect(await ask((exchange) => exchange.flush({ id: 5 }))).toBe(0);
  // A status of 500 is an answer too, so the total stays 0.
  expect(await ask((exchange) => exchange.flush({}, { status: 500, statusText: 'no' }))).toBe(0);
  expect(await ask((exchange) => exchange.error(new ProgressEvent('error')))).toBe(1);
  // Nothing answers, so the time limit runs out, and that counts just as the broken connection
  // before it did.
  expect(await ask(() => undefined)).toBe(2);
});
