/*
 * Drives the lock pages end to end: a card's link opens the lock service in a second tab, an
 * account chosen there brings the app to the maker's dashboard, and submitting stores which
 * activity or home state a lock event sets off. The tests check both what the page shows and what
 * the cloud holds, because a save can succeed without its answer arriving. Failures are armed with
 * cloud.fail before the tap that meets them, so the order of those lines matters. Lock events are
 * played from a page of their own by workLock.
 */
import { Page } from '@playwright/test';
import { tellApp } from './both-builds.ts';
import { expectAccessible } from './support/accessibility.ts';
import { expect, skipWelcome, storeSignIn, test } from './support/app.ts';
import { answerAlert, chooseInAlert } from './support/dialogs.ts';
import { expectLogFileWithout, tabOpenedBy } from './support/outside.ts';
import { arriveAt } from './support/pages.ts';

test.use({ build: 'local-phone', expectedErrors: /Failed to load resource|could not load/ });

type Maker = 'August' | 'Schlage';

/**
 * The exact name keeps out a region that merely contains the maker's name.
 */
const card = (page: Page, name: string) => page.getByRole('region', { name, exact: true });
/**
 * Compared with an array of texts, this checks number and order too: ['Support', 'Integrate'] also
 * proves that Configure and Deauthorize are absent.
 */
const links = (page: Page, name: string) => card(page, name).locator('footer ion-button');
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const submit = (page: Page) => page.getByRole('button', { name: /^submit$/i });

/**
 * Searches inside one maker's card, because both cards can have an Integrate or a Configure button
 * at the same time.
 */
async function tapLink(page: Page, maker: string, name: string): Promise<void> {
  // A removal lasts until its overlay has gone, and the page takes no other tap meanwhile.
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await card(page, maker).getByRole('button', { name }).click();
}

/**
 * Needs the page's element as its scope, since Ionic keeps earlier pages in the DOM and they may
 * have a Back button of their own.
 */
const goBack = (page: Page, from: string) => page.locator(from).getByRole('button', { name: 'Back' }).click();

async function openIntegrations(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Menu' }).first().click();
  await page.locator('ion-menu').getByText('Integrations').click();
  await page.waitForURL('**/connections');
}

/** Resolves with the person's token. */
async function start(page: Page): Promise<string> {
  // The welcome and the sign-in are dealt with before the first goto, so that the app already
  // finds them when it starts.
  await skipWelcome(page);
  const { id } = await storeSignIn(page);
  await page.goto('/');
  await openIntegrations(page);
  return id;
}

async function link(page: Page, maker: Maker, account = 'Account with two locks'): Promise<void> {
  const service = await tabOpenedBy(page, () => tapLink(page, maker, 'Integrate'));
  await tap(service, account);
  await arriveAt(page, `**/${maker.toLowerCase()}/dashboard`);
  await service.close();
}

/**
 * Plays the lock's side from a new page, so the app stays where it is. Waiting for the status text
 * means that callers can read the cloud's records right after this returns.
 */
async function workLock(page: Page, lock: string, event: string): Promise<void> {
  const locks = await page.context().newPage();
  await locks.goto('/outside/locks');
  await locks.getByRole('group', { name: lock }).getByRole('button', { name: event, exact: true }).click();
  await expect(locks.getByRole('status')).toHaveText('The cloud was told.');
  await locks.close();
}

