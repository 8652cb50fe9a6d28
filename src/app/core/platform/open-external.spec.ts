/*
 * Checks which addresses reach `window.open`, with a spy so that no tab opens. The leading space
 * shows that the scheme must come first.
 */
import { openExternal } from './open-external';

it.each([
  ['https://harlund.example/help', true],
  ['mailto:support@harlund.example', true],
  ['javascript:alert(1)', false],
  [' javascript:alert(1)', false],
  ['data:text/html,x', false],
])('opens %s: %s', async (address, isOpened) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  await openExternal(address);
  expect(open.mock.calls).toEqual(isOpened ? [[address, '_blank', 'noopener']] : []);
  open.mockRestore();
});
