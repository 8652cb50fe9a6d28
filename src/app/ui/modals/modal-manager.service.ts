import { effect, inject, Injectable } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import type { ModalOptions } from '@ionic/angular';
import { BiometricType } from '../../account/models/biometrics';
import { injectLater } from '../../core/inject-later';
import { claimAnswer, DialogResult } from '../../core/overlays/alerts';
import { AlertButtonRole } from '../../core/util/alert-button-role';
import { getLoggerForName } from '../../core/util/logging';
import {
  isDimmableModel,
  isFanSpeedControllerModel,
  isFourButtonControllerModel,
} from '../../devices/models/device-models';
import { AppSessionService } from '../../session/app-session.service';
import { injectTranslate } from '../language/inject-translate';
import { WholeDictionary } from '../language/whole-dictionary';
import { modalEnterAnimation, modalLeaveAnimation } from './modal-animations';
import { ModalController } from './modal-controller';
import { ModalModulesBundle, ModalPageName } from './modal-modules-bundle';

const logger = getLoggerForName('ModalManagerService');

/** The page that controls a device, by what its model can do. A fan also counts as dimmable, so it comes first. */
function controlPageFor(model: unknown): ModalPageName {
  if (isFourButtonControllerModel(model)) return 'ControlModalPage';
  if (isFanSpeedControllerModel(model)) return 'FanSpeedModalPage';
  return isDimmableModel(model) ? 'DimmerModalPage' : 'SwitchModalPage';
}

/** Opens the app's shared modal pages. Unless said otherwise a method resolves with the modal once it is on screen. */
@Injectable({ providedIn: 'root' })
export class ModalManagerService {
  private readonly pages = inject(ModalModulesBundle);
  private readonly session = inject(AppSessionService);
  private readonly router = inject(Router);
  private readonly translate = injectTranslate();
  private readonly dictionary = inject(WholeDictionary);
  private readonly controller = inject(ModalController);
  private openingControl?: Promise<HTMLIonModalElement | undefined>;
  /** The device that was tapped last. */
  private wantedControl?: number;
  private readonly localWifiUpdate = injectLater(() =>
    import('../../firmware/services/wifi-local-update.service').then((m) => m.WifiLocalUpdateService),
  );

  constructor() {
    // After the page has what it needs. A stranger meets only what tells of a lost connection.
    effect((onCleanup) => {
      const hasHome = !this.session.residences.isEmpty();
      const preload = () => (hasHome ? this.pages.preloadAll() : this.pages.preloadConnectionDown());
      const timer = setTimeout(
        () => void preload().catch((error) => logger.warn('could not fetch the modal pages ahead: ', error)),
        hasHome ? 5000 : 1000,
      );
      onCleanup(() => clearTimeout(timer));
    });
  }

  /** Waits for no texts, since none could come; its own are part of the first load. */
  async openInternetConnectionDownModal() {
    return this.present({ component: await this.pages.load('ConnectionDownModalPage') });
  }

  openBiometricsInfoModal(isConfirmationModal: boolean, type: BiometricType) {
    return this.open('EasyLoginInfoNotePage', { componentProps: { isConfirmationModal, type } });
  }

  openWiFiBridgeSetupRequiredModal() {
    return this.open('WifiBridgeRequiredModalPage', { cssClass: 'wifi-bridge-required-modal' });
  }

  /** The data travels along when the person refused too: it tells whether they want to learn more. */
  async openWiFiBridgeSetupRequiredModalForResult(): Promise<DialogResult<{ learnMore: boolean } | undefined>> {
    return this.answerOf(await this.openWiFiBridgeSetupRequiredModal());
  }

  openEnrollmentTroubleshootingModal(componentProps: Record<string, unknown> = {}) {
    return this.open('EnrollmentTroubleshootingModalPage', {
      cssClass: 'enrollment-troubleshooting-modal',
      componentProps,
    });
  }

  openIntroductoryFeaturesCarouselModal() {
    return this.open('IntroductoryFeaturesCarouselPage', { cssClass: ['fullscreen', 'intro-carousel'] });
  }

  async openIotSwitchManualUpdateModal(iotSwitchId: number) {
    await (await this.localWifiUpdate()).initializeIotSwitchUpdateContext(iotSwitchId);
    return this.showLocalWifiUpdateModal();
  }

  async openHomeKitAccessoryManualUpdateModal(accessoryId: number | string) {
    await (await this.localWifiUpdate()).initializeHomeKitUpdateContext(accessoryId);
    return this.showLocalWifiUpdateModal();
  }

