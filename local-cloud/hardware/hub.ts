/*
 * Plays the data hub of a breaker panel. A request is split into collection, id and action and
 * handed to the panel's or the breaker's operations, which write through `change`. Out of the
 * cloud the hub goes by its own state; once subscribed, it reads its breakers and part of its
 * attributes from the store. Entering the cloud copies its state there, and set-up mode first
 * copies the cloud's version back, so neither switch loses what was written.
 */
import { removeWithChildren } from '../engine.ts';
import type { Fields, Row } from '../store.ts';
import { Device, DeviceState } from './device.ts';
import { Answer, DeviceRequest, isRecord, ok } from './exchange.ts';

/**
 * Panel routes accept this id as well as the hub's own.
 */
const defaultId = '00000-00000-00000-00000';
/**
 * The action is optional, and a deeper path or a trailing slash doesn't match. The id stays
 * URL-encoded, which onBreaker allows for.
 */
const route = /^\/api\/(residentialBreakerPanels|residentialBreakers)\/([^/]+)(?:\/([^/]+))?$/;

const failure = (code: number, error: string, message: string): Answer => ({
  code,
  body: { error: { code: error, message } },
});
/**
 * messageType comes last, so a member of that name in the record can't replace it.
 */
const ack = (record: Fields = {}, afterwards?: () => void) => ok({ ...record, messageType: 'ACK' }, afterwards);

/** Breakers that sit in a panel and that its hub has yet to discover, so none has a name or a position. */
export function installedBreakers(suffix: string, kinds: (Fields & { model: string })[]): Fields[] {
  // QBR230 gives 2 poles and a rating of 30, QBR115 gives 1 and 15. For HSBMA the rest of the
  // model is 'A', which is not a number, so the rating falls back to 0. Spreading `kind` last lets
  // an entry set its own name or updateStatus.
  return kinds.map((kind, index) => ({
    id: `4C45${suffix}${String(index + 1).padStart(4, '0')}`,
    name: '',
    position: 0,
    poles: kind.model.startsWith('QBR2') ? 2 : 1,
    currentRating: Number(kind.model.slice(4)) || 0,
    branchType: '',
    hsbmaId: '',
    hsbmaId2: '',
    currentState: 'ManualON',
    operationalState: 'Normal',
    blinkLED: false,
    serialNumber: `QB26-${suffix}${index + 1}`,
    firmwareVersionBLE: 'KXB7551000112',
    firmwareVersionSiLabs: 'KXB7552000107',
    ...kind,
  }));
}

const half = { model: 'HSBMA' };
const inBoxedPanel = [
  ...['QBR115', 'QBR230', 'QBR120', 'QBR115'].map((model) => ({ model })),
  { model: 'QBR120', updateStatus: 'UPDATING' },
  { model: 'QBR115', name: 'Next Door' }, // in a neighbour's panel, within the hub's radio range
  half,
  half,
  half,
];
/** What an electrician has added to a panel that is at work. */
export const addedToWorkingPanel = [{ model: 'QBR230' }, { model: 'QBR115' }, half];

/** Only hubs report such networks: one without a strength, and one whose name they can't read. */
const oddNetworks = [{ ssid: 'Attic' }, { ssid: 'Caf\\xC3\\xA9', signalStrength: -55 }];

/** What a hub keeps of its panel's record in the cloud. */
const keptAttributes = ['name', 'panelSize', 'orientation', 'versionBSMRadio', 'updateAvailability', 'packageVer'];

/** The data hub of a breaker panel. It serves the same routes on its access point and, in plain, over Bluetooth. */
export class Hub extends Device {
  override readonly gatt = { service: '66ab', transmit: '66ad', receive: '66ac' };
  override readonly canEncrypt = false;
  override readonly cloudModel = 'ResidentialBreakerPanel';

  override get record(): Row | undefined {
    return this.hardware.store.get(this.cloudModel, this.id);
  }

