/*
 * Checks the costs on the energy pages against the consumption that the cloud itself reports for
 * the same moment. Each test asks for the home fixture, which signs in, sets the page's clock and
 * then offers addPanel to create data and kwh to fetch the expected figures. The function dollars
 * turns those figures into the text on screen, so no amount is written down in a test. Panels have
 * to exist before the page opens, and the same fixed time serves the page, the panels and the
 * queries.
 */
import { Page } from '@playwright/test';
import { tellApp } from './both-builds.ts';
import { expectAccessible } from './support/accessibility.ts';
import { expect, storeSignIn, test as base } from './support/app.ts';
import { answerAlert, openAlert } from './support/dialogs.ts';
import { chooseHomeInMenu } from './support/homes.ts';

interface Home {
  /** Gives the chosen home a panel with one smart breaker for each name. */
  addPanel(name: string, ...breakers: string[]): Promise<{ id: string; breakerIds: string[] }>;
  /** What the cloud says that a record has used, in kWh. A dynamic year is the last twelve months. */
  kwh(path: string, id: string | number, period: 'Month' | 'Year', dynamic?: boolean): Promise<number>;
}

const test = base.extend<{ home: Home }>({
  home: async ({ page }, use) => {
    // Signing in comes first because the token authorizes the fixture's own requests, which go to
    // the cloud directly and not through the app.
    const headers = { authorization: (await storeSignIn(page)).id };
    // Runs before the scripts of each page load, so the app finds the tour already completed and
    // does not start it over the tab under test.
    await page.addInitScript(() => localStorage.setItem('landingTabsTourCompleted', 'true'));
    // The figures grow by the hour.
    const now = new Date('2025-04-20T12:30-04:00');
    // The page's clock starts at this time and runs on, and a test can push it forward. It has to
    // be installed before the first page is opened.
    await page.clock.install({ time: now });
    const create = async (path: string, data: object) => {
      const reply = await page.request.post(`/api/${path}`, { headers, data });
      // Fails here with the refused reply, rather than later with an id that is undefined.
      await expect(reply).toBeOK();
      return (await reply.json()).id;
    };
    await use({
      async addPanel(name, ...breakers) {
        // The two voltages reappear on the panel's dashboard as phases A and B. A panel counts as
        // online through the time in this field; the offline test sets it to null.
        const panel = { name, online: now, panelSize: 20, rmsVoltage: 121, rmsVoltage2: 119 };
        const id = await create('Residences/1/residentialBreakerPanels', panel);
        const breakerIds = [];
        for (const [index, name] of breakers.entries()) {
          // Positions start at 1: for "Oven" and "Dryer" the breakers get 1 and 2. They are
          // created one after the other, so the returned ids keep the order of the names.
          const breaker = { name, position: index + 1, model: 'smart', currentRating: 50, poles: 1 };
          breakerIds.push(await create(`ResidentialBreakerPanels/${id}/residentialBreakers`, breaker));
        }
        return { id, breakerIds };
      },
      async kwh(path, id, period, dynamic = true) {
        const options = JSON.stringify({ theDay: 0, dynamic });
        // The period names both the parameter and the end of the path: "Month" asks
        // energyConsumptionForMonth with theMonth. The time zone is given because it decides where
        // a day or month begins.
        const params = { id, [`the${period}`]: now.toISOString(), localTimezone: 'America/New_York', options };
        const reply = await page.request.get(`/api/${path}/energyConsumptionFor${period}`, {
          headers,
          params: { ...params, residentialBreakerPanelId: '' },
        });
        // The cloud answers with a series of points; the total for the period is their sum.
        return sum((await reply.json()).map((point: any) => point.energyConsumption));
      },
    });
  },
});

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);
/**
 * The default rate is that of the first home, while tests with the second one pass 0.16. For 1000
 * kWh the text is "$130.00" or "$160.00".
 */
const dollars = (kwh: number, rate = 0.13) =>
  (kwh * rate).toLocaleString('en-US', { style: 'currency', currency: 'USD' });
const block = (page: Page) => page.locator('app-home-load-center');
const dashboard = (page: Page) => page.locator('app-load-center-dashboard');
const panelDashboard = (page: Page) => page.locator('app-load-center-panel-dashboard');

