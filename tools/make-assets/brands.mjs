/*
 * Draws the signs and name tiles of the app and of the services around it, and gathers them in one
 * list of pairs, a relative path and a picture. Small helpers return pieces of SVG markup as
 * strings, which are joined with +; what comes later in the string is painted on top. Only at the
 * end does svg() or raster() wrap such a piece into a picture, so a piece can serve several files,
 * as the app icon and the store badges do.
 */
import { interfaceGlyphs } from './interface-glyphs.mjs';
import { colors, drawGlyph, label, lines, raster, rect, svg } from './svg.mjs';

/* Names of other companies stand in plain text on a neutral tile: their own signs are not ours to draw. */

/** A tile with one or two short lines. */
function tile(width, height, text, { fill = colors.rest, color = colors.ink, size } = {}) {
  // A bar in the text parts the lines. An empty text still gives one empty row, which leaves just
  // the plate.
  const rows = text.split('|');
  // Without a given size, the text takes 42% of the height unless its longest row is too wide for
  // that. A tile of 110 by 96 with rows of 6 and 5 letters gets min(40.3, 159.5 / 6) = 26.6. An
  // empty text divides by zero, which gives Infinity, so the height decides.
  const fitting = size ?? Math.min(height * 0.42, (width * 1.45) / Math.max(...rows.map((row) => row.length)));
  // The baseline of the first row: the middle, lowered by about half a capital's height, then
  // raised by half of what the further rows take. At height 72 and size 20, two rows stand at 31.5
  // and 54.5.
  const first = height / 2 + fitting * 0.35 - ((rows.length - 1) * fitting * 1.15) / 2;
  // The plate must come before the labels, or it would cover them. Its corners follow the shorter
  // side, so wide and square tiles look alike.
  return (
    rect(0, 0, width, height, Math.min(width, height) * 0.14, fill) +
    rows.map((row, index) => label(width / 2, first + index * fitting * 1.15, row, { size: fitting, color })).join('')
  );
}

/** The services that a home can work with, each by what it is: a name would be too small to read. */
const partnerIcons = {
  'alexa-solid.png': interfaceGlyphs.speaker,
  'homekit.png': interfaceGlyphs.home,
  'icon_august.png': interfaceGlyphs.lock,
  'icon_ga.svg': interfaceGlyphs.speaker,
  'icon_ifttt.png': interfaceGlyphs.link,
  'icon_nest.png': interfaceGlyphs.home,
  'schlage.png': interfaceGlyphs.lock,
};
/**
 * A glyph of 32 units grows to 40 and moves by 12, so it lies from 12 to 52, in the middle of the
 * 64.
 */
const partnerTile = (glyph) => tile(64, 64, '') + drawGlyph(glyph, 'ink', 'translate(12 12) scale(1.25)');

/** The sign of the house: a lit bar, then the name. */
function logo(light, strong, bar = colors.green, color = colors.white) {
  // Both parts are spans of one label, so the strong part starts where the light one ends,
  // whatever its width. The space between the words must therefore be part of `light`.
  const name = `<tspan font-weight="400">${light}</tspan><tspan font-weight="600">${strong}</tspan>`;
  // The bar runs from 8 to 32, centred in the height of 40 that the callers use. They also choose
  // a width that holds the name.
  return (
    rect(2, 8, 7, 24, 3.5, bar) + label(20, 29, name, { size: 26, color, anchor: 'start', family: 'Source Sans Pro' })
  );
}

/** The launcher icon's drawing, in a square of 64: the bar as a switch that is on. */
export const appIconShapes = [
  [22, 10, 20, 44, 6, colors.white],
  [27.5, 16, 9, 20, 4.5, colors.green],
  [27.5, 43, 9, 3, 1.5, colors.edge],
];

/**
 * The ground comes first and the shapes lie on it. Radius 0 fills the square to its corners, 14
 * rounds it.
 */
export const appIcon = (radius) =>
  [[0, 0, 64, 64, radius, colors.wall], ...appIconShapes].map((shape) => rect(...shape)).join('');

/**
 * make-assets.mjs puts myharlund-browser-icon.png into the favicon and declares 128 pixels for it
 * there, so a change of its size has to be made in both places.
 */
