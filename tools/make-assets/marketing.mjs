import { activityGlyphs } from './activity-glyphs.mjs';
import { storeBadges } from './brands.mjs';
import { deviceGlyphs } from './device-glyphs.mjs';
import { deviceFronts } from './illustrations.mjs';
import { interfaceGlyphs } from './interface-glyphs.mjs';
import { colors, drawGlyph, glyphFile, label, lines, raster, rect } from './svg.mjs';

/** A glyph as a thing in a picture: its middle at x, y, its height in the picture, lines of 4. */
const thing = (glyph, x, y, size, form = 'white-lit') =>
  drawGlyph(glyph, form, `translate(${x - size / 2} ${y - size / 2}) scale(${size / 32})`, (4 * 32) / size);

/** The same standing on the floor of a room. */
const standing = (glyph, x, size, form) => thing(glyph, x, 425 - size * 0.375, size, form);

const line = (color, path, width = 4) => lines(color, width, `<path d="${path}"/>`);

/** A wide picture of a room: the wall, the floor, and what stands there. The left part stays empty for the words of the page. */
const room = (width, height, wall, floor, things) =>
  raster(
    width,
    height,
    rect(0, 0, width, height, 0, wall) + rect(0, height * 0.8, width, height * 0.2, 0, floor) + things.join(''),
    1,
  );

const night = [colors.wall, colors.well];
const evening = ['#304c63', colors.deep];
const nightWindow = (x, y, size = 130) =>
  rect(x, y, size, size, 8, colors.deep) +
  thing(activityGlyphs.goodnight, x + size / 2, y + size / 2, size * 0.5, 'white-outline') +
  lines(colors.white, 4, `<rect x="${x}" y="${y}" width="${size}" height="${size}" rx="8"/>`);

