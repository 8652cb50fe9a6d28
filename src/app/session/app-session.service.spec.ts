/*
 * Drives AppSessionService against a scripted cloud and checks which rows its tables hold, which
 * residence is chosen and which requests and events go out. start() builds the cloud, the
 * signed-in person and the preferences; a test then changes replies, holds back single paths, or
 * switches person or home while loads are under way. settle() and the functions that hold()
 * returns fix the order in which answers arrive, so they have to be awaited before the tables are
 * looked at. Ids tell whose a row is, which makes a leftover row visible.
 */
import {
  HttpBackend,
  HttpErrorResponse,
  HttpEvent,
  HttpRequest,
  HttpResponse,
  provideHttpClient,
} from '@angular/common/http';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { from, Observable, Subject } from 'rxjs';
import { CloudAuth } from '../cloud/cloud-auth';
import { cloudCall } from '../cloud/cloud-call';
import { IotSwitch } from '../cloud/models/iot-switch';
import { ResidentialScene } from '../cloud/models/residential-scene';
import { IotSwitchApi } from '../cloud/services';
import { AppPlatform } from '../core/platform/app-platform';
import { regardless } from '../core/util/async';
import { fake } from '../core/util/fake.testing';
import { ResidencePreferencesStore } from './account/residence-preferences-store';
import { AppSessionService } from './app-session.service';
import { HardbRealTime } from './real-time/hardb-real-time';

/**
 * The timeout fires after the promise steps queued so far, so requests have gone out and released
 * answers have been worked in. With fake timers it would not end by itself; those tests advance
 * the clock instead.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

/** Answers by path. A held path answers when the test releases it, with what it had to say when it was asked. */
class FakeCloud implements HttpBackend {
  /**
   * Paths in the order they were asked, with their query. Tests empty the list to see only what a
   * later step asks for.
   */
  readonly requests: string[] = [];
  /**
   * The parsed bodies of the PUT requests in the order they arrived, which shows whether a change
   * was sent at all.
   */
  readonly changes: unknown[] = [];
  private readonly gates = new Map<string, Promise<void>>();

  constructor(readonly replies: Record<string, unknown>) {}

  handle(request: HttpRequest<unknown>): Observable<HttpEvent<unknown>> {
    // Cuts everything up to '/api', so an address that ends in '/api/Residences/1/iotMmas' becomes
    // '/Residences/1/iotMmas', the form in which the replies are keyed.
    const path = request.urlWithParams.replace(/^.*\/api/, '');
    this.requests.push(path);
    if (request.method === 'PUT') this.changes.push(JSON.parse(request.body as string));
    // The copy is made when the request comes in. A test may therefore change the reply of a held
    // path without altering the held answer, and rows that the app edits never share an object
    // with the replies.
    return from(this.answer(path, structuredClone(this.replies[path])));
  }

  /** The next request of this path waits for the returned function; later ones don't. */
  hold(path: string): () => Promise<void> {
    // The Promise constructor runs its callback at once, so open is set before the function below
    // can be called.
    let open!: () => void;
    this.gates.set(path, new Promise((resolve) => (open = resolve)));
    return async () => {
      open();
      await settle();
    };
  }

  private async answer(path: string, body: unknown): Promise<HttpEvent<unknown>> {
    const gate = this.gates.get(path);
    // Taken out before the wait, which is what makes a gate work for one request only. A test can
    // thus hold the same path twice and release the two answers in either order.
    this.gates.delete(path);
    await gate;
    // The bare number 404 as a reply plays a record that is not there; it is thrown with the
    // status in the body too.
    if (body === 404) throw new HttpErrorResponse({ status: 404, url: path, error: { error: { statusCode: 404 } } });
    // A path without a reply fails with 500, so tests make a request fail by deleting its reply or
    // by setting it to undefined.
    if (body === undefined) throw new HttpErrorResponse({ status: 500, url: path });
    return new HttpResponse({ status: 200, body });
  }
}

/** Everything of home 1 has ids from 100 on, everything of home 2 from 200 on. */
const repliesOfHome = (home: number) => {
  // Home 1 gets 100 and home 2 gets 200. The home's own path '/Residences/1' has no reply here, so
  // a test that needs the home itself fetched has to add one.
  const id = home * 100;
  // The same lamp comes with the room, in the list of switches and under its own path, so one row
  // can be reached by three different loads.
  const device = { id, name: `lamp ${home}`, iotButtons: [{ id }] };
  const action = { id };
  const scene = { id, residentialActions: [action] };
  return {
    [`/Residences/${home}/residentialRooms`]: [{ id, iotSwitches: [device], residentialScenes: [scene] }],
    [`/Residences/${home}/iotSwitches`]: [device],
    [`/Residences/${home}/iotBridges`]: [{ id }],
    [`/Residences/${home}/iotMmas`]: [{ id }],
    [`/Residences/${home}/residentialSchedules`]: [{ id, residentialActions: [action] }],
    [`/Residences/${home}/residentialActivities`]: [{ id, residentialActions: [action] }],
    [`/Residences/${home}/residentialBreakerPanels`]: [
      { id: `${id}`, residentialBreakers: [{ id: `${id}` }, { id: `${id + 1}` }] },
    ],
    [`/Residences/${home}/vexaNotifiers`]: [{ id }],
    [`/Residences/${home}/augustIntegrations?refresh=true`]: { id },
    [`/Residences/${home}/schlageIntegrations?refresh=true`]: { id },
    [`/AugustIntegrations/${id}`]: { id, augustLocks: [{ id }], augustActions: [{ id }] },
    [`/IotSwitches/${id}`]: device,
    [`/ResidentialBreakerPanels/${id}`]: { id: `${id}`, residentialBreakers: [{ id: `${id}` }] },
  };
};

/** Person 1 owns home 1, person 2 owns home 2. */
const repliesOfPerson = (person: number) => ({
  [`/Person/${person}/residentialPermissions`]: [{ id: person * 100, residentialAccountId: person * 100 }],
  [`/Person/${person}/residentialOrganizationPermissions`]: [],
  [`/ResidentialAccounts/${person * 100}`]: { id: person * 100 },
  [`/ResidentialAccounts/${person * 100}/residences`]: [{ id: person }],
});

/**
 * Replies of the test are spread last and so replace the usual ones for the same path. Person 1 is
 * signed in, but nothing is loaded until the test calls initialize().
 */
