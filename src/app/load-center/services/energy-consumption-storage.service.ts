import { inject, Injectable } from '@angular/core';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { createEnumSanitizer } from '../../core/util/values';
import { DatedEnergyPoint } from '../models/energy-points';

const targetTypes = {
  residence: 'Residence',
  breakerPanel: 'ResidentialBreakerPanel',
  breaker: 'ResidentialBreaker',
} as const;
export type EnergyConsumptionTargetType = (typeof targetTypes)[keyof typeof targetTypes];

export enum EnergyConsumptionPeriod {
  DAY = 'DTD',
  WEEK = 'WTD',
  MONTH = 'MTD',
  YEAR = 'YTD',
}

export interface EnergyConsumptionCacheRecord {
  /** Until when it is served, in ms since the epoch. */
  ttl: number;
  /** To whom it is served. */
  viewer: string;
  /** Of a month: the day that it was reckoned from. It is served for no other. */
  billingDay?: number;
  data: { snapshots: DatedEnergyPoint[] };
}

const sanitizeTargetType = createEnumSanitizer(targetTypes, targetTypes.breaker);
const sanitizePeriod = createEnumSanitizer(EnergyConsumptionPeriod, EnergyConsumptionPeriod.DAY);

const prefix = '$ENERGY_CONSUMPTION$';

/** Keeps the cloud's energy answers on this phone. */
@Injectable({ providedIn: 'root' })
export class EnergyConsumptionStorageService {
  private readonly storage = inject(NativeStorageService).serializationContext;
  private readonly keyList = this.storage.createSubContext(prefix).createEntry('allKeys').createTransform<string[]>();

  static getCompositeKey(type: EnergyConsumptionTargetType, period: EnergyConsumptionPeriod, id: string | number) {
    return [prefix, sanitizeTargetType(type), id, sanitizePeriod(period)].join(':');
  }

  /** Whatever was found under the key, which may be damaged. */
  getConsumptionData(key: string): Promise<Partial<EnergyConsumptionCacheRecord> | undefined> {
    return this.entry(key).load();
  }

  async setConsumptionData(key: string, record: EnergyConsumptionCacheRecord): Promise<void> {
    await this.entry(key).save(record);
    await this.keyList.load();
    // Read and written in one step, so that records which are stored together all get into the list.
    if (!this.keys.includes(key)) await this.keyList.save([...this.keys, key]);
  }

  async clearCache(): Promise<void> {
    await this.keyList.load();
    await Promise.all([...this.keys.map((key) => this.storage.remove(key)), this.keyList.save([])]);
  }

  private get keys(): string[] {
    return Array.isArray(this.keyList.value) ? this.keyList.value : [];
  }

  private entry(key: string) {
    return this.storage.createEntry(key).createTransform<EnergyConsumptionCacheRecord>();
  }
}
