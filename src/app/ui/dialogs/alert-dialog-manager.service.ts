/*
 * Describes dialogs by translation keys and passes them to the inherited `dialogs` service, which
 * puts them on screen. `ask` yields the answer as true or false, while `tell` yields the dialog
 * element once it is shown. Dialogs that need an input field or a confirming role of their own are
 * rendered into finished options first, then go through the general methods at the top of the
 * class. Failures mostly pass through the inherited `report`, which logs a summary before the
 * person sees anything. The methods only ask or inform: acting on the answer is up to the caller.
 */
import { inject, Injectable } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { AlertController } from '@ionic/angular/alert-controller';
import { DialogResult, presentOnce, showAlertForResult, showConfirmationAlert } from '../../core/overlays/alerts';
import { cancelButton, confirmButton } from '../../core/overlays/dialog.service';
import { AppPlatform } from '../../core/platform/app-platform';
import { errorText } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { errorSummary } from './error-text';
import { capitalOk, ok, okay, StartDialogsService } from './start-dialogs.service';

const logger = getLoggerForName('AlertDialogManagerService');

/**
 * The app's questions and notices, each with its own wording, button order and meaning of the answer.
 * "Confirmation" methods resolve with the answer; the others resolve with the dialog as soon as it is on screen.
 */
@Injectable({ providedIn: 'root' })
export class AlertDialogManagerService extends StartDialogsService {
  /**
   * Used by the three general methods below; the others reach the screen through `dialogs`.
   */
  private readonly alerts = inject(AlertController);

  /**
   * Takes finished options, not translation keys, so the texts must be rendered beforehand.
   * `confirmRole` names the button role that counts as yes, for dialogs whose confirming button
   * has a role of its own.
   */
  showConfirmationDialog(options: AlertOptions, confirmRole?: string): Promise<boolean> {
    logger.debug('showConfirmationDialog(): ', options);
    return showConfirmationAlert(this.alerts, options, confirmRole);
  }

  /**
   * `T` is the caller's word for the shape of the data; nothing checks it at run time. The result
   * can be missing when the dialog was dismissed, so read it with care for undefined.
   */
  showAlertDialogForResult<T = unknown>(options: AlertOptions, confirmRole?: string): Promise<DialogResult<T>> {
    logger.debug('showAlertDialogForResult(): ', options);
    return showAlertForResult<T>(this.alerts, options, confirmRole);
  }

  /**
   * Resolves with the element itself, so a caller who needs the answer has to wait for its
   * dismissal.
   */
  showAlertDialog(options: AlertOptions): Promise<HTMLIonAlertElement> {
    logger.debug('showAlertDialog(): ', options);
    return presentOnce(this.alerts, options);
  }

  // Rooms and names

  showSaveRoomErrorAlert(message: unknown) {
    // The reply's own words are passed as a literal, so they are shown as they are and not looked
    // up as a key. An error with the message "Too <long>" shows exactly that below the sub-header;
    // an empty object has no words to give, and the dialog then shows only header and sub-header.
    return this.dialogs.tell({
      header: 'SAVE_ERROR',
      subHeader: 'SAVE_ROOM_ERROR_MESSAGE',
      message: { literal: errorText(message) },
      buttons: [capitalOk],
    });
  }

  /**
   * The error goes to the log alone; the wording is the same with or without it.
   */
  showBlankRoomNameErrorAlert(error?: unknown) {
    return this.report({ header: 'ERROR', subHeader: 'ROOM_NAME_CANT_BE_BLANK', buttons: [okay] }, error);
  }

  showDuplicateNameErrorAlert() {
    return this.dialogs.tell({ header: 'DUPLICATE_NAME', message: 'DUPLICATE_NAME_EXPLANATION', buttons: [okay] });
  }

  showDuplicateResidenceNameErrorAlert() {
    return this.dialogs.tell({
      header: 'DUPLICATE_RESIDENCE_NAME',
      message: 'DUPLICATE_RESIDENCE_NAME_EXPLANATION',
      buttons: [okay],
    });
  }

