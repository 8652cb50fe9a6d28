import { Page } from '@playwright/test';
import { demo, expect, test } from './support/app.ts';

test.use({ build: 'local-phone' });

/** A file of the phone, as its stand-in in the browser keeps it. */
const readFile = (page: Page, path: string) =>
  page.evaluate(async (key) => {
    const finished = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const database = await finished(indexedDB.open('Disc'));
    const file = await finished(database.transaction('FileStorage').objectStore('FileStorage').get(key));
    database.close();
    return (file?.content ?? '') as string;
  }, path);

test('the phone app starts with the stored sign-in and logs to files, without secrets', async ({ page, baseURL }) => {
  const reply = await page.request.post(`${baseURL}/api/Person/login`, { data: demo });
  const token: { id: string; userId: number; ttl: number } = await reply.json();
  await page.addInitScript((stored) => {
    for (const [name, value] of Object.entries({ ...stored, rememberMe: true })) {
      localStorage.setItem(`CapacitorStorage.$HarlundCloud$${name}`, String(value));
    }
  }, token);

  await page.goto('/');
  await page.waitForURL('**/landing-tabs/devices');
  const log = () => readFile(page, '/CACHE/logs/debug-a.log');
  await expect.poll(log, { timeout: 15_000 }).toContain('APPLICATION START');
  const installation = await page.evaluate(() => localStorage.getItem('CapacitorStorage.MyHarlundAppInstanceUUID'));
  expect(await log()).toContain(installation);
  expect(await log()).not.toContain(token.id);
});
