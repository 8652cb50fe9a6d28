/*
 * Stands between a feature and the phone's permissions. A `require…` call asks a diagnostics
 * service for the next obstacle, returns at once if a request can't remove it, and otherwise
 * explains and asks through `explainAndAsk`. A `show…` call runs the diagnosis afresh and either
 * leads to the settings or shows the text a table assigns to the error. The `…WithErrorHandler`
 * methods run the first and, if it fails, the second. Permission state is kept in the diagnostics
 * services, not here.
 */
import { inject, Injectable } from '@angular/core';
import { DialogService } from '../overlays/dialog.service';
import { AppPlatform } from '../platform/app-platform';
import { NullDevicePlugin } from '../platform/plugins/device';
import { PermissionStatus } from '../platform/plugins/diagnostics';
import { Semver } from '../util/semver';
import { isGranted } from './access-check';
import { BluetoothDiagnosticsError, BluetoothDiagnosticsService } from './bluetooth-diagnostics.service';
import { CameraDiagnosticsError, CameraDiagnosticsService } from './camera-diagnostics.service';
import { LocationDiagnosticsError, LocationDiagnosticsService } from './location-diagnostics.service';
import { NativeSettingsNavigatorService } from './native-settings-navigator.service';
import { createPrimer, PrimerName, PrimerOptions } from './permission-primers';

/** What a permission is wanted for. It decides how the app explains itself. */
export enum LocationAuthorizationContext {
  BASIC = 'BASIC',
  BLUETOOTH_SCAN = 'BLUETOOTH_SCAN',
}
export enum CameraAuthorizationContext {
  BASIC = 'BASIC',
  BARCODE_SCANNER = 'BARCODE_SCANNER',
}

/** What to show for a problem. Problems without an entry are not shown. */
const locationPrimers: Partial<Record<LocationDiagnosticsError, PrimerName>> = {
  INVALID_PLATFORM: 'locationNotSupported',
  INTERNAL_ERROR: 'locationFailed',
  LOCATION_NOT_PERMITTED: 'locationNotAuthorized',
};
/**
 * `NOT_AUTHORIZED` has no entry because the Bluetooth dialog sends it to the settings before it
 * reads this table.
 */
const bluetoothPrimers: Partial<Record<BluetoothDiagnosticsError, PrimerName>> = {
  NOT_SUPPORTED: 'bluetoothNotSupported',
  NOT_NATIVE_PLATFORM: 'bluetoothNotSupported',
  LOCATION_NOT_PERMITTED: 'bluetoothNeedsLocation',
  NOT_POWERED_ON: 'bluetoothOff',
  UNKNOWN: 'bluetoothNotReady',
  INTERNAL_ERROR: 'bluetoothNotReady',
  PLUGINS_NOT_SYNCED: 'bluetoothNotReady',
};
/**
 * `NOT_AUTHORIZED` is looked up here only while the refusal isn't final; a final one leads to the
 * settings instead.
 */
const cameraPrimers: Partial<Record<CameraDiagnosticsError, PrimerName>> = {
  CAMERA_NOT_PRESENT: 'cameraNotSupported',
  INVALID_PLATFORM: 'cameraNotSupported',
  NOT_AUTHORIZED: 'cameraNotAuthorized',
};

/**
 * Asks for what a feature needs of the phone, after telling why, and explains what is still missing.
 * `require…` gives true when the feature may go on. `show…` gives true when there was nothing to explain.
 */
@Injectable({ providedIn: 'root' })
export class PermissionsPrimingService {
  private readonly dialogs = inject(DialogService);
  private readonly device = inject(NullDevicePlugin);
  private readonly bluetooth = inject(BluetoothDiagnosticsService);
  private readonly location = inject(LocationDiagnosticsService);
  private readonly camera = inject(CameraDiagnosticsService);
  private readonly settings = inject(NativeSettingsNavigatorService);

