import { of, throwError } from 'rxjs';
import { deleteAndMakeSure } from './delete-in-cloud';

const found = () => of({ id: 1 });
const failed = (error: unknown) => () => throwError(() => error);
const notFound = failed({ statusCode: 404 });

it.each([
  ['the cloud says so', found, found, true],
  ['somebody else deleted it before', notFound, found, true],
  ['the cloud refuses', failed({ statusCode: 403 }), notFound, false],
  ['no answer comes and the record is gone', failed('Server error'), notFound, true],
  ['no answer comes and the record is there', failed('Server error'), found, false],
  ['the cloud does not answer at all', failed('Server error'), failed('Server error'), false],
])('a delete, when %s', async (_, remove, find, isDone) => {
  const outcome = deleteAndMakeSure(remove(), find).then(
    () => true,
    () => false,
  );
  expect(await outcome).toBe(isDone);
});
