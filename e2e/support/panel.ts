/*
 * Finds controls on the page on top and brings the cloud and the app into the state that a panel
 * journey starts from. `openPanelPage` looks up the panel and goes through `openInCabin`, which
 * prepares sign-in and home before the app loads. The remaining helpers change the cloud's
 * records, watch its sockets and writes, or break the connection.
 */
import { Locator, Page } from '@playwright/test';
import { expect, skipWelcome, storeSignIn } from './app.ts';
import { CloudControls } from './cloud-controls.ts';
import { shown } from './pages.ts';

/**
 * `exact` counts for text alone; a regular expression matches as it is written.
 */
export const button = (page: Page, name: string | RegExp) => shown(page).getByRole('button', { name, exact: true });
export const field = (page: Page, label: string) => shown(page).getByRole('textbox', { name: label, exact: true });
export const toggle = (page: Page, name: string) => shown(page).getByRole('switch', { name });
/**
 * The label is sought inside each select, although its locator is built from the page.
 */
export const choice = (within: Locator, label: string) =>
  within.locator('ion-select').filter({ has: within.page().getByText(label, { exact: true }) });
export const cell = (page: Page, name: string | RegExp) =>
  shown(page).locator('app-load-center-breaker-grid-cell', { hasText: name });
export const openTab = (page: Page, name: string) =>
  shown(page).locator('ion-segment-button', { hasText: name }).click();

/** Opens an address of the app, signed in and with "Lake Cabin" as the chosen home. */
export async function openInCabin(page: Page, cloud: CloudControls, address: string): Promise<void> {
  const [{ userId }, { id }] = await Promise.all([storeSignIn(page), cloud.named('Residence', 'Lake Cabin')]);
  const name = 'residencePreferences$lastSelectedResidenceId';
  // Written before `goto`, so that the app's first load already finds the chosen home.
  await cloud.change('Preference', 900, { personId: userId, appId: 'VANTRA_SMART', name, value: String(id) });
  await skipWelcome(page);
  await page.goto(address);
}

/** Opens a page of a panel, and gives the panel's id. */
export async function openPanelPage(
  page: Page,
  cloud: CloudControls,
  kind: string,
  name = 'Cabin Panel',
): Promise<string> {
  const { id } = await cloud.named('ResidentialBreakerPanel', name);
  await openInCabin(page, cloud, `/load-center/${kind}/${id}`);
  return id;
}

/**
 * The number must match exactly: one connection too many keeps this waiting too.
 */
export const waitUntilLive = (cloud: CloudControls, connections = 1) =>
  expect
    .poll(async () => (await cloud.sockets()).filter((each: object) => JSON.stringify(each).includes('Panel/')))
    .toHaveLength(connections);

export async function changeBreaker(cloud: CloudControls, name: string, changes: object): Promise<string> {
  const { id } = await cloud.named('ResidentialBreaker', name);
  await cloud.change('ResidentialBreaker', id, changes);
  return id;
}

/** The cloud carries out the next write to the address. Then the line is gone for 1.2 s, and the reply with it. */
export async function loseReply(page: Page, address: string): Promise<void> {
  // Infinity means that no reply has been lost yet; afterwards this is the time at which the line
  // returns.
  let backAt = Infinity;
  await page.route(address, async (route) => {
    // Reads pass, and so does each write after the lost one, which makes the loss happen once.
    if (backAt < Infinity || route.request().method() === 'GET') return route.fallback();
    // The request really reaches the cloud here; the page sees only the abort.
    await route.fetch();
    backAt = Date.now() + 1200;
    return route.abort();
  });
  // Playwright asks the route added last first, so this one sees API requests before the route
  // above. Without the check for Infinity it would abort them from the start. With a reply lost at
  // 5000, `backAt` is 6200: a request at 6100 fails, one at 6200 goes on.
  await page.route('**/api/**', (route) =>
    backAt < Infinity && Date.now() < backAt ? route.abort() : route.fallback(),
  );
}

/** The writes to panels and breakers since the last `forget`. */
export const panelWrites = async (cloud: CloudControls) =>
  (await cloud.writes())
    .filter(({ path }) => path.includes('/ResidentialBreaker'))
    .map(({ method, path, body }) => [`${method} ${path.split('/').slice(3).join('/')}`, body]);

/**
 * Writes to the same mapping on each call, so the role named last counts.
 */
export async function grantRole(cloud: CloudControls, name: string): Promise<void> {
  await cloud.change('HcsRoleMapping', 1, { personId: 1, hcsRoleId: (await cloud.named('HcsRole', name)).id });
}