  async requireLocationServices(context = LocationAuthorizationContext.BASIC): Promise<boolean> {
    const error = await this.location.getNextAuthorizationError();
    // A missing permission is the one obstacle a request can remove. Others, such as location
    // being switched off, give false without a dialog.
    if (error !== LocationDiagnosticsError.LOCATION_NOT_PERMITTED) return error === LocationDiagnosticsError.NONE;
    const isForBluetooth = context === LocationAuthorizationContext.BLUETOOTH_SCAN;
    // The status is read after the check above has finished. If it already says `DENIED_ALWAYS`,
    // the result is false and no dialog appears.
    return this.explainAndAsk(
      this.location.lastReceivedPermissionStatus,
      isForBluetooth ? 'askLocationForBluetooth' : 'askLocation',
      () => this.location.requestAuthorization(),
    );
  }

  async requireBluetoothServices(): Promise<boolean> {
    // On Android location is settled before Bluetooth is even looked at, so a refusal here ends
    // the call with no question about the radio.
    if (AppPlatform.isAndroid && !(await this.requirePreciseLocation())) return false;
    switch (await this.bluetooth.getNextAuthorizationError()) {
      case BluetoothDiagnosticsError.NONE:
        return true;
      case BluetoothDiagnosticsError.NOT_POWERED_ON:
        return this.bluetooth.attemptToPowerOnBluetooth();
      case BluetoothDiagnosticsError.NOT_AUTHORIZED:
        // iOS shows its own explanation, and the two would overlap.
        if (AppPlatform.isIOS || !(await this.showPrimer('askBluetooth'))) return false;
        if (!(await this.bluetooth.requestAuthorization())) return false;
        // The permission says nothing about the radio, which may still be off. Powering it on is
        // tried only in that case, and its outcome becomes the result.
        return this.bluetooth.isEnabled || this.bluetooth.attemptToPowerOnBluetooth();
      default:
        return false;
    }
  }

  async requireCameraServices(context = CameraAuthorizationContext.BASIC): Promise<boolean> {
    const error = await this.camera.getNextAuthorizationError();
    // Without a camera there is nothing to ask for, so errors other than `NOT_AUTHORIZED` end
    // here, with true only for `NONE`.
    if (error !== CameraDiagnosticsError.NOT_AUTHORIZED) return error === CameraDiagnosticsError.NONE;
    const isForBarcode = context === CameraAuthorizationContext.BARCODE_SCANNER;
    return this.explainAndAsk(
      await this.camera.getAuthorizationStatus(),
      isForBarcode ? 'askCameraForBarcode' : 'askCamera',
      () => this.camera.requestAuthorization(),
    );
  }

  /** Like the two below: the requirement, and when it is not met the explanation. */
  async requireLocationServicesWithErrorHandler(context?: LocationAuthorizationContext): Promise<boolean> {
    // An omitted context is passed on as undefined, which makes the default `BASIC` apply.
    if (await this.requireLocationServices(context)) return true;
    // The dialog's own result is ignored: the requirement failed, and a visit to the settings is
    // no proof that it is met now.
    await this.showDynamicLocationStatusErrorDialog();
    return false;
  }

  async requireBluetoothServicesWithErrorHandler(): Promise<boolean> {
    if (await this.requireBluetoothServices()) return true;
    await this.showDynamicBluetoothStatusErrorDialog();
    return false;
  }

  async requireCameraServicesWithErrorHandler(context?: CameraAuthorizationContext): Promise<boolean> {
    if (await this.requireCameraServices(context)) return true;
    await this.showDynamicCameraStatusErrorDialog();
    return false;
  }

  /** Newer iPhones ask once the app first talks to a device in the local network. */
  async needsLocalNetworkServicesPermission(): Promise<boolean> {
    // The version may use a comma, so '14,2' becomes '14.2' before it is compared with '14'. Other
    // systems never get as far as the version.
    return AppPlatform.isIOS && Semver.gte(this.device.version.replace(',', '.'), '14');
  }

  async requireLocalNetworkServices(): Promise<boolean> {
    // True at once where no permission is needed. Otherwise the result is the answer to the
    // explanation; no system request is made here.
    return !(await this.needsLocalNetworkServicesPermission()) || this.showPrimer('askLocalNetwork');
  }

