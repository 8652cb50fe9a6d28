/*
 * Decides where the enrollment wizard goes next and moves the Ionic navigation there. Pages report
 * that a step is done, and the answer comes from the shared enrollment context, from the device
 * API or from the utility service. Steps that don't apply to the target are passed over by calling
 * the handler of the next one directly, so icon, name and room form a chain. Questions that take
 * time go through `decideBy`, which drops the answer if another navigation has finished meanwhile.
 * Failures of the early steps are turned into dialogs here too.
 */
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { injectLater } from '../../core/inject-later';
import { DialogService, plainButton } from '../../core/overlays/dialog.service';
import { PermissionsPrimingService } from '../../core/permissions/permissions-priming.service';
import { AlertButtonRole } from '../../core/util/alert-button-role';
import { getErrorCode, rejectWith, TaggedError, throwTaggedError } from '../../core/util/errors';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { ModalManagerService } from '../../ui/modals/modal-manager.service';
import { BridgePeripheralJoinMode, EnrollmentStep, stepRoute } from '../models/enrollment-steps';
import {
  EnrollmentTroubleshootingAction,
  sanitizeEnrollmentTroubleshootingAction,
} from '../models/troubleshooting-action';
import { OTHER_DEVICE, VantraSmartCompositeEnrollmentApiService } from './composite-enrollment-api.service';
import { CompositeIotDeviceEnrollmentUtilityService } from './device-enrollment-utility.service';
import { VantraSmartEnrollmentContextService } from './vantra-smart-enrollment-context.service';

/**
 * Thrown by the preflight handler and told apart again in `handlePreflightCheckError`.
 */
export enum EnrollmentPreflightErrorCode {
  /** Bluetooth is off or not permitted. */
  PROTOCOL_ACCESS_DENIED = 'PROTOCOL_ACCESS_DENIED',
  /**
   * The question itself failed, which is not the same as the answer "no".
   */
  PROTOCOL_AVAILABILITY_QUERY_ERROR = 'PROTOCOL_AVAILABILITY_QUERY_ERROR',
}

