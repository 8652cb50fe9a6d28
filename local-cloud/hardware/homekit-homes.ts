/*
 * Manages the HomeKit homes and carries what happens in them to the phones. Homes live in the
 * store and accessories among the hardware's devices, so the only state kept here is the set of
 * listeners and each phone's last view. A change is published without details; each phone's plugin
 * then compares the present lists with its last view and sends just the differences. Changed
 * values skip that comparison and go straight through. Requests in the other direction look up the
 * accessory by id and change it, which publishes again.
 */
import type { Fields, Row } from '../store.ts';
import { stateModel } from './device.ts';
import type { Hardware } from './hardware.ts';
import { HomeKitAccessory } from './homekit-accessory.ts';
import { seededAccessories, seededHomes } from './homekit-seeds.ts';
import type { PhonePlugin } from './phone-connection.ts';

const homeModel = 'HomeKitHome';

/**
 * 'changed' brings an empty record and only says that it is time to compare again, while 'values'
 * brings the new values by characteristic id.
 */
type Listener = (event: 'changed' | 'values', data: Fields) => void;

/** The HomeKit homes that all played iPhones share. */
export class HomeKitHomes {
  private readonly listeners = new Set<Listener>();

  constructor(private readonly hardware: Hardware) {}

  get homes(): Row[] {
    return this.hardware.store.all(homeModel);
  }

  /** Also those in no home. */
  get accessories(): HomeKitAccessory[] {
    return this.hardware.devices.filter((device) => device instanceof HomeKitAccessory);
  }

  /** Fills a store that has never had any. */
  start(): void {
    // The first seeded accessory stands for the whole seed: once its state is stored, nothing is
    // added again.
    if (this.hardware.store.get(stateModel, seededAccessories[0]['id'])) return;
    for (const home of seededHomes) this.saveHome(home.id, home);
    for (const accessory of seededAccessories) this.hardware.add(accessory);
  }

  saveHome(id: string, members: Fields): Row {
    const { store } = this.hardware;
    // Later spreads win, so a partial update keeps the stored members that it doesn't mention. A
    // new home given no name is called by its id.
    const home = store.add(homeModel, { name: id, isPrimary: false, ...store.get(homeModel, id), ...members }, id);
    this.publish();
    return home;
  }

  deleteHome(id: string): void {
    this.hardware.store.remove(homeModel, id);
    // inHome gives a list of its own, so accessories that leave the home during the loop don't
    // upset it. Each change publishes too, but a home without accessories depends on the publish
    // below.
    for (const accessory of this.inHome(id)) accessory.change({ homeId: null, bridgeId: null });
    this.publish();
  }

  inHome(homeId: unknown): HomeKitAccessory[] {
    return this.accessories.filter(({ state }) => state['homeId'] === homeId);
  }

