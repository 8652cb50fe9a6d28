import { expect, type Page } from '@playwright/test';
import type { CloudControls } from './cloud-controls.ts';
import { chooseInSheet } from './dialogs.ts';
import { arriveAt } from './pages.ts';

/** In a wide window, whose menu names the present home. */
export async function chooseHomeInMenu(page: Page, former: string, name: string): Promise<void> {
  await page.getByRole('navigation', { name: 'Menu' }).getByRole('button', { name: former }).click();
  await chooseInSheet(page, name);
}

/** Ends on the schedules of the demo's first home, with the devices of the other one still in the app's memory. */
export async function visitOtherHome(page: Page, cloud: CloudControls): Promise<void> {
  const size = page.viewportSize()!;
  await page.setViewportSize({ width: 1280, height: 800 }); // the menu stands open there
  const menu = page.locator('ion-menu');
  const chooseHome = async (name: string) => {
    await menu.locator('.residence-name button').click();
    const list = page.locator('ion-modal, ion-action-sheet');
    await list.getByText(name, { exact: true }).click();
    await expect(list).toHaveCount(0);
  };
  const { residenceId } = await cloud.named('IotSwitch', 'Deck Lights');
  await chooseHome((await cloud.records('Residence')).find(({ id }) => id === residenceId).name);
  await expect(page.locator('app-iot-device-card', { hasText: 'Deck Lights' })).toBeVisible();
  await menu.getByRole('link', { name: 'Schedules' }).click();
  await arriveAt(page, '**/landing-tabs/schedules');
  await chooseHome('Maple Street');
  await page.setViewportSize(size);
}
