/*
 * Builds line drawings as SVG out of a short text notation, one path to a line, and pairs each
 * with a file path. Small helpers return pieces of that notation, the scenes join them into texts,
 * and scene() turns a text into SVG. What leaves the module is a list of pairs, holding SVG text
 * for .svg files and, through png(), an object with a pixel size for .png files. The device fronts
 * are exported as raw notation as well, because marketing.mjs draws them in its own style. The
 * texts are put together while the module loads, so a helper has to stand above the constants that
 * call it.
 */
import { colors, lines, svg } from './svg.mjs';

/**
 * Scenes of 240 × 208 for the wall: white lines of 3, things behind in a paler line, one part that is lit.
 * The notation is that of the glyphs, with "-" for what lies behind and "+" for dark marks on the lit part.
 */
function scene(text, width = 240, height = 208) {
  // Blank lines are dropped and indentation is trimmed, so pieces can be nested in templates
  // freely, and an empty piece such as the one in wifiSettings('') leaves nothing behind.
  const paths = text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
    .map((line) => {
      const [, mark, path, turn] = line.match(/^([*+-] )?([^@]+)(?:@(.+))?$/);
      // A line without a mark finds no entry and gets an empty style, so it takes its look from
      // the lines() call around all paths.
      const style =
        { '* ': ` fill="${colors.glow}"`, '- ': ` stroke="${colors.edge}"`, '+ ': ` stroke="${colors.ink}"` }[mark] ??
        '';
      // A transform scales the stroke too, so the width is divided by the scale: at scale(1.9) it
      // is set to about 1.58, which shows as 3 again. The pattern reads one plain positive number,
      // not a pair such as scale(2 1).
      const scale = turn?.match(/scale\(([\d.]+)\)/)?.[1];
      return `<path d="${path}"${style}${turn ? ` transform="${turn}"` : ''}${scale ? ` stroke-width="${3 / scale}"` : ''}/>`;
    });
  // SVG paints in document order, so a later line of the text covers an earlier one; dark marks
  // must follow the lit part they stand on.
  return svg(width, height, lines(colors.white, 3, paths.join('')));
}

/**
 * Runs clockwise from the end of the top left corner. The corners take r off both ends of a side:
 * box(59, 112, 47, 47) starts at 65 112 and goes 35 along, and the arc of 6 ends at x = 106. Width
 * and height must be at least 2r, or the sides that run back would get a double minus.
 */
const box = (x, y, width, height, r = 6) =>
  `M${x + r} ${y}h${width - 2 * r}a${r} ${r} 0 0 1 ${r} ${r}v${height - 2 * r}a${r} ${r} 0 0 1-${r} ${r}h-${width - 2 * r}a${r} ${r} 0 0 1-${r}-${r}v-${height - 2 * r}a${r} ${r} 0 0 1 ${r}-${r}z`;
/**
 * Goes round in two half circles from the leftmost point, since an arc that ends where it starts
 * is not drawn.
 */
const disc = (x, y, r) => `M${x - r} ${y}a${r} ${r} 0 1 1 ${2 * r} 0 ${r} ${r} 0 1 1-${2 * r} 0z`;
/**
 * Brings its own "- ", unlike box and disc, so it has to begin a line of the notation. star(28,
 * 34, 7) gives two strokes of 14 that cross at 28 34.
 */
const star = (x, y, r = 6) => `- M${x} ${y - r}v${2 * r}M${x - r} ${y}h${2 * r}`;
/**
 * x, y is the upper tip, not the middle; the other tip lies 21 right and 21 down, and the body
 * bulges to the lower left, about 12 beyond x.
 */
const moon = (x, y) => `- M${x} ${y}a17 17 0 1 0 21 21 17 17 0 0 1-21-21z`;
/**
 * The floor lies at y = 200, so whatever stands on it in a scene is given 200 as its foot.
 */
const ground = (from = 2, to = 238) => `- M${from} 200H${to}`;
/**
 * Gives two lines of notation, so a mark put in front would reach the outline but not the short
 * bar, which is centred 10 above the lower edge.
 */
const phone = (x, y, width = 62, height = 116) =>
  `${box(x, y, width, height, 10)}\nM${x + width / 2 - 6} ${y + height - 10}h12`;
/**
 * Starts 8 left of x at height y, dips by 6 and rises by 12, all times size. check(164, 167, 1.2)
 * runs from x = 154.4 to 174.8.
 */
const check = (x, y, size = 1) => `+ M${x - 8 * size} ${y}l${6 * size} ${6 * size} ${11 * size}-${12 * size}`;
/**
 * Returns all rays as one path without a mark, so the caller's mark colours them together. Angles
 * are in degrees from the right, clockwise because y grows downwards.
 */
