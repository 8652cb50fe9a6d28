// Checks that every picture which code and templates name exists, and that files, manifest and roster agree.
// Exit code 1 and one line for each problem otherwise.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { pictures, roster, rosterFile } from './make-assets/manifest.mjs';

const problems = [];

const onDisk = new Set(filesBelow('src/assets/img'));
for (const path of pictures.keys())
  if (!onDisk.has(path)) problems.push(`${path}: not drawn yet, run node tools/make-assets.mjs`);
for (const path of onDisk) if (!pictures.has(path)) problems.push(`${path}: in no list of tools/make-assets`);

/** What the roster's search field must find. */
const rosterCounts = { '': 454, svg: 308, png: 132, jpg: 14, '64_': 6, 'icon-': 238, Icon: 0 };
for (const [text, expected] of Object.entries(rosterCounts)) {
  const found = roster.filter((path) => path.includes(text)).length;
  if (found !== expected) problems.push(`image roster: "${text}" finds ${found} pictures instead of ${expected}`);
}
if (readFileSync(rosterFile.path, 'utf8') !== rosterFile.content)
  problems.push(`${rosterFile.path}: differs from the manifest's roster, run node tools/make-assets.mjs`);

let names = 0;
for (const file of filesBelow('src/app').filter((name) => /(?<!\.spec)\.(ts|html|scss)$/.test(name))) {
  const content = readFileSync(join('src/app', file), 'utf8');
  for (const [, name] of content.matchAll(/['"`(]([\w@+./-]+\.(?:svg|png|jpe?g))['"`)]/g)) {
    const path = name.replace(/^[./]*(?:assets\/)?(?:img\/)?/, '');
    expectPicture(
      [...pictures.keys()].some((known) => `/${known}`.endsWith(`/${path}`)),
      name,
      file,
    );
  }
  for (const [tag, kind] of content.matchAll(/<app-(icon|illustration)\s[^>]*>/g)) {
    const name = tag
      .match(/\sname="([\w/-]+)"|\[name\]="'([\w/-]+)'"/)
      ?.slice(1)
      .find(Boolean);
    if (!name) continue;
    const mode = tag.match(/\smode="([\w-]+)"/)?.[1];
    if (/\bdynamic\b/.test(tag))
      expectPicture(!mode || pictures.has(`icons/icon-${name}/icon-${name}-${mode}.svg`), name, file);
    else expectPicture(pictures.has(`${kind}s/${name}.svg`), name, file);
  }
}

if (problems.length > 0) {
  console.error(problems.join('\n'));
  process.exitCode = 1;
} else {
  console.log(`${pictures.size} pictures, ${names} uses in code`);
}

function expectPicture(exists, name, file) {
  names += 1;
  if (!exists) problems.push(`${name}: no such picture, named in src/app/${file}`);
}

function filesBelow(folder) {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name).slice(folder.length + 1));
}