test('an August lock runs the chosen activity, also after a save that failed', async ({ page, cloud }) => {
  const token = await start(page);
  await expect(links(page, 'August')).toHaveText(['Support', 'Integrate']);
  await expectAccessible(page, 'integrations');
  // A denied link comes first, while there is no record yet, so the empty list below shows that
  // the refusal stored nothing.
  const denied = await tabOpenedBy(page, () => tapLink(page, 'August', 'Integrate'));
  await tap(denied, 'Deny');
  await expect(denied.getByRole('heading')).toHaveText('Nothing was linked');
  expect(await cloud.records('AugustIntegration')).toEqual([]);

  await link(page, 'August');
  await expect(page.locator('app-august-dashboard dl')).toHaveText([
    /Maple Street.*Front Door/,
    /Maple Street.*Back Door/,
  ]);
  await expect(submit(page)).toBeDisabled();
  // A count of zero also passes on an empty page, so this has to follow the checks that wait for
  // the dashboard's contents.
  await expect(page.getByRole('radio', { name: 'Hall Light' })).toHaveCount(0);

  // An activity that somebody else deletes can't be run.
  const { id } = await cloud.named('ResidentialActivity', 'Good Morning');
  await page.getByRole('radio', { name: 'Good Morning' }).click();
  await expect(submit(page)).toBeEnabled();
  // Without this wait the deletion could come before the page listens for it, and Submit would
  // stay enabled.
  await cloud.untilSubscribed(`ResidentialActivity/${id}`);
  await page.request.delete(`/api/ResidentialActivities/${id}`, { headers: { authorization: token } });
  await expect(submit(page)).toBeDisabled();

  await page.getByRole('radio', { name: 'Movie Night' }).click();
  await expectAccessible(page, 'August');
  await submit(page).click();
  await arriveAt(page, '**/connections');

  await tapLink(page, 'August', 'Configure');
  await expect(page.getByRole('radio', { name: 'Movie Night' })).toBeChecked();
  await page.getByRole('radio', { name: 'Dinner' }).click();
  // Fails one save only. The error must leave Dinner checked on the page while the cloud still has
  // the action for Movie Night.
  await cloud.fail({ method: 'POST', path: '/api/AugustIntegrations/1/augustActions', status: 500 });
  await submit(page).click();
  await answerAlert(page, 'Error');
  await expect(page.getByRole('radio', { name: 'Dinner' })).toBeChecked();
  // Worked before Dinner is saved, so the earlier choice has to run. The lamp shows it at the end:
  // 15% here, against the brightness of 30 that Dinner gives in the Schlage test.
  await workLock(page, 'August Front Door', 'Auto-unlock');

  // Neither the lost answer to the new choice nor that to the removal of the old one is a failure.
  await cloud.fail({ method: 'POST', path: '/api/AugustIntegrations/1/augustActions', status: 'withhold' });
  await cloud.fail({ method: 'DELETE', path: '/api/AugustIntegrations/1/augustActions', status: 'withhold' });
  await submit(page).click();
  await arriveAt(page, '**/connections');
  const dinner = await cloud.named('ResidentialActivity', 'Dinner');
  // An array must match in length as well, so this proves that Movie Night's action is gone and
  // that Dinner's was not made twice.
  expect(await cloud.records('AugustAction')).toMatchObject([
    { residentialActivityId: dinner.id, lockId: 'august-front-door' },
  ]);
  await goBack(page, 'app-connections');
  await expect(page.locator('app-iot-device-card', { hasText: 'Floor Lamp' })).toContainText('On, 15%');
  await expectLogFileWithout(page, [token], 'createActionForActivity()');
  expect(JSON.stringify(await cloud.requests())).not.toContain(token);
});

test('the way back from August starts the app when it was closed meanwhile', async ({ page }) => {
  await start(page);
  const tab = await tabOpenedBy(page, () => tapLink(page, 'August', 'Integrate'));
  // With the app's page gone before the account is chosen, the service's tab has to become the app
  // itself and load the dashboard from nothing.
  await page.close();
  await tap(tab, 'Account with two locks');
  await expect(tab.locator('app-august-dashboard dl')).toHaveCount(2);
  await expect(tab.getByRole('radio', { name: 'Movie Night' })).toBeVisible();
  await goBack(tab, 'app-august-dashboard');
  await expect(links(tab, 'August')).toHaveText(['Support', 'Configure', 'Deauthorize']);
});

test('a link that was made without a way back shows when the person returns to the app', async ({ page, cloud }) => {
  const token = await start(page);
  await expect(links(page, 'August')).toHaveText(['Support', 'Integrate']);
  const [{ id: userId }] = await cloud.records('Person');
  const params = {
    client_id: '00000000-0000-4000-8000-000000000000',
    redirect_uri: `${cloud.address}/api/AugustIntegrations/redirect`,
    state: `${userId}:${token}:1`,
    account: 'Account with one lock',
  };
  // Asks the service directly instead of through a tab, so the link comes to exist without the
  // open page being led anywhere. The card can learn of it only by asking again, which the pause
  // and resume bring about.
  await page.request.get('/outside/august/authorization', { params });
  await tellApp(page, 'pause', 400, 'resume');
  await expect(links(page, 'August')).toHaveText(['Support', 'Configure', 'Deauthorize']);
});

