/*
 * Composes the pictures of the marketing pages from glyphs, device fronts and plain shapes. Nearly
 * every helper returns a string of SVG; at(), thing() and inColumns() place such strings, joining
 * them sets what covers what, and raster() or svg() closes a picture with its size. Finished
 * pieces such as the panel, the phone screens and the frame are reused in several pictures. All of
 * it is built once while the module loads, so constants must stand above their uses. The social
 * marks are read from node_modules by a relative path, so the script has to run from the folder
 * that holds it, and a missing mark stops the load.
 */
import { readFileSync } from 'node:fs';
import { activityGlyphs } from './activity-glyphs.mjs';
import { storeBadges } from './brands.mjs';
import { deviceGlyphs } from './device-glyphs.mjs';
import { deviceFronts } from './illustrations.mjs';
import { interfaceGlyphs } from './interface-glyphs.mjs';
import { colors, drawGlyph, glyphFile, label, lines, raster, rect, svg } from './svg.mjs';

/** A glyph as a thing in a picture: its middle at x, y, its height in the picture, lines of 4. */
const thing = (glyph, x, y, size, form = 'white-lit') =>
  drawGlyph(glyph, form, `translate(${x - size / 2} ${y - size / 2}) scale(${size / 32})`, (4 * 32) / size);

/** The same standing on the floor of a room. */
const standing = (glyph, x, size, form) => thing(glyph, x, 425 - size * 0.375, size, form);

/**
 * The width of 4 is the one thing() aims at, so hand-drawn strokes match the glyphs beside them.
 * For a glyph of size 64, thing() scales by 2 and asks for a width of 2, which comes out as 4.
 */
const line = (color, path, width = 4) => lines(color, width, `<path d="${path}"/>`);

/** A wide picture of a room: the wall, the floor, and what stands there. */
const room = (width, height, wall, floor, things) =>
  raster(
    width,
    height,
    rect(0, 0, width, height, 0, wall) + rect(0, height * 0.8, width, height * 0.2, 0, floor) + things.join(''),
    1,
  );

/**
 * Colours of a room as wall, then floor; the list at the end of the module takes the pair apart in
 * that order.
 */
const night = [colors.wall, colors.well];
const evening = ['#304c63', colors.deep];
/**
 * x, y is the top left corner. The frame is drawn last, so that its stroke, which lies half inside
 * and half outside the edge, covers the rim of the pane.
 */
const nightWindow = (x, y, size = 130) =>
  rect(x, y, size, size, 8, colors.deep) +
  thing(activityGlyphs.goodnight, x + size / 2, y + size / 2, size * 0.5, 'white-outline') +
  lines(colors.white, 4, `<rect x="${x}" y="${y}" width="${size}" height="${size}" rx="8"/>`);

/**
 * The key is the file name, and the things are painted in order on 1200 × 500. The floor begins at
 * 0.8 × 500 = 400. standing() puts the middle at 425 - 0.375 × size, so the point at 28 of a
 * glyph's 32 units lands at y = 425 whatever the size, and things of different heights share one
 * floor line.
 */
const rooms = {
  'living-room': [
    night,
    [
      nightWindow(180, 90),
      standing(interfaceGlyphs['living-room'], 520, 230, 'white-outline'),
      standing(deviceGlyphs['floor-lamp'], 760, 290),
      standing(deviceGlyphs.fireplace, 1000, 230, 'white-outline'),
    ],
  ],
  kitchen: [
    evening,
    [
      ...[260, 520, 780].map((x) => thing(deviceGlyphs.pendant, x, 120, 190)),
      standing(interfaceGlyphs.kitchen, 400, 120, 'white-outline'),
      standing(deviceGlyphs.coffee, 700, 110, 'white-outline'),
      nightWindow(960, 110),
    ],
  ],
  bedroom: [
    night,
    [
      nightWindow(200, 80),
      standing(activityGlyphs.sleep, 600, 290, 'white-outline'),
      standing(deviceGlyphs['table-lamp'], 900, 130),
    ],
  ],
  porch: [
    evening,
    [
      standing(activityGlyphs.home, 460, 380),
      standing(deviceGlyphs['outdoor-lamp'], 800, 260, 'white-outline'),
      standing(deviceGlyphs.tree, 1000, 230, 'white-outline'),
    ],
  ],
};

