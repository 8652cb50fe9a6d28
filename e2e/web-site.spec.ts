/*
 * Walks through the public web site as a visitor: the landing page with its two sliders, the legal
 * pages and the list of products with source code. The sliders keep slides that are out of view
 * inert, so the helpers look at the others and compare their headings or links. The landing page
 * tests ask for reduced motion to keep the slides still, while the touch test replaces the clock
 * and lets time pass by hand. Several checks sit right on either side of a width where the layout
 * changes.
 */
import { Locator, Page } from '@playwright/test';
import { expect, test } from './support/app.ts';

const masthead = (page: Page) => page.getByRole('group', { name: 'Welcome' });
const partners = (page: Page) => page.getByRole('group', { name: 'Partners' });
/** The slides that can be read and pressed. */
const shown = (slider: Locator) => slider.locator('.track > :not([inert])');
const agreement = (page: Page) =>
  page.frameLocator('app-terms iframe').getByRole('heading', { name: 'My Harlund Master Subscription Agreement' });
const policy = (page: Page) => page.getByRole('heading', { name: 'MY HARLUND PRIVACY POLICY' });

async function expectSlide(page: Page, title: string): Promise<void> {
  await expect(shown(masthead(page)).getByRole('heading')).toHaveText(title);
  // The heading can be right while the slide is still moving in, so nearly all of the slide must
  // also be in view.
  await expect(shown(masthead(page))).toBeInViewport({ ratio: 0.99 });
}

