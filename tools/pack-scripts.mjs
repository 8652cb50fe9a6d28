/**
 * node tools/pack-scripts.mjs <folder of a production build>
 *
 * Angular cuts the code of the first page into a hundred scripts, which arrive slowly, or joins them into one, which
 * the browser reads on one thread. This makes a few of them, which it fetches and compiles side by side.
 */
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { transform } from 'esbuild';
import { rollup } from 'rollup';

/** Each one more adds some 3 kB to the first load. */
const partCount = 4;
/** Has Chromium compile all functions while it reads the script, instead of each on the page's thread when it is called. */
const compileAtOnce = '//# allFunctionsCalledOnLoad\n';

/** The part for each script that the entry needs at once. They are cut in the order of running, so no two import each other. */
function cutIntoParts(entry, getModuleInfo) {
  const ordered = new Set();
  const visit = (id) => {
    if (ordered.has(id)) return;
    getModuleInfo(id).importedIds.forEach(visit);
    ordered.add(id);
  };
  visit(entry);
  // Calls and functions are what takes time to compile; styles and texts are long, but quickly read.
  const effortOf = (id) => getModuleInfo(id).code.split('(').length;
  const share = [...ordered].reduce((sum, id) => sum + effortOf(id), 0) / partCount;
  const parts = new Map();
  let before = 0;
  for (const id of ordered) {
    parts.set(id, `start${Math.floor((before + effortOf(id) / 2) / share)}`);
    before += effortOf(id);
  }
  return parts;
}

const folder = resolve(process.argv[2]);
const scripts = readdirSync(folder).filter((name) => name.endsWith('.js'));
const entry = join(
  folder,
  scripts.find((name) => name.startsWith('main-')),
);
let parts;
const isPart = (chunk) => parts.has(chunk.moduleIds[0]);

const bundle = await rollup({ input: entry, preserveEntrySignatures: false });
const { output } = await bundle.generate({
  entryFileNames: 'main-[hash].js',
  chunkFileNames: (chunk) => (isPart(chunk) ? '[name]-[hash].js' : 'chunk-[hash].js'),
  manualChunks: (id, { getModuleInfo }) => (parts ??= cutIntoParts(entry, getModuleInfo)).get(id),
  plugins: [
    {
      name: 'minify',
      async renderChunk(source, chunk) {
        const { code } = await transform(source, { minify: true, format: 'esm', target: 'es2022' });
        return isPart(chunk) ? compileAtOnce + code : code;
      },
    },
  ],
});

const page = readFileSync(join(folder, 'index.html'), 'utf8');
const formerTags = /(<link rel="modulepreload"[^>]*>)*<script src="main-[^>]*><\/script>/;
if (!formerTags.test(page)) throw new Error(`${folder}/index.html does not load its script the way it used to.`);
const tags = [
  ...output
    .filter((chunk) => isPart(chunk) && !chunk.isEntry)
    .map(({ fileName }) => `<link rel="modulepreload" href="${fileName}">`),
  `<script src="${output.find((chunk) => chunk.isEntry).fileName}" type="module"></script>`,
];

for (const name of scripts) rmSync(join(folder, name));
for (const { fileName, code } of output) writeFileSync(join(folder, fileName), code);
writeFileSync(join(folder, 'index.html'), page.replace(formerTags, tags.join('')));
