/** The figures that the app has to keep, each a ratio measured in one run. */
import { readdirSync } from 'node:fs';
import { run } from './run.mjs';

for (const name of readdirSync('tools/bench')
  .filter((name) => /\.(ts|mjs)$/.test(name))
  .sort()) {
  console.log(`\n== ${name.replace(/\.\w+$/, '')}`);
  if (await run(process.execPath, ['node_modules/tsx/dist/cli.mjs', `tools/bench/${name}`])) process.exitCode = 1;
}
