/*
 * Drives the public pages: products, partners and support. Their forms send nothing to a server
 * but become a mail link, which the mail helper catches as a request and returns for comparison.
 * Submit depends on the required fields and on an answered captcha, so the form tests fill, check
 * the captcha and then submit. The last two groups load the pages without the captcha's script and
 * in French.
 */
import { Locator, Page } from '@playwright/test';
import { expect, test } from './support/app.ts';
import { tabOpenedBy } from './support/outside.ts';

test.use({ viewport: { width: 1280, height: 800 }, contextOptions: { reducedMotion: 'reduce' } });

const header = (page: Page, name: string) => page.locator('app-web-header').getByRole('button', { name });
/**
 * Restricted to the visible form, as a page that was left can stay in the DOM with a form of its
 * own.
 */
const form = (page: Page) => page.locator('app-mail-form:visible');
const captcha = (page: Page) => page.getByRole('checkbox', { name: 'not a robot' });
const submit = (page: Page) => form(page).getByRole('button', { name: 'Submit' });
const field = (page: Page, name: string) => form(page).getByRole('textbox', { name, exact: true });
/**
 * Reads the links once without waiting and gives an empty list when there are none yet, so callers
 * poll it.
 */
const targets = (links: Locator) => links.evaluateAll((all: HTMLAnchorElement[]) => all.map(({ target }) => target));
const hrefs = (links: Locator) => links.evaluateAll((all: HTMLAnchorElement[]) => all.map(({ href }) => href));

/**
 * The keys are the fields' labels. An empty text clears a field, which the partner test uses.
 */
async function fill(page: Page, typed: Record<string, string>): Promise<void> {
  for (const [name, text] of Object.entries(typed)) await field(page, name).fill(text);
}

/** The link as the browser takes it, which encodes the blanks of the subject. */
async function mail(page: Page): Promise<string> {
  // The wait starts together with the key press, so the request can't slip by in between.
  const [request] = await Promise.all([page.waitForRequest(/^mailto:/), submit(page).press('Enter')]);
  // Only the subject is decoded, as the match ends at the next ampersand: subject=My%20Harlund
  // becomes subject=My Harlund. The body keeps its encoding, so the tests can check it exactly.
  return request.url().replace(/subject=[^&]*/, decodeURI);
}

const inquiry = {
  'Full Name': 'Ann Lee',
  Company: 'Acme',
  Title: 'CTO',
  "Harlund Product You'd Like to Integrate With": 'Dimmer',
  Comment: 'Hi',
};
const request = { 'First Name': 'Ann', 'Last Name': 'Lee', Comment: 'Lights flicker & hum' };

test('slides, header and footer lead through the site; only the forms fetch the captcha', async ({ page }) => {
  // Stays empty until a page with a form opens, and ends with a single entry although such pages
  // are visited three times.
  const scripts: string[] = [];
  page.on('request', (each) => each.url().includes('/recaptcha/') && scripts.push(each.url()));
  async function expectPage(entry: string, heading: string): Promise<void> {
    await expect(page.getByRole('heading', { level: 1 })).toContainText([heading]);
    await expect(page.locator('app-web-header [aria-current]')).toHaveText(entry);
    await expect(page.locator('footer:visible')).toHaveCount(1);
    await expect(page.locator('app-web-footer')).toHaveCount(0);
  }
  await page.goto('/login');
  await header(page, 'My Harlund').click();
  // Slides that are not current are inert, so this picks the link of the one that can be used.
  await page.locator('.masthead .track > :not([inert])').getByText('Learn More').click();
  await expectPage('Products', 'Whole Home Wi-Fi');
  expect(scripts).toEqual([]);

  await header(page, 'Partners').click();
  await expectPage('Partners', 'We Work Well With Others');
  await expect(captcha(page)).toHaveCount(1);
  await page.getByRole('button', { name: 'Contact Us' }).click();
  await expectPage('Support', 'Contact Us');
  await expect(captcha(page)).toHaveCount(1);
  await header(page, 'Partners').click();
  await expectPage('Partners', 'We Work Well With Others');
  await fill(page, inquiry);
  await captcha(page).check();
  await expect(submit(page)).toBeEnabled();
  expect(scripts).toHaveLength(1);
});