function start(replies: Record<string, unknown> = {}) {
  const cloud = new FakeCloud({
    ...repliesOfPerson(1),
    ...repliesOfPerson(2),
    ...repliesOfHome(1),
    ...repliesOfHome(2),
    ...replies,
  });
  // A signal, so that the session can react when a test sets another person. As a signal is called
  // like a function, it also serves as getCurrentUserId below.
  const personId = signal<number | null>(1);
  // A plain object in place of the store: the session's writes to lastSelectedResidenceId stay
  // readable, and chooseForNow is recorded separately, so a test can tell a remembered choice from
  // a passing one.
  const preferences = {
    lastSelectedResidenceId: undefined as number | undefined,
    load: vi.fn(async () => {}),
    chooseForNow: vi.fn((id: number) => (preferences.lastSelectedResidenceId = id)),
  };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      { provide: HttpBackend, useValue: fake<HttpBackend>(cloud) },
      { provide: CloudAuth, useValue: fake<CloudAuth>({ getAccessTokenId: () => 't1', getCurrentUserId: personId }) },
      { provide: ResidencePreferencesStore, useValue: preferences },
    ],
  });
  const session = TestBed.inject(AppSessionService);
  const events: string[] = [];
  // An event with data reads like 'RESIDENCE_CHANGE 5', one without data is its type alone. The
  // array stays the same object, so tests empty it by setting its length to 0.
  session.stateChangeEvents.subscribe(({ type, data }) => events.push(data ? `${type} ${data}` : type));
  return { cloud, personId, preferences, session, events };
}

/**
 * Tables are found by their upsertMany method, so a table added to the session as a field is
 * covered without a change here. Object() wraps null, undefined and primitives, for which the 'in'
 * operator would throw.
 */
const tableNames = (session: AppSessionService) =>
  Object.keys(session).filter((name) => 'upsertMany' in Object((session as any)[name])) as 'iotSwitches'[];

/** The rows of all tables as "table:id". */
const allRows = (session: AppSessionService) =>
  tableNames(session).flatMap((name) => session[name].all().map(({ id }) => `${name}:${id}`));

/**
 * The loads that work on the chosen residence and need no argument. The names stay literal types
 * through 'as const', which lets the tests call session[load]() with type checking.
 */
const componentLoads = [
  'loadResidentialRooms',
  'loadIotSwitches',
  'loadResidentialIotSwitchesAndIotButtons',
  'loadIotBridges',
  'loadIotMmas',
  'loadResidentialSchedules',
  'loadResidentialActivities',
  'loadResidentialScenes',
  'loadResidentialBreakerPanelsAndBreakers',
  'loadResidenceVexaNotifiers',
  'loadAugustIntegrationsAndExtrasForCurrentResidence',
  'loadSchlageIntegrationsForCurrentResidence',
] as const;

