/*
 * Turns the glyphs of the three glyph modules into icon files and lists them as pairs of a
 * relative path and a file. A glyph is text in the notation of device-glyphs.mjs; glyphFile() and
 * discFile() make a whole SVG of it in a named form, while drawGlyph() gives a piece to be set
 * into a larger drawing. Most tables here map a part of the file name to a glyph, so a key decides
 * the path and a value the look. An SVG stays a string, which make-assets.mjs writes as it is;
 * png() wraps it in an object, which sends it through the browser.
 */
import { activityGlyphs } from './activity-glyphs.mjs';
import { deviceGlyphs } from './device-glyphs.mjs';
import { interfaceGlyphs as glyphs } from './interface-glyphs.mjs';
import { colors, discFile, drawGlyph, glyphFile, lines, svg } from './svg.mjs';

/**
 * Puts the transform behind every line of a glyph, since each line is a stroke of its own: `M3.5
 * 26h25` becomes `M3.5 26h25@translate(9 3) scale(.8)`. With the m flag, $ matches at each line
 * end. Without the trim, the empty first line of a template string would get a transform too.
 */
const moved = (glyph, transform) => glyph.trim().replace(/$/gm, `@${transform}`);
/**
 * Width and height are the pixels of the finished picture, not the units of the drawing: the
 * browser's page stretches the svg element to them, so a glyph of 32 units can fill 96 pixels.
 * Without a height the picture is square. No isOpaque is set, so the background stays transparent.
 */
const png = (content, width, height = width) => ({ content, width, height });

/** Device icons: a folder a name, three forms each. */
const devices = Object.entries(deviceGlyphs).flatMap(([name, glyph]) =>
  ['off', 'on', 'white-outline'].map((form) => [`icons/icon-${name}/icon-${name}-${form}.svg`, glyphFile(glyph, form)]),
);

/**
 * The path carries no form, as there is just one: `movie` becomes activities/movie.svg. A new key
 * among the activity glyphs is enough for a new file.
 */
const activities = Object.entries(activityGlyphs).map(([name, glyph]) => [
  `activities/${name}.svg`,
  glyphFile(glyph, 'on'),
]);

/**
 * The key is the tab's name in the file, the value its glyph, and the two may differ: the breaker
 * tab shows the load center of the device glyphs.
 */
const tabs = {
  activity: glyphs.activity,
  breaker: deviceGlyphs['load-center'],
  home: glyphs.home,
  schedule: glyphs.schedule,
};
/**
 * Two files a tab, such as icons/tab-icon-breaker-off.svg and icons/tab-icon-breaker-on.svg.
 */
const tabIcons = Object.entries(tabs).flatMap(([name, glyph]) =>
  ['off', 'on'].map((form) => [`icons/tab-icon-${name}-${form}.svg`, glyphFile(glyph, form)]),
);

/**
 * Here the states are named otherwise than for the tabs above: the plain name is the "off" form
 * and "-selected" the "on" form. Scenes take the activity glyph. Menu and add have no selected
 * file.
 */
const bottomNavigation = [
  ...Object.entries({ home: glyphs.home, scenes: glyphs.activity, schedule: glyphs.schedule }).flatMap(
    ([name, glyph]) => [
      [`icons/bottom-nav/glyph-24px-${name}.svg`, glyphFile(glyph, 'off')],
      [`icons/bottom-nav/glyph-24px-${name}-selected.svg`, glyphFile(glyph, 'on')],
    ],
  ),
  ['icons/bottom-nav/glyph-24px-menu.svg', glyphFile(glyphs.menu, 'off')],
  ['icons/bottom-nav/glyph-24px-add.svg', glyphFile(glyphs.add, 'off')],
];

/**
 * Kept as a piece, because both discs below carry the same sign. Scaled by .72, the 32 units
 * shrink to 23, which leaves a margin inside the disc.
 */
const offline = drawGlyph(glyphs['wifi-off'], 'ink', 'translate(4.5 4) scale(.72)', 2.6);
/**
 * The circle fills the whole square and must precede the sign, which would otherwise be hidden
 * under it.
 */
const offlineDisc = (disc) => svg(32, 32, `<circle cx="16" cy="16" r="16" fill="${disc}"/>${offline}`);

/**
 * Radius 22 and half of the ring's width of 3 reach 23.5, just within the 24 from the centre to
 * the edge. The glyph is moved by 8 to be centred across the 48, and sits half a unit higher than
 * the middle.
 */