/** Knows which step of the wizard follows which. A page that is done says so here. */
@Injectable({ providedIn: 'root' })
export class VantraSmartEnrollmentWizardUtilityService {
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly permissions = inject(PermissionsPrimingService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly dialogs = inject(DialogService);
  private readonly modals = inject(ModalManagerService);
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly api = inject(VantraSmartCompositeEnrollmentApiService);
  /**
   * Imported on demand, since only the four-button branch after the room step needs it.
   */
  private readonly controllers = injectLater(
    async () =>
      (await import('../../devices/services/four-button-controller-manager.service'))
        .FourButtonControllerManagerService,
  );

  /** A step asks before it goes on after a failure: that may have ended the sign-in, which leads out of the wizard. */
  get canGoOn(): boolean {
    // A navigation still in progress counts as a no: a second one started now would compete with
    // it.
    return this.context.isFlowRunning && !this.router.currentNavigation();
  }

  navigateTo(step: EnrollmentStep): Promise<boolean> {
    return this.navigation.navigateForward(stepRoute(step));
  }

  /**
   * The join page gets its mode from the query string, and it is a single join unless the caller
   * says otherwise.
   */
  navigateToBridgePeripheralJoin(mode = BridgePeripheralJoinMode.SINGLE): Promise<boolean> {
    return this.navigation.navigateForward(stepRoute('bridge-peripheral-join'), { queryParams: { mode } });
  }

  navigateToSupportContactInfo(): Promise<boolean> {
    return this.navigation.navigateForward('/support/contact-us');
  }

  navigateBackToStartOfFlow(): Promise<boolean> {
    return this.navigation.navigateBack(stepRoute('preflight-check'));
  }

  navigateBackToWifiSelection(): Promise<boolean> {
    return this.navigation.navigateBack(stepRoute('select-wifi-network'));
  }

  // Reaching the device

  /** Fails with an `EnrollmentPreflightErrorCode` when the phone can't look for devices. */
  async onEnrollmentPreflightCheckComplete(): Promise<boolean> {
    // Without support for direct connections there is nothing to ask the phone, so the person
    // connects through the Wi-Fi settings instead.
    if (!this.context.doesTargetApiSupportP2pConnections()) return this.navigateTo('open-wifi-settings');
    const query = rejectWith(
      this.api.target.vsEnrollmentSupportsP2pConnections(),
      EnrollmentPreflightErrorCode.PROTOCOL_AVAILABILITY_QUERY_ERROR,
    );
    return this.decideBy(query, (isAvailable) => {
      // Thrown inside the callback, this still reaches the caller as a rejection because
      // `decideBy` is async. If the person has left the page it isn't thrown at all.
      if (!isAvailable) throwTaggedError('invalid_state', EnrollmentPreflightErrorCode.PROTOCOL_ACCESS_DENIED);
      return this.navigateTo(this.context.isTargetApiTwoWire ? 'select-iot-bridge-peripheral' : 'select-wifi-device');
    });
  }

  handlePreflightCheckError(error: unknown): Promise<unknown> {
    // Any other code, or none, ends in the generic dialog. A tagged error is unwrapped first, so
    // that the dialog gets the cause and not the wrapper.
    if (getErrorCode(error) !== EnrollmentPreflightErrorCode.PROTOCOL_ACCESS_DENIED) {
      return this.alerts.showEnrollmentGenericPreflightErrorDialog(error instanceof TaggedError ? error.error : error);
    }
    // Only a target reached by a direct connection makes the Bluetooth state worth explaining.
    return this.context.doesTargetApiSupportP2pConnections()
      ? this.permissions.showDynamicBluetoothStatusErrorDialog()
      : this.alerts.showGenericPermissionsErrorDialog(error);
  }

  /** What the phone lacks explains more than the failure itself. */
  async handleScanError(error: unknown): Promise<unknown> {
    // Other transports skip the Bluetooth check. For Bluetooth, a falsy result of that dialog call
    // ends the matter, so the person doesn't get a second dialog about the connection.
    const isReady =
      this.context.targetApiTypeConfig.transport !== 'bluetooth' ||
      (await this.permissions.showDynamicBluetoothStatusErrorDialog());
    return isReady && this.alerts.showEnrollmentDeviceConnectionErrorDialog(error);
  }

  handleConnectionError(error: unknown): Promise<unknown> {
    // Reaching the wrong device is no fault of the phone or the link, so it gets its own message
    // and skips the Bluetooth check.
    if (getErrorCode(error) !== OTHER_DEVICE) return this.handleScanError(error);
    const deviceName = this.utility.cloudModel?.name ?? '';
    const subHeader = { key: 'THIS_IS_ANOTHER_DEVICE_MESSAGE', params: { deviceName } };
    return this.dialogs.tell({ header: 'THIS_IS_ANOTHER_DEVICE', subHeader, buttons: [plainButton('OK')] });
  }

  onIotP2pConnectionSelected(): Promise<boolean> {
    // The order counts: both special flows leave before the API is asked about the device's
    // network, which matters only to an ordinary set-up.
    if (this.context.isAmazonLoginOnly) return this.navigateTo('login-with-amazon');
    if (this.context.isBluetoothOtaFlow) return this.navigateTo('bluetooth-ota');
    return this.decideBy(this.api.canSkipRemoteConnectionConfiguration(), (isOnNetwork) =>
      this.navigateTo(isOnNetwork ? 'select-wifi-network-skip-check' : 'select-wifi-network'),
    );
  }

  /** To the step that makes the link: it may have been lost. Backwards, or its own way back would lead here again. */
  onNavigateBackFromWifiNetworkSelection(): Promise<boolean> {
    const makesLink = this.context.doesTargetApiSupportP2pConnections() ? 'select-wifi-device' : 'open-wifi-settings';
    return this.navigation.navigateBack(stepRoute(makesLink));
  }

  // After the join

  onNetworkJoinComplete(): Promise<boolean> {
    // A device that is only being reconfigured skips icon, name and room altogether.
    if (this.context.isReconfigureOnly) return this.navigateTo('setup-complete');
    // A target that takes no icon falls through at once. If it can't be named either, the call
    // runs on to `onDeviceNameUpdateCompleteOrSkip` without showing a page in between.
    return this.context.doesTargetApiAcceptIconAssignment
      ? this.navigateTo('select-device-icon')
      : this.onDeviceIconUpdateCompleteOrSkip();
  }

  onDeviceIconUpdateCompleteOrSkip(): Promise<boolean> {
    return this.context.targetApiTypeConfig.canConfigureName
      ? this.navigateTo('enter-device-name')
      : this.onDeviceNameUpdateCompleteOrSkip();
  }

  /** Fails when a bridge's leftover devices can't be loaded. */
  onDeviceNameUpdateCompleteOrSkip(): Promise<boolean> {
    // Read before the wait, so the decision below uses the target as it was when the step ended.
    const { isTargetApiBridge, targetApiTypeConfig } = this.context;
    // Other targets get an empty list, which lets both cases share the code below.
    const orphans = isTargetApiBridge ? this.utility.loadOrphanPeripheralInfoForTargetBridge() : Promise.resolve([]);
    return this.decideBy(orphans, ({ length }) => {
      // Leftover devices come before the room: a bridge with two of them goes to their page even
      // if it can be assigned to a room.
      if (length) return this.navigateTo('bridge-peripherals-found');
      return targetApiTypeConfig.canBeAssignedToRoom
        ? this.navigateTo('select-device-room')
        : this.onRoomAssignmentCompleteOrSkip();
    });
  }

  onRoomAssignmentCompleteOrSkip(): Promise<boolean> {
    if (this.context.isTargetApiVantraVoice) return this.navigateTo('login-with-amazon');
    if (!this.utility.isCloudModelFourButtonController()) return this.navigateTo('setup-complete');
    // The flag is cleared only once the manager has loaded and the page is still the same, and
    // before the button page opens, so that page starts with nothing marked as configured.
    return this.decideBy(this.controllers(), (controllers) => {
      controllers.isAnyButtonConfigured = false;
      // The check for a four-button controller above is what justifies the assertion; the model
      // has to stay set while the import runs.
      const { id } = this.utility.cloudModel!;
      return this.navigation.navigateForward(`/enrollment/four-button-controller/button-selection/${id}`);
    });
  }

  // Two-wire devices

  async showEnrollmentTroubleshootingModalForResult(): Promise<EnrollmentTroubleshootingAction> {
    // Two waits: one for the modal to open, one for it to begin closing.
    const { role, data } = await (await this.modals.openEnrollmentTroubleshootingModal()).onWillDismiss();
    // Data counts only with the confirm role. Any other way of closing passes undefined to the
    // sanitizer.
    return sanitizeEnrollmentTroubleshootingAction(role === AlertButtonRole.CONFIRM ? data : undefined);
  }

  async performEnrollmentTroubleshootingAction(action: EnrollmentTroubleshootingAction): Promise<boolean> {
    // Resolves to false without navigating when the action is neither help nor support.
    if (action === EnrollmentTroubleshootingAction.SHOW_ENROLLMENT_MODE_HELP) return this.navigateTo('preflight-help');
    return action === EnrollmentTroubleshootingAction.CONTACT_SUPPORT && this.navigateToSupportContactInfo();
  }

  /** Any mode but "multi" joins the one device that the person picked. */
  async performDynamicBridgePeripheralJoinActions(mode?: string | null): Promise<void> {
    // `flowEnded` goes along so that the join can notice the end of the flow. No registration key
    // is passed here.
    const { remoteConnection, flowEnded } = this.context;
    if (mode === BridgePeripheralJoinMode.MULTI) await this.api.registerAllOrphanBridgePeripherals();
    else await this.api.target.vsEnrollmentAssignRemoteConnection(remoteConnection ?? undefined, flowEnded);
  }

  onDynamicBridgePeripheralJoinActionsComplete(mode?: string | null): Promise<boolean> {
    // Must be given the same mode as the join: "multi" starts the walk through the leftover
    // devices at index 0, anything else goes to the icon of the one device.
    return this.navigateTo(mode === BridgePeripheralJoinMode.MULTI ? 'select-device-settings/0' : 'select-device-icon');
  }

  /** To the leftover device of that place in the list, or to the end when there is none. */
  advanceDeviceSettingsIterator(index: number): Promise<boolean> {
    // With two leftover devices, indexes 0 and 1 open their settings and index 2 leads to the end.
    // With none, index 0 already does.
    const hasDevice = index < this.context.bridgeOrphanPeripheralCount;
    return this.navigateTo(hasDevice ? `select-device-settings/${index}` : 'setup-complete');
  }

  /** An answer that comes when the person has left the page leads nowhere. */
  private async decideBy<T>(question: Promise<T>, decide: (answer: T) => Promise<boolean>): Promise<boolean> {
    // Compared by identity, so leaving and coming back to the same page also counts as having
    // left. The result is then false and `decide` never runs. A rejected question still rejects,
    // whatever page is shown.
    const page = this.router.lastSuccessfulNavigation();
    const answer = await question;
    return page === this.router.lastSuccessfulNavigation() && decide(answer);
  }
}
