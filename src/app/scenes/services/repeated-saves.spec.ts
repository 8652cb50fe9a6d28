/*
 * Cuts the connection at each request of a save in turn, repeats the save, and expects one record
 * with exactly its actions. The real services run against FakeCloud, which counts requests and
 * keeps all records in memory, while setUp wires it in place of the API classes and the session.
 * The table of saves supplies the input and the expected result for the general test. The later
 * tests take entries from the same table to check schedules that are renamed or begun anew, and
 * pictures that have to outlast the save.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController, NavController, ToastController } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { defer, Observable, of } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { IotSwitch } from '../../cloud/models/iot-switch';
import * as api from '../../cloud/services';
import { answeredOverlay } from '../../core/overlays/overlay.testing';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { regardless } from '../../core/util/async';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { SerializationTransportContext } from '../../core/util/serialization';
import { PendingDeviceSelection } from '../../devices/models/pending-device-selection';
import { FourButtonControllerManagerService } from '../../devices/services/four-button-controller-manager.service';
import { DeviceFirmwareMetadataService } from '../../firmware/services/device-firmware-metadata.service';
import { AppPreferencesManagerService } from '../../session/account/app-preferences-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { ActivityManagerService } from './activity-manager.service';
import { SceneManagerService } from './scene-manager.service';
import { ScheduleService } from './schedule.service';

/** Activities, scenes, schedules and buttons with their actions. From any request on the connection can be cut. */
class FakeCloud {
  /**
   * Owners and actions share this list and one sequence of ids: owners carry a kind, actions an
   * ownerId.
   */
  records: any[] = [];
  requests = 0;
  /**
   * The number counts from 1 over the whole life of this cloud. With at 3 and isApplied true,
   * requests 1 and 2 succeed, request 3 changes the records but reports an error, and request 4
   * and later fail without effect.
   */
  cut?: { at: number; isApplied: boolean };
  private lastId = 100;

  request<T>(apply: () => T): Observable<T> {
    // Deferred, so that a request counts when it is subscribed to, not when the call is built.
    // Whatever is thrown in here reaches the subscriber as an error.
    return defer(() => {
      this.requests++;
      // The copy keeps callers from changing stored records through the answer they got.
      if (!this.cut || this.requests < this.cut.at) return of(structuredClone(apply()));
      // The hard case for a repeat: the change has been made, yet the caller hears only of a
      // failure.
      if (this.requests === this.cut.at && this.cut.isApplied) apply();
      throw 'Server error';
    });
  }

  add(record: object): any {
    // The new id comes last and so wins over one that the record brings along. The first is 101.
    this.records.push({ ...structuredClone(record), id: ++this.lastId });
    return this.records.at(-1);
  }

  find(id: number): any {
    const record = this.records.find((candidate) => candidate.id === id);
    if (!record) throw { statusCode: 404 };
    return record;
  }

  actionsOf = (ownerId: number) => this.records.filter((record) => record.ownerId === ownerId);

  /** The calls that create and list the children of one kind, whose names are unique. */
  children = (relation: string, kind: string) => ({
    // Actions sent along with a new record are dropped, so they exist only once they have been
    // created by calls of their own. The parent's id is ignored too, which makes names unique per
    // kind across the whole cloud.
    [`create${relation}`]: (_: number, { residentialActions: _actions, ...record }: any) =>
      this.request(() => {
        const isTaken = this.records.some((other) => other.kind === kind && other.name === record.name);
        // A repeat that blindly creates the record again ends here, so a save has to find what its
        // first attempt has left.
        if (isTaken) throw { statusCode: 403 };
        return this.add({ ...record, kind });
      }),
    [`get${relation}`]: () =>
      this.request(() =>
        this.records
          .filter((record) => record.kind === kind)
          .map((record) => ({ ...record, residentialActions: this.actionsOf(record.id) })),
      ),
  });

