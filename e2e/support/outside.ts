import { expect, Page } from '@playwright/test';
import { phoneLog } from './phone-files.ts';

/** The tab that opens upon the action. */
export async function tabOpenedBy(page: Page, action: () => Promise<unknown>): Promise<Page> {
  const [tab] = await Promise.all([page.context().waitForEvent('page'), action()]);
  return tab;
}

/** Hands the running app a link, as another app would. */
export async function handLink(app: Page, link: string): Promise<void> {
  const tab = await app.context().newPage();
  await tab.goto(`/outside/phone?${new URLSearchParams({ link })}`);
  await expect(tab.getByRole('status')).toContainText('The app has the link');
  await tab.close();
}

/** The token of whoever has signed in on the phone. */
export async function storedToken(app: Page): Promise<string> {
  const token = await app.evaluate(() => localStorage.getItem('CapacitorStorage.$HarlundCloud$id'));
  expect(token).toBeTruthy();
  return token!;
}

/** Once the phone's log file has come as far as `lastLine`, it holds none of the secrets. Every test checks the console. */
export async function expectLogFileWithout(app: Page, secrets: string[], lastLine: string): Promise<void> {
  await expect.poll(() => phoneLog(app)).toContain(lastLine);
  const log = await phoneLog(app);
  expect(
    secrets.flatMap((secret) => [secret, encodeURIComponent(secret)]).filter((form) => log.includes(form)),
  ).toEqual([]);
}
