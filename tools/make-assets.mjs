// Draws every picture of the app into src/assets/img and removes what is no longer drawn; also the phone projects' icon and splash.
//
//   node tools/make-assets.mjs            all pictures
//   node tools/make-assets.mjs icons/     only those whose path holds the text
//
// SVG files are written as they are; PNG and JPG are rasterised by headless Chromium.
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from '@playwright/test';
import { findChromium } from './chromium.mjs';
import { pictures, rosterFile } from './make-assets/manifest.mjs';
import { phonePictures } from './make-assets/phone-projects.mjs';

const root = 'src/assets/img';
const fonts = [
  ['Roboto', 'roboto', 400],
  ['Roboto', 'roboto', 500],
  ['Source Sans Pro', 'source-sans-pro', 400],
  ['Source Sans Pro', 'source-sans-pro', 600],
].map(([family, name, weight]) => {
  const file = readFileSync(`node_modules/@fontsource/${name}/files/${name}-latin-${weight}-normal.woff2`, 'base64');
  return `@font-face{font-family:'${family}';font-weight:${weight};src:url(data:font/woff2;base64,${file})}`;
});
const only = process.argv[2] ?? '';
const all = [...[...pictures].map(([path, picture]) => [join(root, path), picture]), ...phonePictures];
const chosen = all.filter(([path]) => path.includes(only));

const rasters = chosen.filter(([, picture]) => typeof picture !== 'string');
for (const [path, picture] of chosen) if (typeof picture === 'string') write(path, picture);
if (rasters.length > 0) await rasterise(rasters);
write(rosterFile.path, rosterFile.content);

/** The browser's tab wants the icon in a container of its own kind: one entry, 128 pixels, holding the PNG. */
const browserIcon = readFileSync(join(root, 'logo/myharlund-browser-icon.png'));
const container = Buffer.from([0, 0, 1, 0, 1, 0, 128, 128, 0, 0, 1, 0, 32, 0, 0, 0, 0, 0, 22, 0, 0, 0]);
container.writeUInt32LE(browserIcon.length, 14);
writeFileSync('public/favicon.ico', Buffer.concat([container, browserIcon]));

if (only === '') {
  for (const entry of readdirSync(root, { recursive: true, withFileTypes: true })) {
    const path = join(entry.parentPath, entry.name);
    if (entry.isFile() && !pictures.has(path.slice(root.length + 1))) rmSync(path);
  }
}
console.log(`${chosen.length} pictures`);

async function rasterise(entries) {
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage();
  for (const [path, { content, width, height, isOpaque }] of entries) {
    await page.setViewportSize({ width, height });
    await page.setContent(
      `<style>${fonts.join('')}body{margin:0}svg{display:block;width:${width}px;height:${height}px}</style>${content}`,
    );
    await page.evaluate(() => document.fonts.ready);
    const jpeg = path.endsWith('.jpg');
    write(path, await page.screenshot(jpeg ? { type: 'jpeg', quality: 72 } : { omitBackground: !isOpaque }));
  }
  await browser.close();
}

function write(path, content) {
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, content);
}