const rays = (x, y, from, to, count = 8, start = 0) =>
  Array.from({ length: count }, (_, index) => {
    const angle = ((start + (index * 360) / count) * Math.PI) / 180;
    // One decimal keeps the file short: the first ray of rays(120, 158, 10.5, 15) runs from 130.5
    // 158.0 to 135.0 158.0.
    const point = (r) => `${(x + r * Math.cos(angle)).toFixed(1)} ${(y + r * Math.sin(angle)).toFixed(1)}`;
    return `M${point(from)}L${point(to)}`;
  }).join('');
/** A cat that sits with its back to us, its feet at x, y. */
const cat = (x, y, size = 1) =>
  `M4 0c-4-9-1-16 3-19-2-4-2-8-1-14l5 4h6l5-4c1 6 1 10-1 14 4 3 7 10 3 19zM24-1c8 1 10-7 6-12@translate(${x - 14 * size} ${y}) scale(${size})`;
/**
 * x, y is the middle of the foot. The mark applies to the shade alone; pole and foot are plain
 * lines of their own.
 */
const lamp = (x, y) => `* M${x - 24} ${y - 118}h48l20 48h-88z\nM${x} ${y - 70}V${y}\nM${x - 24} ${y}h48`;

/**
 * The window is kept apart as litWindow, so a scene can draw other things between the house and
 * the window.
 */
const house = `
  M18 99 120 16l101 83
  M37 87v113
  M203 87v113
  M164 52V26h20v41
  M131 200v-79a6 6 0 0 1 6-6h35a6 6 0 0 1 6 6v79
  M166 158v5
  ${ground()}`;
/**
 * Only the pane is filled; the bars follow unmarked so that they show on top, crossing at its
 * middle, 59 + 23.5 and 112 + 23.5.
 */
const litWindow = `* ${box(59, 112, 47, 47)}\nM82.5 112v47\nM59 135.5h47`;

/**
 * x is the middle and y the foot. The walls begin 14 in from the eaves, where the roof has risen
 * 14 × 46 / 58, about 11, so their tops at y - 72 meet the slope. Door, window and ground are left
 * to the scene.
 */
const smallHouse = (x, y) => `
  M${x - 58} ${y - 62}l58-46 58 46
  M${x - 44} ${y - 72}V${y}
  M${x + 44} ${y - 72}V${y}`;

/** Devices as seen on the wall, about 96 × 140 around x = 120; the lamp that flashes is drawn over them. */
const wallPlate = box(74, 34, 92, 142, 9);
/**
 * Each key becomes part of a file name and is the kind that front() in marketing.mjs looks up.
 * That function fills the first line as the shell, drops lines that start with "- " and knows no
 * other mark or "@", so the shell must come first and the rest stay plain. `light` is the middle
 * of the lamp.
 */
export const deviceFronts = {
  '4btn': {
    drawing: `${wallPlate}\n${[48, 73, 98, 123].map((y) => box(92, y, 56, 17, 4)).join('\n')}`,
    light: [120, 158],
  },
  breaker: {
    drawing: `${box(56, 56, 128, 98, 8)}\n${box(98, 84, 60, 42, 5)}\nM128 84v42\nM144 98v14\nM56 80h-8v50h8\nM184 92h8v26h-8`,
    light: [78, 105],
  },
  bridge: {
    drawing: `${box(50, 96, 140, 56, 10)}\nM70 172h100\nM74 124h50\n- M96 74a34 34 0 0 1 48 0\n- M80 56a58 58 0 0 1 80 0`,
    light: [164, 124],
  },
  'fan-speed': {
    drawing: `${wallPlate}\n${box(94, 58, 36, 94, 5)}\nM94 105h36\nM146 64h.01M146 84h.01M146 104h.01M146 124h.01`,
    light: [148, 148],
  },
  plugin: { drawing: `${box(64, 46, 96, 112, 16)}\nM160 82h28M160 122h28\nM92 88v28\nM112 88v28`, light: [102, 138] },
  receptacle: {
    drawing: `${wallPlate}\n${box(92, 44, 56, 42, 12)}\n${box(92, 124, 56, 42, 12)}\nM110 55v12M130 55v10\nM110 135v12M130 135v10\nM120 77h.01M120 157h.01`,
    light: [120, 105],
  },
  switch: { drawing: `${wallPlate}\n${box(96, 50, 48, 84, 6)}\nM96 92h48`, light: [120, 154] },
  'voice-dimmer': {
    drawing: `${wallPlate}\n${box(94, 82, 52, 52, 6)}\nM94 108h52\nM104 56h.01M112 56h.01M120 56h.01M128 56h.01M136 56h.01M108 66h.01M116 66h.01M124 66h.01M132 66h.01`,
    light: [120, 154],
  },
};
/**
 * The lamp comes last so that it covers the plate. Its rays start at 10.5, which leaves 5 free
 * around the disc of 5.5.
 */