  protected override get accessPointName(): string {
    return this.id;
  }

  /** While it is in the cloud, a hub follows what is written there. */
  private get memory(): Pick<DeviceState, 'attributes' | 'breakers'> {
    const { record } = this;
    const { attributes, breakers, iotConnectionStatus } = this.state;
    // Both are needed: a record can outlast the subscription, and until the hub is subscribed its
    // own state is what counts.
    if (!record || iotConnectionStatus !== 'Subscribed') return { attributes, breakers };
    return {
      attributes: { ...attributes, ...Object.fromEntries(keptAttributes.map((name) => [name, record[name]])) },
      breakers: this.hardware.store.where('ResidentialBreaker', { residentialBreakerPanelId: this.id }),
    };
  }

  private get breakers(): Fields[] {
    return this.memory['breakers'];
  }

  /** `attributes` holds what was written to the panel. */
  defaults({ suffix, version }: DeviceState): Fields {
    // The breakers start out as undiscovered, and `breakers` stays empty until a discovery moves
    // them over or one is added by hand.
    return {
      name: `HDATA_${suffix}_${version}`,
      mtu: 104,
      versionBSMRadio: 'KXB7553000121',
      updateAvailability: 'UP_TO_DATE',
      attributes: {},
      breakers: [],
      undiscovered: installedBreakers(suffix, inBoxedPanel),
      isDiscovering: false,
      hasCable: false,
      echo: true,
      isScanReversed: false,
    };
  }

  /** Set-up mode is what a power cycle leads to: the hub leaves its network, and with that the cloud. */
  override change(members: Partial<DeviceState>): void {
    if (!members.isInSetUp) return super.change(members);
    // The memory is read while the hub may still be subscribed, which saves the cloud's version
    // into the state. After the disconnect the getter would give the hub's older copy. `members`
    // come last, so a factory reset can still replace what was saved.
    super.change({ ...this.memory, iotConnectionStatus: 'Disconnected', ...members });
    this.report({ online: null, offline: new Date().toISOString(), status: 'NOT_READY' });
  }

  override toJSON(): DeviceState {
    // Shows the attributes and breakers that the hub goes by now, which for a subscribed hub
    // differ from the stored state.
    return { ...super.toJSON(), ...this.memory };
  }

  /** Ends a discovery that the cloud started. */
  discoverIntoCloud(): void {
    // These breakers go straight into the store. The count is reported last, so that for a
    // subscribed hub it includes them.
    this.state['undiscovered'].forEach((breaker: Fields) => this.publishBreaker(breaker));
    this.change({ undiscovered: [] });
    this.report({ breakerCount: this.breakers.length });
  }

  override takesPacket(packet: Fields): boolean {
    // Only a packet without members is handled here, by sending back the echo setting.
    if (Object.keys(packet).length) return false;
    this.link?.send({ echo: this.state['echo'] });
    return true;
  }

  protected override answer({ method, url, body }: DeviceRequest): Answer | undefined {
    if (method === 'GET' && url === '/api') return ok({ message: 'Harlund data hub' });
    // A path that doesn't match gives an empty list, so `collection` is undefined and the request
    // is left unanswered here.
    const [, collection, id, action = ''] = route.exec(url) ?? [];
    if (!collection) return undefined;
    if (method === 'POST' && body !== undefined && !isRecord(body)) {
      return failure(400, 'INVALID_PROPERTIES', 'The body has to be a record.');
    }
    // Without an action just the method remains, as in 'GET'; with one it is, for example, 'POST
    // AddBreaker'.
    const operation = `${method} ${action}`.trim();
    if (collection === 'residentialBreakers') return this.onBreaker(operation, id, body ?? {});
    return id === defaultId || id === this.id
      ? this.onPanel(operation, body ?? {})
      : failure(404, 'INVALID_ID', 'This is another panel.');
  }

