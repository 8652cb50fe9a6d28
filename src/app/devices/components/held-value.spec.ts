/*
 * Checks with fake timers when a held value hides the stored one, when it is told, and that each
 * release tells it at most once.
 */
import { signal } from '@angular/core';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { HeldValue } from './held-value';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * Telling writes back into the stored signal, as a holder that saves at once would. With a
 * settling time of 0, letGo() tells without a timer.
 */
function hold(settlingTime = 0) {
  const stored = signal(10);
  const tell = vi.fn((value: number) => stored.set(value));
  return { stored, tell, level: new HeldValue(stored, tell, settlingTime) };
}

it('nobody else moves a value that is held, and the last one is told', () => {
  const { stored, tell, level } = hold();
  // Nothing is held yet, so this must not tell the stored 10.
  level.letGo();
  level.hold(40);
  stored.set(20);
  expect(level.value).toBe(40);
  level.hold(60);
  level.letGo();
  level.letGo();
  expect([level.value, tell.mock.calls]).toEqual([60, [[60]]]);
  stored.set(30);
  expect(level.value).toBe(30);
});

it('of several within the settling time only the last is told, and none while the hand has come back', () => {
  const { tell, level } = hold(100);
  level.hold(40);
  level.letGo();
  vi.advanceTimersByTime(50);
  // Taking hold again after 50 of 100 ms cancels the timer, so 40 is never told.
  level.hold(50);
  vi.advanceTimersByTime(1000);
  expect(tell).not.toHaveBeenCalled();
  level.letGo();
  vi.advanceTimersByTime(100);
  expect(tell.mock.calls).toEqual([[50]]);
});

it('who leaves has what they let go, and not what they still hold', () => {
  const { tell, level } = hold(100);
  level.hold(40);
  level.letGo();
  // The timer for 40 is still running, so close() tells it at once. The 60 below has no timer and
  // is dropped, which leaves the stored 40.
  level.close();
  level.hold(60);
  level.close();
  vi.advanceTimersByTime(100);
  expect([level.value, tell.mock.calls]).toEqual([40, [[40]]]);
});
