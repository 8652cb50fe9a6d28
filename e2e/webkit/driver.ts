import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { expect } from '@playwright/test';
import { demo } from '../support/app.ts';

/** How WebDriver writes a reference to an element. */
const elementKey = 'element-6066-11e4-a52e-4f735466cecf';
type Element = Record<typeof elementKey, string>;

/** The topmost page's and the overlays' controls that a person could tap, in the page's own words. */
const findControl = `
  const [name, within] = arguments;
  const isShown = (element) => element.checkVisibility() && !element.closest('.ion-page-hidden, [aria-hidden="true"]');
  const nameOf = (element) => (element.getAttribute('aria-label') || element.innerText || '').replace(/\\s+/g, ' ').trim();
  const places = within ? [...document.querySelectorAll('section')] : [document];
  return places
    .filter((place) => !within || (isShown(place) && nameOf(place).includes(within)))
    .flatMap((place) => [...place.querySelectorAll('ion-button, ion-item, button, a, [role=button]')])
    .find((element) => isShown(element) && nameOf(element).startsWith(name)) ?? null;`;

/** What a person would touch down the middle of the screen and is no part of the page, and every spinner of the frame. */
const findCovers = `
  const heights = [0.25, 0.35, 0.45, 0.55, 0.65, 0.75].map((part) => innerHeight * part);
  const touched = heights.map((height) => document.elementFromPoint(innerWidth / 2, height));
  const isEndless = ({ effect }) => effect.getTiming().iterations === Infinity;
  return [
    ...touched.filter((element) => !element?.closest(arguments[0])).map((element) => element?.outerHTML.slice(0, 80)),
    ...document.getAnimations().filter(isEndless).map(({ animationName }) => animationName),
  ];`;

/** A WebKit that is driven as a person would: its taps are taps to it, and a window opened without one is refused. */
export class WebKit {
  private constructor(
    private readonly session: string,
    readonly stop: () => void,
  ) {}

  static async start(): Promise<WebKit> {
    const port = await freePort();
    const driver = spawn('xvfb-run', ['--auto-servernum', 'WebKitWebDriver', `--port=${port}`], {
      stdio: 'ignore',
      detached: true,
      env: { ...process.env, LC_ALL: 'C.UTF-8' }, // the app speaks the language of the machine
    });
    const stop = () => void process.kill(-driver.pid!);
    const address = `http://127.0.0.1:${port}`;
    try {
      await expect(async () => expect((await fetch(`${address}/status`)).ok).toBe(true)).toPass();
      const { sessionId } = await command(`${address}/session`, { capabilities: {} });
      return new WebKit(`${address}/session/${sessionId}`, stop);
    } catch (error) {
      stop();
      throw error;
    }
  }

  open = (url: string) => this.command('url', { url });
  run = <T>(script: string, ...args: unknown[]): Promise<T> => this.command('execute/sync', { script, args });
  windows = (): Promise<string[]> => command(`${this.session}/window/handles`);

  /** Signs in through the login page, and waits for the home. */
  async signIn(address: string): Promise<void> {
    await this.open(`${address}/login`);
    await this.expectUncovered('app-login');
    await this.type('app-login input[type=email]', demo.email);
    await this.type('app-login input[type=password]', demo.password);
    await this.tap('Login');
    await this.expectUncovered('app-landing-tab-devices');
  }

  /** The texts of a page are there also when something lies over it. */
  expectUncovered = (page: string) => expect.poll(() => this.run(findCovers, page), { message: page }).toEqual([]);

  /** Taps what has this name, in the section of the other name, as soon as nothing covers it. */
  async tap(name: string, within = ''): Promise<void> {
    await this.use(findControl, [name, within], 'click');
  }

  async type(selector: string, text: string): Promise<void> {
    await this.use('return document.querySelector(arguments[0])', [selector], 'value', { text });
  }

  private async use(finder: string, args: string[], action: string, options = {}): Promise<void> {
    await expect(async () => {
      const element = await this.run<Element | null>(finder, ...args);
      expect(element, args.join()).toBeTruthy();
      await this.command(`element/${element![elementKey]}/${action}`, options);
    }).toPass();
  }

  private command = (path: string, body: object) => command(`${this.session}/${path}`, body);
}

async function command(address: string, body?: object): Promise<any> {
  const reply = await fetch(address, { method: body ? 'POST' : 'GET', body: body && JSON.stringify(body) });
  const { value } = (await reply.json()) as { value: any };
  if (!reply.ok) throw new Error(`${value.error}: ${value.message}`);
  return value;
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  const { port } = server.address() as { port: number };
  await new Promise((resolve) => server.close(resolve));
  return port;
}
