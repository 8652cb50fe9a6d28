import { inject, Injectable, signal } from '@angular/core';
import { cloudCall } from '../../cloud/cloud-call';
import { IotButton } from '../../cloud/models/iot-button';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { ResidentialActivity } from '../../cloud/models/residential-activity';
import { IotButtonApi, ResidenceApi } from '../../cloud/services';
import { alertDismissedWithConfirm } from '../../core/overlays/alerts';
import { DialogService, plainButton } from '../../core/overlays/dialog.service';
import { RepeatableCreation } from '../../core/records/repeatable-creation';
import { mapAsync } from '../../core/util/async';
import { errorText, refusal } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { copyAction, deviceToAction, toggleAction } from '../../scenes/models/actions';
import { ActivityManagerService } from '../../scenes/services/activity-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import {
  buildIotButtonAction,
  getLinkedActivityId,
  IotButtonConfigurationType as Type,
  recognizeIotButtonConfiguration,
} from '../models/iot-button';
import { IotSwitchManagerService } from './iot-switch-manager.service';

const logger = getLoggerForName('FourButtonControllerManagerService');

type ButtonConfiguration = Pick<IotButton, 'text' | 'iotButtonActions'>;

/** The activity behind a group or toggle button while its wizard runs; it is sent whole when it is created. */
const emptyActivityModel = (name = ' ') => ({
  name,
  id: null as number | null,
  devices: [] as IotSwitch[] | IotSwitch,
  scenes: [] as unknown[],
  rooms: [] as unknown[],
  icon: '',
  isButtonActivity: false,
});
export type PendingActivityModel = ReturnType<typeof emptyActivityModel>;

const choosableTypes: unknown[] = [Type.group, Type.activity, Type.toggle, Type.homeaway, Type.ifttt];

/**
 * Recognises, composes, writes and clears what the buttons of four-button controllers do. The saves take the button in
 * focus unless they are given one. A save that failed may be repeated: it goes on with the activity that the first try
 * has made.
 */
@Injectable({ providedIn: 'root' })
export class FourButtonControllerManagerService {
  private readonly session = inject(AppSessionService);
  private readonly switches = inject(IotSwitchManagerService);
  private readonly activities = inject(ActivityManagerService);
  private readonly buttonApi = inject(IotButtonApi);
  private readonly residenceApi = inject(ResidenceApi);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly translate = injectTranslate();
  private readonly dialogs = inject(DialogService);

  /** Names and descriptions are translation keys. */
  readonly buttonTypeSelection = [
    { name: 'SCENE_CONTROLLER_RUN_AN_ACTIVITY', description: '4BC_ACTIVITY_DESCRIPTION', type: Type.activity },
    { name: 'TOGGLE_ONE_LIGHT', description: '4BC_TOGGLE_LIGHT_DESCRIPTION', type: Type.toggle },
    { name: 'CONTROL_MULTIPLE_LIGHTS', description: '4BC_CONTROL_MULTIPLE_DESCRIPTION', type: Type.group },
    { name: 'TOGGLE_HOME_AWAY', description: '4BC_HOMEAWAY_DESCRIPTION', type: Type.homeaway },
    { name: 'IFTTT', description: '4BC_IFTTT_DESCRIPTION', type: Type.ifttt },
  ];

  /** The button whose configuration is being chosen. */
  chosenButtonId?: number;

  /** The buttons are being programmed as part of adding their controller. */
  isInitialEnrollment = false;

  private readonly anyButtonConfigured = signal(false);
  private readonly chosenType = signal(Type.unconfigured);
  private readonly pendingModel = signal(liveRecord(emptyActivityModel('')));
  /** The activity that is being saved for a button. */
  private attempt?: { buttonId: number; creation: RepeatableCreation<ResidentialActivity> };

  /** A button was saved while its controller was added. */
  get isAnyButtonConfigured(): boolean {
    return this.anyButtonConfigured();
  }

  set isAnyButtonConfigured(flag: boolean) {
    this.anyButtonConfigured.set(flag);
  }

  get configurationType(): Type {
    return this.chosenType();
  }

  set configurationType(type: unknown) {
    this.chosenType.set(choosableTypes.includes(type) ? (type as Type) : Type.unconfigured);
  }

  /** What was chosen for another button, or before for this one, no longer counts. */
  startChoice(buttonId: number, type = Type.unconfigured): void {
    this.chosenButtonId = buttonId;
    this.clearAllPendingResidentialActionModels();
    this.configurationType = type;
  }

