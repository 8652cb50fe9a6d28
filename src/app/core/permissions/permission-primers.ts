/*
 * Holds the wording and buttons of the permission dialogs in one table and builds dialog options
 * from it by name. Each entry is a tuple of header, sub header and buttons, and createPrimer
 * unpacks it into the fields that a dialog takes. The button sets are shared between entries.
 * Showing the dialog and acting on the answer are left to the caller.
 */
import { cancelButton, confirmButton, Dialog, DialogButton } from '../overlays/dialog.service';

/**
 * For dialogs that come before the phone's own question; confirming means going on to it.
 */
const ask = [cancelButton(), confirmButton('CONTINUE')];
/**
 * For cases that only a visit to the settings can put right.
 */
const toSettings = [cancelButton(), confirmButton('SETTINGS')];
const exitOrContinue = [cancelButton('EXIT_SETUP'), confirmButton('CONTINUE')];
/**
 * Looks like a message but has a confirming button too, unlike the set below.
 */
const acknowledge = [cancelButton(), confirmButton('OKAY')];
/**
 * The single button is a cancel button in spite of its text, so such a dialog has nothing to
 * confirm.
 */
const tell = [cancelButton('OKAY')];

/**
 * Ordered by purpose: first the questions, then the ways to the settings, then the plain messages.
 * Entries may share a header and differ in the message, as askLocation and askLocationForBluetooth
 * do.
 */
const primers = {
  askLocation: ['LOCATION_AUTHORIZATION_REQUIRED', 'LOCATION_AUTHORIZATION_REQUIRED_MESSAGE', ask],
  askLocationForBluetooth: [
    'LOCATION_AUTHORIZATION_REQUIRED',
    'BLUETOOTH_LOCATION_AUTHORIZATION_REQUIRED_MESSAGE',
    ask,
  ],
  askPreciseLocation: ['PRECISE_LOCATION_REQUIRED', 'PRECISE_LOCATION_REQUIRED_MESSAGE', ask],
  askBluetooth: ['BLUETOOTH_AUTHORIZATION_REQUIRED', 'BLUETOOTH_AUTHORIZATION_REQUIRED_MESSAGE', ask],
  askCamera: ['CAMERA_AUTHORIZATION_REQUIRED', 'CAMERA_AUTHORIZATION_REQUIRED_MESSAGE', ask],
  askCameraForBarcode: ['CAMERA_AUTHORIZATION_REQUIRED', 'CAMERA_AUTHORIZATION_REQUIRED_FOR_BARCODE_MESSAGE', ask],
  askLocalNetwork: ['WE_NEED_PERMISSION', 'LOCAL_NETWORK_PERMISSION_DESCRIPTION', exitOrContinue],

  locationOff: ['LOCATION_SERVICE_REQUIRED', 'LOCATION_SERVICE_REQUIRED_MESSAGE', toSettings],
  locationDeniedAndroid: [
    'LOCATION_AUTHORIZATION_REQUIRED',
    'LOCATION_AUTHORIZATION_DENIED_MESSAGE_ANDROID',
    toSettings,
  ],
  preciseLocationDenied: ['PRECISE_LOCATION_REQUIRED', 'PRECISE_LOCATION_DENIED_MESSAGE', toSettings],
  locationDenied: ['LOCATION_AUTHORIZATION_REQUIRED', 'LOCATION_AUTHORIZATION_DENIED_MESSAGE_IOS', toSettings],
  bluetoothDenied: [
    'BLUETOOTH_AUTHORIZATION_REQUIRED',
    'BLUETOOTH_AUTHORIZATION_PERMANENTLY_DENIED_MESSAGE',
    toSettings,
  ],
  cameraDenied: ['CAMERA_AUTHORIZATION_REQUIRED', 'CAMERA_AUTHORIZATION_PERMANENTLY_DENIED_MESSAGE', toSettings],

  locationNotSupported: ['ERROR', 'LOCATION_SERVICE_NOT_SUPPORTED_ON_PLATFORM_MESSAGE', acknowledge],
  locationFailed: ['ERROR', 'LOCATION_SERVICE_ACCESS_FAILURE_MESSAGE', acknowledge],
  locationNotAuthorized: ['LOCATION_AUTHORIZATION_REQUIRED', 'LOCATION_SERVICE_ACCESS_FAILURE_MESSAGE', tell],
  bluetoothNeedsLocation: [
    'LOCATION_AUTHORIZATION_REQUIRED',
    'BLUETOOTH_LOCATION_AUTHORIZATION_REQUIRED_MESSAGE',
    tell,
  ],
  bluetoothNotReady: ['BLUETOOTH_NOTREADY', 'BLUETOOTH_NOTREADY_MESSAGE', tell],
  bluetoothOff: ['BLUETOOTH_DISABLED', 'BLUETOOTH_DISABLED_MESSAGE', tell],
  bluetoothNotSupported: ['BLUETOOTH_UNSUPPORTED', 'BLUETOOTH_UNSUPPORTED_MESSAGE', tell],
  cameraNotSupported: ['ERROR', 'CAMERA_SUPPORT_NOT_AVAILABLE_FOR_DEVICE', tell],
  cameraNotAuthorized: ['CAMERA_AUTHORIZATION_REQUIRED', 'CAMERA_AUTHORIZATION_REQUIRED_MESSAGE', tell],
} satisfies Record<string, readonly [header: string, subHeader: string, buttons: DialogButton[]]>;

/**
 * Derived from the table, which works because satisfies checks the entries without widening their
 * keys to string. A new entry is thus a valid name at once, and a misspelt one fails to compile.
 */
export type PrimerName = keyof typeof primers;

/** A dialog that explains a permission before the phone asks for it, or why something does not work without it. */
export type PrimerOptions = Pick<Dialog, 'header' | 'subHeader' | 'buttons'>;

export function createPrimer(name: PrimerName): PrimerOptions {
  // For example, bluetoothOff gives the header BLUETOOTH_DISABLED, the sub header
  // BLUETOOTH_DISABLED_MESSAGE and the set named tell. The object is new on each call, but the
  // buttons array is the shared one, so changing it in place would alter other dialogs too.
  const [header, subHeader, buttons] = primers[name];
  return { header, subHeader, buttons };
}
