import { BrowserContext, expect, Page, test as base } from '@playwright/test';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { CloudControls } from './cloud-controls.ts';
import { HardwareControls } from './hardware.ts';
import { arriveAt } from './pages.ts';

export const demo = { email: 'demo@harlund.test', password: 'Lights0n!' };
export { expect };

export const userAgents = {
  android:
    'Mozilla/5.0 (Linux; Android 14; Phone) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/141.0.0.0 Mobile Safari/537.36',
  ios: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
};

interface Options {
  /** Which build the journeys run in. */
  build: 'local-web' | 'local-phone' | 'web' | 'phone';
  /** With the scripts as people fetch them. Otherwise a local build comes as one script, which starts sooner. */
  isSplit: boolean;
}

interface Fixtures {
  /** Which phone the phone build is given. "none" leaves it without a native side. */
  phone: 'android' | 'ios' | 'none';
  /** Without it every phone has been to the store already, or the prompt would cover the demo home. */
  asksForRating: boolean;
  cloud: CloudControls;
  hardware: HardwareControls;
  /** What the app may write to the console as errors in this test, because the test provokes it. */
  expectedErrors: RegExp;
  quietConsole: void;
  secretFreeLog: void;
}

const ratingSettledIn = new WeakSet<BrowserContext>();

/** As if the person had rated the phone app. Signing in does it too, for benches and for contexts of a test's own. */
async function skipRatingPrompt(context: BrowserContext): Promise<void> {
  if (ratingSettledIn.has(context)) return;
  ratingSettledIn.add(context);
  await context.addInitScript(() => {
    if (location.protocol === 'http:') localStorage.setItem('CapacitorStorage.$APP_RATE_ALREADY_PROMPTED$', 'true');
  });
}

/** A loading overlay that fades out lets taps through, and the page, still busy, ignores them. So make taps wait. */
function coverUntilLoadingHasGone(): void {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync('ion-loading { pointer-events: auto !important }');
  document.adoptedStyleSheets.push(sheet);
}

export const test = base.extend<Fixtures, Options & { server: CloudControls }>({
  build: ['local-web', { option: true, scope: 'worker' }],
  isSplit: [false, { option: true, scope: 'worker' }],

  server: [
    async ({ build, isSplit }, use) => {
      const appFolder = build.startsWith('local') && !isSplit ? `dist/joined/${build}` : `dist/${build}`;
      const server = await startLocalCloud({ port: 0, appFolder, testControls: true });
      await use(new CloudControls(`http://localhost:${server.port}`));
      await server.close();
    },
    { scope: 'worker' },
  ],

  baseURL: async ({ server }, use) => use(server.address),
  phone: ['android', { option: true }],
  userAgent: async ({ build, phone, userAgent }, use) =>
    use(build === 'local-phone' ? userAgents[phone === 'ios' ? 'ios' : 'android'] : userAgent),
  hasTouch: async ({ build, hasTouch }, use) => use(build === 'local-phone' || hasTouch),
  isMobile: async ({ build, isMobile }, use) => use(build === 'local-phone' || isMobile),

  asksForRating: [false, { option: true }],

  context: async ({ context, build, phone, asksForRating }, use) => {
    await context.addInitScript(coverUntilLoadingHasGone);
    if (asksForRating) ratingSettledIn.add(context);
    else if (build.endsWith('phone')) await skipRatingPrompt(context);
    if (build === 'local-phone') {
      await context.addInitScript((name) => {
        if (name !== 'none') Object.assign(window, { CapacitorCustomPlatform: { name } });
        else if (location.protocol === 'http:') sessionStorage.setItem('simulatedPhone', name);
      }, phone);
    }
    await use(context);
  },

  cloud: [
    async ({ server }, use) => {
      await server.reset();
      await server.forget();
      await use(server);
    },
    { auto: true },
  ],

  hardware: async ({ cloud }, use) => use(new HardwareControls(cloud)),

  expectedErrors: [/^$/, { option: true }],

  quietConsole: [
    async ({ context, expectedErrors }, use) => {
      const errors: string[] = [];
      const note = (text: string) => {
        if (!expectedErrors.test(text) && !text.includes('/hardware/no-route')) errors.push(text);
      };
      context.on(
        'console',
        (message) => message.type() === 'error' && note(`${message.text()} (${message.location().url})`),
      );
      context.on('weberror', (error) => note(String(error.error().stack ?? error.error())));
      await use();
      expect(errors, 'errors on the console').toEqual([]);
    },
    { auto: true },
  ],

  secretFreeLog: [
    async ({ context, hardware }, use) => {
      const lines: string[] = [];
      const secrets = new Set<string>();
      context.on('console', (message) => lines.push(message.text()));
      context.on('request', (request) => {
        const sent = [
          request.headers()['authorization'],
          /"password":"([^"]{8,})"/.exec(request.postData() ?? '')?.[1],
          /[?&]regKey=([^&]{8,})/.exec(request.url())?.[1],
        ];
        for (const secret of sent) if (secret) secrets.add(secret);
      });
      await use();
      const { networks, devices } = await hardware.state();
      const held = devices.flatMap(({ registerKey, accessToken, codeChallenge, authorizationCode }) => {
        return [registerKey, accessToken, codeChallenge, authorizationCode];
      });
      for (const secret of [...networks.map(({ password }) => password), ...held]) if (secret) secrets.add(secret);
      const forms = [...secrets].flatMap((secret) => [
        secret,
        encodeURIComponent(secret),
        Buffer.from(secret).toString('hex'),
      ]);
      const leaks = lines.filter((line) => forms.some((form) => line.includes(form)));
      expect(leaks, 'log lines with a password, key or token').toEqual([]);
    },
    { auto: true },
  ],
});

