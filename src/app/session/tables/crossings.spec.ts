/*
 * Plays random but repeatable crossings of a person's changes, loads and somebody else's changes,
 * and checks that the app's rows stay true to them. `SmallCloud` takes the place of the
 * `HttpBackend`, so the session's own services and tables run above it, while requests, replies
 * and news travel on fake timers. `cross` gives both sides the same record, plans the events and
 * then goes from timer to timer, comparing the row with what the person wished and what the cloud
 * wrote. It must start from a fresh clock and a fresh cloud, because one test runs many crossings
 * over the same services. A failure carries its seed and the cloud's log.
 */
import {
  HttpBackend,
  HttpErrorResponse,
  HttpEvent,
  HttpRequest,
  HttpResponse,
  provideHttpClient,
} from '@angular/common/http';
import { inputBinding } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { AlertController, NavController } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { Observable } from 'rxjs';
import { afterEach, beforeEach, describe, it, vi } from 'vitest';
import { CloudAuth } from '../../cloud/cloud-auth';
import { regardless } from '../../core/util/async';
import { fake } from '../../core/util/fake.testing';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { HomeRoomComponent } from '../../home/pages/landing-tab-devices/home-room.component';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { AutomationDialogsService } from '../../scenes/services/automation-dialogs.service';
import { SceneManagerService } from '../../scenes/services/scene-manager.service';
import { ScheduleService } from '../../scenes/services/schedule.service';
import { OnOffToggleComponent } from '../../ui/components/on-off-toggle.component';
import { TapFailureService } from '../../ui/dialogs/tap-failure.service';
import { ModalManagerService } from '../../ui/modals/modal-manager.service';
import { AppSessionService } from '../app-session.service';
import { HardbRealTime } from '../real-time/hardb-real-time';

type Fields = Record<string, unknown>;

/** What travels between the app and the cloud: in order, or as it comes; and whether any of it is lost. */
interface Line {
  /**
   * Holds among requests and among replies. A reply may still come before or after the news of the
   * same write.
   */
  keepsOrder: boolean;
  /**
   * About one request in five then meets one of the five faults in `handle`.
   */
  hasFaults: boolean;
}

