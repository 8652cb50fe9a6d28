/** Runs journeys, with Playwright's arguments, after making those of their builds that are older than the sources. */
import { readdirSync, readFileSync } from 'node:fs';
import { freshBuild, joinScripts } from './builds.mjs';
import { run } from './run.mjs';

const args = process.argv.slice(2);
const firstOption = args.findIndex((arg) => arg.startsWith('-'));
const names = firstOption < 0 ? args : args.slice(0, firstOption);
const journeys = readdirSync('e2e')
  .filter((file) => file.endsWith('.spec.ts') && (!names.length || names.some((name) => file.includes(name))))
  .map((file) => readFileSync(`e2e/${file}`, 'utf8'));

// A file of journeys names its build, unless that is the local web build.
const needs = (journey, build) =>
  build === 'local-web' ? !journey.includes("build: '") : journey.includes(`'${build}'`);
const builds = ['web', 'phone', 'local-web', 'local-phone'].filter((build) =>
  journeys.some((journey) => needs(journey, build)),
);
for (const build of builds) console.log(`Build: ${await freshBuild(build)}`);

if (await run(process.execPath, joinScripts(builds))) process.exit(1);
process.exitCode = await run('node_modules/.bin/playwright', ['test', ...args]);
