import { Subject, throwError } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { AutomationRuns } from './automation-runs';

it('runs once what is tapped twice, and looks for one that the cloud no longer has', async () => {
  const answer = new Subject<unknown>();
  const execute = vi.fn((id: number) => (id === 3 ? throwError(() => ({ status: 404 })) : answer));
  const [reload, tell] = [vi.fn(async () => undefined), vi.fn(async () => undefined)];
  const runs = new AutomationRuns({ execute, reload, tell });
  const both = [runs.run(1, 'Dinner'), runs.run(1, 'Dinner')];
  answer.next({});
  await Promise.all(both);
  expect([execute.mock.calls, tell.mock.calls]).toEqual([[[1]], [['Dinner']]]);
  void runs.run(1);
  expect(execute).toHaveBeenCalledTimes(2);
  await expect(runs.run(3)).rejects.toMatchObject({ status: 404 });
  expect(reload).toHaveBeenCalledExactlyOnceWith(3);
});