describe('the chosen residence', () => {
  const homes = [{ id: 5 }, { id: 6 }];
  // The columns are the account's residences, the stored id, the expected id and the expected
  // events. Keeping the stored residence sends no RESIDENCE_CHANGE; falling back to the first one
  // does, as for the stored 9, which is not among 5 and 6.
  it.each<[string, object[], number | undefined, number | undefined, string[]]>([
    ['is the stored one', homes, 6, 6, ['RESIDENCE_BASE_MODELS_LOADED']],
    [
      'is the first one when nothing is stored',
      homes,
      undefined,
      5,
      ['RESIDENCE_CHANGE 5', 'RESIDENCE_BASE_MODELS_LOADED'],
    ],
    [
      'is the first one when the stored one has gone',
      homes,
      9,
      5,
      ['RESIDENCE_CHANGE 5', 'RESIDENCE_BASE_MODELS_LOADED'],
    ],
    ['is none without residences', [], 9, undefined, []],
  ])('%s', async (_, residences, stored, expected, expectedEvents) => {
    const { session, preferences, events } = start({ '/ResidentialAccounts/100/residences': residences });
    preferences.lastSelectedResidenceId = stored;
    await session.initialize();
    expect(session.residenceId).toBe(expected);
    expect(events).toEqual(expectedEvents);
    // A fallback is remembered as the new choice, but without any residence there is nothing to
    // choose and the stored 9 stays.
    expect(preferences.lastSelectedResidenceId).toBe(expected ?? stored);
  });

  // An approved organization, 10, that brings residence 8. Together with the person's own homes 5
  // and 6 this makes the three residences expected at the end.
  const jobs = {
    '/Person/1/residentialOrganizationPermissions': [{ id: 11, residentialOrganizationId: 10 }],
    '/ResidentialOrganizations/10': { id: 10, installerApplications: [{ status: 'approved' }] },
    '/ResidentialOrganizations/10/residences': [{ id: 8, residentialOrganizationId: 10 }],
  };

  // With 8 stored and the organizations unanswered, 8 may still turn up, so 5 is taken through
  // chooseForNow only. A stored 6 is among the own homes already and needs no substitute. If the
  // choice itself can't be read, 5 is again only for now.
  it.each([
    ['organizations, and the stored one may be theirs', 'organizations', 8, 5, [[5]]],
    ['organizations, but not the stored one', 'organizations', 6, 6, []],
    ['stored choice', 'choice', undefined, 5, [[5]]],
  ])('is there while the cloud keeps back the %s', async (_, missing, stored, expected, choicesForNow) => {
    const { session, cloud, preferences } = start({ ...jobs, '/ResidentialAccounts/100/residences': homes });
    preferences.lastSelectedResidenceId = stored;
    if (missing === 'choice') preferences.load.mockRejectedValue({ status: 403 });
    else delete cloud.replies['/Person/1/residentialOrganizationPermissions'];
    // The load may fail here because of the reply taken away above; what counts is that a
    // residence is chosen all the same.
    await regardless(session.initialize());
    session.emitAppBootstrap(true);
    expect(session.residenceId).toBe(expected);
    expect(preferences.chooseForNow.mock.calls).toEqual(choicesForNow);
    // The organizations answer again. ensureBaseModels() then completes the list to 5, 6 and 8,
    // and the focus stays on 5 even where the stored 8 has now appeared: a late answer doesn't
    // move the person to another home.
    Object.assign(cloud.replies, jobs);
    await session.ensureBaseModels();
    expect([session.residenceId, session.residences.size()]).toEqual([expected, 3]);
  });

  it('is the one chosen last, also when the first question about it gets no answer', async () => {
    const { session, preferences } = start({ '/ResidentialAccounts/100/residences': homes });
    // The two one-time behaviours are used up in order: the first call of load() rejects, the
    // second one stores 6. Reaching 6 instead of the first home, 5, proves that the session has
    // asked again.
    preferences.load.mockRejectedValueOnce('Connection lost');
    preferences.load.mockImplementationOnce(async () => void (preferences.lastSelectedResidenceId = 6));
    await session.initialize();
    expect(session.residenceId).toBe(6);
  });

  it('is another one once it has gone, whatever fails then, and the rest is loaded when it is needed', async () => {
    const { session, cloud, events } = start({ ...jobs, '/ResidentialAccounts/100/residences': homes });
    await session.initialize();
    session.emitAppBootstrap(true);
    expect(session.residenceId).toBe(5);
    events.length = 0;
    const losses = vi.fn();
    session.onResidenceLost.subscribe(losses);
    const permissions = cloud.replies['/Person/1/residentialPermissions'];
    // Without the permissions the base models can't be loaded again, so replaceLostResidence()
    // rejects. The new choice, 6, must come from the rows that are still there, and the loss is
    // announced once in spite of the failure.
    delete cloud.replies['/Person/1/residentialPermissions'];
    session.residences.delete(5);
    await expect(session.replaceLostResidence(5)).rejects.toBeDefined();
    expect([session.residenceId, events, losses.mock.calls.length]).toEqual([6, ['RESIDENCE_CHANGE 6'], 1]);
    Object.assign(cloud.replies, {
      '/Person/1/residentialPermissions': permissions,
      '/ResidentialAccounts/100/residences': [{ id: 6 }, { id: 7 }],
    });
    // The failed load is made up for here. Home 7 is new and 8 comes from the organization, while
    // the focus stays on 6.
    await session.ensureBaseModels();
    expect([session.residenceId, session.residences.map(({ id }) => id)]).toEqual([6, [6, 7, 8]]);
  });

  it('is no loss of the person who signs in while another one is looked for', async () => {
    const { session, cloud, personId } = start();
    await session.initialize();
    const losses = vi.fn();
    session.onResidenceLost.subscribe(losses);
    // Holds the replacement for person 1 in the middle of its reload. Person 2 signs in completely
    // before the answer is let through, so the late end of the replacement must neither move the
    // focus nor announce a loss.
    const release = cloud.hold('/Person/1/residentialPermissions');
    const replacement = regardless(session.replaceLostResidence(1));
    personId.set(2);
    await session.initialize();
    await release();
    await replacement;
    expect([session.residenceId, losses.mock.calls]).toEqual([2, []]);
  });

  it('changes only to another whole positive id', async () => {
    const { session, events } = start({ '/ResidentialAccounts/100/residences': homes });
    await session.initialize();
    events.length = 0;
    // Each of these leaves the focus alone and gives back the present one: 5 is chosen already, 0
    // and -1 are not positive, 1.5 is not whole, and undefined is no id.
    for (const id of [5, 0, -1, 1.5, undefined]) expect(await session.setResidenceFocus(id)).toBe(5);
    expect(await session.setResidenceFocus(6)).toBe(6);
    expect(events).toEqual(['RESIDENCE_CHANGE 6']);
    session.residences.delete(6);
    // Deleting the row does not choose another home by itself in this test; normalizing finds that
    // 6 has gone and takes the first one left, 5.
    await session.normalizeResidenceFocus();
    expect(session.residenceId).toBe(5);
  });

  // The second column is what happens while the page's load is under way, the third the residence
  // that is chosen afterwards. The home of the loaded row, 6, is taken only if neither the choice
  // nor the address has changed in the meantime.
  it.each([
    ['is chosen', () => undefined, 6],
    ['is not when somebody chooses meanwhile', (session: AppSessionService) => session.setResidenceFocus(7), 7],
    ['is not when the page is left meanwhile', () => history.replaceState({}, '', '/elsewhere'), 5],
  ])('the residence of what a page loads by its address %s', async (_, act, chosen) => {
    const address = location.href;
    // The address belongs to the whole test page and not to the injector, so it has to be put back
    // by hand, also when the test fails.
    onTestFinished(() => history.replaceState({}, '', address));
    const { session } = start({ '/ResidentialAccounts/100/residences': [...homes, { id: 7 }] });
    await session.initialize();
    session.emitAppBootstrap(true);
    const load = async () => {
      await act(session);
      return { residenceId: 6 };
    };
    await session.chooseResidenceOf(load);
    expect(session.residenceId).toBe(chosen);
  });

  it('lends its zone, price and status to the pages, with defaults', async () => {
    const { session } = start({
      '/ResidentialAccounts/100/residences': [
        { id: 1, energyCost: 0, status: 'AWAY', timezone: { id: 'Asia/Tokyo' } },
        { id: 2 },
      ],
    });
    // No residence is there yet, so the assignment has no effect: the status still reads as 'HOME'
    // and the rate as its default, 0.05.
    session.residenceStatus = 'AWAY' as any;
    expect([session.targetKwhRate, session.residenceStatus]).toEqual([0.05, 'HOME']);
    await session.initialize();
    // An energy cost of 0 is a real price. It must not be replaced by the default the way a cost
    // that isn't there is.
    expect([session.targetKwhRate, session.targetTimeZone, session.residenceStatus]).toEqual([0, 'Asia/Tokyo', 'AWAY']);
    // Residence 2 names no zone, so the zone of the device applies.
    await session.setResidenceFocus(2);
    expect(session.targetTimeZone).toBe(Intl.DateTimeFormat().resolvedOptions().timeZone);
  });
});

describe('base models', () => {
  it("join own, shared and customers' residences once each, of approved organizations only", async () => {
    // Residence 1 comes twice, through account 100 and through permission 2, and must be listed
    // once. Of the organizations, 10 counts because one of its applications is approved; 11 is
    // rejected, 12 has no applications, and the id 0 must not even lead to a request.
    const { session, cloud } = start({
      '/Person/1/residentialPermissions': [
        { id: 1, residentialAccountId: 100 },
        { id: 2, residenceId: 1 },
        { id: 3, residenceId: 7 },
      ],
      '/ResidentialPermissions/2/residence?refresh=true': { id: 1 },
      '/ResidentialPermissions/3/residence?refresh=true': { id: 7 },
      '/Person/1/residentialOrganizationPermissions': [10, 11, 12, 0].map((id) => ({
        id: id + 1,
        residentialOrganizationId: id,
      })),
      '/ResidentialOrganizations/10': {
        id: 10,
        installerApplications: [{ status: 'pending' }, { status: 'approved' }],
      },
      '/ResidentialOrganizations/11': { id: 11, installerApplications: [{ status: 'rejected' }] },
      '/ResidentialOrganizations/12': { id: 12 },
      '/ResidentialOrganizations/10/residences': [{ id: 8 }],
    });
    await session.initialize();
    expect(session.residences.map(({ id }) => id)).toEqual([1, 7, 8]);
    expect(session.residentialOrganizations.map(({ id }) => id)).toEqual([10]);
    expect(session.residentialOrganizations.focusKey).toBe(10);
    expect(cloud.requests).not.toContain('/ResidentialOrganizations/0');
  });

  it('are asked for as soon as their ids are known, and stored once the sign-in is accepted', async () => {
    const { session, cloud, preferences } = start();
    // Holding the account shows that its residences are asked for by the id in the permission,
    // without waiting for the account itself.
    const release = cloud.hold('/ResidentialAccounts/100');
    let refuse!: (reason: string) => void;
    // The promise given to initialize() stands for the cloud's acceptance of the sign-in. The
    // requests go out while it is open, but when it rejects, initialize() rejects with the same
    // reason and no table has got a row, although the answers were there.
    const load = session.initialize(new Promise((_, reject) => (refuse = reject)));
    await settle();
    // Both lists are sorted because the order of requests that run side by side is of no interest.
    expect([...cloud.requests].sort()).toEqual(Object.keys(repliesOfPerson(1)).sort());
    expect(preferences.load).toHaveBeenCalledOnce();
    await release();
    refuse('no sign-in');
    await expect(load).rejects.toBe('no sign-in');
    expect(allRows(session)).toEqual([]);
  });

  it('reject with the first failure and announce nothing', async () => {
    // Only one of the base requests fails, yet no residence may show up: the base models are
    // stored together or not at all.
    const { session, events } = start({ '/ResidentialAccounts/100': undefined });
    await expect(session.initialize()).rejects.toBeDefined();
    expect(events).toEqual([]);
    expect(session.residences.isEmpty()).toBe(true);
  });
});

