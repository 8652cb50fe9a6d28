import { readFileSync } from 'node:fs';
import { createServer, IncomingMessage, ServerResponse } from 'node:http';
import { AddressInfo, Socket } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { modelNames, pathOf } from '../src/app/cloud/model-table.ts';
import { DemoSeed, furnish } from './demo-home.ts';
import { Devices } from './devices.ts';
import { Engine } from './engine.ts';
import { firmwareFile, firmwareFilesPath } from './firmware-catalogue.ts';
import { Hardware } from './hardware/hardware.ts';
import { HardwareRoutes } from './hardware/routes.ts';
import { Call, isFromThisComputer, readBody, Reply, send, toRefusal } from './http.ts';
import { masked } from './masked.ts';
import { Cloud } from './operations/operation.ts';
import { findOperation, needsSession, runOperation } from './operations/routing.ts';
import { answerOutside } from './outside/outside.ts';
import { proProgrammePage } from './outside/pro-programme.ts';
import { reportPanelEvents } from './panel-events.ts';
import { Panels } from './panels.ts';
import { Persons } from './persons.ts';
import { Refusal } from './refusal.ts';
import { LiveSocket } from './socket.ts';
import { Packing, staticFiles } from './static-files.ts';
import { Store } from './store.ts';
import { TestControls } from './test-controls.ts';

export interface LocalCloudOptions {
  /** 0 takes any free port. */
  port: number;
  /** The built app, served beside the cloud. */
  appFolder?: string;
  /**
   * Left out, staticFiles falls back to its quick quality.
   */
  packing?: Packing;
  /** Where the home is kept. Without it everything lives in memory only. */
  stateFile?: string;
  /** Begin with a new home although the file holds one. */
  fresh?: boolean;
  /** Open "/test", with which tests steer the cloud. */
  testControls?: boolean;
  /**
   * Matters only when a home is furnished at the start; a loaded home ignores it.
   */
  seed?: DemoSeed;
}

/**
 * Keyed by the segment after "/api", which answer looks up to find the model.
 */
const modelsByPath = new Map(modelNames.map((model) => [pathOf(model), model as string]));
/**
 * Read once, relative to this module and not to the working directory. A missing file makes the
 * import fail, not a later request.
 */
const mapsScript = readFileSync(new URL('./maps-script.js', import.meta.url));
const captchaScript = readFileSync(new URL('./captcha-script.js', import.meta.url));
const documentViewer = readFileSync(new URL('./document-viewer.html', import.meta.url));
/**
 * Compared with the method and the whole remaining path, so "GET HcsApps" is open while "GET
 * HcsApps/ABCDE" still needs a sign-in.
 */
const openToStrangers = new Set(['GET HcsApps', 'POST AppLogs', 'POST PartnerRequests']);

