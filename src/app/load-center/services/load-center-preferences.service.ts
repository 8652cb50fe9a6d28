import { inject, Injectable } from '@angular/core';
import { DateRange, filterByDateRange, startOfDay, todayIn } from '../../core/util/dates';
import { parseIntSafe } from '../../core/util/values';
import { AppPreferencesManagerService } from '../../session/account/app-preferences-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { clampBillingDay } from '../models/billing-day';
import { DatedEnergyPoint, getBillingCycleRange } from '../models/energy-points';

/** The signed-in person's target cost and billing day, the same for every home and on every phone. */
@Injectable({ providedIn: 'root' })
export class LoadCenterPreferencesService {
  private readonly session = inject(AppSessionService);
  private readonly entries = inject(AppPreferencesManagerService)
    .manager.serializationContext.createSubContext('loadCenterPreferences$')
    .createTransformMap();
  private readonly maxConsumptionEntry = this.entries.findOrCreate<number>('maxConsumption');
  private readonly billingDayEntry = this.entries.findOrCreate<number>('MH_HLC_BILLINGDAYKEY');

  /** What one billing cycle should cost at most, in dollars. */
  get maxConsumption(): number {
    return parseIntSafe(this.maxConsumptionEntry.value, 10, 200);
  }

  async saveMaxConsumption(dollars: number): Promise<void> {
    await this.maxConsumptionEntry.commit(dollars);
  }

  /** The day of the month on which a cycle starts, 1 to 28; 0 when it was never set. */
  get billingDay(): number {
    return parseIntSafe(this.billingDayEntry.value, 10, 0);
  }

  async saveBillingDay(day: number): Promise<void> {
    await this.billingDayEntry.commit(clampBillingDay(day));
  }

  /** By the home's calendar, as the cloud reckons it: a traveller's phone may be a day ahead. */
  get currentBillingCycle(): DateRange {
    return getBillingCycleRange(this.billingDay, todayIn(this.session.targetTimeZone));
  }

  async load(): Promise<void> {
    await this.billingDayEntry.load();
    await this.maxConsumptionEntry.load();
  }

  /** The points of the cycle's days, the whole of today included. */
  trimPointsByBillingCycle(points: readonly DatedEnergyPoint[]): DatedEnergyPoint[] {
    return filterByDateRange(this.currentBillingCycle, points, ({ timestamp }) => startOfDay(new Date(timestamp)));
  }
}