describe('when another person signs in', () => {
  const baseRequests = Object.keys(repliesOfPerson(1));
  const homeRequests = Object.keys(repliesOfHome(1));

  const moments = ['while nobody is signed in', 'after that'];

  // Runs each path with both moments, 17 paths by 2, so 34 runs. In each run one answer for person
  // 1 comes late, either while nobody is signed in or after person 2 has begun to sign in.
  it.each([...baseRequests, ...homeRequests].flatMap((path) => moments.map((moment) => [path, moment])))(
    'no former row is left or comes in later, with %s answered %s',
    async (path, moment) => {
      const { session, cloud, personId, preferences } = start();
      await session.initialize();
      const loadAll = () => [
        ...componentLoads.map((load) => session[load]()),
        session.loadIotSwitchInfoById(100, true),
        session.loadBreakerPanelInfoById('100', true),
      ];
      const release = cloud.hold(path);
      // allSettled, because loads of the former person may reject once the person has changed, and
      // that is no failure of this test.
      const loads = Promise.allSettled([...loadAll(), session.initialize()]);
      await settle();

      personId.set(null);
      // For the second moment the answer stays held until the release further down. For the first,
      // that later release only opens a gate that is open already.
      await (moment === moments[0] ? release() : settle());
      personId.set(2);
      const readable: string[] = [];
      const signIn = session.initialize();
      // Matches ids that begin with 1, such as 'residences:1' or 'iotSwitches:100', which belong
      // to person 1; person 2's begin with 2. It runs right after the sign-in has begun and again
      // on each table change, so even a row that shows up for a moment is caught.
      const watch = () => readable.push(...allRows(session).filter((row) => /:1/.test(row)));
      watch();
      tableNames(session).forEach((name) => session[name].changes.subscribe(watch));
      await release();
      await signIn;
      await loads;
      expect(readable).toEqual([]);
      expect(session.residences.map(({ id }) => id)).toEqual([2]);
      expect(preferences.lastSelectedResidenceId).toBe(2);
    },
  );

  it('nothing is left as soon as the cloud has accepted that person; a plain reload keeps all', async () => {
    const { session, personId } = start();
    await session.initialize();
    await session.loadIotSwitches();
    // The same person loading again must not empty the tables: the switch loaded before is still
    // there.
    await session.initialize();
    expect(session.iotSwitches.size()).toBe(1);
    personId.set(2);
    // No initialize() follows for person 2. Running the pending signal effects is enough to empty
    // all tables.
    TestBed.tick();
    expect(allRows(session)).toEqual([]);
  });

  it('the changes of the former person neither touch their rows nor leave with theirs', async () => {
    const { session, cloud, personId } = start({ '/IotSwitches/1': { id: 1 } });
    await session.initialize();
    session.iotSwitches.upsert({ id: 1, power: 'OFF' } as IotSwitch);
    // Does what a page does for an edit: sends the change and writes it into the row without
    // waiting. A failed request gives 'failed' instead of rejecting, so that the outcomes can be
    // compared.
    const change = (attributes: Partial<IotSwitch>) => {
      const answer = regardless(cloudCall(TestBed.inject(IotSwitchApi).patchAttributes(1, attributes)), 'failed');
      session.iotSwitches.upsertByKey(1, attributes);
      return answer;
    };
    const release = cloud.hold('/IotSwitches/1');
    // Both changes are for the same switch. The first is sent and held; the second waits behind it
    // and, as the list of sent bodies shows below, never leaves.
    const formerChanges = [change({ power: 'ON' }), change({ brightness: 20 })];
    await settle();

    personId.set(2);
    TestBed.tick();
    // Person 2 has a switch with the same id 1, so a former change that is applied or undone late
    // would show in this row.
    session.iotSwitches.upsert({ id: 1, power: 'ON', brightness: 50 } as IotSwitch);
    const sent = change({ name: 'Hall' });
    await release();
    await sent;
    expect(await Promise.all(formerChanges)).toEqual(['failed', 'failed']);
    // Brightness stays 50 and not 20, and the failure of the former power change does not reset
    // power. Only person 2's own change of the name has been added.
    expect(session.iotSwitches.get(1)).toEqual({ id: 1, power: 'ON', brightness: 50, name: 'Hall' });
    expect(cloud.changes).toEqual([{ power: 'ON' }, { name: 'Hall' }]);
  });
});