  /**
   * One object serves activities, scenes, schedules and actions alike, since an id is unique among
   * all records.
   */
  readonly owner = {
    // The id is assigned last, so changes that contain another one can't move the record.
    patchAttributes: (id: number, changes: object) => this.request(() => Object.assign(this.find(id), changes, { id })),
    getResidentialActions: (id: number) => this.request(() => this.actionsOf(id)),
    // All the actions are added within one request, so a cut leaves either all of them or none.
    createManyResidentialActions: (ownerId: number, actions: object[]) =>
      this.request(() => actions.map((action) => this.add({ ...action, ownerId }))),
    createResidentialActions: (ownerId: number, action: object) => this.request(() => this.add({ ...action, ownerId })),
    findByIdResidentialActions: (_: number, id: number) => this.request(() => this.find(id)),
    destroyByIdResidentialActions: (_: number, id: number) =>
      this.request(() => void (this.records = this.records.filter((record) => record.id !== id))),
    deleteResidentialActions: (ownerId: number) =>
      this.request(() => void (this.records = this.records.filter((record) => record.ownerId !== ownerId))),
  };
}

const lamp = { id: 1, name: 'Lamp', canSetLevel: true, power: 'ON', brightness: 40 } as IotSwitch;
const fan = { id: 2, name: 'Fan', power: 'OFF', maxLevel: 100 } as IotSwitch;
const button = { id: 5, iotSwitchId: 9, number: 2, text: 'Button 2', iotButtonActions: [] };

let cloud: FakeCloud;

function setUp(): void {
  cloud = new FakeCloud();
  // Storage that starts empty. What a write does is up to the caller: for the preferences it is a
  // cloud request, so it is counted and can be cut like the others.
  const storage = (save: () => Promise<unknown>) => ({
    serializationContext: new SerializationTransportContext({
      getItem: async () => null,
      setItem: save,
      remove: async () => undefined,
    }),
  });
  // Each name becomes an empty PivotMap on the fake session.
  const tables = [
    'residentialActivities',
    'residentialScenes',
    'residentialSchedules',
    'residentialActions',
    'residentialRooms',
    'iotSwitches',
    'iotButtons',
  ];
  const fakes: [unknown, object][] = [
    [
      api.ResidenceApi,
      { ...cloud.children('ResidentialActivities', 'A'), ...cloud.children('ResidentialSchedules', 'T') },
    ],
    [api.ResidentialRoomApi, cloud.children('ResidentialScenes', 'S')],
    [api.ResidentialActivityApi, cloud.owner],
    [api.ResidentialSceneApi, cloud.owner],
    [api.ResidentialScheduleApi, cloud.owner],
    [api.ResidentialActionApi, cloud.owner],
    [api.IotButtonApi, { patchAttributes: (id: number, record: object) => cloud.request(() => ({ ...record, id })) }],
    [
      api.IotSwitchApi,
      { updateByIdIotButtons: (_: number, id: number, record: object) => cloud.request(() => ({ ...record, id })) },
    ],
    [
      AppSessionService,
      fake<AppSessionService>({
        residenceId: 1,
        preferredResidenceId: 1,
        ...Object.fromEntries(tables.map((name) => [name, new PivotMap()])),
      }),
    ],
    [NativeStorageService, storage(async () => undefined)],
    [
      AppPreferencesManagerService,
      fake<AppPreferencesManagerService>({
        manager: storage(
          () => new Promise((resolve, reject) => cloud.request(() => 0).subscribe({ next: resolve, error: reject })),
        ),
      }),
    ],
    [TranslateService, fake<TranslateService>({ instant: (key: string) => key })],
    [AlertController, { create: async () => answeredOverlay() }],
    [ToastController, {}],
    [NavController, {}],
    [AlertDialogManagerService, {}],
    [DeviceFirmwareMetadataService, {}],
  ];
  // Drops the services of the previous round with the input they hold. Without it, TestBed would
  // also refuse a new configuration once something has been injected.
  TestBed.resetTestingModule();
  TestBed.configureTestingModule({ providers: fakes.map(([provide, useValue]) => ({ provide, useValue })) });
}

/**
 * A save is split in two so that the returned function can be called again without entering the
 * input anew: a repeat has to manage with what the services still hold.
 */
interface Save {
  /** Prepares a person's input and gives what the save button does. */
  prepare(): () => Promise<unknown>;
  name: string;
  /**
   * Each entry is the target's id and value, in the order in which the actions are stored.
   */
  actions: string[];
}

