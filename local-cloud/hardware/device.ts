import { setTimeout as wait } from 'node:timers/promises';
import { addBridge, addMeter, addSwitch } from '../demo-home.ts';
import { masked } from '../masked.ts';
import type { Fields, Row } from '../store.ts';
import type { Network } from './boxed.ts';
import { Answer, DeviceRequest, Fault, isOlder, never, ok, Received, refusal } from './exchange.ts';
import type { Hardware } from './hardware.ts';
import { Central, JsonLink } from './json-link.ts';

/** The store's model for what devices remember. The REST interface does not serve it. */
export const stateModel = 'Hardware';

export interface DeviceState {
  /** The serial; of a hub, its panel's id. */
  id: string;
  kind: string;
  model: string;
  version: string;
  /** What it advertises; of a first-generation switch, its access point. */
  name: string;
  /** The four characters that tell its name from the names of its like. */
  suffix: string;
  rssi: number;
  mtu: number;
  isInRange: boolean;
  isInSetUp: boolean;
  ssid: string | null;
  iotConnectionStatus: 'Disconnected' | 'Connected' | 'Subscribed';
  environment: string | null;
  registerKey: string | null;
  localIP: string;
  [member: string]: any;
}

/** The Bluetooth service of a device, with the characteristics as the phone uses them. */
export interface Gatt {
  service: string;
  transmit: string;
  receive: string;
  frames?: string;
}

const secret = /^(passphrase|registerKey|key|authorizationCode)$/;
const scanMs = 4000;
const restartMs = 3000;
const joinMs = 2000;
/** As long as it tries a wrong password. */
const failedJoinMs = 12_000;

/** What all devices do: advertise, take a link, tell their status and the networks they see, join one, restart. */
export abstract class Device {
  /** Oldest first, with the secrets masked. */
  received: Received[] = [];
  link?: JsonLink;
  readonly gatt?: Gatt = { service: 'bc00', transmit: 'bc01', receive: 'bc02' };
  readonly canEncrypt: boolean = true;
  /** The model of its record in the cloud. */
  readonly cloudModel?: string = 'IotSwitch';

  protected isRestarting = false;
  protected isAccessPointClosed = false;
  private isJoining = false;
  /** It joined in this set-up, which therefore ends with the link. */
  private hasJoined = false;
  private scanStart?: number;

  constructor(
    readonly hardware: Hardware,
    readonly id: string,
  ) {}

  get state(): DeviceState {
    return this.hardware.store.get(stateModel, this.id) as DeviceState;
  }

  get record(): Row | undefined {
    return this.cloudModel ? this.hardware.store.where(this.cloudModel, { serial: this.id })[0] : undefined;
  }

  get isAwake(): boolean {
    return this.state.isInRange && !this.isRestarting;
  }

  get isAdvertising(): boolean {
    return !!this.gatt && this.isAwake && this.state.isInSetUp && !this.link;
  }

  /** The name of its access point while that is open. */
  get accessPoint(): string | undefined {
    return this.isAwake && this.state.isInSetUp && !this.isAccessPointClosed ? this.accessPointName : undefined;
  }

  protected get accessPointName(): string | undefined {
    return undefined;
  }

  /** The members that a new device of this kind has, its name among them. */
  abstract defaults(given: Pick<DeviceState, 'model' | 'version' | 'suffix'>): Fields;

  change(members: Partial<DeviceState>): void {
    this.hardware.store.update(stateModel, this.id, members);
    if (members.isInSetUp) this.isAccessPointClosed = this.hasJoined = false;
    if (members.isInRange === false) this.link?.drop();
    this.hardware.onAirChanged();
  }

  takeFault(path: string, method?: string): Fault | undefined {
    return this.hardware.takeFault(
      this.id,
      (fault) => path.includes(fault.path) && (fault.method ?? method) === method,
    );
  }

  /** The fault that the part of an image meets which ends here. */
  takeImageFault(end: number): Fault | undefined {
    return this.hardware.takeFault(this.id, ({ path, afterBytes = 0 }) => path === 'image' && afterBytes < end);
  }

  connect(central: Central): JsonLink {
    return (this.link = new JsonLink(this, central));
  }

  onLinkEnded(): void {
    this.link = this.scanStart = undefined;
    if (this.hasJoined) this.endSetUp();
  }

  /** True for a Bluetooth packet that is no request, and that the device has dealt with. */
  takesPacket(_packet: Fields): boolean {
    return false;
  }