/** A band of devices behind the title of a page, faint enough for words to stand on it. */
const band = (glyphs) =>
  raster(
    1200,
    360,
    rect(0, 0, 1200, 360, 0, colors.well) +
      '<g opacity=".2">' +
      glyphs
        .map((glyph, index) =>
          thing(glyph, 110 + index * 196, index % 2 ? 220 : 140, 110, index === 3 ? 'white-lit' : 'gray'),
        )
        .join('') +
      '</g>',
    1,
  );

/** A device as it is sold: white, on its own. */
const front = (kind) => {
  // An unknown kind gives undefined here, and taking it apart throws while the module loads.
  const { drawing, light } = deviceFronts[kind];
  // The paler lines go first, then the first line left is the shell. The bridge has five lines:
  // its two arcs are dropped, one becomes the shell and two stay inside. Lines are not trimmed
  // here, so the drawings must have no indentation.
  const [shell, ...inside] = drawing.split('\n').filter((path) => !path.startsWith('- '));
  // The white shell has to come before the parts inside it, or its fill would hide them. The lamp
  // is last and switches off the stroke that the other shapes take from lines().
  return lines(
    colors.inkSoft,
    3,
    `<path d="${shell}" fill="${colors.white}"/>${inside.map((path) => `<path d="${path}"/>`).join('')}<circle cx="${light[0]}" cy="${light[1]}" r="4" fill="${colors.green}" stroke="none"/>`,
  );
};
/**
 * The fronts keep the 240 × 208 frame of the illustrations, so they need no shift here.
 */
const product = (kind) => raster(240, 208, front(kind), 1.5);
/**
 * The content is scaled about its own origin and then moved, so x and y are in units of the
 * surrounding picture and are not multiplied. With at(216, -22, 1.15, …) a point at 56 56 lands at
 * 280.4 42.4.
 */
const at = (x, y, scale, content) => `<g transform="translate(${x} ${y}) scale(${scale})">${content}</g>`;

/**
 * Gives a whole circle element, unlike the disc of illustrations.mjs, which gives path data.
 * `attributes` goes in as raw text, usually from rim().
 */
const disc = (x, y, radius, fill, attributes = '') =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}" ${attributes}/>`;
/**
 * The fill is solid and hides what was drawn before, which is how the arms of the sofa cover the
 * ends of its seat.
 */
const outlined = (fill, path) => lines(colors.white, 4, `<path d="${path}" fill="${fill}"/>`);
/**
 * Returns attributes, not an element, for the last argument of rect() and disc(). The stroke
 * straddles the edge, so half of its width falls outside the shape.
 */
const rim = (color, width = 4) => `stroke="${color}" stroke-width="${width}"`;
/**
 * Nearly transparent, so what lies beneath stays visible, while anything drawn afterwards covers
 * it.
 */
const beam = (path) => `<path d="${path}" fill="${colors.glow}" opacity=".14"/>`;
/**
 * Here x is the left end of the text, so names of different lengths line up in a column.
 */
const words = (x, y, text, size, color = colors.ink, weight = 500) =>
  label(x, y, text, { size, color, weight, anchor: 'start' });

/** The breaker panel with its door off, 200 × 300: the main breaker over two rows of six. */
const panel =
  rect(0, 0, 200, 300, 12, colors.white, rim(colors.inkSoft, 3)) +
  rect(16, 16, 168, 268, 6, colors.rest) +
  rect(68, 28, 64, 34, 4, colors.deep) +
  rect(88, 38, 24, 14, 2, colors.white) +
  [0, 1, 2, 3, 4, 5]
    .flatMap((row) =>
      [28, 104].map((x, column) =>
        at(
          x,
          76 + row * 34,
          1,
          rect(0, 0, 68, 27, 4, colors.white, rim(colors.inkSoft, 2)) +
            rect(column ? 8 : 38, 8, 22, 11, 2, colors.inkSoft) +
            disc(column ? 55 : 13, 13.5, 3.5, colors.green),
        ),
      ),
    )
    .join('');

