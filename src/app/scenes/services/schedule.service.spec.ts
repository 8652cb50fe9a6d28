/*
 * Checks what `ScheduleService` sends and what its tables show, with faked cloud apis around real
 * tables. Patches and loads are logged in `sent` in the order they leave; `answers`, when a test
 * sets it, takes the place of the immediate replies to patches and lets the test delay, refuse or
 * fail them. `edit` puts a row in the table and opens it, and later patches are measured against
 * that opened state. The last test stands apart: it uses the real session over a testing HTTP
 * backend.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { AlertController, NavController } from '@ionic/angular';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { of, Subject } from 'rxjs';
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { ChangeQueue } from '../../cloud/change-queue';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { ResidentialSchedule } from '../../cloud/models/residential-schedule';
import { ResidenceApi, ResidentialActionApi, ResidentialScheduleApi } from '../../cloud/services';
import { regardless } from '../../core/util/async';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { AppSessionService } from '../../session/app-session.service';
import { toEnglish } from '../../ui/language/english.testing';
import { clockTime, ScheduleTimeType } from '../models/schedule-time';
import { describeWeekdays } from '../models/weekdays';
import { AutomationDialogsService } from './automation-dialogs.service';
import { ScheduleService } from './schedule.service';

const schedule = (fields: Partial<ResidentialSchedule> = {}) =>
  ({
    id: 1,
    name: 'Morning',
    timeType: 'ABSOLUTE',
    hour: 2,
    minute: 30,
    endTime: null,
    ...fields,
  }) as ResidentialSchedule;

describe('ScheduleService', () => {
  let schedules: ScheduleService;
  let sent: any[];
  let answers: Subject<object> | undefined;
  const session = {
    residenceId: 1,
    residentialSchedules: new PivotMap<ResidentialSchedule>(),
    residentialRooms: new PivotMap(),
    residentialActions: new PivotMap<ResidentialAction>(),
    iotSwitches: new PivotMap<IotSwitch>(),
    loadResidentialSchedules: async () => sent.push('load'),
  };

  beforeEach(() => {
    sent = [];
    answers = undefined;
    session.residenceId = 1;
    session.residentialSchedules.clear();
    session.iotSwitches.clear();
    const take = (record: object) => {
      // A snapshot, since a later change of the same object would otherwise rewrite the log. The
      // `id` in it comes from the first argument of the api call; the patch itself need not hold
      // it.
      sent.push(structuredClone(record));
      return answers ?? of(record);
    };
    const fakes: [unknown, object][] = [
      [AppSessionService, session],
      [
        ResidentialScheduleApi,
        {
          patchAttributes: (id: number, changes: object) => take({ id, ...changes }),
          // Enough for the new schedules here: their `addingDeviceContexts` is empty, so
          // `replaceActions` takes its path for no actions and needs no other method.
          deleteResidentialActions: () => of({}),
        },
      ],
      [ResidentialActionApi, { patchAttributes: (id: number, action: object) => take({ id, ...action }) }],
      [
        ResidenceApi,
        { createResidentialSchedules: (madeIn: number, record: object) => of({ ...record, id: 7, madeIn }) },
      ],
      [AlertController, {}],
      [NavController, {}],
      [TranslateService, {}],
      [
        AutomationDialogsService,
        fake<AutomationDialogsService>({ watchSave: (save) => regardless(save.then(() => undefined)) }),
      ],
    ];
    TestBed.configureTestingModule({ providers: fakes.map(([provide, useValue]) => ({ provide, useValue })) });
    TestBed.inject(ChangeQueue).guard('ResidentialSchedule', session.residentialSchedules);
    schedules = TestBed.inject(ScheduleService);
  });

  const edit = (fields?: Partial<ResidentialSchedule>) => {
    // The schedule must be set first: `setTimeContexts` reads it, or makes a template if there is
    // none, and keeps the opened state. Without that state, unchanged members would count as
    // edited too.
    schedules.editingSchedule = session.residentialSchedules.upsert(schedule(fields));
    schedules.setTimeContexts();
  };

  it.each([
    ['a clock time', {}],
    ['an offset', { timeType: 'SUNSET', hour: 7, minute: -30 }],
    ['an end', { endTime: { timeType: 'SUNRISE', hour: 0, minute: 15 } }],
    ['an end that was switched on again', { endTime: { timeType: 'ABSOLUTE', hour: 22, minute: 0, disabled: false } }],
    ['an end that is switched off', { endTime: { timeType: 'ABSOLUTE', hour: 22, minute: 0, disabled: true } }],
  ])('sends the new name alone for a schedule with %s, also when the former name comes back', async (_, fields) => {
    edit(fields);
    // The second round works because a save writes its edits into the opened state: `Morning` is
    // then compared with `New`. Compared with the very first state it would be no change and be
    // left out.
    for (const name of ['New', 'Morning']) {
      schedules.editingSchedule!.name = name;
      await schedules.updateSchedule();
    }
    expect(sent).toEqual([
      { id: 1, name: 'New' },
      { id: 1, name: 'Morning' },
    ]);
  });

  it('sends a new start as a whole, and nothing that somebody else may have changed', async () => {
    edit({ dayOfWeek: Array(7).fill(false) });
    schedules.startTimeContext!.time = clockTime(8, 30).getTime();
    await schedules.updateSchedule();
    // Only the hour differs, 8 instead of 2, but the three members of a start go together, so the
    // unchanged 30 and `ABSOLUTE` are sent too. The unchanged days stay out.
    expect(sent).toEqual([{ id: 1, timeType: 'ABSOLUTE', hour: 8, minute: 30 }]);
  });

  it('leaves the next schedule alone when the save of the former one ends late', async () => {
    const compose = async (name: string) => {
      schedules.clearScheduleRoomStructure();
      await schedules.bootstrapNewSchedule();
      schedules.editingSchedule!.name = name;
      schedules.createScheduleRoomStructure([{ id: 3 } as IotSwitch]);
    };
    await compose('First');
    const save = schedules.updateSchedule();
    // The second schedule is composed while the first save is still running. Its one device, 3,
    // must still be in the groups after that save ends.
    await compose('Second');
    await save;
    expect(schedules.getFlattenedDeviceContexts()).toHaveLength(1);
  });

  it('saves what was there when it was asked to, though the page goes', async () => {
    const action = {
      id: 5,
      targetModelName: 'ResidentialRoom',
      targetModelId: 3,
      targetProperty: 'power',
      targetValue: 'ON',
    };
    edit({ residentialActions: [action] });
    const save = schedules.updateSchedule();
    // `updateSchedule` has copied the schedule before it first waits, so clearing the editing
    // state here takes nothing from it. A call after the reset finds no schedule and gives
    // undefined.
    schedules.reset();
    expect((await save)?.id).toBe(1);
    expect(sent[1]).toEqual(action);
    expect(await schedules.updateSchedule()).toBeUndefined();
  });

  it('keeps the ticked days apart from the row until they are saved, also over a reload', async () => {
    const dayOfWeek = Array(7).fill(false);
    edit({ dayOfWeek });
    // The second argument is the state before the click: false at index 6 ticks that day. The
    // edited copy gets a new list, so the row keeps its own.
    schedules.selectWeekday(6, false);
    expect(session.residentialSchedules.get(1)!.dayOfWeek[6]).toBe(false);
    // Acts as a reload that brings somebody's `disabled: true`. It reaches the row, not the edited
    // copy, and so isn't in the patch.
    session.residentialSchedules.upsert(schedule({ dayOfWeek, disabled: true }));
    await schedules.updateSchedule();
    expect(sent).toEqual([{ id: 1, dayOfWeek: [...dayOfWeek.slice(1), true] }]);
  });

  it.each([
    ['lists a new schedule without another load', 1, [{ id: 7, name: 'Morning' }]],
    ['makes a new schedule in its own home, though another one is chosen meanwhile', 2, []],
  ])('%s', async (_, chosenMeanwhile, listed) => {
    schedules.editingSchedule = schedule({ id: undefined, residenceId: 1 });
    schedules.setTimeContexts();
    const save = schedules.updateSchedule();
    // The save took home 1 from the schedule itself. Choosing residence 2 now doesn't move the
    // creation, but it keeps the result out of the table, which is that of the chosen residence.
    session.residenceId = chosenMeanwhile;
    expect(await save).toMatchObject({ madeIn: 1 });
    expect(schedules.sortedSchedules).toMatchObject(listed);
  });

  it('takes days that are no list for none', () => {
    edit({ dayOfWeek: null as never });
    expect(describeWeekdays(schedules.editingSchedule!.dayOfWeek, toEnglish)).toBe('No Active Days');
    schedules.selectWeekday(1, false);
    expect(describeWeekdays(schedules.editingSchedule!.dayOfWeek, toEnglish)).toBe('M');
  });

  it('gives a save up after 30 s, and loads go on', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    edit();
    // This subject never emits, so awaiting either call before the clock is moved would hang. The
    // load stands behind the save in the same queue.
    answers = new Subject();
    void schedules.updateSchedule();
    void schedules.loadSchedules();
    await vi.advanceTimersByTimeAsync(30_000);
    expect(sent.at(-1)).toBe('load');
  });

  it('loads the schedules only after a running save', async () => {
    edit({ residentialActions: [{ id: 5, targetModelName: 'IotSwitch', targetModelId: 3 } as ResidentialAction] });
    await Promise.all([schedules.updateSchedule(), schedules.loadSchedules()]);
    expect(sent).toEqual([expect.objectContaining({ id: 1 }), expect.objectContaining({ id: 5 }), 'load']);
  });

  it('takes a refusal in the place of a record for a failure', async () => {
    edit();
    answers = new Subject();
    const save = schedules.updateSchedule();
    // A subject doesn't replay: a reply sent before the queue has started the request would be
    // missed. One turn of the timer lets the request subscribe.
    await new Promise((resolve) => setTimeout(resolve));
    answers.next({ message: 'no' });
    expect(await save).toBeUndefined();
  });

  it('offers the former end time again, and the present time after any other end', () => {
    edit({ endTime: { timeType: ScheduleTimeType.absolute, hour: 22, minute: 5 } });
    // Remembers 22:05, as the end is a clock time, and switching on again offers it. The second
    // call below finds no end and forgets it, so the present time is offered.
    schedules.syncDefaultSetDate();
    schedules.hasEndTime = false;
    expect([schedules.editingSchedule!.endTime, schedules.endTimeContext]).toEqual([null, undefined]);
    schedules.hasEndTime = true;
    expect(schedules.endTimeContext!.toScheduleTime()).toEqual({ timeType: 'ABSOLUTE', hour: 22, minute: 5 });
    edit({ endTime: null });
    schedules.syncDefaultSetDate();
    schedules.hasEndTime = true;
    expect(schedules.editingSchedule!.endTime!.hour).toBe(new Date().getHours());
  });

  it('writes the order on screen; a second drop ends the writing of the first', async () => {
    session.residentialSchedules.upsertMany([2, 3, 1].map((id) => schedule({ id, position: id })));
    const drop = (from: number, to: number) => {
      // The inner `splice` runs first, so `to` counts in the list without the moved row: from 0 to
      // 2 turns 1, 2, 3 into 2, 3, 1.
      const complete = (list: unknown[]) => (list.splice(to, 0, ...list.splice(from, 1)), list);
      return schedules.reorder({ detail: { complete } });
    };
    const names = () => schedules.sortedSchedules.map(({ id }) => id).join('');
    await drop(1, 1);
    expect(sent).toEqual([]);
    const first = drop(0, 2);
    expect(names()).toBe('231');
    await Promise.all([first, drop(2, 0)]);
    expect(names()).toBe('123');
    expect(sent.slice(-3).map(({ id, position }) => `${id}:${position}`)).toEqual(['1:0', '2:1', '3:2']);
    // Two full writings would be six patches. The first one stops at its next row once the second
    // drop is the latest.
    expect(sent.length).toBeLessThan(6);
  });

  it('shows the order that the cloud has after one that it refused', async () => {
    session.residentialSchedules.upsertMany([1, 2].map((id) => schedule({ id, position: id })));
    answers = new Subject();
    // A subject that has failed passes its error to whoever subscribes later, so each patch is
    // refused.
    answers.error(new Error('no'));
    await schedules.reorder({ detail: { complete: (list) => list.reverse() } });
    expect(schedules.sortedSchedules.map(({ id }) => id)).toEqual([1, 2]);
    expect(sent.at(-1)).toBe('load');
  });

  it('groups copies of the devices by room, ticked as the schedule sets them', () => {
    // A name that plain objects inherit: groups kept in an object instead of a `Map` would find a
    // member there.
    session.residentialRooms.upsert({ id: 4, name: 'constructor' });
    const devices = session.iotSwitches.upsertMany([
      { id: 1, power: 'ON', residentialRoomId: 4 },
      { id: 2, power: 'OFF' },
    ] as IotSwitch[]);
    // Room and device share the number 1. The room's action comes first and must not be taken for
    // the device's, which turns it off at brightness 20.
    const targets = { targetModelId: 1, targetProperty: 'properties', targetValue: '{"power":"OFF","brightness":20}' };
    edit({
      residentialActions: [
        { ...targets, targetModelName: 'ResidentialRoom', targetValue: 'ON' },
        { ...targets, targetModelName: 'IotSwitch' },
      ],
    });
    schedules.selectedIds = [1];
    schedules.createScheduleRoomStructure(devices);
    const shown = [...schedules.roomStructure].map(([room, [choice]]) => [
      room,
      choice.isSelected,
      choice.isOn,
      choice.brightness,
    ]);
    // Device 2 isn't in `selectedIds`, so it is offered as on at 100 although its power is `OFF`.
    expect(shown).toEqual([
      ['constructor', true, false, 20],
      ['availableDevices', false, true, 100],
    ]);
    expect(session.iotSwitches.get(1)!.power).toBe('ON');
  });
});

it('keeps the devices that were just chosen when an older reply tells of the former ones', async () => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting(), provideTranslateService()],
  });
  const http = TestBed.inject(HttpTestingController);
  const { residentialSchedules: table } = TestBed.inject(AppSessionService);
  const [porch, hall] = [2, 3].map((targetModelId) => ({ id: targetModelId, targetModelId }) as ResidentialAction);
  table.upsertMany([schedule(), schedule({ id: 2 })]);
  await TestBed.inject(ScheduleService).setSortedSchedules();
  // The loads have started but have no replies yet, as `setSortedSchedules` doesn't wait for them.
  // This newer choice has to outlast the reply for schedule 1.
  table.upsertByKey(1, { residentialActions: [hall] });
  for (const id of [1, 2]) http.expectOne(({ url }) => url.includes(`/ResidentialSchedules/${id}/`)).flush([porch]);
  // Schedule 1 is answered first, so once 2 shows its reply, the older one for 1 has had its turn.
  // Without this wait the last check could pass before any reply was handled.
  await vi.waitFor(() => expect(table.get(2)!.residentialActions).toEqual([porch]));
  expect(table.get(1)!.residentialActions).toEqual([hall]);
});