  async showDynamicLocationStatusErrorDialog(): Promise<boolean> {
    const error = await this.location.getNextAuthorizationError();
    // Location switched off for the whole phone can't be changed in the app's own settings, so
    // this case passes its own opener.
    if (error === LocationDiagnosticsError.LOCATION_NOT_ENABLED) {
      return this.guideToSettings('locationOff', () => this.settings.openLocationSettingsDynamic());
    }
    // Only a final refusal leads to the settings. One that may still be asked for again falls
    // through to the plain explanation.
    if (error === LocationDiagnosticsError.LOCATION_NOT_PERMITTED && this.location.hasDeniedAlwaysPermissionStatus) {
      return this.guideToSettings(AppPlatform.isAndroid ? 'locationDeniedAndroid' : 'locationDenied');
    }
    return this.explain(locationPrimers[error]);
  }

  async showDynamicBluetoothStatusErrorDialog(): Promise<boolean> {
    // Follows the order of `requireBluetoothServices`, so the dialog names the obstacle that
    // stopped it. With location off, the text is about location even if Bluetooth is off too.
    if (AppPlatform.isAndroid) {
      const locationError = await this.location.getNextAuthorizationError();
      if (locationError !== LocationDiagnosticsError.NONE) return this.showDynamicLocationStatusErrorDialog();
      // Reached only when general location access is in order. Any precise status that isn't
      // granted leads to the settings, including one that could still be requested.
      if (!isGranted(await this.location.getPreciseStatus())) return this.guideToSettings('preciseLocationDenied');
    }
    const error = await this.bluetooth.getNextAuthorizationError();
    if (error === BluetoothDiagnosticsError.NOT_AUTHORIZED) return this.guideToSettings('bluetoothDenied');
    // `NONE` has no entry in the table, so `explain` gets undefined, shows nothing and gives true.
    return this.explain(bluetoothPrimers[error]);
  }

  async showDynamicCameraStatusErrorDialog(): Promise<boolean> {
    const error = await this.camera.getNextAuthorizationError();
    if (error === CameraDiagnosticsError.NOT_AUTHORIZED && this.camera.hasDeniedAlwaysPermissionStatus) {
      return this.guideToSettings('cameraDenied');
    }
    return this.explain(cameraPrimers[error]);
  }

  /** True when the dialog was confirmed. */
  showPrimerDialogueWithOptions(options: PrimerOptions): Promise<boolean> {
    return this.dialogs.ask(options);
  }

  /** Without it Android lets no app look for Bluetooth devices. */
  private async requirePreciseLocation(): Promise<boolean> {
    // General location comes first. The precise status isn't read until that is granted, so a
    // refusal spares the person a second question.
    return (
      (await this.requireLocationServices(LocationAuthorizationContext.BLUETOOTH_SCAN)) &&
      this.explainAndAsk(await this.location.getPreciseStatus(), 'askPreciseLocation', () =>
        this.location.requestPreciseAuthorization(),
      )
    );
  }

  private showPrimer(name: PrimerName): Promise<boolean> {
    return this.showPrimerDialogueWithOptions(createPrimer(name));
  }

  /** Explains first and then lets the phone ask, unless it would refuse without asking. */
  private async explainAndAsk(
    status: PermissionStatus,
    primer: PrimerName,
    ask: () => Promise<boolean>,
  ): Promise<boolean> {
    // Needed for callers that pass a status without checking it, such as `requirePreciseLocation`:
    // a granted one passes without a dialog.
    if (isGranted(status)) return true;
    if (status === PermissionStatus.DENIED_ALWAYS || status === PermissionStatus.RESTRICTED) return false;
    // `ask` is a function so that the system request starts only after the person confirms.
    // Declining gives false and leaves the phone unasked, so the request can be made another time.
    return (await this.showPrimer(primer)) && ask();
  }

  private async explain(name: PrimerName | undefined): Promise<boolean> {
    return name ? this.showPrimer(name) : true;
  }

  /** False in any case: nothing is settled before the user comes back. */
  private async guideToSettings(name: PrimerName, open = () => this.settings.openAppSettingsDynamic()): Promise<false> {
    // Declining the dialog opens nothing. Without an `open` argument the app's own settings page
    // is used.
    if (await this.showPrimer(name)) await open();
    return false;
  }
}
