/** Everything that has to hold before a change lands. Ends with one line of real figures. */
import { readFileSync, rmSync } from 'node:fs';
import { findChromium } from './chromium.mjs';
import { run } from './run.mjs';

const steps = [
  ['texts', process.execPath, ['tools/i18n.mjs', '--unused']],
  ['pictures', process.execPath, ['tools/check-assets.mjs']],
  ['lint', 'node_modules/.bin/eslint', ['.']],
  ['types of the tools', 'node_modules/.bin/tsc', ['-p', 'tsconfig.node.json']],
  ['web build', 'npm', ['run', 'build']],
  ['local web build', 'node_modules/.bin/ng', ['build', '--configuration', 'local-web', '--no-progress']],
  ['local phone build', 'node_modules/.bin/ng', ['build', '--configuration', 'local-phone', '--no-progress']],
  ['unit tests', 'node_modules/.bin/ng', ['test', '--no-progress']],
  ['journeys', 'node_modules/.bin/playwright', ['test']],
];

rmSync('reports', { recursive: true, force: true });
process.env.CHROMIUM_PATH = findChromium();

const broken = [];
for (const [name, program, args] of steps) {
  console.log(`\n== ${name}`);
  if (await run(program, args)) broken.push(name);
}

const read = (file) => {
  try {
    return JSON.parse(readFileSync(`reports/${file}.json`, 'utf8'));
  } catch {
    broken.push(`${file}: no report`);
    return { stats: {} };
  }
};
const unit = read('unit');
const { expected = 0, unexpected = 0, flaky = 0, skipped = 0 } = read('journeys').stats;
const passed = (unit.numPassedTests ?? 0) + expected + flaky;
const failed = (unit.numFailedTests ?? 0) + unexpected;

if (broken.length) console.log(`\nNot in order: ${broken.join(', ')}`);
console.log(`\n${passed} passed, ${failed} failed, ${(unit.numPendingTests ?? 0) + skipped} skipped`);
process.exitCode = broken.length || failed || !passed ? 1 : 0;
