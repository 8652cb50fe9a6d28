/*
 * Shows the simulated hardware as a web page, lets a person hold a device's button there, and
 * accepts the sockets of the phones. Plain requests go through answer(), which renders the page or
 * presses a button and redirects back to it. Socket requests go through upgrade() to the socket
 * library, and a socket's first message says which phone and platform it belongs to. Only then
 * does a PhoneConnection take over.
 */
import { IncomingMessage } from 'node:http';
import { Duplex } from 'node:stream';
import sockjs from 'sockjs';
import { Reply } from '../http.ts';
import { Refusal } from '../refusal.ts';
import type { Store } from '../store.ts';
import { findDevice } from './controls.ts';
import type { Device } from './device.ts';
import { parseJson } from './exchange.ts';
import type { Hardware } from './hardware.ts';
import { PhoneConnection } from './phone-connection.ts';

/**
 * Replaces the signs that HTML gives a meaning with numeric entities, so that a network called
 * "A&B" shows as written. Quotes are included because the result also stands in an attribute.
 */
const escape = (text: unknown) => String(text).replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
/**
 * Cells are inserted as they are, which lets the button's form through; callers therefore escape
 * their own text.
 */
const row = (cells: string[], tag = 'td') => `<tr>${cells.map((cell) => `<${tag}>${cell}</${tag}>`).join('')}</tr>`;

/** Everything below "/hardware": the page for people, and the phones' socket. */
export class HardwareRoutes {
  private readonly openSocket: (request: IncomingMessage, connection: Duplex, head: Buffer) => void;
  /**
   * The port on which the latest upgrade request arrived. Phone connections get it as the place
   * where the local cloud listens.
   */
  private port = 0;

  constructor(private readonly hardware: Hardware) {
    const server = sockjs.createServer({ prefix: '/hardware/phone', log: () => undefined });
    // The introduction is read with once(), and the listener that PhoneConnection adds meanwhile
    // hears only later messages, so the introduction is not taken for a plugin call.
    server.on('connection', (socket: sockjs.Connection | null) =>
      socket?.once('data', (text: string) => {
        const { phone, platform } = parseJson(text) ?? {};
        new PhoneConnection(socket, hardware, hardware.phone(String(phone), platform), this.port);
      }),
    );
    // The type declarations of the library leave this method out.
    this.openSocket = (server as unknown as { middleware(): HardwareRoutes['openSocket'] }).middleware();
  }

  upgrade(request: IncomingMessage, connection: Duplex, head: Buffer): void {
    // This has to be set before the socket opens, since the connection handler reads it.
    this.port = request.socket.localPort!;
    this.openSocket(request, connection, head);
  }

  answer(request: IncomingMessage, [collection, id, action]: string[]): Reply {
    if (request.method === 'GET' && !collection) {
      return new Reply(200, { 'content-type': 'text/html; charset=utf-8' }, this.page());
    }
    if (request.method !== 'POST' || collection !== 'devices' || action !== 'button') {
      throw new Refusal(404, 'The simulated hardware has no such address.');
    }
    const { store } = this.hardware;
    // A serial with bridge nodes belongs to a two-wire device, and all its nodes are released.
    // Without any, the id is looked up among the ordinary devices, and that device goes into
    // set-up mode.
    const nodes = store.where('BridgeNode', { serial: id });
    // A two-wire device leaves its bridge, and waits for any to take it in.
    for (const node of nodes) store.update('BridgeNode', node.id, { enrolled: false });
    if (!nodes.length) findDevice(this.hardware, id).change({ isInSetUp: true, isInRange: true });
    // Status 303 makes the browser fetch the page with GET, so reloading it does not press the
    // button again.
    return new Reply(303, { location: '/hardware' });
  }

  private page(): string {
    const networks = this.hardware.networks.map(({ ssid, password, rssi, hasInternet }) =>
      row([ssid || '(no name)', password || '(open)', `${rssi} dBm`, hasInternet ? 'yes' : 'no'].map(escape)),
    );
    return `<!doctype html>
<html lang="en">
<title>Simulated hardware</title>
<meta name="viewport" content="width=device-width">
<link rel="icon" href="data:,">
<style>
  body { font: 15px system-ui; margin: 2em }
  table { border-collapse: collapse }
  th, td { padding: .4em 1.5em .4em 0; border-bottom: 1px solid #ddd; text-align: left }
</style>
<h1>Simulated hardware</h1>
<h2>Networks</h2>
<table>${row(['Name', 'Password', 'Signal', 'Internet'], 'th')}${networks.join('\n')}</table>
<h2>Devices</h2>
<table>${row(['In the cloud', 'On the air', 'Model', 'Version', 'Network', 'State', 'Button'], 'th')}
${[...this.hardware.devices.map(deviceRow), ...twoWireRows(this.hardware.store)].join('\n')}</table>
</html>`;
  }
}

function deviceRow({ id, state, record, link }: Device): string {
  // A link outranks set-up mode: a device with both is shown as linked.
  const mode = link ? 'linked' : state.isInSetUp ? 'in set-up mode' : 'at work';
  const facts = [record?.name ?? '', state.name, state.model, state.version, state.ssid ?? '', mode];
  return rowWithButton(id, facts);
}

function twoWireRows(store: Store): string[] {
  // One serial can have several nodes. The map keeps the last of them, so a device with three
  // nodes still gets one row.
  const nodes = new Map(store.all('BridgeNode').map((node) => [node.serial, node]));
  return [...nodes.values()].map(({ serial, nodeId, model }) => {
    const [record] = store.where('IotSwitch', { serial });
    // One enrolled node is enough to count as at work, and its bridge is the one shown; the node
    // kept in the map need not be that one.
    const [held] = store.where('BridgeNode', { serial, enrolled: true });
    const bridge = store.get('IotBridge', held?.iotBridgeId);
    const mode = held ? 'at work' : 'in set-up mode';
    return rowWithButton(serial, [record?.name ?? '', nodeId, model, record?.version ?? '', bridge?.name ?? '', mode]);
  });
}

function rowWithButton(id: string, facts: unknown[]): string {
  // The id is encoded for the path first and then escaped for the attribute, so a slash in it does
  // not split the address.
  const action = escape(`/hardware/devices/${encodeURIComponent(id)}/button`);
  return row([...facts.map(escape), `<form method="post" action="${action}"><button>Hold its button</button></form>`]);
}