test('Schlage keeps the choices over detours and ends with two actions whatever failed', async ({ page, cloud }) => {
  const actions = '/api/SchlageIntegrations/1/schlageActions';
  const token = await start(page);
  // The first request for the locks fails, so the dashboard has to offer Try Again before there is
  // a lock to choose.
  await cloud.fail({ path: '/api/SchlageIntegrations/1/schlageLocks', status: 500 });
  await link(page, 'Schlage');
  await tap(page, 'Try Again');
  const lock = page.locator('app-schlage-dashboard ion-select');
  await lock.click();
  await chooseInAlert(page, 'Back Door');
  // A locator is looked up anew at each use, so this one still works after the dashboard has been
  // left and opened again.
  const arriving = page.locator('app-schlage-trigger').first();
  await expect(arriving.getByRole('radio', { name: 'Dinner' })).toBeDisabled();
  await arriving.getByRole('switch').click();
  await arriving.getByRole('radio', { name: 'Dinner' }).click();
  await expectAccessible(page, 'Schlage');

  // Two detours follow, to the support page and to Home & Away. Nothing is chosen again before
  // Submit, so the stored records prove that the lock and Dinner outlasted both.
  await tap(page, 'Leaving Home');
  await expect(page.locator('app-schlage-support')).toContainText('One Touch Locking');
  await goBack(page, 'app-schlage-support');
  await arriving.getByRole('link').click();
  await tap(page, 'Yes, go to Home & Away');
  await goBack(page, 'app-home-away-settings');
  await arriveAt(page, '**/schlage/dashboard');

  // The first action is made though its answer is lost, the second only at the next try.
  await cloud.fail({ method: 'POST', path: actions, status: 'withhold' });
  // The two failures are used up in order: the first POST stores HOME and loses its answer, the
  // second, for AWAY, is refused. The next Submit must add AWAY without making a second HOME.
  await cloud.fail({ method: 'POST', path: actions, status: 500 });
  await submit(page).click();
  await answerAlert(page, 'Error');
  await submit(page).click();
  await answerAlert(page, 'Saved Schlage Lock actions successfully.');
  const stored = [
    {
      isHomeAway: 'HOME',
      lockId: 'schlage-back-door',
      residentialActivityId: (await cloud.named('ResidentialActivity', 'Dinner')).id,
    },
    { isHomeAway: 'AWAY', lockId: 'schlage-back-door', residentialActivityId: null },
  ];
  expect(await cloud.records('SchlageAction')).toMatchObject(stored);

  await tapLink(page, 'Schlage', 'Configure');
  await expect(arriving.getByRole('radio', { name: 'Dinner' })).toBeChecked();
  // Saving with nothing changed must leave the same two records, neither doubled nor lost.
  await submit(page).click();
  await answerAlert(page, 'Saved Schlage Lock actions successfully.');
  expect(await cloud.records('SchlageAction')).toMatchObject(stored);

  // Lock belongs to the AWAY action, which has no activity and just sets the residence's status.
  // Unlock belongs to HOME and runs Dinner, which dims the lamp to 30.
  await workLock(page, 'Schlage Back Door', 'Lock');
  expect((await cloud.records('Residence'))[0].status).toBe('AWAY');
  await workLock(page, 'Schlage Back Door', 'Unlock');
  expect(await cloud.named('IotSwitch', 'Floor Lamp')).toMatchObject({ brightness: 30 });

  // Neither Away nor an activity: then leaving does nothing.
  const leaving = page.locator('app-schlage-trigger').last().getByRole('switch');
  await tapLink(page, 'Schlage', 'Configure');
  await expect(leaving).toBeChecked();
  await leaving.click();
  await submit(page).click();
  await answerAlert(page, 'Saved Schlage Lock actions successfully.');
  expect(await cloud.records('SchlageAction')).toMatchObject([stored[0]]);
  await tapLink(page, 'Schlage', 'Configure');
  await expect(arriving.getByRole('radio', { name: 'Dinner' })).toBeChecked();
  await expect(leaving).not.toBeChecked();
  await expectLogFileWithout(page, [token], 'patchSchlageActionAttributes()');
});