test.describe('the landing page', () => {
  // Nothing moves by itself then, however long a step takes.
  test.use({ viewport: { width: 1280, height: 800 }, contextOptions: { reducedMotion: 'reduce' } });

  test('greets a visitor, and still does after the start', async ({ page }) => {
    // Listening starts before the page opens, or the message could be missed. The checks that
    // follow then hold for the app after its start, when a redirect could have taken the visitor
    // elsewhere.
    const started = page.waitForEvent('console', (line) => line.text().includes('webappDefaultEntryPage'));
    await page.goto('/');
    await started;
    await expect(page).toHaveURL(/\/wa\/landing-page$/);
    // The inner text is what CSS makes of the labels, capitals included; the plain text content
    // would ignore such styling.
    await expect(page.locator('app-web-header nav button')).toHaveText(['PRODUCTS', 'PARTNERS', 'SUPPORT', 'LOGIN'], {
      useInnerText: true,
    });
    await expectSlide(page, 'Take Control of Your Home');
    await expect(page.getByRole('heading', { level: 2 })).toHaveText([
      'Mobile App Gives You Complete Control',
      'Vantra Smart Wi-Fi Solutions',
      'We Work Well With Others',
      'Smart Tech at the Breaker',
      'Where Can I Get It?',
    ]);
    await expect(page.locator('app-web-footer')).toHaveCount(0);
  });

  test('shows the chosen feature on a phone, and a summary where the window is narrow', async ({ page }) => {
    await page.goto('/');
    const screenshot = page.locator('.phone app-flex-image div').first();
    await expect(page.getByRole('heading', { level: 3 })).toHaveText('Schedules');
    await page.getByRole('button', { name: 'Activities' }).click();
    await expect(page.getByText('Set the whole home for dinner')).toBeVisible();
    await expect(screenshot).toHaveCSS('background-image', /landing\/activities\.png/);

    // 767 and 768 pixels are the two sides of the change: one partner and a summary below it,
    // three partners from there on.
    await page.setViewportSize({ width: 767, height: 800 });
    await expect(page.getByRole('heading', { level: 3 })).toHaveText('My Harlund');
    await expect(page.getByRole('button', { name: 'Activities' })).toHaveCount(0);
    await expect(shown(partners(page))).toHaveCount(1);
    await expect(page.getByLabel('Google Assistant').locator('app-flex-image')).toHaveCSS('height', '40px');
    await page.setViewportSize({ width: 768, height: 800 });
    await expect(shown(partners(page))).toHaveCount(3);
  });

  test('turns the partners round in both directions', async ({ page }) => {
    await page.goto('/');
    // A slider that goes round may keep its elements in another order than they appear in, so the
    // links are sorted by their horizontal position before their labels are read.
    const fromLeftToRight = () =>
      shown(partners(page))
        .getByRole('link')
        .evaluateAll((links) =>
          links.sort((a, b) => a.getBoundingClientRect().x - b.getBoundingClientRect().x).map((link) => link.ariaLabel),
        );
    await partners(page).getByRole('button', { name: 'Previous' }).click();
    await expect.poll(fromLeftToRight).toEqual(['August', 'Amazon Alexa', 'Google Assistant']);
    // Seven presses from August end on Amazon Alexa, where a single press would also lead: once
    // round the whole ring and one further. This covers the seam in the forward direction.
    await partners(page).getByRole('button', { name: 'Next' }).click({ clickCount: 7 });
    await expect.poll(fromLeftToRight).toEqual(['Amazon Alexa', 'Google Assistant', 'Samsung SmartThings']);
  });

  test("leads to the login, the legal pages and the cloud's page for installers", async ({
    page,
    context,
    baseURL,
  }) => {
    // The route belongs to the context because the page opens in a new tab, which a route set on
    // this page would not cover.
    await context.route('**/pro', (route) => route.fulfill({ body: '' }));
    await page.goto('/');
    const footer = page.locator('app-marketing-pages-footer');
    const previous = masthead(page).getByRole('button', { name: 'Previous' });
    // Going back from the first slide comes round to the last one, and the next press to the one
    // before it.
    await previous.click();
    await expectSlide(page, 'Smart Pro?');
    for (const button of [shown(masthead(page)).getByText('Learn More'), footer.getByRole('button', { name: 'Pro' })]) {
      // The wait for the tab starts together with the click, so a tab that opens at once is not
      // missed.
      const [tab] = await Promise.all([context.waitForEvent('page'), button.click()]);
      await expect(tab).toHaveURL(`${baseURL}/pro`);
      await tab.close();
    }

    await previous.click();
    await expectSlide(page, 'Control From a Laptop');
    await shown(masthead(page)).getByText('Learn More').click();
    await expect(page.locator('app-login')).toBeVisible();

    await page.goBack();
    await footer.getByRole('button', { name: 'Privacy' }).click();
    await expect(policy(page)).toBeVisible();
    // The footer belongs to the marketing pages and must be gone here; going back brings it up
    // again for the next link.
    await expect(footer).toHaveCount(0);
    await page.goBack();
    await footer.getByRole('button', { name: 'Terms' }).click();
    await expect(agreement(page)).toBeVisible();
  });

  test.describe('in French', () => {
    test.use({ locale: 'fr-CA' });

    test('links HomeKit to the French help centre', async ({ page }) => {
      await page.goto('/');
      await expect(page.getByRole('heading', { name: 'Prenez le contrôle de votre maison' })).toBeVisible();
      // The browser asks for Canadian French, yet the link must use the plain "fr" section.
      await expect(page.getByLabel('Apple HomeKit')).toHaveAttribute('href', /\/hc\/fr\//);
    });
  });
});

test.describe('the slides on a touch screen', () => {
  test.use({ hasTouch: true });

  test('move on by themselves, wait while they have the focus, and stay once they were swiped', async ({ page }) => {
    await page.clock.install();
    await page.goto('/');
    await expectSlide(page, 'Take Control of Your Home');
    // The clock can only be paused at a moment that has not passed, so the page's own time plus
    // two seconds is taken. From here timers fire only when the test runs the clock.
    await page.clock.pauseAt(await page.evaluate(() => Date.now() + 2000));
    const title = shown(masthead(page)).getByRole('heading');
    // Running the clock for 7400 ms lets the slides move on once, from the first title to "Smart
    // Home Questions?".
    const waitOneTurn = () => page.clock.runFor(7400);
    await waitOneTurn();
    await expect(title).toHaveText('Smart Home Questions?');

    await masthead(page).getByRole('button', { name: 'Next' }).focus();
    // The same time passes again, but the slide stays because a button of the slider has the
    // focus.
    await waitOneTurn();
    await expectSlide(page, 'Smart Home Questions?');
    await page.locator(':focus').blur();

    // The finger goes from 300 to 100, so 200 pixels to the left, which asks for the next slide.
    const touchAt = (clientX: number) => ({ changedTouches: [{ identifier: 0, clientX, clientY: 200 }] });
    await title.dispatchEvent('touchstart', touchAt(300));
    await title.dispatchEvent('touchend', touchAt(100));
    await waitOneTurn();
    // A whole turn has passed since the swipe. The title is one slide on, not two, so the swipe
    // counted and the slides no longer move by themselves.
    await expectSlide(page, 'Integrate and Automate');
  });
});

test('the former address of the terms shows the agreement, and nothing leads on', async ({ page, baseURL }) => {
  const started = page.waitForEvent('console', (line) => line.text().includes('webappDefaultEntryPage'));
  await page.goto('/home#/terms');
  await started;
  await expect(agreement(page)).toBeVisible();
  await expect(page.locator('app-terms iframe')).toHaveAttribute(
    'src',
    /\?url=https:\/\/[^/]+\/EULA\/MyHarlundMasterSubscriptionAgreement\.pdf&embedded=true$/,
  );
  // The old address kept its route behind the "#"; it must end up as a plain path.
  await expect(page).toHaveURL(`${baseURL}/terms`);
});

test('a tap on a product shows the offer of its source code, a second one hides it', async ({ page }) => {
  await page.setViewportSize({ width: 1025, height: 800 });
  await page.goto('/opensource');
  const card = page.getByRole('button', { name: 'Voice Dimmer QVD01' });
  const download = page.getByRole('link', { name: 'Download Source Code' });
  // The link counts as beside the card when its top edge is higher than the card's. A bounding box
  // is null for an element that is not visible, so the link has to be showing before this is
  // called.
  const isBesideCard = async () => (await download.boundingBox())!.y < (await card.boundingBox())!.y;
  await card.click();
  await expect(download).toHaveAttribute('href', /\/Licenses\/QVD01-1\.0\.0\.tar\.gz$/);
  await expect.poll(isBesideCard).toBe(true);
  // One pixel less, 1024 instead of 1025, moves the open offer below the card without another
  // click.
  await page.setViewportSize({ width: 1024, height: 800 });
  await expect.poll(isBesideCard).toBe(false);
  await card.click();
  await expect(download).toHaveCount(0);
});
