/*
 * Connects the inherited cost logic to the cloud's residence requests and narrows it to the
 * residence the session has chosen, whose numeric id is used for both loading and reading.
 */
import { inject, Injectable } from '@angular/core';
import { ResidenceApi } from '../../cloud/services';
import { EnergyConsumptionFetcher } from './energy-consumption-fetcher';
import { EnergyCostServiceBase, EnergyFigures } from './energy-cost-service-base';

/** Energy use and cost of the chosen residence. */
@Injectable({ providedIn: 'root' })
export class ResidenceEnergyConsumptionService extends EnergyCostServiceBase<number> {
  private readonly api = inject(ResidenceApi);

  protected readonly fetcher = new EnergyConsumptionFetcher<number>('Residence', {
    // Of the four periods only the month sends the time zone; `options` goes with month and year.
    DTD: ({ id, date }) => this.api.energyConsumptionForDay(id, date),
    WTD: ({ id, date }) => this.api.energyConsumptionForWeek(id, date),
    MTD: ({ id, date, localTimeZone, options }) => this.api.energyConsumptionForMonth(id, date, localTimeZone, options),
    YTD: ({ id, date, options }) => this.api.energyConsumptionForYear(id, date, options),
  });

  get figures(): EnergyFigures {
    // The id is read at each access, so the figures follow a change of residence. One must be
    // chosen by then, here and in `loadConsumptionData`.
    return this.figuresOf(this.session.residenceId!);
  }

  loadConsumptionData(): Promise<void> {
    return this.loadFiguresOf(this.session.residenceId!);
  }
}
