/**
 * node tools/join-scripts.mjs <local build>...
 *
 * Journeys start the app hundreds of times, and most of a start is the fetching of some three hundred scripts. This
 * puts a copy of each build with one script into `dist/joined/`.
 */
import { cpSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { build } from 'esbuild';

for (const name of process.argv.slice(2)) {
  const [from, to] = [`dist/${name}`, `dist/joined/${name}`];
  rmSync(to, { recursive: true, force: true });
  const isKept = (file) => !/(main|chunk-\w+)\.js$|\.map$/.test(file);
  cpSync(from, to, { recursive: true, filter: isKept });
  await build({
    entryPoints: [`${from}/main.js`],
    outfile: `${to}/main.js`,
    bundle: true,
    format: 'esm',
    minifyWhitespace: true,
    logLevel: 'error',
  });
  const page = readFileSync(`${from}/index.html`, 'utf8');
  writeFileSync(`${to}/index.html`, page.replaceAll(/<link rel="modulepreload"[^>]*>/g, ''));
}