const rooms = {
  'carousel-1': [
    night,
    [
      nightWindow(560, 90),
      standing(interfaceGlyphs['living-room'], 800, 230, 'white-outline'),
      standing(deviceGlyphs['floor-lamp'], 1010, 290),
    ],
  ],
  'carousel-2': [
    evening,
    [
      thing(interfaceGlyphs.support, 720, 170, 170, 'white-outline'),
      thing(interfaceGlyphs.phone, 960, 270, 290, 'white-outline'),
      thing(deviceGlyphs.bulb, 960, 260, 110),
    ],
  ],
  'carousel-3': [
    night,
    [
      line(colors.edge, 'M720 250H1060M890 110V390'),
      ...[
        [deviceGlyphs.bridge, 890, 250],
        [deviceGlyphs['floor-lamp'], 700, 250],
        [deviceGlyphs['ceiling-fan'], 1080, 250],
        [interfaceGlyphs.lock, 890, 90],
        [deviceGlyphs.garage, 890, 410],
      ].map(
        ([glyph, x, y]) =>
          `<circle cx="${x}" cy="${y}" r="66" fill="${colors.well}" stroke="${colors.white}" stroke-width="4"/>${thing(glyph, x, y, 76)}`,
      ),
    ],
  ],
  'carousel-4': [
    evening,
    [
      nightWindow(1000, 70, 120),
      standing(interfaceGlyphs.office, 800, 330, 'white-outline'),
      thing(activityGlyphs.home, 800, 265, 120),
      standing(deviceGlyphs['architect-lamp'], 1060, 190),
    ],
  ],
  'carousel-5': [
    night,
    [
      thing(interfaceGlyphs.installer, 720, 260, 230),
      thing(deviceGlyphs['load-center'], 960, 250, 280, 'white-outline'),
      thing(interfaceGlyphs.tools, 1110, 330, 130, 'white-outline'),
    ],
  ],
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

/** A band of devices behind the title of a page. */
const band = (glyphs) =>
  raster(
    1200,
    360,
    rect(0, 0, 1200, 360, 0, colors.well) +
      glyphs
        .map((glyph, index) =>
          thing(glyph, 110 + index * 196, index % 2 ? 220 : 140, 110, index === 3 ? 'white-lit' : 'gray'),
        )
        .join(''),
    1,
  );

/** A device as it is sold: white, on its own. */
const front = (kind) => {
  const { drawing, light } = deviceFronts[kind];
  const [shell, ...inside] = drawing.split('\n').filter((path) => !path.startsWith('- '));
  return lines(
    colors.inkSoft,
    3,
    `<path d="${shell}" fill="${colors.white}"/>${inside.map((path) => `<path d="${path}"/>`).join('')}<circle cx="${light[0]}" cy="${light[1]}" r="4" fill="${colors.green}" stroke="none"/>`,
  );
};
const product = (kind) => raster(240, 208, front(kind), 1.5);
const at = (x, y, scale, content) => `<g transform="translate(${x} ${y}) scale(${scale})">${content}</g>`;

/** The breaker panel: the glyph's plate, 20 × 26 of its 32, filled white. */
const panel = (x, y, height) => {
  const scale = height / 26;
  const transform = `translate(${x - 6 * scale} ${y - 3 * scale}) scale(${scale})`;
  return (
    rect(x, y, 20 * scale, height, 3 * scale, colors.white) +
    drawGlyph(deviceGlyphs['load-center'], 'off', transform, 0.4)
  );
};

/** A screen of the app in small, for the phone frame. */
const phoneScreen = (title, rows) =>
  rect(0, 0, 195, 418, 22, colors.wall) +
  label(97, 46, title, { size: 15, color: colors.white }) +
  rows
    .map(([glyph, name, note], index) => {
      const y = 70 + index * 66;
      return (
        rect(14, y, 167, 56, 6, colors.white) +
        drawGlyph(glyph, 'on', `translate(24 ${y + 12})`) +
        label(66, y + 26, name, { size: 12, anchor: 'start' }) +
        label(66, y + 42, note, { size: 10, weight: 400, color: colors.inkSoft, anchor: 'start' })
      );
    })
    .join('');

const screens = {
  activities: phoneScreen('Activities', [
    [activityGlyphs['good-morning'], 'Good Morning', '6 devices'],
    [activityGlyphs.movie, 'Movie Night', '4 devices'],
    [activityGlyphs.dinner, 'Dinner', '3 devices'],
    [activityGlyphs.goodnight, 'Goodnight', '9 devices'],
  ]),
  'advanced-settings': phoneScreen('Advanced Settings', [
    [deviceGlyphs.dimmer, 'Fade On Rate', '2 seconds'],
    [deviceGlyphs['led-bulb'], 'Bulb Type', 'LED'],
    [interfaceGlyphs.timer, 'Auto Shutoff', '1 hour'],
    [deviceGlyphs.switch, 'Status LED', 'Locator Mode'],
  ]),
  schedules: phoneScreen('Schedules', [
    [interfaceGlyphs.sunrise, '6:30 AM', 'Porch off, weekdays'],
    [interfaceGlyphs.sunset, 'Sunset', 'Garden on, every day'],
    [interfaceGlyphs.schedule, '10:45 PM', 'All lights off'],
  ]),
};
const frame = `<rect x="3" y="3" width="189" height="412" rx="24" fill="none" stroke="${colors.deep}" stroke-width="6"/>${rect(72, 12, 51, 8, 4, colors.deep)}`;

const partnerScene = (...glyphs) =>
  raster(350, 260, glyphs.map((glyph, index) => thing(glyph, 90 + index * 170, 130, 150, 'on')).join(''), 1);

const loadCenter = raster(
  520,
  340,
  panel(40, 20, 300) + at(250, 40, 0.8, front('breaker')) + at(330, 170, 0.7, front('bridge')),
  1,
);

export const marketingPictures = [
  ['marketing-pages/prev-arrow.svg', glyphFile(interfaceGlyphs['arrow-back'], 'white-outline')],
  ['marketing-pages/next-arrow.svg', glyphFile(interfaceGlyphs['arrow-forward'], 'white-outline')],
  ...Object.entries(rooms).map(([name, [[wall, floor], things]]) => [
    `marketing-pages/landing/${name}.jpg`,
    room(1200, 500, wall, floor, things),
  ]),
  ...Object.entries(screens).map(([name, screen]) => [`marketing-pages/landing/${name}.png`, raster(195, 418, screen)]),
  ['marketing-pages/landing/phone-frame.png', raster(195, 418, frame)],
  [
    'marketing-pages/landing/app-showcase-v2.jpg',
    raster(
      500,
      440,
      rect(0, 0, 500, 440, 0, colors.ivory) +
        at(40, 12, 1, screens.schedules + frame) +
        at(265, 12, 1, screens.activities + frame),
      1.5,
    ),
  ],
  ['marketing-pages/landing/app-store-badge-apple.png', raster(150, 44, storeBadges.apple)],
  ['marketing-pages/landing/app-store-badge.png', raster(150, 44, storeBadges.google)],
  ['marketing-pages/landing/hlc-collage.png', loadCenter],
  [
    'marketing-pages/landing/product-collage-mh3.png',
    raster(
      760,
      350,
      ['plugin', 'switch', 'fan-speed', '4btn', 'receptacle']
        .map((kind, index) => at(index * 130, index % 2 ? 20 : 90, 1.1, front(kind)))
        .join(''),
      1,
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
      rect(0, 0, 350, 260, 0, colors.ivory) +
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