test('the devices tab shows what the home costs, at the rate that the person sets', async ({ page, cloud, home }) => {
  await home.addPanel('House', 'Oven', 'Dryer');
  // The block shows the cost of the calendar year, so the year is asked for with dynamic set to
  // false. The default would bring the last twelve months.
  const [month, year] = [await home.kwh('Residences', 1, 'Month'), await home.kwh('Residences', 1, 'Year', false)];
  // The queries just made go to the same paths that are counted at the end, so they have to be out
  // of the log before the page loads.
  await cloud.forget();
  await page.goto('/landing-tabs/devices');
  // The text of neighbouring elements is compared without anything between them, which is why
  // label, amount and dates run together.
  await expect(block(page)).toContainText(`This Month${dollars(month)}Apr 1 - Apr 20`);
  await expect(block(page)).toContainText(`${dollars(year)}Cost this year`);
  // The meter stands at half the cost in dollars, as a whole number: 400 kWh cost 52 dollars and
  // put it at 26.
  await expect(block(page).getByRole('meter')).toHaveAttribute('aria-valuenow', ((month * 0.13) / 2).toFixed());
  await expect(page.locator('app-residence-overview')).toHaveCount(0);

  await block(page).getByRole('button', { name: '$0.13' }).click();
  await (await openAlert(page, 'Save')).getByRole('spinbutton').fill('0.2');
  await answerAlert(page, 'Save', 'Save');
  // The consumption is the same, only the rate is new: 200 kWh go from $26.00 to $40.00.
  await expect(block(page)).toContainText(dollars(month, 0.2));
  await expect(page).toHaveURL(/landing-tabs\/devices$/);
  await expect.poll(async () => (await cloud.named('Residence', 'Maple Street')).energyCost).toBe(0.2);

  await page.reload();
  await expect(block(page)).toContainText(dollars(year, 0.2));
  // Two requests have to do for both page loads and the new rate. The amounts are worked out again
  // from figures the app already has.
  expect((await cloud.requests()).filter(({ path }) => path.includes('energyConsumption'))).toHaveLength(2);
});

test('"Manage" leads to the only panel, its year and its breakers, and back', async ({ page, home }) => {
  const { id } = await home.addPanel('House', 'Oven');
  await page.goto('/landing-tabs/devices');
  await block(page).getByRole('button', { name: 'Manage' }).click();
  // With a single panel there is nothing to choose from, so the button skips the dashboard of the
  // whole home and goes straight to the panel.
  await expect(page).toHaveURL(`/load-center/panel-dashboard/${id}`);
  const panel = panelDashboard(page);
  const cost = dollars(await home.kwh('ResidentialBreakerPanels', id, 'Month'));
  await expect(panel).toContainText(`This Month${cost}`);
  await expect(panel).toContainText('Phase A121VPhase B119V');

  await panel.locator('ion-segment-button', { hasText: 'Consumption' }).click();
  const graph = panel.getByRole('table', { name: 'Energy Consumption by Month' });
  // Twelve months that end with April, the month of the fixed clock. The array checks the number
  // and the order of the headings as well as their text.
  await expect(graph.getByRole('rowheader')).toHaveText('May Jun Jul Aug Sep Oct Nov Dec Jan Feb Mar Apr'.split(' '));
  // parseFloat stops at the first character that is not part of the number, so a unit behind it
  // does no harm. The sum is then compared to within 0.005.
  const months = (await graph.getByRole('cell').allTextContents()).map((text) => parseFloat(text));
  expect(sum(months)).toBeCloseTo(await home.kwh('ResidentialBreakerPanels', id, 'Year'));

  await panel.getByRole('button', { name: 'Panel View' }).click();
  await expect(page).toHaveURL(`/load-center/panel-breakers/${id}`);
  // Going forward leaves the panel's page in the document, merely hidden. Going back removes the
  // page that is left, so further down a count of 0 is expected instead.
  await expect(panel).toBeHidden();
  const breakers = page.locator('app-load-center-panel-breakers');
  await breakers.locator('ion-segment-button', { hasText: 'Consumption' }).click();
  // The oven is the only breaker, so its cost has to equal that of the whole panel.
  await expect(breakers.getByRole('listitem')).toHaveText([`Oven${cost}`]);
  await breakers.getByRole('button', { name: 'Back' }).click();
  await expect(breakers).toHaveCount(0);
  await panel.getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL('/landing-tabs/devices');
});