  protected override unknownRoute(): Answer {
    return failure(404, 'NOT_IMPLEMENTED', 'There is no such route.');
  }

  protected override enterCloud(): void {
    const { store } = this.hardware;
    // Taken before the store is altered: this list decides which stored breakers stay and which
    // are removed with their children.
    const { breakers } = this;
    const panel = { ...this.panel(), online: new Date().toISOString(), offline: null, status: 'SYNCHRONIZING' };
    // Only a new record starts without a residence and with no custom notifications.
    if (this.record) this.report(panel);
    else store.add(this.cloudModel, { residenceId: null, customNotifications: [], ...panel }, this.id);
    for (const { id } of store.where('ResidentialBreaker', { residentialBreakerPanelId: this.id })) {
      if (!breakers.some((breaker) => breaker['id'] === id)) removeWithChildren(store, 'ResidentialBreaker', id);
    }
    breakers.forEach((breaker) => this.publishBreaker(breaker));
    // Set-up mode sets `online` to null, so a hub that has left the cloud within this second isn't
    // marked as ready.
    this.later(1000, () => this.record?.online && this.report({ status: 'READY' }));
  }

  /** A breaker that was updating during the set-up has finished by now. */
  private publishBreaker(breaker: Fields): void {
    const { store } = this.hardware;
    const online = { online: new Date().toISOString(), offline: null };
    // The later members win: whatever the breaker held, it ends up online, not updating and in
    // this panel.
    const fields = { ...breaker, ...online, updateStatus: '', residentialBreakerPanelId: this.id };
    if (store.get('ResidentialBreaker', breaker['id'])) store.update('ResidentialBreaker', breaker['id'], fields);
    else store.add('ResidentialBreaker', fields, breaker['id']);
  }

  /**
   * The order sets who wins. Written attributes replace the defaults above them, such as name and
   * panelSize, but not the members below, so a written id, breakerCount or wifiMode has no effect.
   * Without a network the mode is 'Disabled' with a cable and 'AccessPoint' without one.
   */
  private panel(): Fields {
    const { id, model, version, versionBSMRadio, updateAvailability, attributes, ssid, hasCable } = this.state;
    return {
      name: '',
      panelSize: 0,
      orientation: 0,
      commissioned: false,
      updateStatus: '',
      packageVer: version,
      updateVersion: updateAvailability === 'UPDATE_AVAILABLE' ? '1.9.2.40' : version,
      versionBSMRadio,
      updateAvailability,
      ...attributes,
      id,
      model,
      breakerCount: this.breakers.length,
      wifiSSID: ssid ?? '',
      wifiMode: ssid !== null ? 'Client' : hasCable ? 'Disabled' : 'AccessPoint',
      wifiRSSI: this.hardware.network(ssid)?.rssi ?? 0,
    };
  }

