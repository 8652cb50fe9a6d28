/*
 * Plays HomeKit accessories whose model decides which characteristics they have, through one table
 * that also gives the type ids and first values. A phone's read, write or identify passes a shared
 * gate that waits, tests reachability and notes the request before it is answered. State changes
 * go out to the listeners, with the changed values by characteristic id while the accessory can be
 * reached. Writes to two of the characteristics also start timed work: a firmware update, or a
 * bridge's enrolling or removing of another accessory, whose state the bridge then changes.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { Fields } from '../store.ts';
import { homeSsid } from './boxed.ts';
import { Device, DeviceState } from './device.ts';
import { Answer, DeviceRequest, isOlder, ok } from './exchange.ts';
import type { Hardware } from './hardware.ts';
import { UpdateServer } from './update-server.ts';

/**
 * The two digits complete HomeKit's base UUID, so '25' gives 00000025-0000-1000-8000-0026BB765291.
 */
const standard = (number: string) => `000000${number}-0000-1000-8000-0026BB765291`;
const vendor = (number: string) => `${number}F2CA-827A-11E5-8BCF-FEFF819CDC9F`;

const isMakers = (model: string) => model.startsWith('Q');
const isBridge = (model: string) => model === 'QBR01';
const hasLoad = (model: string) => isMakers(model) && !isBridge(model);
const isDimmable = (model: string) => /^Q(DM|PD|FN)/.test(model);
/**
 * Narrower than isDimmable: a QFN model has brightness and level limits, but no load type and no
 * fade times.
 */
const dimsBulbs = (model: string) => /^Q(DM|PD)/.test(model);
/**
 * QDM03 and QSW06 match, QDM02 and QBR01 don't. As updatesItself takes the other Q models, a model
 * has either `ota` or the `applyOta` group, never both.
 */
const isFirstGeneration = (model: string) => /^Q\w\w0[36]$/.test(model);
const updatesItself = (model: string) => isMakers(model) && !isFirstGeneration(model);
const always = () => true;

/** By the member of the state that holds the value. */
const characteristics: Record<
  string,
  [service: string, type: string, has: (model: string) => boolean, initial?: unknown]
> = {
  name: ['information', standard('23'), always],
  serial: ['information', standard('30'), always],
  model: ['information', standard('21'), always],
  version: ['information', standard('52'), always],
  hardwareVersion: ['information', standard('53'), isMakers, '1.10'],
  identify: ['information', standard('14'), always, 0],
  lockState: ['load', standard('1D'), (model) => !isMakers(model), 1],
  powerState: ['load', standard('25'), hasLoad, 0],
  brightness: ['load', standard('08'), isDimmable, 100],
  statusLedMode: ['settings', vendor('03C6'), isMakers, 255],
  autoOffTime: ['settings', vendor('03D6'), hasLoad, 0],
  minLevel: ['settings', vendor('02A6'), isDimmable, 10],
  maxLevel: ['settings', vendor('02B6'), isDimmable, 90],
  presetLevel: ['settings', vendor('02C6'), isDimmable, 0],
  dimLedMode: ['settings', vendor('03B6'), (model) => isDimmable(model) && model !== 'QPD02', 5],
  loadType: ['settings', vendor('03A6'), dimsBulbs, 1],
  fadeOffTime: ['settings', vendor('08D6'), dimsBulbs, 20],
  fadeOnTime: ['settings', vendor('08C6'), dimsBulbs, 10],
  ota: ['update', vendor('01C6'), isFirstGeneration, 0],
  applyOta: ['update', vendor('0136'), updatesItself, 0],
  otaStatus: ['update', vendor('0146'), updatesItself, 0],
  downloaded: ['update', vendor('0156'), updatesItself, ''],
  nodeEnrollId: ['nodes', vendor('0186'), isBridge, ''],
  nodeEnrollState: ['nodes', vendor('0196'), isBridge, 0],
  nodeScanList: ['nodes', vendor('01A6'), isBridge],
};