/**
 * The knob has a radius of 5.5 in a track 15 high, which leaves 2 all round. Its middle lies 7.5
 * from either end, hence 28 - 7.5 = 20.5 when on.
 */
const toggle = (x, y, isOn) =>
  rect(x, y, 28, 15, 7.5, colors.deep) + disc(x + (isOn ? 20.5 : 7.5), y + 7.5, 5.5, isOn ? colors.green : colors.rest);

/** A device as the app shows it, 80 × 66. */
const devicePlate = (glyph, name, status) =>
  rect(0, 0, 80, 66, 5, status === 'Off' ? colors.rest : colors.white) +
  drawGlyph(glyph, status === 'Off' ? 'off' : 'on', 'translate(6 6) scale(.75)') +
  words(8, 46, name, 10) +
  words(8, 58, status, 8, colors.inkSoft, 400);
/**
 * The status must be exactly 'Off' to turn a plate grey; any other text counts as on. These six
 * fill two rows of three on the laptop, and the phone adds two more for four rows of two.
 */
const devicePlates = [
  devicePlate(deviceGlyphs['floor-lamp'], 'Floor Lamp', 'On, 40%'),
  devicePlate(deviceGlyphs['ceiling-fan'], 'Ceiling Fan', 'On, Med'),
  devicePlate(deviceGlyphs.bulb, 'Hallway', 'Off'),
  devicePlate(deviceGlyphs.coffee, 'Coffee Maker', 'Off'),
  devicePlate(deviceGlyphs.pendant, 'Kitchen', 'On, 75%'),
  devicePlate(deviceGlyphs['sconce-outdoor'], 'Porch Light', 'On'),
];
/**
 * Fills row by row. `width` and `height` are the steps from cell to cell, gap included: 87 for a
 * plate of 80 leaves 7. With three columns, index 5 goes to column 2 of row 1, at 174 73. With a
 * single column the remainder is always 0, so callers pass a width of 0.
 */
const inColumns = (columns, width, height, cells) =>
  cells.map((cell, index) => at((index % columns) * width, Math.floor(index / columns) * height, 1, cell)).join('');

/** A screen of the app in small, for the phone frame; `tab` is the selected one of the tab bar. */
const phoneScreen = (title, tab, content) =>
  rect(3, 3, 189, 412, 24, colors.wall) +
  label(97, 50, title, { size: 14, color: colors.white }) +
  at(14, 66, 1, content) +
  `<path d="M3 374h189v17a24 24 0 0 1-24 24H27a24 24 0 0 1-24-24z" fill="${colors.white}"/>` +
  rect(25 + tab * 42, 374, 18, 3, 1.5, colors.green) +
  [interfaceGlyphs.home, interfaceGlyphs.activity, interfaceGlyphs.schedule, interfaceGlyphs.menu]
    .map((glyph, index) =>
      drawGlyph(glyph, index === tab ? 'on' : 'off', `translate(${24 + index * 42} 383) scale(.62)`),
    )
    .join('');

/**
 * Each key is a file name. phoneScreen() puts the content at 14 66, so 167 is the usable width
 * that leaves 14 on the right of 195, and two plates of 80 with their gap fill it. The tab bar
 * starts at 374: three activity rows end at 66 + 3 × 99 - 7 = 356. In the advanced settings the
 * third value is both the knob's x and the length of the green bar, whose end the knob covers.
 */
