/*
 * Checks the third-party notices from two sides. One test opens the page and compares its links
 * with package.json; the other runs the tool in a child process on a tiny project written to the
 * test's output folder. That second test has to go in order: write the input, let the tool rewrite
 * the list, then run it with --check on the full list and on a shortened one.
 */
import { spawnSync } from 'node:child_process';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { expect, test } from './support/app.ts';

const readJson = (file: string) => JSON.parse(readFileSync(file, 'utf8'));

test('the notices name every dependency and no tool', async ({ page }) => {
  const { dependencies, devDependencies } = readJson('package.json');
  await page.goto('/thirdparty');
  const lines = page.locator('app-third-party li a');
  // Given an array, toContainText wants the links in the same order but lets others stand between,
  // so shipped packages that are no direct dependency do not disturb it.
  await expect(lines).toContainText(Object.keys(dependencies).sort());
  expect((await lines.allInnerTexts()).filter((name) => name in devDependencies)).toEqual([]);
});

test('the list is made of what is shipped, and its check names a package that is missing', () => {
  const folder = test.info().outputPath('project');
  const list = 'src/app/web/pages/third-party/plugins.json';
  const write = (file: string, content: unknown) => {
    mkdirSync(dirname(join(folder, file)), { recursive: true });
    writeFileSync(join(folder, file), typeof content === 'string' ? content : JSON.stringify(content));
  };
  // The tool's path is resolved against the test's own working directory, because the child
  // process runs inside the made-up project.
  const run = (...options: string[]) =>
    spawnSync(process.execPath, [resolve('tools/notices.mjs'), ...options], { cwd: folder, encoding: 'utf8' });
  write('package.json', { dependencies: { font: '1', chart: '1' }, devDependencies: { linter: '1' } });
  // Colour is only in the bundle's licences, font only in the dependencies and chart in both, so
  // the list must join the two sources and name chart once; linter is in neither.
  write('dist/web/3rdpartylicenses.txt', 'Package: colour\nLicense: "MIT"\n\nPackage: chart\n');
  write('node_modules/chart/package.json', { homepage: 'https://chart.test', repository: 'ann/chart' });
  write('node_modules/colour/package.json', { repository: { url: 'git+ssh://git@code.test/ann/colour.git' } });
  write('node_modules/font/package.json', { repository: 'ann/font' });
  write(list, []);

  run();
  const plugins = readJson(join(folder, list));
  expect(plugins).toEqual([
    { title: 'chart', url: 'https://chart.test' },
    { title: 'colour', url: 'https://code.test/ann/colour' },
    { title: 'font', url: 'https://github.com/ann/font' },
  ]);
  expect(run('--check').status).toBe(0);
  // Without its first entry the list lacks chart, which the check must name.
  write(list, plugins.slice(1));
  expect(run('--check')).toMatchObject({ status: 1, stderr: expect.stringMatching(/^chart: .*\n.*npm run notices/) });
});
