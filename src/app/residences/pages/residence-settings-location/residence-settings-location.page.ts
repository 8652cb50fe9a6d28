/*
 * Edits the address and time zone of a residence as a layer of changes over the saved values.
 * Typing, picking a place, locating the person and choosing a zone write into that layer, and the
 * computed values merge it over the residence for display. Nothing reaches the residence before
 * saving, which patches it with the merged location and then goes back to the dashboard.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { TranslatePipe } from '@ngx-translate/core';
import { getCountryForTimezone } from 'countries-and-timezones';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { AddressSuggestionsDirective } from '../../components/address-suggestions.directive';
import { IllustratedTaskComponent } from '../../components/illustrated-task.component';
import { ResidencePageBase } from '../../components/residence-page-base';
import type { Address } from '../../models/places';
import {
  canSaveStreet,
  fullAddressOf,
  isLocatedAt,
  locationOf,
  ResidenceLocation,
  shortAddressOf,
} from '../../models/residence-location';
import { timeZones } from '../../models/time-zones';
import { LocationService } from '../../services/location.service';
import { ResidenceManagerService } from '../../services/residence-manager.service';

/** The address and time zone of a residence. Sunrise and sunset depend on them. */
@Component({
  selector: 'app-residence-settings-location',
  templateUrl: './residence-settings-location.page.html',
  styleUrl: './residence-settings-location.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddressSuggestionsDirective,
    CommonSquareButtonComponent,
    FlexOverlayComponent,
    IllustratedTaskComponent,
    InputStackedLabelComponent,
    IonButton,
    IonContent,
    IonSelect,
    IonSelectOption,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class ResidenceSettingsLocationPage extends ResidencePageBase {
  private readonly residences = inject(ResidenceManagerService);
  private readonly locations = inject(LocationService);
  private readonly backAction = inject(CustomBackActionService);
  private readonly action = pageAction();

  protected readonly residence = computed(() => this.session.residences.get(this.home()));
  protected readonly dashboardRoute = computed(() => `/residence-settings/dashboard/${this.home()}`);

  /** What the person has changed. Everything else follows the residence. */
  private readonly changes = signal<ResidenceLocation>({});
  /**
   * The later spread wins for each key that is present, even if its value is empty or undefined.
   * With a saved locality 'Boston' and a change { locality: '' } the result is '', which is how an
   * old town gets cleared.
   */
  protected readonly location = computed(() => ({ ...locationOf(this.residence() ?? {}), ...this.changes() }));
  /** The text of the address field, once somebody has typed there. */
  private readonly typedAddress = signal<string | undefined>(undefined);
  /**
   * An emptied field is '', which ?? keeps, so the saved address doesn't jump back in while
   * somebody deletes the text.
   */
  protected readonly fullAddress = computed(() => this.typedAddress() ?? fullAddressOf(this.location()));
  protected readonly shortAddress = computed(() => shortAddressOf(this.location()));
  /**
   * A town or a time zone is enough; a street alone doesn't count.
   */
  protected readonly hasLocation = computed(() => !!(this.location().locality || this.location().timezone));
  protected readonly isEntering = signal(false);
  protected readonly timeZones = timeZones;
  /**
   * The check for a residence comes first, since the next one relies on it being there. The
   * comparison takes just the changes, while the street is judged after merging, so a saved street
   * counts too.
   */
  protected readonly shouldDisableSave = computed(
    () => !this.residence() || isLocatedAt(this.residence()!, this.changes()) || !canSaveStreet(this.location().street),
  );

  /**
   * Merges with the earlier changes, so choosing a zone after an address keeps both.
   */
  protected change(changes: ResidenceLocation): void {
    this.changes.update((earlier) => ({ ...earlier, ...changes }));
  }

  /**
   * The typed line goes whole into the street. The four other parts are blanked rather than left
   * out, or the merge would bring back the saved ones. The time zone stays as it was.
   */
  protected setResidenceStreet(street: string): void {
    this.typedAddress.set(street);
    this.change({ street, locality: '', region: '', postcode: '', country: '' });
  }

  /** What the place lacks must not stay from the address before. */
  protected usePlace({ street = '', locality = '', region = '', postcode = '', country = '' }: Address): void {
    // Without this the typed text would keep hiding the address put together from the picked
    // place.
    this.typedAddress.set(undefined);
    this.change({ street, locality, region, postcode, country });
  }

  protected setTimeZone(id: string): void {
    this.change({ timezone: timeZones.find((zone) => zone.id === id) });
  }

  protected populateUserLocation(): Promise<void> {
    // There are three outcomes. No result leaves the page as it is, an unconfirmed one opens the
    // form without using the address found, and a confirmed one fills the address in first and
    // then opens the form.
    return this.action.run(() => this.locations.locateResidence({}), {
      done: (located) => {
        if (!located) return;
        if (located.isConfirmed) this.usePlace(located.address);
        this.isEntering.set(true);
      },
    });
  }

  /**
   * The page is left in the done branch alone. After a failure the changes stay in their signal,
   * so the person can save again without retyping.
   */
  protected onSave(): Promise<void> {
    return this.action.runCovered(() => this.persistChanges(), {
      done: () => this.backAction.execute(this.dashboardRoute()),
      failed: (error) => this.residences.showResidenceUpdateErrorDialog(error),
    });
  }

  /** The zone tells the country where the address doesn't. */
  private persistChanges(): Promise<unknown> {
    const location = this.location();
    const { country, timezone } = location;
    // Typing an address blanks the country, which leads here. With zone 'Europe/Zurich' the lookup
    // gives 'CH'; a zone without a country falls back to 'US'. If the country is known or there is
    // no zone, the object is empty and changes nothing.
    const zoneCountry = !country && timezone ? { country: getCountryForTimezone(timezone.id)?.id ?? 'US' } : {};
    // The zone's country is spread last so that it replaces the blank one.
    return this.residences.patch(this.home()!, { ...location, ...zoneCountry });
  }
}
