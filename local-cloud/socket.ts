/*
 * Keeps one Client for each open SockJS connection and passes record changes on to those who
 * subscribed. A new connection is challenged, signs in with a token and then subscribes to records
 * that its person may see. The store reports changes to tell, which also withdraws sign-ins and
 * subscriptions when a token or a right ends, before notify writes to the matching clients.
 * Subscriptions are plain keys of model and id, so subscribing and notifying must build them
 * alike.
 */
import { IncomingMessage, ServerResponse } from 'node:http';
import { Duplex } from 'node:stream';
import sockjs from 'sockjs';
import { Persons } from './persons.ts';
import { definitions, sees } from './rights.ts';
import { Change, Fields, Id, parseId, Store } from './store.ts';

/**
 * personId and tokenId are set and cleared together; without them the connection isn't signed in.
 */
interface Client {
  connection: sockjs.Connection;
  personId?: Id;
  tokenId?: Id;
  /** "IotSwitch/12" */
  subscriptions: Set<string>;
  /** What the client sent, without its token. */
  frames: Fields[];
}

/** The live socket: tells every subscriber of a record when that record is saved or deleted. */
export class LiveSocket {
  /** Answers requests and upgrades below "/socket". */
  readonly handle: (request: IncomingMessage, answer: ServerResponse | Duplex, head?: Buffer) => void;
  private readonly clients = new Set<Client>();

  constructor(
    private readonly store: Store,
    private readonly persons: Persons,
  ) {
    const server = sockjs.createServer({ prefix: '/socket', log: () => undefined });
    // The library's types allow a null connection, which is passed over.
    server.on('connection', (connection: sockjs.Connection | null) => connection && this.greet(connection));
    // The type declarations of the library leave this method out.
    this.handle = (server as unknown as { middleware(): LiveSocket['handle'] }).middleware();
    store.onChange((change) => this.tell(change));
  }

  list() {
    return [...this.clients].map(({ personId = null, subscriptions, frames }) => ({
      personId,
      subscriptions: [...subscriptions],
      frames,
    }));
  }

  /**
   * Clients leave the set through their own close event, not here.
   */
  drop(): void {
    for (const { connection } of this.clients) connection.close('3000', 'Go away!');
  }

  /**
   * The text goes out as it is, without being turned into JSON, and to connections that aren't
   * signed in as well.
   */
  send(text: string): void {
    for (const { connection } of this.clients) connection.write(text);
  }

  /** Takes the sign-in of connections back; they hear nothing until they open a new socket. */
  challenge(tokenId?: Id): void {
    for (const client of this.clients) {
      // Without a token id every connection is challenged, otherwise just those signed in with
      // that token.
      if (tokenId !== undefined && client.tokenId !== tokenId) continue;
      client.personId = client.tokenId = undefined;
      client.subscriptions.clear();
      write(client, { type: 'challenge' });
    }
  }

  private greet(connection: sockjs.Connection): void {
    const client: Client = { connection, subscriptions: new Set(), frames: [] };
    this.clients.add(client);
    connection.on('close', () => this.clients.delete(client));
    connection.on('data', (text: string) => this.receive(client, text));
    write(client, { type: 'challenge' });
  }

  private receive(client: Client, text: string): void {
    let frame: any;
    try {
      frame = JSON.parse(text);
    } catch {
      client.connection.close('3000', 'Broken framing.');
      return;
    }
    // The text "null" is valid JSON, and taking it apart without the empty object would throw.
    const { type, token, subscription } = frame ?? {};
    client.frames.push(token ? { token: '***' } : { type, subscription });
    // A frame with a token counts as a sign-in even if it names a subscription too.
    if (token) this.signIn(client, token);
    else if (subscription) this.subscribe(client, type, subscription);
  }

  private signIn(client: Client, token: Fields): void {
    const known = this.persons.token(token['id']);
    // The ids are compared as text, so 12 and "12" name the same person.
    if (!known || String(known.personId) !== String(token['userId'])) {
      write(client, { type: 'status', status: 'not ready' });
      write(client, { type: 'challenge' });
      // The close follows a second later, leaving time for the two frames above to go out.
      setTimeout(() => client.connection.close('4003', 'unauthorized'), 1000);
      return;
    }
    // Each "ready" makes the app subscribe anew, so a token gets only one.
    if (client.tokenId === known.id) return;
    client.personId = known.personId;
    client.tokenId = known.id;
    write(client, { type: 'status', status: 'ready' });
  }

  private subscribe(client: Client, type: unknown, { modelName, modelId }: Fields): void {
    // The parsed id makes the key uniform: "012" for an IotSwitch gives "IotSwitch/12", the key
    // that notify builds. An unknown model gives no id, so no record is found and the frame has no
    // effect.
    const id = definitions.has(modelName) ? parseId(modelName, String(modelId)) : undefined;
    if (type === 'unsubscribe') client.subscriptions.delete(`${modelName}/${id}`);
    const record = type === 'subscribe' ? this.store.get(modelName, id) : undefined;
    if (record && sees(this.store, client.personId, modelName, record)) client.subscriptions.add(`${modelName}/${id}`);
  }

  /**
   * Checks existing subscriptions against the present rights, since sees is otherwise asked only
   * when subscribing. Deleting from a set while walking through it is allowed.
   */
  private endForbiddenSubscriptions(): void {
    for (const { personId, subscriptions } of this.clients) {
      for (const subscription of subscriptions) {
        const [model, id] = subscription.split('/');
        const record = this.store.get(model, parseId(model, id));
        if (record && !sees(this.store, personId, model, record)) subscriptions.delete(subscription);
      }
    }
  }

  private tell({ event, model, record, changes }: Change): void {
    if (model === 'Token' && event === 'deleted') this.challenge(record.id);
    // An organization gives a home up when this member is set to null. A save that doesn't touch
    // it has undefined here and doesn't count.
    const isHandOver = model === 'Residence' && changes['residentialOrganizationId'] === null;
    if (isHandOver || model === 'ResidentialOrganizationPermission') this.endForbiddenSubscriptions();
    if (model === 'ResidentialBreaker') {
      // Breakers are announced by their panel.
      const data = { ResidentialBreaker: [{ ...changes, id: record.id }] };
      // Subscribers of the panel get a list with one breaker, holding its changes and its id. The
      // deletion of a breaker isn't announced.
      if (event === 'saved') this.notify('saved', 'ResidentialBreakerPanel', record.residentialBreakerPanelId, data);
    } else if (definitions.has(model)) this.notify(event, model, record.id, changes);
  }

  private notify(event: Change['event'], modelName: string, modelId: Id, data: Fields): void {
    const key = `${modelName}/${modelId}`;
    const frame = { type: 'notification', notification: { event, modelName, modelId, data } };
    for (const client of this.clients) {
      if (client.subscriptions.has(key)) write(client, frame);
      // Removed after the last notification, since a deleted record has nothing more to tell.
      if (event === 'deleted') client.subscriptions.delete(key);
    }
  }
}

const write = (client: Client, frame: object) => client.connection.write(JSON.stringify(frame));
