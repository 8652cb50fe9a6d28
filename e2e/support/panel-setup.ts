import { expect, Locator } from '@playwright/test';
import { expectAccessible } from './accessibility.ts';
import { test as base } from './app.ts';
import { choose } from './dialogs.ts';
import { wifiPasswords, Wizard } from './enrollment.ts';
import { passTime } from './hardware.ts';
import { expectAtRest, shown } from './pages.ts';

/** Walks the set-up of a panel and the wizards for its breakers. A step is the end of its address. */
export class PanelSetup extends Wizard {
  /** Checks the accessibility of every step that is shown from now on, once. */
  checkedSteps?: Set<string>;

  get shown(): Locator {
    return shown(this.page);
  }

  get modal(): Locator {
    return this.page.locator('app-load-center-breaker-setup-modal');
  }

  /** Runs the clock until the page on screen holds the text. */
  until(text: string): Promise<void> {
    return this.waitFor(this.shown.getByText(text).first());
  }

  override async at(step: string): Promise<Locator> {
    await expect(this.page).toHaveURL(new RegExp(`/${step}(/HDATA[^/]*|/0{5}[^/]*|/MOCK[^/]*)?$`));
    await expectAtRest(this.page);
    await expect(this.page.locator('ion-loading')).toHaveCount(0);
    if (this.checkedSteps?.has(step) === false) {
      this.checkedSteps.add(step);
      await expectAccessible(this.page, step);
    }
    return this.shown;
  }

  async startNewPanel(): Promise<void> {
    await this.openList();
    await this.page
      .locator('app-enrollment-device-type-selection')
      .getByRole('heading', { name: /Load Center$/ })
      .click();
  }

  async tapCard(step: string, text: string): Promise<void> {
    await expect(this.modal).toHaveCount(0);
    await (await this.at(step)).getByRole('button', { name: text }).click();
  }

  select(label: string, option: string | RegExp, within = this.shown): Promise<void> {
    return choose(within.locator('ion-select', { hasText: label }), option);
  }

  /** From the devices tab until the phone is on the hub's access point. */
  async connectToNewHub(id: string): Promise<void> {
    await this.startNewPanel();
    await this.tap('preflight-setup', 'Continue');
    await this.joinAccessPoint(id);
  }

  /** A hub's search: its first ping shows as progress, and the rest of its two minutes is jumped. */
  async scanOnHub(button = 'Scan for Devices'): Promise<void> {
    await this.tap('breaker-discovery', button);
    await this.waitFor(this.shown.getByText(/^[1-9]\d*%$/));
    await this.page.clock.fastForward(125_000);
    await this.until('Smart Devices Found');
  }

  async scanThroughCloud(button: string, result: string): Promise<void> {
    await this.tap('breaker-discovery', button);
    await expect(this.shown.getByText(/^[1-9]\d*%$/)).toBeVisible();
    await this.page.clock.fastForward(130_000);
    await this.until(result);
  }

  /** Fills in the form of the step; what is not given stays as it is offered. */
  async setUpBreaker(index: number, { name = '', position = '', button = 'Next' } = {}): Promise<void> {
    const step = await this.at(`breaker-setup/${index}`);
    if (position) await this.select('Panel Position', new RegExp(`^${position}( - |$)`));
    if (name) await step.getByLabel('Circuit Name').fill(name);
    await this.tap(`breaker-setup/${index}`, button);
  }

  /** From the choice of connection to the start of the join. */
  async joinWifi(ssid = 'Maple Street', password = wifiPasswords[ssid]): Promise<void> {
    await this.tapCard('wifi-ethernet-fork', 'Connect with Wi-Fi');
    const box = (await this.at('select-wifi-network')).getByRole('checkbox', { name: ssid });
    if (!(await box.isChecked())) await box.click();
    await this.tap('select-wifi-network', 'Next');
    if (ssid === 'Lake Cabin') await this.tap('weak-wifi-signal-detected', 'Dismiss & Continue with Wi-Fi Setup');
    await (await this.at('enter-wifi-password')).getByLabel('Password', { exact: true }).fill(password);
    await this.tap('enter-wifi-password', 'Next');
  }

  async joinEthernet(): Promise<void> {
    await this.tapCard('wifi-ethernet-fork', 'Connect with Ethernet');
    await this.tap('ethernet-instructions', 'Yes, Continue');
  }

  async pickHub(name: string): Promise<void> {
    await this.tap('preflight-ble-check', "I've Power Cycled My Harlund Load Center");
    await this.pick('select-direct-connection', name);
  }

  override async finish(): Promise<void> {
    await this.until('Setup Complete!');
    await this.tap('setup-complete', 'Finish');
    await this.atHome();
  }

  passTime(ms: number): Promise<void> {
    return passTime(this.page, ms);
  }
}

export const test = base.extend<{ setup: PanelSetup }>({
  actionTimeout: 20_000,
  setup: ({ page }, use) => use(new PanelSetup(page)),
});