describe('when another home is chosen', () => {
  const twoHomes = { '/ResidentialAccounts/100/residences': [{ id: 1 }, { id: 2 }] };

  it.each(componentLoads)('%s of the former home fills no table, and resolves', async (load) => {
    const { session, cloud } = start(twoHomes);
    await session.initialize();
    // Holds each path of home 1, so that whatever the former load asks for is answered only after
    // home 2 is filled.
    const releases = Object.keys(repliesOfHome(1)).map((path) => cloud.hold(path));
    const former = session[load]();
    await settle();
    await session.setResidenceFocus(2);
    await session[load]();
    const rows = allRows(session);
    for (const release of releases) await release();
    // The overtaken load still resolves with a value, so a page that awaits it gets no error just
    // because the home was changed.
    expect(await former).toBeDefined();
    expect(allRows(session)).toEqual(rows);
    // Three digits beginning with 1 mark rows of home 1. The person's permissions and accounts
    // also have the id 100 and rightly stay, so they are left out.
    expect(rows.filter((row) => /:1\d\d/.test(row) && !/Permissions|Accounts/.test(row))).toEqual([]);
  });

  it.each([
    'residentialRooms',
    'residentialActivities',
    'residentialSchedules',
    'iotSwitches',
    'iotBridges',
    'iotMmas',
    'residentialBreakerPanels',
  ] as const)('%s list its rows and those of no home; a look-up and the focus find all', async (name) => {
    const { session } = start(twoHomes);
    await session.initialize();
    const table = session[name] as typeof session.iotSwitches;
    // One row of home 1, one of home 2 and one that names no home. With home 1 chosen, head, size
    // and map see 100 and 300; with home 2 they see 200 and 300.
    table.upsertMany([{ id: 100, residenceId: 1 }, { id: 200, residenceId: 2 }, { id: 300 }] as IotSwitch[]);
    table.focusKey = 100;
    const listed = () => [table.head()?.id, table.size(), ...table.map(({ id }) => id)];
    expect(listed()).toEqual([100, 2, 100, 300]);
    await session.setResidenceFocus(2);
    expect(listed()).toEqual([200, 2, 200, 300]);
    // Choosing a home filters the listing but removes nothing: focus, has() and all() still reach
    // row 100 of the other home.
    expect([table.focus?.id, table.has(100), table.all().length]).toEqual([100, true, 3]);
  });

  // The first load focuses row 100 of home 1. After the change the focus has to move on to home
  // 2's first row; panel ids are strings, hence '200' in quotes.
  it.each([
    ['loadResidenceVexaNotifiers', 'vexaNotifiers', 200],
    ['loadResidentialBreakerPanelsAndBreakers', 'residentialBreakerPanels', '200'],
    ['loadResidentialScenes', 'residentialScenes', 200],
    ['loadAugustIntegrationsForCurrentResidence', 'augustIntegrations', 200],
  ] as const)('%s focuses the first row of the new home', async (load, table, expected) => {
    const { session } = start(twoHomes);
    await session.initialize();
    await session[load]();
    await session.setResidenceFocus(2);
    await session[load]();
    expect(session[table].focusKey).toBe(expected);
  });

  // The columns are the answer to the second load, whether a link is known afterwards, and the
  // locks that are left. A failed request says nothing about the link, so link and lock 100 stay;
  // link 101 is a different one, so the lock of link 100 goes.
  it.each([
    ['a failure keeps the link', undefined, true, [100]],
    ['404 means no link', 404, false, []],
    ['an empty answer means no link', [], false, []],
    ['another link has other locks', { id: 101 }, true, []],
  ])('when a link is loaded again, %s', async (_, answer, isLinked, lockIds) => {
    const { session, cloud } = start(twoHomes);
    await session.initialize();
    // Undefined means not known yet, which differs from false, the answer that there is no link.
    // It is undefined again after a change of home.
    expect(session.isLinkedTo('august')).toBeUndefined();
    await session.loadAugustIntegrationsAndExtrasForCurrentResidence();
    cloud.replies['/Residences/1/augustIntegrations?refresh=true'] = answer;
    await session.loadAugustIntegrationsForCurrentResidence().catch(() => undefined);
    expect([session.isLinkedTo('august'), session.augustLocks.map(({ id }) => id)]).toEqual([isLinked, lockIds]);
    await session.setResidenceFocus(2);
    expect(session.isLinkedTo('august')).toBeUndefined();
  });

  it('the locks of the former home go before the new ones are there', async () => {
    const { session, cloud } = start(twoHomes);
    await session.initialize();
    await session.loadAugustIntegrationsAndExtrasForCurrentResidence();
    await session.loadSchlageIntegrationsForCurrentResidence();
    expect(session.augustLocks.size()).toBe(1);
    await session.setResidenceFocus(2);
    const release = cloud.hold('/Residences/2/augustIntegrations?refresh=true');
    // Not awaited: the next check runs while the new answer is still held. The old locks and links
    // must be gone by then, also those of schlage, which this load does not fetch.
    const load = session.loadAugustIntegrationsForCurrentResidence();
    expect(
      [session.augustIntegrations, session.augustLocks, session.schlageIntegrations].map((table) => table.size()),
    ).toEqual([0, 0, 0]);
    await release();
    await load;
    expect(session.augustIntegrations.map(({ id }) => id)).toEqual([200]);
  });
});

it.each([
  ['ends first', true],
  ['ends last', false],
])('of two loads the one started last decides when it %s', async (_, endsFirst) => {
  const { session, cloud } = start();
  await session.initialize();
  const path = '/Residences/1/iotSwitches';
  const releaseOld = cloud.hold(path);
  const old = session.loadIotSwitches();
  // Lets the old request reach the cloud, where its answer is fixed, before the reply is changed
  // for the newer one.
  await settle();
  cloud.replies[path] = [{ id: 100, name: 'renamed' }];
  const releaseNew = cloud.hold(path);
  const recent = session.loadIotSwitches();
  await settle();
  // Whatever the order of the answers, the result of the load that was started last must stay.
  for (const release of endsFirst ? [releaseNew, releaseOld] : [releaseOld, releaseNew]) await release();
  await Promise.all([old, recent]);
  expect(session.iotSwitches.map(({ name }) => name)).toEqual(['renamed']);
});

// The second column is the list that the load asks for; scenes come with the rooms. The later load
// gets an empty list, and then the older reply with its rows arrives.
it.each([
  ['loadResidentialIotSwitchesAndIotButtons', 'iotSwitches'],
  ['loadResidentialRooms', 'residentialRooms'],
  ['loadResidentialScenes', 'residentialRooms'],
  ['loadResidentialBreakerPanelsAndBreakers', 'residentialBreakerPanels'],
  ['loadResidenceVexaNotifiers', 'vexaNotifiers'],
] as const)('%s that a later one has overtaken brings no deleted row back, in any table', async (load, relation) => {
  const { session, cloud } = start();
  await session.initialize();
  const path = `/Residences/1/${relation}`;
  const release = cloud.hold(path);
  const old = session[load]();
  await settle();
  cloud.replies[path] = [];
  await session[load]();
  // Taken after the later load as the measure. Comparing all tables also catches nested rows, such
  // as buttons, scenes or breakers, that the older reply would bring back.
  const rows = allRows(session);
  await release();
  await old;
  expect(allRows(session)).toEqual(rows);
});