  // The activity in the making

  get pendingActivityModel(): PendingActivityModel {
    return this.pendingModel();
  }

  get pendingActivityModelName(): string {
    return this.pendingActivityModel.name;
  }

  set pendingActivityModelName(name: string) {
    this.pendingActivityModel.name = name;
  }

  get pendingActivityModelId(): number | null {
    return this.pendingActivityModel.id;
  }

  set pendingActivityModelId(id: number | null) {
    this.pendingActivityModel.id = id;
  }

  setPendingActivityModelDevices(devices: IotSwitch[]): void {
    this.pendingActivityModel.devices = devices;
  }

  /** The light chosen for a button that toggles one. */
  get pendingToggleDevice(): IotSwitch | undefined {
    const { devices } = this.pendingActivityModel;
    return Array.isArray(devices) ? undefined : devices;
  }

  /** Chooses the light that a button toggles. */
  updateToggleAction(device: IotSwitch): void {
    Object.assign(this.pendingActivityModel, { devices: { ...device }, name: device.name, isButtonActivity: true });
  }

  clearPendingActivityModel(): PendingActivityModel {
    this.pendingModel.set(liveRecord(emptyActivityModel()));
    return this.pendingActivityModel;
  }

  clearAllPendingResidentialActionModels(): void {
    this.clearPendingActivityModel();
    this.activities.clearPendingActivityIotSwitchActions();
  }

  // Reading

  /** What the button in focus does. */
  getButtonConfigurationType(): Type {
    const button = this.switches.targetIotButton;
    return recognizeIotButtonConfiguration(button, this.linkedActivity(button));
  }

  /** Brings a controller with its buttons. When that fails, those that are known have to do; without any it rejects. */
  async openController(id: number): Promise<void> {
    try {
      await this.session.chooseResidenceOf(() => this.session.loadIotSwitchInfoById(id, true));
    } catch (error) {
      if (!this.loadButtonsForSwitch(id).length) throw error;
      logger.warn('openController() failed: ', error);
    }
  }

  /** By their place on the controller. */
  loadButtonsForSwitch(controllerId: number): IotButton[] {
    return this.session.iotButtons
      .filter((button) => button.iotSwitchId === controllerId)
      .sort((a, b) => a.number - b.number);
  }

  // Saving

  /** Binds the button to the activity in focus, which stays as it is. */
  saveActivityButtonConfiguration(button: IotButton): Promise<IotButton> {
    const activity = this.activities.targetActivity!;
    logger.debug('saveActivityButtonConfiguration(): ', button);
    return this.write(button, Type.activity, activity.name, activity.id);
  }

  /** Writes the chosen type when it needs no activity. */
  async saveButtonConfiguration(button = this.switches.targetIotButton!): Promise<IotButton | null> {
    const type = this.configurationType;
    if (type === Type.homeaway) return this.write(button, type, this.translate('TOGGLE_HOME_AWAY'));
    if (type === Type.ifttt) return this.write(button, type, this.translate('IFTTT_TRIGGER'));
    return null;
  }

  /** Binds the button to the pending lights; without any to those that it controls already. */
  async saveGroupConfiguration(name: string, button = this.switches.targetIotButton!): Promise<void> {
    logger.debug('saveGroupConfiguration', name);
    const chosen = this.activities.pendingActivityActions.map(deviceToAction);
    const present = this.linkedActivity(button)?.residentialActions ?? [];
    const actions = chosen.length ? chosen : present.map(copyAction);
    if (!actions.length) throw refusal(this.translate('CHOOSE_LIGHTS_TO_CONTROL'));
    this.pendingActivityModelName = name || this.defaultText(button);
    await this.saveButtonActivity(button, actions);
  }

  async saveToggleConfiguration(button = this.switches.targetIotButton!): Promise<void> {
    const light = this.pendingToggleDevice;
    if (!light) throw refusal(this.translate('CHOOSE_A_LIGHT_TO_TOGGLE'));
    await this.saveButtonActivity(button, [toggleAction(light.id)]);
  }

  async createNewResidentialActivities(residenceId: number, activity: object): Promise<ResidentialActivity> {
    logger.debug('create new activity');
    return this.session.residentialActivities.upsertFocus(
      await cloudCall(this.residenceApi.createResidentialActivities(residenceId, activity)),
    );
  }

