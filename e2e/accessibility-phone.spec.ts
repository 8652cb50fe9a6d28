/*
 * Opens the home in the local-phone build, which is set for the whole file, and runs the usability
 * check over addresses of that build.
 */
import { openHome } from './both-builds.ts';
import { expectUsable } from './support/accessibility.ts';
import { test } from './support/app.ts';

test.use({ build: 'local-phone' });

test('everybody can read and tap what only a phone has', async ({ page }) => {
  await openHome(page);
  await expectUsable(page, [
    '/enrollment/device-type-selection',
    '/global-settings/toggle-biometrics',
    '/development/network-api-discovery',
    '/development/biometrics-testing',
  ]);
});