/**
 * Keeps the order of the table. 'Lock 200' gets just name, serial, model, version, identify and
 * lockState.
 */
const membersOf = (model: string) => Object.keys(characteristics).filter((name) => characteristics[name][2](model));

/**
 * All five share the member nodeEnrollState: a phone writes 1 or 2 as a command, and the bridge
 * overwrites it with 3 and later with 4 or 5.
 */
const [enroll, remove, started, succeeded, failed] = [1, 2, 3, 4, 5];
const [checkForUpdate, installUpdate] = [1, 2];
const commandMs = 3000;
const installMs = 10_000;

/**
 * An accessory of a phone's HomeKit home, or one that is yet to be added. Its id is HomeKit's. Beside its values it has:
 * - `homeId`, `nameInHome`, and as a two-wire device `bridgeId`
 * - as a bridge `hears` (dBm by device id), `hasStrayCharacter` and `reportsBeforeReply`
 * - `offeredFirmware`, `isSilent` (announces nothing), `wakesOnIdentify` and `answerMs`
 *
 * Faults name a characteristic by its member, or "all" (a read), "rename", "remove", "setup" and "command" (a bridge's).
 */
export class HomeKitAccessory extends Device {
  override readonly gatt = undefined;
  override readonly cloudModel = undefined;
  /**
   * The callback clears `ota` after the restart, and with that respondAtHome stops passing
   * requests to the update server.
   */
  private readonly updateServer = new UpdateServer(this, (version) => {
    this.restart(version);
    this.change({ ota: 0 });
  });

  constructor(hardware: Hardware, id: string) {
    super(hardware, id);
    // Its state is stored right after it is made.
    queueMicrotask(() => hardware.homeKit.publish());
  }

  /**
   * A bridged accessory also needs its bridge to be awake. A bridgeId that names no device makes
   * it unreachable.
   */
  get isReachable(): boolean {
    const { bridgeId } = this.state;
    return this.isAwake && (!bridgeId || !!this.hardware.device(bridgeId)?.isAwake);
  }

  /** Its service on the local network, if it has one now. */
  get announcement(): { name: string; address: string } | undefined {
    // The suffix keeps accessories with equal names apart: 'New Dimmer' with the suffix 0C01 is
    // announced as 'New Dimmer 0C01'.
    const { homeId, bridgeId, isSilent, name, suffix, localIP } = this.state;
    return homeId && !bridgeId && !isSilent && this.isAwake
      ? { name: `${name} ${suffix}`, address: localIP }
      : undefined;
  }

  get isTwoWire(): boolean {
    return this.state.model.endsWith('04');
  }

  defaults({ model, suffix }: DeviceState): Fields {
    // Only an undefined first value is left out, as for model, version and nodeScanList. Values
    // such as 0 and '' have to stay, so the filter below can't test for truthiness.
    const values = membersOf(model).map((member) => [member, characteristics[member][3]]);
    return {
      ...Object.fromEntries(values.filter(([, value]) => value !== undefined)),
      name: `Accessory ${suffix}`,
      serial: `1000_0000_${suffix}`,
      manufacturer: isMakers(model) ? 'Harlund Manufacturing' : 'Other Maker',
      ssid: homeSsid,
      isInSetUp: false,
      homeId: null,
      bridgeId: null,
      hears: {},
    };
  }

  /** What a phone knows of it without asking it. */
  describe(): Fields {
    const { id, homeId, nameInHome, name, manufacturer, model, version, bridgeId } = this.state;
    return {
      accessory: {
        id,
        homeId,
        name: nameInHome ?? name,
        manufacturer,
        model,
        firmwareVersion: version,
        isReachable: this.isReachable,
        isBridged: !!bridgeId,
        uniqueIdentifiersForBridgedAccessories: isBridge(model) ? this.nodes.map((node) => node.id) : [],
      },
      characteristics: membersOf(model).map((member) => {
        // memberOf and valuesOf build the same `${id}-${member}`, so a new form of the id has to
        // be made in all three places.
        const [service, characteristicType] = characteristics[member];
        return {
          id: `${id}-${member}`,
          serviceId: `${id}-${service}`,
          characteristicType,
          localizedDescription: member,
        };
      }),
    };
  }

