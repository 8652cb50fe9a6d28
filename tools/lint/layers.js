import path from 'node:path';

/** The house, bottom to top. A file imports its own layer and those of lower floors. */
const floors = [
  ['core/util'],
  ['core/platform'],
  ['core'],
  ['cloud'],
  ['session'],
  ['device-link', 'ui'],
  ['feature'],
  ['shell'],
];

/** Between features, services lean one way: on those that stand earlier here. */
const features = [
  'support',
  'devices',
  'residences',
  'scenes',
  'load-center',
  'integrations',
  'enrollment',
  'firmware',
  'load-center-setup',
  'homekit',
  'pro',
  'home',
  'account',
  'web',
  'developer',
];

/** What a feature offers to the others. */
const sharedFolders = ['models', 'services', 'components', 'pipes', 'guards'];
const kitFolders = ['components', 'pipes', 'directives'];

/** Imports that point the other way, as [importer, imported]. Each is the beginning of a path below src/app. */
const exceptions = [
  // A controller's button runs an activity, which it creates and deletes along with the button's set-up.
  ['devices/services/four-button-controller-manager.service', 'scenes/services/activity-manager.service'],
  // The switch manager is the firmware list's schema for switches, and looks up what is on offer.
  ['devices/services/iot-switch-manager.service', 'firmware/services/device-firmware-metadata.service'],
  // Home & Away is a setting of the residence that is made of two activities.
  ['residences/services/home-away-setup.service', 'scenes/services/activity-manager.service'],
  // A linking request tells the login page where to go afterwards.
  ['integrations/services/google-app-flip.service', 'account/services/login-routing.service'],
  // The roster shows one of every component, wherever it lies.
  ['developer/pages/component-roster/roster-components', ''],
];

const floorOf = (layer) => floors.findIndex((floor) => floor.includes(layer));

function place(file) {
  const [, inside] = file.split(path.sep).join('/').split('/src/app/');
  if (!inside) return undefined;
  const [top, folder] = inside.split('/');
  const layer = [`${top}/${folder}`, top].find((name) => floorOf(name) >= 0) ?? 'feature';
  return { inside, feature: top, folder, layer, isModel: folder === 'models' };
}

/** Why `from` must not import `to`, or nothing. */
export function forbidden(from, to) {
  const [a, b] = [place(from), place(to)];
  if (!a || !b) return undefined;
  if (exceptions.some(([importer, imported]) => a.inside.startsWith(importer) && b.inside.startsWith(imported)))
    return undefined;
  if (a.isModel) {
    const allowed = b.isModel || b.layer === 'core/util';
    return allowed
      ? undefined
      : 'models/ holds plain records and functions: it imports only core/util and other models/';
  }
  if (a.layer === 'ui' && kitFolders.includes(a.folder)) {
    return b.layer === 'ui' || b.feature === 'core'
      ? undefined
      : 'the kit knows no domain: it imports only core and ui';
  }
  if (b.isModel) return a.feature === 'core' ? 'core imports nothing above it' : undefined;
  if (a.layer === 'feature' && b.layer === 'feature') return betweenFeatures(a, b);
  return a.layer === b.layer || floorOf(b.layer) < floorOf(a.layer) ? undefined : `${b.layer} is not below ${a.layer}`;
}

function betweenFeatures(a, b) {
  if (a.feature === b.feature) return undefined;
  if (!sharedFolders.includes(b.folder)) return `of another feature only ${sharedFolders.join('/, ')}/ may be used`;
  const leansBack = features.indexOf(b.feature) > features.indexOf(a.feature);
  return a.folder === 'services' && b.folder === 'services' && leansBack
    ? `the services of ${b.feature} lean on those of ${a.feature}; take this one by injectLater`
    : undefined;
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