test('a home with two panels uses what they use, and they what their breakers use', async ({ page, cloud, home }) => {
  const panels = [await home.addPanel('House', 'Oven', 'Dryer'), await home.addPanel('Barn', 'Saw')];
  // The expected totals are built from the bottom up: House is the oven plus the dryer, Barn the
  // saw alone. The pages below have to arrive at the same sums.
  const [house, barn] = await Promise.all(
    panels.map(async ({ breakerIds }) =>
      sum(await Promise.all(breakerIds.map((id) => home.kwh('ResidentialBreakers', id, 'Month')))),
    ),
  );
  // If the barn used nothing, the total of the home would equal that of the house, and the
  // addition would go untested.
  expect(barn).toBeGreaterThan(0);
  await page.goto('/landing-tabs/devices');
  await block(page).getByRole('button', { name: 'Manage' }).click();
  await expect(dashboard(page)).toContainText('Maple Street Dashboard');
  await expect(dashboard(page)).toContainText(`This Month${dollars(house + barn)}`);
  await expect(dashboard(page)).not.toContainText('Phase');

  for (const [name, kwh] of Object.entries({ House: house, Barn: barn })) {
    await dashboard(page).getByRole('button', { name }).click();
    await expect(panelDashboard(page)).toContainText(`This Month${dollars(kwh)}`);
    await expect(dashboard(page)).toBeHidden();
    await panelDashboard(page).getByRole('button', { name: 'Back' }).click();
    // The panel's page has to be gone before the next round; otherwise the locator could find the
    // former panel as well as the new one.
    await expect(panelDashboard(page)).toHaveCount(0);
  }

  // Who comes back to the app need not wait for new figures.
  await expect(page.locator('ion-loading')).toHaveCount(0);
  // The list of panels takes six seconds to answer, while the click on Back below is given three.
  // A page that was blocked until the answer came would fail.
  await cloud.fail({ method: 'GET', path: '/api/Residences/1/residentialBreakerPanels', delayMs: 6000 });
  // Set up before the app resumes, so that the request cannot slip by. Awaiting it then makes sure
  // that the click falls into the time of the reload.
  const reload = page.waitForRequest(/residentialBreakerPanels/);
  await tellApp(page, 'pause');
  await page.clock.fastForward(1000);
  await tellApp(page, 'resume');
  await reload;
  await dashboard(page).getByRole('button', { name: 'Back' }).click({ timeout: 3000 });
  await expect(page).toHaveURL('/landing-tabs/devices');
});

test.describe('a panel that was left open overnight, and taken to another time zone,', () => {
  test.use({ timezoneId: '' }); // or nobody but the browser's starter may change it

  test('has cost more when the person comes back', async ({ page, home }) => {
    const browser = await page.context().newCDPSession(page);
    // An override through the DevTools protocol can be changed while the page is open, whereas the
    // timezoneId option holds for the whole context.
    const travelTo = (timezoneId: string) => browser.send('Emulation.setTimezoneOverride', { timezoneId });
    await travelTo('America/New_York');
    const { id } = await home.addPanel('House', 'Oven');
    await page.goto(`/load-center/panel-dashboard/${id}`);
    const gauge = panelDashboard(page).locator('app-load-center-cost-gauge');
    await expect(gauge).toContainText(/This Month\$.*Apr 1 - Apr 20/);
    const former = await gauge.locator('.amount').innerText();

    await tellApp(page, 'pause');
    await page.clock.fastForward('24:00:00');
    // One day later it is 12:30 on April 21 in New York and 11:30 in Chicago. Both zones agree on
    // the date, so the range must end on Apr 21.
    await travelTo('America/Chicago');
    await tellApp(page, 'resume');
    await expect(gauge).toContainText(/This Month\$.*Apr 1 - Apr 21/);
    // A new range alone is not enough: the amount has to include the additional day.
    await expect(gauge.locator('.amount')).not.toHaveText(former);
  });
});

test('choosing another home leaves no panel or figure of the former one on screen', async ({ page, cloud, home }) => {
  const { id } = await home.addPanel('House', 'Oven');

  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goto(`/load-center/panel-dashboard/${id}`);
  await expect(panelDashboard(page)).toContainText('This Month$');
  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  await expect(block(page)).toContainText(`This Month${dollars(await home.kwh('Residences', 2, 'Month'), 0.16)}`);

  // The next line loads the app anew, and it learns the chosen home from this record. Without the
  // wait it could start with the former one.
  await expect.poll(() => cloud.records('Preference')).toContainEqual(expect.objectContaining({ value: '2' }));
  await page.goto('/load-center');
  await expect(dashboard(page)).toContainText('Cabin Panel');
  await chooseHomeInMenu(page, 'Lake Cabin', 'Maple Street');
  await expect(dashboard(page)).toContainText(`This Month${dollars(await home.kwh('Residences', 1, 'Month'))}`);
  // Checked after the new amount has appeared, because the old panel may rightly be on screen
  // until the switch is done.
  await expect(dashboard(page)).not.toContainText('Cabin Panel');

  await page.goto(`/load-center/panel-breakers/${id}`);
  await expect(page.locator('app-load-center-panel-breakers')).toContainText('Oven');
  await chooseHomeInMenu(page, 'Maple Street', 'Lake Cabin');
  // The breakers belong to a panel of the former home, so this page cannot simply be filled with
  // other figures and the app leaves it.
  await expect(page).toHaveURL(/landing-tabs\/devices$/);

  // As after a reload, with the other home chosen in another tab.
  await expect.poll(() => cloud.records('Preference')).toContainEqual(expect.objectContaining({ value: '2' }));
  await page.goto(`/load-center/panel-dashboard/${id}`);
  // The address names a panel of the first home while the second is chosen. What appears is the
  // block of the devices tab with the second home's cost at its rate of 0.16.
  await expect(block(page)).toContainText(`This Month${dollars(await home.kwh('Residences', 2, 'Month'), 0.16)}`);
});