  /**
   * The comparison needs super.change to put a new object in `this.state`. If the old one were
   * altered in place, `before` would show the new values and no change would be told.
   */
  override change(members: Partial<DeviceState>): void {
    const before = this.state;
    super.change(members);
    this.hardware.homeKit.publish();
    const changed = membersOf(before.model).filter((member) => this.state[member] !== before[member]);
    if (changed.length && this.isReachable) this.hardware.homeKit.tell('values', this.valuesOf(changed));
  }

  override respondAtHome(request: DeviceRequest): Promise<Answer> | undefined {
    return this.state['ota'] ? this.updateServer.respond(request) : undefined;
  }

  /** One characteristic or all of them. Reads and writes answer with the values by the characteristics' ids. */
  async read(characteristicId?: string): Promise<Fields> {
    // An id that the model doesn't have throws here, before the request is noted.
    const member = characteristicId && this.memberOf(characteristicId);
    await this.reach('GET', member ?? 'all');
    return this.valuesOf(member ? [member] : membersOf(this.state.model));
  }

  async write(characteristicId: string, value: unknown): Promise<Fields> {
    const member = this.memberOf(characteristicId);
    await this.reach('PUT', member, value);
    // The written value is stored first, because runCommand replaces a written 1 or 2 with 3 at
    // once. The reply therefore holds 3, or the outcome 4 or 5 if reportsBeforeReply made it wait.
    this.change({ [member]: value });
    if (member === 'applyOta') this.applyOta(value);
    if (member === 'nodeEnrollState') {
      const outcome = this.runCommand(value);
      if (this.state['reportsBeforeReply']) await outcome;
    }
    return this.valuesOf([member]);
  }

  async identify(): Promise<void> {
    // This has to come before reach, which throws while the accessory can't be reached.
    if (this.state['wakesOnIdentify']) this.change({ isInRange: true });
    await this.reach('PUT', 'identify', true);
  }

  /** Notes a request, and fails or waits where a fault says so. */
  async admit(method: string, url: string, body?: unknown): Promise<void> {
    const answer = await this.respond({ via: 'http', method, url, body }, () => ok());
    if (answer.code !== 200) throw new Error((answer.body as Fields)['message'] ?? 'The accessory refused.');
  }

  private get nodes(): HomeKitAccessory[] {
    return this.hardware.homeKit.accessories.filter(({ state }) => state['homeId'] && state['bridgeId'] === this.id);
  }

  private get heardNodes(): HomeKitAccessory[] {
    return this.hardware.homeKit.accessories.filter(({ id }) => id in this.state['hears']);
  }

  /**
   * With the suffix 0A01 a QDM04 is 'HARDNDimmer-0A01'. Bridges list and enroll a node by this id,
   * but remove it by its serial.
   */
  private get nodeId(): string {
    return `HARDN${isDimmable(this.state.model) ? 'Dimmer' : 'Switch'}-${this.state.suffix}`;
  }

  private async reach(method: string, url: string, body?: unknown): Promise<void> {
    // The wait comes before the reachability test, so an accessory that drops out meanwhile fails
    // the request. `ref: false` keeps a pending answer from holding the process open.
    if (this.state['answerMs']) await wait(this.state['answerMs'], undefined, { ref: false });
    if (!this.isReachable) throw new Error('The accessory is not reachable.');
    await this.admit(method, url, body);
  }

  private memberOf(characteristicId: string): string {
    const member = membersOf(this.state.model).find((member) => characteristicId === `${this.id}-${member}`);
    if (!member) throw new Error('The accessory has no such characteristic.');
    return member;
  }

