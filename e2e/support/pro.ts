/*
 * Prepares and drives journeys of pro users. The extended `test` seeds the cloud, `startAs` opens
 * the app as a named person, and further helpers work the page on top. `callAs` and `accept`
 * bypass the page and call the cloud from Node, while `sent` and `lastLink` read what the cloud
 * has recorded.
 */
import { Page } from '@playwright/test';
import { demo, skipWelcome, storeSignIn } from './app.ts';
import type { CloudControls } from './cloud-controls.ts';
import { test as base } from './enrollment.ts';

export const account = (name: string) => ({ email: `${name}@harlund.test`, password: demo.password });
export const organizationPath = '/api/ResidentialOrganizations/1';

/**
 * Automatic, so the seed is in place even for a test that doesn't name this fixture.
 */
export const test = base.extend<{ proSeed: void }>({
  proSeed: [async ({ cloud }, use) => use(await cloud.reset('pro')), { auto: true }],
});

/**
 * The sign-in is stored before `goto`, so the first load starts with it.
 */
export async function startAs(page: Page, name: string, address = '/pro-user/dashboard'): Promise<void> {
  await skipWelcome(page);
  await storeSignIn(page, account(name));
  await page.goto(address);
}

/** Of the page on top; those below it are hidden. */
export const button = (page: Page, name: string | RegExp) =>
  page.locator('ion-router-outlet').first().getByRole('button', { name, exact: true }).last();

export const jobs = (page: Page, list: 'open' | 'pending') => page.locator(`app-dashboard .${list} ion-item`);

export async function chooseFromMenu(page: Page, entry: string): Promise<void> {
  await button(page, 'Menu').click();
  await page.locator('ion-menu').getByText(entry, { exact: true }).click();
}

/**
 * Compares the end of the path: 'accept' finds a write to `/api/Invitations/7/accept`.
 */
export const sent = async (cloud: CloudControls, operation: string) =>
  (await cloud.writes()).filter(({ path }) => path.endsWith(`/${operation}`));

/** Calls the cloud as another device of this person would. */
export async function callAs(cloud: CloudControls, name: string, path: string, method = 'POST'): Promise<number> {
  const headers = { 'content-type': 'application/json' };
  // Each call signs in anew and uses its own token, leaving the page's sign-in alone.
  const login = await fetch(`${cloud.address}/api/Person/login`, {
    method: 'POST',
    headers,
    body: JSON.stringify(account(name)),
  });
  // Sends no body. A refusal is returned as its status and doesn't throw, so a test can expect it.
  const reply = await fetch(cloud.address + path, { method, headers: { authorization: (await login.json()).id } });
  return reply.status;
}

/** Does what a mail's link does. Whether the invitation could be accepted. */
export async function accept(cloud: CloudControls, link: string): Promise<boolean> {
  const { invitationId, accessTokenId } = Object.fromEntries(new URL(link).searchParams);
  // The link's own token authorizes the request, so nobody needs to be signed in.
  const address = `${cloud.address}/api/Invitations/${invitationId}/accept?access_token=${accessTokenId}`;
  return (await fetch(address, { method: 'POST' })).ok;
}

/**
 * Throws while there is no mail, so wait for its arrival first.
 */
export const lastLink = async (cloud: CloudControls) => (await cloud.mails()).at(-1)!.links[0];
