import { Injectable } from '@angular/core';

/** Energy use and cost of the chosen residence. No figure is known yet, and who shows them hides their place. */
@Injectable({ providedIn: 'root' })
export class ResidenceEnergyConsumptionService {
  readonly monthToDateCost: number | undefined = undefined;
  readonly yearToDateCost: number | undefined = undefined;
  readonly monthCostRange: { start: Date; end: Date } | undefined = undefined;

  async loadConsumptionData(): Promise<void> {}
}