const lampAndFan = ['1 {"power":"ON","brightness":40}', '2 OFF'];
/**
 * A function, so that each preparation gets selections of its own. For these the fan is expected
 * with a level, 100, where lampAndFan has a plain OFF.
 */
const selections = () => [lamp, fan].map((device) => new PendingDeviceSelection({ ...device }));
const chosen = ['1 {"power":"ON","brightness":40}', '2 {"power":"OFF","brightness":100}'];

/**
 * Adds its records directly, not by request, so they neither count nor can be cut.
 */
function existingActivity(): number {
  const { id } = cloud.add({ kind: 'A', name: 'Evening' });
  cloud.add({ ownerId: id, targetModelName: 'IotSwitch', targetModelId: 3, targetValue: 'ON' });
  return id;
}

const saves: Record<string, Save> = {
  'a new activity': {
    prepare() {
      const activities = TestBed.inject(ActivityManagerService);
      activities.clearResidentialActivitySetupData();
      activities.pendingResidentialActivityName = 'Evening';
      activities.mPendingResidentialActivityDevices = [lamp, fan];
      return () => activities.saveActivity();
    },
    name: 'Evening',
    actions: lampAndFan,
  },
  'a new scene': {
    prepare() {
      const activities = TestBed.inject(ActivityManagerService);
      activities.pendingResidentialActivityName = 'Cosy';
      activities.mPendingResidentialActivityDevices = [lamp, fan];
      return () => TestBed.inject(SceneManagerService).saveNewScene(7);
    },
    name: 'Cosy',
    actions: lampAndFan,
  },
  'a new schedule': {
    prepare() {
      const schedules = TestBed.inject(ScheduleService);
      schedules.bootstrapNewSchedule();
      schedules.setTimeContexts();
      schedules.editingSchedule!.name = 'Morning';
      schedules.addingDeviceContexts = selections();
      return async () => {
        // This save reports failure by a falsy result. It becomes a rejection here, because the
        // general test expects that of every save that is cut off.
        if (!(await schedules.saveNewSchedule())) throw new Error('told to the person');
      };
    },
    name: 'Morning',
    actions: chosen,
  },
  "a button's group": {
    prepare() {
      const controllers = TestBed.inject(FourButtonControllerManagerService);
      TestBed.inject(ActivityManagerService).setUpdatedActivityActions([lamp, fan]);
      return () => controllers.saveGroupConfiguration('Reading', button);
    },
    name: 'Reading',
    actions: lampAndFan,
  },
  "a button's light": {
    // No name is entered here; the record is expected to bear that of the lamp.
    prepare() {
      const controllers = TestBed.inject(FourButtonControllerManagerService);
      controllers.updateToggleAction(lamp);
      return () => controllers.saveToggleConfiguration(button);
    },
    name: 'Lamp',
    actions: ['1 {"power":"TOGGLE"}'],
  },
  'other devices for an activity': {
    prepare() {
      const id = existingActivity();
      return () => TestBed.inject(ActivityManagerService).updateManyDevicesForActivity(selections(), id);
    },
    name: 'Evening',
    actions: chosen,
  },
  'more devices for an activity': {
    // The action for device 3 has to survive in front of the added ones, whereas the entry above
    // replaces it.
    prepare() {
      const id = existingActivity();
      const activities = TestBed.inject(ActivityManagerService);
      activities.setUpdatedActivityActions([lamp, fan]);
      return () => activities.saveAddDeviceActivity(id);
    },
    name: 'Evening',
    actions: ['3 ON', ...lampAndFan],
  },
};

