/** Runs unit tests, with the options of `ng test`. With `--include <file>` nothing but those files is compiled. */
import { mkdirSync, writeFileSync } from 'node:fs';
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
process.exitCode = await run('node_modules/.bin/ng', ['test', '--no-progress', ...args]);
