import { appIcon, appIconShapes } from './brands.mjs';
import { colors, raster, rect } from './svg.mjs';

const android = 'android/app/src/main/res';
const ios = 'ios/App/App/Assets.xcassets';
const xml = '<?xml version="1.0" encoding="utf-8"?>';

/** Android's drawings know paths only. */
function toPath([x, y, width, height, radius, color]) {
  const [across, down] = [width - 2 * radius, height - 2 * radius];
  const corner = (dx, dy) => `a${radius},${radius} 0 0 1 ${dx * radius},${dy * radius}`;
  const outline = `M${x + radius},${y}h${across}${corner(1, 1)}v${down}${corner(-1, 1)}h${-across}${corner(-1, -1)}v${-down}${corner(1, -1)}z`;
  return `        <path android:fillColor="${color}" android:pathData="${outline}" />`;
}

/** Launchers cut their own shape out of the middle 72 of 108. */
const foreground = `${xml}
<vector xmlns:android="http://schemas.android.com/apk/res/android"
    android:width="108dp"
    android:height="108dp"
    android:viewportWidth="108"
    android:viewportHeight="108">
    <group android:translateX="22" android:translateY="22">
${appIconShapes.map(toPath).join('\n')}
    </group>
</vector>
`;

const background = `${xml}
<resources>
    <color name="ic_launcher_background">${colors.wall}</color>
</resources>
`;

const splash = rect(0, 0, 342, 342, 0, colors.wall) + `<g transform="translate(139 139)">${appIcon(0)}</g>`;

/** Icon and splash of the phone projects, by their paths in the repository. The store refuses an icon with alpha. */
export const phonePictures = new Map([
  [`${android}/drawable/ic_launcher_foreground.xml`, foreground],
  [`${android}/values/ic_launcher_background.xml`, background],
  [`${ios}/AppIcon.appiconset/AppIcon-512@2x.png`, { ...raster(64, 64, appIcon(0), 16), isOpaque: true }],
  [`${ios}/Splash.imageset/splash.png`, { ...raster(342, 342, splash, 8), isOpaque: true }],
]);