const flashing = ({ drawing, light: [x, y] }) => `${drawing}\n* ${disc(x, y, 5.5)}\n- ${rays(x, y, 10.5, 15)}`;

/** Only the set-up of a panel ends with this picture. */
const setupComplete = `
  ${box(74, 22, 92, 154, 9)}
  M120 42v100
  ${[54, 78, 102, 126].map((y) => `M92 ${y}h12M136 ${y}h12`).join('')}
  * ${disc(166, 166, 24)}
  ${check(164, 167, 1.2)}
  ${star(40, 60, 8)}
  ${star(204, 48, 6)}
  ${star(52, 130, 5)}
  - M196 100c8-2 8 8 16 6
  - M24 96c8-2 8 8 16 6`;

/**
 * x, y is the dot at the bottom; the two arcs stand above it, 20 and 40 wide.
 */
const wifi = (x, y) => `M${x} ${y}h.01M${x - 10} ${y - 11}a14 14 0 0 1 20 0M${x - 20} ${y - 22}a28 28 0 0 1 40 0`;

/** Stands for a switch, a bridge or a panel's hub alike: the pages that show it serve them all. */
const anyDevice = (x, y) =>
  `${box(x, y, 68, 68, 12)}\nM${x + 16} ${y + 50}h16\nM${x + 34} ${y}v-18\n- M${x + 22} ${y - 28}a17 17 0 0 1 24 0`;

/**
 * `device` is more notation, drawn last and therefore on top; an empty string gives the phone
 * alone. The tick fits the lit field, which spans 86 to 154: it runs from x = 135.2 to 145.4.
 */
const wifiSettings = (device) => `
  ${box(74, 8, 92, 190, 13)}
  M108 188h24
  ${wifi(120, 58)}
  * ${box(86, 78, 68, 26, 5)}
  ${check(140, 90, 0.6)}
  M94 91h26
  - M90 122h40M146 122h4M90 142h30M146 142h4M90 162h36M146 162h4
  ${device}`;

/**
 * A key is the path below illustrations/ without its .svg. The entries at the end come from
 * deviceFronts, so a new device there also gets a flashing picture, as bridge gives
 * enrollment/flashing-LED-bridge. In the contractor's finish, slice(2) takes the "+ " off the tick
 * so that it can be a paler line, since its disc is not lit.
 */