const powerButton = (fill, ring, form) =>
  svg(
    48,
    48,
    `<circle cx="24" cy="24" r="22" fill="${fill}" stroke="${ring}" stroke-width="3"/>${drawGlyph(glyphs.power, form, 'translate(8 7.5)', 2.5)}`,
  );

/** Icons with a drawing of their own, or whose place asks for a certain form. */
const single = {
  'activities-all-on.svg': glyphFile(activityGlyphs['all-on'], 'white-lit'),
  'hlc-add-panel.svg': discFile(glyphs['panel-add'], 'on'),
  'hlc-replace-smart-hub.svg': discFile(glyphs['smart-hub-replace'], 'on'),
  'home-away.svg': glyphFile(glyphs['home-away'], 'white-outline'),
  'range-scrubber.svg': svg(
    60,
    44,
    `<rect x="2" y="8" width="56" height="28" rx="14" fill="${colors.ink}" stroke="${colors.white}" stroke-width="3"/>${lines(colors.white, 2.5, '<path d="M21 18.5h18M21 25.5h18"/>')}`,
  ),
  'remove-circle.svg': svg(
    32,
    32,
    `<circle cx="16" cy="16" r="13" fill="${colors.red}"/>${lines(colors.white, 2.5, '<path d="M10 16h12"/>')}`,
  ),
  'residence-overview-basic-bulb.svg': glyphFile(deviceGlyphs.bulb, 'white-outline'),
  'residence-overview-bulb-on.svg': glyphFile(deviceGlyphs.bulb, 'white-lit'),
  'residence-overview-updates.svg': glyphFile(glyphs.updates, 'white-outline'),
  'settings-outline.svg': glyphFile(glyphs.settings, 'white-outline'),
  'updating.svg': glyphFile(glyphs.updates, 'white-outline'),
  'icon-four-button-engraving.svg': glyphFile(glyphs.engraving, 'white-outline'),
  'icon-md-power-on.svg': powerButton(colors.white, colors.green, 'ink'),
  'icon-md-power-off.svg': powerButton(colors.well, colors.edge, 'gray'),
  'icon-load-center-breakers-ocean-darken-40.png': png(glyphFile(deviceGlyphs['load-center'], 'ink'), 96),
  'icon-load-center-breakers-white.png': png(glyphFile(deviceGlyphs['load-center'], 'white-outline'), 96),
  'icon-warning.png': png(
    svg(
      32,
      32,
      `<path d="M16 4 29 27H3z" fill="${colors.yellow}" stroke="${colors.yellow}" stroke-width="3" stroke-linejoin="round"/>${lines(colors.ink, 2.5, '<path d="M16 12v7M16 23.5h.01"/>')}`,
    ),
    96,
  ),
};

/** Interface icons in white for the wall, named after what they stand for. */
const interfaceIcons = `
  account activities=activity add arrow-back arrow-down arrow-forward arrow-up bathroom bedroom breaker calendar camera check close
  copy cost delete dim download edit events eye eye-off help hub identify info installer integrations invitation kitchen link living-room
  load-center=panel load-center-add=panel-add location lock logout menu meter more notification office phone power repeat residence room
  scan scene schedule search settings share sunrise sunset support timer tools trip updates usage user user-add users wifi`
  .trim()
  .split(/\s+/)
  .map((entry) => entry.split('='))
  .map(([name, glyph = name]) => [`icons/icon-${name}.svg`, glyphFile(glyphs[glyph], 'white-outline')]);

/** Plain interface icons without the "icon-" of the others. */
const plainIcons = ['add-circle', 'close', 'info', 'search'].map((name) => [
  `icons/${name}.svg`,
  glyphFile(glyphs[name], 'white-outline'),
]);

/** What an action does to a device. */
const actionIcons = { dim: glyphs.dim, fan: deviceGlyphs['ceiling-fan'], power: glyphs.power, scene: glyphs.scene };

/** Device kinds with their two states as PNG, for places that take no SVG. */
const stateImages = {
  breaker: glyphs.breaker,
  bridge: deviceGlyphs.bridge,
  bulb: deviceGlyphs.bulb,
  dimmer: deviceGlyphs.dimmer,
  fan: deviceGlyphs['ceiling-fan'],
  lamp: deviceGlyphs['floor-lamp'],
  outlet: deviceGlyphs.receptacle,
  panel: deviceGlyphs['load-center'],
  plugin: deviceGlyphs.plugin,
  switch: deviceGlyphs.switch,
};

