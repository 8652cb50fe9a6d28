import { brandPictures } from './brands.mjs';
import { iconPictures } from './icons.mjs';
import { illustrationPictures } from './illustrations.mjs';
import { marketingPictures } from './marketing.mjs';

/** Every picture of the app: path below src/assets/img, and the file's text or what to rasterise. */
export const pictures = new Map([...iconPictures, ...illustrationPictures, ...brandPictures, ...marketingPictures]);

/** Pictures that pages use and the developers' image roster does not list. */
const unlisted = new Set([
  'illustrations/add-device.svg',
  'illustrations/enrollment/flashing-LED-bridge.svg',
  'marketing-pages/integrations/apple-products.png',
  'marketing-pages/integrations/august-logo-grey.png',
  'marketing-pages/integrations/works-with-my-harlund.png',
  'marketing-pages/landing/lights.svg',
]);

/** The image roster, in the order of a file listing. */
export const roster = [...pictures.keys()]
  .filter((path) => !unlisted.has(path))
  .sort((a, b) => a.localeCompare(b, 'en', { sensitivity: 'base' }));

/** The roster as the developers' page reads it. */
export const rosterFile = {
  path: 'src/app/developer/pages/image-roster/image-source-list.ts',
  content: [
    '// Written by `npm run pictures` from tools/make-assets/manifest.mjs.',
    'export const imageSourceList = [',
    ...roster.map((path) => `  '${path}',`),
    '];\n',
  ].join('\n'),
};
