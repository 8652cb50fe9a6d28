import { signal } from '@angular/core';
import type { ScheduleTime } from '../../cloud/models/residential-schedule';
import { clockTime, sanitizeScheduleTimeType, ScheduleTimeType } from './schedule-time';

/** Which end of a schedule's time a context describes. */
export enum ScheduleTimeBoundary {
  start = 'START',
  end = 'END',
}

/** Start or end of a schedule while it is edited. */
export class ScheduleTimeContext {
  private readonly type = signal(ScheduleTimeType.absolute);
  private readonly value = signal(0);

  constructor(
    readonly period: ScheduleTimeBoundary,
    { timeType, hour, minute }: ScheduleTime,
  ) {
    this.timeType = sanitizeScheduleTimeType(timeType);
    this.time = this.timeType === ScheduleTimeType.absolute ? clockTime(hour, minute).getTime() : minute;
  }

  get timeType(): ScheduleTimeType {
    return this.type();
  }

  set timeType(type: ScheduleTimeType) {
    this.type.set(type);
  }

  /** For a clock time a moment whose local hour and minute count; for sunrise and sunset the offset in minutes. */
  get time(): number {
    return this.value();
  }

  set time(time: number) {
    this.value.set(time);
  }

  getTime(): number {
    return this.time;
  }

  /** What a schedule keeps of it. An offset has no hour. */
  toScheduleTime(): Pick<ScheduleTime, 'timeType' | 'minute'> & Partial<ScheduleTime> {
    const { timeType, time } = this;
    if (timeType !== ScheduleTimeType.absolute) return { timeType, minute: Number(time) };
    const clock = new Date(time);
    return { timeType, hour: clock.getHours(), minute: clock.getMinutes() };
  }
}