  private valuesOf(members: string[]): Fields {
    // The scan list is worked out at each read and not kept in the state, so a change of `hears`
    // tells no new value for it.
    const valueOf = (member: string) => (member === 'nodeScanList' ? this.scanList() : this.state[member]);
    return Object.fromEntries(members.map((member) => [`${this.id}-${member}`, valueOf(member)]));
  }

  private scanList(): string {
    const { hears, hasStrayCharacter } = this.state;
    // Leaves out this bridge's own nodes but not those of another bridge. A bridge that hears
    // new-dimmer at -74 gives [{"id":"HARDNDimmer-0A01","rssi":-74}]; with the stray character at
    // its end the text is no longer valid JSON.
    const strangers = this.heardNodes.filter((node) => !this.nodes.includes(node));
    const list = JSON.stringify(strangers.map((node) => ({ id: node.nodeId, rssi: hears[node.id] })));
    return hasStrayCharacter ? `${list}ÿ` : list;
  }

  private applyOta(command: unknown): void {
    const { offeredFirmware, downloaded, version, otaStatus } = this.state;
    if (command === checkForUpdate && offeredFirmware)
      this.later(commandMs, () => this.change({ downloaded: offeredFirmware }));
    // A non-zero otaStatus means that an installation is running, so a second command can't start
    // another beside it.
    if (command !== installUpdate || otaStatus || !isOlder(version, downloaded)) return;
    this.change({ otaStatus: 1 });
    // Pads the version to three parts: '1.10' becomes 1, 10, 0, 0, is cut to three and gives
    // '1.10.0', while '2.2.0' stays as it is.
    const whole = [...downloaded.split('.'), 0, 0].slice(0, 3).join('.');
    this.later(installMs, () => this.change({ version: whole, otaStatus: 0 }));
  }

  /** Ends when the bridge has reported the outcome. */
  private runCommand(command: unknown): Promise<void> {
    // Read now, so that a write to nodeEnrollId during the delay doesn't redirect a command that
    // is already under way.
    const { nodeEnrollId } = this.state;
    const fault = this.takeFault('command');
    this.change({ nodeEnrollState: started });
    return new Promise((resolve) => {
      // The promise never settles and the state stays at 3, so a write that waits for the outcome
      // gets no reply.
      if (fault?.status === 'hang') return;
      this.later(commandMs + (fault?.delayMs ?? 0) * this.hardware.speed, () => {
        // A fault with a status fails the command without touching a node, while one with only a
        // delay lets it run late. A value other than 1 or 2 also ends as failed.
        const isDone =
          !fault?.status &&
          ((command === enroll && this.enrollNode(nodeEnrollId)) ||
            (command === remove && this.removeNode(nodeEnrollId)));
        this.change({ nodeEnrollState: isDone ? succeeded : failed });
        resolve();
      });
    });
  }

  private enrollNode(nodeId: string): boolean {
    // Its own nodes are searched too, so enrolling one again succeeds even when the bridge no
    // longer hears it.
    const node = [...this.nodes, ...this.heardNodes].find((node) => node.nodeId === nodeId);
    if (!node) return false;
    node.change({ homeId: this.state['homeId'], bridgeId: this.id });
    // Swaps the node id for the serial, say 'HARDNDimmer-0A01' for '1000_0000_0A01'. It happens
    // before the state turns to 4, so whoever sees the success can already read the serial that
    // removeNode needs.
    this.change({ nodeEnrollId: node.state['serial'] });
    return true;
  }

  private removeNode(serial: string): boolean {
    // Only nodes of this bridge count. An unknown serial gives false, which runCommand reports as
    // failed.
    const node = this.nodes.find(({ state }) => state['serial'] === serial);
    node?.change({ homeId: null, bridgeId: null });
    return !!node;
  }
}
