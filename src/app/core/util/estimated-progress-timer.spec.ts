/*
 * Runs the timer on a fake clock, where advancing the time moves `Date.now()` and fires the 30 ms
 * ticks together.
 */
import { EstimatedProgressTimer } from './estimated-progress-timer';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it('fills evenly, waits at the end and stops ticking', () => {
  const timer = new EstimatedProgressTimer(1000);
  timer.start();
  // The 17th tick falls on 510 ms, a ratio of 0.51, within the 0.05 that one decimal allows.
  vi.advanceTimersByTime(510);
  expect(timer.elapsedRatio).toBeCloseTo(0.5, 1);
  vi.advanceTimersByTime(600);
  expect([timer.elapsedRatio, timer.estimatedTimeRemainingMs, timer.isActive]).toEqual([1, 0, false]);
});

it('keeps its length when started with none, and is full at once when there is nothing to wait for', () => {
  const timer = new EstimatedProgressTimer(300);
  timer.start('abc' as never);
  expect(timer.duration).toBe(300);
  // Zero is a whole number, so it replaces the 300. The first tick then sets the ratio to 1
  // instead of dividing by zero.
  timer.start(0);
  vi.advanceTimersByTime(30);
  expect([timer.elapsedRatio, timer.isActive]).toEqual([1, false]);
});

it('does not run backwards when the clock is set back', () => {
  const timer = new EstimatedProgressTimer(1000);
  timer.start();
  // Moves the clock without firing a timer; the next tick finds a negative time and counts it as
  // 0.
  vi.setSystemTime(Date.now() - 60000);
  vi.advanceTimersByTime(30);
  expect([timer.elapsedMs, timer.elapsedRatio]).toEqual([0, 0]);
});

it('leaves a full bar on screen for a moment', async () => {
  const timer = new EstimatedProgressTimer();
  timer.start();
  const done = vi.fn();
  void timer.complete().then(done);
  expect(timer.elapsedRatio).toBe(1);
  await vi.advanceTimersByTimeAsync(149);
  expect(done).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(done).toHaveBeenCalled();
});