const logos = {
  'harlund-short.png': raster(
    64,
    40,
    rect(2, 8, 7, 24, 3.5, colors.green) +
      label(38, 30, 'H', { size: 30, weight: 600, color: colors.white, family: 'Source Sans Pro' }),
  ),
  'hcs.png': raster(190, 40, logo('Harlund ', 'Cloud', '#3f7fae')),
  'myHarlund.png': raster(150, 40, logo('My ', 'Harlund'), 3),
  'myharlund-adaptive.png': raster(64, 64, appIcon(0), 3),
  'myharlund-browser-icon.png': raster(64, 64, appIcon(14), 2),
  'myharlund-header.png': raster(150, 40, logo('My ', 'Harlund')),
  'myharlund-home.png': raster(150, 40, logo('My ', 'Harlund', colors.green, colors.ink)),
  'myharlund-vector.svg': svg(64, 64, appIcon(14)),
  'nexara.png': raster(120, 40, logo('', 'Nexara', '#e8923a')),
  'zelmorin.png': raster(130, 40, logo('', 'Zelmorin', '#d3ba31')),
};

/**
 * The frame is inset by half a unit so that its stroke, one unit wide, stays whole inside 150 by
 * 44. Both texts start at 46, clear of the glyph, which ends near 35.
 */
const storeBadge = (caption, captionWidth, store, storeWidth) =>
  rect(0.5, 0.5, 149, 43, 6, colors.deep, `stroke="${colors.edge}"`) +
  drawGlyph(interfaceGlyphs.download, 'white-lit', 'translate(8 8) scale(.85)') +
  label(46, 17, caption, { size: 10, weight: 400, color: colors.white, anchor: 'start', width: captionWidth }) +
  label(46, 34, store, { size: 17, color: colors.white, anchor: 'start', width: storeWidth });

/**
 * These are bare pieces without an svg element, so that the list below can wrap them in either
 * format or move them inside a larger picture.
 */
export const storeBadges = {
  apple: storeBadge('Get the app in the', 80, 'App Store', 76),
  google: storeBadge('Get the app on', 67, 'Google Play', 90),
};

/** Sign-in buttons of the shop account: kind, colour, pressed or not. */
const signInTexts = { a: ['A', 46], login: ['Login', 97], 'login-with-amazon': ['Login with Amazon', 195] };
/**
 * Each entry is the fill and the text colour; the key becomes part of the file name.
 */
const signInColors = {
  'dark-grey': ['#4c565e', colors.white],
  gold: ['#f1be89', colors.ink],
  grey: ['#dfe1e3', colors.ink],
};
/**
 * Three kinds, three colours and two states make 18 pairs, such as a-gold-pressed.png. The pressed
 * look is a veil of ink over the finished button, so it has to be added last.
 */
const signInButtons = Object.entries(signInTexts).flatMap(([kind, [text, width]]) =>
  Object.entries(signInColors).flatMap(([color, [fill, ink]]) =>
    [false, true].map((pressed) => [
      `${kind}-${color}${pressed ? '-pressed' : ''}.png`,
      raster(
        width,
        46,
        rect(1, 1, width - 2, 44, 4, fill, `stroke="${colors.inkSoft}"`) +
          label(width / 2, 29, text, { size: 17, color: ink }) +
          (pressed ? rect(1, 1, width - 2, 44, 4, colors.ink, 'opacity=".25"') : ''),
      ),
    ]),
  ),
);

/**
 * Six rings around a point near the upper right corner, cut off by the picture's edge. The radius
 * grows from 30 to 200 while the opacity falls from 0.3 to 0.075; an eighth ring would get an
 * opacity below zero.
 */
const proCardMask = svg(
  340,
  200,
  lines(
    colors.white,
    1.5,
    [0, 1, 2, 3, 4, 5]
      .map((ring) => `<circle cx="300" cy="30" r="${30 + ring * 34}" opacity="${0.3 - ring * 0.045}"/>`)
      .join(''),
  ),
);

/**
 * The ending of a key matters: make-assets.mjs writes a JPEG for .jpg and a PNG for other rasters.
 */
