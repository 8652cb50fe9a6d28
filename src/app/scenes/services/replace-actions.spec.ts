/*
 * Runs `replaceActions` against an automation kept in memory, whose state changes even when the
 * reply is lost. `save` passes the wanted targets in, the fake api changes `stored`, and the tests
 * compare what is left there with the wish and with the session's table. The answers are counted
 * across the api methods, so a test picks the lost one by its place in the order of calls.
 */
import { defer } from 'rxjs';
import { expect, it } from 'vitest';
import type { ResidentialAction } from '../../cloud/models/residential-action';
import { PivotMap } from '../../core/util/pivot-map';
import { replaceActions } from './replace-actions';

const action = (id: number, targetModelId: number) => ({ id, targetModelId }) as ResidentialAction;

/** An automation in the cloud, which keeps one of its answers back. */
function automation(lostAnswer?: number) {
  let stored = [action(1, 5), action(2, 6)];
  let answers = 0;
  const answer = <T>(work: () => T) =>
    defer(async () => {
      await Promise.resolve();
      const reply = work();
      // The work is done before this throw: the caller sees a timeout though the cloud has
      // changed.
      if (++answers === lostAnswer) throw { name: 'TimeoutError' };
      return reply;
    });
  const find = (id: unknown) => {
    const found = stored.find((action) => action.id === id);
    if (!found) throw { statusCode: 404 };
    return found;
  };
  const api = {
    getResidentialActions: () => answer(() => [...stored]),
    createManyResidentialActions: (_: unknown, actions: ResidentialAction[]) =>
      answer(() => {
        // New ids follow the last one, here 3 and 4 after 1 and 2: `replaceActions` removes what
        // is below its lowest new id.
        const created = actions.map((created, place) => ({ ...created, id: stored.at(-1)!.id! + 1 + place }));
        stored = [...stored, ...created];
        return created;
      }),
    findByIdResidentialActions: (_: unknown, id: unknown) => defer(async () => find(id)),
    destroyByIdResidentialActions: (_: unknown, id: unknown) =>
      answer(() => {
        find(id);
        stored = stored.filter((other) => other.id !== id);
      }),
    deleteResidentialActions: () => answer(() => (stored = [])),
  };
  const session = { residentialActions: new PivotMap<ResidentialAction>() };
  const save = (targets: number[]) => {
    const wanted = targets.map((target) => action(0, target));
    return replaceActions(session, { api, table: new PivotMap() }, 3, wanted);
  };
  return { session, save, stored: () => stored, targets: () => stored.map(({ targetModelId }) => targetModelId) };
}

it.each([
  ['question for the former ones', 1, [7, 8]],
  ['creation', 2, [7, 8]],
  ['question for what is to go', 3, [7, 8]],
  ['removal', 4, [7, 8]],
  ['removal of all', 1, []],
])('the devices of an automation are changed though the answer to the %s is lost', async (_, lost, wanted) => {
  const { session, save, stored, targets } = automation(lost);
  await save(wanted);
  expect(targets()).toEqual(wanted);
  expect(session.residentialActions.values()).toEqual(stored());
});

it('of two people who change the devices at once the later one is followed, and neither hears of a failure', async () => {
  const { save, targets } = automation();
  // If [7, 8] gets the ids 3 and 4 and [9] gets 5, the second save removes what is below 5. Both
  // may try to remove 1, and the slower one then meets the 404 of `find`.
  await Promise.all([save([7, 8]), save([9])]);
  expect(targets()).toEqual([9]);
});
