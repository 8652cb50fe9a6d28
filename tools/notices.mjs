/**
 * Writes the packages that the page "/thirdparty" lists: the app's dependencies, and whatever else went into the web
 * build, which has to be there. With `--check` it only compares.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';

const listFile = 'src/app/web/pages/third-party/plugins.json';
const licensesFile = 'dist/web/3rdpartylicenses.txt';

const readJson = (file) => JSON.parse(readFileSync(file, 'utf8'));

function stop(...lines) {
  console.error(lines.join('\n'));
  process.exit(1);
}

/** A repository's page, from the forms in which npm lets a package name it. */
function repositoryPage(repository) {
  return (repository?.url ?? repository)
    ?.replace(/^(github:)?(?=[\w.-]+\/[\w.-]+$)/, 'https://github.com/')
    .replace(/^git@([^:]+):/, 'https://$1/')
    .replace(/^(git\+)?(git|ssh):\/\/(git@)?/, 'https://')
    .replace(/^git\+|\.git$/g, '');
}

function linkOf(name) {
  const { homepage, repository } = readJson(`node_modules/${name}/package.json`);
  const url = [homepage, repositoryPage(repository)].find((address) => /^https?:\/\//.test(address));
  // A package that names neither still has its page in the registry.
  return url ?? `https://www.npmjs.com/package/${name}`;
}

if (!existsSync(licensesFile)) stop(`${licensesFile} is missing: run "npm run build" first`);
const bundled = [...readFileSync(licensesFile, 'utf8').matchAll(/^Package: (\S+)/gm)].map(([, name]) => name);
const names = new Set([...Object.keys(readJson('package.json').dependencies), ...bundled]);
const plugins = [...names].sort().map((title) => ({ title, url: linkOf(title) }));

if (process.argv.includes('--check')) {
  const listed = new Map(readJson(listFile).map(({ title, url }) => [title, url]));
  const problems = [
    ...plugins
      .filter(({ title, url }) => listed.get(title) !== url)
      .map(({ title }) => `${title}: ${listed.has(title) ? 'has another address now' : 'is shipped but not listed'}`),
    ...[...listed.keys()].filter((title) => !names.has(title)).map((title) => `${title}: is listed but not shipped`),
  ];
  if (problems.length) stop(...problems, `Run "npm run notices" and commit ${listFile}.`);
} else {
  writeFileSync(listFile, `${JSON.stringify(plugins, null, 2)}\n`);
}
console.log(`${plugins.length} packages in the notices`);