const screens = {
  activities: phoneScreen(
    'Activities',
    1,
    inColumns(
      2,
      87,
      99,
      [
        ['good-morning', 'Good Morning'],
        ['dinner', 'Dinner'],
        ['movie', 'Movie Night'],
        ['reading', 'Reading'],
        ['party', 'Party'],
        ['goodnight', 'Goodnight'],
      ].map(
        ([glyph, name]) =>
          rect(0, 0, 80, 92, 5, colors.white) +
          drawGlyph(activityGlyphs[glyph], 'on', 'translate(20 16) scale(1.25)') +
          label(40, 75, name, { size: 10 }),
      ),
    ),
  ),
  'advanced-settings': phoneScreen(
    'Advanced Settings',
    0,
    inColumns(
      1,
      0,
      59,
      [
        ['Fade On Rate', '2 s', 50],
        ['Fade Off Rate', '5 s', 95],
        ['Preset Level', '75%', 122],
        ['Minimum Level', '10%', 24],
        ['Auto Shutoff', '1 h', 76],
      ].map(
        ([name, value, knob]) =>
          words(2, 16, name, 11, colors.white, 400) +
          label(165, 16, value, { size: 11, color: colors.white, anchor: 'end' }) +
          rect(2, 31, 163, 4, 2, colors.deep) +
          rect(2, 31, knob, 4, 2, colors.green) +
          disc(knob, 33, 8, colors.white, rim(colors.deep, 1.5)),
      ),
    ),
  ),
  schedules: phoneScreen(
    'Schedules',
    2,
    inColumns(
      1,
      0,
      74,
      [
        ['Wake Up', '6:30 AM', 'Weekdays', true],
        ['Porch Light', 'Sunset', 'Every day', true],
        ['Garden', '8:00 PM', 'Weekends', false],
        ['Lights Out', '10:45 PM', 'Every day', true],
      ].map(
        ([name, time, days, isOn]) =>
          rect(0, 0, 167, 67, 5, isOn ? colors.white : colors.rest) +
          words(10, 18, name, 10) +
          label(10, 40, time, { size: 18, weight: 600, family: 'Source Sans Pro', anchor: 'start' }) +
          words(10, 56, days, 9, colors.inkSoft, 400) +
          toggle(129, 26, isOn),
      ),
    ),
  ),
};
/**
 * Has no fill and shares the 195 × 418 coordinates of the screens, so it can be laid over a screen
 * at the same origin. It must come after the screen to cover its edges.
 */
const frame =
  rect(4, 4, 187, 410, 24, 'none', rim(colors.deep, 7)) +
  rect(1, 1, 193, 416, 27, 'none', rim(colors.edge, 1.5)) +
  rect(72, 14, 51, 10, 5, colors.deep);

/**
 * The path is in picture coordinates, so x, y must be worked out from it: the body of the first
 * bubble spans 180 to 324 and 96 to 204, which gives 252 150. The tail does not count.
 */
const bubble = (path, x, y, glyph) => outlined(colors.well, path) + thing(glyph, x, y, 64, 'white-outline');

