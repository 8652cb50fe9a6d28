import { inject } from '@angular/core';
import { Observable } from 'rxjs';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { CloudAuth } from '../../cloud/cloud-auth';
import { cloudCall } from '../../cloud/cloud-call';
import { toEnergyApiDate } from '../../core/util/dates';
import { AppSessionService } from '../../session/app-session.service';
import { CloudEnergyPoint, DatedEnergyPoint, flattenEnergyPointDate } from '../models/energy-points';
import {
  EnergyConsumptionPeriod,
  EnergyConsumptionStorageService,
  EnergyConsumptionTargetType,
} from './energy-consumption-storage.service';

export interface EnergyConsumptionRequest<Id> {
  id: Id;
  /** the end of the period */
  date: string;
  localTimeZone: string;
  options?: object;
}

/** How the cloud is asked about one kind of target. */
export type EnergyConsumptionSource<Id> = Record<
  EnergyConsumptionPeriod,
  (request: EnergyConsumptionRequest<Id>) => Observable<CloudEnergyPoint[]>
>;

/** Gets the energy of a period that ends now, unless another end is given. The cloud is asked once a clock hour; storage answers in between. */
export class EnergyConsumptionFetcher<Id extends string | number> {
  private readonly session = inject(AppSessionService);
  private readonly cloudAuth = inject(CloudAuth);
  private readonly storage = inject(EnergyConsumptionStorageService);

  constructor(
    private readonly targetType: EnergyConsumptionTargetType,
    private readonly source: EnergyConsumptionSource<Id>,
  ) {}

  /**
   * Who looks at which home in which cloud, and from where: a point's date is a midnight in the phone's time zone. What was
   * fetched for one viewer is never shown to another.
   */
  get viewer(): string {
    const { cloudAuth, session } = this;
    const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
    return [CloudApiSettings.getPath(), cloudAuth.getCurrentUserId(), session.residenceId, timeZone].join(' ');
  }

  getDayToDate(id: Id, end?: Date): Promise<DatedEnergyPoint[]> {
    return this.lazyLoad(EnergyConsumptionPeriod.DAY, id, end);
  }

  getWeekToDate(id: Id, end?: Date): Promise<DatedEnergyPoint[]> {
    return this.lazyLoad(EnergyConsumptionPeriod.WEEK, id, end);
  }

  getMonthToDate(id: Id, billingDay = 1, end?: Date): Promise<DatedEnergyPoint[]> {
    return this.lazyLoad(EnergyConsumptionPeriod.MONTH, id, end, { theDay: billingDay });
  }

  /** `dynamic` asks for the last twelve months in place of the calendar year. */
  getYearToDate(id: Id, end?: Date, dynamic = !end): Promise<DatedEnergyPoint[]> {
    return this.lazyLoad(EnergyConsumptionPeriod.YEAR, id, end, { dynamic });
  }

  /** The key names no date, so only periods that end now are kept. */
  private async lazyLoad(
    period: EnergyConsumptionPeriod,
    id: Id,
    end?: Date,
    options?: { theDay?: number; dynamic?: boolean },
  ): Promise<DatedEnergyPoint[]> {
    const { viewer } = this;
    const request = {
      id,
      date: toEnergyApiDate(end ?? Date.now()),
      localTimeZone: this.session.targetTimeZone,
      options,
    };
    const fetch = async () => (await cloudCall(this.source[period](request))).map(flattenEnergyPointDate);
    if (end) return fetch();

    const billingDay = options?.theDay;
    const key = EnergyConsumptionStorageService.getCompositeKey(this.targetType, period, id);
    const stored = await this.storage.getConsumptionData(key);
    const isCurrent = stored?.viewer === viewer && stored.billingDay === billingDay && Number(stored.ttl) > Date.now();
    if (isCurrent && stored.data?.snapshots?.length) return stored.data.snapshots;
    const nextHour = new Date().setMinutes(60, 0, 0);
    const snapshots = await fetch();
    await this.storage.setConsumptionData(key, { ttl: nextHour, viewer, billingDay, data: { snapshots } });
    return snapshots;
  }
}
