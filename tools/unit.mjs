/** Runs unit tests, with the options of `ng test`. With `--include <file>` nothing but those files is compiled. */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, writeFileSync } from 'node:fs';
import { createInterface } from 'node:readline';
import { run } from './run.mjs';

const args = process.argv.slice(2);
const chosen = args.filter((_, index) => args[index - 1] === '--include');

if (await run(process.execPath, ['tools/i18n.mjs'], { stdio: ['ignore', 'ignore', 'inherit'] })) process.exit(1);
if (chosen.length) {
  mkdirSync('out-tsc', { recursive: true });
  const include = ['src/**/*.d.ts', 'src/test-setup.ts', ...chosen].map((file) => `../${file}`);
  writeFileSync('out-tsc/tsconfig.chosen.json', JSON.stringify({ extends: '../tsconfig.spec.json', include }));
  args.push('--ts-config', 'out-tsc/tsconfig.chosen.json');
}
const tests = spawn('node_modules/.bin/ng', ['test', '--no-progress', ...args], {
  stdio: ['inherit', 'pipe', 'inherit'],
  env: { ...process.env, ...(process.stdout.isTTY && { FORCE_COLOR: '1' }) },
});
const closed = once(tests, 'close');
// Before the tests run, the build lists its hundreds of scripts. Its errors and warnings come the other way.
let isBuilt = false;
for await (const line of createInterface({ input: tests.stdout })) {
  isBuilt ||= line.includes(' RUN ');
  if (isBuilt) console.log(line);
}
process.exitCode = (await closed)[0] ?? 1;
