import { signal } from '@angular/core';
import { ByteArray } from '../../core/util/bytes';
import { pageLanguage } from '../../core/util/language';
import { parseIntSafe } from '../../core/util/values';

/** Hours that stand for an event of the day instead of a clock time. */
export enum SpecialHourType {
  SUNRISE = 25,
  SUNSET = 26,
  CUSTOM = -1,
}

const clamp = (value: unknown, max: number) => Math.min(Math.max(parseIntSafe(value, 10, 0), 0), max);

/** A time of day of the guidelight schedule, or sunrise or sunset. It remembers the last clock time meanwhile. */
export class HourMinuteTimeContext {
  private readonly hour = signal(0);
  private readonly minute = signal(0);
  private lastCustomHour = 0;
  private lastCustomMinute = 0;

  get hours(): number {
    return this.hour();
  }

  /** 24 counts as a clock time. */
  set hours(value: unknown) {
    this.hour.set(clamp(value, SpecialHourType.SUNSET));
    if (this.hasSpecialHourAssigned) this.minute.set(0);
    else this.lastCustomHour = this.hours;
  }

  get minutes(): number {
    return this.minute();
  }

  set minutes(value: unknown) {
    this.lastCustomMinute = clamp(value, 59);
    this.minute.set(this.lastCustomMinute);
  }

  get isSunrise(): boolean {
    return this.hours === SpecialHourType.SUNRISE;
  }

  set isSunrise(flag: boolean) {
    if (flag) this.hours = SpecialHourType.SUNRISE;
  }

  get isSunset(): boolean {
    return this.hours === SpecialHourType.SUNSET;
  }

  set isSunset(flag: boolean) {
    if (flag) this.hours = SpecialHourType.SUNSET;
  }

  get hasSpecialHourAssigned(): boolean {
    return this.isSunrise || this.isSunset;
  }

  get hasCustomHourAssigned(): boolean {
    return !this.hasSpecialHourAssigned;
  }

  get specialHourType(): SpecialHourType {
    return this.hasSpecialHourAssigned ? this.hours : SpecialHourType.CUSTOM;
  }

  /** `CUSTOM` brings the last clock time back. */
  set specialHourType(value: unknown) {
    const type = parseIntSafe(value);
    if (type === SpecialHourType.SUNRISE || type === SpecialHourType.SUNSET) this.hours = type;
    else if (this.hasSpecialHourAssigned) this.apply(this.lastCustomHour, this.lastCustomMinute);
  }

  /** A moment with this local clock time, on a day without a clock change; its date means nothing. */
  get isoDateTime(): string {
    return new Date(2001, 0, 15, this.hours, this.minutes).toISOString();
  }

  set isoDateTime(text: string) {
    const date = new Date(text);
    if (this.hasCustomHourAssigned && !isNaN(date.getTime())) this.apply(date.getHours(), date.getMinutes());
  }

  /** Such as "9:45 PM". */
  get clockText(): string {
    return new Date(this.isoDateTime).toLocaleTimeString(pageLanguage(), { timeStyle: 'short' });
  }

  /** Hours and minutes packed into one number, as the device keeps them. */
  getRawValue(): number {
    return ByteArray.toValue([this.hours, this.minutes]);
  }

  /** Hearing again what it holds, as after a save, it keeps the last clock time. */
  setRawValue(value: number): void {
    if (value === this.getRawValue()) return;
    const [hours, minutes] = ByteArray.fromValue(value, 2);
    this.apply(hours, minutes);
  }

  /** Minutes first: a special hour sets them to 0. */
  private apply(hours: number, minutes: number): void {
    this.minutes = minutes;
    this.hours = hours;
  }
}
