/*
 * Keeps the choice of a room for one device in two signals, a room id and a default name; a valid
 * value in one clears the other. An initialize method comes first: it resets the choice, loads the
 * rooms and preselects one. commitCurrentSelectionState then makes the room if just a name is
 * chosen and puts the device there. Rooms can also be made from a typed name, which is checked
 * before the request and answered with a dialog on failure. The service is provided in root, so
 * its users share this state and a choice stays until it is replaced or reset.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import type { ResidentialRoom } from '../../cloud/models/residential-room';
import { getLoggerForName } from '../../core/util/logging';
import { isPopulatedString } from '../../core/util/values';
import { isPositiveInteger } from '../../devices/models/on-off-state';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import { isNameTaken, NameVerificationResult, NameVerificationResultType } from '../models/name-verification';
import { getAvailableRoomPresets } from '../models/rooms';
import { RoomManagerService } from './room-manager.service';

const logger = getLoggerForName('IotSwitchRoomAssignmentUtilityService');

/**
 * Any number that isn't a positive integer would count as no choice, as does the 0 that the signal
 * starts with.
 */
const NO_ROOM = -1;

/** The choice of one device's room, among the home's rooms and the default names that it doesn't use yet. */
@Injectable({ providedIn: 'root' })
export class IotSwitchRoomAssignmentUtilityService {
  private readonly session = inject(AppSessionService);
  private readonly translate = injectTranslate();
  private readonly roomManager = inject(RoomManagerService);
  private readonly alerts = inject(AlertDialogManagerService);

  private readonly deviceId = signal<number | undefined>(undefined);
  private readonly roomId = signal(0);
  private readonly preset = signal('');
  /**
   * The names of the present rooms go in, so a default name drops out once a room bears it, and a
   * choice of that name is then no longer valid.
   */
  private readonly presets = computed(() =>
    getAvailableRoomPresets(
      this.rooms.map(({ name }) => name),
      this.translate,
    ),
  );

  get iotSwitchId(): number | undefined {
    return this.deviceId();
  }

  get iotSwitch(): IotSwitch | undefined {
    return this.session.iotSwitches.get(this.iotSwitchId);
  }

  get iotSwitchDisplayName(): string {
    // With || an empty name falls through as well: a device with the name '' is shown by its
    // model, and one without a model by the translated words.
    return this.iotSwitch?.name || this.iotSwitch?.model || this.translate('YOUR_PRODUCT');
  }

  get rooms(): ResidentialRoom[] {
    return this.roomManager.getRooms();
  }

  get roomPresets(): string[] {
    return this.presets();
  }

  // The choice: a room or a default name, never both

  get targetRoomId(): number {
    return this.roomId();
  }

  set targetRoomId(id: number) {
    this.roomId.set(id);
    // Only a valid id clears the name. With 'Kitchen' chosen, setting 12 leaves room 12 alone as
    // the choice, while setting -1 keeps 'Kitchen'.
    if (this.hasValidRoomIdSelected) this.resetRoomPresetSelection();
  }

  get targetRoomPreset(): string {
    return this.preset();
  }

  set targetRoomPreset(name: string) {
    this.preset.set(name);
    // A name outside roomPresets is stored but leaves the room id standing, so read the choice
    // through the hasValid getters and not from the raw values.
    if (this.hasValidRoomPresetSelected) this.resetRoomIdSelection();
  }

  get hasValidRoomIdSelected(): boolean {
    // Tests the form of the id and doesn't look it up among the rooms; commitCurrentSelectionState
    // loads the room before using it.
    return isPositiveInteger(this.targetRoomId);
  }

  get hasValidRoomPresetSelected(): boolean {
    return this.roomPresets.includes(this.targetRoomPreset);
  }

  get hasValidRoomSelection(): boolean {
    return this.hasValidRoomIdSelected || this.hasValidRoomPresetSelected;
  }

  resetRoomIdSelection(): void {
    // Writes the signal directly, past the setter, so that clearing one half of the choice has no
    // effect on the other.
    this.roomId.set(NO_ROOM);
  }

  resetRoomPresetSelection(): void {
    this.preset.set('');
  }

  resetSelection(): void {
    this.resetRoomIdSelection();
    this.resetRoomPresetSelection();
  }

  async initializeForTargetIotSwitch(deviceId: number): Promise<void> {
    this.deviceId.set(deviceId);
    // Has to happen before the loading: loadRoomsAndPreselect takes a valid choice for one made
    // meanwhile, so a leftover from the former device would win over this device's own room.
    this.resetSelection();
    // Awaited because the next line reads the device's room from the session. An id of 0 or less
    // loads no device.
    if (deviceId > 0) await this.session.chooseResidenceOf(() => this.session.loadIotSwitchInfoById(deviceId, true));
    await this.loadRoomsAndPreselect(this.iotSwitch?.residentialRoomId ?? NO_ROOM);
  }

  async initializeForTargetRoom(roomId: number): Promise<void> {
    // The device isn't touched: iotSwitchId stays what the last initializeForTargetIotSwitch made
    // it.
    this.resetSelection();
    await this.loadRoomsAndPreselect(roomId);
  }

