/** Runs journeys, with Playwright's arguments, after making every build that they need and that is older than the sources. */
import { freshBuild, joinScripts } from './builds.mjs';
import { run } from './run.mjs';

const args = process.argv.slice(2);
const areNamed = args.length > 0 && !args[0].startsWith('-');
const needPublished = !areNamed || args.some((arg) => /published|shipped/.test(arg));

for (const name of [...(needPublished ? ['web', 'phone'] : []), 'local-web', 'local-phone']) {
  console.log(`Build: ${await freshBuild(name)}`);
}
if (await run(process.execPath, joinScripts)) process.exit(1);
process.exitCode = await run('node_modules/.bin/playwright', ['test', ...args]);
