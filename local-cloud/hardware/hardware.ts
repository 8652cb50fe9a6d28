import { Refusal } from '../refusal.ts';
import type { Change, Fields, Row, Store } from '../store.ts';
import { boxedDevices, demoNetworks, homeSsid, Network } from './boxed.ts';
import { Bridge, Device, DeviceState, Meter, stateModel, Stranger } from './device.ts';
import type { Fault } from './exchange.ts';
import { Gen1Switch } from './gen1-switch.ts';
import { Gen2Switch } from './gen2-switch.ts';
import { HomeKitAccessory } from './homekit-accessory.ts';
import { HomeKitHomes } from './homekit-homes.ts';
import { addedToWorkingPanel, Hub, installedBreakers } from './hub.ts';
import { Phone } from './phone.ts';
import { VoiceDimmer } from './voice-dimmer.ts';

const kinds: Record<string, new (hardware: Hardware, id: string) => Device> = {
  'gen1-switch': Gen1Switch,
  'gen2-switch': Gen2Switch,
  'voice-dimmer': VoiceDimmer,
  bridge: Bridge,
  meter: Meter,
  hub: Hub,
  'homekit-accessory': HomeKitAccessory,
  stranger: Stranger,
};

/** The kind of the device behind a record, by the record's model. */
const kindOfRecord: Record<string, (record: Row) => string | undefined> = {
  IotSwitch: ({ model = '', version = '' }) => {
    // Two-wire devices have no radio but the one to their bridge.
    if (model.endsWith('04')) return undefined;
    if (model.startsWith('QVD')) return 'voice-dimmer';
    const isFirstGeneration = model.startsWith('QBC') || (version.startsWith('1.') && !model.endsWith('02'));
    return isFirstGeneration ? 'gen1-switch' : 'gen2-switch';
  },
  IotBridge: () => 'bridge',
  IotMma: () => 'meter',
  ResidentialBreakerPanel: () => 'hub',
};

const suffixOf = (text: string) => text.replace(/[\W_]/g, '').slice(-4).toUpperCase();

/** The world around the phones: the networks, the devices in range, and what tests have in store for them. */
export class Hardware {
  /** Divides every duration of the devices. */
  speed = 1;
  networks: readonly Network[] = demoNetworks;
  faults: Fault[] = [];
  readonly phones = new Map<string, Phone>();
  readonly homeKit = new HomeKitHomes(this);
  private readonly known = new Map<string, Device>();
  private readonly timers = new Set<NodeJS.Timeout>();

  constructor(readonly store: Store) {
    store.onChange((change) => this.follow(change));
  }

  /** With one behind every device or panel record. */
  get devices(): Device[] {
    for (const [model, kindOf] of Object.entries(kindOfRecord)) {
      for (const record of this.store.all(model)) {
        const id = record.serial ?? record.id;
        const kind = typeof id === 'string' && !this.known.has(id) && kindOf(record);
        if (kind) this.install(id, kind, record);
      }
    }
    return [...this.known.values()];
  }

  /** Brings the devices of a store that was just filled to life, and adds the boxed ones that it lacks. */
  start(): void {
    for (const { id, kind } of this.store.all(stateModel) as DeviceState[])
      this.known.set(id, new kinds[kind](this, id));
    for (const boxed of Object.values(boxedDevices)) if (!this.known.has(boxed.id)) this.add(boxed);
    this.homeKit.start();
  }

  /** Ends all that goes on, and undoes what tests have set. */
  stop(): void {
    for (const device of this.known.values()) device.link?.drop();
    for (const phone of this.phones.values()) phone.switchOff();
    for (const timer of this.timers) clearTimeout(timer);
    for (const each of [this.known, this.phones, this.timers]) each.clear();
    this.speed = 1;
    this.networks = demoNetworks;
    this.faults = [];
  }

  device(id: unknown): Device | undefined {
    return this.known.get(id as string) ?? this.devices.find((device) => device.id === id);
  }

  holds(device: Device): boolean {
    return this.known.get(device.id) === device;
  }

