/** The colours of pictures, the same as in src/theme/tokens.css: a picture is a file of its own and can't read its variables. */
export const colors = {
  ink: '#203342',
  inkSoft: '#4a5b69',
  white: '#ffffff',
  glow: '#f5d955',
  rest: '#d7dde2',
  edge: '#aebbc5',
  wall: '#35556e',
  well: '#2a4458',
  deep: '#203342',
  green: '#76b900',
  go: '#538100',
  red: '#aa5050',
  yellow: '#d3ba31',
  ivory: '#faf5e6',
};

/** The forms in which a glyph is drawn: colour of the line, colour of the part that lights up. */
const forms = {
  on: { line: colors.ink, lit: colors.glow },
  off: { line: colors.inkSoft, lit: 'none' },
  'white-outline': { line: colors.white, lit: 'none' },
  'white-lit': { line: colors.white, lit: colors.glow },
  ink: { line: colors.ink, lit: 'none' },
  green: { line: colors.green, lit: 'none' },
  gray: { line: colors.edge, lit: 'none' },
};

export function svg(width, height, content, attributes = '') {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" ${attributes}>${content}</svg>\n`;
}

/** Line drawing with round ends; what lies in it sets its own fills. */
export function lines(color, width, content, transform = '') {
  return `<g fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"${transform && ` transform="${transform}"`}>${content}</g>`;
}

/** Turns a glyph (see device-glyphs.mjs) into SVG elements of the given form. */
export function drawGlyph(glyph, form, transform = '', width = 2) {
  const { line, lit } = forms[form];
  const paths = glyph
    .trim()
    .split('\n')
    .map((text) => {
      const [, mark, path, turn] = text.trim().match(/^(\* )?([^@]+)(?:@(.+))?$/);
      return `<path d="${path}"${mark && lit !== 'none' ? ` fill="${lit}"` : ''}${turn ? ` transform="${turn}"` : ''}/>`;
    });
  return lines(line, width, paths.join(''), transform);
}

export function glyphFile(glyph, form) {
  return svg(32, 32, drawGlyph(glyph, form));
}

/** A glyph on a disc of its own, which reads on every surface. */
export function discFile(glyph, form, disc = colors.white) {
  return svg(
    32,
    32,
    `<circle cx="16" cy="16" r="16" fill="${disc}"/>${drawGlyph(glyph, form, 'translate(5.6 5.6) scale(.65)', 2.6)}`,
  );
}

/** Text in the app's typeface. In an SVG file the width keeps the line in place where another typeface must stand in. */
export function label(
  x,
  y,
  content,
  { size = 16, weight = 500, color = colors.ink, anchor = 'middle', family = 'Roboto', width } = {},
) {
  const fit = width ? ` textLength="${width}" lengthAdjust="spacingAndGlyphs"` : '';
  return `<text x="${x}" y="${y}" font-family="${family}, Roboto, Helvetica, Arial, sans-serif" font-size="${size}" font-weight="${weight}" text-anchor="${anchor}" fill="${color}"${fit}>${content}</text>`;
}

export const rect = (x, y, width, height, radius, fill, attributes = '') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ${attributes}/>`;

/** A picture that is rasterised; "scale" pixels for each unit of the drawing. */
export function raster(width, height, content, scale = 2) {
  return { content: svg(width, height, content), width: width * scale, height: height * scale };
}
