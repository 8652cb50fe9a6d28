/*
 * Draws the breaker directory of a panel as a one-page PDF, written by hand. The query's values
 * become drawing operators, one string for each cell border or text, and onePagePdf wraps them in
 * the file's objects. The whole file is built as a string with one character per byte, so string
 * lengths serve as byte lengths and offsets.
 */
import { Refusal } from './refusal.ts';

/** The printed area of each template on a letter-size page, in points. */
const templates: Record<string, { left: number; width: number }> = {
  standard: { left: 54, width: 504 },
  avery: { left: 162, width: 288 },
};

/**
 * Replacing what lies outside Latin-1 keeps one byte per character. Brackets and backslashes are
 * escaped because brackets delimit a PDF string.
 */
const line = (x: number, y: number, size: number, text: string) =>
  `BT /F1 ${size} Tf ${x} ${y} Td (${text.replace(/[^ -~\xa0-\xff]/g, '?').replace(/[\\()]/g, '\\$&')}) Tj ET`;

/** A sheet that names every position as the panel hangs: two columns, and upside down with `reverse`. */
export function panelDirectoryPdf(query: Record<string, string | undefined>): Buffer {
  const type = query['type']?.trim() || 'standard';
  // Own keys only, or "constructor" would pass as a template.
  if (!Object.hasOwn(templates, type)) throw new Refusal(422, `There is no template "${type}".`);
  const { left, width } = templates[type];
  // "dipole" marks the second position of a two-pole breaker.
  const entries = parseNames(query['breakerNames']).map(
    (name, index, names) => `${index + 1}  ${(name === 'dipole' ? names[index - 2] : name) ?? ''}`,
  );
  // The numbers are already part of the texts, so each moves together with its name.
  if (query['reverse'] === 'true') entries.reverse();
  // Two columns share at most about 600 points: 42 entries give floor(28.57) = 28, and 21 rows
  // take 588. The inner maximum avoids dividing by zero for an empty list.
  const rowHeight = Math.min(36, Math.floor(1200 / Math.max(entries.length, 1)));
  const company = ['companyName', 'phoneNumber', 'email'].map((name) => query[name]?.trim() ?? '').filter(Boolean);

  return onePagePdf([
    line(left, 730, 20, query['panelName'] ?? ''),
    ...entries.flatMap((entry, index) => {
      // PDF heights grow upwards, so y is the cell's lower edge: with rows of 28, the first lies
      // at 710 - 28 = 682.
      const [x, y] = [left + ((index % 2) * width) / 2, 710 - (Math.floor(index / 2) + 1) * rowHeight];
      return [`${x} ${y} ${width / 2} ${rowHeight} re S`, line(x + 6, y + rowHeight / 2 - 3, 9, entry)];
    }),
    ...company.map((text, index) => line(left, 84 - 14 * index, 10, text)),
  ]);
}

function parseNames(text = ''): unknown[] {
  try {
    const names = JSON.parse(text);
    if (Array.isArray(names)) return names;
  } catch {
    // refused below
  }
  throw new Refusal(400, 'The breaker names have to be a JSON list.');
}

function onePagePdf(drawing: string[]): Buffer {
  const content = drawing.join('\n');
  // References such as "3 0 R" count these from 1, so their order matters.
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 612 792]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${content.length}>>stream\n${content}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica/Encoding/WinAnsiEncoding>>',
  ];
  // The second line tells programs that the file is no text.
  let file = '%PDF-1.4\n%\xe2\xe3\xcf\xd3\n';
  let table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`;
  for (const [index, object] of objects.entries()) {
    // Notes the offset before the object is appended. Each entry has to be 20 bytes long,
    // including the space before the line break.
    table += `${String(file.length).padStart(10, '0')} 00000 n \n`;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
  }
  const trailer = `trailer\n<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF\n`;
  return Buffer.from(file + table + trailer, 'latin1');
}