  /**
   * The size only fills in the sentence and checks nothing, so it has to agree with the limit the
   * caller enforces. The default gives "at least 2 characters long".
   */
  showModelNameMinLengthErrorDialog(size = 2) {
    return this.dialogs.tell({
      header: 'ERROR',
      message: { key: 'MIN_LEN_ERROR_MESSAGE', params: { size } },
      buttons: [okay],
    });
  }

  /**
   * As with the minimum, a caller with a limit other than 32 has to pass it, or the dialog names
   * the wrong number.
   */
  showModelNameMaxLengthErrorDialog(size = 32) {
    return this.dialogs.tell({
      header: 'ERROR',
      message: { key: 'MAX_LEN_ERROR_MESSAGE', params: { size } },
      buttons: [okay],
    });
  }

  showRemoveDeviceFromRoomConfirmation() {
    // True means that the device is to be taken out of the room; the caller does the removing.
    return this.dialogs.ask({
      header: 'REMOVE_DEVICE',
      message: 'ROOM_DEVICE_REMOVE_MESSAGE',
      buttons: [cancelButton(), confirmButton('YES_REMOVE')],
      dark: true,
    });
  }

  showNoUnassignedDevicesForRoomAlert() {
    return this.dialogs.tell({ header: 'ROOM_NO_UNASSIGNED_DEVICE', message: 'ROOM_TO_ASSIGN', buttons: [ok] });
  }

  showDiscardAddedDevicesConfirmation() {
    return this.dialogs.ask({
      header: 'CONFIRM',
      message: 'DEVICES_DISCARD_ADDITIONS',
      buttons: [cancelButton(), confirmButton('DISCARD')],
    });
  }

  showDeleteRoomWithNameConfirmation(roomName: string) {
    // The name is filled into both header and message and appears as typed: A <b>&</b> "B" keeps
    // its tags, ampersand and quotes as visible characters. The parameter must be called
    // `roomName` to match the placeholder in the texts.
    return this.dialogs.ask({
      header: { key: 'DELETE_ROOM_WITH_NAME', params: { roomName } },
      message: { key: 'DELETE_ROOM_MESSAGE_WITH_NAME', params: { roomName } },
      buttons: [cancelButton(), confirmButton('YES_DELETE')],
      dark: true,
    });
  }

  /**
   * Only the confirming button gives true. Cancel, a tap on the backdrop and a dismissal without a
   * role all give false, so nothing is deleted by accident of closing.
   */
  showDeleteRoomConfirmation() {
    return this.dialogs.ask({
      header: 'DELETE_ROOM',
      message: 'DELETE_ROOM_MESSAGE',
      buttons: [cancelButton(), confirmButton('YES_DELETE')],
      dark: true,
    });
  }

  /** Resolves with what was typed, unchecked; the text is empty when the dialog was closed without a button. */
  async showRoomNameInputDialogForResult(): Promise<DialogResult<string>> {
    // Rendered instead of asked, because the input has to be added to the finished options and the
    // typed text read back, where `ask` would give just true or false.
    const options = await this.dialogs.render({
      header: 'CREATE_A_ROOM',
      subHeader: 'GIVE_ROOM_NAME',
      buttons: [cancelButton(), confirmButton('CREATE_ROOM')],
      dark: true,
    });
    // Inputs are added after rendering, so their text has to be translated separately. It serves
    // twice: as the placeholder and as the name that screen readers announce, since the field has
    // no label.
    const placeholder = await this.dialogs.text('EDIT_ROOM_NAME');
    // Ionic returns what was typed under the input's `name`, so `roomName` here must stay the same
    // as the property read from `values` below.
    options.inputs = [{ type: 'text', name: 'roomName', placeholder, attributes: { 'aria-label': placeholder } }];
    const { cancelled, result } = await this.showAlertDialogForResult<{ values?: { roomName?: string } }>(options);
    // A tap on the backdrop brings no data, which becomes an empty text. Confirming an empty field
    // gives an empty text as well, so callers must look at `cancelled` before using the name.
    return { cancelled, result: result?.values?.roomName ?? '' };
  }