/** The same numbers for the same seed. */
function dice(seed: number): () => number {
  // May exceed 32 bits or have a fraction, as for the seed 1.5. The first `| 0` below cuts it to a
  // 32-bit integer.
  let state = seed * 2654435761;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // `>>> 0` makes the number unsigned, so the result is at least 0 and below 1, and
    // `Math.floor(random() * n)` never reaches n.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}

/** One record of each kind, which the person's app and somebody else change at the same time. */
class SmallCloud implements HttpBackend {
  /**
   * By model name. A crossing fills in just the one it is about.
   */
  records: Record<string, Fields> = {};
  /** Every value that was written, in the cloud's order. */
  writes: { member: string; value: unknown; isOurs: boolean; at: number }[] = [];
  log: string[] = [];
  /**
   * When the latest arrival of each kind is due, on the fake clock.
   */
  private last = { request: 0, reply: 0, news: 0 };
  private random = dice(0);
  private line: Line = { keepsOrder: true, hasFaults: false };

  begin(records: Record<string, Fields>, random: () => number, line: Line): void {
    // `last` has to start again as well: the clock goes back to 0 for each crossing, and old times
    // would hold up everything that keeps its order.
    Object.assign(this, { records, random, line, writes: [], log: [], last: { request: 0, reply: 0, news: 0 } });
  }

  note(text: string): void {
    this.log.push(`${String(Date.now()).padStart(6)} ${text}`);
  }

  handle(request: HttpRequest<unknown>): Observable<HttpEvent<unknown>> {
    // The request leaves on subscription, so a repeated subscription counts as another request
    // with its own fault and delay.
    return new Observable((subscriber) => {
      const path = request.url.replace(/^.*\/api\//, '');
      const name = `${request.method} ${path} ${request.body ?? ''}`;
      // Status 0 without a body is how HttpClient tells that no response came.
      const fail = (status: number, ms: number) =>
        setTimeout(() => {
          this.note(`failed   ${name} with ${status}`);
          subscriber.error(new HttpErrorResponse({ status, error: status ? { error: { statusCode: status } } : null }));
        }, ms);
      // Drawn on sending. Draws of 0.1 and then 0.5 give fault 2, while a first draw of 0.2 or
      // more gives none.
      const fault = this.line.hasFaults && this.random() < 0.2 ? Math.floor(this.random() * 5) : undefined;
      this.note(`sent     ${name}`);
      this.deliver('request', () => {
        // Faults 0 and 1 strike before `carryOut`, so the cloud keeps its old value.
        if (fault === 0) return fail(422, 20);
        if (fault === 1) return fail(0, 300);
        // The body is fixed on arrival. Whatever is written while the reply is on its way makes
        // that reply outdated, which is what the rows have to cope with.
        const body = this.carryOut(request.method, path, request.body as string);
        this.note(`arrived  ${name}`);
        // The write has been done by now, though the app is told of a lost connection. Its news
        // still comes.
        if (fault === 2) return fail(0, 300);
        if (fault === 3) return undefined; // no answer at all
        const answer = () => {
          this.note(`answered ${name} ${JSON.stringify(body)}`);
          subscriber.next(new HttpResponse({ status: 200, body }));
          subscriber.complete();
        };
        // The late answer goes past `deliver`, so later replies overtake it even on a line that
        // keeps order.
        return fault === 4 ? setTimeout(answer, 2000) : this.deliver('reply', answer);
      });
    });
  }

  /**
   * Merges the changes, notes each member as a write of its own and sends the news. The person's
   * own writes come back as news too.
   */
  write(model: string, changes: Fields, isOurs = false): void {
    this.records[model] = { ...this.records[model], ...changes };
    for (const [member, value] of Object.entries(changes)) {
      this.writes.push({ member, value, isOurs, at: Date.now() });
    }
    if (!isOurs) this.note(`somebody else: ${JSON.stringify(changes)}`);
    const { id } = this.records[model];
    // News of a breaker comes under its panel, as a list of partial breakers that are told apart
    // by id.
    const isBreaker = model === 'ResidentialBreaker';
    const notification = {
      event: 'saved',
      modelName: isBreaker ? 'ResidentialBreakerPanel' : model,
      modelId: isBreaker ? 'p' : id,
      data: isBreaker ? { ResidentialBreaker: [{ ...changes, id }] } : changes,
    };
    this.deliver('news', () => {
      this.note(`news     ${JSON.stringify(changes)}`);
      TestBed.inject(HardbRealTime).consumeNotification(notification as any);
    });
  }

  /** News always keeps its order: it comes over one connection. */
  private deliver(kind: 'request' | 'reply' | 'news', arrive: () => unknown): void {
    // Takes 5 to 399 ms.
    const due = Date.now() + 5 + Math.floor(this.random() * 395);
    const isInOrder = kind === 'news' || this.line.keepsOrder;
    // In order, nothing arrives before or together with its forerunner: with the last arrival at
    // 120, one due at 90 comes at 121.
    const at = isInOrder ? Math.max(due, this.last[kind] + 1) : due;
    this.last[kind] = at;
    setTimeout(arrive, at - Date.now());
  }

  private carryOut(method: string, path: string, body: string): unknown {
    // Copies, so that a later write doesn't alter an answer that is still travelling. A model
    // without a record gives an empty object.
    const [lamp, schedule, breaker] = ['IotSwitch', 'ResidentialSchedule', 'ResidentialBreaker'].map((model) => ({
      ...this.records[model],
    }));
    const panel = { id: 'p', residentialBreakers: [breaker] };
    // Pattern of the path, model that a write goes to, and answer to a GET. The first match
    // counts, and the patterns tell `IotSwitches/1` from `iotSwitches` by case.
    const records: [RegExp, string, unknown][] = [
      [/^IotSwitches\/1$/, 'IotSwitch', lamp],
      [/^ResidentialSchedules\/2$/, 'ResidentialSchedule', schedule],
      [/^ResidentialBreakers\/b$/, 'ResidentialBreaker', breaker],
      [/^ResidentialRooms\/4$/, '', { id: 4, iotSwitches: [lamp] }],
      [/iotSwitches$/, '', [lamp]],
      [/residentialRooms$/, '', [{ id: 4, residenceId: 1, iotSwitches: [lamp] }]],
      [/residentialSchedules$/, '', [schedule]],
      [/residentialBreakerPanels$/, '', [panel]],
      [/^ResidentialBreakerPanels\/p$/, '', panel],
    ];
    // The order for a whole room carries its value in the path: `turnOn` writes the power ON to
    // the lamp.
    const order = /^ResidentialRooms\/turn(On|Off)$/.exec(path);
    if (order) {
      this.write('IotSwitch', { power: order[1].toUpperCase() }, true);
      return { result: 'OK' };
    }
    // A new kind of request needs a pattern above. Without one there is nothing to destructure and
    // this throws.
    const [, model, answer] = records.find(([pattern]) => pattern.test(path))!;
    if (method === 'GET') return answer;
    this.write(model, JSON.parse(body), true);
    return { ...this.records[model] };
  }
}

interface Kind {
  model: string;
  record: Fields;
  /**
   * Each member needs at least two values, because a change picks one that the row doesn't show.
   */
  members: Record<string, readonly unknown[]>;
  fill: (record: any) => unknown;
  /**
   * What the person sees at this moment.
   */
  row: () => Fields;
  /** Shows its changes once the cloud has accepted them. */
  isForm?: boolean;
  /**
   * Settles as the app tells the person of the outcome.
   */
  change: (changes: Fields) => Promise<unknown>;
  loads: (() => Promise<unknown>)[];
}

/**
 * Call it within a test, once the TestBed is configured. `fill` must come before `row` and
 * `change`, since the room's three functions share one component.
 */
function kinds(): Record<string, Kind> {
  const session = TestBed.inject(AppSessionService);
  const lamps = TestBed.inject(IotSwitchManagerService);
  const schedules = TestBed.inject(ScheduleService);
  const panels = TestBed.inject(LoadCenterManagerService);
  const hall = { id: 4, name: 'Hall' };
  const roomSwitch = (): OnOffToggleComponent =>
    room!.debugElement.query(By.directive(OnOffToggleComponent)).componentInstance;
  let room: ComponentFixture<HomeRoomComponent> | undefined;
  return {
    lamp: {
      model: 'IotSwitch',
      record: { id: 1, residenceId: 1, residentialRoomId: 4, power: 'OFF', brightness: 50 },
      members: { power: ['ON', 'OFF'], brightness: [20, 40, 60, 80] },
      fill: (record) => session.iotSwitches.resetMany([record]),
      row: () => session.iotSwitches.get(1) as unknown as Fields,
      change: (changes) => lamps.patch(1, changes),
      loads: [
        () => session.loadIotSwitches(),
        () => session.loadIotSwitchInfoById(1),
        () => session.loadResidentialRooms(),
        () => lamps.loadById(1),
        () => lamps.loadDeviceById(1),
      ],
    },
    room: {
      model: 'IotSwitch',
      record: { id: 1, residenceId: 1, residentialRoomId: 4, connected: true, power: 'OFF' },
      members: { power: ['ON', 'OFF'] },
      fill: (record) => {
        session.iotSwitches.resetMany([record]);
        // The component of the crossing before would otherwise go on reacting to the same tables.
        room?.destroy();
        room = TestBed.createComponent(HomeRoomComponent, { bindings: [inputBinding('room', () => hall)] });
      },
      row: () => {
        // The toggle gets its value from the room only when the view is checked.
        room!.detectChanges();
        return { power: roomSwitch().isOn() ? 'ON' : 'OFF' };
      },
      change: ({ power }) => {
        roomSwitch().isOn.set(power === 'ON');
        // The component has to hand its request to `watch` while the toggle is being set, or this
        // is still the request of an earlier tap.
        return taps.last;
      },
      loads: [() => session.loadIotSwitches(), () => session.loadResidentialRooms()],
    },
    schedule: {
      model: 'ResidentialSchedule',
      record: { id: 2, residenceId: 1, disabled: false },
      members: { disabled: [true, false] },
      fill: (record) => session.residentialSchedules.resetMany([record]),
      row: () => session.residentialSchedules.get(2) as unknown as Fields,
      change: (changes) => schedules.patch(2, changes),
      loads: [() => session.loadResidentialSchedules(), () => schedules.loadById(2)],
    },
    breaker: {
      model: 'ResidentialBreaker',
      record: { id: 'b', residentialBreakerPanelId: 'p', name: 'A' },
      members: { name: ['A', 'B', 'C'] },
      fill: (record) => session.cacheResidentialBreakerPanelInfo({ id: 'p', residentialBreakers: [record] } as any),
      row: () => session.residentialBreakers.get('b') as unknown as Fields,
      isForm: true,
      change: (changes) => panels.patchBreakerById('b', changes),
      loads: [() => session.loadResidentialBreakerPanelsAndBreakers(), () => session.loadBreakerPanelInfoById('p')],
    },
  };
}

/** One crossing of the person's changes, loads, and somebody else's changes. Gives what went wrong. */
async function cross(cloud: SmallCloud, kind: Kind, seed: number, line: Line): Promise<string | undefined> {
  const random = dice(seed);
  const pick = <T>(choices: readonly T[]) => choices[Math.floor(random() * choices.length)];
  const members = Object.keys(kind.members);
  vi.setSystemTime(0);
  // The cloud has dice of its own, so the number of requests that the app sends doesn't shift the
  // draws that plan the events.
  cloud.begin({ [kind.model]: { ...kind.record } }, dice(seed + 0.5), line);
  kind.fill({ ...kind.record });

  // The latest wish for each member. An earlier one is replaced as a whole, so its late outcome
  // lands on an object that nobody looks at.
  const wishes: Record<string, { value: unknown; at: number; outcome?: boolean }> = {};
  const change = () => {
    const member = pick(members);
    const value = pick(kind.members[member].filter((choice) => choice !== kind.row()[member]));
    const wish: (typeof wishes)[string] = (wishes[member] = { value, at: Date.now() });
    cloud.note(`the person: ${member} = ${value}`);
    const end = (outcome: boolean) => {
      cloud.note(`told of ${outcome ? 'success' : 'failure'}: ${member} = ${value}`);
      wish.outcome = outcome;
    };
    kind.change({ [member]: value }).then(
      () => end(true),
      () => end(false),
    );
  };
  const load = () => void regardless(pick(kind.loads)());
  const interfere = () => {
    const member = pick(members);
    cloud.write(kind.model, { [member]: pick(kind.members[member]) });
  };
  // The short span crowds the events into about one trip to the cloud, the long one lets replies
  // fall between them.
  const span = pick([300, 1500]);
  for (const [event, least, spread] of [
    [change, 1, 4],
    [load, 1, 3],
    [interfere, 0, 3],
  ] as const) {
    // Gives 1 to 4 changes, 1 to 3 loads and 0 to 2 interferences. A draw of 0.6 makes 1 +
    // floor(2.4) = 3 changes.
    const count = least + Math.floor(random() * spread);
    for (let i = 0; i < count; i++) setTimeout(event, Math.floor(random() * span));
  }

  const shown: Fields = {};
  // Ends when nothing is pending, or after 30 s of fake time if something keeps setting timers.
  while (Date.now() < 30_000 && vi.getTimerCount()) {
    // One timer at a time, so that a value shown only briefly between two arrivals is seen as
    // well.
    await vi.advanceTimersToNextTimerAsync();
    for (const member of members) {
      const value = kind.row()[member];
      if (value !== shown[member]) cloud.note(`the row shows ${member} = ${value}`);
      shown[member] = value;
      const wish = wishes[member];
      // What gets past this line is a row that differs from a wish which hasn't failed. A form is
      // held to it only after success.
      if (!wish || wish.outcome === false || (kind.isForm && !wish.outcome) || value === wish.value) continue;
      const writes = cloud.writes.filter((write) => write.member === member);
      const ours = writes.map(({ isOurs }) => isOurs).lastIndexOf(true);
      // The cloud must have carried out this very wish. An older write of the same value doesn't
      // count.
      const isOver = ours >= 0 && writes[ours].value === wish.value && writes[ours].at >= wish.at;
      // The row may differ once its value was written after ours: with ON wished at 100 and
      // written at 300, OFF is right if somebody wrote it at 350, but not at 200.
      const isChangedSince = isOver && writes.slice(ours).some((write) => write.value === value);
      // Nobody can tell somebody else's change from one's own when both write the same at once.
      const hasTwin = writes.some((write) => !write.isOurs && write.value === wish.value);
      if (!isChangedSince && !hasTwin) return `${member} sprang back`;
    }
  }
  for (const member of members) {
    const stored = cloud.records[kind.model][member];
    const wish = wishes[member];
    if (kind.row()[member] !== stored) return `${member} is untrue at rest`;
    // Without a wish this compares with undefined and is false, which the next line doesn't mind.
    const isChanged = cloud.writes.some((write) => !write.isOurs && write.member === member && write.at >= wish?.at);
    // A wish whose outcome was never told must have been stored too, unless somebody else wrote
    // the member since.
    if (wish && wish.outcome !== false && !isChanged && stored !== wish.value) return `the last ${member} was lost`;
  }
  return undefined;
}

let cloud: SmallCloud;
/** Holds what the last tap has asked for, and tells of no failure. */
const taps = {
  last: Promise.resolve() as Promise<unknown>,
  watch: (request: Promise<unknown>) => regardless((taps.last = request)) as Promise<void>,
};

beforeEach(() => {
  // Comes before the services are made, so that whatever they schedule runs on the fake clock.
  vi.useFakeTimers({ now: 0 });
  cloud = new SmallCloud();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      { provide: HttpBackend, useValue: fake<HttpBackend>(cloud) },
      provideTranslateService(),
      { provide: TapFailureService, useValue: fake<TapFailureService>(taps) },
      { provide: CloudAuth, useValue: fake<CloudAuth>({ getAccessTokenId: () => 't1', getCurrentUserId: () => 1 }) },
      ...[AlertController, AutomationDialogsService, ModalManagerService, NavController, SceneManagerService].map(
        (provide) => ({
          provide,
          useValue: {},
        }),
      ),
    ],
  });
  // The loads of the home need a chosen residence, and the records belong to number 1.
  TestBed.inject(AppSessionService).residences.upsertFocus({ id: 1 } as any);
});
afterEach(() => void vi.useRealTimers());

/** Of each kind on each line. */
const crossings = 40;

describe.each<[string, Line]>([
  ['in order', { keepsOrder: true, hasFaults: false }],
  ['overtaking', { keepsOrder: false, hasFaults: false }],
  ['in order, with faults', { keepsOrder: true, hasFaults: true }],
  ['overtaking, with faults', { keepsOrder: false, hasFaults: true }],
])('requests %s', (_, line) => {
  it.each(['room', 'lamp', 'schedule', 'breaker'])('leave a %s as it was last asked for, and true', async (name) => {
    const kind = kinds()[name];
    for (let seed = 1; seed <= crossings; seed++) {
      const fault = await cross(cloud, kind, seed, line);
      // The seed and the line are enough to play the same crossing again.
      if (fault) throw new Error(`Crossing ${seed}: ${fault}.\n${cloud.log.join('\n')}`);
    }
  });
});