  /** A boxed device, unless its members say otherwise. It replaces one with the same id. */
  add(members: Fields): Device {
    const { id, kind, model = '', version = '1.0.0' } = members;
    if (!id || typeof id !== 'string' || !Object.hasOwn(kinds, kind)) {
      throw new Refusal(400, `A device needs an id and one of the kinds ${Object.keys(kinds).join(', ')}.`);
    }
    this.known.get(id)?.link?.drop();
    const device = new kinds[kind](this, id);
    const number = this.known.size;
    const identity = { model, version, suffix: members['suffix'] ?? suffixOf(id) };
    const state = {
      ...identity,
      rssi: -45 - ((number * 3) % 40),
      mtu: 185,
      isInRange: true,
      isInSetUp: true,
      ssid: null,
      iotConnectionStatus: 'Disconnected',
      environment: null,
      registerKey: null,
      localIP: `192.168.${100 + (number >> 7)}.${10 + (number % 128)}`,
      ...device.defaults(identity),
      ...members,
    };
    this.store.add(stateModel, state, id);
    this.known.set(id, device);
    return device;
  }

  phone(id: string, platform: string): Phone {
    const phone = this.phones.get(id) ?? new Phone(this, id);
    this.phones.set(id, phone);
    phone.platform = platform;
    return phone;
  }

  network(ssid: string | null): Network | undefined {
    return this.networks.find((network) => network.ssid === ssid);
  }

  /** What a Wi-Fi scan finds: the networks, and the open access points of all devices but the one that scans. */
  onAir(scanner?: Device): Pick<Network, 'ssid' | 'securityType' | 'rssi'>[] {
    const accessPoints = this.devices
      .filter((device) => device !== scanner && device.accessPoint)
      .map(({ accessPoint, state }) => ({ ssid: accessPoint!, securityType: ['open'], rssi: state.rssi }));
    return [...this.networks.map(({ ssid, securityType, rssi }) => ({ ssid, securityType, rssi })), ...accessPoints];
  }

  /** A network or an access point may have gone. */
  onAirChanged(): void {
    for (const phone of this.phones.values()) phone.checkNetwork();
  }

  /** The first fault of a device that fits, which uses it up. */
  takeFault(deviceId: string, fits: (fault: Fault) => boolean): Fault | undefined {
    const fault = this.faults.find((each) => each.device === deviceId && fits(each));
    if (fault && --fault.times! <= 0) this.faults.splice(this.faults.indexOf(fault), 1);
    return fault;
  }

  later(ms: number, action: () => void): void {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      action();
    }, ms / this.speed);
    this.timers.add(timer);
  }

  /** A device that is at work in a home, on the network that bears the home's name if there is one. */
  private install(id: string, kind: string, record: Row): void {
    const { model, localIP, mac, residenceId } = record;
    const network = this.network(record.wifiSSID ?? this.store.get('Residence', residenceId)?.name);
    const { name, panelSize, orientation } = record;
    this.add({
      id,
      kind,
      model,
      version: record.version ?? record.packageVer ?? '1.0.0',
      suffix: suffixOf(mac ?? id),
      isInSetUp: false,
      ssid: network?.ssid ?? homeSsid,
      iotConnectionStatus: 'Subscribed',
      ...(localIP && { localIP }),
      ...(kind === 'hub' && {
        attributes: { name, panelSize, orientation, commissioned: true },
        breakers: this.store.where('ResidentialBreaker', { residentialBreakerPanelId: id }),
        undiscovered: installedBreakers(suffixOf(id), addedToWorkingPanel),
      }),
    });
  }

  /** A device learns of an update from the cloud, and outlasts its record. */
  private follow({ event, model, record, changes }: Change): void {
    const kind = Object.hasOwn(kindOfRecord, model) && kindOfRecord[model](record);
    const id = record.serial ?? record.id;
    if (!kind || typeof id !== 'string') return;
    if (event === 'deleted') {
      if (!this.known.has(id)) this.install(id, kind, record);
      this.known.get(id)!.change({ iotConnectionStatus: 'Disconnected' });
    }
    for (const member of ['version', 'localIP']) {
      if (changes[member]) this.known.get(id)?.change({ [member]: changes[member] });
    }
  }
}
