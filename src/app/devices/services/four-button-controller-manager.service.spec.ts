/*
 * Tests the manager on real PivotMap tables, with spies where it would write to the cloud. A test
 * fills the tables, calls the manager and then reads the spies: patchButton receives bare
 * attribute changes such as a new name, writeButton whole configurations, and makeOrdinary an
 * activity that is handed over. Tables and spies are created once and shared by the tests, so they
 * are emptied before each one.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { IotButton } from '../../cloud/models/iot-button';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { ResidentialActivity } from '../../cloud/models/residential-activity';
import { IotButtonApi, ResidenceApi } from '../../cloud/services';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { ActivityManagerService } from '../../scenes/services/activity-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { buildIotButtonAction, IotButtonConfigurationType as Type } from '../models/iot-button';
import { FourButtonControllerManagerService } from './four-button-controller-manager.service';
import { IotSwitchManagerService } from './iot-switch-manager.service';

/**
 * The id serves as the button's number too, and the controller is 9 throughout. An activity id of
 * 0 finds nothing in the activity table, which makes the button one without a linked activity.
 */
const button = (id: number, activityId: number, text = 'Old'): IotButton => ({
  id,
  iotSwitchId: 9,
  number: id,
  text,
  iotButtonActions: [buildIotButtonAction(Type.activity, activityId)],
});

describe('FourButtonControllerManagerService', () => {
  let manager: FourButtonControllerManagerService;
  // The role with which the faked dialog closes. It is read only on dismissal, so a test can set
  // it after the setup has run.
  let answer: string;
  const patchButton = vi.fn((id: number, changes: object) => of({ id, ...changes }));
  const writeButton = vi.fn(async (_controllerId: number, id: number, changes: object) => ({ id, ...changes }));
  const makeOrdinary = vi.fn(async () => undefined);
  const session = {
    iotSwitches: new PivotMap<IotSwitch>(),
    iotButtons: new PivotMap<IotButton>(),
    residentialActivities: new PivotMap<ResidentialActivity>(),
  };

  beforeEach(() => {
    // Forgets the recorded calls but keeps the implementations given to vi.fn.
    vi.clearAllMocks();
    Object.values(session).forEach((table) => table.clear());
    const showConfirmClearIotButtonConfigurationAlert = async () => ({ onDidDismiss: async () => ({ role: answer }) });
    // Empty objects are enough for services that must be injectable but are not called in these
    // tests. The empty pendingActivityActions means that no lights have been chosen.
    const fakes: [unknown, object][] = [
      [AppSessionService, session],
      [IotSwitchManagerService, { updateByIdIotButtons: writeButton }],
      [ActivityManagerService, { patchOrCreateResidentialActivity: makeOrdinary, pendingActivityActions: [] }],
      [IotButtonApi, { patchAttributes: patchButton }],
      [ResidenceApi, {}],
      [AlertController, {}],
      [AlertDialogManagerService, { showConfirmClearIotButtonConfigurationAlert }],
      [TranslateService, fake<TranslateService>({ instant: (key: string) => key })],
    ];
    TestBed.configureTestingModule({ providers: fakes.map(([provide, useValue]) => ({ provide, useValue })) });
    manager = TestBed.inject(FourButtonControllerManagerService);
  });

  it('renames the first linked button of each controller, as the buttons are now', async () => {
    // The controller's own copies bind all three buttons to activity 70, but the button table,
    // filled next, has button 1 on activity 80. The table wins, so button 2 is the first one
    // linked to 70. Button 3 is linked as well and keeps 'Old', because one button per controller
    // is renamed.
    session.iotSwitches.upsert({ id: 9, iotButtons: [button(1, 70), button(2, 70), button(3, 70)] } as IotSwitch);
    session.iotButtons.upsert(button(1, 80, 'Bound anew'));
    await manager.updateIotButtonActivityName(70, 'New');
    expect(patchButton.mock.calls).toEqual([[2, { text: 'New' }]]);
    expect(session.iotSwitches.get(9)!.iotButtons!.map(({ text }) => text)).toEqual(['Bound anew', 'New', 'Old']);
  });

  // The returned value follows the role alone, while the activity is handed over only when both
  // conditions hold. In the last row the person confirms, yet nothing is patched, because the
  // activity is an ordinary one already.
  it.each([
    ['confirm', true, 1],
    ['cancel', true, 0],
    ['confirm', false, 0],
  ])('asked to clear: %s; a button activity: %s', async (role, isButtonActivity, calls) => {
    answer = role;
    session.residentialActivities.upsert({ id: 70, name: 'Lamp', isButtonActivity });
    expect(await manager.promptClearIotButtonConfigurationAlert(button(1, 70))).toBe(role === 'confirm');
    expect(makeOrdinary).toHaveBeenCalledTimes(calls);
  });

  it('clears a button under its own number, and an unknown one not at all', async () => {
    session.iotButtons.upsert(button(3, 70));
    await manager.clearIotButtonConfiguration(3);
    // Button 4 is not in the table, so this resolves without a write, and the single call expected
    // below belongs to button 3.
    await manager.clearIotButtonConfiguration(4);
    const cleared = { text: 'BUTTON 3', iotButtonActions: [buildIotButtonAction(Type.unconfigured)] };
    expect(writeButton.mock.calls).toEqual([[9, 3, cleared]]);
  });

  // No lights are pending and activity 0 does not exist, so there are neither new nor present
  // actions to bind, and the refusal comes before anything is sent.
  it('refuses a group without lights', () =>
    expect(manager.saveGroupConfiguration('Reading', button(1, 0))).rejects.toThrow('CHOOSE_LIGHTS_TO_CONTROL'));

  // Only types that need no activity are written here. A group is a valid choice but is saved by
  // another method, so null comes back and the text is undefined. An unknown value falls back to
  // unconfigured and ends the same way.
  it.each([
    [Type.homeaway, Type.homeaway, 'TOGGLE_HOME_AWAY'],
    [Type.ifttt, Type.ifttt, 'IFTTT_TRIGGER'],
    [Type.group, Type.group, undefined],
    ['nonsense', Type.unconfigured, undefined],
  ])('type %s', async (chosen, type, text) => {
    manager.configurationType = chosen;
    expect(manager.configurationType).toBe(type);
    expect((await manager.saveButtonConfiguration(button(1, 0)))?.text).toBe(text);
  });
});
