import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';

const manifest = createRequire(import.meta.url).resolve('@ionic/angular/package.json');

/** Each part of Ionic with the entry of the package that holds it and little else. */
const entryOf = new Map();
for (const [entry, file] of Object.entries(JSON.parse(readFileSync(manifest, 'utf8')).exports)) {
  if (!String(file).endsWith('.js') || /^\.(\/lazy|\/common)?$/.test(entry)) continue;
  const declarations = readFileSync(path.join(path.dirname(manifest), file.replace(/js$/, 'd.ts')), 'utf8');
  for (const [, name] of declarations.matchAll(/^export declare (?:class|const|function) (\w+)/gm)) {
    if (!entryOf.has(name)) entryOf.set(name, `@ionic/angular${entry.slice(1)}`);
  }
}

const types = '@ionic/angular';
/** Functions come from Ionic's core; what is left are types. */
const entryOfOther = (name) => (/^[a-z]/.test(name) ? '@ionic/core/components' : types);

/** The whole package at once would make the first page load the parts of all pages. */
export default {
  meta: { type: 'problem', fixable: 'code', schema: [] },
  create: (context) => ({
    ImportDeclaration(node) {
      if (node.source.value !== types || node.importKind === 'type') return;
      context.report({
        node,
        message: 'Import parts of Ionic from their own entries (eslint --fix does it), types with "import type".',
        fix(fixer) {
          const names = new Map();
          for (const { imported, importKind } of node.specifiers) {
            const source = importKind === 'type' ? types : (entryOf.get(imported.name) ?? entryOfOther(imported.name));
            names.set(source, [...(names.get(source) ?? []), imported.name]);
          }
          const lines = [...names].map(
            ([source, list]) => `import ${source === types ? 'type ' : ''}{ ${list.join(', ')} } from '${source}';`,
          );
          return fixer.replaceText(node, lines.join('\n'));
        },
      });
    },
  }),
};