/** The pictures of the landing page's slides, 720 × 500. A narrow window shows their middle only, from 160 to 560. */
const slides = [
  [
    nightWindow(190, 90, 130),
    beam('M432 200h136l44 232H388z'),
    outlined(colors.well, 'M186 380v-86a22 22 0 0 1 22-22h184a22 22 0 0 1 22 22v86z'),
    outlined(colors.well, 'M170 408v-70a19 19 0 0 1 38 0v22h184v-22a19 19 0 0 1 38 0v70z'),
    line(colors.white, 'M300 272v88M194 408v22M406 408v22M500 200v230M466 430h68'),
    outlined(colors.glow, 'M462 104h76l30 96H432z'),
  ],
  [
    at(
      370,
      62,
      0.9,
      phoneScreen(
        'Home',
        0,
        inColumns(2, 87, 73, [
          ...devicePlates,
          devicePlate(deviceGlyphs['table-lamp'], 'Bedside', 'Off'),
          devicePlate(deviceGlyphs.garage, 'Garage', 'On'),
        ]),
      ) + frame,
    ),
    bubble(
      'M196 96h112a16 16 0 0 1 16 16v76a16 16 0 0 1-16 16h-78l-30 24v-24h-4a16 16 0 0 1-16-16v-76a16 16 0 0 1 16-16z',
      252,
      150,
      interfaceGlyphs.help,
    ),
    outlined(
      colors.well,
      'M216 246h112a16 16 0 0 1 16 16v76a16 16 0 0 1-16 16h-4v24l-30-24h-78a16 16 0 0 1-16-16v-76a16 16 0 0 1 16-16z',
    ),
    thing(deviceGlyphs.bulb, 272, 300, 72),
  ],
  [
    disc(360, 228, 150, 'none', `${rim(colors.edge, 3)} stroke-dasharray="1 11" stroke-linecap="round"`),
    thing(activityGlyphs.home, 360, 224, 150),
    ...[
      deviceGlyphs['voice-dimmer'],
      interfaceGlyphs.lock,
      deviceGlyphs.garage,
      deviceGlyphs['ceiling-fan'],
      interfaceGlyphs.phone,
    ].map((glyph, index) => {
      // Five things share the circle, so each step is 72 degrees; another number of glyphs needs
      // another divisor.
      const angle = (index * 2 * Math.PI) / 5;
      // Sine for x and minus cosine for y start at the top and go clockwise: index 0 lies at 360
      // 78, index 1 at about 502.7 181.6. Centre and radius repeat those of the dotted circle
      // above and must change with it.
      const [x, y] = [360 + 150 * Math.sin(angle), 228 - 150 * Math.cos(angle)];
      // The filled disc hides the dotted circle behind it, so the dots seem to run from one thing
      // to the next.
      return disc(x, y, 44, colors.well, rim(colors.white)) + thing(glyph, x, y, 54, 'white-outline');
    }),
  ],
  [
    rect(184, 160, 352, 236, 14, colors.deep, rim(colors.white)),
    rect(206, 177, 5, 16, 2.5, colors.green),
    words(218, 190, 'My Harlund', 14, colors.white),
    at(206, 210, 1.21, inColumns(3, 87, 73, devicePlates)),
    outlined(colors.well, 'M160 396h400v6a16 16 0 0 1-16 16H176a16 16 0 0 1-16-16z'),
    beam('M318 96h84l30 62H288z'),
    line(colors.white, 'M360 0v52'),
    outlined(colors.glow, 'M314 96a46 44 0 0 1 92 0z'),
  ],
  [
    line(colors.edge, 'M410 0v70M450 0v70M490 0v70'),
    at(350, 70, 1, panel),
    outlined(colors.well, 'M180 366h150v56a8 8 0 0 1-8 8H188a8 8 0 0 1-8-8z'),
    line(colors.white, 'M180 390h150M216 384v14M294 384v14'),
    outlined(colors.glow, 'M203 354a52 56 0 0 1 104 0h12v12H191v-12z'),
    line(colors.white, 'M241 300v30M269 300v30'),
    thing(interfaceGlyphs.tools, 250, 180, 120, 'white-outline'),
  ],
];
/**
 * The floor starts at 400 of 500, the same share as in room(), and both grounds come before the
 * things that stand on them.
 */
const slide = (things) =>
  raster(720, 500, rect(0, 0, 720, 500, 0, colors.wall) + rect(0, 400, 720, 100, 0, colors.well) + things.join(''));

