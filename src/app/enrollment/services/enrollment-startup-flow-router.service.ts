import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { regardless } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { hasGenerationVariant, IotBridgeModelType } from '../../devices/models/device-models';
import { isLoadCenterModelType, LoadCenterModelType } from '../../load-center/models/load-center-model-type';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { ModalManagerService } from '../../ui/modals/modal-manager.service';
import {
  DeviceEnrollmentFlowType as Flow,
  getEnrollmentApiType,
  VantraSmartEnrollmentApiType as Api,
} from '../models/enrollment-types';
import { VantraSmartEnrollmentContextService } from './vantra-smart-enrollment-context.service';

const logger = getLoggerForName('EnrollmentStartupFlowRouterService');

/** The entry and the exit of every set-up wizard. */
@Injectable({ providedIn: 'root' })
export class EnrollmentStartupFlowRouterService {
  private readonly navigation = inject(NavController);
  private readonly session = inject(AppSessionService);
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly dialogs = inject(AlertDialogManagerService);
  private readonly modals = inject(ModalManagerService);

  startGenericEnrollmentWizard(): Promise<boolean> {
    return this.navigation.navigateForward('/enrollment/device-type-selection');
  }

  /** For a kind of device: where it comes in several generations, the person is asked which one first. */
  startWizardForModelTypeWithGenerationCheck(modelType: string, allowNextGen = true): Promise<boolean> {
    this.context.preliminaryModelType = modelType;
    return allowNextGen && hasGenerationVariant(modelType)
      ? this.navigation.navigateForward('/enrollment/generation-selection')
      : this.startWizardForModelType(modelType);
  }

  /** For an exact model. False when the person turns down the bridge that it needs. */
  async startWizardForModelType(modelType: string): Promise<boolean> {
    if (isLoadCenterModelType(modelType)) return this.startLoadCenterWizard();
    const apiType = getEnrollmentApiType(modelType);
    if (!apiType) throw new Error(`unsupported_model_type:${modelType}`);
    if (apiType === Api.VANTRA_SMART_TWO_WIRE && !(await this.hasBridge())) return this.offerBridgeWizard();
    return this.startDeviceWizard(modelType, apiType, Flow.STANDARD);
  }

  /** Sets up a device again that belongs to the residence already. */
  startReconfigurationWizardForDevice({ model }: { model?: string | null }): Promise<boolean> {
    return this.startDeviceWizard(model, getEnrollmentApiType(model) ?? Api.VANTRA_SMART_WIFI, Flow.RECONFIGURATION);
  }

  startLoadCenterBleFactoryResetWizard(): Promise<boolean> {
    return this.navigation.navigateForward('/enrollment/load-center/preflight-ble-check');
  }

  /** False when the person stays. */
  async ejectActiveFlowWithConfirmation(): Promise<boolean> {
    if (!(await this.dialogs.showEnrollmentEjectFlowConfirmationDialog())) return false;
    this.context.preliminaryModelType = null;
    this.context.initializeModelType();
    return this.navigation.navigateRoot('/landing-tabs');
  }

  private startDeviceWizard(modelType: string | null | undefined, apiType: Api, flowType: Flow): Promise<boolean> {
    this.context.initializeModelType(modelType);
    this.context.targetApiType = apiType;
    this.context.flowType = flowType;
    return this.navigation.navigateForward('/enrollment/vantra-smart');
  }

  /** Where there is a panel already, the new hub may be meant to replace its hub. */
  private async startLoadCenterWizard(): Promise<boolean> {
    this.context.initializeModelType(LoadCenterModelType.QHB);
    return this.navigation.navigateForward(
      (await this.hasPanel()) ? '/enrollment/load-center/hub-replacement-fork' : '/enrollment/load-center',
    );
  }

  /** Asks the cloud: who comes straight from making a residence still has the tables of the former one. */
  private async hasBridge(): Promise<boolean> {
    await regardless(this.session.loadIotBridges());
    return !this.session.iotBridges.isEmpty();
  }

  private async hasPanel(): Promise<boolean> {
    await regardless(this.session.loadResidentialBreakerPanelsAndBreakers());
    return !this.session.residentialBreakerPanels.isEmpty();
  }

  private async offerBridgeWizard(): Promise<boolean> {
    logger.warn('a two-wire device needs a bridge, and the residence has none');
    const { cancelled, result } = await this.modals.openWiFiBridgeSetupRequiredModalForResult();
    if (result?.learnMore) logger.info('the person wants to learn more about bridges');
    return !cancelled && this.startWizardForModelType(IotBridgeModelType.STANDARD);
  }
}
