import { signal } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { StringPivotMap } from '../../core/util/pivot-map';
import { jsonParseSafe, parseIntSafe } from '../../core/util/values';
import { isDimmableModel } from '../../devices/models/device-models';
import { fromBoolean, isOn, OnOffState } from '../../devices/models/on-off-state';
import { HMAccessory, HMCharacteristic, HMCharacteristicType } from '../models/homekit-records';
import type { AccessoryAddress, CharacteristicsReply, HomeKitApiDriver } from './homekit-api-driver';

const logger = getLoggerForName('HarlundHomeKitAccessory');

/** An accessory of a HomeKit home, the maker's or anybody's, as a device with power and a level. */
export class HarlundHomeKitAccessory {
  readonly characteristics = new StringPivotMap<HMCharacteristic>();
  /** The last wish that is still being written. It shows in place of what the accessory has confirmed. */
  private readonly wish = signal<{ power: OnOffState } | undefined>(undefined);

  /** @param source A live record. */
  constructor(
    readonly source: HMAccessory,
    private readonly driver: HomeKitApiDriver,
  ) {}

  get id(): string {
    return this.source.id;
  }

  get name(): string {
    return this.source.name ?? '';
  }

  get model(): string {
    return this.source.model ?? '';
  }

  get connected(): boolean {
    return !!this.source.isReachable;
  }

  get canSetLevel(): boolean {
    return isDimmableModel(this.model);
  }

  get brightness(): number | undefined {
    return parseIntSafe(this.characteristicOf(HMCharacteristicType.Brightness)?.value);
  }

  /** Nothing for an accessory that has no power, or has not told it yet. */
  get power(): OnOffState | undefined {
    const value = this.characteristicOf(HMCharacteristicType.PowerState)?.value ?? undefined;
    if (value === undefined) return undefined;
    return this.wish()?.power ?? fromBoolean(Number(jsonParseSafe(value)) === 1);
  }

  /** Shows at once, and goes back when the write fails. Never rejects. */
  async setPowerState(power: OnOffState): Promise<void> {
    const target = this.characteristicOf(HMCharacteristicType.PowerState);
    if (!this.connected || !target) {
      logger.warn('skipping power update for non-reachable device');
      return;
    }
    const wish = { power };
    this.wish.set(wish);
    try {
      const { characteristic } = await this.driver.writeCharacteristic({
        ...this.address,
        serviceId: target.serviceId,
        characteristicId: target.id,
        value: isOn(power) ? 1 : 0,
      });
      this.characteristics.upsert(characteristic);
    } catch (error) {
      logger.warn('failed to set power: ', error);
    } finally {
      if (this.wish() === wish) this.wish.set(undefined);
    }
  }

  /** Asks the phone alone, so it also works for an accessory out of reach. */
  async loadConfiguration(): Promise<void> {
    const { characteristics } = await this.driver.getAccessoryConfiguration(this.address);
    this.characteristics.resetMany(characteristics);
  }

  async enableLiveUpdates(): Promise<void> {
    this.take(await this.driver.setAccessoryScopeNotificationsEnabled({ ...this.address, enabled: true }));
  }

  async readAllCharacteristics(): Promise<void> {
    this.take(await this.driver.readAllAccessoryCharacteristics(this.address));
  }

  private get address(): AccessoryAddress {
    return { homeId: this.source.homeId!, accessoryId: this.id };
  }

  private take({ characteristics }: CharacteristicsReply): void {
    this.characteristics.upsertMany(characteristics?.map(({ characteristic }) => characteristic));
  }

  /** Of two with the same type the later one counts. */
  private characteristicOf(type: HMCharacteristicType): HMCharacteristic | undefined {
    return this.characteristics.filter(({ characteristicType }) => characteristicType === type).at(-1);
  }
}
