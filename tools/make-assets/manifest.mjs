import { iconPictures } from './icons.mjs';
import { illustrationPictures } from './illustrations.mjs';

/** Every picture of the app: path below src/assets/img, and the file's text or what to rasterise. */
export const pictures = new Map([...iconPictures, ...illustrationPictures]);
