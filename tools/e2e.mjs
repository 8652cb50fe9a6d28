/** Runs journeys, with Playwright's arguments, after making every build that is older than the sources. */
import { readdirSync, statSync } from 'node:fs';
import { run } from './run.mjs';

const ng = (configuration) => ['node_modules/.bin/ng', ['build', '--configuration', configuration, '--no-progress']];
const builds = {
  web: ['npm', ['run', 'build']],
  phone: ng('phone'),
  'local-web': ng('local-web'),
  'local-phone': ng('local-phone'),
};

const changedAt = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
const below = (folder) => readdirSync(folder, { recursive: true }).map((name) => `${folder}/${name}`);
// The dictionaries are written anew by every build.
const sources = [...below('src'), ...below('local-cloud'), 'angular.json', 'package-lock.json'].filter(
  (file) => !file.startsWith('src/assets/i18n'),
);
const newest = Math.max(...sources.map(changedAt));

if (await run(process.execPath, ['tools/i18n.mjs'])) process.exit(1);
for (const [name, [program, args]] of Object.entries(builds)) {
  if (changedAt(`dist/${name}/index.html`) < newest && (await run(program, args))) process.exit(1);
}
process.exitCode = await run('node_modules/.bin/playwright', ['test', ...process.argv.slice(2)]);