it('a load takes from a row what its reply lacks', async () => {
  const path = '/Residences/1/iotSwitches';
  const { session, cloud } = start({ [path]: [{ id: 1, name: 'Lamp', residentialRoomId: 4 }] });
  await session.initialize();
  const [lamp] = await session.loadIotSwitches();
  cloud.replies[path] = [{ id: 1, name: 'Lamp' }];
  await session.loadIotSwitches();
  // The check is on the row object of the first load, which shows that a load updates the existing
  // object in place and also removes residentialRoomId, because the newer reply has none.
  expect(lamp).toEqual({ id: 1, name: 'Lamp' });
});

it('a scene that somebody has deleted goes with the next load of its room, and no other', async () => {
  const path = '/Residences/1/residentialRooms';
  const scene = (id: number) => ({ id, residentialRoomId: 4 });
  const { session, cloud } = start({ [path]: [{ id: 4, residentialScenes: [scene(1), scene(2)] }] });
  await session.initialize();
  await session.loadResidentialRooms();
  // Scene 3 belongs to room 5, which the reply doesn't mention, so nothing is known about it and
  // it stays. Scene 1 belongs to room 4, whose list has come without it, so it goes.
  session.residentialScenes.upsert({ id: 3, residentialRoomId: 5 } as ResidentialScene);
  cloud.replies[path] = [{ id: 4, residentialScenes: [scene(2)] }];
  await session.loadResidentialRooms();
  expect(session.residentialScenes.map(({ id }) => id)).toEqual([2, 3]);
});

// The columns are the answer to the change and the power that the row has once the older load is
// in. Only a refused change gives way to the 'OFF' of the load.
it.each([
  ['without an answer yet', undefined, 'ON'],
  ['that was accepted meanwhile', { id: 1, power: 'ON' }, 'ON'],
  ['that was refused meanwhile', 404, 'OFF'],
])('a load leaves alone what a change %s has put into a row', async (_, answer, power) => {
  const { session, cloud } = start({
    '/Residences/1/iotSwitches': [{ id: 1, power: 'OFF', level: 10 }],
    '/IotSwitches/1': answer,
  });
  await session.initialize();
  const [lamp] = await session.loadIotSwitches();
  cloud.replies['/Residences/1/iotSwitches'] = [{ id: 1, power: 'OFF', level: 20 }];
  const releaseLoad = cloud.hold('/Residences/1/iotSwitches');
  // The load starts before the change is made, so its reply holds the state from before the
  // change.
  const load = session.loadIotSwitches();
  await settle();
  const answerChange = cloud.hold('/IotSwitches/1');
  lamp.power = 'ON';
  const change = regardless(cloudCall(TestBed.inject(IotSwitchApi).patchAttributes(1, { power: 'ON' })));
  // In the first case the change is still open when the load's reply comes in; in the others it
  // has been accepted or refused by then.
  if (answer) await answerChange();
  await releaseLoad();
  await load;
  // Level is 20 in all cases: only the attribute that was changed is kept from the load, not the
  // whole row.
  expect(lamp).toEqual({ id: 1, power, level: 20 });
  await answerChange();
  await change;
});

describe('live changes', () => {
  // Hands the message straight to the receiver of live messages, so no socket is needed.
  const tell = (event: string, modelId: number, data: unknown = {}) =>
    TestBed.inject(HardbRealTime).consumeNotification({ event, modelName: 'IotSwitch', modelId, data } as any);

  it('that come in during a load are not undone by its older reply', async () => {
    const { session, cloud } = start({
      '/Residences/1/iotSwitches': [{ id: 1, name: 'Lamp', power: 'OFF' }, { id: 2 }],
    });
    await session.initialize();
    await session.loadIotSwitches();
    const lamp = session.iotSwitches.get(1);
    const release = cloud.hold('/Residences/1/iotSwitches');
    const load = session.loadIotSwitches();
    await settle();
    tell('saved', 1, { power: 'ON' });
    // Data that is no object must neither change the row nor disturb the messages around it.
    tell('saved', 1, 'no record');
    tell('deleted', 2);
    await release();
    await load;
    // The held reply still has the lamp 'OFF' and lists switch 2, but the live messages are newer:
    // the lamp stays 'ON' and switch 2 stays deleted.
    expect(session.iotSwitches.values()).toEqual([{ id: 1, name: 'Lamp', power: 'ON' }]);
    expect(session.iotSwitches.get(1)).toBe(lamp);
  });

  it('of a device are not undone by its copy in the reply for the rooms', async () => {
    const device = { id: 1, power: 'OFF' };
    const { session, cloud } = start({ '/Residences/1/residentialRooms': [{ id: 5, iotSwitches: [device] }] });
    await session.initialize();
    await session.loadResidentialRooms();
    const release = cloud.hold('/Residences/1/residentialRooms');
    const load = session.loadResidentialRooms();
    await settle();
    tell('saved', 1, { power: 'ON' });
    await release();
    await load;
    // The device is nested in the room's reply here, yet the same rule holds as for a load of the
    // switches themselves.
    expect(session.iotSwitches.get(1)!.power).toBe('ON');
  });

  it('make no row of one that has left with its home', async () => {
    const { session } = start({ '/ResidentialAccounts/100/residences': [{ id: 1 }, { id: 2 }] });
    await session.initialize();
    await session.loadIotSwitches();
    await session.setResidenceFocus(2);
    await session.loadIotSwitches();
    // Switch 100 went with home 1. The message carries only the changed attribute, and it must not
    // create a row out of that. Once home 1 is loaded again, the same message reaches its row.
    tell('saved', 100, { power: 'ON' });
    expect(session.iotSwitches.map(({ id }) => id)).toEqual([200]);
    await session.setResidenceFocus(1);
    await session.loadIotSwitches();
    tell('saved', 100, { power: 'ON' });
    expect(session.iotSwitches.get(100)!.power).toBe('ON');
  });
});

