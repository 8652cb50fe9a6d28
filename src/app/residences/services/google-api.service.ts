import { DOCUMENT, inject, Injectable } from '@angular/core';
import { buildEnvironment, buildSettings } from '../../../environments/build';
import { loadScript } from '../../core/platform/load-script';
import { toQueryString } from '../../core/util/text';
import { Address, parseResidenceLocationOptionsFromRawPlace, Place } from '../models/places';

/** What the app uses of the maps service. */
export interface GoogleMapsApi {
  places: {
    Autocomplete: new (
      input: HTMLInputElement,
      options: { types: string[]; fields: string[] },
    ) => {
      addListener(event: 'place_changed', listener: () => void): void;
      getPlace(): Place;
    };
  };
}

/** Offers places while somebody types an address. */
@Injectable({ providedIn: 'root' })
export class GoogleApiService {
  private readonly document = inject(DOCUMENT);
  private loading?: Promise<void>;
  private api?: GoogleMapsApi;

  /** Absent until it has loaded. */
  get googleMapsApi(): GoogleMapsApi | undefined {
    return this.api;
  }

  /** Loads the maps service once. After a failure the next call tries again. */
  initialize(): Promise<void> {
    return (this.loading ??= this.load().catch((error) => {
      this.loading = undefined;
      throw error;
    }));
  }

  /** Fails when the maps service didn't load; the field then takes plain text. */
  attachAutocomplete(input: HTMLInputElement, onAddress: (address: Address) => void): void {
    const autocomplete = new this.api!.places.Autocomplete(input, {
      types: ['geocode'],
      fields: ['address_component'],
    });
    autocomplete.addListener('place_changed', () =>
      onAddress(parseResidenceLocationOptionsFromRawPlace(autocomplete.getPlace())),
    );
  }

  private async load(): Promise<void> {
    const query = toQueryString({ key: buildEnvironment.google_maps_api_key, libraries: 'places' });
    await loadScript(this.document, `${buildSettings.mapsScriptUrl}?${query}`);
    this.api = (globalThis as unknown as { google: { maps: GoogleMapsApi } }).google.maps;
  }
}