  private onPanel(operation: string, body: Fields): Answer | undefined {
    const { attributes, undiscovered, isDiscovering } = this.state;
    switch (operation) {
      case 'GET':
        return ok(this.panel());
      case 'POST':
        // Only a literal true resets the hub. The reset is passed on as the step for afterwards,
        // not done before the answer is made.
        if (body['factoryReset'] === true) return ack({}, () => this.box());
        // Merges, so attributes from earlier writes stay. The answer is built after the change and
        // shows the new values.
        this.change({ attributes: { ...attributes, ...body } });
        return ack(this.panel());
      case 'GET certificate':
        return ok(`-----BEGIN CERTIFICATE-----\n${btoa(this.id)}\n-----END CERTIFICATE-----`);
      case 'GET residentialBreakers':
        return ok(this.breakers);
      case 'GET wifiSSIDsWithRSSI': {
        const seen = [
          ...this.visibleNetworks().map(({ ssid, rssi }) => ({ ssid, signalStrength: rssi })),
          ...oddNetworks,
        ];
        // Reversed before the ids are given, so they count up from 0 in either order.
        if (this.state['isScanReversed']) seen.reverse();
        return ok({ ssids: seen.map((network, id) => ({ id, ...network })) });
      }
      case 'POST AddBreaker': {
        // A breaker with an hsbmaId starts as 'ManualON' unless the body brings a state of its
        // own.
        const measured = body['hsbmaId'] && { currentState: 'ManualON' };
        // Without an id it gets the last 12 hex digits of a random UUID in capitals.
        const breaker = { ...measured, ...body, id: body['id'] || crypto.randomUUID().slice(-12).toUpperCase() };
        // An entry with the same id is dropped first, so adding it again replaces it and moves it
        // to the end.
        this.change({ breakers: [...this.breakers.filter(({ id }) => id !== breaker.id), breaker] });
        return ok(breaker);
      }
      case 'POST discoverBreakersStart':
        if (!Number.isInteger(body['timeout'])) return failure(400, 'INVALID_TIMEOUT', 'A discovery needs a timeout.');
        if (isDiscovering) return failure(409, 'BSM_DISCOVERY_IN_PROGRESS', 'Discovery in progress...');
        this.change({ isDiscovering: true });
        return ack();
      case 'GET discoverBreakersStop':
        if (isDiscovering) {
          // Emptying `undiscovered` in the same change keeps a later discovery from adding these
          // breakers twice.
          this.change({ isDiscovering: false, breakers: [...this.breakers, ...undiscovered], undiscovered: [] });
        }
        return ok(this.breakers);
      case 'POST wifiConnect':
        if (typeof body['ssid'] !== 'string') return failure(400, 'INVALID_SSID', 'A join needs an SSID.');
        return ack({}, () => this.join(body['ssid'], body['passphrase']));
      case 'POST wifiDisable':
        return { ...ack({}, () => this.useCable()), fault: { device: this.id, path: operation, status: 'drop' } };
      default:
        return undefined;
    }
  }

  private onBreaker(operation: string, id: string, body: Fields): Answer | undefined {
    // The id from the route is still encoded, so the breaker's id is encoded for the comparison:
    // 'A B' is found as 'A%20B'.
    const breaker = this.breakers.find((each) => encodeURIComponent(each['id']) === id);
    if (!breaker) return failure(404, 'INVALID_ID', 'There is no such breaker.');
    const write = (changes: Fields) => {
      // The id comes last, so a body can't give the breaker another one.
      const changed = { ...breaker, ...changes, id: breaker['id'] };
      this.change({ breakers: this.breakers.map((each) => (each === breaker ? changed : each)) });
      return ack(changed);
    };
    switch (operation) {
      case 'POST':
        return write(body);
      // This changes the breaker although it is a GET, through the same write as a POST.
      case 'GET trip':
        return write({ currentState: 'SoftwareTrip' });
      case 'DELETE delete':
        this.change({ breakers: this.breakers.filter((each) => each !== breaker) });
        return ack();
      default:
        return undefined;
    }
  }

  private useCable(): void {
    this.isAccessPointClosed = true;
    this.change({ ssid: null, iotConnectionStatus: 'Disconnected' });
    // Without a cable the hub has no network left, so after two seconds it goes into set-up mode.
    // With one it goes on to the cloud.
    if (!this.state['hasCable']) return this.later(2000, () => this.change({ isInSetUp: true }));
    this.onJoined();
    this.reachCloud();
  }

  private box(): void {
    // Takes fresh defaults, which fill `undiscovered` again. As isInSetUp is true, `change` first
    // saves the cloud's version, and the values given here then replace it. hasCable and the other
    // settings not listed stay as they are.
    const { attributes, breakers, undiscovered, isDiscovering } = this.defaults(this.state);
    const unjoined = { ssid: null, iotConnectionStatus: 'Disconnected', isInSetUp: true } as const;
    this.change({ attributes, breakers, undiscovered, isDiscovering, ...unjoined });
  }
}
