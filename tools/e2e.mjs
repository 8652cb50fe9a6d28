/** Runs journeys, with Playwright's arguments, after making every build that is older than the sources. */
import { freshBuild } from './builds.mjs';
import { run } from './run.mjs';

for (const name of ['web', 'phone', 'local-web', 'local-phone']) {
  console.log(`Build: ${await freshBuild(name)}`);
}
process.exitCode = await run('node_modules/.bin/playwright', ['test', ...process.argv.slice(2)]);
