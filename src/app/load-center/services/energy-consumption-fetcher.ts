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

/** Gets the energy of a period that ends now. The cloud is asked once a clock hour; storage answers in between. */
export class EnergyConsumptionFetcher<Id extends string | number> {
  private readonly session = inject(AppSessionService);
  private readonly cloudAuth = inject(CloudAuth);
  private readonly storage = inject(EnergyConsumptionStorageService);

  constructor(
    private readonly targetType: EnergyConsumptionTargetType,
    private readonly source: EnergyConsumptionSource<Id>,
  ) {}

  /** Who looks at which home in which cloud. What was fetched for one viewer is never shown to another. */
  get viewer(): string {
    return [CloudApiSettings.getPath(), this.cloudAuth.getCurrentUserId(), this.session.residenceId].join(' ');
  }

  getWeekToDate(id: Id): Promise<DatedEnergyPoint[]> {
    return this.lazyLoad(EnergyConsumptionPeriod.WEEK, id);
  }

  getMonthToDate(id: Id, billingDay: number): Promise<DatedEnergyPoint[]> {
    return this.lazyLoad(EnergyConsumptionPeriod.MONTH, id, { theDay: billingDay });
  }

  getYearToDate(id: Id): Promise<DatedEnergyPoint[]> {
    return this.lazyLoad(EnergyConsumptionPeriod.YEAR, id, { dynamic: true });
  }

  private async lazyLoad(period: EnergyConsumptionPeriod, id: Id, options?: object): Promise<DatedEnergyPoint[]> {
    const { viewer } = this;
    const localTimeZone = this.session.targetTimeZone;
    const key = EnergyConsumptionStorageService.getCompositeKey(this.targetType, period, id);
    const stored = await this.storage.getConsumptionData(key);
    if (stored?.viewer === viewer && Number(stored.ttl) > Date.now() && stored.data?.snapshots?.length) {
      return stored.data.snapshots;
    }
    const answer = await cloudCall(
      this.source[period]({ id, date: toEnergyApiDate(Date.now()), localTimeZone, options }),
    );
    const snapshots = answer.map(flattenEnergyPointDate);
    const nextHour = new Date().setMinutes(60, 0, 0);
    await this.storage.setConsumptionData(key, { ttl: nextHour, viewer, data: { snapshots } });
    return snapshots;
  }
}
