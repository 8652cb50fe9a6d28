/*
 * Checks how `ActivityManagerService` gathers devices, sets their state, and recreates, lists and
 * deletes activities. The real service runs in Angular's TestBed against fakes for the session,
 * the cloud and the storage. The table and two mocks are shared by all cases, so they are cleared
 * before each one, and a new service is then built on them.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { ResidentialActivity } from '../../cloud/models/residential-activity';
import { ResidenceApi, ResidentialActivityApi } from '../../cloud/services';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { SerializationTransportContext } from '../../core/util/serialization';
import { IotSwitchModelType } from '../../devices/models/device-models';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { ActivityManagerService } from './activity-manager.service';
import { AutomationDialogsService } from './automation-dialogs.service';

/**
 * The cast lets a few fields pass for a whole device. Fields not given, such as `power`, are
 * undefined.
 */
const device = (id: number, fields: Partial<IotSwitch> = {}) => ({ id, maxLevel: 90, ...fields }) as IotSwitch;

describe('ActivityManagerService', () => {
  let activities: ActivityManagerService;
  // The fake session hands this same table to the service, so a case can fill it and inspect it
  // directly.
  const table = new PivotMap<ResidentialActivity>();
  const patchAttributes = vi.fn();
  // Answers with the attributes it was sent plus id 8, as if the cloud had stored them.
  const createResidentialActivities = vi.fn((_: number, activity: object) => of({ ...activity, id: 8 }));

  beforeEach(() => {
    // Forgets the recorded calls but keeps the implementation given above, so creating still
    // answers.
    vi.clearAllMocks();
    table.clear();
    const transport = { getItem: async () => null, setItem: async () => null, remove: async () => null };
    const api = { patchAttributes, deleteResidentialActions: () => of(null) };
    const session = { residenceId: 1, residentialActivities: table, residentialActions: new PivotMap() };
    // `isDimmer` is the real method, taken from the prototype, so the fan case below tests the
    // actual distinction by model.
    const fakes: [unknown, object][] = [
      [AppSessionService, session],
      [ResidentialActivityApi, api],
      [ResidenceApi, { createResidentialActivities, destroyByIdResidentialActivities: () => of(null) }],
      [
        IotSwitchManagerService,
        fake<IotSwitchManagerService>({ isDimmer: IotSwitchManagerService.prototype.isDimmer }),
      ],
      [
        NativeStorageService,
        fake<NativeStorageService>({ serializationContext: new SerializationTransportContext(transport) }),
      ],
      [AutomationDialogsService, {}],
    ];
    TestBed.configureTestingModule({ providers: fakes.map(([provide, useValue]) => ({ provide, useValue })) });
    activities = TestBed.inject(ActivityManagerService);
  });

  it('keeps the devices in the order in which they were ticked', async () => {
    // Sets the tick before reporting it, as the service reads the map to decide between adding and
    // removing.
    const tick = (id: number, isTicked: boolean) => {
      activities.iotSwitchSelectionMap.set(id, isTicked);
      return activities.onPendingActivitySelectionChange(id, device(id));
    };
    // The second 1 is already listed and changes nothing, which leaves 3, 1, 2. Unticking 3 then
    // leaves 1 and 2.
    for (const id of [3, 1, 2, 1]) await tick(id, true);
    expect(await tick(3, false)).toBe(2);
    expect(activities.mPendingResidentialActivityDevices.map(({ id }) => id)).toEqual([1, 2]);
  });

  it.each([
    ['a dimmer at level 0 to its maximum', { canSetLevel: true, brightness: 0 }, 90],
    ['a fan without touching its speed', { canSetLevel: true, model: IotSwitchModelType.FAN_4SPEED, brightness: 0 }, 0],
  ])('switches %s', async (_, fields, level) => {
    // The missing `power` toggles to ON. Level 0 is raised to `maxLevel`, here 90, for a dimmer
    // only, so the fan stays at 0.
    const { power, brightness } = await activities.iotSwitchActionToggle(device(1, fields));
    expect([power, brightness]).toEqual(['ON', level]);
  });

  it('chooses a device by its level, but not by level 0', async () => {
    const chosen = async (level: number) => {
      // A new lamp for each level, always starting at 50 and using the level as its id.
      const lamp = device(level, { brightness: 50 });
      await activities.iotSwitchActionUpdateBrightness(lamp, level);
      return [lamp.brightness, activities.pendingActivityActions.length];
    };
    // Level 0 is stored but chooses nothing, 50 equals the present level and so is no change, and
    // 70 differs and adds the first device.
    expect([await chosen(0), await chosen(50), await chosen(70)]).toEqual([
      [0, 0],
      [50, 0],
      [70, 1],
    ]);
  });

  it('creates an activity anew only when the cloud has lost it, and leaves the given record alone', async () => {
    const activity = table.upsert({ id: 7, name: 'Lamp', isButtonActivity: true });
    // A plain string carries no status 404, so the service must pass the error on and create
    // nothing.
    patchAttributes.mockReturnValue(throwError(() => 'Server error'));
    await expect(activities.patchOrCreateResidentialActivity(activity)).rejects.toBe('Server error');
    patchAttributes.mockReturnValue(throwError(() => ({ statusCode: 404 })));
    await activities.patchOrCreateResidentialActivity(activity);
    // A single call shows that only the 404 led to a creation. The former id is left out, and the
    // 1 is the residence of the fake session.
    expect(createResidentialActivities.mock.calls).toEqual([[1, { name: 'Lamp', isButtonActivity: false }]]);
    // The service changes a copy, so the record in the table is still a button's activity.
    expect(activity).toMatchObject({ id: 7, isButtonActivity: true });
  });

  it('lists what people made, and moves the focus off a deleted activity', async () => {
    table.upsertMany([
      { id: 1, name: 'B', position: 2 },
      { id: 2, name: 'A', position: 1, residenceId: 1 },
      { id: 3, name: 'button', isButtonActivity: true },
    ]);
    // The button's activity is filtered out, and positions 1 and 2 put A before B although B was
    // inserted first.
    expect(activities.sortedNonButtonActivities.map(({ name }) => name)).toEqual(['A', 'B']);
    // The focus is put on the activity about to be deleted, since the next step has to move it.
    activities.targetActivity = table.get(1);
    await activities.deleteResidentialActivityById(1);
    expect([table.has(1), activities.targetActivityId]).toEqual([false, 2]);
  });
});
