// Cuts the letters of the app's three languages out of its main typeface into src/theme/fonts. The first page then
// loads less than half; any other letter comes from the whole files.
//
//   npm install --no-save subset-font@2.9.0 && node tools/make-fonts.mjs
//
// Prints the characters as a range, for src/theme/_fonts.scss.
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs';
import subsetFont from 'subset-font';

const ascii = String.fromCodePoint(...Array.from({ length: 95 }, (_, index) => 0x20 + index));
const letters = `${ascii}ÀÂÆÇÈÉÊËÎÏÔŒÙÛÜŸÁÍÑÓÚàâæçèéêëîïôœùûüÿáíñóú\u00a0¡¿«»©®°·–—‘’“”•…™`;
const source = 'node_modules/@fontsource/roboto';

for (const weight of [300, 400, 500, 700]) {
  const whole = readFileSync(`${source}/files/roboto-latin-${weight}-normal.woff2`);
  const options = { targetFormat: 'woff2', noHinting: true, keepFeatures: ['kern'] };
  writeFileSync(`src/theme/fonts/roboto-${weight}.woff2`, await subsetFont(whole, letters, options));
}
copyFileSync(`${source}/LICENSE`, 'src/theme/fonts/LICENSE');

const codes = [...letters].map((letter) => letter.codePointAt(0)).sort((a, b) => a - b);
const hex = (code) => code.toString(16).toUpperCase().padStart(4, '0');
const ends = codes.filter((code) => !codes.includes(code + 1));
const starts = codes.filter((code) => !codes.includes(code - 1));
const ranges = starts.map((start, index) => (start === ends[index] ? hex(start) : `${hex(start)}-${hex(ends[index])}`));
console.log(ranges.map((range) => `U+${range}`).join(', '));
