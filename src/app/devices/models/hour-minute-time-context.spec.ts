/*
 * Exercises a time of day that can also stand for sunrise (hour 25) or sunset (hour 26), starting
 * each test from 7:30 so that there is a clock time to come back to.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { HourMinuteTimeContext, SpecialHourType } from './hour-minute-time-context';

describe('HourMinuteTimeContext', () => {
  let time: HourMinuteTimeContext;
  const shown = () => [time.hours, time.minutes];

  beforeEach(() => {
    time = new HourMinuteTimeContext();
    time.hours = 7;
    time.minutes = 30;
  });

  it('brings the clock time back after sunrise, also when sunrise was saved meanwhile', () => {
    time.specialHourType = SpecialHourType.SUNRISE;
    expect([...shown(), time.isSunrise]).toEqual([25, 0, true]);
    // Writing back the value it already holds must change nothing, or 25:00 would replace the
    // remembered minutes with 0.
    time.setRawValue(time.getRawValue());
    time.specialHourType = SpecialHourType.CUSTOM;
    expect(shown()).toEqual([7, 30]);
  });

  it.each([
    [30, 10, [26, 0]],
    [24, 75, [24, 59]],
    ['6', -5, [6, 0]],
  ])('keeps %s:%s within its bounds', (hours, minutes, expected) => {
    // Minutes go first because a special hour clears them: 30 is capped to 26, which turns the 10
    // into 0.
    time.minutes = minutes;
    time.hours = hours;
    expect(shown()).toEqual(expected);
  });

  it('takes a clock time from a date text, but not while it stands for sunset', () => {
    const picked = new Date(2026, 4, 2, 21, 45).toISOString();
    time.isoDateTime = 'no date';
    expect(shown()).toEqual([7, 30]);
    time.isoDateTime = picked;
    expect(shown()).toEqual([21, 45]);
    expect(new Date(time.isoDateTime).getHours()).toBe(21);
    time.isSunset = true;
    time.isoDateTime = picked;
    expect(shown()).toEqual([26, 0]);
  });

  it('packs hours into the high byte', () => {
    // 7 * 256 + 30 = 1822, and 25 * 256 = 6400 is sunrise.
    expect(time.getRawValue()).toBe(1822);
    time.setRawValue(6400);
    expect([time.isSunrise, ...shown()]).toEqual([true, 25, 0]);
    time.setRawValue(1822);
    expect(shown()).toEqual([7, 30]);
  });
});