  /** Gives the way to stop listening. */
  listen(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  /** Homes or accessories may have come, gone or changed. */
  publish(): void {
    this.tell('changed', {});
  }

  /**
   * Listeners run one after another before this returns, so an event has been passed on by the
   * time the caller goes on.
   */
  tell(...event: Parameters<Listener>): void {
    for (const listener of this.listeners) listener(...event);
  }
}

/** Gives what has come, changed or gone in a list of records since it was last asked. */
function differences<T>(list: () => [id: string, record: T][]) {
  // Starts empty, which makes the first call report the whole list as saved.
  let known = new Map<string, T>();
  return () => {
    const [before, now] = [known, new Map(list())];
    known = now;
    // Records are compared as JSON text, so the order of their members counts. Those gone are
    // given with their last known record, since the list no longer has it.
    const saved = [...now].filter(([id, record]) => JSON.stringify(record) !== JSON.stringify(before.get(id)));
    return { saved: saved.map(([, record]) => record), gone: [...before].filter(([id]) => !now.has(id)) };
  };
}

/** What the pretend HomeKit of a played iPhone asks of the homes. No phone has a plugin of this name. */
export const homeKitHomes: PhonePlugin = (app) => {
  const { homeKit } = app.hardware;
  const homes = differences(() =>
    homeKit.homes.map(({ id, name, isPrimary }) => [String(id), { id, name, isPrimary }]),
  );
  // Accessories without a home are left out, so one that leaves its home turns up as gone.
  const accessories = differences(() =>
    homeKit.accessories.filter(({ state }) => state['homeId']).map((each) => [each.id, each.describe()]),
  );

  function tellChanges(): void {
    // Homes go first, so a phone hears of a new home before the accessories in it.
    for (const [kind, changes] of Object.entries({ home: homes, accessory: accessories })) {
      const { saved, gone } = changes();
      for (const record of saved) app.emit('HomeKitHomes', kind, record);
      for (const [id] of gone) app.emit('HomeKitHomes', 'gone', { kind, id });
    }
  }

  function find(accessoryId: string): HomeKitAccessory {
    const accessory = app.hardware.device(accessoryId);
    if (accessory instanceof HomeKitAccessory && accessory.state['homeId']) return accessory;
    throw new Error('No home has this accessory.');
  }

  return {
    /** All that there is comes as events, before the reply. */
    open() {
      app.onEnd(
        homeKit.listen((event, data) => (event === 'changed' ? tellChanges() : app.emit('HomeKitHomes', event, data))),
      );
      tellChanges();
    },
    read: ({ accessoryId, characteristicId }) => find(accessoryId).read(characteristicId),
    write: ({ accessoryId, characteristicId, value }) => find(accessoryId).write(characteristicId, value),
    identify: ({ accessoryId }) => find(accessoryId).identify(),

    async rename({ accessoryId, name }) {
      const accessory = find(accessoryId);
      // Uses admit and not reach, so neither answerMs nor reachability matters. The request is
      // noted even if the name is refused below.
      await accessory.admit('PUT', 'rename', name);
      const others = homeKit.inHome(accessory.state['homeId']).filter((other) => other !== accessory);
      if (!name) throw new Error('An accessory needs a name.');
      // Compares the names that the phone shows: an accessory that was never renamed counts with
      // its own name.
      if (others.some(({ state }) => (state['nameInHome'] ?? state.name) === name)) {
        throw new Error('The home has an accessory of this name.');
      }
      accessory.change({ nameInHome: name });
    },

    async remove({ accessoryId }) {
      const accessory = find(accessoryId);
      await accessory.admit('PUT', 'remove');
      accessory.change({ homeId: null, bridgeId: null });
    },

    async setUp({ homeId }) {
      // Takes the first match in device order. As the change at the end clears isInSetUp, the
      // seeded boxed-dimmer is followed by boxed-bridge at the next set-up.
      const boxed = homeKit.accessories.find(
        ({ state, isTwoWire }) => state.isInSetUp && !state['homeId'] && !isTwoWire,
      );
      if (!boxed) throw new Error('The accessory setup was cancelled.');
      await boxed.admit('PUT', 'setup');
      await new Promise<void>((resolve) => boxed.later(2000, resolve));
      boxed.change({ homeId, isInSetUp: false });
    },
  };
};

/** The accessories' services on the network that the phone is on. */
export const zeroConf: PhonePlugin = (app) => {
  const { homeKit } = app.hardware;
  let stop: (() => void) | undefined;
  // Looks up `stop` only when the connection ends, because each watch puts another function there.
  app.onEnd(() => stop?.());

  return {
    watch({ type, domain }) {
      // A new watch replaces the former one, even when its type is not HomeKit's and nothing gets
      // watched.
      stop?.();
      if (type !== '_hap._tcp.') return;
      const announcements = differences<{ name: string; address: string }>(() =>
        homeKit.accessories.flatMap(({ id, announcement, state }) =>
          announcement && state.ssid === app.phone.ssid ? [[id, announcement]] : [],
        ),
      );
      const report = (action: string, name: string, ...ipv4Addresses: string[]) =>
        app.emit('ZeroConf', 'found', { action, service: { type, domain, name, ipv4Addresses, ipv6Addresses: [] } });
      function tellChanges(): void {
        const { saved, gone } = announcements();
        // All names are added before the first is resolved. A service whose address changed goes
        // through both steps again.
        for (const { name } of saved) report('added', name);
        for (const { name, address } of saved) report('resolved', name, address);
        for (const [, { name, address }] of gone) report('removed', name, address);
      }
      stop = homeKit.listen(tellChanges);
      tellChanges();
    },
    unwatch: () => void stop?.(),
  };
};