test('the catalogue shows one product large and the others in pairs', async ({ page, context }) => {
  // Set on the context and not on the page, because Learn More opens a new tab that needs the
  // answer too.
  await context.route('https://harlund.example/**', (route) => route.fulfill({ body: '' }));
  await page.goto('/wa/products');
  await expect(page.locator('app-picture-band h2')).toContainText('Voice Dimmer');
  const rows = page.locator('app-products section');
  const layout = await rows.evaluateAll((all) =>
    all.map((row) => [
      row.querySelectorAll('h2').length,
      getComputedStyle(row).backgroundColor !== 'rgb(255, 255, 255)',
    ]),
  );
  // Expects four rows of two and a last row of one, with every other row tinted from the first on:
  // [2, true], [2, false], [2, true], [2, false], [1, true].
  expect(layout).toEqual([2, 2, 2, 2, 1].map((count, index) => [count, index % 2 === 0]));
  const last = (await rows.last().locator('.tile').boundingBox())!;
  // Half of the 1280 pixel window is 640, so the single last product must stay in the left half
  // instead of spreading over the row.
  expect(last.x + last.width).toBeLessThan(640);

  const pictures = await page.locator('.band app-flex-image div').evaluateAll((boxes: HTMLElement[]) =>
    Promise.all(
      boxes.map(async ({ style }) => {
        // Cuts url(" from the front and ") from the end of the style's value. Decoding rejects for
        // a picture that can't be loaded, which fails the test.
        const picture = Object.assign(new Image(), { src: style.backgroundImage.slice(5, -2) });
        await picture.decode();
        return picture.src;
      }),
    ),
  );
  // Nine products in the rows and the large one make ten. A set drops repeats, so each needs a
  // picture of its own.
  expect(new Set(pictures).size).toBe(10);

  const tab = await tabOpenedBy(page, () => rows.nth(3).getByText('Learn More').first().click());
  await expect(tab).toHaveURL(/\/products\/QPD02$/);
  await expect(page).toHaveURL(/\/wa\/products$/);
});

test("a partner's inquiry becomes a mail", async ({ page }) => {
  await page.goto('/wa/partners');
  // The links to other sites open new tabs, while August stays in this one.
  await expect
    .poll(() => targets(page.getByRole('link', { name: /Get Started|SmartThings/ })))
    .toEqual(Array(6).fill('_blank'));
  await expect.poll(() => targets(page.getByRole('link', { name: 'August' }))).toEqual(['_self']);
  await fill(page, inquiry);
  await expect(submit(page)).toBeDisabled();
  await captcha(page).check();
  // Empties each required field in turn and expects Submit to go off. The check at the start of
  // the next round, or the one after the loop, shows that refilling is enough and the captcha's
  // answer still holds.
  for (const [name, text] of Object.entries(inquiry)) {
    await expect(submit(page)).toBeEnabled();
    await fill(page, { [name]: '' });
    await expect(submit(page)).toBeDisabled();
    await fill(page, { [name]: text });
  }
  await expect(submit(page)).toBeEnabled();
  // Email and phone keep their lines in the body although they are empty.
  expect(await mail(page)).toBe(
    'mailto:partnerships@harlund.example?subject=Partnering With My Harlund&body=Name%3A%20Ann%20Lee%0AEmail%3A%20%0A' +
      'Phone%3A%20%0ACompany%3A%20Acme%0ATitle%3A%20CTO%0AIntegration%20Product%3A%20Dimmer%0AComment%3A%20Hi%0A',
  );
  await expect(field(page, 'Full Name')).toHaveValue('Ann Lee');
});

test('whatever is typed stays whole and inside the body', async ({ page }) => {
  // Sixty characters in all, to show that a long address isn't cut.
  const email = `${'a'.repeat(50)}@acme.test`;
  await page.goto('/wa/partners');
  await captcha(page).check();
  await fill(page, { ...inquiry, 'Phone Number': '12', Email: email, Website: 'acme.test', 'Product Name': 'Latch' });
  await expect(form(page).getByRole('alert')).toHaveText('Please enter a valid phone number.');
  await expect(submit(page)).toBeDisabled();
  // Left unencoded, the ampersand would start a bcc field and the hash would cut off the rest. The
  // comparison below allows just subject and body, so both must stay inside the comment.
  await fill(page, { 'Phone Number': '212 555 0100', Comment: 'é&bcc=x#\nBye' });
  await expect(submit(page)).toBeEnabled();
  expect(Object.fromEntries(new URL(await mail(page)).searchParams)).toEqual({
    subject: 'Partnering With My Harlund',
    body:
      `Name: Ann Lee\nEmail: ${email}\nPhone: 212 555 0100\nCompany: Acme\nTitle: CTO\nWebsite: acme.test\n` +
      'Product Name: Latch\nIntegration Product: Dimmer\nComment: é&bcc=x#\nBye\n',
  });
});

