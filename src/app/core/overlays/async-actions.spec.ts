/*
 * Pins down what an action's caller gets from two wrappers, the profiler with its time limit and
 * the loading overlay. Fake timers drive the limit cases, and a stub controller takes Ionic's
 * place in the overlay cases.
 */
import type { LoadingController } from '@ionic/angular';
import { NEVER, of } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { runProfiledWithTimeout } from '../util/async-action-profiler';
import { runWithLoadingOverlay } from './loading-overlay';

afterEach(() => void vi.useRealTimers());

it.each([
  ['the given time', 500, 500],
  ['10 s when it is no whole number', 0.5, 10000],
  ['10 s by default', undefined, 10000],
])('a profiled action fails after %s', async (_, limit, after) => {
  vi.useFakeTimers();
  let failure: unknown;
  runProfiledWithTimeout(() => NEVER, limit).catch((error) => (failure = error));
  // Stops 1 ms short, at 499 of 500, so that a limit that strikes too early shows as well. The
  // async variant also runs promise callbacks, which the `catch` above needs.
  await vi.advanceTimersByTimeAsync(after - 1);
  expect(failure).toBeUndefined();
  await vi.advanceTimersByTimeAsync(1);
  expect(failure).toBeDefined();
});

it('a profiled action may be a stream or a promise', async () => {
  // Of the stream's two values the first is the result.
  expect([await runProfiledWithTimeout(() => of(1, 2)), await runProfiledWithTimeout(async () => 3)]).toEqual([1, 3]);
});

it.each<[string, () => Promise<unknown>, () => Promise<boolean>, unknown]>([
  ['result', async () => 'done', async () => true, 'done'],
  ['failure', async () => Promise.reject('failed'), async () => true, 'failed'],
  ['result when the overlay does not close', async () => 'done', async () => Promise.reject('stuck'), 'done'],
])("the loading overlay is dismissed and passes on the action's %s", async (_, action, dismiss, outcome) => {
  const overlay = { present: async () => undefined, dismiss: vi.fn(dismiss) };
  const controller = { create: async () => overlay } as unknown as LoadingController;
  // A rejection becomes a value here, so one comparison serves all rows. In the last row 'stuck'
  // must not replace 'done'.
  expect(await runWithLoadingOverlay(controller, action).catch((error) => error)).toBe(outcome);
  expect(overlay.dismiss).toHaveBeenCalledOnce();
});
