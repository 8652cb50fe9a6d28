/**
 * node tools/pack-scripts.mjs <folder of a production build with --stats-json> [--other-app]
 *
 * Angular cuts the code of the first page into hundreds of scripts, which arrive slowly, or joins them into one, which
 * the browser reads on one thread. This makes a few of them, which it fetches and compiles side by side: those that
 * every start needs, and those of the pages that a start at "/" leads to. Another app need not have them.
 */
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { rollup } from 'rollup';
import { minify } from 'terser';

/** Into how many scripts the start is cut. Each one more adds some 3 kB to the first load. */
const startParts = 4;
/** What every start in a browser asks for while it runs or soon after. With the start it saves as many ways to the server. */
const askedForByStart = [
  'ConnectionDownModalPage',
  'DeviceWeb',
  'NetworkWeb',
  'createSwipeBackGesture',
  'startFocusVisible',
  'startTapClick',
];
/** By what their scripts export. index.html finds out which one comes, and has it fetched beside the start. */
const firstPages = {
  home: ['SplashScreenPage', 'LandingTabsPage', 'LandingTabDevicesPage', 'SideMenuComponent', 'IonMenu'],
  site: ['LandingPagePage'],
};
/** They stay scripts of their own, but what they share with the home comes without the rest of it. */
const visitorPages = [
  'SignUpPage',
  'VerifyEmailPage',
  'ForgotPasswordPage',
  'ResetPasswordPage',
  'AcceptInvitationPage',
];
/** Has Chromium compile all functions while it reads the script, instead of each on the page's thread when it is called. */
const compileAtOnce = '//# allFunctionsCalledOnLoad\n';

/** The scripts that a page needs at once, in the order of running. */
function scriptsOf(entries, getModuleInfo) {
  const ordered = new Set();
  const visit = (id) => {
    if (ordered.has(id)) return;
    getModuleInfo(id).importedIds.forEach(visit);
    ordered.add(id);
  };
  entries.forEach(visit);
  return ordered;
}

/** The part for each script of the start. They are cut in the order of running, so no two import each other. */
function cutStart(scripts, getModuleInfo) {
  // Calls and functions are what takes time to compile; styles and texts are long, but quickly read.
  const effortOf = (id) => getModuleInfo(id).code.split('(').length;
  const share = [...scripts].reduce((sum, id) => sum + effortOf(id), 0) / startParts;
  const parts = new Map();
  let before = 0;
  for (const id of scripts) {
    parts.set(id, `start${Math.floor((before + effortOf(id) / 2) / share)}`);
    before += effortOf(id);
  }
  return parts;
}

/** The part for each script that is packed. What several pages need has a part of its own. */
function cutIntoParts(entry, { getModuleIds, getModuleInfo }) {
  const exporting = (names) =>
    names.flatMap((name) => {
      const found = [...getModuleIds()].filter((id) => getModuleInfo(id).exports?.includes(name));
      if (!found.length && !isOtherApp)
        throw new Error(`No script exports ${name}: tools/pack-scripts.mjs is out of date.`);
      return found;
    });
  const parts = cutStart(scriptsOf([entry, ...exporting(askedForByStart)], getModuleInfo), getModuleInfo);
  const pages = Object.entries({ ...firstPages, visitor: visitorPages }).map(([name, exported]) => [
    name,
    scriptsOf(exporting(exported), getModuleInfo),
  ]);
  for (const id of new Set(pages.flatMap(([, scripts]) => [...scripts]))) {
    const names = pages.filter(([, scripts]) => scripts.has(id)).map(([name]) => name);
    const part = names.length > 1 ? 'shared' : names[0];
    if (!parts.has(id) && part !== 'visitor') parts.set(id, part);
  }
  return parts;
}

/**
 * Whoever takes one control from the screen framework's list of all gets an empty import of each that any page uses.
 * They define nothing by themselves, so those imports go.
 */
function dropEmptyImports(code) {
  return code.replace(/import"\.\/([\w-]+\.js)";/g, (statement, name) => {
    const isControl = Object.keys(outputs[name].inputs).every((file) => file.includes('node_modules/@ionic/'));
    return isControl ? '' : statement;
  });
}

const folder = resolve(process.argv[2]);
const isOtherApp = process.argv.includes('--other-app');
/** Beside the folder when that is only the browser's half of a build. */
const statsFile = [folder, dirname(folder)].map((place) => join(place, 'stats.json')).find((file) => existsSync(file));
/** Which sources each script was made of. */
const { outputs } = JSON.parse(readFileSync(statsFile, 'utf8'));
const scripts = readdirSync(folder).filter((name) => name.endsWith('.js'));
const entry = join(
  folder,
  scripts.find((name) => name.startsWith('main-')),
);
let parts;
const partOf = (chunk) => parts.get(chunk.moduleIds[0]);

const bundle = await rollup({
  input: entry,
  preserveEntrySignatures: false,
  plugins: [{ name: 'drop empty imports', transform: (code) => ({ code: dropEmptyImports(code), map: null }) }],
});
const { output } = await bundle.generate({
  entryFileNames: 'main-[hash].js',
  chunkFileNames: (chunk) => (partOf(chunk) ? '[name]-[hash].js' : 'chunk-[hash].js'),
  manualChunks: (id, graph) => (parts ??= cutIntoParts(entry, graph)).get(id),
  plugins: [
    {
      name: 'minify',
      async renderChunk(source, chunk) {
        const { code } = await minify(source, { module: true, ecma: 2022 });
        return partOf(chunk) ? compileAtOnce + code : code;
      },
    },
  ],
});

const fileNames = (isWanted) =>
  output.filter((chunk) => isWanted(partOf(chunk) ?? '', chunk)).map((chunk) => chunk.fileName);
const preload = (fileName) => `<link rel="modulepreload" href="${fileName}">`;
const texts = '<link rel="preload" as="fetch" crossorigin href="assets/i18n/en-us.json">';

const page = readFileSync(join(folder, 'index.html'), 'utf8');
const formerTags = /(<link rel="modulepreload"[^>]*>)*<script src="main-[^>]*><\/script>/;
if (!formerTags.test(page)) throw new Error(`${folder}/index.html does not load its script the way it used to.`);
const tags = [
  ...fileNames((part, { isEntry }) => part.startsWith('start') && !isEntry).map(preload),
  ...fileNames((_, { isEntry }) => isEntry).map((fileName) => `<script src="${fileName}" type="module"></script>`),
];
const templates = Object.keys(firstPages).map((name) => {
  const links = fileNames((part) => part === name || part === 'shared').map(preload);
  return links.length ? `<template id="${name}">${links.join('')}${texts}</template>` : '';
});

for (const file of [...scripts.map((name) => join(folder, name)), statsFile]) rmSync(file);
for (const { fileName, code } of output) writeFileSync(join(folder, fileName), code);
writeFileSync(
  join(folder, 'index.html'),
  page.replace(formerTags, tags.join('')).replace('<script>', `${templates.join('')}<script>`),
);