// The const assertion keeps the two names as literal types, which link needs for its maker
// parameter.
for (const maker of ['August', 'Schlage'] as const) {
  test(`the link to ${maker} goes only when the cloud agrees, and leaves no lock behind`, async ({ page, cloud }) => {
    const dashboard = `app-${maker.toLowerCase()}-dashboard`;
    // The pattern takes the button whose text does not begin with Cancel, so one helper serves
    // both makers whatever their confirming button is called.
    const remove = async () => {
      await tapLink(page, maker, 'Deauthorize');
      await answerAlert(page, 'Are you sure', /^(?!Cancel)/);
    };
    await start(page);
    await link(page, maker);
    // August's Submit stays disabled until an activity is chosen, whereas Schlage can be saved
    // with its switches as they are.
    if (maker === 'August') await page.getByRole('radio', { name: 'Movie Night' }).click();
    await submit(page).click();
    if (maker === 'Schlage') await answerAlert(page, 'Success!');

    await arriveAt(page, '**/connections');
    // Only the first removal is refused. The card must then keep its three links, and the second
    // try has to succeed.
    await cloud.fail({ method: 'DELETE', path: `/api/${maker}Integrations`, status: 500 });
    await remove();
    await answerAlert(page, 'Error');
    await expect(links(page, maker)).toHaveText(['Support', 'Configure', 'Deauthorize']);
    await remove();
    if (maker === 'Schlage') await answerAlert(page, 'You have successfully removed the Schlage integration');
    await expect(links(page, maker)).toHaveText(['Support', 'Integrate']);

    // Taken after the removal and compared after an event from a lock of each maker. An equal
    // result means that the removed link no longer sets anything off.
    const world = async () => [await cloud.records('Residence'), await cloud.named('IotSwitch', 'Floor Lamp')];
    const before = await world();
    await page.request.post(
      '/api/AugustIntegrations/operation?LockID=august-front-door&EventType=operation&Event=unlocked',
    );
    await page.request.post('/api/SchlageIntegrations/handleEvent', {
      data: { lockId: 'schlage-front-door', event: 'locked' },
    });
    expect(await world()).toEqual(before);

    // Linking again with a one-lock account must show Cabin Door alone; a lock left over from the
    // first account would add a second entry.
    await link(page, maker, 'Account with one lock');
    await expect(page.locator(`${dashboard} dl`)).toHaveText([/Cabin Door/]);
    await goBack(page, dashboard);
    await goBack(page, 'app-connections');
    // Switches to another residence, where the card must offer Integrate again because a link
    // belongs to one residence.
    await page.locator('app-landing-tab-devices ion-title').click();
    await page.locator('ion-modal').getByText('Lake Cabin').click();
    await expect(page.locator('app-landing-tab-devices ion-title')).toContainText('Lake Cabin');
    await openIntegrations(page);
    await expect(links(page, maker)).toHaveText(['Support', 'Integrate']);

    await link(page, maker, 'Account without locks');
    if (maker === 'Schlage') await answerAlert(page, 'No Integrations Found');
    else await page.getByRole('radio').first().or(page.getByText('No August Locks')).last().click();
    await expect(submit(page)).toBeDisabled();
  });
}

test('the cards show while the cloud hangs, and offer no link that is not known', async ({ page, cloud }) => {
  // Turns true once the hanging request is given up. It must still be false when the headings are
  // there, which proves that they did not wait for that request to end.
  let isGivenUp = false;
  page.on('requestfailed', (request) => (isGivenUp ||= request.url().includes('augustIntegrations')));
  await cloud.fail({ path: '/api/Residences/1/augustIntegrations', status: 'hang' });
  await cloud.fail({ path: '/api/Residences/1/schlageIntegrations', status: 500 });
  await start(page);
  const names = ['Amazon Alexa', 'Google Assistant', 'Apple HomeKit®', 'IFTTT', 'August', 'Schlage'];
  await expect(page.locator('app-connections h2')).toHaveText(names);
  expect(isGivenUp).toBe(false);
  await expect(card(page, 'Schlage')).toContainText('Try Again');
  for (const maker of ['August', 'Schlage']) await expect(links(page, maker)).toHaveText(['Support']);
  await tapLink(page, 'Schlage', 'Try Again');
  await expect(links(page, 'Schlage')).toHaveText(['Support', 'Integrate']);
});

test('Schlage is offered only to those who may use it', async ({ page, cloud }) => {
  // Set before the app starts. Of the six cards named in the test above, five remain.
  await cloud.change('HcsApp', 'PARTNER_SCHLAGE', { releaseRestriction: 'ALPHA' });
  await start(page);
  await expect(page.locator('app-connections h2')).toHaveCount(5);
});

test('a lock service and the cloud refuse what they were not meant to get', async ({ page, cloud }) => {
  const { id: token, userId } = await storeSignIn(page);
  // Builds a valid request and lets each case replace one part, since the spread comes last and
  // wins.
  const authorize = (changes: object) => {
    const params = {
      client_id: '00000000-0000-4000-8000-000000000000',
      redirect_uri: `${cloud.address}/api/AugustIntegrations/redirect`,
      state: `${userId}:${token}:1`,
      account: 'Account with one lock',
      ...changes,
    };
    return page.request.get('/outside/august/authorization', { params });
  };
  // The cases are another client, a foreign return address, the parts of the state swapped, a user
  // who doesn't own the token, and an unknown last part.
  for (const changes of [
    { client_id: 'another' },
    { redirect_uri: `${cloud.address}/outside/google/foreign` },
    { state: `${token}:${userId}:1` },
    { state: `${userId + 1}:${token}:1` },
    { state: `${userId}:${token}:999` },
  ]) {
    expect((await authorize(changes)).status(), JSON.stringify(changes)).toBe(400);
  }
  const withoutCode = await page.request.get(`/api/AugustIntegrations/redirect?state=${userId}:${token}:1`);
  expect(withoutCode.status()).toBe(400);
  expect(await cloud.records('AugustIntegration')).toEqual([]);
  // The unchanged request succeeds, so the refusals above came from the changes and not from a
  // mistake in the common parameters. It runs last because the check before it needs an empty
  // table.
  expect((await authorize({})).status()).toBe(200);
});
