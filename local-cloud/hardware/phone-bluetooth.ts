/*
 * Plays the native Bluetooth plugin of one app against the simulated devices. A scan polls the
 * devices and emits what it hears; a connect waits until its device advertises and then opens a
 * link. Open links are kept by device id, and the calls that need a connection look theirs up
 * there and throw without one. Notifications and drops return as events whose names carry the
 * device id. When the app ends, the scan stops, waiting connects are called off and links drop.
 */
import { setImmediate as settled, setTimeout as wait } from 'node:timers/promises';
import type { Fields } from '../store.ts';
import type { Device } from './device.ts';
import { never } from './exchange.ts';
import type { JsonLink } from './json-link.ts';
import type { PhonePlugin } from './phone-connection.ts';

const advertisingIntervalMs = 250;
/**
 * Puts a 16-bit id into the Bluetooth base UUID: `180a` becomes
 * 0000180a-0000-1000-8000-00805f9b34fb.
 */
const uuid = (short = '') => `0000${short}-0000-1000-8000-00805f9b34fb`;

/** Flags, a mesh beacon if it sends one, and the complete name; each as length, type and data. */
function advertisementOf({ state }: Device): string {
  // The length counts the type and the data but not itself: the name Lamp becomes 05 09 4c 61 6d
  // 70.
  const structure = (type: number, data: Buffer) => Buffer.concat([Buffer.of(data.length + 1, type), data]);
  const beacon = state['hasMeshBeacon'] ? [structure(0x2b, Buffer.of(0, 1, 2, 3))] : [];
  const structures = [structure(0x01, Buffer.of(0x06)), ...beacon, structure(0x09, Buffer.from(state.name))];
  return state['rawAdvertisement'] ?? Buffer.concat(structures).toString('hex');
}

function servicesOf({ gatt }: Device): Fields[] {
  // The roles are named from the phone's side: it writes to `transmit` and `frames`, and is
  // notified on `receive`.
  const { service, transmit, receive, frames } = gatt!;
  const characteristics = [transmit, receive, ...(frames ? [frames] : [])].map((each) => ({
    uuid: uuid(each),
    properties: {
      read: false,
      write: each !== receive,
      writeWithoutResponse: each !== receive,
      notify: each === receive,
    },
    descriptors: [],
  }));
  return [{ uuid: uuid(service), characteristics }];
}

/** Lets a step of making a link meet its fault. */
async function pass(device: Device, step: string, failure: string): Promise<void> {
  const fault = device.takeFault(step);
  // A fault with only a delay slows the step, which then succeeds. Without a ref, the wait does
  // not keep the process alive.
  if (fault?.delayMs) await wait(fault.delayMs, undefined, { ref: false });
  if (fault?.status === 'hang') return never();
  // The step fails as well as losing the link, so the caller gets both the disconnect event and
  // the error.
  if (fault?.status === 'drop') device.link?.drop();
  if (fault?.status) throw new Error(failure);
}

