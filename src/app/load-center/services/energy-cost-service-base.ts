import { computed, inject, signal } from '@angular/core';
import { DateRange } from '../../core/util/dates';
import { AppSessionService } from '../../session/app-session.service';
import { toMonthLabeledEnergyPoints } from '../models/energy-graph';
import { DatedEnergyPoint, slotPointsForLastTwelveMonths, sumEnergyConsumption } from '../models/energy-points';
import { EnergyConsumptionFetcher } from './energy-consumption-fetcher';
import { LoadCenterPreferencesService } from './load-center-preferences.service';

/** What is known of a residence's or panel's energy. A figure that was never loaded is nothing, not 0. */
export class EnergyFigures {
  readonly month = signal<{ start: number; points: DatedEnergyPoint[] } | undefined>(undefined);
  readonly yearPoints = signal<DatedEnergyPoint[] | undefined>(undefined);

  /** kWh of each of the last twelve months. */
  readonly yearGraphPoints = computed(() => {
    const points = this.yearPoints();
    return points && toMonthLabeledEnergyPoints(slotPointsForLastTwelveMonths(points, this.getCycle().end));
  });

  constructor(
    private readonly getKwhRate: () => number,
    private readonly getCycle: () => DateRange,
  ) {}

  /** A sum of another billing cycle would stand under the wrong dates. */
  get currentMonthCost(): number | undefined {
    const month = this.month();
    return month?.start === this.getCycle().start.getTime() ? this.costOf(month.points) : undefined;
  }

  /** The dates of `currentMonthCost`. Before that is known, neither is the person's billing day. */
  get currentMonth(): DateRange | undefined {
    return this.currentMonthCost === undefined ? undefined : this.getCycle();
  }

  /** The points reach back twelve months, for the graph. Those of last year are no cost of this one. */
  get yearToDateCost(): number | undefined {
    const year = this.getCycle().end.getFullYear();
    return this.costOf(this.yearPoints()?.filter(({ timestamp }) => new Date(timestamp).getFullYear() === year));
  }

  private costOf(points?: DatedEnergyPoint[]): number | undefined {
    return points && sumEnergyConsumption(points) * this.getKwhRate();
  }
}

/** Holds the figures of each target apart, so that a late or failed load never shows those of another. */
export abstract class EnergyCostServiceBase<Id extends string | number> {
  protected readonly session = inject(AppSessionService);
  private readonly preferences = inject(LoadCenterPreferencesService);
  private readonly known = new Map<string, EnergyFigures>();

  protected abstract readonly fetcher: EnergyConsumptionFetcher<Id>;

  figuresOf(id: Id): EnergyFigures {
    const key = `${this.fetcher.viewer} ${id}`;
    if (!this.known.has(key)) {
      this.known.set(
        key,
        new EnergyFigures(
          () => this.session.targetKwhRate,
          () => this.preferences.currentBillingCycle,
        ),
      );
    }
    return this.known.get(key)!;
  }

  /** What a failure keeps from being replaced stays as it was. */
  async loadFiguresOf(id: Id): Promise<void> {
    const figures = this.figuresOf(id);
    await this.preferences.load();
    const getStart = () => this.preferences.currentBillingCycle.start.getTime();
    const start = getStart();
    const points = await this.fetcher.getMonthToDate(id, this.preferences.billingDay);
    if (start === getStart()) figures.month.set({ start, points });
    figures.yearPoints.set(await this.fetcher.getYearToDate(id));
  }
}
