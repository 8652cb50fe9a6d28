/*
 * Runs deleteAndMakeSure through the ways a delete can end, with looks as the queue of replies
 * that its later questions to the cloud get.
 */
import { NEVER, of, throwError } from 'rxjs';
import { deleteAndMakeSure } from './delete-in-cloud';

const found = () => of({ id: 1 });
const failed = (error: unknown) => () => throwError(() => error);
const notFound = failed({ statusCode: 404 });
const silent = failed('Server error');

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

// In the first three cases a look would give the opposite outcome, so they also show that a clear
// answer isn't questioned. In the last one the fifth look would come too late.
it.each([
  ['the cloud says so', found, [found], true],
  ['somebody else deleted it before', notFound, [found], true],
  ['the cloud refuses', failed({ statusCode: 403 }), [notFound], false],
  ['no answer comes and the record is gone', silent, [notFound], true],
  ['no answer comes and the record is there', silent, [found, notFound], false],
  ['the line is gone for three seconds', silent, [silent, silent, silent, notFound], true],
  ['the first question hangs as well', silent, [() => NEVER, notFound], true],
  ['the cloud does not answer at all', silent, [silent, silent, silent, silent, notFound], false],
])('a delete, when %s', async (_, remove, looks, isDone) => {
  const outcome = deleteAndMakeSure(remove(), () => looks.shift()!()).then(
    () => true,
    () => false,
  );
  await vi.advanceTimersByTimeAsync(3000);
  expect(await outcome).toBe(isDone);
});