  async reloadRoomData(): Promise<void> {
    await this.session.loadResidentialRooms();
  }

  /** Puts the device into the chosen room, which is made first when only its name was chosen. */
  async commitCurrentSelectionState(): Promise<IotSwitch> {
    // Rejects before anything is sent when neither half of the choice is valid.
    if (!this.hasValidRoomSelection) throw new Error('invalid_state');
    if (!this.hasValidRoomIdSelected) {
      // Chosen from now on: when the next step fails, another try must not make a second room.
      this.targetRoomId = (await this.roomManager.createNewRoom({ name: this.targetRoomPreset })).id;
    }
    // Somebody may have deleted the room.
    await this.roomManager.loadResidentialRoomById(this.targetRoomId);
    // The ! checks nothing at run time. The device must have been set by
    // initializeForTargetIotSwitch before.
    return this.roomManager.addDeviceToRoom(this.targetRoomId, this.iotSwitchId!);
  }

  // Rooms by name

  /** A room may share its name neither with another room nor with a device. */
  verifyRoomName(name: string): NameVerificationResult {
    if (!isPopulatedString(name)) {
      logger.warn('given name is malformed or empty!');
      return { type: NameVerificationResultType.ERR_BLANK_NAME };
    }
    if (isNameTaken(name, this.session.residentialRooms.values())) {
      logger.warn('room with given name already exists!');
      return { type: NameVerificationResultType.ERR_DUPLICATE_NAME };
    }
    // Gives the same type as a duplicate room, so callers can't tell the two apart; the log can.
    if (isNameTaken(name, this.session.iotSwitches.values())) {
      logger.warn('device with given name already exists!');
      return { type: NameVerificationResultType.ERR_DUPLICATE_NAME };
    }
    return { type: NameVerificationResultType.SUCCESS, success: true };
  }

  /** Never rejects. */
  async attemptRoomCreationByName(name: string): Promise<NameVerificationResult> {
    const check = this.verifyRoomName(name);
    // A name that fails the check is answered at once, without a request.
    if (!check.success) return check;
    try {
      // Keeps the type and success of the check and adds the room, whose presence is what
      // createRoomByNameWithErrorHandling tests.
      return { ...check, room: await this.roomManager.createNewRoom({ name }) };
    } catch (error) {
      logger.warn('failed to create room by name! -> ', error);
      return { type: NameVerificationResultType.ERR_API_FAILURE, error };
    }
  }

  /** The new room becomes the choice. */
  async createRoomByNameWithErrorHandling(name: string): Promise<NameVerificationResult> {
    const result = await this.attemptRoomCreationByName(name);
    // The setter also clears a chosen default name. After a failure the choice stays as it was, so
    // the person can try again.
    if (result.room) this.targetRoomId = result.room.id;
    else await this.showRoomCreationErrorDialogForResult(result);
    return result;
  }

  createRoomFromSelectedPresetWithErrorHandling(): Promise<NameVerificationResult> {
    return this.createRoomByNameWithErrorHandling(this.targetRoomPreset);
  }

  async verifyPresetSelectionIfNecessary(): Promise<boolean> {
    // True means that nothing stands in the way, not that a room is chosen: it is also the answer
    // when neither an id nor a name is selected.
    if (!this.hasValidRoomPresetSelected) return true;
    return !!(await this.createRoomFromSelectedPresetWithErrorHandling()).success;
  }

  /** Null when the person changed their mind. */
  async startRoomCreationFlowForResult(): Promise<NameVerificationResult | null> {
    const { confirmed, roomName } = await this.showRoomNameDialogForResult();
    return confirmed ? this.createRoomByNameWithErrorHandling(roomName) : null;
  }

  async showRoomNameDialogForResult(): Promise<{ confirmed: boolean; roomName: string }> {
    const { cancelled, result } = await this.alerts.showRoomNameInputDialogForResult();
    return { confirmed: !cancelled, roomName: result };
  }

  async showRoomCreationErrorDialogForResult({
    type,
    error,
  }: NameVerificationResult): Promise<HTMLIonAlertElement | undefined> {
    switch (type) {
      case NameVerificationResultType.SUCCESS:
        return undefined;
      case NameVerificationResultType.ERR_DUPLICATE_NAME:
        return this.alerts.showDuplicateNameErrorAlert();
      case NameVerificationResultType.ERR_BLANK_NAME:
        return this.alerts.showBlankRoomNameErrorAlert(error);
      // Takes ERR_API_FAILURE, whose error is the one caught from the request.
      default:
        return this.alerts.showGenericErrorAlert(error);
    }
  }

  showGenericRoomAssignmentErrorDialog(error: unknown): Promise<HTMLIonAlertElement> {
    return this.alerts.showGenericErrorAlert(error);
  }

  /** The list can be used while it loads. */
  private async loadRoomsAndPreselect(roomId: number): Promise<void> {
    await this.reloadRoomData();
    // A pick made during the loading wins: if the device is in room 7 and the person taps room 12
    // meanwhile, 12 stays. A roomId of -1 leaves nothing chosen.
    if (!this.hasValidRoomSelection) this.targetRoomId = roomId;
  }
}