/**
 * The group is two smaller bulbs side by side, their centres at 9.8 and 21.8 of 32. The line break
 * between them is needed: without it the last stroke of the first bulb and the first stroke of the
 * second would run together into one line. The values must stay glyph text, since discFile() is
 * applied to them in the list below.
 */
const buttonActions = {
  activity: glyphs.activity,
  group:
    moved(deviceGlyphs.bulb, 'translate(-3 3) scale(.8)') + '\n' + moved(deviceGlyphs.bulb, 'translate(9 3) scale(.8)'),
  homeaway: glyphs['home-away'],
  ifttt: '* M18 3.5 7 18h7.5L13 28.5 25 13.5h-7.5z',
  toggle: deviceGlyphs.switch,
};

/**
 * Unlike the tables above, this one holds finished files, because each icon asks for its own form
 * and one for a disc. The list below only adds the folder and the ending .svg, so a PNG does not
 * belong here.
 */
const generic = {
  'arrow-right': glyphFile(glyphs['arrow-forward'], 'white-outline'),
  'ethernet-cap': glyphFile(glyphs.ethernet, 'white-lit'),
  'forgot-password-lock': glyphFile(glyphs.lock, 'on'),
  'hourglass-icon': glyphFile(glyphs.hourglass, 'white-lit'),
  'icon-no-wifi_white': glyphFile(glyphs['wifi-off'], 'white-outline'),
  'plus-icon': glyphFile(glyphs.add, 'white-outline'),
  'pro-card-arrow-bubble': discFile(glyphs['arrow-forward'], 'ink'),
  'remove-from-room': glyphFile(glyphs['remove-from-room'], 'white-outline'),
  'two-bar-reorder-icon': glyphFile(glyphs.reorder, 'off'),
  'wifi-gray': glyphFile(glyphs.wifi, 'gray'),
  'wifi-green': glyphFile(glyphs.wifi, 'green'),
};

/** Signal bars in a white disc, since they stand on wall and plates alike. */
const signalBars = [0, 1, 2, 3, 4, 5].map((bars) => [
  `signal-strengths/64_${bars}bars.png`,
  png(
    svg(
      64,
      64,
      `<circle cx="32" cy="32" r="32" fill="${colors.white}"/>${[1, 2, 3, 4, 5]
        .map(
          (bar) =>
            `<rect x="${7 + bar * 7.5}" y="${43 - bar * 5}" width="5" height="${3 + bar * 5}" rx="2" fill="${bar <= bars ? colors.go : colors.edge}"/>`,
        )
        .join('')}`,
    ),
    64,
  ),
]);

/**
 * Keys of `single` bring their own ending, since SVG and PNG are mixed there; the other tables get
 * theirs here. One glyph may appear in several places: the bulb gives
 * icons/icon-bulb/icon-bulb-on.svg from the devices and icons/icon-bulb-on.png from the state
 * images. These differ in folder and ending, and a new entry must likewise not repeat a path that
 * another table already makes.
 */
export const iconPictures = [
  ...devices,
  ...activities,
  ...tabIcons,
  ...bottomNavigation,
  ...Object.entries(single).map(([name, picture]) => [`icons/${name}`, picture]),
  ...interfaceIcons,
  ...plainIcons,
  ...Object.entries(actionIcons).map(([name, glyph]) => [
    `icons/action-${name}.svg`,
    glyphFile(glyph, 'white-outline'),
  ]),
  ...Object.entries(stateImages).flatMap(([name, glyph]) =>
    ['off', 'on'].map((form) => [`icons/icon-${name}-${form}.png`, png(glyphFile(glyph, form), 64)]),
  ),
  ...Object.entries(buttonActions).map(([name, glyph]) => [
    `icons/4btn/4btn-mapping-${name}.svg`,
    discFile(glyph, 'on'),
  ]),
  ...Object.entries(generic).map(([name, file]) => [`icons/generic/${name}.svg`, file]),
  ['icons/icon-no-wifi/icon-no-wifi.svg', offlineDisc(colors.rest)],
  ['icons/icon-no-wifi/icon-no-wifi-inactive.svg', offlineDisc(colors.edge)],
  ['icons/load-center/home-owner.svg', discFile(glyphs.home, 'on')],
  ['icons/load-center/installer.svg', discFile(glyphs.installer, 'on')],
  ...signalBars,
];
