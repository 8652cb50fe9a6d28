/*
 * Loads a figure for each smart breaker of a panel and offers them sorted for a graph. A load
 * needs both a source, from loadFor, and a watcher, from watch; whichever comes second starts it.
 * Changing the mode loads again. Each load takes a number from lastLoad, and results count just
 * while that number is the latest.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { DateRange } from '../../../core/util/dates';
import { pageLanguage } from '../../../core/util/language';
import { getLoggerForName } from '../../../core/util/logging';
import { Breaker, isSmartBreaker } from '../../models/breaker';
import { EnergyGraphPoint, EnergyGraphValueType } from '../../models/energy-graph';
import { LoadCenterBreakerEnergyConsumptionService } from '../../services/load-center-breaker-energy-consumption.service';
import { LoadCenterPreferencesService } from '../../services/load-center-preferences.service';

const logger = getLoggerForName('LoadCenterPanelBreakersPage');

const viewModes = {
  COST: {
    loader: 'loadBreakerConsumptionCostForBillingMonth',
    valueType: EnergyGraphValueType.CURRENCY,
    barColor: 'green-base',
  },
  KWH: {
    loader: 'loadBreakerConsumptionKwhForBillingMonth',
    valueType: EnergyGraphValueType.RAW,
    barColor: 'orange-base',
  },
} as const;
/** Requests at a time. A panel has dozens of breakers, and whatever else the person opens must not queue behind them. */
const LANES = 4;

export type BreakerConsumptionViewMode = keyof typeof viewModes;

/** What the consumption tab shows: the cost or the kWh of each smart breaker in the billing cycle. */
@Injectable()
export class BreakerConsumption {
  private readonly energy = inject(LoadCenterBreakerEnergyConsumptionService);
  private readonly preferences = inject(LoadCenterPreferencesService);

  private source?: { panelId: string; breakers: Breaker[] };
  private lastLoad = 0;
  private isWatched = false;
  /**
   * Undefined until the energy service has been initialized for the present panel; loadFor clears
   * it to force that again.
   */
  private readonly cycle = signal<DateRange | undefined>(undefined);

  readonly viewMode = signal<BreakerConsumptionViewMode>('COST');
  readonly graph = computed(() => viewModes[this.viewMode()]);
  /** Highest first; nothing until every breaker's figure has come. */
  readonly points = signal<EnergyGraphPoint[] | undefined>(undefined);
  readonly didFail = signal(false);
  readonly cycleText = computed(() => {
    const cycle = this.cycle();
    if (!cycle) return '';
    const start = cycle.start.toLocaleDateString(pageLanguage(), { month: 'long', day: 'numeric' });
    return `${start} - ${cycle.end.toLocaleDateString(pageLanguage(), { dateStyle: 'long' })}`;
  });

  loadFor(panelId: string, breakers: readonly Breaker[]): Promise<void> {
    this.source = { panelId, breakers: breakers.filter(isSmartBreaker) };
    this.cycle.set(undefined);
    this.points.set(undefined);
    return this.load();
  }

  /** Nothing is asked for while nobody looks. */
  async watch(isWatched: boolean): Promise<void> {
    this.isWatched = isWatched;
    // Raising the number outdates the running load: its lanes finish the request in hand and take
    // no other. If no points were set by then, the next watch starts over.
    if (!isWatched) this.lastLoad++;
    else if (!this.points()) await this.load();
  }

  show(mode: BreakerConsumptionViewMode): Promise<void> {
    this.viewMode.set(mode);
    return this.load();
  }

  /** Of loads that overlap the last one counts, so that the figures are those of the mode shown. */
  async load(): Promise<void> {
    if (!this.source || !this.isWatched) return;
    const { panelId, breakers } = this.source;
    // Taken before the first await, so that overlapping loads hold different numbers.
    const load = ++this.lastLoad;
    this.points.set(undefined);
    this.didFail.set(false);
    try {
      if (!this.cycle()) {
        await this.energy.initialize(panelId);
        this.cycle.set(this.preferences.currentBillingCycle);
      }
      const { loader } = this.graph();
      const points: EnergyGraphPoint[] = [];
      const waiting = [...breakers];
      const runLane = async () => {
        // The lanes share one queue, so a slow request holds up one lane while the others go on.
        // With fewer breakers than lanes, the spare ones end at once.
        for (let next = waiting.shift(); next && load === this.lastLoad; next = waiting.shift()) {
          const { id, name } = next;
          points.push({ label: name || id, value: await this.energy[loader](id) });
        }
      };
      await Promise.all(Array.from({ length: LANES }, runLane));
      // No smart breakers gives an empty array, which differs from undefined, the sign of figures
      // still to come.
      if (load === this.lastLoad) this.points.set(points.sort((a, b) => a.value - b.value).reverse());
    } catch (error) {
      logger.warn('could not load the consumption of the breakers: ', error);
      // One failed request fails the whole load, and points stays undefined. An outdated load must
      // not mark the newer one as failed.
      if (load === this.lastLoad) this.didFail.set(true);
    }
  }
}