  /** A write to the characteristic for firmware frames. */
  onFrame(_frame: Buffer): void {}

  /** The answer of its server in the home network, at `localIP`. None where it runs no server. */
  respondAtHome(_request: DeviceRequest): Promise<Answer> | undefined {
    return undefined;
  }

  note(request: DeviceRequest, code = 0): Received {
    const body = Buffer.isBuffer(request.body) ? request.body.length : masked(request.body, secret);
    const entry = { isEncrypted: false, ...request, body, code };
    this.received.push(entry);
    return entry;
  }

  /** Notes a request and answers it, as far as faults let it. `first` may answer in place of the device's routes. */
  async respond(request: DeviceRequest, first?: () => Answer | undefined): Promise<Answer> {
    const entry = this.note(request);
    const fault = this.takeFault(request.url, request.method);
    if (fault?.delayMs) await wait(fault.delayMs, undefined, { ref: false });
    if (fault?.status === 'hang' || !this.hardware.holds(this)) return never();
    const answer =
      typeof fault?.status === 'number'
        ? { code: fault.status, body: fault.body ?? {} }
        : (first?.() ?? this.answer(request) ?? this.unknownRoute());
    const whole = { fault, ...answer };
    if (whole.fault?.status === 'hang') return never();
    entry.code = answer.code;
    return whole;
  }

  /** Away for a moment, also for the cloud. It comes back with this version, unless `keepsOldVersion` or `staysAway`. */
  restart(newVersion?: string, changes: Fields = {}): void {
    this.isRestarting = true;
    this.link?.drop();
    this.report({ connected: false });
    this.later(restartMs, () => {
      const { version: oldVersion, keepsOldVersion, staysAway } = this.state;
      const version = newVersion && !keepsOldVersion ? newVersion : oldVersion;
      this.isRestarting = false;
      this.change({ version, isInRange: !staysAway });
      // An identify that was asked for meanwhile is carried out now.
      if (!staysAway) this.report({ connected: true, version, identify: this.record?.identify ?? 0, ...changes });
    });
  }

  /** Runs after a duration of the device's own, unless the device is gone by then. */
  later(ms: number, action: () => void): void {
    this.hardware.later(ms, () => this.hardware.holds(this) && action());
  }

  toJSON(): DeviceState {
    return { ...this.state, isLinked: !!this.link };
  }

  protected answer({ method, url, body }: DeviceRequest): Answer | undefined {
    switch (`${method} ${url}`) {
      case 'GET status':
        return ok(this.status());
      case 'PUT wifi/startScan':
        this.scanStart = Date.now();
        return ok({ scanning: true });
      case 'PUT wifi/stopScan':
        this.scanStart = undefined;
        return ok({ scanning: false });
      case 'GET networks':
        return ok(this.networkList(body?.cachedScanResults === true));
      case 'PUT wifi/join':
        if (typeof body?.ssid !== 'string') return refusal(400, 'ERR_INVALID_SSID');
        if (this.isJoining) return refusal(425, 'ERR_JOIN_IN_PROGRESS');
        this.join(body.ssid, body.passphrase, this.cloudSettings(body));
        return ok();
      case 'PUT harlundCloudSetup':
        this.change({ ...this.cloudSettings(body), iotConnectionStatus: 'Disconnected' });
        if (this.hardware.network(this.state.ssid)?.hasInternet) this.reachCloud();
        return ok();
      case 'PUT configurationFinished':
        this.change({ isConfigurationFinished: body?.finished === true });
        if (body?.finished === true) this.endSetUp();
        return ok();
      default:
        return undefined;
    }
  }

  protected unknownRoute(): Answer {
    return refusal(404, 'ERR_NOT_FOUND');
  }

  protected cloudSettings(body?: Fields): Partial<DeviceState> {
    return { environment: body?.['environment'] ?? null, registerKey: body?.['registerKey'] || null };
  }

  /** The member `networks` of a device replaces what it would see. */
  protected visibleNetworks(): Pick<Network, 'ssid' | 'securityType' | 'rssi'>[] {
    return this.state['networks'] ?? this.hardware.onAir(this);
  }

  /** With a wrong password nothing changes. */
  protected join(ssid: string, passphrase: unknown, settings: Partial<DeviceState> = {}): void {
    const network = this.hardware.network(ssid);
    const isRight = !!network && (!network.password || network.password === passphrase);
    this.isJoining = true;
    if (isRight) this.change({ ...settings, ssid: null, iotConnectionStatus: 'Disconnected' });
    this.later(1000, () => this.closeAccessPoint(true));
    this.later(isRight ? joinMs : failedJoinMs, () => {
      this.isJoining = false;
      if (!isRight) return this.closeAccessPoint(false);
      this.change({ ssid });
      this.onJoined();
      if (network.hasInternet) this.reachCloud();
    });
  }