  // General failures

  showGenericErrorTryAgainConfirmation(cancelKey?: string, error?: unknown) {
    logger.debug('showGenericErrorTryAgainConfirmation(): ', errorSummary(error));
    // True means try again. The second button can be reworded through `cancelKey` but keeps the
    // role "cancel", so with "SKIP_FOR_NOW" a skip still answers false. An empty key falls back to
    // "CANCEL", like a missing one.
    return this.dialogs.ask({
      header: 'ERROR',
      subHeader: 'GENERIC_ERROR',
      buttons: [confirmButton('TRY_AGAIN'), cancelButton(cancelKey || 'CANCEL')],
    });
  }

  showGenericPermissionsErrorDialog(error?: unknown) {
    return this.report({ header: 'ERROR', subHeader: 'ADDITIONAL_PERMISSIONS_ERROR', buttons: [okay] }, error);
  }

  showInvalidPhoneErrorAlert() {
    logger.warn('showInvalidPhoneErrorAlert()');
    return this.dialogs.tell({ header: 'ERROR', subHeader: 'INVALID_PHONE_INTERNATIONAL_ERROR', buttons: [ok] });
  }

  showPushUnavailableErrorAlert() {
    logger.warn('showPushUnavailableErrorAlert()');
    return this.dialogs.tell({ header: 'ERROR', subHeader: 'PUSH_UNAVAILABLE_WEB', buttons: [ok] });
  }

  showEmailRequiredErrorDialog() {
    return this.dialogs.tell({ header: 'EMAIL_REQUIRED_INPUT_FIELD', message: 'EMAIL_REQUIRED', buttons: [ok] });
  }

  // Devices and firmware

  showDeleteDeviceConfirmation(deviceName: string) {
    // The confirming button just says "Ok", yet true means delete. The device name is shown as
    // plain characters, so one called "<img>" appears as that text.
    return this.dialogs.ask({
      header: 'DELETE_DEVICE',
      message: { key: 'DELETE_DEVICE_PROMPT', params: { deviceName } },
      buttons: [cancelButton(), confirmButton('OK')],
    });
  }

  showDeviceUpdateInProgressAlert() {
    return this.dialogs.tell({
      header: 'FIRMWARE_UPDATE_ALERT',
      message: 'FIRMWARE_UPDATE_ALERT_MESSAGE',
      buttons: [ok],
    });
  }

  showDeviceFirmwareCheckedAlert() {
    return this.dialogs.tell({ header: 'FIRMWARE_CHECKED', message: 'FIRMWARE_CHECKED_MESSAGE', buttons: [ok] });
  }

  /** True means: stop the transfer. */
  async showWifiLocalOtaCancelConfirmation(): Promise<boolean> {
    // Serves both as the button's role and as the role that counts as yes. Were the two to differ,
    // tapping the stop button would answer false and the transfer would go on.
    const stop = 'destructive';
    const options = await this.dialogs.render({
      header: 'STOP_LOCAL_WIFI_TRANSFER_HEADER',
      subHeader: 'STOP_LOCAL_WIFI_TRANSFER_SUB_HEADER',
      buttons: [{ text: 'STOP_TRANSFER', role: stop }, cancelButton('CONTINUE_TRANSFER')],
    });
    // Closing the dialog in any other way than with the stop button answers false, which leaves
    // the transfer running.
    return this.showConfirmationDialog(options, stop);
  }