describe('what changed while the live connection was away', () => {
  const [home, switches, bridges] = ['/Residences/1', '/Residences/1/iotSwitches', '/Residences/1/iotBridges'];
  const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

  beforeEach(() => vi.useFakeTimers());
  afterEach(async () => {
    // AppPlatform keeps its state outside the injector, so a source or a pause left over from one
    // test would reach the next one.
    await AppPlatform.setSource(null);
    AppPlatform.forceResumeState();
    vi.useRealTimers();
  });

  function connect(): Promise<unknown> {
    const { connection } = TestBed.inject(HardbRealTime);
    // A socket with just the members that are listed, followed by the status message 'ready',
    // makes the connection count as established. The wait of zero lets the requests that this sets
    // off go out.
    connection.setSocket({ readyState: 1, send() {}, close() {}, addEventListener() {}, removeEventListener() {} });
    connection.emit('message', { data: '{"type":"status","status":"ready"}' });
    return wait(0);
  }

  /** A connected app with two tables of its home, whose page loads the switches whenever it comes back. */
  async function startConnected() {
    const { session, cloud } = start({ [home]: { id: 1, status: 'AWAY' } });
    const realTime = TestBed.inject(HardbRealTime);
    const phone = { ready: async () => {}, is: () => false, pause: new Subject<void>(), resume: new Subject<void>() };
    await AppPlatform.setSource(phone);
    phone.pause.subscribe(() => realTime.pause());
    // Plays a page that loads its switches on each resume cycle. It is subscribed outside the
    // injector and therefore has to be unsubscribed when the test ends.
    const page = AppPlatform.resumeCycle.subscribe(() => session.loadIotSwitches());
    onTestFinished(() => page.unsubscribe());
    await connect();
    await session.initialize();
    await Promise.all([session.loadIotSwitches(), session.loadIotBridges()]);
    // Drops the requests of the start, so that the tests see only what the pause or the loss has
    // caused.
    cloud.requests.length = 0;
    return { session, cloud, phone, cut: () => realTime.connection.emit('close', {}) };
  }

  // The number is the time between the load of the switches and the connection. After 4000 ms
  // nothing is asked at once and only the home is looked at later; after 6000 ms the home and the
  // switches are fetched as soon as the connection is there.
  it.each([
    ['soon after the first load has the home looked at once more', 4000, [], [home]],
    ['late has everything fetched again at once', 6000, [home, switches], [home, switches]],
  ])('a start whose connection comes %s', async (_, connectingMs, requests, laterRequests) => {
    const { session, cloud } = start({ [home]: { id: 1 } });
    await session.initialize();
    await wait(3000);
    await session.loadIotSwitches();
    cloud.requests.length = 0;
    await wait(connectingMs);
    cloud.replies[switches] = [{ id: 100, power: 'ON' }];
    // The reply for the home brings its switches along, so switch 100 turns 'ON' even in the case
    // where the list of switches is not asked for again.
    cloud.replies[home] = { id: 1, status: 'AWAY', iotSwitches: [{ id: 100, power: 'ON' }] };
    await connect();
    expect(cloud.requests).toEqual(requests);
    await wait(10_000);
    expect(cloud.requests).toEqual(laterRequests);
    expect([session.iotSwitches.size(), session.iotSwitches.get(100)!.power, session.residenceStatus]).toEqual([
      1,
      'ON',
      'AWAY',
    ]);
  });

  it('misses nothing of what a page has loaded by itself, at the start and after a loss', async () => {
    const { session, cloud } = start({ [home]: { id: 1 } });
    await session.initialize();
    // Loads single records only, no whole table. The catch-up has to cover such rows as well.
    await session.loadIotSwitchInfoById(100);
    await session.loadBreakerPanelInfoById('100');
    // No reply contains this row. It must survive the catch-up as the same object, because only
    // one device was loaded and the table was never known to be complete.
    const onlyHere = session.iotSwitches.upsert({ id: 7 } as IotSwitch);
    const change = (name: string) => {
      // The breaker's new name is in the panel's own reply and in the home's, so the test does not
      // depend on which of the two is used.
      const panel = () => ({ id: '100', residentialBreakers: [{ id: '100', name }] });
      cloud.replies[home] = { id: 1, iotSwitches: [{ id: 100, name }], residentialBreakerPanels: [panel()] };
      cloud.replies['/ResidentialBreakerPanels/100'] = panel();
    };
    const names = () => [session.iotSwitches.get(100)!.name, session.residentialBreakers.get('100')!.name];
    change('at the start');
    await connect();
    // At the start the look at the home comes with a delay. After a loss there is no such wait:
    // the names are new as soon as the connection is back.
    await wait(2000);
    expect(names()).toEqual(['at the start', 'at the start']);
    expect(session.iotSwitches.get(7)).toBe(onlyHere);
    TestBed.inject(HardbRealTime).connection.emit('close', {});
    change('after a loss');
    await connect();
    expect(names()).toEqual(['after a loss', 'after a loss']);
  });

  it('is fetched once it is back, and again when that fails', async () => {
    const { session, cloud, cut } = await startConnected();
    // The first attempt for the switches fails with 500. The reply is put back afterwards, so the
    // new rows can only come from a repeated request.
    cloud.replies[switches] = undefined;
    cut();
    await connect();
    cloud.replies[switches] = [{ id: 100, name: 'renamed' }, { id: 101 }];
    await wait(10_000);
    expect(session.iotSwitches.map(({ id, name }) => name ?? id)).toEqual(['renamed', 101]);
    expect(session.residenceStatus).toBe('AWAY');
    // Only the switches are asked for twice; the home and the bridges, which succeeded, are not
    // repeated.
    expect(cloud.requests).toEqual([home, switches, bridges, switches]);
  });

  it('includes a home that is closed to the person now', async () => {
    const { session, cloud, cut } = await startConnected();
    // The home answers 404 and the account lists no residence any more, so both the residence and
    // the switches loaded for it have to go.
    Object.assign(cloud.replies, { [home]: 404, '/ResidentialAccounts/100/residences': [] });
    cut();
    await connect();
    await wait(10_000);
    expect([session.residences.size(), session.iotSwitches.size()]).toEqual([0, 0]);
  });

  // The numbers are the length of the pause and the time from the resume to the connection. After
  // 1000 ms the page loads its switches itself, so a quick connection adds only home and bridges.
  // If the connection takes 8000 ms, that load is too old and the switches are fetched again.
  // After 200 ms the page loads nothing.
  it.each([
    ['a short pause of the app costs no request', 200, 100, []],
    ['after a longer one each table is fetched once', 1000, 100, [switches, home, bridges]],
    ['and anew when the connection is slow to come', 1000, 8000, [switches, home, switches, bridges]],
    ['as it is after a short pause', 200, 8000, [home, switches, bridges]],
  ])('%s', async (_, pausedMs, connectingMs, requests) => {
    const { cloud, phone } = await startConnected();
    phone.pause.next();
    await wait(pausedMs);
    phone.resume.next();
    await wait(connectingMs);
    await connect();
    expect(cloud.requests).toEqual(requests);
  });
});