/** One bow of a string of lights; side by side they make the whole string. */
const lights = svg(
  320,
  110,
  line(colors.wall, 'M0 12q160 96 320 0', 2) +
    [40, 120, 200, 280]
      .map((x) => {
        // Follows the curve of the string: its control point lies midway, so x grows evenly and
        // the sag is 2 × 96 × t × (1 - t) with t = x / 320. At x = 40 that is 21, so y = 33; at
        // 120 it is 45, so y = 57. A change to the path must be repeated here.
        const y = 12 + 192 * (x / 320) * (1 - x / 320);
        // Halo, socket and bulb are drawn in that order, so the faint halo stays behind. It
        // reaches y + 34, at most 91 of the 110 available.
        return (
          disc(x, y + 17, 17, colors.glow, 'opacity=".08"') +
          rect(x - 3, y, 6, 11, 1, colors.wall) +
          disc(x, y + 17, 7, colors.glow)
        );
      })
      .join(''),
  'width="320" height="110"',
);

/** The same marks as in the web footer. */
const socialMark = (network) =>
  raster(
    24,
    24,
    readFileSync(`node_modules/ionicons/dist/svg/logo-${network}.svg`, 'utf8').replace(
      '<svg ',
      `<svg fill="${colors.white}" `,
    ),
    3,
  );

/**
 * Made for two glyphs: with middles at 90 and 260 and a size of 150 they leave 15 at either side
 * of 350. A third would have its middle at 430, outside the picture.
 */
const partnerScene = (...glyphs) =>
  raster(350, 260, glyphs.map((glyph, index) => thing(glyph, 90 + index * 170, 130, 150, 'on')).join(''), 1);

/**
 * The fronts carry empty space from their 240 × 208 frame, so the offsets look odd: with -22 the
 * breaker's box still begins at y = 42.4. The result is made once and listed under two paths
 * below.
 */
const loadCenter = raster(
  480,
  310,
  at(30, 5, 1, panel) + at(216, -22, 1.15, front('breaker')) + at(216, 106, 1.15, front('bridge')),
);

/**
 * Pairs of path and picture for the Map in manifest.mjs. Slides are numbered by their place in
 * `slides`, from carousel-1, so moving one renames its file. In the product collage each front is
 * scaled by 1.35, which makes a wall plate of 92 about 124 wide in a step of 140, and -92 brings
 * the first plate to x = 7.9; odd ones sit 36 higher. In the app showcase the screen comes before
 * its frame, and phones at 8 and 227 leave 8 at both sides of 430.
 */