/** Bytes travel as hex. Permissions, the radio's switch and time-outs are the page's side of the bridge. */
export const bluetoothLe: PhonePlugin = (app) => {
  const { hardware, phone } = app;
  // Open links by device id. Each link's `onDrop` takes its entry out.
  const links = new Map<string, JsonLink>();
  /** The connects under way, which a disconnect calls off. */
  const attempts = new Map<string, object>();
  let scan: NodeJS.Timeout | undefined;
  const emit = (event: string, data?: Fields) => app.emit('BluetoothLe', event, data);

  function stopLEScan(): void {
    clearInterval(scan);
    app.isScanning = false;
  }

  function linked({ deviceId }: Fields): { device: Device; link: JsonLink } {
    const link = links.get(deviceId);
    if (!link) throw new Error('Not connected to device.');
    return { device: hardware.device(deviceId)!, link };
  }

  function characteristic(options: Fields, ...roles: ('transmit' | 'receive' | 'frames')[]) {
    const { device, link } = linked(options);
    // Only the roles that the caller allows are compared, so writing to the `receive`
    // characteristic fails as not found.
    const role = roles.find((each) => options['characteristic'] === uuid(device.gatt![each]));
    if (!role || options['service'] !== uuid(device.gatt!.service)) throw new Error('Characteristic not found.');
    return { device, link, role };
  }

  async function write(options: Fields): Promise<void> {
    const { device, link, role } = characteristic(options, 'transmit', 'frames');
    // The hex may have spaces between bytes: `01 ff` gives two bytes.
    const bytes = Buffer.from(options['value'].replaceAll(' ', ''), 'hex');
    // Too long a value fails as a whole, before any of it reaches the device; nothing is split
    // here.
    if (bytes.length > link.payloadSize) throw new Error('Writing characteristic failed.');
    if (role === 'frames') device.onFrame(bytes);
    else link.write(bytes);
    // A reply that is ready leaves before the write is acknowledged.
    await settled();
  }

  app.onEnd(() => {
    stopLEScan();
    // A connect that is still waiting finds its attempt gone at its next check and opens no link.
    attempts.clear();
    for (const link of links.values()) link.drop();
  });

  return {
    requestLEScan({ allowDuplicates }) {
      stopLEScan();
      // Fresh for each scan, so a new scan reports devices that an earlier one has already
      // reported.
      const heard = new Set<Device>();
      app.isScanning = true;
      scan = setInterval(() => {
        for (const device of hardware.devices) {
          // Without `allowDuplicates` a device is reported once per scan, otherwise at each tick
          // while it advertises.
          if (!device.isAdvertising || (heard.has(device) && !allowDuplicates)) continue;
          heard.add(device);
          const { id: deviceId, name, rssi } = device.state;
          const content = phone.platform === 'android' && { rawAdvertisement: advertisementOf(device) };
          emit('onScanResult', {
            device: { deviceId, name },
            localName: name,
            rssi,
            txPower: 127,
            uuids: [],
            ...content,
          });
        }
      }, advertisingIntervalMs);
    },
    stopLEScan,

    /** A device that does not advertise gives no answer at all. */
    async connect({ deviceId }) {
      if (links.has(deviceId)) return;
      const device = hardware.device(deviceId);
      // An empty object serves as identity. A disconnect removes it and a later connect to the
      // same device replaces it; either one ends this attempt.
      const attempt = {};
      attempts.set(deviceId, attempt);
      if (device) await pass(device, 'connect', 'Connection failed.');
      // An unknown device id waits here too, until the attempt is called off.
      while (attempts.get(deviceId) === attempt && !device?.isAdvertising) {
        await wait(advertisingIntervalMs, undefined, { ref: false });
      }
      // Checked again because the loop also ends when the attempt was called off, and a link must
      // not open then.
      if (attempts.get(deviceId) !== attempt) return never();
      const { service, receive } = device!.gatt!;
      const link = device!.connect({
        onNotification: (bytes) =>
          emit(`notification|${deviceId}|${uuid(service)}|${uuid(receive)}`, { value: bytes.toString('hex') }),
        onDrop: () => {
          // Removed before the event goes out, so a reconnect that follows it does not find the
          // old link and return early.
          links.delete(deviceId);
          emit(`disconnected|${deviceId}`);
        },
      });
      links.set(deviceId, link);
    },
    disconnect({ deviceId }) {
      // Comes first so that a connect still waiting is called off even though there is no link to
      // drop.
      attempts.delete(deviceId);
      links.get(deviceId)?.drop();
    },
    getConnectedDevices: () => ({
      devices: [...links.keys()].map((deviceId) => ({ deviceId, name: hardware.device(deviceId)!.state.name })),
    }),

    getServices: (options) => ({ services: servicesOf(linked(options).device) }),
    discoverServices: (options) => void linked(options),
    requestConnectionPriority: (options) => void linked(options),
    getMtu: (options) => ({ value: linked(options).device.state.mtu }),
    readRssi: (options) => ({ value: String(linked(options).device.state.rssi) }),

    read(options) {
      // Run for its errors: a missing link or an unknown characteristic is reported as such before
      // the general failure.
      characteristic(options, 'transmit', 'receive', 'frames');
      throw new Error('Reading characteristic failed.');
    },
    write,
    writeWithoutResponse: write,
    async startNotifications(options) {
      const { device, link } = characteristic(options, 'receive');
      await pass(device, 'notifications', 'Setting notification failed.');
      // Set only once the step has passed its fault; until then the link sends nothing.
      link.isNotifying = true;
    },
    stopNotifications(options) {
      characteristic(options, 'receive').link.isNotifying = false;
    },
  };
};
