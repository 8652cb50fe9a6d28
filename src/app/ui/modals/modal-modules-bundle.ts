import { inject, Injectable, InjectionToken, Type } from '@angular/core';
import { fetchCode } from '../../core/inject-later';
import { AssetPathService } from '../icons/asset-path.service';

/** Every page that opens as a modal from more than one place. */
export type ModalPageName =
  | 'DimmerModalPage'
  | 'FanSpeedModalPage'
  | 'ControlModalPage'
  | 'SwitchModalPage'
  | 'BreakerNameModalComponent'
  | 'LocalWifiOtaUpdateModalPage'
  | 'ResidenceDropdownSelectionModalPage'
  | 'IntroductoryFeaturesCarouselPage'
  | 'ConnectionDownModalPage'
  | 'LoadCenterOfflineWarningPage'
  | 'DeveloperRealtimeDiagnosticsModalPage'
  | 'LoadCenterBreakerSetupModalPage'
  | 'EasyLoginInfoNotePage'
  | 'WifiBridgeRequiredModalPage'
  | 'EnrollmentTroubleshootingModalPage'
  | 'DeviceIconSelectorModalPage'
  | 'DeviceRoomSelectorModalPage';

/** Most pages belong to features above this folder, so whoever starts the app provides them. */
export const MODAL_PAGES = new InjectionToken<Record<ModalPageName, () => Promise<Type<unknown>>>>('modal pages');

@Injectable({ providedIn: 'root' })
export class ModalModulesBundle {
  private readonly modalPages = inject(MODAL_PAGES);
  private readonly assets = inject(AssetPathService);
  /** Held, or the browser would ask for them again. */
  private readonly connectionDownPictures = [new Image(), new Image()];

  load(name: ModalPageName): Promise<Type<unknown>> {
    return fetchCode(this.modalPages[name]);
  }

  /** It must open when nothing can be fetched any more. */
  async preloadConnectionDown(): Promise<void> {
    const [modalPicture, homePicture] = this.connectionDownPictures;
    modalPicture.src = this.assets.getAbsoluteIllustrationPath('communication-error.svg');
    homePicture.src = this.assets.getAbsoluteIconPath('icon-no-wifi/icon-no-wifi.svg');
    await this.load('ConnectionDownModalPage');
  }

  /** Fetches all pages ahead of their first use, so that they open at once and without a connection too. */
  async preloadAll(): Promise<void> {
    await Promise.all([this.preloadConnectionDown(), ...Object.values(this.modalPages).map((load) => load())]);
  }
}
