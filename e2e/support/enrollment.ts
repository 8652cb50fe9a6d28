import { expect, Locator, Page } from '@playwright/test';
import { device, openHome } from '../both-builds.ts';
import { test as base } from './app.ts';
import type { CloudControls } from './cloud-controls.ts';
import { answerAlert, chooseInSheet } from './dialogs.ts';
import { chooseWifi, passTime } from './hardware.ts';
import { arriveAt, navigate } from './pages.ts';
import { tap } from './wizard.ts';

export const wifiPasswords: Record<string, string> = { 'Maple Street': 'maple-syrup-12', 'Lake Cabin': 'loon-call-34' };

/** Longer than any chain of the wizard's waits. */
const longestWaitMs = 120_000;

/** Walks the wizard of switches, bridges and meters as a person does, without sitting out its waits. */
export class Wizard {
  constructor(readonly page: Page) {}

  /** The devices tab, signed in and with a clock that can be run forward. */
  async openHome(): Promise<void> {
    await this.page.clock.install();
    await openHome(this.page);
  }

  /** In the running app, which keeps its state: a new start on a phone always leads home. */
  navigate(address: string): Promise<void> {
    return navigate(this.page, address);
  }

  step(name: string): Locator {
    return this.page.locator(`app-vantra-smart-enrollment-${name}`).last();
  }

  /** The step, once it is the page on screen. */
  async at(name: string): Promise<Locator> {
    await expect(this.page).toHaveURL(new RegExp(`/vantra-smart/${name}([/?].*)?$`));
    await expect(this.step(name)).not.toHaveClass(/ion-page-(hidden|invisible)/);
    await expect(this.page.locator('ion-loading')).toHaveCount(0);
    return this.step(name);
  }

  async tap(step: string, button: string): Promise<void> {
    await tap(await this.at(step), button);
  }

  /** Runs the clock until this shows. */
  async waitFor(shown: Locator): Promise<void> {
    await passTime(this.page, longestWaitMs, shown);
    await expect(shown).toBeVisible();
  }

  async reach(step: string): Promise<Locator> {
    await this.waitFor(this.step(step));
    return this.at(step);
  }

  answer(text: string, button: string | RegExp): Promise<void> {
    return answerAlert(this.page, text, button);
  }

  /** From the devices tab to the list of kinds. */
  async openList(): Promise<void> {
    const { page } = this;
    await page.locator('app-landing-tab-devices').getByRole('button', { name: 'Add to this home' }).click();
    await chooseInSheet(page, 'Add Device');
    await expect(page.locator('app-enrollment-device-type-selection')).toBeVisible();
  }

  /** From the list of kinds to the first step. A kind with generations needs one of its catalog numbers. */
  async choose(kind: string, model?: string): Promise<void> {
    const { page } = this;
    await page
      .locator('app-enrollment-device-type-selection')
      .getByRole('heading', { name: kind, exact: true })
      .click();
    if (model) await page.locator('app-enrollment-device-generation-selection').getByText(model).click();
    await this.at('preflight-check');
  }

  /** From the devices tab past the first step. */
  async start(kind: string, model?: string): Promise<void> {
    await this.openList();
    await this.choose(kind, model);
    await this.letsGo();
  }

  letsGo(): Promise<void> {
    return this.tap('preflight-check', "Yes, let's go!");
  }

  /** Ticks the row that holds the text, and goes on. */
  async pick(step: string, row: string): Promise<void> {
    const box = (await this.at(step)).getByRole('checkbox', { name: row });
    await this.waitFor(box);
    await box.click();
    await this.tap(step, 'Next');
  }

  connect(name: string): Promise<void> {
    return this.pick('select-wifi-device', name);
  }

  async joinAccessPoint(name: string): Promise<void> {
    await this.tap('open-wifi-settings', 'Go to my Wi-Fi settings');
    // An iPhone first explains the local network.
    const isIphone = await this.page.evaluate(() => /iPhone/.test(navigator.userAgent));
    if (isIphone) await this.tap('open-wifi-settings', 'Got it. Now go to my Wi-Fi Settings.');
    await chooseWifi(this.page, name);
  }

  /** From the list of networks to the join. */
  async giveNetwork(ssid = 'Maple Street', password = wifiPasswords[ssid]): Promise<void> {
    await this.pick('select-wifi-network', ssid);
    if (password) await (await this.at('enter-wifi-password')).getByLabel('Password', { exact: true }).fill(password);
    await this.tap('enter-wifi-password', 'Next');
  }

  async skipIcon(): Promise<void> {
    await this.reach('select-device-icon');
    await this.tap('select-device-icon', 'Skip this step for now');
  }

  async name(name: string): Promise<void> {
    await (await this.reach('enter-device-name')).getByRole('textbox').fill(name);
    await this.tap('enter-device-name', 'Next');
  }

  skipRoom(): Promise<void> {
    return this.tap('select-device-room', 'Skip this step for now');
  }

  async finish(): Promise<void> {
    await this.reach('setup-complete');
    await this.tap('setup-complete', 'Finish');
    await this.atHome();
  }

  /** By the close button of the step. */
  async leave(step: string): Promise<void> {
    await this.tap(step, 'Close');
    await this.answer('Cancel Setup?', 'Yes, Exit Setup');
    await this.atHome();
  }

  async atHome(): Promise<void> {
    await arriveAt(this.page, '**/landing-tabs/devices');
    await expect(device(this.page, 'Floor Lamp')).toBeVisible();
  }

  /** Shows that the devices tab hears the cloud: a change that is made once it listens reaches the card. */
  async expectLiveChanges(cloud: CloudControls, name = 'Reading Light'): Promise<void> {
    const { id, power } = await cloud.named('IotSwitch', name);
    await cloud.untilSubscribed(`IotSwitch/${id}`);
    await cloud.change('IotSwitch', id, { power: power === 'ON' ? 'OFF' : 'ON' });
    const card = device(this.page, name);
    await (power === 'ON' ? expect(card) : expect(card).not).toContainText('Off');
  }
}

export const test = base.extend<{ wizard: Wizard }>({ wizard: ({ page }, use) => use(new Wizard(page)) });