  showNoDevicesConfirmation(kind: 'SCHEDULE' | 'ACTIVITY' = 'SCHEDULE') {
    // The kind completes the message key: "ACTIVITY" gives "NO_DEVICES_ENROLLED.MESSAGE_ACTIVITY".
    // A new kind therefore needs a text under the matching key. Header and confirming button share
    // one key on purpose of wording, so changing that text changes both; true means add a device.
    return this.dialogs.ask({
      header: 'NO_DEVICES_ENROLLED.BUTTON1',
      message: `NO_DEVICES_ENROLLED.MESSAGE_${kind}`,
      buttons: [confirmButton('NO_DEVICES_ENROLLED.BUTTON1'), cancelButton()],
    });
  }

  /** The caller reads the answer from the returned dialog. */
  showConfirmClearIotButtonConfigurationAlert() {
    // The promise resolves when the dialog appears, before anybody has answered. Taking that for a
    // yes would clear the configuration unasked: wait for the dismissal and compare its role with
    // "confirm".
    return this.dialogs.tell({
      header: 'CLEAR_IOT_BUTTON_CONFIGURATION_HEADER',
      message: 'CLEAR_IOT_BUTTON_CONFIGURATION_SUBHEADER',
      buttons: [cancelButton(), confirmButton('CLEAR')],
    });
  }

  showUnconfiguredIotButtonAlert() {
    // Goes through `ask`, so unlike the notices around it this one resolves with true or false
    // after it has been closed, not with the dialog.
    return this.dialogs.ask({
      header: 'BUTTON_NOT_CONFIGURED',
      subHeader: 'BUTTON_NOT_CONFIGURED_ALERT_MESSAGE',
      buttons: [cancelButton('DIALOGS_NO'), confirmButton('YES')],
    });
  }

  showNoActivitySelectedAlert() {
    return this.dialogs.tell({
      header: 'NO_ACTIVITY_SELECTED',
      message: 'NO_ACTIVITY_SELECTED_MESSAGE',
      buttons: [ok],
    });
  }

  // Panels and breakers

  showMissingBreakerIdentifyConfirmation() {
    // True means unpair; the confirming button comes first here.
    return this.dialogs.ask({
      header: 'ENROLLMENT_HELP_INSTRUCTIONS.DONT_SEE_FLASHING_LIGHT',
      message: 'LOAD_CENTER_BREAKER_MISSING_IDENTIFY_MESSAGE',
      buttons: [confirmButton('UNPAIR'), cancelButton()],
    });
  }

  showDiscardBreakerChangesConfirmation() {
    // True means that the changes are thrown away, false that the person stays with them.
    return this.dialogs.ask({
      header: 'UNSAVED_CHANGES',
      message: 'UNSAVED_CHANGES_MESSAGE',
      buttons: [confirmButton('DISCARD'), cancelButton()],
    });
  }

  showDeleteBreakerConfirmation() {
    // True means delete. The warning stands in the sub-header, and there is no message.
    return this.dialogs.ask({
      header: 'DELETE_BREAKER',
      subHeader: 'DELETE_BREAKER_WARNING',
      buttons: [confirmButton('DELETE'), cancelButton()],
    });
  }

  showLoadCenterBootloaderModeCriticalUpdateConfirmation() {
    // True means that the person wants to update now; taking them there is left to the caller.
    return this.dialogs.ask({
      header: 'CRITICAL_UPDATE_REQUIRED',
      subHeader: 'LOAD_CENTER_CRITICAL_UPDATE_DETECTED_GO_TO_SYSTEM_UPDATES',
      buttons: [cancelButton(), confirmButton('UPDATE_NOW')],
    });
  }

  async showLoadCenterPropertyChangeErrorAlert(code: unknown) {
    logger.warn('showLoadCenterPropertyChangeErrorAlert(): ', errorSummary(code));
    // The general sentence is translated here and not by `tell`, because the reason has to be
    // joined to it first.
    const [text, reason] = [await this.dialogs.text('GENERIC_ERROR'), errorText(code)];
    // The joined sentence is no key, hence the literal. A reply whose error has the code "E-12"
    // gives "Something went wrong. (E-12)"; a timeout yields no reason, so the brackets are left
    // out and "Something went wrong." stands alone.
    return this.dialogs.tell({
      header: 'ERROR',
      subHeader: { literal: reason ? `${text} (${reason})` : text },
      buttons: [ok],
    });
  }

