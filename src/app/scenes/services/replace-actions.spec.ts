import { defer, of, throwError } from 'rxjs';
import { expect, it } from 'vitest';
import type { ResidentialAction } from '../../cloud/models/residential-action';
import { PivotMap } from '../../core/util/pivot-map';
import { replaceActions } from './replace-actions';

const action = (id: number, targetModelId: number) => ({ id, targetModelId }) as ResidentialAction;

it.each([
  ['creation', 1, [7, 8]],
  ['removal', 2, [7, 8]],
  ['removal of all', 1, []],
])('the devices of an automation are changed though the answer to the %s is lost', async (_, lost, targets) => {
  let stored = [action(1, 5), action(2, 6)];
  let writes = 0;
  const write = (change: () => ResidentialAction[]) =>
    defer(() => {
      const reply = change();
      return ++writes === lost ? throwError(() => ({ name: 'TimeoutError' })) : of(reply);
    });
  const api = {
    getResidentialActions: () => defer(() => of([...stored])),
    createManyResidentialActions: (_: unknown, actions: ResidentialAction[]) =>
      write(() => {
        const created = actions.map((created, place) => ({ ...created, id: 10 + place }));
        stored = [...stored, ...created];
        return created;
      }),
    destroyByIdResidentialActions: (_: unknown, id: unknown) =>
      write(() => (stored = stored.filter((other) => other.id !== id))),
    deleteResidentialActions: () => write(() => (stored = [])),
  };
  const session = { residentialActions: new PivotMap<ResidentialAction>() };
  const wanted = targets.map((target) => action(0, target));
  await replaceActions(session, { api, table: new PivotMap() }, 3, wanted);
  expect(stored.map(({ targetModelId }) => targetModelId)).toEqual(targets);
  expect(session.residentialActions.values()).toEqual(stored);
});