/** Starts the stand-in for the maker's cloud: the REST interface, the live socket, the demo home and the app itself. */
export async function startLocalCloud(options: LocalCloudOptions): Promise<{ port: number; close(): Promise<void> }> {
  const store = new Store(options.stateFile);
  const persons = new Persons(store);
  const cloud: Cloud = {
    store,
    persons,
    devices: new Devices(store),
    hardware: new Hardware(store),
    panels: new Panels(store),
  };
  const engine = new Engine(store, persons);
  const socket = new LiveSocket(store, persons);
  const controls = new TestControls(cloud, socket);
  const hardwareRoutes = new HardwareRoutes(cloud.hardware);
  const serveFile = staticFiles(options.appFolder, options.packing);
  reportPanelEvents(store, persons);
  // With fresh the file isn't read at all; the first save of the new home replaces it. Loading
  // sets the tables directly and tells no listener.
  if (options.fresh || !store.load()) furnish(cloud, options.seed ?? 'demo');
  // Comes after the records are in place, the same order that the test reset keeps.
  cloud.hardware.start();

  function answer(call: Call): unknown {
    // Stands before the model lookup and the sign-in check, because these two segments name no
    // model and the files are given without a token.
    if (call.method === 'GET' && call.path.slice(0, 2).join('/') === firmwareFilesPath)
      return firmwareFile(store, call.path.slice(2));
    const model = modelsByPath.get(call.path[0]);
    if (!model) throw new Refusal(404, `There is no model "${call.path[0]}".`);
    const operation = findOperation(call);
    // A special operation says itself whether it needs a session; a plain call to the engine is
    // open only when it is listed in openToStrangers.
    const isOpen = operation ? !needsSession(operation) : openToStrangers.has(`${call.method} ${call.path.join('/')}`);
    if (call.personId === undefined && !isOpen)
      throw new Refusal(401, 'Authorization Required', 'AUTHORIZATION_REQUIRED');
    return operation ? runOperation(cloud, call, operation) : engine.handle(call, model);
  }

  async function onCloudRequest(
    request: IncomingMessage,
    response: ServerResponse,
    path: string,
    query: URLSearchParams,
  ) {
    // Set before anything can fail, so that refusals carry these headers too and a browser lets
    // the app read them.
    allowOtherOrigins(request, response);
    // A preflight ends here: it uses up no fault, isn't logged and needs no token.
    if (request.method === 'OPTIONS') return send(response, undefined);
    const method = request.method ?? 'GET';
    // Taken exactly once for a request, since taking a fault counts it down.
    const fault = controls.takeFault(method, path);
    const entry = options.testControls ? controls.note(method, path, Object.fromEntries(query)) : undefined;
    let result: unknown;
    try {
      const body = await readBody(request);
      if (entry) entry.body = masked(body);
      // Nothing is carried out and no reply is sent: the client waits on an open connection, and
      // the log entry keeps status 0.
      if (fault?.status === 'hang') return undefined;
      if (typeof fault?.status === 'number') result = new Refusal(fault.status, 'A fault that a test asked for.');
      else if (path === '/apiversion') result = new Reply(200, { 'content-type': 'text/plain' }, '1.0.0');
      else {
        // For "/api/HcsApps/ABCDE" the path is ['HcsApps', 'ABCDE']. HEAD is handled as GET.
        // Filter and token are taken from the headers first and from the query when the header is
        // absent; an unknown token leaves personId undefined.
        const call: Call = {
          method: method === 'HEAD' ? 'GET' : method,
          path: segments(path).slice(1),
          query: Object.fromEntries(query),
          filter: request.headers['filter']?.toString() ?? query.get('filter') ?? undefined,
          body,
          personId: persons.token(request.headers.authorization ?? query.get('access_token'))?.personId,
          origin: `http://${request.headers.host}`,
          authorization: request.headers.authorization,
        };
        // Outside paths don't pass the sign-in check in answer, so answerOutside can get a call
        // without a person.
        result = path.startsWith('/outside') ? answerOutside(cloud, call) : answer(call);
      }
    } catch (error) {
      // The refusal is kept as the result and not sent yet, so that withholding and delaying apply
      // to failures as well.
      result = toRefusal(error);
    }
    // By now the call has done its work, unlike with "hang"; only the reply is missing.
    if (fault?.status === 'withhold') return undefined;
    // The delay comes after the work, so others can see the changes before this client has its
    // reply.
    if (fault?.delayMs) await wait(fault.delayMs);
    send(response, result);
    if (entry) entry.status = response.statusCode;
  }

  async function onRequest(request: IncomingMessage, response: ServerResponse) {
    if (!isFromThisComputer(request)) return send(response, new Refusal(403, 'Only this computer is served.'));
    // Splits at the first question mark only: "/a?b=1?c" gives "/a" and "b=1?c".
    const [path, queryText = ''] = (request.url ?? '/').split(/\?(.*)/s);
    const [first] = path.split('/').slice(1);
    const isCloud = first === 'api' || first === 'apiversion' || first === 'socket';
    // The connection is cut without a reply, so the client meets a network failure and not an
    // error status.
    if ((isCloud && !controls.reachable) || path === '/hardware/no-route') return void request.socket.destroy();
    // The app speaks over WebSockets only; the older ways of the protocol are not offered.
    if (/^\/socket(\/info)?\/?$/.test(path)) return socket.handle(request, response);
    try {
      if (first === 'socket') throw new Refusal(404, 'Only WebSockets are served here.');
      // The await keeps a rejection inside this try; returning the bare promise would carry it
      // past the catch.
      if (isCloud || first === 'outside')
        return await onCloudRequest(request, response, path, new URLSearchParams(queryText));
      if (first === 'hardware') return send(response, hardwareRoutes.answer(request, segments(path).slice(1)));
      // Without test controls the address falls through to the rules below, where a GET of "/test"
      // is one of the app's pages.
      if (first === 'test' && options.testControls) {
        return send(
          response,
          controls.handle(request.method ?? 'GET', segments(path).slice(1), await readBody(request)),
        );
      }
      if (request.method !== 'GET' && request.method !== 'HEAD')
        throw new Refusal(405, 'This address can only be read.');
      if (path === '/maps/api/js')
        return send(response, new Reply(200, { 'content-type': 'text/javascript; charset=utf-8' }, mapsScript));
      if (path === '/pro') return send(response, proProgrammePage());
      if (path === '/recaptcha/api.js')
        return send(response, new Reply(200, { 'content-type': 'text/javascript; charset=utf-8' }, captchaScript));
      if (path === '/viewer')
        return send(response, new Reply(200, { 'content-type': 'text/html; charset=utf-8' }, documentViewer));
      // A missing header becomes the text "undefined", which doesn't contain the word "br", so the
      // file goes out unpacked.
      return send(response, serveFile(decoded(path), /\bbr\b/.test(String(request.headers['accept-encoding']))));
    } catch (error) {
      return send(response, toRefusal(error));
    }
  }

  const server = createServer((request, response) => void onRequest(request, response));
  // Holds upgraded connections too, which close must cut itself.
  const connections = new Set<Socket>();
  server.on('connection', (connection) => {
    connections.add(connection);
    connection.once('close', () => connections.delete(connection));
  });
  // Upgrades don't pass through onRequest, so the checks for this computer and for reachability
  // are made again here.
  server.on('upgrade', (request, connection, head) => {
    if (!isFromThisComputer(request)) connection.destroy();
    else if (controls.reachable && request.url?.startsWith('/socket')) socket.handle(request, connection, head);
    else if (request.url === '/hardware/phone/websocket') hardwareRoutes.upgrade(request, connection, head);
    else connection.destroy();
  });
  // A port that is already taken rejects the start through the error event.
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(options.port, '127.0.0.1', resolve));

  return {
    port: (server.address() as AddressInfo).port,
    // Pending changes may still be waiting for their timer, so save writes them at once.
    close: async () => {
      cloud.devices.stop();
      cloud.hardware.stop();
      cloud.panels.stop();
      store.save();
      // The callback comes only when the last connection has ended. Live sockets would hold it up,
      // so they are destroyed after closing has begun and before it is awaited.
      const closed = new Promise((resolve) => server.close(resolve));
      for (const connection of connections) connection.destroy();
      await closed;
    },
  };
}

/** The app may run under another of this server's names than the one it talks to. */
function allowOtherOrigins({ headers }: IncomingMessage, response: ServerResponse): void {
  // Browsers refuse a wildcard origin together with credentials, so the caller's own origin is
  // returned, and "vary" keeps caches from mixing the answers.
  if (!headers.origin) return;
  response.setHeader('access-control-allow-origin', headers.origin);
  response.setHeader('access-control-allow-credentials', 'true');
  response.setHeader('access-control-allow-headers', 'authorization, content-type, filter, where');
  response.setHeader('access-control-allow-methods', 'GET, HEAD, POST, PUT, PATCH, DELETE');
  response.setHeader('vary', 'origin');
}

/**
 * A broken escape such as "%zz" makes decodeURIComponent throw; it is answered with 400.
 */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    throw new Refusal(400, 'The address is not readable.');
  }
}

/**
 * Splits before decoding, so an escaped slash stays within its segment: "/api/a%2Fb" gives ['api',
 * 'a/b']. Empty segments are dropped.
 */
const segments = (path: string) => path.split('/').filter(Boolean).map(decoded);