describe('a save that is cut off and repeated', () => {
  beforeEach(() => {
    // Timers fire one after another by themselves, so a save that waits for one ends without the
    // real delay.
    vi.useFakeTimers().setTimerTickMode('nextTimerAsync');
    setUp();
  });
  afterEach(() => vi.useRealTimers());

  it.each(Object.entries(saves))(
    'leaves one record with exactly its actions: %s',
    async (_, { prepare, name, actions }) => {
      // An undisturbed save shows how many requests there are to cut. With 4 of them the loops
      // below make 8 rounds, each request once applied and once not.
      await prepare()();
      const requestCount = cloud.requests;
      // Guards the loops: with no requests they would check nothing and still pass.
      expect(requestCount).toBeGreaterThan(1);
      for (let at = 1; at <= requestCount; at++) {
        for (const isApplied of [true, false]) {
          setUp();
          // Has to follow setUp, as it injects services from the new TestBed and may add records
          // to the new cloud.
          const save = prepare();
          cloud.cut = { at, isApplied };
          // A save that is cut off must also say so; one that swallowed the error would fail here.
          await expect(save(), `request ${at}`).rejects.toBeDefined();
          cloud.cut = undefined;
          await save();
          // Actions have no kind, so only activities, scenes and schedules remain. A duplicate
          // would show as a second name.
          const owners = cloud.records.filter(({ kind }) => kind);
          expect(
            owners.map((owner) => owner.name),
            `request ${at}, applied ${isApplied}`,
          ).toEqual([name]);
          const stored = cloud.actionsOf(owners[0].id).map((action) => `${action.targetModelId} ${action.targetValue}`);
          expect(stored, `request ${at}, applied ${isApplied}`).toEqual(actions);
        }
      }
    },
  );

  it.each([
    ['corrected from its later steps stays one', { isMade: true, isBegunAnew: false }, 'Noon', ['Noon']],
    ['made stays when the next one begins', { isMade: true, isBegunAnew: true }, 'Noon', ['Morning', 'Noon']],
    ['made is corrected under its name', { isMade: true, isBegunAnew: true }, 'Morning', ['Morning']],
    ['half made is taken up, also from the first step', { isMade: false, isBegunAnew: true }, 'Noon', ['Noon']],
  ])('a new schedule that was %s', async (_, { isMade, isBegunAnew }, name, names) => {
    // The first save always bears the name Morning; the name in the table is typed afterwards.
    const save = saves['a new schedule'].prepare();
    const breakOff = async () => {
      // Counts on from the requests made so far: after 5 of them the cut is at 7, so request 6
      // succeeds, 7 is applied but reports failure, and the rest fail.
      cloud.cut = { at: cloud.requests + 2, isApplied: true };
      await regardless(save());
      cloud.cut = undefined;
    };
    await (isMade ? save() : breakOff());
    const schedules = TestBed.inject(ScheduleService);
    const beginAnew = () => {
      schedules.reset();
      schedules.setTimeContexts();
      schedules.editingSchedule!.name = name;
    };
    // Without a new beginning this corrects the schedule just saved, so Morning turns into Noon
    // and no second record may appear.
    schedules.editingSchedule!.name = name;
    if (isBegunAnew) beginAnew(); // and the name that was typed just now is never saved
    await breakOff();
    // The last attempt starts from the first step in every case, and so has to recognise what the
    // broken one has left.
    beginAnew();
    await save();
    expect(cloud.records.filter(({ kind }) => kind).map((record) => record.name)).toEqual(names);
  });

  it('corrects a new schedule that is still being saved, though the next one begins meanwhile', async () => {
    const save = saves['a new schedule'].prepare();
    const schedules = TestBed.inject(ScheduleService);
    const running = [save()];
    schedules.editingSchedule!.name = 'Noon';
    // Starts before the first save has ended, with the name already changed, so the two have to
    // end in one record.
    running.push(save());
    // Yields until the first request has gone out, so that the next schedule begins in the middle
    // of a save, not before it.
    while (!cloud.requests) await Promise.resolve();
    await schedules.bootstrapNewSchedule();
    await Promise.all(running);
    expect(cloud.records.filter(({ kind }) => kind).map((record) => record.name)).toEqual(['Noon']);
  });
});

it.each(['a new activity', 'a new scene'])('%s keeps its picture while its page still shows it', async (kind) => {
  // This test stands outside the describe block, so it needs its own setup and runs on real
  // timers.
  setUp();
  const save = saves[kind].prepare();
  const activities = TestBed.inject(ActivityManagerService);
  // Set after the preparation, which for an activity clears the setup data first.
  activities.pendingResidentialActivityIcon = 'party';
  await save();
  expect(activities.pendingResidentialActivityIcon).toBe('party');
});