  showFactoryResetBreakersSuccessAlert(panelName: string) {
    // The panel's name is passed as `name`, not `panelName`; the placeholder in the translation
    // has to use that same word.
    return this.dialogs.tell({
      header: 'RESET_BREAKERS_COMPLETED',
      message: { key: 'RESET_BREAKERS_COMPLETED_MESSAGE', params: { name: panelName } },
      buttons: [okay],
    });
  }

  showFactoryResetHSBMAsSuccessAlert(panelName: string) {
    return this.dialogs.tell({
      header: 'RESET_HSBMAS_COMPLETED',
      message: { key: 'RESET_HSBMAS_COMPLETED_MESSAGE', params: { name: panelName } },
      buttons: [okay],
    });
  }

  showDeleteLoadCenterPanelConfirmation() {
    return this.dialogs.ask({
      header: 'DELETE_HLC_TITLE',
      message: 'DELETE_HLC_MESSAGE',
      buttons: [cancelButton(), confirmButton('DELETE')],
    });
  }

  showFactoryResetBreakersConfirmation() {
    // Only asks. The reset itself and the notice of its success,
    // `showFactoryResetBreakersSuccessAlert`, are separate steps for the caller.
    return this.dialogs.ask({
      header: 'RESET_BREAKERS',
      message: 'FACTORY_RESET_BREAKERS_WARNING',
      buttons: [cancelButton(), confirmButton('CONTINUE')],
    });
  }

  showFactoryResetHSBMAsConfirmation() {
    return this.dialogs.ask({
      header: 'RESET_HSBMAS',
      message: 'FACTORY_RESET_HSBMA_WARNING',
      buttons: [cancelButton(), confirmButton('CONTINUE')],
    });
  }

  // Adding devices

  showEnrollmentGenericPreflightErrorDialog(error?: unknown) {
    // The person gets the general sentence; what actually failed is found only in the log.
    return this.report({ header: 'ERROR', subHeader: 'GENERIC_ERROR', buttons: [okay] }, error);
  }

  showEnrollmentModelTypeNotSupportedErrorDialog() {
    return this.dialogs.tell({ header: 'ERROR', subHeader: 'MODEL_NOT_SUPPORTED', buttons: [okay] });
  }

  showInstallationGuideErrorDialog() {
    return this.dialogs.tell({ header: 'ERROR', subHeader: 'NO_INSTALLATION_INSTRUCTIONS', buttons: [okay] });
  }

  showEnrollmentEjectFlowConfirmationDialog() {
    // Mind the direction: true means leave the setup, while the button with the role "cancel"
    // cancels the leaving and keeps the setup going.
    return this.dialogs.ask({
      header: 'CANCEL_SETUP_DIALOG_HEADER',
      subHeader: 'CANCEL_SETUP_DIALOG_MESSAGE',
      buttons: [confirmButton('YES_EXIT_SETUP'), cancelButton()],
    });
  }

  showVantraSmartEnrollmentWifiNetworkScanErrorAlert() {
    return this.dialogs.tell({ header: 'ERROR', subHeader: 'ENROLLMENT_WIFI_NETWORK_SCAN_ERROR', buttons: [ok] });
  }

  showEnrollmentDeviceConnectionErrorDialog(error?: unknown) {
    return this.report({ header: 'ERROR', subHeader: 'FAILED_TO_COMMUNICATE', buttons: [ok] }, error);
  }

  showGenericIotSwitchEnrollmentPropertyUpdateErrorDialog(error?: unknown) {
    return this.report({ header: 'ERROR', subHeader: 'GENERIC_ERROR_TRY_AGAIN_LATER', buttons: [ok] }, error);
  }

