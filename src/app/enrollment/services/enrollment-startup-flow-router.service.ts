import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { buildEnvironment } from '../../../environments/build';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { injectLater } from '../../core/inject-later';
import { runWithLateLoadingOverlay, runWithLoadingOverlay } from '../../core/overlays/loading-overlay';
import { regardless } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { hasGenerationVariant, IotBridgeModelType, IotSwitchModelType } from '../../devices/models/device-models';
import { isLoadCenterModelType, LoadCenterModelType } from '../../load-center/models/load-center-model-type';
import { setupPage } from '../../load-center-setup/models/enrollment-flow';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { AssetPathService } from '../../ui/icons/asset-path.service';
import { ModalManagerService } from '../../ui/modals/modal-manager.service';
import { stepRoute } from '../models/enrollment-steps';
import {
  DeviceEnrollmentFlowType as Flow,
  getEnrollmentApiType,
  VantraSmartEnrollmentApiType as Api,
} from '../models/enrollment-types';
import type { EnrolledDevice } from './device-kinds';
import { VantraSmartEnrollmentContextService } from './vantra-smart-enrollment-context.service';

const logger = getLoggerForName('EnrollmentStartupFlowRouterService');

/** The steps, the support pages that they lead to, and the pages on which a controller's buttons are programmed. */
const deviceWizardPages =
  /^\/(enrollment\/(vantra-smart|four-button-controller)|support|button-(type-selection|summary)|new-\w+-wizard|\w+-configuration-summary)\//;
const panelWizardPages = /^\/(enrollment\/load-center|load-center\/[\w-]+-wizard|support)\//;

interface EnrollmentFlow {
  /** Sets the model type and readies the transport. */
  prepare(): Promise<unknown>;
  firstPage: string;
  /** Any other address ends the flow. */
  pages: RegExp;
  /** Closes the link to the device. */
  onEject(): Promise<unknown>;
}

