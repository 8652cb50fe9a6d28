// Merges the texts of all features, src/i18n/<feature>.json, into the three dictionaries the app loads,
// and the start set that is compiled into it.
//
//   node tools/i18n.mjs            checks the texts and writes src/assets/i18n/*.json
//   node tools/i18n.mjs --fix      first sorts the files, mends commas and joins both sides of a git conflict
//   node tools/i18n.mjs --unused   also fails on texts that nothing in src/app names
//
// One line a key:  "DOTTED.KEY": { "en": "…", "fr": "…", "es": "…" },
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

const sourceFolder = 'src/i18n';
const dictionaries = {
  en: 'src/assets/i18n/en-us.json',
  fr: 'src/assets/i18n/fr-ca.json',
  es: 'src/assets/i18n/es-mx.json',
};

/** The texts that these files and their imports name are compiled into the app. */
const startFiles = ['src/main.ts', 'src/app/ui/modals/connection-down/connection-down-modal.page.ts'];
/** Imported by the frame, but fetched and shown only when all texts are there. */
const deferred = 'src/app/shell/components/side-menu/side-menu.component.ts';
/** Part of the first load, but what they name is shown only in a home, when all texts are there. */
const shownLater = 'src/app/devices/models/device-models.ts';

/** Keys put together at run time: beginning, and the members that exist. */
const builtKeys = {
  'BIOMETRICS_VERIFICATION_ERROR_MESSAGE.': [
    'BIOMETRIC_AUTH_FAILED',
    'BIOMETRIC_LOCKED_OUT',
    'BIOMETRIC_LOCKED_OUT_PERMANENT',
    'BIOMETRIC_NOT_ENROLLED',
    'BIOMETRIC_SCREEN_GUARD_UNSECURED',
    'BIOMETRIC_UNAVAILABLE',
  ],
  'NO_DEVICES_ENROLLED.MESSAGE_': ['ACTIVITY', 'SCHEDULE'],
  LED_STAYS_ON_FOR_: ['SECOND', 'SECONDS'],
  'FAN_SPEED_CONTROLLER_BUTTONS.': ['OFF', 'LOW', 'MEDIUM', 'HIGH', 'MAX'],
  'TIME_OF_DAY.': ['AT', 'BEFORE', 'AFTER'].flatMap((word) => [`${word}_SUNRISE`, `${word}_SUNSET`]),
  'BRANCH_TYPES.': membersOf('src/app/load-center/models/breaker-types.ts', 'BreakerBranchType'),
  'ICONS.': [
    ...membersOf('src/app/devices/models/device-icons.ts', 'DeviceIconName'),
    ...membersOf('src/app/scenes/models/activity-icon-name.ts', 'ActivityIconName'),
  ],
};

const options = new Set(process.argv.slice(2));
const problems = [];

const files = readdirSync(sourceFolder)
  .filter((name) => name.endsWith('.json'))
  .sort();
const texts = new Map();
for (const name of files) {
  const entries = options.has('--fix') ? repair(name) : readStrict(name);
  for (const [key, entry] of entries) addText(key, entry, name);
}

for (const [key, { entry }] of texts) {
  for (const language of Object.keys(dictionaries)) {
    if (!entry[language]) problems.push(`${key}: no ${language} text`);
  }
  for (const language of Object.keys(entry)) {
    if (!dictionaries[language]) problems.push(`${key}: unknown language "${language}"`);
    else if (placeholders(entry[language]) !== placeholders(entry.en ?? ''))
      problems.push(`${key}: the ${language} text has other {{placeholders}} than the English one`);
  }
}
for (const [beginning, members] of Object.entries(builtKeys)) {
  for (const member of members)
    if (!texts.has(beginning + member)) problems.push(`${beginning}${member}: no text, yet it is built at run time`);
}

