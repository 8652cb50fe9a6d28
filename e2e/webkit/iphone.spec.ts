/*
 * Drives the phone build in WebKit as a simulated iPhone against the test's cloud. Each test gets
 * a browser of its own, whose storage is prepared before the test loads the app and which is
 * stopped afterwards. One test taps a lamp here and watches it in a second browser; the other
 * walks through buttons and compares what has been opened before and after each tap.
 */
import { expect, skipWelcome, storeSignIn, test } from '../support/app.ts';
import { WebKit } from './driver.ts';

test.use({ build: 'local-phone' });

let iphone: WebKit;

test.beforeEach(async ({ cloud }) => {
  iphone = await WebKit.start();
  // Storage belongs to an origin, so a page of the cloud's address has to be open before the
  // script can write to it.
  await iphone.open(`${cloud.address}/apiversion`);
  // As if the person had seen the welcome and the tour, and rated the app.
  await iphone.run(`
    sessionStorage.setItem('simulatedPhone', 'ios');
    for (const key of ['introductoryFeaturesCarouselCompleted', 'landingTabsTourCompleted', '$APP_RATE_ALREADY_PROMPTED$'])
      localStorage.setItem('CapacitorStorage.' + key, 'true');`);
});

test.afterEach(() => iphone?.stop());

test('a lamp that is switched on an iPhone follows in another browser', async ({ page, cloud }) => {
  await skipWelcome(page);
  await storeSignIn(page);
  await page.goto('/');
  const lamp = page.locator('app-iot-device-card', { hasText: 'Floor Lamp' }).locator('[aria-pressed]');
  await expect(lamp).toHaveAttribute('aria-pressed', 'true');

  await iphone.signIn(cloud.address);
  await iphone.tap('Floor Lamp On');

  await expect(lamp).toHaveAttribute('aria-pressed', 'false');
});

test('every button that leaves the app opens something, though the web view refuses windows without a tap', async ({
  cloud,
}) => {
  const controller = (await cloud.records('IotSwitch')).find(({ model }) => model.startsWith('QBC'));
  const buttons: [path: string, name: string, section?: string][] = [
    ['/login', 'Become a My Harlund Pro'],
    ['/homekit/onboarding/compatibility-info', 'Is my device HomeKit® compatible?'],
    ['/homekit/onboarding/usage-mode-homekit-only', "No, go to Apple's Home app"],
    ['/support/dashboard', 'Help Desk'],
    ['/connections', 'Support', 'IFTTT'],
    ['/connections', 'Integrate', 'Google Assistant'],
    ['/connections', 'Integrate', 'August'],
    ['/connections', 'Integrate', 'Schlage'],
  ];
  await iphone.signIn(cloud.address);
  // A script alone gets no window here, so one that is counted later was opened by a tap.
  expect(await iphone.run('return window.open("/apiversion")'), 'a window without a tap').toBeNull();
  const countOpened = async () =>
    (await iphone.windows()).length + (await iphone.run<number>('return window.simulatedPhone.openedUrls.length'));
  // Moves inside the running app. `pushState` fires no `popstate` of its own, so the event is sent
  // by hand; a reload would lose what `window.simulatedPhone` has recorded.
  const goTo = (path: string) =>
    iphone.run(
      `history.pushState({}, '', arguments[0]);
       dispatchEvent(new PopStateEvent('popstate', { state: {} }));`,
      path,
    );
  // The count adds up over the buttons, so it is read anew before each tap.
  const expectToOpen = async (name: string, section?: string) => {
    const before = await countOpened();
    await iphone.tap(name, section);
    await expect.poll(countOpened, { message: `${section ?? ''} ${name}` }).toBeGreaterThan(before);
  };
  for (const [path, name, section] of buttons) {
    await goTo(path);
    await expectToOpen(name, section);
  }

  await goTo(`/four-button-controller/engraving-wizard/edit-button-names/${controller.id}`);
  await iphone.tap('Button 1');
  await iphone.type('app-edit-button-name-modal input', 'Hall');
  await iphone.tap('Save');
  await iphone.tap('Continue');
  await expectToOpen('Continue to Checkout');
});
