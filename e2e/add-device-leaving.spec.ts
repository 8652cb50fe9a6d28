/*
 * Crosses a table of hardware states with a table of ways out of the device set-up, making one
 * test of each pair, and checks that scan, enforced Wi-Fi and device link are all given up. An
 * entry of `places` drives wizard and simulated hardware into a state, then an entry of `exits`
 * leaves from there and may use the place's list of steps. Two more tests start from the open
 * link: one refuses to leave and then follows a link to the sign-in, the other loses its sign-in
 * midway.
 */
import { demo, expect } from './support/app.ts';
import { doubleTap } from './support/double-tap.ts';
import { test, Wizard } from './support/enrollment.ts';
import { boxed, HardwareControls, passTime } from './support/hardware.ts';
import { arriveAt } from './support/pages.ts';

test.use({ build: 'local-phone' });
test.beforeEach(({ wizard }) => wizard.openHome());

interface Place {
  /** The step on screen, then those before it. */
  steps: string[];
  /**
   * Must not resolve before the hardware has reached the state: the checks after an exit look for
   * false flags, which would also hold if nothing had been started.
   */
  reach(wizard: Wizard, hardware: HardwareControls): Promise<void>;
}

const places: Record<string, Place> = {
  'during a scan': {
    steps: ['select-wifi-device'],
    async reach(wizard, hardware) {
      await wizard.start('Dimmer', 'QDM02');
      // Polled because this place has no later step to wait for; the scan itself is the sign of
      // arrival.
      await expect.poll(() => hardware.phone()).toMatchObject({ isScanning: true });
    },
  },
  'with a link open': {
    steps: ['select-wifi-network', 'select-wifi-device'],
    async reach(wizard, hardware) {
      await wizard.start('Dimmer', 'QDM02');
      await wizard.connect('1A01');
      await wizard.at('select-wifi-network');
      expect(await hardware.device(boxed.dimmer)).toMatchObject({ isLinked: true });
    },
  },
  'on an access point': {
    steps: ['select-wifi-network', 'open-wifi-settings'],
    async reach(wizard, hardware) {
      await wizard.start('Dimmer', 'QDM01');
      await wizard.joinAccessPoint('Harlund Device 1E01');
      await wizard.at('select-wifi-network');
      expect(await hardware.phone()).toMatchObject({ isWifiEnforced: true });
    },
  },
};

/**
 * The callback runs in the browser and can't see this scope, so `path` is handed over as an
 * argument. The URL takes the page's own origin, giving for instance
 * `<origin>/registration-successful`.
 */
const openLink = ({ page }: Wizard, path: string) =>
  page.evaluate((path) => window.phoneBridge!.emit('App', 'appUrlOpen', { url: `${location.origin}/${path}` }), path);

const exits: Record<string, (wizard: Wizard, place: Place) => Promise<void>> = {
  'the close button': (wizard, { steps }) => wizard.leave(steps[0]),

  async 'going back'(wizard, { steps }) {
    const { page } = wizard;
    // Order matters, as each Back uncovers the step before. From 'with a link open' the taps fall
    // on select-wifi-network, select-wifi-device and preflight-check; the two lists after that are
    // no wizard steps and are located on the page.
    for (const step of [...steps, 'preflight-check']) await wizard.tap(step, 'Back');
    const generations = page.locator('app-enrollment-device-generation-selection');
    await expect(generations).toContainText('Dimmer : 2nd Generation');
    await generations.getByRole('button', { name: 'Back' }).click();
    await page.locator('app-enrollment-device-type-selection').getByRole('button', { name: 'Close' }).click();
  },

  'a link': (wizard) => openLink(wizard, 'registration-successful'),
};

for (const [where, place] of Object.entries(places)) {
  for (const [way, exit] of Object.entries(exits)) {
    test(`leaving by ${way} ${where} lets go of everything`, async ({ wizard, cloud, hardware }) => {
      await place.reach(wizard, hardware);
      await exit(wizard, place);
      await wizard.atHome();
      // Both flags are checked for each place, whichever of them it had set. Polling allows the
      // hardware to be released after the home page shows.
      await expect.poll(() => hardware.phone()).toMatchObject({ isScanning: false, isWifiEnforced: false });
      await expect.poll(() => hardware.device(boxed.dimmer)).toMatchObject({ isLinked: false });
      // One of the places has put the phone on a device's access point, so it gets a named network
      // before live changes are expected.
      await hardware.changePhone({ ssid: 'Maple Street' });
      await wizard.expectLiveChanges(cloud);
    });
  }
}

test('"Cancel" keeps the set-up as it is, and a link to the sign-in ends it', async ({ page, wizard, hardware }) => {
  await places['with a link open'].reach(wizard, hardware);
  await doubleTap(wizard.step('select-wifi-network').getByRole('button', { name: 'Close' }));
  await wizard.answer('Cancel Setup?', 'Cancel');
  // Picking a network shows that the step still responds after 'Cancel', and that the double tap
  // on Close left no second dialog in the way.
  await wizard.pick('select-wifi-network', 'Maple Street');
  await wizard.at('enter-wifi-password');
  expect(await hardware.device(boxed.dimmer)).toMatchObject({ isLinked: true });
  await openLink(wizard, 'after_password_reset');
  await arriveAt(page, '**/login');
  await expect.poll(() => hardware.device(boxed.dimmer)).toMatchObject({ isLinked: false });
});

test.describe('a sign-in that ends during the set-up', () => {
  test.use({ expectedErrors: /Failed to load resource.*(401|404)/ });

  test('closes the link, and no further step opens', async ({ page, wizard, cloud, hardware }) => {
    await places['with a link open'].reach(wizard, hardware);
    await wizard.giveNetwork();
    await wizard.skipIcon();
    await wizard.at('enter-device-name');
    // Confirms the link has lasted this far, so that the false polled for below is a real change.
    expect(await hardware.device(boxed.dimmer)).toMatchObject({ isLinked: true });
    // Revoked while the name step is open, so the loss is first met when the name is given.
    await cloud.revokeTokens(demo.email);
    await wizard.name('Pantry');
    await expect.poll(() => hardware.device(boxed.dimmer)).toMatchObject({ isLinked: false });
    // The checks below would pass too early on a page about to change; the two seconds give a late
    // step or spinner time to appear.
    await passTime(page, 2000);
    await expect(page).toHaveURL(/\/login$/);
    await expect(page.locator('ion-loading')).toHaveCount(0);
  });
});