const companies = {
  'ace-hardware.png': 'Ace|Hardware',
  'amazon-logo.png': 'Amazon',
  'august-logo.png': 'August',
  'best-buy-logo.png': 'Best Buy',
  'do-it-best.png': 'Do it Best',
  'hey-google-badge.png': 'Works with|Google Assistant',
  'home-depot.png': 'The Home|Depot',
  'smartthings-logo.png': 'SmartThings',
  'works-with-alexa.png': 'Works with|Alexa',
  'works-with-ifttt.jpg': 'Works with|IFTTT',
};
/**
 * Fixed sizes keep the names equally large across the row of tiles, where the fitting in tile()
 * would vary them with their length.
 */
const companyTile = (text) => tile(180, 72, text, { fill: '#ffffff', size: text.includes('|') ? 20 : 26 });

/**
 * The ending of each path must agree with its wrapper, svg() for .svg and raster() for the rest;
 * for partner icons the name itself decides. The padded store badge adds 10 on every side: 150 by
 * 44 becomes 170 by 64.
 */
export const brandPictures = [
  ...Object.entries(partnerIcons).map(([name, glyph]) => [
    `icons/${name}`,
    (name.endsWith('.svg') ? svg : raster)(64, 64, partnerTile(glyph)),
  ]),
  [
    'icons/harlund.png',
    raster(
      64,
      64,
      rect(0, 0, 64, 64, 9, colors.deep) +
        rect(14, 18, 8, 28, 4, colors.green) +
        label(40, 43, 'H', { size: 32, weight: 600, color: colors.white }),
    ),
  ],
  ['icons/myharlund.png', raster(64, 64, appIcon(14))],
  ...Object.entries(logos).map(([name, picture]) => [`logo/${name}`, picture]),
  ['pro/pro-card-app.png', raster(64, 64, appIcon(14))],
  ['pro/pro-card-mask.svg', proCardMask],
  ['store-badges/app-store-badge.svg', svg(150, 44, storeBadges.apple)],
  ['store-badges/app-store-badge.png', raster(150, 44, storeBadges.apple)],
  ['store-badges/google-play-badge.png', raster(170, 64, `<g transform="translate(10 10)">${storeBadges.google}</g>`)],
  ['store-badges/google-play-badge-trimmed.png', raster(150, 44, storeBadges.google)],
  ...['android', 'ios'].flatMap((platform) =>
    signInButtons.map(([name, picture]) => [`amazon/buttons/${platform}/${name}`, picture]),
  ),
  ['amazon/logo/amazon-alexa-logo-horizontal.png', raster(180, 48, tile(180, 48, 'Amazon Alexa'))],
  ['amazon/logo/amazon-alexa-logo-vertical.png', raster(110, 96, tile(110, 96, 'Amazon|Alexa'))],
  ...Object.entries(companies).map(([name, text]) => [
    `marketing-pages/landing/company-logos/${name}`,
    raster(180, 72, companyTile(text)),
  ]),
  ['marketing-pages/landing/company-logos/homekit-badge.svg', svg(180, 72, companyTile('Works with|HomeKit'))],
  [
    'marketing-pages/landing/company-logos/harlund-logo.svg',
    svg(
      180,
      72,
      rect(0, 0, 180, 72, 10, colors.white) +
        rect(32, 20, 9, 32, 4.5, colors.green) +
        label(54, 47, 'Harlund', { size: 30, weight: 600, anchor: 'start', width: 94 }),
    ),
  ],
  [
    'marketing-pages/integrations/august-logo-grey.png',
    raster(180, 54, tile(180, 54, 'August', { fill: 'none', color: '#7f8991', size: 30 })),
  ],
  [
    'marketing-pages/integrations/schlage-logo-transparent-bg.png',
    raster(180, 72, tile(180, 72, 'Schlage', { fill: 'none', size: 34 })),
  ],
  [
    'marketing-pages/integrations/works-with-my-harlund.png',
    raster(
      200,
      64,
      rect(0, 0, 200, 64, 8, colors.deep) +
        rect(18, 16, 8, 32, 4, colors.green) +
        label(40, 28, 'Works with', { size: 14, weight: 400, color: colors.white, anchor: 'start' }) +
        label(40, 48, 'My Harlund', { size: 21, color: colors.white, anchor: 'start' }),
    ),
  ],
];