  protected onJoined(): void {
    this.hasJoined = true;
    if (!this.link) this.endSetUp();
  }

  /** The fault "cloud" with a status keeps it from the cloud; with "hang" it arrives, but never says "Subscribed". */
  protected reachCloud(): void {
    const fault = this.takeFault('cloud');
    if (typeof fault?.status === 'number') return;
    this.later(1000, () => this.change({ iotConnectionStatus: 'Connected' }));
    this.later(2000 + (fault?.delayMs ?? 0) * this.hardware.speed, () => {
      this.enterCloud();
      if (fault?.status !== 'hang') this.change({ iotConnectionStatus: 'Subscribed' });
    });
  }

  /** A record that exists keeps its residence. */
  protected enterCloud(): void {
    const { id: serial, name, model, version, localIP, suffix } = this.state;
    if (this.record) return this.report({ connected: true, version, localIP });
    const mac = `02:48:4C:FF:${suffix.slice(0, 2)}:${suffix.slice(2)}`;
    this.addRecord({ serial, name, model, version, localIP, mac, residenceId: null });
  }

  protected addRecord(fields: Fields): void {
    addSwitch(this.hardware.store, fields['model'], { residentialRoomId: null, ...fields });
  }

  /** Tells the cloud, if that knows the device. */
  protected report(changes: Fields): void {
    const { record } = this;
    if (record) this.hardware.store.update(this.cloudModel!, record.id, changes);
  }

  private closeAccessPoint(isClosed: boolean): void {
    this.isAccessPointClosed = isClosed;
    this.hardware.onAirChanged();
  }

  private endSetUp(): void {
    this.hasJoined = false;
    this.change({ isInSetUp: false });
  }

  private status(): Fields {
    const { id, version, model, ssid, iotConnectionStatus, environment, localIP, isInSetUp } = this.state;
    return {
      serialNumber: id,
      version,
      model,
      ssid: ssid ?? '',
      linkStatus: ssid === null ? 'Disconnected' : 'Connected',
      iotConnectionStatus,
      environment: environment ?? 'prod',
      updateAvailable: false,
      updateVersion: '',
      updates: true,
      rssi: this.hardware.network(ssid)?.rssi ?? 0,
      IPv4Address: ssid === null ? '0.0.0.0' : localIP,
      IPv6Address: '',
      bleConfigState: isInSetUp ? 'Waiting' : 'Finished',
    };
  }

  private networkList(isCached: boolean): Fields {
    const all = this.visibleNetworks().map(({ ssid, securityType, rssi }, id) => {
      return { id, ssid, ssidHex: Buffer.from(ssid).toString('hex'), securityType, rssi };
    });
    if (!isCached || this.scanStart === undefined) return { networks: all, scanning: false };
    const progress = ((Date.now() - this.scanStart) * this.hardware.speed) / scanMs;
    return { networks: all.slice(0, Math.ceil(all.length * progress)), scanning: progress < 1 };
  }
}

export class Bridge extends Device {
  override readonly cloudModel = 'IotBridge';

  defaults({ suffix }: DeviceState): Fields {
    return { name: `HARDS-Bridge-${suffix}`, heldNodes: [] };
  }

  protected override answer(request: DeviceRequest): Answer | undefined {
    return request.url === 'wifi/startScan' && isOlder(this.state.version, '1.0.0') ? undefined : super.answer(request);
  }

  protected override addRecord(fields: Fields): void {
    addBridge(this.hardware.store, fields, this.state['heldNodes']);
  }
}

export class Meter extends Device {
  override readonly cloudModel = 'IotMma';

  defaults({ suffix }: DeviceState): Fields {
    return { name: `HARLC-Meter-${suffix}` };
  }

  protected override addRecord(fields: Fields): void {
    addMeter(this.hardware.store, fields);
  }
}

/** Another maker's device: it advertises, and offers nothing but its battery's level. */
export class Stranger extends Device {
  override readonly gatt = { service: '180f', transmit: '2a1a', receive: '2a19' };
  override readonly cloudModel = undefined;

  defaults({ suffix }: DeviceState): Fields {
    return { name: `Gadget ${suffix}` };
  }

  override takesPacket(): boolean {
    return true;
  }
}
