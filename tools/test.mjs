/** Everything that has to hold before a change lands; `--quick` leaves out builds and journeys. Ends with one line of real figures. */
import { readFileSync, rmSync } from 'node:fs';
import { joinScripts } from './builds.mjs';
import { findChromium } from './chromium.mjs';
import { run } from './run.mjs';
import { hasWebKit } from './webkit.mjs';

const isQuick = process.argv.includes('--quick');

const checks = [
  ['texts', process.execPath, ['tools/i18n.mjs', '--unused']],
  ['pictures', process.execPath, ['tools/check-assets.mjs']],
  ['phone projects', 'node_modules/.bin/tsx', ['tools/check-phone-projects.mjs']],
  ['format', 'node_modules/.bin/prettier', ['--check', '--log-level', 'warn', '.']],
  ['lint', 'node_modules/.bin/eslint', ['.']],
  ['types of the tools', 'node_modules/.bin/tsc', ['-p', 'tsconfig.node.json']],
  ['unit tests', process.execPath, ['tools/unit.mjs']],
];
const typesOfTheApp = ['types of the app', 'node_modules/.bin/ngc', ['-p', 'tsconfig.app.json', '--noEmit']];
/**
 * Order matters here: the notices check reads the licence list that the web build leaves in
 * dist/web, and the journeys come after the local builds and the joining of their scripts.
 */
const buildsAndJourneys = [
  ['web build', 'npm', ['run', 'build']],
  ['notices', process.execPath, ['tools/notices.mjs', '--check']],
  ['phone build and sync', 'npm', ['run', 'phone', '--', '--check']],
  ['local web build', 'node_modules/.bin/ng', ['build', '--configuration', 'local-web', '--no-progress']],
  ['local phone build', 'node_modules/.bin/ng', ['build', '--configuration', 'local-phone', '--no-progress']],
  ['scripts joined for the journeys', process.execPath, joinScripts(['local-web', 'local-phone'])],
  ['journeys', 'node_modules/.bin/playwright', ['test']],
];
const inWebKit = ['journeys in WebKit', 'node_modules/.bin/playwright', ['test', '--config', 'e2e/webkit']];

// Reports of an earlier run would otherwise be counted when a step dies before it writes its own.
rmSync('reports', { recursive: true, force: true });
// Set on this process, because run() passes no environment of its own and the steps inherit this
// one.
if (!isQuick) process.env.CHROMIUM_PATH = findChromium();
/**
 * The order of the operands keeps a quick run from calling hasWebKit(), which may install
 * packages.
 */
const usesWebKit = !isQuick && hasWebKit();
const steps = isQuick
  ? [...checks, typesOfTheApp]
  : [...checks, ...buildsAndJourneys, ...(usesWebKit ? [inWebKit] : [])];

const broken = [];
for (const [name, program, args] of steps) {
  console.log(`\n== ${name}`);
  // A non-zero exit code is noted and the loop goes on, so one run names every broken step. A
  // program that can't be started rejects instead and ends the run here.
  if (await run(program, args)) broken.push(name);
}

const read = (file) => {
  try {
    return JSON.parse(readFileSync(`reports/${file}.json`, 'utf8'));
  } catch {
    // A missing or unreadable report counts as broken, while the empty stats let the sums below go
    // on with zeros.
    broken.push(`${file}: no report`);
    return { stats: {} };
  }
};
const unit = read('unit');
const journeys = [...(isQuick ? [] : ['journeys']), ...(usesWebKit ? ['webkit'] : [])].map((file) => read(file).stats);
/**
 * With 40 expected and 1 flaky in one report and 10 expected in the other, sum('expected',
 * 'flaky') gives 51. The starting 0 is needed in a quick run, where the list is empty.
 */
const sum = (...names) => journeys.flatMap((stats) => names.map((name) => stats[name] ?? 0)).reduce((a, b) => a + b, 0);
const passed = (unit.numPassedTests ?? 0) + sum('expected', 'flaky');
const failed = (unit.numFailedTests ?? 0) + sum('unexpected');
const skipped = (unit.numPendingTests ?? 0) + sum('skipped');

if (!isQuick && !usesWebKit)
  console.log("\nLeft out: the journeys in WebKit, which can't be installed here (webkit2gtk-driver, xvfb)");
if (broken.length) console.log(`\nNot in order: ${broken.join(', ')}`);
console.log(`\n${passed} passed, ${failed} failed, ${skipped} skipped`);
// A run in which no test passed fails too, even if nothing was reported broken.
process.exitCode = broken.length || failed || !passed ? 1 : 0;
