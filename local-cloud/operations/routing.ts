/*
 * Finds the handler for an HTTP call and runs it. When the module loads, the operations of the
 * features are merged into three tables, and the model table with the hand-made entries becomes a
 * map of routes by verb and path. For a call, findOperation gives the route, needsSession tells
 * whether a session is required, and runOperation prepares the record and calls the handler.
 * Routes and handlers meet only in the text "Model.name", so both sides have to spell it alike.
 */
import { ModelEntry, modelNames, modelTable, parseOperation, pathOf } from '../../src/app/cloud/model-table.ts';
import { Call } from '../http.ts';
import { Refusal } from '../refusal.ts';
import { visibleRecord } from '../rights.ts';
import { parseId } from '../store.ts';
import { accountOperations } from './account.ts';
import { devicesOperations } from './devices.ts';
import { enrollmentOperations } from './enrollment.ts';
import { firmwareOperations } from './firmware.ts';
import { integrationsOperations } from './integrations.ts';
import { loadCenterOperations } from './load-center.ts';
import { loadCenterSetupOperations } from './load-center-setup.ts';
import { Cloud, Operation, Operations } from './operation.ts';
import { proOperations } from './pro.ts';
import { residencesOperations } from './residences.ts';
import { scenesOperations } from './scenes.ts';
import { supportOperations } from './support.ts';

const features = [
  accountOperations,
  devicesOperations,
  enrollmentOperations,
  firmwareOperations,
  integrationsOperations,
  loadCenterOperations,
  loadCenterSetupOperations,
  proOperations,
  residencesOperations,
  scenesOperations,
  supportOperations,
];
/**
 * If two features define the same name, the later one in the list wins. A feature without this
 * kind adds nothing.
 */
const all = (kind: keyof Operations): Record<string, Operation> =>
  Object.assign({}, ...features.map((each) => each[kind]));
const withoutSession = all('withoutSession');
const withSession = all('withSession');
const bySerial = all('bySerial');

/** Calls that the app's services make by hand, in the notation of the model table. */
const handMade: Record<string, string> = {
  'Person.create': 'POST ',
  'Person.login': 'POST /login @credentials',
  'Person.logout': 'POST /logout access_token',
  'Person.changePassword': 'POST /change-password @passwords',
  'NexaraInvitation.accept': 'POST /:id/accept :id',
};

interface Route {
  model: string;
  name: string;
  /** Where the id of the record stands that the call is about. */
  idIn?: 'path' | 'query';
}

const routes = new Map<string, Route>();
for (const model of modelNames) {
  // The dot keeps out models whose names merely begin alike.
  const ofModel = Object.entries(handMade).filter(([name]) => name.startsWith(`${model}.`));
  const entry: ModelEntry = modelTable[model];
  const operations = [
    ...Object.entries(entry.operations ?? {}),
    ...ofModel.map(([name, text]) => [name.split('.')[1], text]),
  ];
  // The hand-made entries come last, so they replace a table entry with the same verb and path.
  for (const [name, text] of operations) {
    const { verb, path, arguments: given } = parseOperation(text);
    const idInQuery = given.some((argument) => argument.place === 'route') ? 'query' : undefined;
    // An id in the path wins over one in the query. With neither, the handler gets no record.
    const idIn = path.startsWith('/:id') ? 'path' : idInQuery;
    routes.set(`${verb} ${pathOf(model)}${path}`, { model, name: `${model}.${name}`, idIn });
  }
}

/** The remote method that a call names, if any. */
export function findOperation({ method, path: [model, ...rest] }: Call): Route | undefined {
  // For a path with '7' and 'accept' after the model, the literal '/7/accept' is tried first, then
  // '/:id/accept'. A single part after the model has to match literally.
  const below = rest.length ? `/${rest.join('/')}` : '';
  return (
    routes.get(`${method} ${model}${below}`) ??
    (rest.length > 1 ? routes.get(`${method} ${model}/:id/${rest.slice(1).join('/')}`) : undefined)
  );
}

/**
 * Operations by serial count as needing a session, although they run without a record.
 */
export const needsSession = (route: Route) => !Object.hasOwn(withoutSession, route.name);

export function runOperation(cloud: Cloud, call: Call, { model, name, idIn }: Route): unknown {
  // An argument that the app leaves out arrives as an empty record.
  const query = Object.fromEntries(Object.entries(call.query).filter(([, value]) => value !== '{}'));
  const plain = withoutSession[name] ?? bySerial[name];
  // No record is looked up here, so these handlers have to check rights themselves and must not
  // use their third argument.
  if (plain) return plain(cloud, { ...call, query }, undefined!);
  const id = parseId(model, (idIn === 'path' ? call.path[1] : query['id']) ?? '');
  // The right to see the record is checked before the handler is looked up. Without an idIn the
  // record is undefined, despite the assertion below.
  const record = idIn && visibleRecord(cloud.store, call.personId, model, id);
  const operation = withSession[name];
  if (!operation) throw new Refusal(501, `The local cloud has no ${name}.`);
  return operation(cloud, { ...call, query }, record!);
}
