/*
 * Checks the schedule time helpers and the naming of weekday sets against expected texts, for the
 * most part as tables with one case to a row. `toEnglish` is passed wherever a translation is
 * needed, so a row covers the language key as well as the arithmetic. The table of localized clock
 * times sets the page's language on the document element, and each row puts it back when it ends.
 */
import { describe, expect, it, onTestFinished } from 'vitest';
import { toEnglish } from '../../ui/language/english.testing';
import * as time from './schedule-time';
import { describeWeekdays } from './weekdays';

describe('schedule times', () => {
  it.each([
    ['ABSOLUTE', 5, 0, '12:05'],
    ['ABSOLUTE', 0, 12, '12:00'],
    ['ABSOLUTE', 9, 21, '9:09'],
    ['', 30, 14, '2:30'],
    ['SUNSET', -30, 7, 'Sunset'],
    ['Sunset', 30, 7, '7:30'],
  ])('%s minute %s hour %s reads %s', (type, minute, hour, text) =>
    expect(time.scheduleTime(type, minute, hour, toEnglish)).toBe(text),
  );

  it.each([
    [0, undefined, ''],
    [-30, true, '-30m'],
    [30, true, '+30m'],
    [45, false, '45m after'],
    [-5, undefined, '5m before'],
  ])('offset %s', (minutes, short, text) => expect(time.scheduleOffset(minutes, toEnglish, short)).toBe(text));

  it.each([
    ['en-us', '7:05', 'PM'],
    ['fr-ca', '19 h 05', ''],
    ['es-mx', '7:05', 'p.m.'],
  ])('five past seven in the evening, in %s', (language, clock, period) => {
    // Registered before the language changes, so that a failing expectation still resets it for
    // the tests that follow.
    onTestFinished(() => void (document.documentElement.lang = ''));
    document.documentElement.lang = language;
    const evening = time.clockTime(19, 5);
    const texts = [time.formatClockTime(evening), time.clockPeriod(evening)];
    // `Intl` may write a narrow or non-breaking space between the parts, which would not equal the
    // plain one expected in "19 h 05".
    expect(texts.map((text) => text.replace(/\s/g, ' '))).toEqual([clock, period]);
  });

  it('names halves of the day and weekdays', () => {
    expect([0, 11, 12, 23].map(time.scheduleDatePeriod)).toEqual(['AM', 'AM', 'PM', 'PM']);
    // The text "4" is converted to a number. 7, -1, 1.5 and undefined hit no entry and fall back
    // to the first one, Sunday.
    expect([0, '4', 6, 7, -1, 1.5, undefined].map((index) => time.indexToWeekday(index, toEnglish))).toEqual([
      'Su',
      'Th',
      'Sa',
      'Su',
      'Su',
      'Su',
      'Su',
    ]);
  });

  it.each([
    ['1000001', 'Weekends'],
    ['0111110', 'Weekdays'],
    ['1111111', 'Every Day'],
    ['0000000', 'No Active Days'],
    ['0101000', 'M W'],
  ])('the days %s are "%s"', (days, text) =>
    expect(
      describeWeekdays(
        [...days].map((day) => day === '1'),
        toEnglish,
      ),
    ).toBe(text),
  );

  // 12 % 12 is 0, so 12 AM gives 0 and 12 PM gives 0 + 12.
  it.each([
    [12, 'AM', 0],
    [7, 'AM', 7],
    [12, 'PM', 12],
    [7, 'PM', 19],
  ] as const)('%s %s is hour %s', (hour, period, result) => expect(time.toHourOfDay(hour, period)).toBe(result));
});