export const marketingPictures = [
  ['marketing-pages/prev-arrow.svg', glyphFile(interfaceGlyphs['arrow-back'], 'white-outline')],
  ['marketing-pages/next-arrow.svg', glyphFile(interfaceGlyphs['arrow-forward'], 'white-outline')],
  ...['facebook', 'instagram', 'pinterest', 'twitter', 'youtube'].map((network) => [
    `marketing-pages/${network}.png`,
    socialMark(network),
  ]),
  ...slides.map((things, index) => [`marketing-pages/landing/carousel-${index + 1}.jpg`, slide(things)]),
  ['marketing-pages/landing/lights.svg', lights],
  ...Object.entries(rooms).map(([name, [[wall, floor], things]]) => [
    `marketing-pages/landing/${name}.jpg`,
    room(1200, 500, wall, floor, things),
  ]),
  ...Object.entries(screens).map(([name, screen]) => [`marketing-pages/landing/${name}.png`, raster(195, 418, screen)]),
  ['marketing-pages/landing/phone-frame.png', raster(195, 418, frame)],
  [
    'marketing-pages/landing/app-showcase-v2.jpg',
    raster(
      430,
      430,
      rect(0, 0, 430, 430, 0, colors.wall) +
        at(8, 6, 1, screens.schedules + frame) +
        at(227, 6, 1, screens.activities + frame),
    ),
  ],
  ['marketing-pages/landing/app-store-badge-apple.png', raster(150, 44, storeBadges.apple, 3)],
  ['marketing-pages/landing/app-store-badge.png', raster(150, 44, storeBadges.google, 3)],
  ['marketing-pages/landing/hlc-collage.png', loadCenter],
  [
    'marketing-pages/landing/product-collage-mh3.png',
    raster(
      700,
      250,
      ['switch', 'fan-speed', '4btn', 'voice-dimmer', 'receptacle']
        .map((kind, index) => at(index * 140 - 92, index % 2 ? -34 : 2, 1.35, front(kind)))
        .join(''),
    ),
  ],
  [
    'marketing-pages/products/products-header-v2.jpg',
    band([
      deviceGlyphs.switch,
      deviceGlyphs.plugin,
      deviceGlyphs['ceiling-fan'],
      deviceGlyphs.bulb,
      deviceGlyphs.dimmer,
      deviceGlyphs.receptacle,
    ]),
  ],
  ['marketing-pages/products/VoiceDimmer@2x.png', product('voice-dimmer')],
  ['marketing-pages/products/4button@2x.png', product('4btn')],
  ['marketing-pages/products/dimmer-switch-updated.png', product('fan-speed')],
  ['marketing-pages/products/switch@2x.png', product('switch')],
  ['marketing-pages/products/fanspeedcontroller.png', product('fan-speed')],
  ['marketing-pages/products/tamper-resistant-outlet.png', product('receptacle')],
  [
    'marketing-pages/products/plug+outlet@2x.png',
    raster(360, 208, at(-30, 0, 1, front('receptacle')) + at(130, 0, 1, front('plugin')), 1.5),
  ],
  [
    'marketing-pages/products/plug-in-dimmer.jpg',
    raster(240, 208, rect(0, 0, 240, 208, 0, colors.white) + front('plugin'), 1.5),
  ],
  ['marketing-pages/products/bridge.png', product('bridge')],
  ['marketing-pages/products/hlc-collage.png', loadCenter],
  ['marketing-pages/products/breaker.png', product('breaker')],
  [
    'marketing-pages/products/roamwell-companions.png',
    raster(
      400,
      208,
      at(-30, 0, 1, front('switch')) + at(80, 0, 1, front('4btn')) + at(190, 0, 1, front('fan-speed')),
      1.5,
    ),
  ],
  [
    'marketing-pages/integrations/integrations-masthead.png',
    band([
      interfaceGlyphs.lock,
      deviceGlyphs.bridge,
      interfaceGlyphs.integrations,
      activityGlyphs.home,
      interfaceGlyphs.phone,
      deviceGlyphs.garage,
    ]),
  ],
  [
    'marketing-pages/integrations/newest-amazon-products.png',
    partnerScene(deviceGlyphs['voice-dimmer'], deviceGlyphs.bulb),
  ],
  [
    'marketing-pages/integrations/newest-google-products.png',
    partnerScene(deviceGlyphs.bridge, deviceGlyphs['table-lamp']),
  ],
  ['marketing-pages/integrations/apple-products.png', partnerScene(interfaceGlyphs.phone, activityGlyphs.home)],
  [
    'marketing-pages/integrations/schlage-lock-transparent-bg-cropped.png',
    partnerScene(interfaceGlyphs.room, interfaceGlyphs.lock),
  ],
  [
    'marketing-pages/integrations/newest-ifttt.jpg',
    raster(
      350,
      260,
      rect(0, 0, 350, 260, 0, colors.white) +
        thing(interfaceGlyphs.location, 90, 130, 120, 'on') +
        thing(deviceGlyphs['sconce-outdoor'], 260, 130, 130, 'on') +
        line(colors.inkSoft, 'M160 130h34M184 118l12 12-12 12'),
      1.5,
    ),
  ],
  [
    'marketing-pages/support/marketing-support-banner.png',
    band([
      interfaceGlyphs.help,
      interfaceGlyphs.phone,
      activityGlyphs.reading,
      deviceGlyphs.bulb,
      interfaceGlyphs.support,
      interfaceGlyphs.tools,
    ]),
  ],
  ['marketing-pages/support/lightbulb.svg', glyphFile(deviceGlyphs.bulb, 'on')],
  ['marketing-pages/support/open-book.svg', glyphFile(activityGlyphs.reading, 'on')],
  ['marketing-pages/support/phone.svg', glyphFile(interfaceGlyphs.phone, 'on')],
];