const scenes = {
  'add-device': `${house}\n${litWindow}\n${moon(204, 4)}\n${star(28, 34, 7)}\n${star(58, 6, 5)}`,
  'communication-error': `
    ${phone(20, 48)}
    M42 88h.01M60 88h.01
    M42 112c4-7 14-7 18 0
    ${anyDevice(160, 82)}
    ${disc(210, 132, 4)}
    - M92 106h.01M100 106h.01M142 106h.01M150 106h.01
    * M121 84l18 32h-36z
    + M121 97v8M121 111h.01`,
  email: `
    ${box(50, 62, 160, 112, 8)}
    M55 67l66 54a14 14 0 0 0 18 0l66-54
    - M8 96h26M18 118h16M2 140h32
    * ${disc(206, 62, 19)}
    ${check(205, 62, 0.9)}`,
  'home-wifi-network': `
    ${smallHouse(120, 200)}
    * ${box(104, 148, 32, 52, 4)}
    M127 174v3
    M106 76a20 20 0 0 1 28 0
    M90 58a43 43 0 0 1 60 0
    - M74 40a66 66 0 0 1 92 0
    - M30 200v-26M30 174a12 14 0 1 1 .01 0M212 200v-20M212 180a10 12 0 1 1 .01 0
    ${ground()}`,
  'illustration-system-updates': `
    ${box(84, 42, 72, 116, 9)}
    ${box(102, 62, 36, 70, 5)}
    M102 97h36
    - M40 124a84 84 0 0 1 24-90M52 34h13v13
    - M200 78a84 84 0 0 1-24 92M188 170h-13v-13
    * ${disc(156, 150, 23)}
    ${check(154, 151, 1.1)}`,
  'location-services': `
    M24 100l64-20 64 20 64-20v90l-64 20-64-20-64 20z
    M88 80v90
    M152 100v90
    - M40 160l14-10M64 144l12-8M168 130l14-8M190 118l12-8
    * M120 12a34 34 0 0 1 34 34c0 24-24 48-34 64-10-16-34-40-34-64a34 34 0 0 1 34-34z
    ${disc(120, 46, 12)}`,
  'residence-created': `
    ${house}
    ${cat(18, 200)}
    ${litWindow}
    - M37 88c50 14 116 14 166 0M62 94l5 10 7-8M94 98l6 10 6-10M134 98l6 10 6-10M166 96l7 8 5-10
    ${star(30, 40, 7)}
    ${star(66, 12, 5)}
    ${star(212, 30, 6)}`,
  'activity-empty-state/illustration-activities': `
    ${phone(89, 52, 62, 118)}
    * ${disc(120, 108, 19)}
    + M115 100l12 8-12 8z
    - M84 92c-20-4-22-14-26-22M84 128c-16 4-20 12-26 20M156 92c20-4 22-14 26-22M156 128c16 4 20 12 26 20
    M34 18h16l9 22H25zM42 40v20M33 60h18
    M198 18a12 12 0 0 0-7 22c1 1 2 3 2 5h10c0-2 1-4 2-5a12 12 0 0 0-7-22zM194 53h8
    ${box(24, 158, 36, 26, 4)}
    M32 158v-6a10 10 0 0 1 20 0v6M42 168v5
    M199 166a5 5 0 1 1 .01 0M199 156c-6-3-7-10-4-16 1-2 7-2 8 0 3 6 2 13-4 16zM194 161c-3 6-10 7-16 4-2-1-2-7 0-8 6-3 13-2 16 4zM204 161c3-6 10-7 16-4 2 1 2 7 0 8-6 3-13 2-16-4zM199 166c6 3 7 10 4 16-1 2-7 2-8 0-3-6-2-13 4-16z`,
  'device-empty-state/device-empty-state': `
    ${box(78, 10, 84, 74, 8)}
    M120 20v4M120 70v4
    M108 84c-6 14 10 14 4 28M132 84c6 14-10 14-4 28
    M106 112h28v12h-28z
    * M106 124c0 8-14 12-14 30a28 28 0 0 0 56 0c0-18-14-22-14-30z
    - ${rays(120, 154, 38, 48, 7, -10)}`,
  'email/email-sent': `
    * M34 96 212 26l-52 148-42-50z
    M118 124l94-98
    M118 124l-4 44 22-24
    - M98 172c-20 22-52 26-74 12M58 150c-12 6-24 6-34 0`,
  'intro-carousel/illustration-voice-control': `
    M22 122a36 13 0 0 1 72 0v64a36 13 0 0 1-72 0zM22 122a36 13 0 0 0 72 0
    M42 154h.01M58 157h.01M74 154h.01M42 169h.01M58 172h.01M74 169h.01
    - M100 102a40 40 0 0 0-9-21M115 92a60 60 0 0 0-14-29M130 82a80 80 0 0 0-20-38
    ${lamp(184, 200)}
    ${ground()}
    ${star(40, 40, 7)}
    ${star(78, 20, 5)}`,
  'intro-carousel/illustration-schedules-carousel': `
    ${disc(120, 112, 66)}
    M120 68v44l28 18
    M120 54v4M120 166v4M62 112h4M174 112h4
    * ${disc(38, 56, 15)}
    - ${rays(38, 56, 23, 31)}
    ${moon(196, 146)}
    ${star(226, 126, 5)}
    ${star(186, 190, 4)}`,
  'intro-carousel/illustration-anywhere-control': `
    ${phone(20, 84, 60, 112)}
    M34 112h32M34 128h32
    M34 152h10M58 152h8M51 145a7 7 0 1 1-.01 0
    - M94 116c20-14 34-14 46-4M100 130c14-8 22-8 32-2
    M142 132l42-34 42 34M152 125v75M216 125v75
    * ${box(168, 148, 32, 30, 4)}
    M184 148v30M168 163h32
    ${ground(90, 238)}
    - M60 56c-2-14-14-22-28-20 10 4 18 10 20 20M60 56c0-16 12-26 28-24-12 4-20 12-20 24M60 56c-12-4-24 0-30 10M60 56c12-6 24-2 30 8M60 56c4 8 4 16 2 24`,
  'pro-reward-redeemed/illustration-contractor-rewards': `
    ${box(44, 96, 152, 28, 5)}
    M54 124v70a6 6 0 0 0 6 6h120a6 6 0 0 0 6-6v-70
    * M106 96h28v104h-28z
    M120 96c-10-30-24-42-38-40-16 4-8 36 38 40zM120 96c10-30 24-42 38-40 16 4 8 36-38 40z
    ${star(36, 56, 7)}
    ${star(208, 62, 7)}
    ${star(120, 26, 6)}`,
  'pro-user/illustration-contractor-finish': `
    ${smallHouse(84, 200)}
    M66 200v-46h36v46
    ${ground()}
    * M138 188a42 42 0 0 1 84 0v10h-84z
    M128 198h104
    M166 150v22M194 150v22
    - ${disc(182, 66, 26)}
    - ${check(180, 67, 1.2).slice(2)}`,
  'residence/illustration-home-away': `
    ${smallHouse(82, 200)}
    * ${box(50, 150, 28, 26, 4)}
    M64 150v26
    M92 200v-50h24v50
    ${ground()}
    M164 200a9 9 0 1 1 .01 0M212 200a9 9 0 1 1 .01 0
    M155 192h-5v-16l10-4 10-16h30l12 16h12v20h-3M173 191h30
    M186 156v16M162 172h50
    - M238 60l-30-8M232 78h-22
    ${moon(176, 26)}
    ${star(26, 56, 6)}`,
  'residence/illustration-success': `
    ${lamp(158, 200)}
    ${cat(76, 200, 1.9)}
    ${ground()}
    - ${rays(50, 70, 10, 26, 8, 22)}
    - ${rays(206, 54, 8, 20)}
    - ${rays(104, 36, 6, 16, 8, 22)}`,
  'schedule-empty-state/schedule-empty-state': `
    ${box(44, 44, 152, 148, 10)}
    M44 84h152
    M82 30v26M158 30v26
    - M70 108h.01M103 108h.01M136 108h.01M169 108h.01M70 136h.01M169 136h.01M70 164h.01M103 164h.01M136 164h.01
    * ${disc(120, 137, 19)}
    + M120 127v10l7 5
    ${moon(208, 12)}
    - ${disc(20, 26, 9)}
    - ${rays(20, 26, 14, 19)}`,
  'enrollment/wifi-settings/wifi-settings-hlc': wifiSettings(`
    ${box(190, 70, 46, 76, 6)}
    M213 82v52M200 92h5M200 108h5M200 124h5M221 92h5M221 108h5M221 124h5
    - M172 96h4M182 96h.01`),
  'enrollment/transfer-wifi-settings/transfer-wifi-settings': `
    ${phone(14, 48, 64, 118)}
    ${wifi(46, 112)}
    ${anyDevice(164, 82)}
    * ${disc(214, 132, 5.5)}
    - M92 106h10M114 106h10M136 106h10M138 96l11 10-11 10`,
  ...Object.fromEntries(
    Object.entries(deviceFronts).map(([kind, device]) => [`enrollment/flashing-LED-${kind}`, flashing(device)]),
  ),
};

