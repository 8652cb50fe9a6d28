import path from 'node:path';

/** The house, bottom to top. A file imports its own layer and the ones below it. */
const layers = ['core/util', 'core/platform', 'core', 'cloud', 'session', 'ui', 'feature', 'shell'];

function place(file) {
  const [, inside] = file.split(`${path.sep}src${path.sep}app${path.sep}`);
  if (!inside) return undefined;
  const parts = inside.split(path.sep);
  const [top, second] = parts;
  const layer =
    top === 'core' && layers.includes(`core/${second}`) ? `core/${second}` : layers.includes(top) ? top : 'feature';
  return { feature: top, folder: second, layer, isModel: second === 'models' };
}

/** Why `from` must not import `to`, or nothing. */
export function forbidden(from, to) {
  const [a, b] = [place(from), place(to)];
  if (!a || !b) return undefined;
  if (a.isModel) {
    const allowed = b.isModel || b.layer === 'core/util';
    return allowed
      ? undefined
      : 'models/ holds plain records and functions: it imports only core/util and other models/';
  }
  if (b.isModel) return a.layer.startsWith('core') ? 'core imports nothing above it' : undefined;
  if (a.layer === 'feature' && b.layer === 'feature' && a.feature !== b.feature) {
    return b.folder === 'services' ? undefined : "a feature uses another feature's models/ and services/ only";
  }
  return layers.indexOf(b.layer) > layers.indexOf(a.layer) ? `${a.layer} lies below ${b.layer}` : undefined;
}

/** Lets static imports point downwards only. A lazy import() may point anywhere. */
export default {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const check = (node) => {
      const source = node.source?.value;
      if (typeof source !== 'string' || !source.startsWith('.')) return;
      const target = path.resolve(path.dirname(context.filename), source);
      const reason = forbidden(context.filename, target);
      if (reason) context.report({ node: node.source, message: `Wrong way up: ${reason}.` });
    };
    return { ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check };
  },
};
