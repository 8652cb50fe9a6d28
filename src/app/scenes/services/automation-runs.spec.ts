/*
 * Checks that a second tap shares the pending run, that a finished run can be started again, and
 * that a 404 both rejects and triggers one reload.
 */
import { Subject, throwError } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { AutomationRuns } from './automation-runs';

it('runs once what is tapped twice, and looks for one that the cloud no longer has', async () => {
  const answer = new Subject<unknown>();
  const execute = vi.fn((id: number) => (id === 3 ? throwError(() => ({ status: 404 })) : answer));
  const reload = vi.fn(async () => undefined);
  const tell = vi.fn(async (run: Promise<unknown>, _name?: string) => void (await run));
  const runs = new AutomationRuns({ execute, reload, tell });
  const both = [runs.run(1, 'Dinner'), runs.run(1, 'Dinner')];
  answer.next({});
  await Promise.all(both);
  expect([execute.mock.calls, tell.mock.calls.length]).toEqual([[[1]], 1]);
  const later = runs.run(1);
  expect(execute).toHaveBeenCalledTimes(2);
  // A Subject replays nothing, so the later run needs an answer of its own after it has
  // subscribed.
  answer.next({});
  await later;
  await expect(runs.run(3)).rejects.toMatchObject({ status: 404 });
  expect(reload).toHaveBeenCalledExactlyOnceWith(3);
});
