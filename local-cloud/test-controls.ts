/*
 * Lets tests reset the cloud, edit records, plan faults, cut the connection and read what was
 * requested. The server asks takeFault and note about each cloud request and looks at reachable,
 * while handle serves the commands that change this state. Log entries are shared with the server,
 * which fills in body and status later.
 */
import { DemoSeed, furnish } from './demo-home.ts';
import { controlHardware } from './hardware/controls.ts';
import { masked } from './masked.ts';
import { Cloud } from './operations/operation.ts';
import { Refusal } from './refusal.ts';
import { LiveSocket } from './socket.ts';
import { Fields, parseId } from './store.ts';

interface Fault {
  /**
   * Left out, the fault meets any method.
   */
  method?: string;
  path: string;
  /** "withhold" carries the request out and keeps the reply back. */
  status?: number | 'hang' | 'withhold';
  delayMs?: number;
  /**
   * How many requests the fault meets; handle fills in 1 when it is missing.
   */
  times?: number;
}

interface LoggedRequest {
  method: string;
  path: string;
  query: Fields;
  /**
   * Stays undefined until the server has read the body and masked it.
   */
  body: unknown;
  /** 0 while the request has no answer. */
  status: number;
}

/** What tests do to the cloud from behind, and what they want to know about it. */
export class TestControls {
  reachable = true;
  private faults: Fault[] = [];
  private log: LoggedRequest[] = [];

  constructor(
    private readonly cloud: Cloud,
    private readonly socket: LiveSocket,
  ) {}

  note(method: string, path: string, query: Fields): LoggedRequest {
    // What travels between the app, an outside service and the cloud carries the token under other names.
    const shown = /^\/outside\/|^\/api\/\w+Integrations\//.test(path) ? masked(query, /^state$|code/i) : query;
    const entry: LoggedRequest = { method, path, query: masked(shown) as Fields, body: undefined, status: 0 };
    this.log.push(entry);
    return entry;
  }

  /** The fault that the next matching request meets, which uses it up. */
  takeFault(method: string, path: string): Fault | undefined {
    // The path is a beginning, so "/api/Hcs" also meets "/api/HcsApps". Among several matches the
    // one added first wins.
    const fault = this.faults.find((each) => path.startsWith(each.path) && (!each.method || each.method === method));
    // With times 2 the first request leaves 1 and the fault stays; the second reaches 0 and
    // removes it.
    if (fault && --fault.times! <= 0) this.faults.splice(this.faults.indexOf(fault), 1);
    return fault;
  }

  handle(method: string, [control, ...path]: string[], body: any): unknown {
    const [model, idText] = path;
    if (control === 'hardware') return controlHardware(this.cloud.hardware, method, path, body);
    const { store, persons, devices } = this.cloud;
    switch (`${method} ${control}`) {
      // The running parts are stopped and the sockets dropped before the records go, and the
      // hardware starts again once the new home is furnished. The request log is kept.
      case 'POST reset':
        devices.stop();
        this.cloud.hardware.stop();
        this.cloud.panels.stop();
        this.socket.drop();
        store.clear();
        // Emptied in place, so whoever holds this array sees it empty too.
        persons.mails.length = 0;
        this.faults = [];
        this.reachable = true;
        furnish(this.cloud, (body?.seed ?? 'demo') as DemoSeed);
        this.cloud.hardware.start();
        return {};
      case 'GET mails':
        return persons.mails;
      case 'GET requests':
        return this.log;
      case 'DELETE requests':
        this.log = [];
        return {};
      case 'GET records':
        return store.all(model);
      case 'POST records': {
        // Numbered models need digits here, and a missing id is refused, so a test has to choose
        // the id itself.
        const id = parseId(model, idText ?? '');
        if (id === undefined) throw new Refusal(400, `"${idText}" can't be the id of a ${model}.`);
        // Works as add or replace: existing records keep the members that the body doesn't name.
        // An update is announced to live subscribers, an addition isn't.
        return store.get(model, id) ? store.update(model, id, body ?? {}) : store.add(model, body ?? {}, id);
      }
      case 'POST faults':
        if (typeof body?.path !== 'string') throw new Refusal(400, 'A fault needs a path.');
        this.faults.push({ ...body, times: body.times ?? 1 });
        return {};
      case 'POST reachable':
        // Anything but an explicit false, even an empty body, makes the cloud reachable.
        this.reachable = body?.up !== false;
        // The flag stops new requests and upgrades only, so sockets already open have to be closed
        // here.
        if (!this.reachable) this.socket.drop();
        return {};
      case 'GET sockets':
        return this.socket.list();
      case 'POST sockets':
        if (body?.action === 'drop') this.socket.drop();
        else if (body?.action === 'challenge') this.socket.challenge();
        else if (body?.action === 'send') this.socket.send(String(body.text));
        else throw new Refusal(400, 'The action is "drop", "challenge" or "send".');
        return {};
      // Ends the sessions of the person with this email address.
      case 'POST tokens': {
        const person = persons.byEmail(body?.email);
        if (!person) throw new Refusal(404, 'There is no such person.');
        persons.endSessions(person.id);
        return {};
      }
      default:
        throw new Refusal(404, `There is no test control ${method} ${control}.`);
    }
  }
}