test('support shows one way to reach it at a time, and all three where the window is narrow', async ({ page }) => {
  // The layout changes between 768 and 767 pixels: at 768 one way shows at a time, at 767 all
  // three do and the buttons are gone.
  await page.setViewportSize({ width: 768, height: 800 });
  await page.goto('/wa/marketing-support');
  const details = page.locator('.details > :visible');
  const ways = { Email: /support@harlund/, Hours: /Monday - Friday: 8AM - 10PM ET/, 'Phone Number': /1-800-555-0142/ };
  await expect(details).toHaveText([ways.Email]);
  for (const [name, text] of Object.entries(ways)) {
    await page.getByRole('button', { name }).click();
    await expect(details).toHaveText([text]);
    await expect(page.getByRole('button', { pressed: true })).toHaveText(name);
  }
  // The loop ends on the phone number, so the one visible entry is its link, written without the
  // dashes.
  await expect(details).toHaveAttribute('href', 'tel:18005550142');

  await page.setViewportSize({ width: 767, height: 800 });
  await expect(details).toHaveText(Object.values(ways));
  await expect(page.getByRole('button', { name: 'Hours' })).toHaveCount(0);
});

test('a support request needs a fresh answer after Clear and after an expiry', async ({ page }) => {
  await page.goto('/wa/marketing-support');
  await fill(page, { ...request, Email: 'ann@lee.test', 'Company Name': 'Acme' });
  await captcha(page).check();
  await expect(submit(page)).toBeEnabled();
  // Plays the captcha's expiry, after which the filled form must be blocked again.
  await captcha(page).dispatchEvent('expire');
  await expect(submit(page)).toBeDisabled();

  await captcha(page).check();
  await form(page).getByRole('button', { name: 'Clear' }).click();
  await expect(captcha(page)).not.toBeChecked();
  for (const each of await form(page).getByRole('textbox').all()) await expect(each).toHaveValue('');
  // The fields alone don't bring Submit back after Clear; the captcha has to be answered again
  // too.
  await fill(page, request);
  await expect(submit(page)).toBeDisabled();
  await captcha(page).check();
  await expect(submit(page)).toBeEnabled();
  expect(await mail(page)).toBe(
    'mailto:support@harlund.example?subject=My Harlund Support&body=' +
      'Name%3A%20Ann%20Lee%0AEmail%3A%20%0AComment%3A%20Lights%20flicker%20%26%20hum%0A',
  );
});

test.describe("without the captcha's script", () => {
  test.use({ expectedErrors: /recaptcha/ });

  test('the pages show everything else, and ask for it again', async ({ page }) => {
    await page.route('**/recaptcha/api.js*', (route) => route.abort());
    for (const [address, typed] of [['/wa/partners', inquiry] as const, ['/wa/marketing-support', request] as const]) {
      await page.goto(address);
      await fill(page, typed);
      await expect(submit(page)).toBeDisabled();
      await expect(page.locator('app-marketing-pages-footer')).toBeVisible();
    }
    // Try Again must fetch the script without a reload. The page keeps what was typed, so the
    // captcha is all that is missing for Submit.
    await page.unroute('**/recaptcha/api.js*');
    await page.locator('app-captcha').getByRole('button', { name: 'Try Again' }).click();
    await captcha(page).check();
    await expect(submit(page)).toBeEnabled();
  });
});

test.describe('in French', () => {
  test.use({ locale: 'fr-CA' });

  test("only the help centre's home and its HomeKit article are French, and no text is a bare key", async ({
    page,
  }) => {
    // Each entry has an address, a French text that must show, and patterns for the links that may
    // lead to French help articles.
    const pages: [address: string, text: string, frenchArticles: RegExp[]][] = [
      ['/wa/products', 'Gradateur enfichable', []],
      ['/wa/partners', 'Collaborez avec nous', [/HomeKit/]],
      ['/wa/marketing-support', 'Vidéos de soutien', [/categories/]],
      ['/wwmh', 'Nom de votre produit', []],
      ['/thirdparty', 'Logiciels commerciaux', []],
    ];
    for (const [address, text, frenchArticles] of pages) {
      await page.goto(address);
      await expect(page.getByText(text)).toBeVisible();
      // Keeps help centre links that aren't in American English: /hc/fr/categories stays,
      // /hc/en-us/categories goes.
      const french = async () => (await hrefs(page.getByRole('link'))).filter((href) => /\/hc\/(?!en-us)/.test(href));
      await expect
        .poll(french)
        .toEqual(frenchArticles.map(({ source }) => expect.stringMatching(`/hc/fr/.*${source}`)));
      // A text that was not translated would appear as its key, and something like PAGE.TITLE
      // matches this pattern.
      await expect(page.locator('#mainRouterOutlet')).not.toContainText(/[A-Z]+[_.][A-Z]{2}/);
    }
  });
});