  async showSaveConfigurationErrorDialog(error: unknown): Promise<void> {
    await this.dialogs.tell({
      header: 'CONFIGURATION_ERROR',
      subHeader: 'CONFIGURATION_ERROR_MESSAGE',
      message: { literal: errorText(error) },
      buttons: [plainButton('DIALOGS_OK')],
    });
  }

  // Clearing

  /** Nothing happens for a button that isn't known. */
  async clearIotButtonConfiguration(buttonId: number): Promise<IotButton | undefined> {
    const button = this.session.iotButtons.get(buttonId);
    return button && this.write(button, Type.unconfigured, this.defaultText(button));
  }

  /** Asks, and on a yes gives the activity that was made for the button to the person as an ordinary one. */
  async promptClearIotButtonConfigurationAlert(button = this.switches.targetIotButton): Promise<boolean> {
    logger.debug('promptClearIotButtonConfigurationAlert() ');
    const alert = await this.alerts.showConfirmClearIotButtonConfigurationAlert();
    if (!(await alertDismissedWithConfirm(alert))) return false;
    logger.debug('user has confirmed clearing iotButton configuration');
    const activity = this.linkedActivity(button);
    if (activity?.isButtonActivity) {
      await this.activities
        .patchOrCreateResidentialActivity({ ...activity })
        .catch((error) => logger.error('Error when patching activity: ', error));
    }
    return true;
  }

  // Renaming

  /** Gives an activity's new name to the first button of each controller that runs it. */
  async updateIotButtonActivityName(activityId: number, text: string): Promise<void> {
    const renamed = this.session.iotSwitches.values().flatMap((controller) => {
      const buttons = (controller.iotButtons ?? []).map((button) => this.session.iotButtons.get(button.id) ?? button);
      const button = buttons.find((candidate) => getLinkedActivityId(candidate) === activityId);
      if (!button) return [];
      controller.iotButtons = buttons.map((other) => (other === button ? { ...button, text } : other));
      return [{ id: button.id, text }];
    });
    if (renamed.length) await this.updateManyButtons(renamed);
  }

  /** Sends the names alone, so that a configuration made meanwhile stays. */
  updateManyButtons(buttons: readonly Pick<IotButton, 'id' | 'text'>[]): Promise<IotButton[]> {
    logger.debug('updateManyButtons(): ', buttons);
    return mapAsync(buttons, async ({ id, text }) => {
      const reply = await cloudCall(this.buttonApi.patchAttributes(id, { text }), 30000);
      return this.session.iotButtons.get(id) ?? reply;
    });
  }

  private linkedActivity(button: IotButton | undefined): ResidentialActivity | undefined {
    return this.session.residentialActivities.get(getLinkedActivityId(button));
  }

  private defaultText({ number }: IotButton): string {
    return `${this.translate('BUTTON')} ${number}`;
  }

  private write(button: IotButton, type: Type, text: string, activityId?: number): Promise<IotButton> {
    const configuration: ButtonConfiguration = { text, iotButtonActions: [buildIotButtonAction(type, activityId)] };
    return this.switches.updateByIdIotButtons(button.iotSwitchId, button.id, configuration);
  }

  /** Makes an activity of the button's own with these actions, and binds the button to it last. */
  private async saveButtonActivity(button: IotButton, actions: ResidentialAction[]): Promise<void> {
    if (this.attempt?.buttonId !== button.id) {
      this.attempt = { buttonId: button.id, creation: new RepeatableCreation(this.session.residentialActivities) };
    }
    const home = (this.session.preferredResidenceId ?? this.session.residenceId)!;
    const activity = { ...this.pendingActivityModel };
    const { name } = activity;
    const { id } = await this.attempt.creation.save(name, {
      create: () => this.createNewResidentialActivities(home, activity),
      update: (activityId) => this.activities.patchResidentialActivity(activityId, { name }),
      list: () => cloudCall(this.residenceApi.getResidentialActivities(home, { include: ['residentialActions'] })),
    });
    await this.activities.patchResidentialActivity(id, { isButtonActivity: true });
    await this.activities.replaceActivityActions(id, actions);
    const stored = await this.write(button, Type.group, name, id);
    await cloudCall(this.buttonApi.patchAttributes(button.id, { ...stored }));
    this.attempt = undefined;
    this.clearAllPendingResidentialActionModels();
  }
}