test('an offline panel warns once and offers help; an updating one closes its view', async ({ page, cloud, home }) => {
  const { id } = await home.addPanel('House', 'Oven');
  await cloud.change('ResidentialBreakerPanel', id, { online: null });
  await page.goto('/landing-tabs/devices');
  await expect(block(page)).toContainText('Offline');
  await block(page).click();
  await expect(page.locator('ion-modal').getByRole('button', { name: 'Get Back Online' })).toBeVisible();
  await expectAccessible(page, 'offline warning');
  await page.locator('ion-modal').getByRole('button', { name: 'Get Back Online' }).click();
  const help = page.locator('app-load-center-panel-help-offline');
  await expect(help).toContainText('Manually Reset');
  const panel = panelDashboard(page);
  // The panel waits beneath the help page, and Back has to reveal it again.
  await expect(panel).toBeHidden();
  await help.getByRole('button', { name: 'Back' }).click();
  await expect(help).toHaveCount(0);

  const panelView = panel.getByRole('button', { name: 'Panel View' });
  await expect(panel).toContainText('This Month');
  // The warning must not come a second time. The dashboard was seen to be drawn just before, so
  // the modal is not missing merely because the page is still loading. The button checked next
  // remains as the way to the help.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(panel.getByRole('button', { name: 'Load Center is Offline' })).toBeVisible();
  await expect(panelView).toBeDisabled();

  // The panel is back online but busy with an update, so the offline notice must give way to the
  // update notice while the button to the breakers stays disabled.
  await cloud.change('ResidentialBreakerPanel', id, { online: new Date(), updateStatus: 'STARTED' });
  await expect(panel.getByText('Updating Firmware')).toBeVisible();
  await expect(panel.getByText('Load Center is Offline')).toHaveCount(0);
  await expect(panel.getByText('This Month')).toBeHidden();
  await expect(panelView).toBeDisabled();
  await cloud.change('ResidentialBreakerPanel', id, { updateStatus: '' });
  await expect(panelView).toBeEnabled();
});

test.describe('figures that do not come', () => {
  test.use({ expectedErrors: /energy|could not load|status of 500/i });

  test('keep no device waiting, and come by themselves once the cloud answers again', async ({ page, cloud, home }) => {
    await home.addPanel('House', 'Oven');
    // Fetched before the failure is set up. This query goes to a path that begins the same way and
    // would otherwise use up the only failure itself.
    const month = await home.kwh('Residences', 1, 'Month');
    await cloud.fail({ path: '/api/Residences/energyConsumption', status: 'hang', times: 1 });
    await page.goto('/landing-tabs/devices');
    // The request for the figures is left without an answer, and the devices have to be shown
    // regardless.
    await expect(page.getByRole('button', { name: 'Floor Lamp, details' })).toBeVisible();
    await expect(block(page)).toContainText('Loading–');
    // Nothing is clicked in between, so the app itself has to give up the hanging request and ask
    // again.
    await expect(block(page)).toContainText(`This Month${dollars(month)}`);
  });

  test('are never shown as 0 and can be asked for again', async ({ page, cloud, home }) => {
    await home.addPanel('House', 'Oven');
    const month = await home.kwh('Residences', 1, 'Month');
    await cloud.fail({ path: '/api/Residences/energyConsumption', status: 500, times: 1 });
    await page.goto('/landing-tabs/devices');
    // Waiting for the message first gives the next line its meaning: a block that is still empty
    // would not contain "$0.00" either.
    await expect(block(page)).toContainText('The latest energy figures could not be loaded.');
    await expect(block(page)).not.toContainText('$0.00');
    await block(page).getByRole('button', { name: 'Try Again' }).click();
    await expect(block(page)).toContainText(`This Month${dollars(month)}`);
    await expect(block(page)).not.toContainText('could not be loaded');
    // The whole block reacts to clicks, as the offline test uses, so the button inside it must not
    // lead away from the tab as well.
    await expect(page).toHaveURL('/landing-tabs/devices');
  });
});
