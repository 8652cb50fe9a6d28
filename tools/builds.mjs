/** The builds that journeys and benches run in. */
import { readdirSync, statSync } from 'node:fs';
import { run } from './run.mjs';

const ng = (configuration, ...options) => [
  process.execPath,
  ['node_modules/@angular/cli/bin/ng.js', 'build', '--no-progress', '--configuration', configuration, ...options],
];
const optimised = (configuration) =>
  ng(configuration, '--optimization', '--output-path', `dist/bench-${configuration}`);

/** What makes each folder of `dist/`. */
const builds = {
  web: ['npm', ['run', 'build']],
  phone: ng('phone'),
  'local-web': ng('local-web'),
  'local-phone': ng('local-phone'),
  'bench-local-web/browser': optimised('local-web'),
  'bench-local-phone/browser': optimised('local-phone'),
};

/** Makes the copies that journeys run in: arguments for Node. */
export const joinScripts = (builds) => [
  'tools/join-scripts.mjs',
  ...builds.filter((name) => name.startsWith('local-')),
];

const changedAt = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
const below = (folder) => readdirSync(folder, { recursive: true }).map((name) => `${folder}/${name}`);

/** Makes a build unless it is newer than the sources, and gives its folder. A failure ends the program. */
export async function freshBuild(name) {
  const folder = `dist/${name}`;
  // The dictionaries are written anew by every build.
  const sources = [...below('src'), ...below('local-cloud'), 'angular.json', 'package-lock.json'].filter(
    (file) => !file.startsWith('src/assets/i18n'),
  );
  if (changedAt(`${folder}/index.html`) >= Math.max(...sources.map(changedAt))) return folder;
  for (const [program, args] of [[process.execPath, ['tools/i18n.mjs']], builds[name]]) {
    if (await run(program, args, { stdio: ['ignore', 'ignore', 'inherit'] })) process.exit(1);
  }
  return folder;
}