/** The entry and the exit of every set-up wizard. The devices tab holds it, so the transports come only at a start. */
@Injectable({ providedIn: 'root' })
export class EnrollmentStartupFlowRouterService {
  /** For developers: offers two-wire devices in a residence without a bridge. */
  static simulateTwoWireFlow = false;

  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly loadings = inject(LoadingController);
  private readonly session = inject(AppSessionService);
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly assets = inject(AssetPathService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly modals = inject(ModalManagerService);
  private readonly deviceApi = injectLater(
    async () => (await import('./composite-enrollment-api.service')).VantraSmartCompositeEnrollmentApiService,
  );
  private readonly panelApi = injectLater(
    async () =>
      (await import('../../load-center-setup/services/load-center-composite-enrollment-api.service'))
        .LoadCenterCompositeEnrollmentApiService,
  );
  private readonly directConnection = injectLater(
    async () =>
      (await import('../../device-link/wifi/wifi-direct-connection-state-machine.service'))
        .WifiDirectConnectionStateMachineService,
  );

  private flow?: EnrollmentFlow;
  /** The clearing up after the last flow, which the next one waits for. */
  private ending: Promise<unknown> = Promise.resolve();
  private isStarting = false;
  private isAsking = false;
  private ejecting?: Promise<boolean>;

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      const hasLeft = event instanceof NavigationEnd && this.flow && !this.flow.pages.test(event.urlAfterRedirects);
      if (hasLeft) void this.endFlowSafely();
      if (event instanceof NavigationEnd) this.adoptPanelPage(event.urlAfterRedirects);
    });
  }

  get targetTypeEnrollmentIllustrationAssetPath(): string {
    return this.assets.getEnrollmentIllustrationPathByModelType(this.context.targetModelType);
  }

  // Starts. Each gives false when no wizard was opened, and does nothing while another start is under way.

  startGenericEnrollmentWizard(): Promise<boolean> {
    return this.navigation.navigateForward('/enrollment/device-type-selection');
  }

  /** For a kind of device: where it comes in several generations, the person is asked which one first. */
  async startWizardForModelTypeWithGenerationCheck(modelType: string, allowNextGen = true): Promise<boolean> {
    if (this.isStarting) return false;
    this.context.preliminaryModelType = modelType;
    return allowNextGen && hasGenerationVariant(modelType)
      ? this.navigation.navigateForward('/enrollment/generation-selection')
      : this.startWizardForModelType(modelType);
  }

  /** For an exact model. */
  async startWizardForModelType(modelType: string): Promise<boolean> {
    if (isLoadCenterModelType(modelType)) return this.startLoadCenterWizard();
    const apiType = getEnrollmentApiType(modelType);
    if (!apiType) throw new Error(`unsupported_model_type:${modelType}`);
    return this.start(async () => {
      const needsBridge = apiType === Api.VANTRA_SMART_TWO_WIRE && !(await this.canEnrollTwoWireDevices());
      return needsBridge ? this.offerBridgeFlow() : this.deviceFlow(modelType, apiType, Flow.STANDARD);
    });
  }

  /** Moves a device of the residence to another network or bridge. */
  startReconfigurationWizardForDevice(device: EnrolledDevice): Promise<boolean> {
    const apiType = getEnrollmentApiType(device.model) ?? Api.VANTRA_SMART_WIFI;
    return this.start(() => this.deviceFlow(device.model, apiType, Flow.RECONFIGURATION, device));
  }

  startVantraVoiceBleAmazonLoginWizard(): Promise<boolean> {
    return this.start(() => this.deviceFlow(IotSwitchModelType.VOICE_DIMMER, Api.VANTRA_VOICE, Flow.AMAZON_LOGIN));
  }

  startVantraSmartWifiGenWizardForBluetoothOTA(modelType?: string): Promise<boolean> {
    return this.start(() => this.deviceFlow(modelType, Api.VANTRA_SMART_BLE_GEN_2, Flow.BLE_OTA));
  }

  /** Where there is a panel already, the new hub may be meant to replace its hub. */
  startLoadCenterWizard(): Promise<boolean> {
    return this.start(async () => {
      const firstPage = setupPage((await this.hasPanel()) ? 'hub-replacement-fork' : 'preflight-setup');
      return this.panelFlow(LoadCenterModelType.QHB, firstPage, (api) => api.initializeForFullBleEnrollmentFlow());
    });
  }

  startReconfigurationWizardForBreakerPanel(panel: ResidentialBreakerPanel): Promise<boolean> {
    const firstPage = setupPage('open-wifi-settings');
    return this.start(() =>
      this.panelFlow(panel.model, firstPage, (api) => api.initializeReconfigurationFlowForPanel(panel)),
    );
  }

  startReplacementWizardForBreakerPanel(panel: ResidentialBreakerPanel): Promise<boolean> {
    const firstPage = setupPage('open-wifi-settings');
    return this.start(() =>
      this.panelFlow(panel.model, firstPage, (api) => api.initializeReplacementFlowForPanel(panel)),
    );
  }

  startLoadCenterBleFactoryResetWizard(): Promise<boolean> {
    const firstPage = setupPage('preflight-ble-check');
    return this.start(() =>
      this.panelFlow(this.context.targetModelType, firstPage, (api) => api.initializeForBleFactoryResetFlow()),
    );
  }

  /** For developers: a new panel's flow from one of its later pages on. */
  startMockLoadCenterWizard(firstPage: string): Promise<boolean> {
    return this.start(() =>
      this.panelFlow(LoadCenterModelType.QHB, firstPage, (api) => api.initializeForFullWifiEnrollmentFlow()),
    );
  }

  // Leaving

  /** False when the person stays. */
  async ejectActiveFlowWithConfirmation(): Promise<boolean> {
    if (this.isAsking || this.ejecting) return false;
    this.isAsking = true;
    try {
      return (await this.alerts.showEnrollmentEjectFlowConfirmationDialog()) && (await this.ejectActiveFlow());
    } finally {
      this.isAsking = false;
    }
  }

  /** Leads home, whatever becomes of the link. */
  ejectActiveFlow(): Promise<boolean> {
    return (this.ejecting ??= this.performEjectActionsWithLoadingSpinner()
      .catch((error) => logger.warn('could not close the link to the device: ', error))
      .then(() => this.navigation.navigateRoot('/landing-tabs'))
      .finally(() => (this.ejecting = undefined)));
  }

  performEjectActionsWithLoadingSpinner(): Promise<unknown> {
    return runWithLoadingOverlay(this.loadings, () => this.performEjectActions());
  }

  /** Fails when the link could not be closed; the rest is done all the same. */
  async performEjectActions(): Promise<unknown> {
    try {
      return await this.endFlow();
    } finally {
      this.context.preliminaryModelType = null;
      this.context.initializeModelType();
    }
  }

  private async start(choose: () => Promise<EnrollmentFlow | undefined> | EnrollmentFlow): Promise<boolean> {
    if (this.isStarting) return false;
    this.isStarting = true;
    const origin = this.router.lastSuccessfulNavigation();
    const isAtOrigin = () => origin === this.router.lastSuccessfulNavigation();
    try {
      const flow = await choose();
      if (!flow || !isAtOrigin()) return false;
      await this.endFlowSafely();
      let isOpen = false;
      try {
        await flow.prepare();
        isOpen = isAtOrigin() && (await this.navigation.navigateForward(flow.firstPage));
        return isOpen;
      } finally {
        this.flow = flow;
        if (!isOpen || !flow.pages.test(this.router.url)) await this.endFlowSafely();
      }
    } finally {
      this.isStarting = false;
    }
  }

  private deviceFlow(modelType: string | undefined, api: Api, flowType: Flow, device?: EnrolledDevice): EnrollmentFlow {
    return {
      prepare: async () => {
        this.context.initializeModelType(modelType);
        await (await this.deviceApi()).initializeFlow(api, flowType, device);
      },
      firstPage: stepRoute('preflight-check'),
      pages: deviceWizardPages,
      onEject: async () => (await this.deviceApi()).vsEnrollmentP2pDisconnect(),
    };
  }

  private panelFlow(
    modelType: string | undefined,
    firstPage: string,
    initialize: (api: Awaited<ReturnType<typeof this.panelApi>>) => Promise<void>,
  ): EnrollmentFlow {
    return {
      prepare: async () => {
        this.context.initializeModelType(modelType);
        await initialize(await this.panelApi());
      },
      firstPage,
      pages: panelWizardPages,
      onEject: async () => (await this.panelApi()).endFlow(),
    };
  }

  /** A panel's page that was opened without a start may switch the internet off too, so leaving it must clear up. */
  private adoptPanelPage(address: string): void {
    if (this.flow || this.isStarting || !address.startsWith(setupPage(''))) return;
    this.flow = this.panelFlow(undefined, address, async () => undefined);
  }

  /** Closes the link and gives the app its own networking back. Without a flow it waits for the end of the last one. */
  private endFlow(): Promise<unknown> {
    const { flow } = this;
    if (!flow) return this.ending;
    this.flow = undefined;
    this.context.endFlow();
    const restoreNetworking = async () => (await this.directConnection()).enableInternetConnectionServicesAndReset();
    const end = flow
      .onEject()
      .finally(() => restoreNetworking().catch((error) => logger.warn('could not restore the networking: ', error)));
    this.ending = regardless(end);
    return end;
  }

  private endFlowSafely(): Promise<unknown> {
    return this.endFlow().catch((error) => logger.warn('could not close the link to the device: ', error));
  }

  /** Asks the cloud: who comes straight from making a residence still has the tables of the former one. */
  private async canEnrollTwoWireDevices(): Promise<boolean> {
    if (EnrollmentStartupFlowRouterService.simulateTwoWireFlow && !buildEnvironment.production) return true;
    await this.askCloud(() => this.session.loadIotBridges());
    return !this.session.iotBridges.isEmpty();
  }

  private async hasPanel(): Promise<boolean> {
    await this.askCloud(() => this.session.loadResidentialBreakerPanelsAndBreakers());
    return !this.session.residentialBreakerPanels.isEmpty();
  }

  /** A silent cloud takes seconds, in which the tap must not seem lost. */
  private askCloud(load: () => Promise<unknown>): Promise<unknown> {
    return runWithLateLoadingOverlay(this.loadings, 300, () => regardless(load()));
  }

  private async offerBridgeFlow(): Promise<EnrollmentFlow | undefined> {
    logger.warn('a two-wire device needs a bridge, and the residence has none');
    const { cancelled, result } = await this.modals.openWiFiBridgeSetupRequiredModalForResult();
    if (result?.learnMore) logger.info('the person wants to learn more about bridges');
    return cancelled ? undefined : this.deviceFlow(IotBridgeModelType.STANDARD, Api.VANTRA_SMART_BRIDGE, Flow.STANDARD);
  }
}