const code = readSources('src/app');
for (const { path, content } of code) {
  for (const [, , key] of content.matchAll(/(?:\(|\{\{|=\s*"|\?|:|^)\s*(['"`])([A-Z0-9][\w.]*)\1\s*\|\s*translate\b/gm))
    checkUse(key, path);
  for (const [, , key] of content.matchAll(
    /\btranslat\w*(?:\(\))?(?:\.(?:instant|get|stream))?\(\s*(['"`])([A-Z0-9][\w.]*)\1/gi,
  ))
    checkUse(key, path);
}

if (options.has('--unused')) {
  const words = wordsOf(code.map(({ content }) => content));
  for (const [key, { file }] of texts) {
    if (!words.has(key) && !Object.keys(builtKeys).some((beginning) => key.startsWith(beginning)))
      problems.push(`${key}: used nowhere (${file})`);
  }
}

if (problems.length === 0) writeDictionaries();
if (problems.length > 0) {
  console.error(problems.join('\n'));
  console.error(`${problems.length} problem(s) in the texts`);
  process.exitCode = 1;
} else {
  console.log(`${texts.size} texts from ${files.length} files`);
}

function addText(key, entry, file) {
  const known = texts.get(key);
  if (!known) texts.set(key, { entry: { ...entry }, file });
  else if (known.entry.en !== entry.en) problems.push(`${key}: two English texts, in ${known.file} and ${file}`);
  else Object.assign(known.entry, entry);
}

function readStrict(name) {
  const content = readFileSync(join(sourceFolder, name), 'utf8');
  try {
    const entries = Object.entries(JSON.parse(content));
    const lines = content.match(/^\s*"[^"]+":/gm)?.length ?? 0;
    if (lines !== entries.length) problems.push(`${name}: a key stands there twice, run with --fix`);
    return entries;
  } catch (error) {
    problems.push(`${name}: ${error.message}; run with --fix`);
    return [];
  }
}

/** Picks out the entries themselves, so that a missing comma or the marks of a git conflict do no harm, and writes them back in order. */
function repair(name) {
  const path = join(sourceFolder, name);
  const text = String.raw`"(?:[^"\\]|\\.)*"`;
  const entryPattern = new RegExp(String.raw`(${text})\s*:\s*(\{(?:\s*${text}\s*:\s*${text}\s*,?)*\s*\})\s*,?`, 'g');
  const entries = new Map();
  const rest = readFileSync(path, 'utf8')
    .replace(/^\|{7}[^]*?^={7}$/gm, '')
    .replace(/^(<{7}|={7}|>{7}).*$/gm, '')
    .replace(entryPattern, (_, quotedKey, record) => {
      const key = JSON.parse(quotedKey);
      const entry = JSON.parse(record.replace(/,\s*\}$/, '}'));
      const known = entries.get(key);
      if (known && known.en !== entry.en)
        problems.push(`${name}: ${key} has two English texts, "${known.en}" and "${entry.en}"`);
      entries.set(key, { ...known, ...entry });
      return '';
    });
  if (!/^\s*\{\s*\}\s*$/.test(rest))
    problems.push(`${name}: not understood: ${rest.replace(/\s+/g, ' ').slice(0, 300)}`);
  if (problems.length === 0) {
    const lines = sorted(entries).map(([key, entry]) => {
      const languages = Object.keys(dictionaries).filter((language) => entry[language] !== undefined);
      return `  ${JSON.stringify(key)}: { ${languages.map((language) => `"${language}": ${JSON.stringify(entry[language])}`).join(', ')} }`;
    });
    writeFileSync(path, lines.length ? `{\n${lines.join(',\n')}\n}\n` : '{}\n');
  }
  return entries;
}

function writeDictionaries() {
  for (const [language, path] of Object.entries(dictionaries)) {
    const dictionary = sorted(texts).map(([key, { entry }]) => [key, entry[language]]);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, JSON.stringify(Object.fromEntries(dictionary)));
  }
  const start = [...startFiles.reduce((found, path) => firstLoad(path, found), new Set())];
  const contents = start.filter((path) => path !== shownLater).map((path) => readFileSync(path, 'utf8'));
  const words = wordsOf(contents);
  const beginnings = Object.keys(builtKeys).filter((beginning) => contents.some((text) => text.includes(beginning)));
  const startSet = sorted(texts)
    .filter(([key]) => words.has(key) || beginnings.some((beginning) => key.startsWith(beginning)))
    .map(([key, { entry }]) => [key, entry.en]);
  writeFileSync('src/assets/i18n/start.json', JSON.stringify(Object.fromEntries(startSet)));
}

/** Whatever may be a key. */
function wordsOf(contents) {
  return new Set(contents.flatMap((content) => content.match(/[A-Za-z0-9_]+(?:\.[A-Za-z0-9_]+)*/g) ?? []));
}

/** The file with its template and all that it imports at once. */
function firstLoad(path, found = new Set()) {
  if (found.has(path) || path === deferred || !existsSync(path)) return found;
  found.add(path);
  const content = readFileSync(path, 'utf8');
  for (const [, name] of content.matchAll(/^(?:import|export) (?!type )[^;]*? from '(\.[^']*)';/gm))
    firstLoad(join(dirname(path), `${name}.ts`), found);
  for (const [, name] of content.matchAll(/templateUrl: '([^']*)'/g)) found.add(join(dirname(path), name));
  return found;
}

function checkUse(key, path) {
  if (!texts.has(key)) problems.push(`${key}: no text, used in ${path}`);
}

function readSources(folder) {
  return readdirSync(folder, { recursive: true })
    .filter((name) => /\.(ts|html)$/.test(name) && !name.endsWith('.spec.ts'))
    .map((name) => ({ path: join(folder, name), content: readFileSync(join(folder, name), 'utf8') }));
}

function sorted(map) {
  return [...map].sort(([a], [b]) => (a < b ? -1 : 1));
}

function membersOf(path, enumeration) {
  const [, members] = readFileSync(path, 'utf8').match(new RegExp(`enum ${enumeration} \\{([^}]*)\\}`));
  return [...members.matchAll(/^ *(\w+) =/gm)].map(([, name]) => name);
}

function placeholders(text) {
  return (text.match(/\{\{\s*\w+\s*\}\}/g) ?? [])
    .map((mark) => mark.replace(/\s/g, ''))
    .sort()
    .join();
}
