import { inject, Injectable, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { buildEnvironment } from '../../../environments/build';
import { getLoggerForName } from '../../core/util/logging';
import { hasHomeKitGenerationVariant, IotBridgeModelType, isTwoWireModel } from '../../devices/models/device-models';
import { HcsAppManagerService } from '../../session/hcs-app-manager.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { ModalManagerService } from '../../ui/modals/modal-manager.service';
import type { HarlundHomeKitAccessory } from '../models/harlund-homekit-accessory';
import { HomekitEnrollmentContextService, HomekitEnrollmentFlowType } from './homekit-enrollment-context.service';
import { VantraHomeKitAccessoryManagerService } from './vantra-home-kit-accessory-manager.service';

const logger = getLoggerForName('HomekitEnrollmentStartupFlowRouterService');

type Step =
  | 'device-type-selection'
  | 'device-generation-selection'
  | 'preflight-check'
  | 'preflight-help'
  | 'device-join'
  | 'select-bridge-peripheral'
  | 'select-wifi-bridge'
  | 'bridge-peripheral-join'
  | 'setup-complete';

/** Leads through the wizard that adds an accessory to a HomeKit home, or moves one to another bridge. */
@Injectable({ providedIn: 'root' })
export class HomekitEnrollmentStartupFlowRouterService {
  private readonly navigation = inject(NavController);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly modals = inject(ModalManagerService);
  private readonly features = inject(HcsAppManagerService);
  private readonly manager = inject(VantraHomeKitAccessoryManagerService);
  private readonly context = inject(HomekitEnrollmentContextService);

  /** Testers turn it on, for the rest of the run. */
  readonly allowExperimentalFeatures = signal(false);

  get canEnrollTwoWireDevices(): boolean {
    return this.manager.hasEnrolledIotBridge;
  }

  navigateTo(step: Step): Promise<boolean> {
    return this.navigation.navigateForward(`/homekit/enrollment/${step}`);
  }

  startGenericEnrollmentWizard(): Promise<boolean> {
    return this.navigateTo('device-type-selection');
  }

  returnToDeviceTypeSelection(): Promise<boolean> {
    return this.navigation.navigateBack('/homekit/enrollment/device-type-selection');
  }

  startWizardForModelTypeWithGenerationCheck({ targetModelType }: { targetModelType: string }): Promise<boolean> {
    this.context.preliminaryModelType = targetModelType;
    const mayChoose =
      !buildEnvironment.production || this.allowExperimentalFeatures() || this.features.doesUserHave2WireAccess;
    return mayChoose && hasHomeKitGenerationVariant(targetModelType)
      ? this.navigateTo('device-generation-selection')
      : this.startWizardForModelType(targetModelType);
  }

  startWizardForModelType(model: string): Promise<boolean> {
    this.context.targetModelType = model;
    return isTwoWireModel(model) ? this.startTwoWireEnrollmentWizard() : this.startStandardEnrollmentWizard();
  }

  startStandardEnrollmentWizard(): Promise<boolean> {
    this.context.flowType = HomekitEnrollmentFlowType.STANDARD;
    return this.navigateTo('preflight-check');
  }

  startTwoWireEnrollmentWizard(): Promise<boolean> {
    if (this.canEnrollTwoWireDevices) return this.startStandardEnrollmentWizard();
    logger.warn('a two-wire device needs a bridge, and the home has none');
    return this.showBridgeRequiredModalForResult();
  }

  startTwoWireBridgeReconfigurationWizard(accessory: HarlundHomeKitAccessory): Promise<boolean> {
    this.context.targetModelType = accessory.model;
    this.context.flowType = HomekitEnrollmentFlowType.RECONFIGURE_PERIPHERAL_BRIDGE;
    this.context.targetAccessory = accessory;
    return this.navigateTo('preflight-check');
  }

  onPreflightCheckComplete(): Promise<boolean> {
    const { targetModelType, flowType } = this.context;
    if (!isTwoWireModel(targetModelType)) return this.navigateTo('device-join');
    const isMove = flowType === HomekitEnrollmentFlowType.RECONFIGURE_PERIPHERAL_BRIDGE;
    return this.navigateTo(isMove ? 'select-wifi-bridge' : 'select-bridge-peripheral');
  }

  /** Who agrees goes on to add a bridge. */
  async showBridgeRequiredModalForResult(): Promise<boolean> {
    const { cancelled } = await this.modals.openWiFiBridgeSetupRequiredModalForResult();
    return !cancelled && this.startWizardForModelType(IotBridgeModelType.STANDARD);
  }

  ejectActiveFlow(): Promise<boolean> {
    return this.navigation.navigateBack('/homekit/landing');
  }

  async ejectActiveFlowWithConfirmation(): Promise<boolean> {
    return (await this.alerts.showEnrollmentEjectFlowConfirmationDialog()) && this.ejectActiveFlow();
  }
}
