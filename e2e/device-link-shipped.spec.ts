/*
 * Searches the built scripts and pages for telltale strings, so that the simulated phone stays
 * confined to the local-phone build, and collects the scripts a running page receives to prove
 * that the device link's code arrives only when the link is used.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from './support/app.ts';
import { linkOf, openHome } from './support/device-link.ts';

test.use({ build: 'local-phone', isSplit: true });

/** Those of the texts that a script or page of the build holds. */
function foundIn(build: string, texts: string[]): string[] {
  const files = readdirSync(`dist/${build}`, { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.(js|html)$/.test(name))
    .map((name) => readFileSync(`dist/${build}/${name}`, 'utf8'));
  return texts.filter((text) => files.some((file) => file.includes(text)));
}

for (const build of ['web', 'phone']) {
  test(`the ${build} build holds nothing of the simulated phone`, () => {
    const marks = ['playPhone', 'simulated-wifi-settings', '/hardware/phone', 'loadDeviceLink'];
    // The marks must first be found where they belong; a mark that had been renamed would
    // otherwise be missing from the other build for the wrong reason.
    expect(foundIn('local-phone', marks)).toEqual(marks);
    expect(foundIn(build, marks)).toEqual([]);
  });
}

test('the devices tab fetches neither the link, the ciphers nor the Bluetooth plugin', async ({ page }) => {
  const marks = ['BleCentralDriver', '[Buffer Layer]', 'no_direct_connection', 'RSAES-PKCS1-V1_5', 'BleClientClass'];
  const scripts: Promise<string>[] = [];
  // A body that can no longer be read counts as empty text, so one lost response does not reject
  // the whole search.
  page.on('response', (reply) => reply.url().endsWith('.js') && scripts.push(reply.text().catch(() => '')));
  const fetched = async () => {
    const texts = await Promise.all(scripts);
    return marks.filter((mark) => texts.some((text) => text.includes(mark)));
  };

  await openHome(page);
  expect(await fetched()).toEqual([]);

  // Using the driver is what brings the marked scripts in. They may still be on their way when the
  // call returns, hence the poll.
  await (await linkOf(page)).evaluate(({ bluetooth }) => bluetooth.driver.isEnabled());
  await expect.poll(fetched).toEqual(marks);
});
