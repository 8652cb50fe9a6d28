/*
 * Gives the inherited cost logic its data source for panels: a fetcher that maps each of four
 * periods to one cloud request, made with a panel's string id, a date and the local time zone.
 */
import { inject, Injectable } from '@angular/core';
import { ResidentialBreakerPanelApi } from '../../cloud/services';
import { EnergyConsumptionFetcher } from './energy-consumption-fetcher';
import { EnergyCostServiceBase } from './energy-cost-service-base';

/** Energy use and cost of single panels. */
@Injectable({ providedIn: 'root' })
export class LoadCenterPanelEnergyConsumptionService extends EnergyCostServiceBase<string> {
  private readonly api = inject(ResidentialBreakerPanelApi);

  /**
   * The functions read `this.api` when a request is made, not while the fetcher is built.
   */
  protected readonly fetcher = new EnergyConsumptionFetcher<string>('ResidentialBreakerPanel', {
    DTD: ({ id, date, localTimeZone }) => this.api.energyConsumptionForDay(id, date, localTimeZone),
    WTD: ({ id, date, localTimeZone }) => this.api.energyConsumptionForWeek(id, date, localTimeZone),
    // Month and year requests also hand on `options`; the day and week requests above leave it
    // out.
    MTD: ({ id, date, localTimeZone, options }) => this.api.energyConsumptionForMonth(id, date, localTimeZone, options),
    YTD: ({ id, date, localTimeZone, options }) => this.api.energyConsumptionForYear(id, date, localTimeZone, options),
  });
}
