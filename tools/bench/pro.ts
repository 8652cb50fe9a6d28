/**
 * Prints how long the pro dashboard's lists take for many jobs when every answer of the cloud is 100 ms late. Run it by
 * `npx tsx tools/bench/pro.ts`.
 */
import { skipWelcome, storeSignIn } from '../../e2e/support/app.ts';
import { CloudControls } from '../../e2e/support/cloud-controls.ts';
import { demoAccount, proEmail } from '../../local-cloud/demo-home.ts';
import { startLocalCloud } from '../../local-cloud/server.ts';
import { buildApp, launch, report } from './support/measure.ts';

const appFolder = await buildApp('local-web');
const server = await startLocalCloud({ port: 0, appFolder, testControls: true });
const cloud = new CloudControls(`http://localhost:${server.port}`);
const browser = await launch();

/** Runs in the page: the milliseconds from the tap in the menu until all rows are drawn. */
async function openDashboard(jobs: number): Promise<number> {
  const frame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  const start = performance.now();
  document.querySelector<HTMLElement>('.pro-menu-title')!.click();
  while (document.querySelectorAll('app-dashboard section ion-item').length < jobs) await frame();
  await frame();
  return performance.now() - start;
}

async function listTime(jobs: number, pending: number): Promise<number> {
  await cloud.reset('pro');
  for (const { id, residentialOrganizationId } of await cloud.records('Residence')) {
    if (residentialOrganizationId) await cloud.change('Residence', id, { residentialOrganizationId: null });
  }
  for (let job = 0; job < jobs; job++) {
    const fields = { name: `Job ${job + 1}`, residentialOrganizationId: 1, transferPending: job < pending };
    await cloud.change('Residence', 1000 + job, fields);
  }
  await cloud.fail({ path: '/api', delayMs: 100, times: 1_000_000 });
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 }, baseURL: cloud.address });
  await page.addInitScript('globalThis.__name = (value) => value; console.log = () => undefined');
  await skipWelcome(page);
  await storeSignIn(page, { email: proEmail, password: demoAccount.password });
  const times: number[] = [];
  for (let run = 0; run < 3; run++) {
    await page.goto('/landing-tabs/devices', { waitUntil: 'networkidle' });
    await page.locator('.pro-menu-title').waitFor();
    times.push(await page.evaluate(openDashboard, jobs));
  }
  await page.close();
  return Math.min(...times);
}

report(
  'the lists of 200 jobs, 50 of them pending, compared with 2 jobs',
  (await listTime(200, 50)) / (await listTime(2, 0)),
  2,
);

await browser.close();
await server.close();