/** Makes an account with a confirmed address and no residence. */
export async function addPerson(cloud: CloudControls, email: string): Promise<typeof demo> {
  const person = { email, password: 'Abcdefg1!', firstName: 'Robin', lastName: 'Field' };
  const reply = await fetch(`${cloud.address}/api/Person`, {
    method: 'POST',
    body: JSON.stringify(person),
    headers: { 'content-type': 'application/json' },
  });
  await cloud.change('Person', (await reply.json()).id, { emailVerified: true });
  return person;
}

/** Signs in through the login page and waits for the devices tab, or for the page that comes instead. */
export async function signIn(page: Page, person = demo, firstPage = '/landing-tabs/devices'): Promise<void> {
  await skipRatingPrompt(page.context());
  await page.goto('/login');
  await submitLogin(page, person);
  await arriveAt(page, `**${firstPage}`);
}

/** Fills in the login page that is open, and sends it. */
export async function submitLogin(page: Page, person = demo): Promise<void> {
  const login = page.locator('app-login');
  await login.getByLabel('Email').fill(person.email);
  await login.getByLabel('Password', { exact: true }).fill(person.password);
  // On a large screen the header has a button of that name too.
  await login.getByRole('button', { name: 'Login', exact: true }).click();
}

/** As if the person had seen the phone app's welcome and the tour of the tabs. */
export const skipWelcome = (page: Page) =>
  page.addInitScript(() => {
    for (const key of ['introductoryFeaturesCarouselCompleted', 'landingTabsTourCompleted']) {
      for (const prefix of ['', 'CapacitorStorage.']) localStorage.setItem(prefix + key, 'true');
    }
  });

/** Starts the app with a stored sign-in. It is stored once, so that a sign-out lasts. */
export async function storeSignIn(page: Page, person = demo): Promise<{ id: string; userId: number }> {
  const reply = await page.request.post('/api/Person/login', { data: person });
  const token = await reply.json();
  await skipRatingPrompt(page.context());
  // In a context of the test's own the phone build's script makes the page a phone, but only after this one ran.
  const hasBridge = (await (await page.request.get('/')).text()).includes('scripts.js');
  await page.addInitScript(
    ({ id, userId, ttl, hasBridge }) => {
      if (localStorage.getItem('isSignInStored')) return;
      localStorage.setItem('isSignInStored', 'true');
      const isPhone =
        'CapacitorCustomPlatform' in window || (hasBridge && sessionStorage.getItem('simulatedPhone') !== 'none');
      const prefix = isPhone ? 'CapacitorStorage.' : '';
      for (const [name, value] of Object.entries({ id, userId, ttl, rememberMe: true })) {
        localStorage.setItem(`${prefix}$HarlundCloud$${name}`, String(value));
      }
    },
    { ...token, hasBridge },
  );
  return token;
}