describe('panels and breakers', () => {
  const breakerIds = (session: AppSessionService) => session.residentialBreakers.map(({ id }) => id);

  it('a failed load keeps what was there, a later one replaces it and the edited breaker keeps the focus', async () => {
    const { session, cloud } = start();
    await session.initialize();
    await session.loadResidentialBreakerPanelsAndBreakers();
    session.residentialBreakers.setFocusByKey('100');
    const path = '/Residences/1/residentialBreakerPanels';
    // The failed load must leave both breakers in the table; only a reply that has really come in
    // may replace them.
    cloud.replies[path] = undefined;
    await expect(session.loadResidentialBreakerPanelsAndBreakers()).rejects.toBeDefined();
    expect(breakerIds(session)).toEqual(['100', '101']);
    cloud.replies[path] = [{ id: '100', residentialBreakers: [{ id: '100' }] }];
    await session.loadResidentialBreakerPanelsAndBreakers();
    expect(breakerIds(session)).toEqual(['100']);
    // Breaker 100 is in the new reply too, so it keeps the focus although its table was refilled
    // and 101 has gone.
    expect(session.residentialBreakers.focusKey).toBe('100');
    // The panel's own list is empty because the breakers are kept in a table of their own and
    // point to the panel by residentialBreakerPanelId.
    expect(session.residentialBreakerPanels.head()).toEqual({ id: '100', residentialBreakers: [] });
    cloud.replies[path] = [];
    await session.loadResidentialBreakerPanelsAndBreakers();
    expect([session.residentialBreakerPanels.size(), session.residentialBreakers.size()]).toEqual([0, 0]);
  });

  it('a cached panel replaces its own breakers, if it brings the list', () => {
    const { session } = start();
    session.residentialBreakers.upsertMany([{ id: 'x', residentialBreakerPanelId: 'other' }] as any);
    session.cacheResidentialBreakerPanelInfo({ id: 'p', residentialBreakers: [{ id: 'a' }, { id: 'b' }] } as any);
    // This panel comes without a list, which says nothing about its breakers, so a and b stay. The
    // next one lists only b, so a goes; x belongs to another panel and is not touched.
    session.cacheResidentialBreakerPanelInfo({ id: 'p' } as any);
    expect(breakerIds(session)).toEqual(['x', 'a', 'b']);
    session.cacheResidentialBreakerPanelInfo({ id: 'p', residentialBreakers: [{ id: 'b' }] } as any);
    expect(session.residentialBreakers.values()).toEqual([
      { id: 'x', residentialBreakerPanelId: 'other' },
      { id: 'b', residentialBreakerPanelId: 'p' },
    ]);
  });

  it('a live panel change reaches the named breakers and never moves them', () => {
    const { session } = start();
    session.cacheResidentialBreakerPanelInfo({
      id: 'p',
      name: 'Cellar',
      residentialBreakers: [{ id: 'a', name: 'A' }, { id: 'b' }],
    } as any);
    // A live panel message carries its breakers under the key ResidentialBreaker. Breaker a takes
    // the new name but stays with panel p, although the message names 'other'; breaker b isn't
    // mentioned and keeps its state.
    const data = {
      status: 'READY',
      ResidentialBreaker: [{ id: 'a', name: 'Kitchen', residentialBreakerPanelId: 'other' }],
    };
    TestBed.inject(HardbRealTime).consumeNotification({
      event: 'saved',
      modelName: 'ResidentialBreakerPanel',
      modelId: 'p',
      data,
    } as any);
    expect(session.residentialBreakerPanels.get('p')).toMatchObject({ name: 'Cellar', status: 'READY' });
    expect(session.residentialBreakers.values()).toEqual([
      { id: 'a', name: 'Kitchen', residentialBreakerPanelId: 'p' },
      { id: 'b', residentialBreakerPanelId: 'p' },
    ]);
  });
});

it('loads rooms of another home beside those that are there', async () => {
  const { session } = start();
  await session.initialize();
  await session.loadResidentialRooms();
  expect(session.residentialRooms.head()!.iotSwitches).toHaveLength(1);
  await session.loadResidentialRoomsByResidenceId(2);
  expect(session.residentialRooms.map(({ id }) => id)).toEqual([100, 200]);
  // The rows nested in room 200 have been moved to their own tables: switch 200 is in iotSwitches,
  // and the room itself is left with its id.
  expect(session.residentialRooms.get(200)).toEqual({ id: 200 });
  expect(session.iotSwitches.map(({ id }) => id)).toEqual([100, 200]);
});

it('keeps the rooms of a home that is looked at until another one is chosen', async () => {
  const path = (home: number) => `/Residences/${home}/residentialRooms`;
  const { session } = start({
    '/ResidentialAccounts/100/residences': [{ id: 1 }, { id: 2 }],
    [path(1)]: [{ id: 100, residenceId: 1 }],
    [path(2)]: [{ id: 200, residenceId: 2 }],
  });
  const ids = () => session.residentialRooms.all().map(({ id }) => id);
  await session.initialize();
  await session.loadResidentialRooms();
  await session.loadResidentialRoomsByResidenceId(2);
  // The load returns only the one room of home 1, yet room 200 of the other home stays in the
  // table. Once home 2 is chosen and loaded, room 100 goes.
  expect(await session.loadResidentialRooms()).toHaveLength(1);
  expect(ids()).toEqual([100, 200]);
  await session.setResidenceFocus(2);
  await session.loadResidentialRooms();
  expect(ids()).toEqual([200]);
});

it('asks for nothing without a chosen residence', async () => {
  const { session, cloud } = start();
  // Without initialize() no residence is chosen. Each load has to reject before it sends a
  // request, as the empty list below shows.
  for (const load of componentLoads)
    await expect(session[load]()).rejects.toThrow('AppSessionService_ERR_NO_RESIDENCE');
  expect(cloud.requests).toEqual([]);
});

describe('waiting', () => {
  it('for start-up ends with its only announcement', async () => {
    const { session, events } = start();
    // Nothing has been announced yet, so waiting with the limit 1 ends in an error instead of
    // hanging.
    await expect(session.waitForBootstrap(1)).rejects.toThrow();
    const waiting = session.waitForBootstrap();
    session.emitAppBootstrap(false);
    // The second announcement has no effect: the user info stays false as first announced, and a
    // single event has gone out.
    session.emitAppBootstrap(true);
    expect(await waiting).toBeTruthy();
    expect(await session.waitForBootstrap()).toBe(true);
    expect(session.didLoadUserInfoOnBootstrap).toBe(false);
    expect(events).toHaveLength(1);
  });

  it('for the load of everything takes the place of single loads', async () => {
    const { session, cloud } = start();
    await session.initialize();
    // Keeps the load of everything open while a page asks for its own part. The page then waits
    // for the big load and its loader is not called; once that load is over, the same call runs
    // the loader.
    const release = cloud.hold('/Residences/1/iotBridges');
    const sweep = session.loadResidentialComponentModels();
    const loader = vi.fn(async () => 'loaded');
    const waiting = session.lazyLoadResidentialComponents(loader);
    await release();
    await Promise.all([sweep, waiting]);
    expect(loader).not.toHaveBeenCalled();
    expect(await session.lazyLoadResidentialComponents(loader)).toBe('loaded');
    expect(await session.waitForCommonResidentialComponents()).toBe(true);
  });
});
