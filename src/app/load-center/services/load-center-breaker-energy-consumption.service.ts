/*
 * Turns a breaker's dated readings into kWh, cost and labeled graph points. The fetcher answers
 * from storage or calls back into the source given here, which adds panel and position from the
 * session. Sum, cost and month graph all start from the same trimmed billing month, so they agree
 * with each other. `initialize` belongs before the loads, since they read the billing day without
 * waiting for it and may need the focused panel.
 */
import { inject, Injectable } from '@angular/core';
import { cloudCall } from '../../cloud/cloud-call';
import { ResidentialBreakerApi } from '../../cloud/services';
import { AppSessionService } from '../../session/app-session.service';
import {
  EnergyGraphPoint,
  toDayLabeledEnergyPoints,
  toMonthLabeledEnergyPoints,
  toWeekdayLabeledEnergyPoints,
} from '../models/energy-graph';
import {
  DatedEnergyPoint,
  slotPointsForLastSevenDays,
  slotPointsForLastTwelveMonths,
  slotPointsForRange,
  sumEnergyConsumption,
} from '../models/energy-points';
import { EnergyConsumptionFetcher, EnergyConsumptionRequest } from './energy-consumption-fetcher';
import { LoadCenterPreferencesService } from './load-center-preferences.service';

/** Energy use and cost of single breakers of the chosen panel. */
@Injectable({ providedIn: 'root' })
export class LoadCenterBreakerEnergyConsumptionService {
  private readonly session = inject(AppSessionService);
  private readonly preferences = inject(LoadCenterPreferencesService);
  private readonly api = inject(ResidentialBreakerApi);
  /**
   * The fetcher calls `inject` in its own fields, so it has to be created in an injection context,
   * as it is here. The target type is part of the storage key and keeps these records apart from
   * those of panels and residences.
   */
  private readonly fetcher = new EnergyConsumptionFetcher<string>('ResidentialBreaker', {
    DTD: (request) => this.api.energyConsumptionForDay(...this.valuesOf(request)),
    WTD: (request) => this.api.energyConsumptionForWeek(...this.valuesOf(request)),
    MTD: (request) => this.api.energyConsumptionForMonth(...this.valuesOf(request), request.options),
    YTD: (request) => this.api.energyConsumptionForYear(...this.valuesOf(request), request.options),
  });

  /** Chooses the panel and loads the billing day. */
  async initialize(panelId: string): Promise<void> {
    this.session.residentialBreakerPanels.setFocusByKey(panelId);
    await this.preferences.load();
  }

  async loadBreakerConsumptionKwhForBillingMonth(breakerId: string): Promise<number> {
    return sumEnergyConsumption(await this.loadBillingMonth(breakerId));
  }

  /** Dollars, rounded to cents. */
  async loadBreakerConsumptionCostForBillingMonth(breakerId: string): Promise<number> {
    const kwh = await this.loadBreakerConsumptionKwhForBillingMonth(breakerId);
    // Rounded once, at the end: 12.345 kWh at 0.13 are 1.60485, which gives 160 cents and so 1.6.
    return Math.round(kwh * this.session.targetKwhRate * 100) / 100;
  }

  async loadBreakerConsumptionGraphDataForWeek(breakerId: string): Promise<EnergyGraphPoint[]> {
    return toWeekdayLabeledEnergyPoints(
      slotPointsForLastSevenDays(await this.fetcher.getWeekToDate(breakerId), this.today),
    );
  }

  async loadBreakerConsumptionGraphDataForMonth(breakerId: string): Promise<EnergyGraphPoint[]> {
    const points = await this.loadBillingMonth(breakerId);
    // Days without a reading get a slot with 0, so the graph has no gaps.
    return toDayLabeledEnergyPoints(slotPointsForRange(points, this.preferences.currentBillingCycle));
  }

  async loadBreakerConsumptionGraphDataForYear(breakerId: string): Promise<EnergyGraphPoint[]> {
    // Without an end date the fetcher asks for the last twelve months, which is what these slots
    // need; a calendar year would leave the earlier ones empty.
    return toMonthLabeledEnergyPoints(
      slotPointsForLastTwelveMonths(await this.fetcher.getYearToDate(breakerId), this.today),
    );
  }

  /** Made-up readings, for developers. */
  generateEnergyConsumptionPointsForBreakerById(breakerId: string, count: number): Promise<unknown> {
    const snapshots = Array.from({ length: count }, () => ({
      residentialBreakerId: breakerId,
      timestamp: new Date(),
      energyConsumption: Math.round(Math.random() * 1000) / 100,
      position: 1337,
    }));
    return cloudCall(this.api.createManyResidentialBreakerSnapshots(breakerId, snapshots), 10000);
  }

  /**
   * Today by the home's calendar, which can be a day off from the phone's.
   */
  private get today(): Date {
    return this.preferences.currentBillingCycle.end;
  }

  private async loadBillingMonth(breakerId: string): Promise<DatedEnergyPoint[]> {
    const points = await this.fetcher.getMonthToDate(breakerId, this.preferences.billingDay);
    // The answer can reach back before the cycle: with billing day 18, a reading of the 17th is
    // dropped here.
    return this.preferences.trimPointsByBillingCycle(points);
  }

  private valuesOf({ id, date, localTimeZone }: EnergyConsumptionRequest<string>) {
    const { residentialBreakerPanels, residentialBreakers } = this.session;
    const breaker = residentialBreakers.get(id);
    // Another page may have chosen another panel while this one waited.
    const panelId = breaker?.residentialBreakerPanelId ?? residentialBreakerPanels.focusKey!;
    // The order is that of the API's parameters, into which the tuple is spread. A breaker that
    // the session does not know gets position 0.
    return [panelId, id, date, localTimeZone, breaker?.position ?? 0] as const;
  }
}
