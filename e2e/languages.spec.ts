/*
 * Checks the app's texts where they are likeliest to fail: in another language, when text files
 * are missing or late, and on narrow screens or with large letters. Each group sets its browser
 * language through test.use. Routes and init scripts are put in place before the first page load,
 * because they act only on what loads after them. The late-text tests gather evidence inside the
 * page while it loads and read it at the end.
 */
import { device, openHome } from './both-builds.ts';
import { demo, expect, storeSignIn, test } from './support/app.ts';
import { findCutTexts } from './support/cut-texts.ts';
import { arriveAt, navigate } from './support/pages.ts';

test.use({ locale: 'fr-CA', expectedErrors: /401|LoginPage/ });

test.describe('when the French texts cannot be fetched', () => {
  test.use({ expectedErrors: /Failed to load resource/ });

  test('pages are in English, never in the keys of their texts', async ({ page }) => {
    // Cuts off the English file along with the French one, so the English heading can't depend on
    // a fetch from this folder.
    await page.route('**/assets/i18n/*', (route) => route.abort());
    await page.goto('/login');
    await expect(page.locator('app-login h1')).toHaveText('Login');
  });
});

test('a French browser gets French pages, dialogs and menus', async ({ page }) => {
  await page.goto('/login');
  // The fields are found by their French labels, so filling them already proves the language of
  // the form.
  await page.getByLabel('Courriel').fill(demo.email);
  await expect(page.locator('html')).toHaveAttribute('lang', 'fr-ca');
  await page.getByLabel('Mot de passe', { exact: true }).fill('wrong');
  await page.getByLabel('Mot de passe', { exact: true }).press('Enter');
  await expect(page.locator('ion-alert')).toContainText('Erreur de connexion');
  await page.locator('ion-alert').getByRole('button', { name: 'OK' }).click();

  // At this width the menu's links are visible without opening the menu.
  await page.setViewportSize({ width: 1200, height: 800 });
  await storeSignIn(page);
  await page.goto('/landing-tabs/devices');
  for (const name of ['Accueil', 'Activités', 'Horaires']) {
    await expect(page.locator('ion-menu').getByRole('link', { name })).toBeVisible();
  }
  await expect(page.locator('app-home-away')).toContainText('À la maison');
});

test.describe('when the English texts fail once and then come late', () => {
  test.use({ locale: 'en-US', expectedErrors: /Failed to load resource/ });

  for (const [address, ready, width] of [
    ['/landing-tabs/devices', 'app-iot-device-card', 1280],
    ['/support/contact-us', 'app-support-contact-us', 390],
  ] as const) {
    test(`no key of a text is ever on screen at ${address}`, async ({ page }) => {
      let tries = 0;
      // The first request fails and later ones are held for two seconds, which leaves a long gap
      // in which a key could show. The void keeps the timer's handle from being returned to the
      // route.
      await page.route('**/assets/i18n/en-us.json', (route) =>
        ++tries === 1 ? route.abort() : void setTimeout(() => route.continue(), 2000),
      );
      // Runs before the page's own scripts, so the observer is there from the first change. The
      // set hangs on window to be readable from the test later.
      await page.addInitScript(() => {
        const keys = new Set<string>();
        Object.assign(window, { keys });
        new MutationObserver(() => {
          // Matches capital words joined by a dot or underscore: LOGIN.TITLE counts as a key, OK
          // doesn't. A key stays in the set even if its text is replaced a moment later. The body
          // can still be missing at the first changes.
          for (const key of document.body?.innerText.match(/\b[A-Z]+(?:[_.][A-Z]+)+\b/g) ?? []) keys.add(key);
        }).observe(document, { subtree: true, childList: true, characterData: true });
      });
      await page.setViewportSize({ width, height: 800 });
      await storeSignIn(page);
      await page.goto(address);
      await expect(page.locator(ready).first()).toBeVisible();
      // One failure and one retry must have happened, or an empty list of keys would say nothing
      // about late texts.
      expect(tries).toBe(2);
      // The set is spread into an array because a Set doesn't come back from the page with its
      // members.
      expect(await page.evaluate('[...keys]')).toEqual([]);
    });
  }
});

test.describe('French and Spanish fit', () => {
  test.use({ locale: 'en-US' });

  for (const [title, width, letters] of [
    ['the narrowest phone', 320, '100%'],
    ['letters of twice the size', 390, '200%'],
  ] as const) {
    test(title, async ({ page }) => {
      await page.setViewportSize({ width, height: 844 });
      // The size is passed as an argument, since the function runs in the page and can't reach the
      // test's variables.
      await page.addInitScript((letters) => {
        addEventListener('DOMContentLoaded', () => (document.documentElement.style.fontSize = letters));
      }, letters);
      await openHome(page);
      for (const address of [
        '/system-updates',
        '/iot-switches-without-room',
        '/residence-settings/room-list/1',
        '/residence-settings/home-away/setup-wizard/select-away-activity/1',
        '/schedules/set-times/1',
        '/support/contact-us',
      ]) {
        await navigate(page, address);
        await arriveAt(page, `**${address}`);
        // A page still loading shows few of its texts, so measuring waits until the spinners are
        // gone.
        await expect(page.locator('ion-loading, app-list-spinner:visible')).toHaveCount(0);
        // A soft check lets the walk go on, so one run reports the cut texts of all six addresses.
        expect.soft(await findCutTexts(page), address).toEqual([]);
      }
    });
  }
});

test.describe('in Spanish', () => {
  test.use({ locale: 'es-MX', viewport: { width: 320, height: 844 } });

  // The check above can't change the language of its choices, which are worded once.
  test("a lamp's choice is whole on the narrowest phone", async ({ page }) => {
    await openHome(page);
    await device(page, 'Floor Lamp').locator('.more').click();
    const choice = page.locator('ion-modal ion-select').locator('.select-text');
    await expect(choice).toHaveText('Desactivado');
    // Text wider than its box has a larger scrollWidth than clientWidth; a difference of 0 means
    // nothing is cut off.
    expect(await choice.evaluate((text) => text.scrollWidth - text.clientWidth)).toBe(0);
  });
});
