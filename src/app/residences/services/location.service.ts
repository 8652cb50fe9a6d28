import { inject, Injectable } from '@angular/core';
import { Geolocation } from '@capacitor/geolocation';
import { LoadingController } from '@ionic/angular/loading-controller';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { cloudCall } from '../../cloud/cloud-call';
import type { GeoPoint, Residence } from '../../cloud/models/residence';
import { GeocoderApi } from '../../cloud/services';
import { runWithLoadingOverlayOptions } from '../../core/overlays/loading-overlay';
import { PermissionsPrimingService } from '../../core/permissions/permissions-priming.service';
import { HardbPlatform } from '../../core/platform/hardb-platform';
import { AlertButtonRole } from '../../core/util/alert-button-role';
import { getLoggerForName } from '../../core/util/logging';
import { escapeHtml } from '../../core/util/text';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import type { Address } from '../models/places';

const logger = getLoggerForName('LocationService');

/** The address where the person is, as the cloud knows it and as one line. */
export interface LocatedAddress {
  address: Address;
  line: string;
  isConfirmed: boolean;
}

/** Finds out where the person is and which address that is. */
@Injectable({ providedIn: 'root' })
export class LocationService {
  private readonly screen = inject(Platform);
  private readonly platform = inject(HardbPlatform);
  private readonly permissions = inject(PermissionsPrimingService);
  private readonly geocoder = inject(GeocoderApi);
  private readonly dialogs = inject(AlertDialogManagerService);
  private readonly loadings = inject(LoadingController);
  private readonly translations = inject(TranslateService);

  /**
   * Puts the residence where the person is and asks whether the address there is right. Gives nothing after a failure,
   * of which the person has been told.
   */
  async locateResidence(residence: Partial<Residence>): Promise<LocatedAddress | undefined> {
    try {
      if (!(await this.requireLocationServicesIfNecessary())) throw 'location_unavailable';
      const position = await runWithLoadingOverlayOptions(this.loadings, { spinner: 'bubbles' }, () =>
        this.getMyLocation(),
      );
      residence.geopoint = position;
      const { normalized: address } = await this.createAddress(position);
      const line = this.flattenToAddressString(address);
      return { address, line, isConfirmed: await this.showAddressVerificationDialog(line) };
    } catch (error) {
      await this.showLocationLoadErrorDialogDynamic(error);
      return undefined;
    }
  }

  async getMyLocation(): Promise<GeoPoint> {
    await this.screen.ready();
    const { coords } = await Geolocation.getCurrentPosition({ timeout: 20000 });
    return { lat: coords.latitude, lng: coords.longitude };
  }

  createAddress({ lat, lng }: GeoPoint): Promise<{ normalized: Address }> {
    return cloudCall(this.geocoder.reverse(lat, lng));
  }

  /** The address as one line. */
  flattenToAddressString({ street, locality, region, postcode, country }: Address): string {
    return [street, locality, region, postcode, country].map((piece) => piece ?? '').join(', ');
  }

  /** Whether the location can be used. A phone asks the person first; a browser does so by itself. */
  async requireLocationServicesIfNecessary(): Promise<boolean> {
    return !this.platform.isNativeShell || this.permissions.requireLocationServices();
  }

  showAddressVerificationDialog(address: string): Promise<boolean> {
    return this.dialogs.showConfirmationDialog({
      header: this.translations.instant('IS_THIS_ADDRESS_CORRECT'),
      message: `<div>${escapeHtml(address)}</div>`,
      buttons: [
        { text: this.translations.instant('ENTER_MY_ZIP_CODE_MANUALLY'), role: AlertButtonRole.CANCEL },
        { text: this.translations.instant('YES'), role: AlertButtonRole.CONFIRM },
      ],
    });
  }

  /** Explains what the phone's settings lack; where they lack nothing, that the location could not be loaded. */
  async showLocationLoadErrorDialogDynamic(error: unknown): Promise<void> {
    const isPhoneReady =
      !this.platform.isNativeShell || (await this.permissions.showDynamicLocationStatusErrorDialog());
    if (isPhoneReady) await this.showLocationLoadErrorDialog(error);
  }

  showLocationLoadErrorDialog(error: unknown): Promise<HTMLIonAlertElement> {
    logger.warn('could not load the location: ', error);
    return this.dialogs.showAlertDialog({
      header: this.translations.instant('ERROR'),
      subHeader: this.translations.instant('FAILED_TO_LOAD_LOCATION_INFO'),
      buttons: [{ text: this.translations.instant('OKAY'), role: AlertButtonRole.CANCEL }],
    });
  }
}
