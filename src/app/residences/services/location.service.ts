import { inject, Injectable } from '@angular/core';
import { Geolocation } from '@capacitor/geolocation';
import { LoadingController } from '@ionic/angular/loading-controller';
import { Platform } from '@ionic/angular/platform';
import { cloudCall } from '../../cloud/cloud-call';
import type { GeoPoint, Residence } from '../../cloud/models/residence';
import { GeocoderApi } from '../../cloud/services';
import { cancelButton, confirmButton, DialogService } from '../../core/overlays/dialog.service';
import { runWithLoadingOverlayOptions } from '../../core/overlays/loading-overlay';
import { PermissionsPrimingService } from '../../core/permissions/permissions-priming.service';
import { HardbPlatform } from '../../core/platform/hardb-platform';
import { getLoggerForName } from '../../core/util/logging';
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
  private readonly dialogs = inject(DialogService);
  private readonly loadings = inject(LoadingController);

  /**
   * Puts the residence where the person is and asks whether the address there is right. Gives nothing after a failure,
   * of which the person has been told.
   */
  async locateResidence(residence: Partial<Residence>): Promise<LocatedAddress | undefined> {
    try {
      if (!(await this.requireLocationServicesIfNecessary())) throw new Error('location_unavailable');
      const address = await runWithLoadingOverlayOptions(this.loadings, { spinner: 'bubbles' }, async () => {
        residence.geopoint = await this.getMyLocation();
        return (await this.createAddress(residence.geopoint)).normalized;
      });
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
    return this.dialogs.ask({
      header: 'IS_THIS_ADDRESS_CORRECT',
      message: { literal: address },
      buttons: [cancelButton('ENTER_MY_ZIP_CODE_MANUALLY'), confirmButton('YES')],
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
    return this.dialogs.tell({
      header: 'ERROR',
      subHeader: 'FAILED_TO_LOAD_LOCATION_INFO',
      buttons: [cancelButton('OKAY')],
    });
  }
}
