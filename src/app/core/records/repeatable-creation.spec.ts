import { expect, it, vi } from 'vitest';
import { PivotMap } from '../util/pivot-map';
import { RepeatableCreation } from './repeatable-creation';

it('makes the record anew only when that of an earlier try has gone', async () => {
  const creation = new RepeatableCreation(new PivotMap());
  let lastId = 0;
  const update = vi.fn().mockRejectedValueOnce({ statusCode: 500 }).mockRejectedValueOnce({ statusCode: 404 });
  const steps = { create: async () => ({ id: ++lastId, name: 'Hall' }), update, list: async () => [] };
  await creation.save('Hall', steps);
  await expect(creation.save('Hall', steps)).rejects.toEqual({ statusCode: 500 });
  expect((await creation.save('Hall', steps)).id).toBe(2);
});

it('asks for the record when the answer to its creation is lost', async () => {
  const hall = { id: 2, name: 'Hall' };
  const list = vi
    .fn()
    .mockResolvedValueOnce([{ id: 1, name: 'Attic' }])
    .mockResolvedValue([hall]);
  const steps = { create: () => Promise.reject(new Error('timeout')), update: async () => hall, list };
  const table = new PivotMap<typeof hall>();
  await expect(new RepeatableCreation(table).save('Hall', steps)).rejects.toThrow('timeout');
  expect(await new RepeatableCreation(table).save('Hall', steps)).toBe(hall);
});
