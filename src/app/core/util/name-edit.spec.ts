/*
 * Tests name editing against a store whose replies are released by hand, so that typing can fall
 * between a request and its reply.
 */
import { NameEdit } from './name-edit';

function editOf(record: { name: string }) {
  const requests: { name: string; answer: () => void; refuse: () => void }[] = [];
  const edit = new NameEdit(
    () => record,
    (name) =>
      new Promise<void>((resolve, reject) => {
        // The record changes before the promise resolves, because the field drops the typed text
        // then and falls back to the stored name.
        const answer = () => {
          record.name = name;
          resolve();
        };
        requests.push({ name, answer, refuse: () => reject(new Error('refused')) });
      }),
  );
  return { edit, requests };
}

it('keeps what is typed while an earlier name is still on its way', async () => {
  const { edit, requests } = editOf({ name: 'Den' });
  edit.value = 'Dens';
  const first = edit.save();
  await vi.waitFor(() => expect(requests).toHaveLength(1));
  edit.value = 'Dens!';
  const second = edit.save();
  requests[0].answer();
  await first;
  expect(edit.value).toBe('Dens!');
  await vi.waitFor(() => expect(requests.map(({ name }) => name)).toEqual(['Dens', 'Dens!']));
  requests[1].answer();
  await second;
  expect(await edit.isSaved()).toBe(true);
});

it('knows after a refusal that the name is not saved', async () => {
  const { edit, requests } = editOf({ name: 'Den' });
  edit.value = 'x'.repeat(40);
  const save = edit.save();
  // Queued behind the save, so it compares only after the refusal: 32 typed characters against the
  // stored "Den".
  const isSaved = edit.isSaved();
  await vi.waitFor(() => expect(requests).toHaveLength(1));
  requests[0].refuse();
  await expect(save).rejects.toThrow('refused');
  expect(await isSaved).toBe(false);
  // 40 characters were cut to 32 on typing, and the refusal left them in the field.
  expect(edit.value).toBe('x'.repeat(32));
});
