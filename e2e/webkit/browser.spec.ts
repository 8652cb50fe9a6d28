/*
 * Opens the landing page, signs in and opens the add-devices step in a real WebKit, and fails if
 * anything covers one of these pages.
 */
import { test } from '../support/app.ts';
import { WebKit } from './driver.ts';

test('nothing lies over the pages of the web app', async ({ cloud }) => {
  const browser = await WebKit.start();
  try {
    await browser.open(cloud.address);
    await browser.expectUncovered('app-landing-page');
    await browser.signIn(cloud.address);
    await browser.open(`${cloud.address}/schedule-wizard/add-devices`);
    await browser.expectUncovered('app-add-devices');
  } finally {
    browser.stop();
  }
});
