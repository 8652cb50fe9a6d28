import type { Locator, Page } from '@playwright/test';
import { expect, skipWelcome, test as base } from './app.ts';
import { answerAlert, chooseInAlert } from './dialogs.ts';
import type { HardwareControls } from './hardware.ts';
import { expectAtRest, navigate } from './pages.ts';

/** Journeys on a played iPhone on which nobody is signed in. */
export const test = base.extend<{ withoutCloud: void }>({
  phone: 'ios',
  withoutCloud: [
    async ({ page, cloud }, use) => {
      await skipWelcome(page);
      await use();
      const paths = (await cloud.requests()).map(({ path }) => path);
      expect(
        paths.filter((path) => /^\/api\/(?!HcsApps)/.test(path)),
        'requests but for features and firmware',
      ).toEqual([]);
    },
    { auto: true },
  ],
});

/** The ids of the seeded accessories. */
export const ids = {
  diningRoom: 'home-0-accessory-0',
  bedroom: 'home-0-accessory-1',
  porchLight: 'home-0-accessory-2',
  hallway: 'home-0-accessory-5',
  pantry: 'home-0-accessory-8',
  lamp: 'home-1-accessory-9',
  fan: 'home-1-accessory-10',
  shed: 'home-1-accessory-11',
  lock: 'home-1-accessory-12',
  upstairs: 'home-2-accessory-5',
  downstairs: 'home-2-accessory-6',
  stairs: 'home-2-accessory-7',
};

export const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true });
export const card = (page: Page, name: string) => page.locator('app-iot-device-card', { hasText: name });
/** Pages that were left stay in the document, so the one on screen is meant. */
export const screen = (page: Page, name: string) =>
  page.locator(`app-homekit-${name}:not(.ion-page-hidden):not(.ion-page-invisible)`).last();

/** As if the person had chosen this home the last time. */
export const preferHome = (page: Page, id: string) =>
  page.addInitScript((id) => void (localStorage['CapacitorStorage.homekit$preferredHomeId'] ??= id), id);

export async function expectDevicesTab(page: Page): Promise<void> {
  await expect(page).toHaveURL(/\/homekit\/landing\/devices$/);
  await expect(page.locator('app-iot-device-card').first()).toBeVisible();
  await expectAtRest(page);
  await expect(page.locator('ion-loading')).toHaveCount(0);
}

/** Starts the app anew. A phone's begins at the login page whatever its address, which is therefore given afterwards. */
export async function startAt(page: Page, path: string): Promise<void> {
  await page.goto(path);
  if (!(await page.evaluate(() => 'phoneBridge' in window))) return;
  await expect(page).toHaveURL(/\/login$/);
  await button(page, 'Use with HomeKit® Only').click({ trial: true });
  await navigate(page, path);
}

export async function openDevicesTab(page: Page): Promise<void> {
  await startAt(page, '/homekit/landing');
  await expectDevicesTab(page);
}

export async function openSettings(page: Page, name: string): Promise<Locator> {
  await button(page, `${name}, details`).click();
  const settings = screen(page, 'device-settings');
  await expect(settings.getByRole('textbox')).toHaveValue(name);
  return settings;
}

export async function chooseHome(page: Page, name: string): Promise<void> {
  await page.locator('app-homekit-landing-devices ion-select').click();
  await chooseInAlert(page, name);
  await expectDevicesTab(page);
}

export async function dismissError(page: Page): Promise<void> {
  await answerAlert(page, 'Error');
  await expect(page.locator('ion-alert')).toHaveCount(0);
}

/** What was written to an accessory, as [what, value], oldest first. */
export const writesTo = async (hardware: HardwareControls, id: string) =>
  (await hardware.received(id)).filter(({ method }) => method === 'PUT').map(({ url, body }) => [url, body]);

/** Taps a card, and waits until its device has followed. */
export async function expectCardToSwitch(
  page: Page,
  hardware: HardwareControls,
  name: string,
  id: string,
): Promise<void> {
  const before = (await hardware.device(id))['powerState'];
  await card(page, name).getByRole('button', { pressed: !!before }).filter({ hasText: name }).click();
  await expect.poll(async () => (await hardware.device(id))['powerState']).toBe(1 - before);
}
