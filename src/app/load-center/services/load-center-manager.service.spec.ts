/*
 * Exercises the manager of panels against the real session, with HttpTestingController standing in
 * for the cloud. Two panels, A and B, hold one breaker each, and A has the focus. The first tests
 * answer single requests by hand and then look at the session's tables. The tests of long runs
 * replace the manager's or the session's cloud calls with spies and move a fake clock, so minutes
 * of polling pass at once.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Observable } from 'rxjs';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { AppSessionService } from '../../session/app-session.service';
import { HardbRealTime } from '../../session/real-time/hardb-real-time';
import { toEnglish } from '../../ui/language/english.testing';
import { createVirtualBreakerTemplate } from '../models/virtual-breakers';
import { LoadCenterManagerService } from './load-center-manager.service';

type Panel = Partial<ResidentialBreakerPanel>;

describe('the manager of panels', () => {
  let manager: LoadCenterManagerService;
  let session: AppSessionService;
  let http: HttpTestingController;
  // expectOne throws unless exactly one open request matches, so this also proves that the request
  // was sent once. Matching on the end of the address keeps '/A1' apart from '/A1/removeBreaker'.
  const request = (end: string) => http.expectOne(({ url }) => url.endsWith(end));
  const breakerIds = () => session.residentialBreakers.map(({ id }) => id);

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
    [manager, session] = [TestBed.inject(LoadCenterManagerService), TestBed.inject(AppSessionService)];
    http = TestBed.inject(HttpTestingController);
    for (const id of ['A', 'B']) {
      const residentialBreakers = [{ id: `${id}1` } as ResidentialBreaker];
      session.cacheResidentialBreakerPanelInfo({ id, name: id, panelSize: 8, residentialBreakers });
    }
    // Several tests build on this focus: a new breaker that names no panel goes to A, and deleting
    // A has to move the focus to B.
    session.residentialBreakerPanels.setFocusByKey('A');
  });
  afterEach(() => vi.useRealTimers());

  it('lets what the hub reported during a request win over what was sent', async () => {
    // The foreign id is there on purpose: the body must come out without it, and the address must
    // still be that of A1.
    const sent = manager.patchBreakerById('A1', { id: 'other', name: 'Oven', updateStatus: 'STARTED' });
    // Both reports arrive while the request is open. The first equals what was sent and the second
    // is further on, so writing the sent STARTED back afterwards would undo UPDATING.
    for (const updateStatus of ['STARTED', 'UPDATING']) {
      const data = { ResidentialBreaker: [{ id: 'A1', updateStatus }] };
      const notification = { event: 'saved', modelName: 'ResidentialBreakerPanel', modelId: 'A', data };
      TestBed.inject(HardbRealTime).consumeNotification(notification as any);
    }
    const put = request('/A1');
    put.flush({});
    expect(JSON.parse(put.request.body)).toEqual({ name: 'Oven', updateStatus: 'STARTED' });
    // The name comes from the change that was sent, the status from the hub's last report.
    expect({ ...(await sent) }).toMatchObject({ id: 'A1', name: 'Oven', updateStatus: 'UPDATING' });
  });

  it('brings no breaker back that went during a request', async () => {
    const sent = manager.setBreakerIdentifyStateById('A1', true);
    // The breaker leaves the table between request and answer; the late answer must not insert it
    // again.
    session.residentialBreakers.delete('A1');
    request('/A1').flush({});
    await sent;
    expect(breakerIds()).toEqual(['B1']);
  });

  it('makes both halves of a metering pair blink, and stop', async () => {
    // The pair has no blinkLED of its own. Its state is read from the halves A1 and B1, which is
    // why the second toggle sends false.
    session.residentialBreakers.upsertMany([{ id: 'pair', hsbmaId: 'A1', hsbmaId2: 'B1' } as ResidentialBreaker]);
    for (const blinkLED of [true, false]) {
      const sent = manager.toggleBreakerIdentifyStateById('pair');
      for (const half of ['/A1', '/B1']) {
        // Polls until the request is there, so the test holds whether the halves are sent together
        // or one after the other.
        const put = await vi.waitFor(() => request(half));
        expect(JSON.parse(put.request.body)).toEqual({ blinkLED });
        put.flush({ blinkLED });
      }
      await sent;
      expect(manager.isBreakerIdentifying('pair')).toBe(blinkLED);
    }
  });

  // The second column is the panel named by the template, the third the panel whose address must
  // receive the post.
  it.each([
    ['its own panel', 'B', 'B'],
    ['the focused panel when it names none', undefined, 'A'],
  ])('posts a new breaker to %s', (_, own, target) => {
    // The result is not awaited, as the test is about the request, which has to be out by the next
    // line.
    void manager.addNewBreaker(createVirtualBreakerTemplate(toEnglish, own, 3));
    const post = request(`/${target}/residentialBreakers`);
    post.flush({ id: 'new' });
    expect(JSON.parse(post.request.body)).not.toHaveProperty('series');
  });

  it('drops a deleted panel with its breakers', async () => {
    const removed = manager.removePanelById('A');
    request('/A/removePanel').flush({});
    await removed;
    // One panel is left, the focus has moved to it, and A1 has gone along with its panel.
    expect([manager.getAllHardbModels().length, manager.targetPanelId, breakerIds()]).toEqual([1, 'B', ['B1']]);
  });

  // Each row is run through the five outcomes below, which makes ten tests. The record's address
  // answers the look-up, the same address with the operation answers the delete.
  describe.each([
    ['breaker', () => manager.removeBreakerById('A1'), '/A1', 'removeBreaker'],
    ['panel', () => manager.removePanelById('A'), '/A', 'removePanel'],
  ])('the delete of a %s', (_, remove, record, operation) => {
    // Status 0 plays a broken connection, where no answer arrives at all. 200 gives an empty
    // success, and other numbers give an error body that carries the same statusCode.
    const reply = (end: string, status: number) =>
      status
        ? request(end).flush(status === 200 ? {} : { error: { statusCode: status } }, { status, statusText: '-' })
        : request(end).error(new ProgressEvent('error'));

    // The numbers are the answer to the delete and the answer to the look-up after it. Undefined
    // means that no look-up is expected, because the delete itself got a clear answer.
    it.each([
      ['that is gone already succeeds', 404, undefined, true],
      ['that is refused fails', 403, undefined, false],
      ['without an answer succeeds when the cloud has lost the record', 0, 404, true],
      ['without an answer fails when the cloud still has it', 0, 200, false],
      ['without an answer fails when the cloud cannot be asked', 0, 0, false],
    ])('%s', async (_, status, lookUp, isGone) => {
      vi.useFakeTimers();
      // Turns the outcome into a boolean at once, so that a rejection already has a handler while
      // the clock is being moved.
      const succeeded = remove().then(
        () => true,
        () => false,
      );
      reply(`${record}/${operation}`, status);
      // A look-up that fails too is tried again, so a lookUp of 0 answers four requests. A 404 or
      // 200 settles the matter with one, and undefined skips the loop.
      for (let looks = lookUp === 0 ? 4 : 1; lookUp !== undefined && looks; looks--) {
        // Moving the clock by nothing still lets pending promises run, which brings the look-up
        // out. The second after the reply covers the wait before another try.
        await vi.advanceTimersByTimeAsync(0);
        reply(record, lookUp);
        await vi.advanceTimersByTimeAsync(1000);
      }
      // A failed delete must leave the tables as they were, so A1 is expected to be still there.
      expect([await succeeded, breakerIds()]).toEqual([isGone, isGone ? ['B1'] : ['A1', 'B1']]);
    });
  });

  // An empty list is a statement that the panel has no breakers, a missing one says nothing about
  // them.
  it.each([
    ['an empty list empties the panel', [], ['B1']],
    ['a missing list leaves its breakers', undefined, ['A1', 'B1']],
  ])('%s', async (_, residentialBreakers, left) => {
    const loaded = manager.loadBreakerPanelInfoById('A');
    request('/A').flush({ id: 'A', residentialBreakers });
    await loaded;
    expect(breakerIds()).toEqual(left);
  });

  it.each<[string, Panel, string]>([
    ['a newer fourth part', {}, '1.9.2.44'],
    ['a panel that is not ready', { status: 'NOT_READY' }, ''],
    ['an offer of what is installed', { packageVer: '1.9.2.44' }, ''],
  ])('the version on offer with %s', (_, fields, version) => {
    const panel = {
      status: 'READY',
      updateAvailability: 'UPDATE_AVAILABLE',
      packageVer: '1.9.2.9',
      updateVersion: '1.9.2.44',
    };
    expect(manager.getPanelUpdateVersion({ ...panel, ...fields } as ResidentialBreakerPanel)).toBe(version);
  });

  describe('runs', () => {
    /** What a run tells, without repeats, and how it ends. */
    function record<T>(run: Observable<T>, nameOf: (event: T) => string = String): string[] {
      // Repeats in a row are folded into one entry, so a state that is reported many times while
      // time passes shows once. An error object is noted by its name, a rejected string as it is:
      // 'refused' becomes "failed: refused".
      const told: string[] = [];
      run.subscribe({
        next: (event) => told.at(-1) === nameOf(event) || told.push(nameOf(event)),
        error: (error) => told.push(`failed: ${error.name ?? error}`),
        complete: () => told.push('ended'),
      });
      return told;
    }

    async function pass(ms: number): Promise<void> {
      // The manager loads the code of a run with import(). Without this wait the clock could move
      // before the run has set its timers.
      await vi.dynamicImportSettled();
      await vi.advanceTimersByTimeAsync(ms);
    }

    beforeEach(() => vi.useFakeTimers());

    describe('a discovery', () => {
      const discover = () => record(manager.runBreakerDiscoveryProcessByPanelId('A'), ({ state }) => state);
      // Replaces the two cloud calls that the run makes on the manager. The argument names the one
      // that is refused; without it both succeed.
      const cloudWith = (failing?: string) => ({
        start: vi.spyOn(manager, 'startBreakerDiscovery').mockImplementation(() => reply('start', failing)),
        stop: vi.spyOn(manager, 'stopBreakerDiscovery').mockImplementation(() => reply('stop', failing)),
      });
      const reply = (call: string, failing?: string) =>
        call === failing ? Promise.reject('refused') : Promise.resolve([]);
      const waited = ['STARTED', 'ACTIVE', 'STOPPED', 'LOADING_BREAKERS'];

      // The last column counts the stop requests: a refused start must send none, while a refused
      // stop was still sent once.
      it.each([
        ['that succeeds', undefined, [...waited, 'COMPLETED', 'ended'], 1],
        ['whose start is refused', 'start', ['ERROR', 'failed: refused'], 0],
        ['whose stop is refused', 'stop', [...waited, 'ERROR', 'failed: refused'], 1],
      ])('%s', async (_, failing, events, stops) => {
        const { stop } = cloudWith(failing);
        const told = discover();
        // Longer than a whole discovery, so the list of states is complete when it is compared.
        await pass(131_000);
        expect([told, stop.mock.calls.length]).toEqual([events, stops]);
      });

      it('by the clock, also when timers stood still', async () => {
        cloudWith();
        const told = discover();
        await pass(1000);
        // Moves the date without firing timers, as on a device that slept. The clock then shows 1
        // + 129 + 0.2 = 130.2 seconds, though the timers have lived through only 1.2.
        vi.setSystemTime(Date.now() + 129_000);
        await pass(200);
        expect(told.at(-1)).toBe('ended');
      });

      it('that is superseded and sends no stop', async () => {
        const { stop } = cloudWith();
        const first = discover();
        await pass(60_000);
        const second = discover();
        await pass(131_000);
        // The first run fails as soon as it is replaced, without reaching STOPPED. The single stop
        // counted below therefore belongs to the second run.
        expect([first, second.at(-1)]).toEqual([['STARTED', 'ACTIVE', 'failed: overwritten'], 'ended']);
        expect(stop).toHaveBeenCalledOnce();
      });
    });

    describe('a forced update', () => {
      const offer: Panel = { updateAvailability: 'UPDATE_AVAILABLE', packageVer: '1.0.0.1', updateVersion: '1.0.0.2' };
      // The package is the offered one, but the radio still has its old version. The successful
      // case goes on to a report ending in 101; with this report alone the run waits for the radio
      // until it times out.
      const installed: Panel = {
        updateAvailability: 'UP_TO_DATE',
        packageVer: '1.0.0.2',
        versionBSMRadio: 'KXB7553000100',
      };
      const checked = ['GET_CURRENT_UPDATE_STATUS_START', 'GET_CURRENT_UPDATE_STATUS_END'];
      const begun = [...checked, 'TRIGGER_PANEL_UPDATE_START', 'TRIGGER_PANEL_UPDATE_END', 'PANEL_UPDATE_ACTIVE_START'];
      const radio = [...begun, 'PANEL_UPDATE_ACTIVE_END', 'BSM_RADIO_UPDATE_ACTIVE_START'];
      const timedOut = ['ERROR', 'failed: TimeoutError'];

      /** Each poll gets the next report, and the last for ever. */
      function hubReports(...reports: (Panel | 'down')[]) {
        // Nothing is sent to start the update. The run sees the panel through the session's loader
        // alone, and the reports play the hub's progress.
        vi.spyOn(manager, 'updatePanelById').mockResolvedValue(undefined);
        return vi.spyOn(session, 'loadBreakerPanelBaseModelById').mockImplementation(() => {
          // With [offer, 'down', installed] the first poll gets the offer, the second is rejected
          // and later ones would get installed. The run is expected to end at the second, so one
          // failed poll is enough to fail it.
          const report = reports.length > 1 ? reports.shift()! : reports[0];
          return report === 'down' ? Promise.reject(report) : Promise.resolve(report as ResidentialBreakerPanel);
        });
      }

      // prettier-ignore
      it.each<[string, (Panel | 'down')[], string[]]>([
        ['that is not needed', [{ updateAvailability: 'CHECKING' }, installed], [...checked, 'COMPLETE', 'ended']],
        ['that succeeds', [offer, { updateAvailability: 'DOWNLOADING' }, installed, installed, { versionBSMRadio: 'KXB7553000101' }],
          [...radio, 'BSM_RADIO_UPDATE_ACTIVE_END', 'COMPLETE', 'ended']],
        ['that the hub gives up', [offer, { updateAvailability: 'ERROR' }], [...begun, 'ERROR', 'failed: ERROR']],
        ['whose poll fails once', [offer, 'down', installed], [...begun, 'ERROR', 'failed: down']],
        ['that never ends', [offer, { updateAvailability: 'DOWNLOADING' }], [...begun, ...timedOut]],
        ['that ends with the old version', [offer, { ...installed, packageVer: '1.0.0.1' }], [...begun, ...timedOut]],
        ['whose radio stays old', [offer, installed], [...radio, ...timedOut]],
      ])('%s', async (_, reports, events) => {
        hubReports(...reports);
        const told = record(manager.startForcedUpdateProcessById('A'));
        // Eleven minutes outlast the time limits of the run, so the cases that never finish end in
        // a TimeoutError here.
        await pass(11 * 60_000);
        expect(told).toEqual(events);
      });

      it('that is superseded, ends at once and leaves the focus alone', async () => {
        // The hub keeps on checking, so none of the runs can finish by itself and an early end
        // must come from being replaced.
        const polls = hubReports({ updateAvailability: 'CHECKING' });
        const first = record(manager.startForcedUpdateProcessById('A'));
        await pass(3000);
        // Forgets the polls of the first run, so that a later one for A would show up in the set
        // compared below.
        polls.mockClear();
        const second = record(manager.startForcedUpdateProcessById('B'));
        await pass(9000);
        // A third run replaces the second one, although both are for the same panel.
        record(manager.startForcedUpdateProcessById('B'));
        expect([first, second].map((told) => told.at(-1))).toEqual(['failed: overwritten', 'failed: overwritten']);
        expect([new Set(polls.mock.calls.flat()), manager.targetPanelId]).toEqual([new Set(['B']), 'B']);
        // Gives the third run time to go on under the fake clock, before the real timers come
        // back.
        await pass(6 * 60_000);
      });
    });
  });
});