  /** Updates the device that the local update service is aimed at. */
  showLocalWifiUpdateModal() {
    return this.open('LocalWifiOtaUpdateModalPage', { cssClass: 'app-modal-fullscreen', backdropDismiss: false });
  }

  openDeviceIconSelectorModal(selectedIcon = '') {
    return this.open('DeviceIconSelectorModalPage', { cssClass: 'fullscreen', componentProps: { selectedIcon } });
  }

  async openDeviceIconSelectorModalForResult(selectedIcon?: string): Promise<DialogResult<string | null>> {
    return this.pick(await this.openDeviceIconSelectorModal(selectedIcon), 'selectedIcon', '');
  }

  openDeviceRoomSelectorModal(roomId?: number | null, deviceName = '') {
    return this.open('DeviceRoomSelectorModalPage', { cssClass: 'fullscreen', componentProps: { roomId, deviceName } });
  }

  /** The room -1 stands for "none". */
  async openDeviceRoomSelectorModalForResult(
    roomId?: number | null,
    deviceName?: string,
  ): Promise<DialogResult<number | null>> {
    return this.pick(await this.openDeviceRoomSelectorModal(roomId, deviceName), 'roomId', -1);
  }

  openLoadCenterOfflineWarningModal() {
    return this.open('LoadCenterOfflineWarningPage');
  }

  /** Closes with a `ModalResult` of the breaker. */
  openLoadCenterBreakerSetupModal(breakerId: string, isVirtual = true) {
    return this.open('LoadCenterBreakerSetupModalPage', { componentProps: { breakerId, isVirtual } });
  }

  openResidenceSelectionModal() {
    return this.open('ResidenceDropdownSelectionModalPage', {
      cssClass: 'dropdown-list-modal',
      htmlAttributes: { 'aria-label': this.translate('RESIDENCES') },
      enterAnimation: modalEnterAnimation,
      leaveAnimation: modalLeaveAnimation,
      backdropDismiss: true,
      showBackdrop: true,
    });
  }

  openIotSwitchModelForFocusDevice() {
    return this.openIotSwitchModalById(this.session.iotSwitches.focusKey as number);
  }

  /** Controls a device, which becomes the chosen one. Gives nothing when the person has gone on to another page meanwhile. */
  openIotSwitchModalById(id: number): Promise<HTMLIonModalElement | undefined> {
    this.session.iotSwitches.setFocusByKey(id);
    this.wantedControl = id;
    return (this.openingControl ??= this.openWantedControl().finally(() => (this.openingControl = undefined)));
  }

  /** On a slow line somebody may tap another device, or leave, before the modal's page is there. */
  private async openWantedControl(): Promise<HTMLIonModalElement | undefined> {
    const leaving = this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) this.wantedControl = undefined;
    });
    try {
      while (this.wantedControl !== undefined) {
        const modelId = this.wantedControl;
        const component = await this.pages.load(controlPageFor(this.session.iotSwitches.get(modelId)?.model));
        await this.dictionary.whenThere();
        if (modelId === this.wantedControl)
          return await this.present({ component, cssClass: 'device-modal', componentProps: { modelId } });
      }
      return undefined;
    } finally {
      leaving.unsubscribe();
    }
  }

  async openModalWithOptions(options: ModalOptions): Promise<HTMLIonModalElement> {
    await this.dictionary.whenThere();
    return this.present(options);
  }

  private async present(options: ModalOptions): Promise<HTMLIonModalElement> {
    const modal = await this.controller.create(options);
    await modal.present();
    return modal;
  }

  private async open(page: ModalPageName, options: Omit<ModalOptions, 'component'> = {}): Promise<HTMLIonModalElement> {
    return this.openModalWithOptions({ ...options, component: await this.pages.load(page) });
  }

  private async pick<T>(modal: HTMLIonModalElement, member: string, fallback: T): Promise<DialogResult<T | null>> {
    const { cancelled, result } = await this.answerOf<Record<string, T>>(modal);
    return { cancelled, result: cancelled ? null : (result?.[member] ?? fallback) };
  }

  /** A double press opens one modal, and only the first press has its answer. */
  private async answerOf<T>(modal: HTMLIonModalElement): Promise<DialogResult<T | undefined>> {
    if (!claimAnswer(modal)) return { cancelled: true, result: undefined };
    const { data, role } = await modal.onWillDismiss<T>();
    return { cancelled: role !== AlertButtonRole.CONFIRM, result: data };
  }
}