  showForgetIotBridgePeripheralDevicesConfirmation() {
    // True means that the devices are to be deleted.
    return this.dialogs.ask({
      header: 'FORGET_THESE_DEVICES_QUESTION',
      message: 'FORGET_THESE_DEVICES_DESCRIPTION',
      buttons: [confirmButton('DELETE_DEVICES'), cancelButton()],
    });
  }

  /** True means: scan again. */
  showBarcodeModelScanErrorDialogWithConfirmation() {
    return this.dialogs.ask({
      header: 'ERROR',
      subHeader: 'COULD_NOT_GET_DEVICE_TYPE_FROM_BARCODE',
      buttons: [confirmButton('TRY_AGAIN'), cancelButton()],
    });
  }

  // HomeKit

  showNoHomekitHomesAlert() {
    // Uses `ask` although there is a single button, so the promise resolves after the dialog is
    // closed: true for the button, false for any other way out. The tablet has its own message,
    // chosen at the time of the call.
    return this.dialogs.ask({
      header: 'HOMEKIT_NO_HOMES_HEADER',
      message: AppPlatform.isTablet ? 'HOMEKIT_NO_HOMES_MESSAGE_TABLET' : 'HOMEKIT_NO_HOMES_MESSAGE',
      buttons: [confirmButton('OK')],
    });
  }

  showHomeDataPermissionRequirementErrorAlert() {
    // The button has the confirming role, but `tell` resolves as soon as the notice is shown.
    // Whoever has to continue after it is closed must wait on the returned dialog.
    return this.dialogs.tell({
      header: 'HOME_DATA_ACCESS_REQUIRED_TITLE',
      message: 'HOME_DATA_ACCESS_REQUIRED_WARNING',
      buttons: [confirmButton('OK')],
    });
  }

  // Door locks

  showSavedSchlageActionSuccessAlert() {
    return this.dialogs.tell({
      header: 'SCHLAGE_SAVED_ACTIONS_SUCCESSFULLY_TITLE',
      message: 'SCHLAGE_SAVED_ACTIONS_SUCCESSFULLY_DESCRIPTION',
      buttons: [confirmButton('OK')],
    });
  }

  async showConfirmDeleteSchlageIntegrationConfirmation(): Promise<boolean> {
    // Builds the label from two translated words, "Yes" and "Delete", giving "Yes, Delete". Since
    // the result is no key, it is handed over as a literal.
    const yesDelete = `${await this.dialogs.text('YES')}, ${await this.dialogs.text('DELETE')}`;
    return this.dialogs.ask({
      header: 'SCHLAGE_CONFIRM_REMOVE_INTEGRATION_TITLE',
      subHeader: 'SCHLAGE_CONFIRM_REMOVE_INTEGRATION_DESCRIPTION',
      buttons: [cancelButton(), confirmButton({ literal: yesDelete })],
    });
  }

  showSchlageIntegrationRemovedSuccessAlert() {
    return this.dialogs.tell({
      header: 'SCHLAGE_REMOVED_INTEGRATION_SUCCESSFULLY_TITLE',
      message: 'SCHLAGE_REMOVED_INTEGRATION_SUCCESSFULLY_DESCRIPTION',
      buttons: [confirmButton('OK')],
    });
  }

  showNoIntegrationsAlert() {
    return this.dialogs.tell({
      header: 'SCHLAGE_NO_INTEGRATIONS_ALERT_TITLE',
      message: 'SCHLAGE_NO_INTEGRATIONS_ALERT_DESCRIPTION',
      buttons: [confirmButton('OK')],
    });
  }

  showLeaveSchlageDashboardConfirmation() {
    // True means leave the dashboard.
    return this.dialogs.ask({
      header: 'SCHLAGE_ARE_YOU_SURE',
      subHeader: 'SCHLAGE_ARE_YOU_SURE_DESCRIPTION',
      buttons: [cancelButton(), confirmButton('SCHLAGE_YES_LEAVE_DASHBOARD')],
    });
  }
}
