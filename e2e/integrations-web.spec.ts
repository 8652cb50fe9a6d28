/*
 * Drives the web app on a wide screen against a cloud whose records and failures the tests
 * control: first the connections page in Spanish, then the Alexa settings of a dimmer. Each test
 * acts in the page and checks both what is shown and what the cloud was asked. Order matters,
 * since records are set before the page that loads them, and the request log is cumulative until
 * it is cleared.
 */
import { Page } from '@playwright/test';
import { expectAccessible } from './support/accessibility.ts';
import { expect, storeSignIn, test } from './support/app.ts';
import { answerAlert } from './support/dialogs.ts';
import { tabOpenedBy } from './support/outside.ts';
import { arriveAt, navigate, shown } from './support/pages.ts';

test.use({ viewport: { width: 1280, height: 800 }, expectedErrors: /Failed to load resource/ });

test.describe('in Spanish', () => {
  test.use({ locale: 'es-MX' });

  test('a browser links no lock, and leads to help in its language and to Google', async ({ page, cloud }) => {
    await cloud.change('SchlageIntegration', 1, { residenceId: 1 });
    await storeSignIn(page);
    await page.goto('/august');
    await arriveAt(page, '**/connections');
    // Read after the arrival at connections, so a lock request made on the way from /august would
    // already be in the log.
    expect((await cloud.requests()).filter(({ path }) => path.startsWith('/api/AugustIntegrations'))).toEqual([]);
    const links = (name: string) => page.getByRole('region', { name, exact: true }).locator('ion-button');
    await expect(links('Schlage')).toHaveCount(3);
    await expect(links('August')).toHaveCount(1);

    const help = await tabOpenedBy(page, () => links('Schlage').first().click());
    await expect(help.getByText(/^hc\/es-mx\/articles\/.*Schlage/)).toBeVisible();
    const google = await tabOpenedBy(page, () => links('Asistente de Google').last().click());
    // The part from %3Fagent_id on stays encoded because it belongs to the value of deeplink and
    // is no parameter of the outer address.
    await expect(google).toHaveURL(/\/home-app\/\?deeplink=setup%2Fha_linking%3Fagent_id%3Dharlund-agent$/);
  });
});

test("a voice dimmer's Alexa settings reach the cloud one by one, and a refused one goes back", async ({
  page,
  context,
  cloud,
}) => {
  const { id } = await cloud.named('IotSwitch', 'Hall Light');
  await cloud.change('IotSwitch', id, { lang: '', configuredAmazon: true });
  const open = async (tab: Page, language = 'English (US)') => {
    await tab.goto(`/iot-switch-settings/${id}`);
    await tab.getByText('Amazon Alexa Settings').click();
    await expect(tab.getByRole('radio', { name: language })).toBeChecked();
  };
  // Gives the bodies of the writes to switches in the order of the log, so a missing, extra or
  // swapped write fails the comparison.
  const written = async () =>
    (await cloud.writes()).filter(({ path }) => path.includes('IotSwitches')).map(({ body }) => body);
  const radio = (tab: Page, name: string) => tab.getByRole('radio', { name });
  await storeSignIn(page);
  await open(page);
  // Opening the settings causes this write, before any control is touched. It is awaited before
  // the second tab opens and is dropped by slice(1) further down.
  await expect.poll(written).toEqual([{ lang: 'en-US' }]);
  await expectAccessible(page, 'Alexa settings');
  const second = await context.newPage();
  await open(second);
  // One subscription for each tab: without this wait, a click could change the record before the
  // second tab listens.
  await cloud.untilSubscribed(`IotSwitch/${id}`, 2);

  // English (US) is already chosen, so its click writes nothing and three clicks give two writes.
  // Waiting for the second tab after each click keeps those writes in order.
  for (const name of ['English (US)', 'Français (Canada)', 'Disable Listening Sounds']) {
    await radio(page, name).click();
    await expect(radio(second, name)).toBeChecked();
  }
  expect((await written()).slice(1)).toEqual([{ lang: 'fr-CA' }, { audio_cue: false }]);

  const logOut = page.getByRole('button', { name: 'Log out of Amazon' });
  // Two failures serve the two controls of the loop, one each. The later click on the log-out
  // button therefore goes through.
  await cloud.fail({ method: 'PUT', path: `/api/IotSwitches/${id}`, status: 500, times: 2 });
  for (const control of [radio(page, 'English (Canada)'), logOut]) {
    await control.click();
    await answerAlert(page, 'Error');
  }
  await expect(radio(page, 'Français (Canada)')).toBeChecked();
  await logOut.click();
  await expect(second.getByRole('button', { name: 'Login with Amazon' })).toBeVisible();

  await cloud.change('IotSwitch', 1, { lang: '' });
  // Clears the log, so the check after the reload sees just the writes that the reload itself
  // caused.
  await cloud.forget();
  await page.reload();
  await arriveAt(page, '**/landing-tabs/devices');
  expect(await written()).toEqual([]);

  // They are those of the device that they were opened for, also beneath other pages and on the browser's way back.
  await cloud.change('IotSwitch', 1, { model: 'QVD01', lang: 'es-MX' });
  await open(page, 'Français (Canada)');
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  await arriveAt(page, '**/landing-tabs/devices');
  await navigate(page, '/iot-switch-settings/1');
  await arriveAt(page, '**/iot-switch-settings/1');
  await shown(page).getByText('Amazon Alexa Settings').click();
  await expect(radio(page, 'Español')).toBeChecked();
  // Three steps back: from the Alexa settings of device 1 to its settings, then to the devices
  // tab, then to the first device's Alexa settings, which must still show French and not the
  // Spanish of device 1.
  await page.goBack();
  await arriveAt(page, '**/iot-switch-settings/1');
  await page.goBack();
  await arriveAt(page, '**/landing-tabs/devices');
  await page.goBack();
  await expect(radio(page, 'Français (Canada)')).toBeChecked();
});
