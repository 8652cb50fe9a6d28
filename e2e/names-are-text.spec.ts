import { expect, storeSignIn, test } from './support/app.ts';
import { openInCabin } from './support/panel.ts';

test.use({ expectedErrors: /status of 404/ });

const name = '<img src="/none" onerror="hasRun=1"> &amp;';

/** What another person of the home, a device or a partner's service stored, and the field that shows it as chosen. */
for (const what of ["a breaker's type", "a lock's name"]) {
  test(`${what} is text, whatever it holds`, async ({ page, cloud }) => {
    if (what === "a lock's name") {
      const { id: residenceId } = await cloud.named('Residence', 'Maple Street');
      await cloud.change('SchlageIntegration', 1, { residenceId });
      for (const id of [1, 2])
        await cloud.change('SchlageLock', id, { schlageIntegrationId: 1, schlageId: `lock-${id}`, name });
      await storeSignIn(page);
      await page.goto('/schlage/dashboard');
    } else {
      const { id, residentialBreakerPanelId: panelId } = await cloud.named('ResidentialBreaker', 'Kitchen');
      await cloud.change('ResidentialBreaker', id, { branchType: name });
      await openInCabin(page, cloud, `/load-center/panel-breakers/${panelId}/breaker-settings/${id}`);
    }
    const field = page.locator('ion-select').filter({ hasText: name });
    await expect(field.locator('.select-text')).toHaveText(name);
    // A picture runs its script once it has been fetched in vain.
    await page.waitForLoadState('networkidle');
    expect(await page.evaluate(() => 'hasRun' in window)).toBe(false);
  });
}