/**
 * The parts join by their numbers: the cable leaves the left socket at 64 162, runs along y = 194
 * and comes up to 152 160, the lower edge of the lit plug, whose top at 134 meets the short line
 * down from the box on the right. Moving one part means moving its neighbours.
 */
const ethernet = `
  ${box(22, 26, 84, 148, 8)}
  M64 44v92M38 58h10M38 78h10M38 98h10M38 118h10M80 58h10M80 78h10M80 98h10M80 118h10
  ${box(46, 148, 36, 14, 3)}
  M64 162v18a14 14 0 0 0 14 14h60a14 14 0 0 0 14-14v-20
  * ${box(142, 134, 20, 26, 3)}
  ${box(130, 78, 92, 44, 8)}
  M152 122v12
  M150 100h.01M166 100h.01M190 100h16
  - M150 78V44M202 78V44`;

/**
 * The drawing keeps its 240 × 208 coordinates and only the pixel size grows, so a scale of 2 asks
 * for 480 × 416.
 */
const png = (text, scale) => ({ content: scene(text), width: 240 * scale, height: 208 * scale });

export const illustrationPictures = [
  ...Object.entries(scenes).map(([name, text]) => [`illustrations/${name}.svg`, scene(text)]),
  ['illustrations/load-center-ethernet-connection.png', png(ethernet, 2)],
  ['illustrations/enrollment/wifi-settings/wifi-settings@2x.png', png(wifiSettings(''), 2)],
  ...[1, 2, 3].map((scale) => [
    `illustrations/enrollment/setup-complete/setup-complete${scale > 1 ? `@${scale}x` : ''}.png`,
    png(setupComplete, scale),
  ]),
];
